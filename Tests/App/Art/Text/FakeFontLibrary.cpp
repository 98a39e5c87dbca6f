/*
 * Implements the calls of a font library on fonts held in memory, so that text can be tested
 * without real fonts. Creating a FakeFontLibrary makes it the target of the free functions, which
 * reach it through one global pointer; it must exist before the first call. Tests fill it with
 * fonts and set its switches to make calls fail. Starts, contexts, encodings and iterators are
 * counted up and down, so that a test can see whether each was given back. Outlines are kept as
 * short drawing programs and are turned into steps when an iterator is created.
 */
#include "Tests/App/Art/Text/FakeFontLibrary.h"

#include "Platform/Kernel/Files/Directory.h"

#include <algorithm>
#include <cstring>
#include <sstream>

struct SBFontContext {};

struct SBFontInstance {};

// All steps are worked out in advance, and next is the index of the one to hand out. Three points
// are the most that a step needs, for a curve.
struct SBOutlineIter {
    struct Step {
        int32_t kind;
        PVXPoint points[3];
    };
    std::vector<Step> steps;
    std::size_t next = 0;
};

namespace {

// Set by the constructor and cleared by the destructor, so there can be only one library at a
// time: a second would take over the calls, and the end of either would leave them without a
// target.
FakeFontLibrary* library = nullptr;

// In thousandths of an em, with y upwards, as PostScript writes them.
const char* OutlineOf(uint32_t glyph)
{
    switch (glyph) {
    case ' ':
        return "";
    case 'A':
        return "0 0 m 180 700 l 320 700 l 500 0 l 390 0 l 350 160 l 150 160 l 110 0 l h "
               "175 260 m 325 260 l 250 560 l h";
    case 'I':
        return "190 0 m 190 700 l 310 700 l 310 0 l h";
    case 'L':
        return "60 0 m 60 700 l 180 700 l 180 110 l 440 110 l 440 0 l h";
    case 'O':
        return "250 0 m 100 0 20 150 20 350 c 20 550 100 700 250 700 c 400 700 480 550 480 350 c 480 150 400 0 250 0 c "
               "h "
               "250 110 m 330 110 360 210 360 350 c 360 490 330 590 250 590 c 170 590 140 490 140 350 c "
               "140 210 170 110 250 110 c h";
    case 'T':
        return "190 0 m 190 590 l 20 590 l 20 700 l 480 700 l 480 590 l 310 590 l 310 0 l h";
    default:
        // A box from 0.05 to 0.45 em. At 10 points it reaches from 0.5 to 4.5, and with the
        // advance of half an em the next one starts at 5.5.
        return "50 0 m 50 700 l 450 700 l 450 0 l h";
    }
}

double WidthOf(uint32_t glyph)
{
    // A quarter of an em for a space, a full em for codes above one byte, half an em for the rest.
    return glyph == ' ' ? 0.25 : glyph > 0xFF ? 1 : 0.5;
}

PVXPoint Place(const Fixed* matrix, double x, double y)
{
    // The result is in the units of the matrix: an entry of 1000 and an x of 0.5 give 500.
    // Fractions are cut off.
    return {Fixed(matrix[0] * x + matrix[2] * y), Fixed(matrix[1] * x + matrix[3] * y)};
}

void AddSteps(SBOutlineIter& iterator, const SBGlyph& glyph, const Fixed* matrix)
{
    std::istringstream outline(OutlineOf(glyph.id));
    // Points are gathered until the letter that uses them, since operators follow their operands.
    // A word that starts with a digit is an x and takes the next word as its y, so a coordinate
    // must not start with a minus sign.
    std::vector<PVXPoint> points;
    for (std::string word; outline >> word;) {
        if (std::isdigit(static_cast<unsigned char>(word[0]))) {
            const double x = std::stod(word) / 1000;
            double y = 0;
            outline >> y;
            // The programs have y upwards and the steps need it downwards, hence the sign. The
            // location of the glyph is already in the units of the matrix and is added after it.
            PVXPoint p = Place(matrix, x, -y / 1000);
            points.push_back({p.x + glyph.location.x, p.y + glyph.location.y});
            continue;
        }
        SBOutlineIter::Step step{word == "m"   ? kSBMoveTo
                                 : word == "l" ? kSBLineTo
                                 : word == "c" ? kSBCurveTo
                                               : kSBClosePath,
                                 {}};
        // There is room for three points, so a program must not put more before one letter.
        std::copy(points.begin(), points.end(), step.points);
        iterator.steps.push_back(step);
        points.clear();
    }
}

} // namespace

