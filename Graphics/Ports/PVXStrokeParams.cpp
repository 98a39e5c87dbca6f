/*
 * Holds the stroke settings of a graphics state and replaces a path by the outline of its stroke.
 * The segments go from a copy of the path into the stroker, or through the dasher into the stroker
 * when there are dashes, and the outline is written back into the same path. The first constructor
 * makes the tools; a copy refers to them through bottom and borrows its parent's dashes until it
 * sets its own. A parent must therefore outlive its copies.
 */
#include "Graphics/Ports/PVXStrokeParams.h"

#include <algorithm>

namespace {

// Empties the path and hands its segments to the stage, whose outline comes back into the same path.
bool FeedSegments(PVXPath& path, PVXSegmentSink* stage)
{
    // The loop runs over this copy, whose count stays fixed while the outline is being added to
    // the emptied path.
    PVXPath source(path);
    path.NewPath();
    // The stage has been given the matrix in its block; with the identity here, the outline's
    // points are not transformed a second time.
    path.SetMatrix(gIdentityMatrix);
    for (int32_t i = 0; i < source.SegmentCount(); ++i) {
        const PVXSegment segment = source.Segments()[i]; // a copy: the outline may move the store they share
        if (!stage->Add(&segment, 1))
            return false;
    }
    return true;
}

} // namespace

// A tool that cannot be made stays null, and the constructor reports nothing; ReplaceByOutline
// checks for the tools before it uses them.
PVXStrokeParams::PVXStrokeParams(const PVXMemRecord* memory) : memory(memory)
{
    stroker = PVXNewPathStroker(memory);
    dasher = PVXNewPathDasher(memory);
    PVXSegmentStore* store = PVXSegmentStore::New(memory);
    if (!store)
        return;
    outline = PVXNew<PVXPath>(memory, memory, gIdentityMatrix);
    if (outline)
        outline->AttachSegmentStore(store);
    // Gives up the reference held here, whether or not the outline was made; an outline that was
    // made holds its own.
    store->Release();
}

// Copies the settings but only the pointer to the dashes. dashShared keeps this copy from freeing
// or overwriting the parent's array.
PVXStrokeParams::PVXStrokeParams(const PVXStrokeParams& parent)
    : lineWidth(parent.lineWidth),
      lineCap(parent.lineCap),
      lineJoin(parent.lineJoin),
      miterLimit(parent.miterLimit),
      strokeAdjust(parent.strokeAdjust),
      dashCount(parent.dashCount),
      dashArray(parent.dashArray),
      dashPhase(parent.dashPhase),
      memory(parent.memory),
      bottom(parent.bottom),
      dashShared(true)
{
}

PVXStrokeParams::~PVXStrokeParams()
{
    // Frees the dash block if this state owns one; borrowed dashes are merely let go.
    UseInlineDashes();
    if (bottom != this) // most states are copies, and have no tools of their own
        return;
    PVXDelete(memory, outline);
    PVXDeletePathStroker(stroker);
    PVXDeletePathDasher(dasher);
}

void PVXStrokeParams::SetLineWidth(Fixed width)
{
    // A negative width becomes 0.
    lineWidth = std::max(width, 0);
}

void PVXStrokeParams::SetLineCap(int32_t cap)
{
    // Unknown values fall back to the butt cap, so lineCap holds one of three values; SetLineJoin
    // does the same with the miter join.
    lineCap = cap == kRoundCap || cap == kSquareCap ? cap : kButtCap;
}

void PVXStrokeParams::SetLineJoin(int32_t join)
{
    lineJoin = join == kRoundJoin || join == kBevelJoin ? join : kMiterJoin;
}

void PVXStrokeParams::SetMiterLimit(Fixed limit)
{
    // A limit below one is raised to one.
    miterLimit = std::max(limit, kFixedOne);
}

void PVXStrokeParams::UseInlineDashes()
{
    if (dashArray == inlineDashes)
        return;
    if (!dashShared)
        PVXDeletePtr(memory, dashArray);
    dashArray = inlineDashes;
    dashCapacity = kInlineDashes;
    dashShared = false;
    // The inline array does not hold the former dashes, so the count must not go on describing
    // them.
    dashCount = 0;
}

bool PVXStrokeParams::SetLineDash(Fixed phase, int32_t count, const Fixed* values)
{
    // Borrowed dashes must be dropped before writing, or the parent's would change. A block that
    // is too small is freed here, and the next test then compares with the inline capacity.
    if (dashShared || count > dashCapacity)
        UseInlineDashes();
    if (count > dashCapacity) {
        void* block = PVXNewPtr(memory, size_t(count) * sizeof(Fixed));
        if (!block)
            return false;
        dashArray = static_cast<Fixed*>(block);
        dashCapacity = count;
    }
    dashCount = 0;
    for (int32_t i = 0; i < count; ++i) {
        // Negative lengths are left out: {3, -1, 2} is stored as {3, 2} with a count of 2. The
        // room was measured before this, so it always suffices.
        if (values[i] >= 0)
            dashArray[dashCount++] = values[i];
    }
    dashPhase = phase;
    return true;
}

