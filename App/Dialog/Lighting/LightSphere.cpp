/*
 * Paints a sphere lit by a list of lights, and converts between light directions, view vectors and
 * pixels of the picture. The constructor works out the normals once; RenderPreview shades with
 * them into shadedBitmap and adds the markers, and the two With functions draw on copies of that
 * result. Whatever converts or shades goes through paletteMatrix, so it has to be set first. A
 * drag runs the other way: LightAt finds the light, DraggedTo turns pointer positions into view
 * vectors, and ViewToLight writes the outcome into a light.
 */
#include "App/Dialog/Lighting/LightSphere.h"

#include "App/Dialog/Items/Swatches.h"
#include "App/Render/Shading/ShadeContext.h"

#include <cmath>
#include <numbers>

namespace {

constexpr float kSilhouetteDepth = 1e-5f;
constexpr int32_t kSphereMargin = 6, kMarkerMargin = 3; // pixels, from the picture's edge
constexpr int32_t kMarkerRadius = 4;                    // and how near a press must come
constexpr int kMarkerDashes = 6;
constexpr RgbaColor kSelectionColor = {255, 140, 0}; // shows on the light side as on the dark one

Point2D ToPoint(const IntPoint& pixel)
{
    return {static_cast<float>(pixel.x), static_cast<float>(pixel.y)};
}

// One that is behind the sphere is a dotted ring.
void DrawMarker(SmoothPicture& picture, const IntPoint& at, bool isBehind)
{
    // The sine changes sign twelve times on the way round, which gives six black arcs with six
    // white ones between them.
    const auto dots = [at](int32_t x, int32_t y) {
        return std::sin(kMarkerDashes * std::atan2(y - at.y, x - at.x) + 1) > 0 ? kInkBlack : kPaperWhite;
    };
    if (!isBehind)
        picture.FillDisc(ToPoint(at), kMarkerRadius, SmoothPicture::Plain(kPaperWhite));
    picture.StrokeCircle(ToPoint(at), kMarkerRadius, isBehind ? dots : SmoothPicture::Plain(kInkBlack));
}

void DrawSelectionRing(SmoothPicture& picture, const IntPoint& at)
{
    for (const float radius : {kMarkerRadius + 1.0f, kMarkerRadius + 1.7f})
        picture.StrokeCircle(ToPoint(at), radius, SmoothPicture::Plain(kSelectionColor));
}

} // namespace

LightSphere::LightSphere(int32_t side) : shadedBitmap(side, kPaperWhite)
{
    BuildNormalGrid();
}

float LightSphere::Radius() const
{
    return static_cast<float>(Middle() - kSphereMargin);
}

// The normals lean evenly from the middle to the rim, like those of no true sphere: so each light has a wide spot.
void LightSphere::BuildNormalGrid()
{
    // With a side of 100, rim is 48 and Radius() is 44, so the shaded disc ends before the normals
    // do. The middle gets (0, 0, -1); a pixel 24 to the right gets (24, 0, -24) before
    // normalizing, a lean of 45 degrees.
    const auto rim = static_cast<float>((shadedBitmap.Side() - kMarkerMargin) / 2);
    for (int32_t row = 0; row < shadedBitmap.Side(); ++row) {
        for (int32_t column = 0; column < shadedBitmap.Side(); ++column) {
            const auto x = static_cast<float>(column - Middle()), y = static_cast<float>(Middle() - row);
            const float distance = std::hypot(x, y);
            normalGrid.push_back(distance < rim ? Normalized({x, y, distance - rim}) : Vector3());
        }
    }
}

// --- Directions

Vector3 LightSphere::LightToView(const Light& light) const
{
    return Normalized(TransformPoint3(Normalized(light.direction), paletteMatrix));
}

void LightSphere::ViewToLight(const Vector3& view, Light& light) const
{
    // No inverse is computed: the way back uses the same paletteMatrix, in the column form of the
    // transform.
    light.direction = Normalized(TransformPointColumn3(paletteMatrix, view));
}

