/*
 * Draws a path in views, as an outline with selection marks, and on ports, with its fill and
 * stroke. DrawToPort leads the port half: it deals with guides and clip masks first, then fills,
 * then strokes. The mode travels by reference, so that one path can tell the next that a shared
 * port path has been started. GuidePen and PortPaint set up the port for a scope and tidy up when
 * it ends, so they have to outlive the painting that they serve.
 */
#include "App/Art/Groups/PaintChildren.h"
#include "App/Art/Groups/ShownBounds.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Art/Paths/PortPath.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/Geometry/View/DrawingPortBase.h"
#include "App/Geometry/View/GfxPort.h"
#include "App/System/BusyTicker.h"
#include "Graphics/PVX.h"

#include <algorithm>
#include <optional>

namespace {

// Guides are drawn dotted.
class GuidePen {
public:
    // The port stays null for art that is no guide, and then neither end of the scope touches the
    // pen.
    GuidePen(const ViewMapping& mapping, const Art& art) : port(art.flags & kArtGuide ? mapping.Port() : nullptr)
    {
        if (port)
            port->SetPenPattern(kPenHatched);
    }
    ~GuidePen()
    {
        if (port)
            port->SetPenPattern(kPenSolid);
    }
    GuidePen(const GuidePen&) = delete;
    GuidePen& operator=(const GuidePen&) = delete;

private:
    DrawingPortBase* port;
};

// The port's paint, while a path is put into it and painted.
class PortPaint {
public:
    PortPaint(GfxPort& port, const ColorValue& color, PaintAttributeTable& attributes)
        : port(port),
          isPattern(color.pattern)
    {
        if (isPattern)
            port.SetPattern(color, attributes);
        else
            port.SetColor(color);
    }
    // Closes the pattern only after the painting, which happens while this object lives.
    ~PortPaint()
    {
        if (isPattern)
            port.ClosePatternPort();
    }
    PortPaint(const PortPaint&) = delete;
    PortPaint& operator=(const PortPaint&) = delete;

private:
    GfxPort& port;
    const bool isPattern;
};

// Of several paths that are filled together the first sets the colour and starts the port's path.
int Fill(const ArtPath& art, GfxPort& port, PaintAttributeTable& attributes, DrawMode& mode)
{
    // Lives until the return statement has painted. It stays empty for a path that only joins an
    // outline, whose colour the first path has set.
    std::optional<PortPaint> paint;
    if (mode != kDrawAddOutline)
        paint.emplace(port, attributes[art.attrIndex].fillColor, attributes);
    if (mode == kDrawPaint || mode == kDrawStartColored)
        PVXNewPath(port.port);
    EmitPathToPort(art.path, port);
    // The caller sees this change: the next path drawn with the same variable adds its outline
    // without a new colour and without PVXNewPath, which would drop what has been gathered.
    if (mode == kDrawStartColored)
        mode = kDrawAddOutline;
    return mode == kDrawPaint ? FillShape(art, port) : 0;
}

void SetLineStyle(GfxPort& port, const PaintAttribute& paint)
{
    // DashCount() must not exceed kMostDashes, or the loop writes past the end.
    Fixed dashes[PaintAttribute::kMostDashes];
    for (int32_t i = 0; i < paint.DashCount(); i++)
        dashes[i] = FixedFromDouble(paint.DashLengths()[i]);
    PVXSetLineWidth(port.port, FixedFromDouble(paint.lineWidth));
    PVXSetLineDash(port.port, FixedFromDouble(paint.DashPhase()), paint.DashCount(), dashes);
    PVXSetLineJoin(port.port, paint.lineJoin);
    PVXSetMiterLimit(port.port, FixedFromDouble(paint.miterLimit));
    PVXSetLineCap(port.port, paint.lineCap);
}

// Its mask shows half of such a stroke. That has no gaps, however thin it is.
int StrokeBehindMask(const ArtPath& art, GfxPort& port, const PaintAttributeTable& attributes)
{
    // The port rounds widths to whole pixels, and keeps an eighth of a pixel from curves.
    constexpr float kRoundedToTwo = 2.5f, kTwoAlongCurves = 2.27f; // pixels
    const auto isCurve = [](const Segment2D* segment) { return segment->IsCurve(); };
    const bool isLine = IsThinInnerStroke(art, port, attributes);
    // With a pixel size of 0.5, a stroke narrower than 1.25 that has curves is drawn 1.135 wide
    // and without stroke adjustment. A path of straight segments keeps the adjustment, and its own
    // width unless it counts as a line.
    const bool needsMore = !isLine && attributes[art.attrIndex].lineWidth < kRoundedToTwo * port.pixelSize &&
                           std::ranges::any_of(art.path.segments, isCurve);
    if (isLine || needsMore)
        PVXSetLineWidth(port.port, isLine ? 0 : FixedFromDouble(kTwoAlongCurves * port.pixelSize));
    PVXSetStrokeAdjust(port.port, !needsMore);
    const int answer = EmitStrokedRuns(art.path, port);
    PVXSetStrokeAdjust(port.port, true); // as every port has it
    return answer;
}

int Stroke(const ArtPath& art, GfxPort& port, PaintAttributeTable& attributes)
{
    const PaintAttribute& paint = attributes[art.attrIndex];
    const PortPaint color(port, paint.strokeColor, attributes);
    // Has to come before StrokeBehindMask, which may replace the width that is set here.
    SetLineStyle(port, paint);
    const bool isMasked = (art.flags & kArtInnerStroke) && port.pixelSize > 0;
    return isMasked ? StrokeBehindMask(art, port, attributes) : EmitStrokedRuns(art.path, port);
}

} // namespace

