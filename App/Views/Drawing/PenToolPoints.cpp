/*
 * Turns a press with one of the four point tools into a command, and picks the cursor that tells
 * beforehand whether a press would do anything. CanAct is the one test behind both, so cursor and
 * press agree. Adding, deleting and cutting hand the clicked page point to a command at once,
 * while DragAnchor and ConvertPoint follow the mouse first and build their command from the points
 * the drag ends with.
 */
#include "App/Views/Drawing/PenTool.h"

#include "App/Art/Paths/ArtPath.h"
#include "App/Commands/Notices.h"
#include "App/Commands/Paths/AnchorPointCommands.h"
#include "App/Commands/Paths/PathPointDragCommand.h"
#include "App/Framework/Services/Cursors.h"
#include "App/Views/Artwork/HitArt.h"
#include "App/Views/Artwork/ObjectWindow.h"
#include "App/Views/Drawing/HandleDrag.h"

namespace {

struct PointToolCursors {
    // The first two are for a mouse that hovers, the third from an accepted press on.
    int ready, idle, acting;
};

constexpr int OwnCursor(int32_t tool)
{
    return kToolCursorBase + tool;
}

// From kFirstPointTool on.
constexpr PointToolCursors kPointToolCursors[] = {
    {OwnCursor(kAddPointTool), kCursorAddPointIdle, kCursorAddPointIdle},
    {OwnCursor(kDeletePointTool), kCursorDeletePointIdle, kCursorDeletePointIdle},
    {kCursorScissorsReady, OwnCursor(kScissorsTool), kCursorScissorsCutting},
    {OwnCursor(kConvertPointTool), kCursorConvertPointIdle, kCursorMove},
};

} // namespace

bool PenTool::CanAct(int32_t tool, const IntPoint& point) const
{
    const Hit hit = HitAt(point);
    switch (tool) {
    case kAddPointTool:
        return hit.kind == kHitStroke;
    case kDeletePointTool:
        return hit.kind == kHitAnchor;
    case kScissorsTool:
        // The open end of a path is left out, as nothing lies beyond it to be cut off.
        return hit.kind == kHitStroke || (hit.kind == kHitAnchor && !hit.IsAtOpenEnd());
    default:
        return hit.kind == kHitAnchor || IsHandleHit(hit.kind);
    }
}

int PenTool::PointToolCursorAt(int32_t tool, const IntPoint& point) const
{
    // The rows stand in the order of the tool numbers, so the tool must be one of the four from
    // kFirstPointTool on.
    const PointToolCursors& cursors = kPointToolCursors[tool - kFirstPointTool];
    return CanAct(tool, point) ? cursors.ready : cursors.idle;
}

Command* PenTool::PointToolDown(int32_t tool, const IntPoint& point)
{
    if (!CanAct(tool, point))
        return nullptr;
    SetCursorById(kPointToolCursors[tool - kFirstPointTool].acting);
    const ViewMapping& mapping = *window.viewMapping;
    const Point2D click = window.DeviceToPage(point);
    switch (tool) {
    case kAddPointTool:
        return window.NewCommand<AddAnchorPointCommand>(this, mapping, *window.artwork, click);
    case kDeletePointTool:
        return window.NewCommand<DeleteAnchorPointCommand>(this, mapping, *window.artwork, click);
    case kScissorsTool:
        return window.NewCommand<SplitPathCommand3>(mapping, *window.artwork, click);
    default:
        return ConvertPoint(point);
    }
}

Command* PenTool::DragAnchor(const IntPoint& point)
{
    const Hit hit = HitAt(point);
    if (!hit.path)
        return nullptr;
    PenTool* const drawing = HasCurrentPath() ? this : nullptr;
    HandleDrag drag(hit.path->path, hit.anchor);
    // The other handle goes on as it stood to this one at the press.
    drag.otherHandle = drag.Relation();
    drag.snap = HandleDrag::kNearAnchor;
    drag.Track(window, point);
    return window.NewCommand<PathPointDragCommand2>(drawing, *window.artwork, *hit.path, hit.anchor, drag.Points());
}

// An anchor gets new handles, or none; handles that were tied come apart, and the other way round.
Command* PenTool::ConvertPoint(const IntPoint& point)
{
    // PointToolDown has let CanAct accept this point, so the hit is an anchor or a handle and its
    // path is used untested.
    const Hit hit = HitAt(point);
    PenTool* const drawing = HasCurrentPath() && hit.path == currentPath ? this : nullptr;
    HandleDrag drag(hit.path->path, hit.anchor);
    if (hit.kind == kHitAnchor) {
        // The selection is cleared first, so that this anchor is all that is selected when the
        // drag begins.
        window.artwork->Select(0, 0);
        SelectOnlyAnchor(*hit.path, hit.anchor);
        window.DoCommand(window.NewCommand<SelectCommand>());
        // Both handles start on the anchor itself, and the drag pulls new ones out of it.
        drag.incoming.p2 = drag.outgoing.p1 = drag.outgoing.p0;
    } else if (drag.Relation() != HandleDrag::kStays) {
        // The partner moved along until now; from here it stays put. A handle that was loose
        // already keeps the setting HandleDrag began with.
        drag.otherHandle = HandleDrag::kStays;
    }
    drag.snap = HandleDrag::kNearAnchor;
    drag.Track(window, point);
    return window.NewCommand<PathPointDragCommand>(drawing, *window.artwork, *hit.path, hit.anchor, drag.Points(),
                                                   drag.otherHandle == HandleDrag::kStays);
}
