#include "App/IO/Import/ForeignWords.h"

#include "App/IO/Import/LMKeywords.h"

static bool IsDrawingOperator(std::string_view word)
{
    static constexpr std::string_view kOperators[] = {
        "moveto",     "rmoveto", "lineto",      "rlineto",     "curveto",      "rcurveto", "arc",    "arcn",
        "arct",       "arcto",   "clip",        "eoclip",      "rectclip",     "fill",     "eofill", "rectfill",
        "ufill",      "ueofill", "stroke",      "rectstroke",  "ustroke",      "shfill",   "image",  "imagemask",
        "colorimage", "show",    "ashow",       "widthshow",   "awidthshow",   "kshow",    "cshow",  "xshow",
        "yshow",      "xyshow",  "glyphshow",   "charpath",    "translate",    "scale",    "rotate", "concat",
        "setmatrix",  "setgray", "sethsbcolor", "setrgbcolor", "setcmykcolor", "setcolor",
    };
    return std::ranges::find(kOperators, word) != std::end(kOperators);
}

// "LM5_FileFormat" in a comment, or the name of a procset.
static bool IsSignOfFormat(std::string_view word)
{
    return word.starts_with("Zentu_") || (word.starts_with("LM") && word.size() > 3 && word[3] == '_');
}

bool ForeignWords::Draws(std::string_view word) const
{
    return IsDrawingOperator(word) || drawing.contains(word);
}

void ForeignWords::FollowHeader(std::string_view kind)
{
    isOfFormat = kind.find("Zentu") != std::string_view::npos;
}

// "/f { closepath fill } def" and "/f /fill load def" both make a drawing word of f.
void ForeignWords::Follow(int token, std::string_view word, bool isInProlog)
{
    depth += (token == kTokenOpenBrace) - (token == kTokenCloseBrace);
    isOfFormat |= IsSignOfFormat(word);
    if (token != kTokenName)
        return;
    const bool isLiteral = word.starts_with('/');
    word.remove_prefix(isLiteral);
    if (Draws(word)) {
        if (isLiteral || depth > 0)
            drawing.insert(defined);
        else if (!isInProlog)
            haveDrawn = true;
    }
    if (isLiteral && depth <= 0)
        defined = word;
}

// Whether such a file is whole can't be told: the data of its fonts may hide its end.
bool ForeignWords::ReplaceTheFormat(bool seemsToHaveArt) const
{
    const auto isReplaced = [this](const Keyword& keyword) { return drawing.contains(keyword.word); };
    return seemsToHaveArt ? haveDrawn && !isOfFormat && std::ranges::any_of(LMKeywords, isReplaced)
                          : haveDrawn || !isOfFormat;
}
