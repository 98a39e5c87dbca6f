/*
 * Merges the materials of the selected parts into one that can be shown, and keeps two bit masks
 * beside it: where the parts differ, and what the user has set. The constructor loads the first
 * part's attribute and folds the others into it, which fills mixedMask; the setters fill
 * changedMask. A value counts as mixed while its bit is in the first mask and not in the second.
 * NewCommand hands over the material with changedMask, so code that writes to the material
 * directly has to call NoteChanged as well.
 */
#include "App/Dialog/Paint/MaterialEdit.h"

#include <cmath>

namespace {

constexpr float kSameShare = 0.00015258f; // reflectances closer than this are one

MaterialField FieldOf(ColorSlot slot)
{
    return slot == kFillSlot ? kMaterialFill : slot == kStrokeSlot ? kMaterialStroke : kMaterialShade;
}

uint32_t AllBitsOf(ColorSlot slot)
{
    return FieldOf(slot) | kAllInks << (kInksPerColor * slot);
}

// A gray's tone lies where the cyan does, and the tint behind the black.
uint32_t BitOf(ColorSlot slot, Ink ink)
{
    // With five inks to a colour, the tint in slot 1 is kCyanBit shifted by 5 * 1 + 4 = 9 places.
    const int place = ink == Ink::kTone ? 0 : ink == Ink::kTint ? kInksPerColor - 1 : static_cast<int>(ink);
    return kCyanBit << (kInksPerColor * slot + place);
}

uint32_t DifferingBits(ColorSlot slot, const ColorValue& a, const ColorValue& b)
{
    const uint32_t tint = BitOf(slot, Ink::kTint), all = AllBitsOf(slot);
    // Another kind or pattern makes the whole slot differ, the field's own bit included. Past this
    // test, two process colours that differ in cyan alone give just the cyan bit, without that of
    // the field.
    if (a.kind != b.kind || a.pattern != b.pattern)
        return all;
    // The same custom colour in two tints gives the tint's bit and nothing else.
    if (a.kind == kColorCustom)
        return (a.SameCustom(b) ? 0 : all & ~tint) | (a.tint == b.tint ? 0 : tint);
    uint32_t bits = 0;
    for (const Ink ink : {Ink::kCyan, Ink::kMagenta, Ink::kYellow, Ink::kBlack})
        if (StrengthOf(a, ink) != StrengthOf(b, ink))
            bits |= BitOf(slot, ink);
    return bits;
}

bool IsNameless(const ColorValue& color)
{
    return color.kind == kColorCustom && !color.GetName();
}

bool HasInks(const ColorValue& color)
{
    return color.kind == kColorProcess || color.kind == kColorCustom;
}

} // namespace

// --- Loading

MaterialEdit::MaterialEdit(const PaintAttributeTable& table, const IntList& selected, bool canBePainted)
    : canBePainted(canBePainted && !selected.IsEmpty()),
      attrIndex(selected.IsEmpty() ? table.currentIndex : selected[0])
{
    // The first attribute must be in place before the others are compared with it. With an empty
    // selection it is the table's current one, and canBePainted is false.
    material = table[attrIndex];
    CollectSelectionColors(table, selected);
}

void MaterialEdit::CollectSelectionColors(const PaintAttributeTable& table, const IntList& selected)
{
    for (int32_t i = 1; i < selected.Count(); ++i) {
        if (selected[i] == selected[i - 1] || selected[i] == attrIndex)
            continue;
        const PaintAttribute& next = table[selected[i]];
        // Compared with the table's entry and not with material, which earlier passes may have
        // blanked in part.
        areAlike = areAlike && next.Equals(table[attrIndex]);
        MergeColor(kFillSlot, next.fillColor);
        MergeColor(kStrokeSlot, next.strokeColor);
        MergeColor(kShadeSlot, next.shadeColor);
        MergeShading(next);
        if (next.lineWidth != material.lineWidth)
            mixedMask |= kMaterialLineWidth;
        if (next.GetBlends() != material.GetBlends())
            mixedMask |= kMaterialBlends;
    }
}

