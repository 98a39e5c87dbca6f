/*
 * Gives plug-ins access to colors, to the paint attributes that hold them, and to the table that
 * collects the attributes of a scene. A plug-in makes an entry, sets its colors and line values,
 * and offers it to a table, which answers with an index. Color getters on an entry return the
 * color inside it and not a copy, so the color suite can then edit the entry in place. Entries
 * that never went into a table are disposed of through the entry suite.
 */
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/PlugIn/Suites/HostSuites.h"
#include "App/PlugIn/Suites/Slot.h"

#include <cstring>

// Gray has no field of its own: it shares `c` with cyan, so setting gray to 0.4 replaces the cyan
// value, and GetCyan then reads 0.4. Adding a separate field would change what plug-ins read back.
const ZVLnmColorSuite kZVLnmColor = {
    .SetKind = kSetter<ColorValue, &ColorValue::kind>,
    .GetKind = kGetter<ColorValue, &ColorValue::kind, kColorNone>,
    .SetTint = kSetter<ColorValue, &ColorValue::tint>,
    .GetTint = kGetter<ColorValue, &ColorValue::tint>,
    .SetCyan = kSetter<ColorValue, &ColorValue::c>,
    .GetCyan = kGetter<ColorValue, &ColorValue::c>,
    .SetMagenta = kSetter<ColorValue, &ColorValue::m>,
    .GetMagenta = kGetter<ColorValue, &ColorValue::m>,
    .SetYellow = kSetter<ColorValue, &ColorValue::y>,
    .GetYellow = kGetter<ColorValue, &ColorValue::y>,
    .SetBlack = kSetter<ColorValue, &ColorValue::k>,
    .GetBlack = kGetter<ColorValue, &ColorValue::k>,
    .SetGray = kSetter<ColorValue, &ColorValue::c>,
    .GetGray = kGetter<ColorValue, &ColorValue::c>,
    .SetRGB = Slot([](ColorValue& color, float red, float green, float blue) { color.SetRGB(red, green, blue); }),
    .GetRGB = Slot([](const ColorValue& color, float& red, float& green, float& blue) {
        return color.GetRenderedRGB(red, green, blue);
    }),
    .SetName = Slot<1>([](ColorValue& color, const char* name) { return color.SetName(name); }),
    .GetName = Slot<1>([](const ColorValue& color, char& buffer) {
        std::strcpy(&buffer, color.NameOrEmpty());
        return 0;
    }),
    .IsBlack = Slot([](const ColorValue& color) { return color.IsBlack(); }),
    .IsWhite = Slot([](const ColorValue& color) { return color.IsWhite(); }),
    .Equal = Slot([](const ColorValue& a, const ColorValue& b) { return a.Equals(b); }),
};

using Entry = PaintAttribute;

// The member is a template argument, so one lambda serves fill, stroke and shade without capturing
// anything. Assignment replaces the whole color, its kind included, so giving a color of kind
// kColorNone also turns the fill or stroke off.
template<ColorValue Entry::*color>
static constexpr auto kColorSetter = Slot([](Entry& entry, const ColorValue& value) { entry.*color = value; });

// Returns an address within the entry. Writes through it change the entry at once, and it is
// invalid as soon as the entry is deleted.
template<ColorValue Entry::*color>
static constexpr auto kColorGetter = Slot([](Entry& entry) { return &(entry.*color); });