// --- In views

int ArtPath::DrawFiltered(ViewMapping& mapping, int mode, const Matrix4* drag)
{
    // A path that is selected in part passes both filters, so the mode is handed on to path.Draw
    // as well.
    const bool isLeftOut =
        ((mode & kDrawSelected) && !IsSelected()) || ((mode & kDrawNotSelected) && IsFullySelected());
    if (isLeftOut || (flags & kArtHidden))
        return 0;
    const GuidePen pen(mapping, *this);
    return path.Draw(mapping, mode, drag);
}

int ArtPath::DrawSelectionMarks(ViewMapping& mapping, bool alsoDrawSelectedParts)
{
    return flags & kArtHidden ? 0 : path.DrawSelectionMarks(mapping, alsoDrawSelectedParts);
}

int ArtPath::DrawThroughCamera(CameraMapping& mapping, int mode)
{
    if (IsLoneAnchor(*this)) // objects do not reach so far, and who redraws them would leave half of its cross
        return 0;
    const GuidePen pen(mapping, *this);
    return path.DrawThroughCamera(mapping, mode);
}

int ArtPath::DrawMarksThroughCamera(CameraMapping& mapping)
{
    return path.DrawMarksThroughCamera(mapping);
}

// --- On ports

int ArtPath::OutlineToPort(GfxPort& port)
{
    PVXSetGray(port.port, 0);
    PVXSetLineWidth(port.port, 0);
    PVXNewPath(port.port);
    return EmitStrokedRuns(path, port);
}

// Adds to the port's current path. Starting that path and painting it are left to the caller.
int ArtPath::OutlineContour(GfxPort& port)
{
    EmitPathToPort(path, port);
    return 0;
}

int ArtPath::DrawToPort(GfxPort& port, PaintAttributeTable& attributes, DrawMode& mode, ViewMapping* guides)
{
    if (!IsPainted(*this, port, mode))
        return 0;
    // A nonzero answer from the ticker goes straight up to the caller, before anything of this
    // path is drawn.
    if (const int timeIsUp = BusyTickerPoll())
        return timeIsUp;
    if (path.segments.IsEmpty())
        return 0;
    if (flags & kArtGuide) {
        // Guides appear only for callers that pass a view mapping. They are drawn through that
        // mapping, not through the port.
        if (!guides)
            return 0;
        const GuidePen pen(*guides, *this);
        return path.Draw(*guides, 0, nullptr);
    }
    // The outline joins the clip path that the caller is gathering, so there is no PVXNewPath and
    // no paint here. This changes the object itself: it is not filled again until someone sets the
    // flag.
    if (mode == kDrawClip && (flags & kArtMask)) {
        ClearFlags(kArtFilled); // so that it is not painted when its group is
        EmitPathToPort(path, port);
        if ((flags & kArtFrame) && port.pixelSize > 0) // the pixels of what ends there reach across it
            EmitMarginToPort(path, port.pixelSize, port);
        return 0;
    }

    int answer = 0;
    // The fill goes first, so that the stroke lies over its edge. kDrawPaint passes both tests.
    // Fill may change the mode, and the test for the stroke then sees the new value.
    if (mode >= kDrawPaint && (flags & kArtFilled))
        answer = Fill(*this, port, attributes, mode);
    if (mode <= kDrawPaint && (flags & kArtStroked) && Stroke(*this, port, attributes))
        answer = kPainted;
    return answer;
}

// Takes the given colour in place of the path's own attributes, and asks neither its flags nor a
// draw mode.
int ArtPath::FillWithColor(GfxPort& port, const ColorValue& color)
{
    port.SetColor(color);
    PVXNewPath(port.port);
    EmitPathToPort(path, port);
    return port.FillPath() ? kPainted : 0;
}
