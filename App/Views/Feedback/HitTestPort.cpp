/*
 * Answers whether art touches a small square around a point by taking its drawing calls as tests:
 * fills and strokes ask the port about its current path, and an image becomes a closed quad that
 * is tested as a fill. ViewHitTest opens the view, saves the port's state and sets up square,
 * reach, clip and matrix.
 */
#include "App/Views/Feedback/HitTestPort.h"

#include "App/Framework/Services/PixelGeometry.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "App/Geometry/Fixed.h"
#include "App/Geometry/Matrix4.h"
#include "App/Geometry/View/ViewMapping.h"

#include <algorithm>

constexpr int32_t kHitReach = 2; // pixels

static PVXRect16 ToRect16(const IntRect& rect)
{
    // Clamps, as a plain cast would wrap a far edge round to the other side.
    const auto edge = [](int32_t value) { return static_cast<int16_t>(std::clamp(value, INT16_MIN, INT16_MAX)); };
    return {edge(rect.left), edge(rect.top), edge(rect.right), edge(rect.bottom)};
}

HitTestPort::HitTestPort(GfxPort& view, PaintAttributeTable& attributes) : HitPort(attributes), view(view)
{
    port = view.port;
}

void HitTestPort::SetTestRect(const IntPoint& point)
{
    testRect = Enlarged({point.x, point.y, point.x, point.y}, kHitReach);
}

// By the rule that fills are painted with.
int HitTestPort::FillPath()
{
    const PVXRect16 rect = ToRect16(testRect);
    return PVXInFill(port, &rect);
}

int HitTestPort::StrokePath()
{
    const PVXRect16 rect = ToRect16(testRect);
    return PVXInStroke(port, &rect);
}

// The matrix takes the unit square to where the image lies.
int HitTestPort::DrawImage(const RasterData&, const PVXFixedMatrix& matrix, int)
{
    // Puts the matrix back on return, so that the image's own doesn't reach the art after it.
    const SavedGState saved(*this);
    PVXConcat(port, &matrix, false);
    PVXNewPath(port);
    const PVXPoint origin{0, 0};
    PVXMoveTo(port, &origin);
    for (const PVXPoint& corner : {PVXPoint{kFixedOne, 0}, PVXPoint{kFixedOne, kFixedOne}, PVXPoint{0, kFixedOne}})
        PVXLineTo(port, &corner);
    PVXClosePath(port);
    return FillPath();
}

ViewHitTest::ViewHitTest(ViewWindow& window, const IntPoint& point)
    : open(*window.viewPort),
      port(*window.gfxPort, *window.GetArtworkAttributes()),
      saved(port)
{
    port.SetTestRect(point);
    port.pixelSize = 1 / window.viewMapping->GetMatrix().m[0]; // masks give thin art room as they do when it is painted
    // The reach in the art's own units: at a scale of 2 a pixel is 0.5, and two pixels are 1.
    port.SetReach(kHitReach * port.pixelSize);
    port.ClipRect(window.GetClientRect());
    port.SetMatrix(window.viewMapping->GetMatrix());
}