FakeFontLibrary::FakeFontLibrary()
{
    library = this;
}

FakeFontLibrary::~FakeFontLibrary()
{
    library = nullptr;
}

SBFont* FakeFontLibrary::Add(const std::string& family, const std::string& style)
{
    fonts.push_back(std::make_unique<SBFont>());
    SBFont* const font = fonts.back().get();
    SetText(font, "fontname", style.empty() ? family : family + "-" + style);
    SetText(font, "familyname", family);
    SetText(font, "stylename", style);
    SetNumber(font, "technology", 1);

    auto group = std::find_if(groups.begin(), groups.end(), [&](const auto& g) { return g->family == family; });
    // Fonts of one family share a group. The groups only point to the fonts, which stay where they
    // are in memory when the vector of owners grows.
    if (group == groups.end())
        group = groups.insert(groups.end(), std::make_unique<SBFontGroup>(SBFontGroup{family, {}}));
    (*group)->fonts.push_back(font);
    return font;
}

SBFont* FakeFontLibrary::AddMultipleMaster(const std::string& family, std::initializer_list<int32_t> values,
                                           std::initializer_list<const char*> names)
{
    SBFont* const font = Add(family);
    SetNumber(font, "numdesignaxes", 2);
    SetTexts(font, "designaxes", {"Weight", "Width"});
    SetTexts(font, "installedmminstancenames", names);
    // The instances are stored as raw numbers with their count in front: the values 300 and 500
    // become 2, 300, 500 and take 12 bytes.
    std::vector<int32_t> instances(1, static_cast<int32_t>(values.size()));
    instances.insert(instances.end(), values.begin(), values.end());
    font->values["installedmminstances"].assign(reinterpret_cast<const char*>(instances.data()), 4 * instances.size());
    return font;
}

void FakeFontLibrary::SetNumber(SBFont* font, const std::string& key, int32_t number)
{
    font->values[key].assign(reinterpret_cast<const char*>(&number), sizeof number);
}

void FakeFontLibrary::SetText(SBFont* font, const std::string& key, const std::string& text)
{
    // The closing zero is part of the value, so "Bold" has a length of 5 and can be read as a C
    // string once copied.
    font->values[key] = text + '\0';
}

void FakeFontLibrary::SetTexts(SBFont* font, const std::string& key, std::initializer_list<const char*> texts)
{
    font->values[key].clear();
    // The texts follow one another, each with its own zero: "Weight" and "Width" take 7 + 6 = 13
    // bytes.
    for (const char* text : texts)
        font->values[key].append(text).push_back('\0');
}

// --- The calls

bool SBInit(const PVXMemRecord* memory, bool)
{
    void* const block = memory->alloc(16, memory->clientData); // as a library would
    memory->free(block, memory->clientData);
    // Only a start that succeeds is counted, so the number returns to 0 if each of them is
    // followed by one cleanup.
    library->starts += library->canStart;
    return library->canStart;
}

void SBCleanup()
{
    library->starts--;
}

SBFontContext* SBCreateFontContext()
{
    library->contexts++;
    return new SBFontContext;
}

void SBDeleteFontContext(SBFontContext* context)
{
    // A null context changes neither the count nor anything else.
    library->contexts -= context != nullptr;
    delete context;
}

void SBAddFontsInCurDirectory(SBFontContext*, int32_t, int32_t)
{
    library->addedFolder = CurrentDirectory();
}

int32_t SBGetNumFontGroups(SBFontContext*, const char*)
{
    return static_cast<int32_t>(library->groups.size());
}

SBFontGroup* SBGetIndexedFontGroup(SBFontContext*, const char*, int32_t index, const char** name)
{
    SBFontGroup* const group = library->groups[index].get();
    *name = group->family.c_str();
    return group;
}

int32_t SBGetNumFontsInGroup(SBFontContext*, SBFontGroup* group)
{
    return static_cast<int32_t>(group->fonts.size());
}

SBFont* SBGetIndexedFont(SBFontContext*, SBFontGroup* group, int32_t index)
{
    SBFont* const font = group->fonts[index];
    // A font that is gone still counts in its group, so callers meet a null at its index.
    return font->isGone ? nullptr : font;
}

int32_t SBGetValDataLength(SBFont* font, const char* key)
{
    const auto value = font->values.find(key);
    return value == font->values.end() ? 0 : static_cast<int32_t>(value->second.size());
}

