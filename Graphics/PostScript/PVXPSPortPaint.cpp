/*
 * Turns paths, strokes, clips and images into PostScript text. Fills, clips and strokes that only
 * grow evenly reach the state's filter as segments; strokes under other matrices, and fills for
 * which a colour server writes the paint, are written here without it. A fill that has a pattern
 * becomes a clip with cells painted through it, and a stroke that must be an outline becomes a
 * fill. Text that is still held goes out before fills, strokes and images, so that the order of
 * painting stays as it was asked for. Fills and strokes end with an empty path.
 */
#include "Graphics/Images/ImageServer.h"
#include "Graphics/Patterns/PVXPatternPort.h"
#include "Graphics/PostScript/PSImage.h"
#include "Graphics/PostScript/PVXPSPort.h"

#include <cmath>

// Paths and images as PostScript.

namespace {

// By PVXPaintKind.
constexpr const char* kOperators[] = {"clip newpath\n",
                                      "eoclip newpath\n",
                                      "fill\n",
                                      "eofill\n",
                                      "stroke\n",
                                      "strokepath clip newpath\n",
                                      "gsave stroke grestore clip newpath\n"};

// Relies on the order of the kinds: the last three of the seven operators make use of a stroke.
bool Strokes(uint32_t kind)
{
    return kind >= kPVXStrokePath;
}

// The two clips come before the fills, and the two kinds after the plain stroke clip as well. So
// the fills and the plain stroke alone leave the clip as it is.
bool Clips(uint32_t kind)
{
    return kind < kPVXFillPath || kind > kPVXStrokePath;
}

// By how much lines grow, where that is all the matrix does to them. A printer cannot stroke under a matrix that
// flattens them.
std::optional<Fixed> UniformScaleOf(const PVXMatrix& matrix)
{
    // One of the pairs must be zero, so a + b is the other one. A quarter turn that doubles has A
    // and D zero and B and C of size 2, and gives 2; mirrors count too, as signs are dropped. A
    // turn by 45 degrees has four equal sizes and gives nothing, so it takes the longer way
    // through the matrix, with the same result.
    const double a = std::fabs(matrix.A()), b = std::fabs(matrix.B()), c = std::fabs(matrix.C()),
                 d = std::fabs(matrix.D());
    const bool isUniform = a == d && b == c && (a == 0 || b == 0);
    const bool isFlat = matrix.A() * matrix.D() == matrix.B() * matrix.C();
    return isUniform ? std::optional(FixedFromDouble(a + b)) : isFlat ? std::optional(0) : std::nullopt;
}

} // namespace

// ---- What the last filter writes

// Fills and clips close the path by themselves. False for a segment that no path has.
bool PVXPSPort::WritePath(uint32_t kind, const PVXSegment* segments, int32_t count)
{
    for (const PVXSegment *segment = segments, *end = segments + count; segment < end; ++segment) {
        if (segment->kind == kMoveTo) {
            writer.Point(segment->Point()).Text("moveto\n");
        } else if (segment->kind == kLineTo || segment->kind == kBorderTo) {
            // Border segments only join up what lies outside the device range. A stroke would show
            // them, so it leaves them out.
            if (segment->kind == kLineTo || !Strokes(kind))
                writer.Point(segment->Point()).Text("lineto\n");
        } else if (segment->kind == kCurveTo && end - segment >= 3) {
            // A curve takes three segments: two are skipped here and the third by the loop. With
            // fewer than three left it ends in the error below.
            writer.Point(segment[0].Point()).Point(segment[1].Point()).Point(segment[2].Point()).Text("curveto\n");
            segment += 2;
        } else if (segment->kind == kClosePath) {
            // The last closepath can be dropped for fills and clips, but one in the middle cannot:
            // it takes the current point back to the start of the subpath, and a line that follows
            // begins there.
            if (segment + 1 < end || Strokes(kind))
                writer.Text("closepath\n");
        } else {
            SetError();
            return false;
        }
    }
    return true;
}

void PVXPSPort::WriteOperator(uint32_t kind)
{
    if (kind < std::size(kOperators))
        writer.Text(kOperators[kind]);
    else
        SetError();
}

bool PVXPSPort::WriteObject(uint32_t kind, const PVXSegment* segments, int32_t count, const PVXColor* color,
                            uint32_t overPrint)
{
    // An empty path still matters to a clip, because it shuts out everything that is painted
    // later. A fill or stroke of nothing writes nothing.
    if (count <= 0) {
        if (Clips(kind))
            writer.Text("newpath clip\n");
        return !error;
    }
    if (color)
        WritePaint(*color, overPrint);
    if (WritePath(kind, segments, count))
        WriteOperator(kind);
    return !error;
}

void PVXPSPort::WriteImage(const PVXImageRecord& image, const void* matrix, uint32_t flags)
{
    PVXMatrix toDevice;
    PVXConcatMatrix(state->path.Matrix(), MatrixOfImage(matrix, flags), toDevice);
    // A mask has no colours of its own and is painted in the current one, which the printer must
    // therefore know beforehand.
    if (flags & kPVXImageMask)
        WritePaint(state->paint, state->overPrint);
    WritePSImage(writer, image, toDevice, flags & kPVXImageMask);
}

void PVXPSPort::ImageAlpha(const PVXImageRecord* image, const void* matrix, uint32_t flags)
{
    if (!State())
        return;
    FlushText();
    state->Filter().image(&state->Filter(), image, matrix, flags);
}

// ---- Fills and clips

