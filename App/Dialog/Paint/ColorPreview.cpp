/*
 * Draws a small shaded ball from a stack of discs. The constructor works out position, normal and
 * highlight direction once, for a ball of unit size; Shade scales them to the picture and asks the
 * renderer for the colour of each disc under a single default light.
 */
#include "App/Dialog/Paint/ColorPreview.h"

#include "App/Dialog/Items/Swatches.h"
#include "App/Render/Shading/ShadeContext.h"
#include "App/Scene/Light.h"

#include <cmath>

constexpr int kDiscCount = 32;
constexpr float kBallRadius = 0.95f;
constexpr float kDrift = 3.0f / 128; // of a disc from the one below it, for each unit of its radius
constexpr float kDrop = 4.0f / 128;  // of all discs
constexpr RgbaColor kBackground = {128, 128, 128};

ColorPreview::ColorPreview()
{
    float drift = 0;
    for (int ring = 0; ring < kDiscCount; ++ring) {
        // x runs from -1 at the rim to -1/32 next to the centre, so the radius shrinks from 0.95
        // to about 0.03.
        const float x = static_cast<float>(ring) / kDiscCount - 1, z = -std::sqrt(1 - x * x);
        const float radius = -x * kBallRadius;
        drift += radius * kDrift;
        // This is the view from (0, 0, -1) reflected at the normal, 2(n·v)n - v, divided by -z;
        // Normalized takes the factor out again. At the rim z is 0 and 1 / z has no value, hence
        // the zero vector.
        const Vector3 highlight = z == 0 ? Vector3() : Normalized({2 * x, 0, 2 * z - 1 / z});
        discs.push_back({{drift, drift - kDrop}, radius, {x, 0, z}, highlight});
    }
}

SmoothPicture ColorPreview::Shade(const PaintAttribute& material, int32_t side) const
{
    SmoothPicture picture(side, kBackground);
    const float scale = static_cast<float>(side) / 2, middle = static_cast<float>(side - 1) / 2;
    const auto centreOf = [=](const Disc& disc) {
        return Point2D{middle + disc.centre.x * scale, middle - disc.centre.y * scale};
    };

    Light light;
    PtrList<Light> lights;
    PaintAttributeTable attributes;
    ShadeContext shading;
    // Each of these calls reports failure with a result other than zero; the picture then shows
    // just the background.
    if (lights.Append(&light) || shading.SetupLights(lights, nullptr) || attributes.AppendNew(material.Clone()))
        return picture;
    shading.SetAttrList(&attributes, false);

    // The outermost disc goes first, so that each smaller one covers the middle of those before
    // it.
    if (material.fillColor.kind != kColorNone)
        for (const Disc& disc : discs)
            picture.FillDisc(centreOf(disc), disc.radius * scale,
                             SmoothPicture::Plain(ScreenColorOf(shading.ColorAt(0, disc.normal, disc.highlight))));
    if (material.strokeColor.kind != kColorNone)
        picture.StrokeCircle(centreOf(discs.front()), kBallRadius * scale,
                             SmoothPicture::Plain(ScreenColorOf(material.strokeColor)));
    return picture;
}
