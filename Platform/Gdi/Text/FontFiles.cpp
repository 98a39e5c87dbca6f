/*
 * Asks fontconfig which file holds a face, and lists the files of the scalable fonts. A search
 * describes the wanted font in a pattern, lets the configuration complete it and takes the best
 * match. Both functions first call StartFontList, whose static keeps the library open until exit.
 */
#include "Platform/Gdi/Text/FontFiles.h"

#include "Platform/Gdi/Text/TextDrawing.h"

#include <fontconfig/fontconfig.h>
#include <memory>
#include <set>
#include <strings.h>

namespace {

// Every desktop has it, and controls are laid out for it; but it is wider than the faces it stands in for.
constexpr char kCommonFamily[] = "DejaVu Sans";
constexpr float kCondensed = 0.9f;

struct PatternDeleter {
    void operator()(FcPattern* pattern) const { FcPatternDestroy(pattern); }
};
using Pattern = std::unique_ptr<FcPattern, PatternDeleter>;

bool SameName(const char* a, const char* b)
{
    return strcasecmp(a, b) == 0;
}

// The list of fonts, read at the first question.
struct FontList {
    FontList() { FcInit(); }
    ~FontList() { FcFini(); }
};

void StartFontList()
{
    static const FontList list;
}

// The faces of the system itself look the same everywhere.
const char* FamilyFor(const std::string& face)
{
    for (const char* own : {"", "MS Sans Serif", "MS Shell Dlg", "System"}) {
        if (SameName(face.c_str(), own))
            return kCommonFamily;
    }
    return face.c_str();
}

// The first value of the property, or an empty string. It belongs to the pattern, so it must be
// copied before the pattern goes.
const char* Text(const Pattern& pattern, const char* property)
{
    FcChar8* text = nullptr;
    return FcPatternGetString(pattern.get(), property, 0, &text) == FcResultMatch ? reinterpret_cast<char*>(text) : "";
}

} // namespace

FontFile FindFontFile(const std::string& face, int32_t weight, char32_t character)
{
    StartFontList();
    const Pattern wanted(FcPatternCreate());
    FcPatternAddString(wanted.get(), FC_FAMILY, reinterpret_cast<const FcChar8*>(FamilyFor(face)));
    // Two weights are told apart, with the border at 550: 500 asks for normal, 600 for bold.
    FcPatternAddInteger(wanted.get(), FC_WEIGHT,
                        weight > (FW_NORMAL + FW_BOLD) / 2 ? FC_WEIGHT_BOLD : FC_WEIGHT_NORMAL);
    FcPatternAddInteger(wanted.get(), FC_SLANT, FC_SLANT_ROMAN);
    FcPatternAddBool(wanted.get(), FC_SCALABLE, FcTrue);
    if (character) {
        FcCharSet* const set = FcCharSetCreate();
        FcCharSetAddChar(set, character);
        FcPatternAddCharSet(wanted.get(), FC_CHARSET, set);
        // The pattern holds its own reference to the set, so this one can go.
        FcCharSetDestroy(set);
    }
    // Fontconfig wants both substitutions before a match: first the configuration's rules, then
    // defaults for what is still unset.
    FcConfigSubstitute(nullptr, wanted.get(), FcMatchPattern);
    FcDefaultSubstitute(wanted.get());
    FcResult result;
    const Pattern found(FcFontMatch(nullptr, wanted.get(), &result));
    if (!found)
        return {};

    FontFile file{.path = Text(found, FC_FILE)};
    FcPatternGetInteger(found.get(), FC_INDEX, 0, &file.index);
    // The common family asked for by its own name keeps its full width. Another name that ends up
    // there, even one that FamilyFor sent there, is drawn at 0.9 of it.
    const bool standsIn = !SameName(face.c_str(), kCommonFamily) && SameName(Text(found, FC_FAMILY), kCommonFamily);
    file.width = standsIn ? kCondensed : 1;
    return file;
}

std::vector<std::string> InstalledFontFiles()
{
    StartFontList();
    const Pattern scalable(FcPatternCreate());
    FcPatternAddBool(scalable.get(), FC_SCALABLE, FcTrue);
    FcObjectSet* const wanted = FcObjectSetBuild(FC_FILE, nullptr);
    FcFontSet* const fonts = FcFontList(nullptr, scalable.get(), wanted);
    FcObjectSetDestroy(wanted);
    if (!fonts)
        return {};
    // The set sorts the paths and keeps one of each.
    std::set<std::string> paths;
    for (int i = 0; i < fonts->nfont; ++i) {
        FcChar8* path = nullptr;
        if (FcPatternGetString(fonts->fonts[i], FC_FILE, 0, &path) == FcResultMatch)
            paths.emplace(reinterpret_cast<char*>(path));
    }
    FcFontSetDestroy(fonts);
    return {paths.begin(), paths.end()};
}