// The dashes are lent, not copied: the pointer holds only until the array's owner sets new dashes
// or is destroyed.
void PVXStrokeParams::GetParams(Fixed* width, Fixed* phase, int32_t* count, const Fixed** dashes, int32_t* cap,
                                int32_t* join, Fixed* limit, uint32_t* adjust) const
{
    *width = lineWidth;
    *phase = dashPhase;
    *count = dashCount;
    *dashes = dashArray;
    *cap = lineCap;
    *join = lineJoin;
    *limit = miterLimit;
    *adjust = strokeAdjust;
}

Fixed PVXStrokeParams::OutsetByMiter(PVXRect& rectangle) const
{
    // A miter tip reaches at most half the width times the limit from the line, so this is a
    // generous bound. With width 2 and limit 10 the reach is 20, and an x0 of 5 becomes -15. As
    // the limit is at least one, square caps fit as well.
    const Fixed reach = PVXFixMul(lineWidth, miterLimit);
    // The sum is taken in 64 bits and then clamped, so a rectangle near the end of the range does
    // not wrap round.
    rectangle.x0 = SaturateToFixed(int64_t(rectangle.x0) - reach);
    rectangle.y0 = SaturateToFixed(int64_t(rectangle.y0) - reach);
    rectangle.x1 = SaturateToFixed(int64_t(rectangle.x1) + reach);
    rectangle.y1 = SaturateToFixed(int64_t(rectangle.y1) + reach);
    return reach;
}

// The output is left null; the caller must set it before beginning a pass.
PVXStrokeBlock PVXStrokeParams::StrokeBlock(const PVXMatrix& matrix) const
{
    return {.lineWidth = lineWidth,
            .cap = lineCap,
            .join = lineJoin,
            .miterLimit = miterLimit,
            .matrix = matrix,
            .limit = kWholePlane,
            .output = nullptr,
            .strokeAdjust = strokeAdjust != 0,
            .arcsAsCurves = false,
            .flatness = kStrokeFlatness};
}

PVXDashBlock PVXStrokeParams::DashBlock(const PVXMatrix& matrix) const
{
    return {.dashCount = dashCount,
            .dashes = dashArray,
            .phase = dashPhase,
            .matrix = matrix,
            .output = nullptr,
            .flatness = kStrokeFlatness};
}

bool PVXStrokeParams::StrokePathInPlace(PVXPath& path, bool adjust) const
{
    // A copy, because feeding sets the path's matrix to the identity; it is put back below on
    // success and failure alike.
    const PVXMatrix matrix = path.Matrix();
    const bool done = ReplaceByOutline(path, matrix, adjust);
    // A failure may leave part of an outline, or the original segments, in the path; neither may
    // pass for the stroke.
    if (!done)
        path.NewPath();
    path.SetMatrix(matrix);
    return done;
}

bool PVXStrokeParams::ReplaceByOutline(PVXPath& path, const PVXMatrix& matrix, bool adjust) const
{
    // The dasher is required only when there are dashes, so solid lines can be stroked without it.
    if (!Stroker() || (dashCount && !Dasher()))
        return false;
    PVXStrokeBlock block = StrokeBlock(matrix);
    block.output = &path;
    block.strokeAdjust = adjust;
    block.arcsAsCurves = true;
    if (!PVXBeginStrokePath(Stroker(), block))
        return false;
    const bool fed = dashCount ? FeedDashes(path, matrix) : FeedSegments(path, StrokerInput(Stroker()));
    // The pass is ended first, so that it is closed even when feeding failed.
    return PVXEndStrokePath(Stroker()) && fed;
}

// Into the stroker, whose pass is open.
bool PVXStrokeParams::FeedDashes(PVXPath& path, const PVXMatrix& matrix) const
{
    PVXDashBlock block = DashBlock(matrix);
    // Each dash goes straight into the stroker, and only the stroker writes to the path.
    block.output = StrokerInput(Stroker());
    if (!PVXBeginDashPath(Dasher(), block))
        return false;
    const bool fed = FeedSegments(path, DasherInput(Dasher()));
    // Ends the dasher's pass while the stroker's is still open, so that what the dasher still
    // holds can reach it.
    return PVXEndDashPath(Dasher()) && fed;
}