bool SBGetVal(SBFont* font, const char* key, void* buffer, int32_t size)
{
    const int32_t length = SBGetValDataLength(font, key);
    // A missing value and a buffer that is too small both fail before anything is written.
    if (length == 0 || length > size)
        return false;
    std::memcpy(buffer, font->values[key].data(), length);
    return true;
}

const char* SBMakeStringAtom(const char* text)
{
    // Zero makes the call fail, a positive number is used up one by one, and a negative one never
    // runs out. Equal texts get the same pointer, as an atom requires.
    if (library->atomsLeft == 0)
        return nullptr;
    library->atomsLeft -= library->atomsLeft > 0;
    return library->atoms.insert(text).first->c_str();
}

SBEncoding* SBGetPreDefinedEncoding(int32_t number)
{
    static SBEncoding western{"Western"};
    return number == 3 ? &western : nullptr;
}

SBEncoding* SBNewEncoding()
{
    library->encodings++;
    return new SBEncoding;
}

void SBDeleteEncoding(SBEncoding* encoding)
{
    library->encodings--;
    delete encoding;
}

int32_t SBSetType1Encoding(SBEncoding* encoding, const char* const* names, int32_t, int32_t)
{
    encoding->map = "Type1";
    // Reports success only if the entry at the code of A is the name "A", that is, if the table is
    // ordered by character code.
    return std::strcmp(names['A'], "A");
}

int32_t SBSetCIDEncoding(SBEncoding* encoding, const char* map, int32_t)
{
    encoding->map = map;
    return 0;
}

int32_t SBGetGlyphIDs(SBFont*, const uint8_t* codes, int32_t byteLength, SBEncoding*, bool, SBGlyph* glyphs,
                      int32_t* count)
{
    // Two bytes form one code with the high byte first: 1 and 65 give 321. Each call yields
    // exactly one glyph.
    glyphs[0].id = byteLength == 2 ? codes[0] * 256u + codes[1] : codes[0];
    *count = 1;
    // A glyph listed as missing gives 1, which means failure, although its number has been
    // written.
    return library->missingGlyphs.contains(glyphs[0].id);
}

int32_t SBGetGlyphLocations(SBFont*, SBGlyph* glyphs, int32_t count, const Fixed* matrix, const SBDesignVector* design)
{
    library->locations++;
    // Cleared first, so that a call without a design vector does not leave the one from an earlier
    // call.
    library->lastDesign.clear();
    if (design)
        library->lastDesign.assign(design->values, design->values + design->count);
    PVXPoint end{};
    for (int32_t i = 0; i < count; i++) {
        // Each glyph starts where the advances before it end. Only the x of an advance moves the
        // pen; with a matrix entry of 1000, two letters of half an em lie at 0 and 500.
        glyphs[i].location = end;
        glyphs[i].advance = Place(matrix, WidthOf(glyphs[i].id), 1);
        end.x += glyphs[i].advance.x;
    }
    return 0;
}

SBOutlineIter* SBCreateOutlineIter(SBFont* font, const Fixed* matrix, const SBDesignVector*, const SBGlyph* glyphs,
                                   int32_t count, uint32_t)
{
    if (!font->hasOutlines)
        return nullptr;
    library->iterators++;
    SBOutlineIter* const iterator = new SBOutlineIter;
    for (int32_t i = 0; i < count; i++) {
        AddSteps(*iterator, glyphs[i], matrix);
        // The damage replaces the last step, so the error appears only after good steps were read.
        // A damaged glyph needs an outline; a space adds no step that could be spoilt.
        if (library->damagedGlyphs.contains(glyphs[i].id))
            iterator->steps.back().kind = -1;
    }
    return iterator;
}

int32_t SBNextOutlineSegment(SBOutlineIter* iterator, PVXPoint* points)
{
    // The end is reported again on every further call.
    if (iterator->next == iterator->steps.size())
        return kSBEnd;
    const SBOutlineIter::Step& step = iterator->steps[iterator->next++];
    // Three points are copied whatever the kind of step, so the caller's array must have room for
    // them.
    std::copy(std::begin(step.points), std::end(step.points), points);
    return step.kind;
}

void SBDeleteOutlineIter(SBOutlineIter* iterator)
{
    library->iterators--;
    delete iterator;
}

void SBDeleteFontInstance(SBFontInstance*)
{
    // Counts the calls, whatever instance is passed.
    library->instances++;
}

const SBFontServer* SBGetPVXFontServer()
{
    return nullptr;
}