// Calls use(segments, count), with the way that closes the path when that leaves the device range.
template<class Use>
void PVXPSPort::WithClosedPath(Use use)
{
    PVXSegment border[PVXPath::kMostBorderSegments];
    const int32_t borderCount = state->path.BorderSegments(border);
    // The border goes into a copy, so the state's own path stays as the caller built it. If there
    // is no room for it, the port gets an error and nothing is painted, rather than a path with a
    // gap.
    PVXPath closed(state->path);
    if (borderCount == 0 || closed.Add(border, borderCount))
        use(closed.Segments(), closed.SegmentCount());
    else
        SetError();
}

void PVXPSPort::ClipWith(PVXPaintKind kind)
{
    if (!State())
        return;
    // PostScript can only make a clip smaller, until a grestore. So SaveOnce comes before the
    // operator here, as it does in StrokeWith and ShowDirectly.
    SaveOnce();
    WithClosedPath([&](const PVXSegment* segments, int32_t count) {
        state->Filter().paint(&state->Filter(), kind, segments, count, nullptr, 0);
    });
}

void PVXPSPort::FillWith(PVXPaintKind kind, PVXPaintKind clipKind)
{
    if (!State())
        return;
    FlushText();
    if (PVXPatternPort::Of(*state))
        FillWithCells(clipKind);
    else
        FillPlainly(kind);
    state->NewPath();
}

void PVXPSPort::FillPlainly(PVXPaintKind kind)
{
    WithClosedPath([&](const PVXSegment* segments, int32_t count) {
        const PVXServer* const server = state->colorServer;
        if (!server || !server->PSPaint) {
            state->Filter().paint(&state->Filter(), kind, segments, count, &state->paint, state->overPrint);
        } else if (count > 0 && WritePath(kind, segments, count)) {
            // The path is written first, and then the server adds the paint and the operator as
            // text of its own. What colour it leaves in the printer is unknown, so the written
            // paint is forgotten and the next SetPaint writes it again.
            server->PSPaint(kind, segments, count, state->overPrint, this,
                            [](PVXPort* port, const char* text) { static_cast<PVXPSPort*>(port)->writer.Text(text); });
            Written().ForgetPaint();
        }
    });
}

void PVXPSPort::FillWithCells(PVXPaintKind clipKind)
{
    // The shape's state is kept because GSave makes another one current, while the bounds, the
    // pattern and its matrix belong to this one. It also marks how far the loop at the end must go
    // back, however many states the cells have left on top.
    PVXPSGState* const shape = state;
    PVXRect area;
    if (!shape->path.Bounds(area))
        return;
    GSave();
    ClipWith(clipKind);
    PVXPatternPort::Of(*shape)->PaintCells(area, PVXPatternPort::MatrixIn(*shape), *this);
    while (state != shape) // also after an error, when restores do nothing
        PopState();
}

// ---- Strokes

bool PVXPSPort::MakeStrokeOutline()
{
    // The outline takes the place of the state's path, so that the callers can fill it or clip to
    // it like any other path.
    if (!state->dashOk || !state->stroke.StrokePathInPlace(state->path, false))
        SetError();
    return !error;
}

void PVXPSPort::Stroke()
{
    if (!State())
        return;
    // A pattern cannot be stroked with directly: its cells need a shape to be clipped to, and only
    // the outline gives one. StrokePathClip does not ask for a pattern, as it paints nothing.
    if (!state->StrokesAreOutlines() && !PVXPatternPort::Of(*state))
        StrokeWith(kPVXStrokePath);
    else if (MakeStrokeOutline())
        Fill();
}

void PVXPSPort::StrokePathClip()
{
    if (!State())
        return;
    if (!state->StrokesAreOutlines()) {
        StrokeWith(kPVXClipToStroke);
    } else if (MakeStrokeOutline()) {
        Clip();
        // The outline has done its work as a clip and is dropped, just as StrokeWith drops the
        // path at its end.
        state->NewPath();
    }
}

// Filters see only the strokes that are made in device space.
void PVXPSPort::StrokeWith(PVXPaintKind kind)
{
    FlushText();
    if (Clips(kind))
        SaveOnce();
    const PVXPath& path = state->path;
    const PVXColor* const color = kind == kPVXClipToStroke ? nullptr : &state->paint;
    const std::optional<Fixed> scale = UniformScaleOf(path.Matrix());
    // An empty path goes this way under any matrix, so that a clip to nothing still gets to the
    // filter. There may be no scale then, which is why the stroke is set only for a path with
    // segments.
    if (scale || path.IsEmpty()) {
        if (!path.IsEmpty())
            Written().SetStroke(writer, state->stroke, *scale);
        state->Filter().paint(&state->Filter(), kind, path.Segments(), path.SegmentCount(), color, state->overPrint);
    } else {
        if (color)
            WritePaint(*color, state->overPrint);
        if (WritePath(kind, path.Segments(), path.SegmentCount()))
            StrokeWrittenPath(kind);
    }
    state->NewPath();
}

void PVXPSPort::StrokeWrittenPath(PVXPaintKind kind)
{
    const std::optional<Fixed> scale = UniformScaleOf(state->path.Matrix());
    Written().SetStroke(writer, state->stroke, scale.value_or(kFixedOne));
    if (!scale) {
        writer.EnsureProcset().Text("PVXHeader /tmpmatrix get currentmatrix ");
        writer.MatrixWithoutTranslation(state->path.Matrix()).Text("concat\n");
    }
    WriteOperator(kind);
    // Takes the matrix that currentmatrix has left on the operand stack. The operator in between
    // must not disturb the stack.
    if (!scale)
        writer.Text("setmatrix\n");
}