// Colours that differ become one of the kind that can hold them all, which is blank but for the inks that they share.
void MaterialEdit::MergeColor(ColorSlot slot, const ColorValue& next)
{
    ColorValue& color = ColorToEdit(slot);
    if (color.Equals(next))
        return;
    // The bits are taken before the kind changes below, since a difference in kind marks the whole
    // slot. They add up over the parts: an ink blanked to 0 stays mixed even if a later part
    // really has 0.
    mixedMask |= DifferingBits(slot, color, next);
    // A gray that meets a process colour becomes a process colour with its four inks at 0, as the
    // whole slot differs. Two process colours that differ in cyan keep their kind and lose the
    // cyan alone.
    if (!HasInks(color))
        color.kind = HasInks(next) ? kColorProcess : kColorGray;
    for (const Ink ink : {Ink::kCyan, Ink::kMagenta, Ink::kYellow, Ink::kBlack})
        if (mixedMask & BitOf(slot, ink))
            SetStrength(color, ink, 0);
    color.SetPattern(nullptr); // or parts without a colour would take it
}

// The richest of the models is shown; a value counts only where the model uses it.
void MaterialEdit::MergeShading(const PaintAttribute& next)
{
    constexpr uint32_t kGloss = kMaterialReflection | kMaterialExponent;
    const int32_t model = material.GetShader(), nextModel = next.GetShader();
    // Flat followed by diffuse marks the shader and the ambient share, and shows diffuse. A Phong
    // part after that adds the gloss and shows Phong.
    if (nextModel != model) {
        mixedMask |= kMaterialShader;
        if (model == kShadeFlat)
            mixedMask |= kMaterialAmbient | (nextModel == kShadePhong ? kGloss : 0);
        else if (model == kShadeDiffuse && nextModel != kShadeFlat)
            mixedMask |= kGloss;
        if (model == kShadeFlat || (model == kShadeDiffuse && nextModel != kShadeFlat))
            material.SetShader(nextModel);
    }

    // The two reflectances are compared with a tolerance, the exponent exactly.
    const auto differ = [](float a, float b) { return std::abs(a - b) >= kSameShare; };
    if ((nextModel == kShadeDiffuse || nextModel == kShadePhong) && differ(next.ka, material.ka))
        mixedMask |= kMaterialAmbient;
    if (nextModel == kShadePhong && differ(next.ks, material.ks))
        mixedMask |= kMaterialReflection;
    if (nextModel == kShadePhong && next.Sp != material.Sp)
        mixedMask |= kMaterialExponent;
}

// --- Colours

const ColorValue& MaterialEdit::ColorIn(ColorSlot slot) const
{
    return slot == kFillSlot ? material.fillColor : slot == kStrokeSlot ? material.strokeColor : material.shadeColor;
}

void MaterialEdit::SetColor(ColorSlot slot, const ColorValue& color)
{
    ColorToEdit(slot) = color;
    changedMask |= AllBitsOf(slot);
}

void MaterialEdit::SetInk(ColorSlot slot, Ink ink, float strength)
{
    SetStrength(ColorToEdit(slot), ink, strength);
    // The field no longer counts as mixed after this, but the other inks of a mixed colour do
    // until they are set too.
    changedMask |= FieldOf(slot) | BitOf(slot, ink);
}

bool MaterialEdit::IsInkMixed(ColorSlot slot, Ink ink) const
{
    return mixedMask & ~changedMask & BitOf(slot, ink);
}

bool MaterialEdit::IsColorUnknown(ColorSlot slot) const
{
    const uint32_t tint = BitOf(slot, Ink::kTint), tone = BitOf(slot, Ink::kTone);
    // A gray needs its tone alone. For the other kinds a mixed tint is left out, so it does not
    // make the colour unknown.
    const uint32_t needed = ColorIn(slot).kind == kColorGray ? tone : AllBitsOf(slot) & ~tint;
    return (mixedMask & ~changedMask & needed) || IsNameless(ColorIn(slot));
}

// --- The whole

bool MaterialEdit::CanBeShown() const
{
    const ColorValue &fill = material.fillColor, &stroke = material.strokeColor;
    return (fill.kind != kColorNone || stroke.kind != kColorNone) && !fill.pattern && !stroke.pattern &&
           !IsUntouchedMixture() && !IsNameless(fill) && !IsNameless(stroke);
}

bool MaterialEdit::CanBeApplied() const
{
    // One change by the user is enough to lift the bar on a mixture, as changedMask then says what
    // to apply. Unlike CanBeShown, this also wants a name for a custom shade colour.
    return canBePainted && !IsUntouchedMixture() && !IsNameless(material.fillColor) &&
           !IsNameless(material.strokeColor) && !IsNameless(material.shadeColor);
}

ApplyMaterialCommand* MaterialEdit::NewCommand(CommandTarget target, PaintAttributeTable& table) const
{
    // One attribute can stand for the whole selection only while the parts are equal in
    // everything, which areAlike tells.
    return new ApplyMaterialCommand(target, table, material, changedMask,
                                    areAlike ? attrIndex : ApplyMaterialCommand::kPerPart);
}
