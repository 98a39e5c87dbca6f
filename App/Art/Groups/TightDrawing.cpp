#include "App/Art/Groups/TightDrawing.h"

#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Geometry/View/GfxPort.h"
#include "App/System/ScopedValue.h"

#include <algorithm>
#include <numbers>

TightDrawing::TightDrawing(GfxPort& port, PaintAttributeTable& attributes, const Matrix4& toPixels, const Rect2D& shown,
                           ViewMapping* guides)
    : port(port),
      attributes(attributes),
      guides(guides),
      inPlace(toPixels),
      aside(toPixels),
      area(shown)
{
    // In pixels. Few edges run in this direction; and to the top left, a shape that ends at the centre of a pixel does
    // not take it.
    constexpr double kHairX = -1.0 / 128, kHairY = -1.0 / 180;
    aside.Translate(kHairX, kHairY, 0);
    const float reach = FarthestReach();
    area.Inset(-reach, -reach);
}

// From the bounds of any item to the last pixel that it takes: at most to the tip of a corner as sharp as the widest
// stroke can have.
float TightDrawing::FarthestReach() const
{
    constexpr float kSquareCap = std::numbers::sqrt2_v<float>;
    constexpr float kMostWidened = 1.5f, kRounding = 3; // pixels; thin lines and fills are widened to be seen
    float tip = 0;
    for (int32_t index = PaintAttributeTable::kNoIndex; index < attributes.Count(); ++index) {
        const PaintAttribute& paint = attributes[index];
        const float halfWidth = (paint.lineWidth + kMostWidened * port.pixelSize) / 2;
        tip = std::max(tip, halfWidth * std::max(paint.miterLimit, kSquareCap));
    }
    return tip + kRounding * port.pixelSize;
}

int TightDrawing::Draw(ArtList& art)
{
    for (Art* const item : art)
        if (const int answer = Draw(*item))
            return answer;
    return 0;
}

int TightDrawing::Draw(Art& item)
{
    if (!area.Intersects(item.Bounds()))
        return 0;
    if (item.GetType() == kTypeArtGroup && !(item.flags & (kArtMask | kArtHidden)))
        return Draw(AsInnerContainer(&item)->children);
    if (const int answer = DrawAside(item))
        return answer;
    port.SetMatrix(inPlace);
    DrawMode mode = kDrawPaint;
    return item.DrawToPort(port, attributes, mode, guides);
}

// Without strokes and thin parts: those that are a pixel wide would now and then become two wide. Placed artwork has
// both, since its strokes have become outlines.
int TightDrawing::DrawAside(Art& item)
{
    const ScopedValue exactly(port.pixelSize, 0);
    const bool isShape = item.GetType() == kTypeArtPath || item.GetType() == kTypeArtCompound;
    if (!isShape && (item.GetFlagsDeep() & (kArtStroked | kArtFrame)))
        return 0;
    port.SetMatrix(aside);
    DrawMode mode = isShape ? kDrawStartColored : kDrawPaint;
    const int answer = item.DrawToPort(port, attributes, mode, nullptr);
    const bool hasPath = mode == kDrawAddOutline;
    return !answer && hasPath && port.FillPath() ? kPainted : answer;
}
