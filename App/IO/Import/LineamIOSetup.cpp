#include "App/Art/Groups/ArtGroup.h"
#include "App/IO/Import/LineamIO.h"

// The arrays that encode fonts have no effect on the art, and neither has any other token that is passed over here.
void LineamIO::ReadSetup()
{
    for (int token = NextTokenInside(); token != kLMEndSetup && token != kTokenEnd; token = NextTokenInside()) {
        if (token == kTokenInteger)
            operands.Push(static_cast<float>(scanner->TokenToInt()));
        else if (token == kLMEncodeFont)
            operands.Pop();
        else if (token == kLMBeginEncoding)
            ReadEncodingComment();
        else if (token == kLMBeginPattern)
            ReadPatternDefinition();
        else if (token == kLMBeginGradient)
            ReadGradientDefinition();
    }
}

void LineamIO::ReadEncodingComment()
{
    scanner->NextToken();
    const std::string encodedName(scanner->Token());
    scanner->NextToken(); // the font that it is made from
    const TextFont font = FontOrDefault(BaseFontName(encodedName.c_str()));
    lastDescribedFont = &describedFonts.insert_or_assign(encodedName, font).first->second;
}

// --- Patterns

void LineamIO::ReadPatternDefinition()
{
    HeldPattern pattern = ReadPatternHeader();
    if (pattern && ReadTile(*pattern))
        patterns.try_emplace(pattern->name, std::move(pattern));
}

// Its name, the four numbers of its tile and a bracket; null when something else comes.
LineamIO::HeldPattern LineamIO::ReadPatternHeader()
{
    std::string name;
    int token = NextTokenInside();
    for (; token == kTokenString; token = NextTokenInside())
        name = scanner->Token();
    Rect2D bounds;
    for (float* const side : {&bounds.x0, &bounds.y0, &bounds.x1, &bounds.y1}) {
        if (!IsNumber(token))
            return nullptr;
        *side = scanner->TokenToFloat();
        token = NextTokenInside();
    }
    if (token != kTokenOpenBracket)
        return nullptr;
    HeldPattern pattern(new Pattern(name.c_str()));
    if (!NoteMemory(pattern && pattern->CreateArt()))
        return nullptr;
    pattern->tileBounds = bounds;
    return pattern;
}

// Its layers are written as strings. They are read as tokens, for which their opening parentheses are taken away.
bool LineamIO::ReadTile(Pattern& pattern)
{
    Nesting around = std::exchange(nesting, {});
    nesting.tile = pattern.artwork;
    scanner->input.SkipWhile([](int byte) { return byte != '('; });
    scanner->input.Get();
    int token = NextTokenInside();
    for (; token != kLMEndPattern && token != kTokenEnd; token = NextTokenInside())
        ReadTileToken(token, pattern.tileBounds);
    nesting = std::move(around);
    return token == kLMEndPattern;
}

void LineamIO::ReadTileToken(int token, const Rect2D& tileBounds)
{
    if (token == kLMTilePaint || token == kLMTileArt) {
        if (scanner->SkipBlanks() == '_' && token == kLMTilePaint)
            AddTileBackground(tileBounds);
        return;
    }
    const bool isIgnored = token == kTokenName || token == kLMNoPaint || token == kLMGuide;
    if (!isIgnored && !ReadOperand(token) && !ReadPathOperator(token) && !ReadPaintOperator(token) &&
        !ReadColorOperator(token) && !ReadStrokeOperator(token))
        ReadContainerOperator(token);
}

void LineamIO::AddTileBackground(const Rect2D& tileBounds)
{
    MoveTo(tileBounds.MinCorner());
    LineTo({tileBounds.x1, tileBounds.y0}, false);
    LineTo(tileBounds.MaxCorner(), false);
    LineTo({tileBounds.x0, tileBounds.y1}, false);
    if (currentPath)
        currentPath->SetFlags(kArtTileBackground);
    Paint(kLMFill);
}
