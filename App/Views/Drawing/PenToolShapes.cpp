/*
 * Follows a drag that spans an ellipse or a rectangle, plain or rounded, and answers the command
 * that creates it. TrackShape picks the table row for the tool, TrackFrame redraws an outline
 * until the release, and FrameOf works out the frame from the two ends of the drag. The command
 * gets the kind of shape and the final frame, not the outline.
 */
#include "App/Views/Drawing/PenTool.h"

#include "App/Art/Paths/ArtPath.h"
#include "App/Commands/Paths/CreateShapeCommand.h"
#include "App/Commands/Transform/Motions.h"
#include "App/Geometry/View/ViewMapping.h"
#include "App/Render/ShapePaths.h"
#include "App/Views/Artwork/LiveDrag.h"
#include "App/Views/Artwork/ObjectWindow.h"
#include "App/Views/Feedback/DragReadout.h"

#include <optional>

namespace {

constexpr int32_t kShortestDrag = 3; // pixels

struct ShapeTool {
    CreateShapeCommand::Shape shape;
    ArtPath* (*makePath)(const Rect2D& frame);
};

// From kEllipseTool on.
constexpr ShapeTool kShapeTools[] = {
    {CreateShapeCommand::kEllipse, MakeEllipsePath},
    {CreateShapeCommand::kRectangle, MakeRectanglePath},
    {CreateShapeCommand::kRoundedRectangle, MakeRoundedRectPath},
};

// A centred frame reaches as far behind the start as before it, so it is twice the drag. From (10,
// 10) with size (30, -20), a square runs from (10, -20) to (40, 10), and a centred square from
// (-20, -20) to (40, 40).
Rect2D FrameOf(const Point2D& start, Point2D size, bool isSquare, bool isCentred)
{
    if (isSquare) {
        const float side = std::max(std::abs(size.x), std::abs(size.y));
        size = {size.x > 0 ? side : -side, size.y > 0 ? side : -side};
    }
    Rect2D frame(isCentred ? start - size : start);
    frame.Extend(start + size);
    return frame;
}

// None when the mouse has hardly moved.
std::optional<Rect2D> TrackFrame(ObjectWindow& window, const IntPoint& press, const ShapeTool& tool)
{
    const Point2D start = window.DeviceToPage(press);
    std::optional<Rect2D> frame;
    std::unique_ptr<ArtPath> outline;
    for (LiveDrag drag(window, press); drag.Poll();) {
        IntPoint point = drag.ScrollToPoint();
        // Holds back the start alone: once there is a frame, a mouse that comes back to the press
        // still changes it.
        if (!frame && std::max(std::abs(point.x - press.x), std::abs(point.y - press.y)) < kShortestDrag)
            continue;
        // A press at (100, 50) dragged to (140, 50) counts as (140, 51).
        point = {point.x + (point.x == press.x), point.y + (point.y == press.y)}; // no shape is flat
        frame = FrameOf(start, window.DeviceToPage(point) - start, drag.ShiftDown(), drag.AltDown());
        dragReadout->ShowSize(InSpace(frame->MaxCorner() - frame->MinCorner()));
        outline.reset(tool.makePath(*frame));
        drag.ShowFeedback(*frame, [&] {
            // Without an outline nothing is drawn, but the frame goes on following the mouse.
            if (outline)
                outline->Draw(*window.viewMapping, kDrawAll);
        });
    }
    return frame;
}

} // namespace

Command* PenTool::TrackShape(const IntPoint& point, int32_t tool)
{
    const ShapeTool& chosen = kShapeTools[tool - kEllipseTool];
    const std::optional<Rect2D> frame = TrackFrame(window, point, chosen);
    if (!frame)
        return nullptr;
    return window.NewCommand<CreateShapeCommand>(*window.GetArtworkAttributes(), *window.artwork, chosen.shape, *frame);
}