bool LightSphere::IsBehind(const Vector3& view)
{
    return view.z > kSilhouetteDepth;
}

bool LightSphere::IsOnSilhouette(const Vector3& view)
{
    return std::abs(view.z) <= kSilhouetteDepth;
}

// --- Places

IntPoint LightSphere::MapToPreview(const Vector3& view) const
{
    // For a side of 100, a view of (0.5, 0.5) in x and y lands on pixel (72, 28). Parts beyond 2,
    // and NaN too, count as 0, so lround is not given a number that its result cannot hold.
    const auto pixels = [this](float part) {
        return std::abs(part) <= 2 ? static_cast<int32_t>(std::lround(part * Radius())) : 0; // a file may hold anything
    };
    return {Middle() + pixels(view.x), Middle() - pixels(view.y)};
}

int32_t LightSphere::LightAt(const PtrList<Light>& lights, const IntPoint& point) const
{
    for (int32_t index = 0; index < lights.Count(); ++index) {
        const IntPoint marker = MapToPreview(LightToView(*lights[index]));
        if (std::abs(marker.x - point.x) <= kMarkerRadius && std::abs(marker.y - point.y) <= kMarkerRadius)
            return index;
    }
    return -1;
}

// Towards the rim the sphere goes over into a hyperbola, so that the pointer can leave it.
Vector3 LightSphere::DraggedTo(const IntPoint& point, const Vector3& from) const
{
    const auto x = static_cast<float>(point.x - Middle()), y = static_cast<float>(Middle() - point.y);
    const float distance = std::hypot(x, y), bend = Radius() / std::numbers::sqrt2_v<float>;
    // Both formulas meet at bend: for a radius of 44 it is about 31.1, and either gives a height
    // of 31.1 there. At distance 44 the hyperbola still gives 22. Distance 0 takes the square
    // root, so it is never divided by.
    const float height =
        distance < bend ? std::sqrt(Radius() * Radius() - distance * distance) : bend * bend / distance;
    return Normalized({x, y, from.z < 0 ? -height : height});
}

// --- Pictures

void LightSphere::RenderPreview(const PtrList<Light>& lights)
{
    // A fresh picture drops the old markers, and stays white when one of the returns below is
    // taken. It keeps its side, because normalGrid is indexed by it.
    shadedBitmap = SmoothPicture(shadedBitmap.Side(), kPaperWhite);
    PaintAttributeTable previewAttributes;
    ShadeContext shading;
    if (lights.IsEmpty() || shading.SetupLights(lights, &paletteMatrix) ||
        previewAttributes.AppendNew(new PaintAttribute))
        return;
    shading.SetAttrList(&previewAttributes, false);
    shadedBitmap.FillDisc(ToPoint({Middle(), Middle()}), Radius(), [&](int32_t x, int32_t y) {
        return shading.ColorAt(0, normalGrid[y * shadedBitmap.Side() + x]).ToRGB8();
    });
    for (const Light* light : lights)
        if (const Vector3 view = LightToView(*light); light->kind == kLightInfinite)
            DrawMarker(shadedBitmap, MapToPreview(view), IsBehind(view));
}

SmoothPicture LightSphere::WithSelection(const Light& light) const
{
    SmoothPicture compositeBitmap = shadedBitmap;
    if (light.kind == kLightInfinite)
        DrawSelectionRing(compositeBitmap, MapToPreview(LightToView(light)));
    return compositeBitmap;
}

SmoothPicture LightSphere::WithDraggedMarker(const Vector3& view) const
{
    SmoothPicture compositeBitmap = shadedBitmap;
    DrawMarker(compositeBitmap, MapToPreview(view), IsBehind(view));
    DrawSelectionRing(compositeBitmap, MapToPreview(view));
    return compositeBitmap;
}
