/*
 * Turns normals and lights into shade values, and divides their range into the bands of a ramp.
 * SetAttrList and SetupLights come first, since the other methods read the table and the lamps
 * they leave here. TakeUp copies the paint of one attribute into members that ShadeColor reads
 * later, so taking up another attribute in between changes the colours that follow.
 */
#include "App/Render/Shading/ShadeContext.h"

#include "App/Geometry/Matrix4.h"
#include "App/Render/Shading/Highlight.h"
#include "App/Scene/Light.h"

#include <algorithm>

constexpr float kHighestShade = kShadeRange - 1;

Vector3 ReflectVector(const Vector3& v, const Vector3& normal)
{
    return v - normal * (2 * Dot(v, normal));
}

ShadeContext::~ShadeContext()
{
    // Frees the table if it is owned.
    SetAttrList(nullptr, false);
}

int ShadeContext::SetupLights(const PtrList<Light>& sceneLights, const Matrix4* turn)
{
    lights.clear();
    try {
        // Room for all lamps is made here, inside the try, so that adding them below needs no more
        // memory.
        lights.reserve(static_cast<std::size_t>(sceneLights.Count()));
    } catch (const std::bad_alloc&) {
        return 1;
    }
    for (const Light* light : sceneLights) {
        // A matrix may change lengths, so the turned direction is brought back to length 1.
        // Without a matrix it is copied as it is and must have that length already.
        const Vector3& direction = light->direction;
        lights.push_back(
            {turn ? Normalized(TransformPoint3(Normalized(direction), *turn)) : direction, light->color.x});
    }
    return 0;
}

void ShadeContext::SetAttrList(PaintAttributeTable* table, bool owns)
{
    // Passing the same table again only changes who owns it.
    if (ownsAttributes && attributes != table)
        delete attributes;
    attributes = table;
    ownsAttributes = owns;
}

bool ShadeContext::IsUniformColor(int32_t index) const
{
    const PaintAttribute& paint = AttributeAt(index);
    const int32_t shader = paint.GetShader();
    if (paint.fillColor.kind == kColorNone || shader == kShadeFlat)
        return true;
    const bool isMatt = shader == kShadeDiffuse || (shader == kShadePhong && paint.ks == 0);
    return isMatt && (paint.ka == 1 || paint.fillColor.Equals(paint.shadeColor));
}

// --- Shade values

static bool IsMatt(int32_t model)
{
    return model == kShadeFlat || model == kShadeDiffuse;
}

void ShadeContext::TakeUp(int32_t index)
{
    const PaintAttribute& paint = AttributeAt(index);
    fillColor = paint.fillColor;
    shadeColor = paint.shadeColor;
    model = paint.GetShader();
    // Flat paint counts as fully lit from all around, which leaves kd at 0.
    ka = model == kShadeFlat ? 1 : paint.ka;
    kd = IsMatt(model) ? 1 - ka : paint.kd;
    ks = IsMatt(model) ? 0 : paint.ks;
}

// The lights add up, so that a further one makes nothing darker. Their matt light fills the lower half of the range at
// most; a highlight is what a light gives beyond its own, and keeps its form where others have filled that half.
float ShadeContext::ShadeValue(const PaintAttribute& paint, const Vector3& normal, const Vector3& highlight) const
{
    constexpr double kMattHalf = 0.5;
    const int32_t shader = paint.GetShader();
    const bool isGlossy = shader == kShadePhong && paint.ks > 0;
    double diffuse = 0;
    double gloss = 0;
    for (const Lamp& light : lights) {
        const double facing = Dot(normal, light.direction);
        // A light behind the surface gives no highlight either.
        if (!(facing > 0))
            continue;
        // With intensity 1 and a facing of 0.8, own is 0.64. Diffuse paint gets about 2560 from
        // it; Phong paint gets 1280, and a highlight of strength 1 adds the remaining 0.68, which
        // reaches the top of the range.
        const double own = std::min(facing * facing * light.intensity, 1.0);
        diffuse += own;
        const float mirrored = isGlossy ? static_cast<float>(Dot(highlight, light.direction)) : 0;
        if (mirrored > 0)
            gloss += HighlightStrength(mirrored, paint.Sp) * (light.intensity - kMattHalf * own);
    }
    diffuse = std::min(diffuse, 1.0);
    const double share = shader == kShadePhong ? kMattHalf * diffuse + gloss : diffuse;
    const float value = static_cast<float>(share * kShadeRange);
    return value >= kShadeRange ? kHighestShade : value;
}

float ShadeContext::ColorAtPatch(int32_t index, const Vector3& normal, const Vector3& highlight) const
{
    return ShadeValue(AttributeAt(index), normal, highlight);
}

ColorValue ShadeContext::ColorAt(int32_t index, const Vector3& normal, const Vector3& highlight)
{
    return ColorAtVertex(index, FillColorOf(index), normal, highlight);
}

ColorValue ShadeContext::ColorAtVertex(int32_t index, const ColorValue& fill, const Vector3& normal,
                                       const Vector3& highlight)
{
    // This must come before ShadeColor, which works with the model and the shares of the attribute
    // taken up.
    TakeUp(index);
    return ShadeColor(ColorAtPatch(index, normal, highlight), fill);
}

// --- The ramp

void ShadeContext::ComputeRamp(int32_t index, int32_t steps)
{
    TakeUp(index);
    // At least one step keeps the division in RampValueAt from being by zero.
    rampSteps = std::max(steps, 1);
}

int32_t ShadeContext::FindRampIndex(float value) const
{
    // A value on the upper end of a band still belongs to it, and the last band takes whatever
    // lies above.
    int32_t band = 0;
    while (band < rampSteps - 1 && value > RampValueAt(band))
        ++band;
    return band;
}

float ShadeContext::RampValueAt(int32_t band) const
{
    band = std::max(band, 0);
    // The division is between integers: 3 steps end at 1333, 2666 and 3999, so a value of 1334
    // falls into band 1.
    return band < rampSteps ? static_cast<float>((band + 1) * (kShadeRange / rampSteps)) : kHighestShade;
}