// Whether an entry is filled or stroked rests on the kind of its color alone. SetNoFill and
// SetNoStroke change just that kind and leave the components, so a later change of kind finds them
// again. An exponent of 0 means keep the present one: with Sp at 20, setting 0 leaves 20 and
// setting 35 gives 35.
const ZVAttrDictEntrySuite kZVAttrDictEntry = {
    .NewEntry = Slot([] { return new Entry; }),
    .DisposeEntry = Slot([](Entry* entry) { delete entry; }),
    .SetFillColor = kColorSetter<&Entry::fillColor>,
    .GetFillColor = kColorGetter<&Entry::fillColor>,
    .SetStrokeColor = kColorSetter<&Entry::strokeColor>,
    .GetStrokeColor = kColorGetter<&Entry::strokeColor>,
    .SetShadeColor = kColorSetter<&Entry::shadeColor>,
    .GetShadeColor = kColorGetter<&Entry::shadeColor>,
    .IsFilled = Slot([](const Entry& entry) { return entry.fillColor.kind != kColorNone; }),
    .IsStroked = Slot([](const Entry& entry) { return entry.strokeColor.kind != kColorNone; }),
    .SetNoFill = Slot([](Entry& entry) { entry.fillColor.kind = kColorNone; }),
    .SetNoStroke = Slot([](Entry& entry) { entry.strokeColor.kind = kColorNone; }),
    .SetSpecularExponent = Slot([](Entry& entry, int32_t exponent) { entry.Sp = exponent ? exponent : entry.Sp; }),
    .GetSpecularExponent = kGetter<Entry, &Entry::Sp>,
    .SetBlendCount = Slot([](Entry& entry, int32_t count) { entry.SetBlends(count); }),
    .GetBlendCount = Slot([](const Entry& entry) { return entry.GetBlends(); }),
    .SetAmbient = kSetter<Entry, &Entry::ka>,
    .GetAmbient = kGetter<Entry, &Entry::ka>,
    .SetDiffuse = kSetter<Entry, &Entry::kd>,
    .GetDiffuse = kGetter<Entry, &Entry::kd>,
    .SetSpecular = kSetter<Entry, &Entry::ks>,
    .GetSpecular = kGetter<Entry, &Entry::ks>,
    .SetShader = Slot([](Entry& entry, int32_t shader) { entry.SetShader(shader); }),
    .GetShader = Slot<kShadeFlat>([](const Entry& entry) { return entry.GetShader(); }),
    .SetLineCap = kSetter<Entry, &Entry::lineCap>,
    .GetLineCap = kGetter<Entry, &Entry::lineCap, 1>,
    .SetLineJoin = kSetter<Entry, &Entry::lineJoin>,
    .GetLineJoin = kGetter<Entry, &Entry::lineJoin, 1>,
    .SetLineWidth = kSetter<Entry, &Entry::lineWidth>,
    .GetLineWidth = kGetter<Entry, &Entry::lineWidth>,
    .SetFlatness = kSetter<Entry, &Entry::flatness>,
    .GetFlatness = kGetter<Entry, &Entry::flatness>,
    .SetMiterLimit = kSetter<Entry, &Entry::miterLimit>,
    .GetMiterLimit = kGetter<Entry, &Entry::miterLimit>,
    .SetDash = Slot([](Entry& entry, const float& offset, const float& lengths, int32_t count) {
        // The reference stands for the first of `count` lengths lying one after another, so its
        // address is the start of the array.
        entry.SetDash(offset, &lengths, count);
    }),
    .GetDash = Slot([](const Entry& entry, float& offset, float& lengths, int32_t& count) {
        entry.GetDash(offset, &lengths, count);
    }),
    .Equal = Slot([](const Entry& a, const Entry& b) { return a.Equals(b); }),
};

// AddEntry reports in two ways: the index says where the attributes are, and the pointer says
// whether this very entry was taken in. GetCurrentEntry looks at the count first, because an empty
// table has nothing at currentIndex.
const ZVAttrDictSuite kZVAttrDict = {
    .AddEntry = Slot([](PaintAttributeTable& table, ZVAttrDictEntry*& entry) {
        // Must be read before AddUnique, since growth of the table is the only sign used below
        // that the entry itself was added.
        const int32_t count = table.Count();
        const int32_t index = entry ? table.AddUnique(FromFace<Entry>(entry)) : table.kNoIndex;
        // Suppose the table holds 5 entries and AddUnique answers 2 without adding: the count is
        // still 5, so the caller gets index 2 and a null pointer. Had the count become 6, the
        // pointer would stay.
        if (table.Count() == count)
            entry = nullptr;
        // kNoIndex becomes 0, so 0 covers both a null entry and an entry for which AddUnique found
        // no place.
        return index == table.kNoIndex ? 0 : index;
    }),
    .GetCurrentEntry =
        Slot([](const PaintAttributeTable& table) { return table.Count() ? &table[table.currentIndex] : nullptr; }),
    .GetDocumentAttrDict = Slot([] { return AttributesOf(ActiveScene()); }),
};
