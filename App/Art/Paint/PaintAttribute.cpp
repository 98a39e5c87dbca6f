/*
 * Keeps the values of a paint attribute in range, copies them and compares them. Copying goes
 * through AssignFrom, which reports a name that found no memory; Clone turns that report into
 * null, while the copy constructor and assignment drop it. What Hash takes in must also count in
 * Equals, or equal attributes would get different hashes.
 */
#include "App/Art/Paint/PaintAttribute.h"

#include "App/Art/Paint/Hasher.h"
#include "App/System/Strings.h"

#include <algorithm>
#include <cstring>
#include <memory>

void PaintSettings::SetBlends(int32_t steps)
{
    // No lower limit, since values below 1 leave the choice to the renderer: 300 becomes 256, -1
    // stays.
    nBlends = std::min(steps, kMostBlends);
}

void PaintSettings::SetShader(int32_t model)
{
    shader = std::clamp<int32_t>(model, kShadePhong, kShadeDiffuse);
}

PaintAttribute::PaintAttribute()
    : fillColor(ColorValue::Gray(1)),
      strokeColor(ColorValue::Gray(0)),
      shadeColor(ColorValue::Gray(0))
{
}

PaintAttribute::PaintAttribute(const PaintAttribute& other) : PaintAttribute()
{
    AssignFrom(other);
    // AssignFrom copies just the dashes in use; this brings the rest of the array along.
    std::copy_n(other.dashLengths, kMostDashes, dashLengths);
}

PaintAttribute::~PaintAttribute()
{
    ReleaseBlock(name);
}

PaintAttribute& PaintAttribute::operator=(const PaintAttribute& other)
{
    AssignFrom(other);
    return *this;
}

PaintAttribute* PaintAttribute::Clone() const
{
    std::unique_ptr<PaintAttribute> copy(new PaintAttribute);
    return copy && copy->AssignFrom(*this) == 0 ? copy.release() : nullptr;
}

int PaintAttribute::AssignFrom(const PaintAttribute& other)
{
    int failure = fillColor.AssignFrom(other.fillColor);
    failure |= strokeColor.AssignFrom(other.strokeColor);
    failure |= shadeColor.AssignFrom(other.shadeColor);
    PaintSettings::operator=(other);
    // dashCount is already the other's, because the settings were assigned just before.
    std::copy_n(other.dashLengths, dashCount, dashLengths);
    marks = other.marks;
    return SetName(other.name) | failure;
}

void PaintAttribute::SetDefaults()
{
    const float keptFactor = rgbFactor;
    PaintSettings::operator=(PaintSettings());
    rgbFactor = keptFactor;
    std::fill_n(dashLengths, kMostDashes, 0.0f);
    marks = 0;
    SetName(nullptr);
}

void PaintAttribute::SetDefaultColors()
{
    fillColor = ColorValue::Gray(0.75f);
    strokeColor = ColorValue();
    shadeColor = ColorValue::Gray(0);
}

int PaintAttribute::SetName(const char* text)
{
    if (text && text == name)
        return 0;
    const bool hasText = text && *text;
    char* const copy = hasText ? DupString(text) : nullptr;
    // The copy is made before the old name goes, so text may point into that name. Without memory
    // the attribute ends up unnamed.
    ReleaseBlock(name);
    name = copy;
    return hasText && !copy;
}

void PaintAttribute::SetDash(float phase, const float* lengths, int32_t count)
{
    dashPhase = phase;
    dashCount = std::clamp(count, 0, kMostDashes);
    std::copy_n(lengths, dashCount, dashLengths);
}

void PaintAttribute::GetDash(float& phase, float* lengths, int32_t& count) const
{
    phase = dashPhase;
    count = dashCount;
    std::copy_n(dashLengths, dashCount, lengths);
}

bool PaintAttribute::Equals(const PaintAttribute& other) const
{
    const bool sameName = name && other.name ? std::strcmp(name, other.name) == 0 : name == other.name;
    // The settings are compared before the dashes because they hold dashCount: once they match,
    // one count serves both arrays.
    return sameName && PaintSettings::operator==(other) && fillColor.Equals(other.fillColor) &&
           strokeColor.Equals(other.strokeColor) && shadeColor.Equals(other.shadeColor) &&
           std::equal(dashLengths, dashLengths + dashCount, other.dashLengths);
}

uint32_t PaintAttribute::Hash() const
{
    // Dashes, caps and the shader are left out, so attributes that differ only there share a hash
    // and Equals has to tell them apart.
    Hasher hasher;
    fillColor.AddTo(hasher);
    strokeColor.AddTo(hasher);
    shadeColor.AddTo(hasher);
    hasher.AddFloat(lineWidth);
    hasher.AddFloat(ka);
    hasher.AddFloat(kd);
    hasher.AddFloat(ks);
    hasher.Add(static_cast<uint32_t>(Sp));
    hasher.AddText(name);
    return hasher.Get();
}
