/*
 * Records one cell of a pattern as a display list and plays it into other ports. PaintCells asks
 * the CellGrid for the places that matter, sets up a fresh state inside a GSave and has PaintCell
 * play the list once for each place. A tile calls PaintCell directly, on a port of its own.
 */
#include "Graphics/Patterns/PVXPatternPort.h"

#include "Graphics/Ports/PVXGState.h"

namespace {

constexpr double kMostCells = 1 << 20;

} // namespace

PVXPort* PVXNewPatternPort(const PVXMemRecord* memory, const PVXRect* bounds, const PVXPoint* step, uint32_t flags)
{
    return NewPort<PVXPatternPort>(memory, *bounds, *step, flags);
}

PVXPatternPort::PVXPatternPort(const PVXMemRecord& memory, const PVXRect& bounds, const PVXPoint& step, uint32_t flags)
    : PVXDisplayListPort(memory, nullptr, kPVXPatternPort),
      bounds(bounds),
      step(step)
{
    recordsColors = !(flags & kPVXPatternUncolored);
}

PVXPatternPort* PVXPatternPort::Of(const PVXGState& state)
{
    PVXPort* const pattern = state.GetPattern();
    // The state's pattern may be a port of another type, and the cast holds only after this check.
    return pattern && pattern->GetPortType() == kPVXPatternPort ? static_cast<PVXPatternPort*>(pattern) : nullptr;
}

PVXMatrix PVXPatternPort::MatrixIn(const PVXGState& state)
{
    PVXMatrix matrix;
    PVXConcatMatrix(state.GetPatternBaseMatrix(), state.GetPatternMatrix(), matrix);
    return matrix;
}

// Cells begin as on a new port, where a tile is drawn; the opacity of the paint holds for them all.
void PVXPatternPort::BeginCells(PVXGState& state) const
{
    state.NewPath();
    state.ClearPaintSources(true);
    if (!IsUncolored())
        state.SetGray(0);
    if (!state.alphaServer) {
        // Handed to the clip's alpha before SetOpacity puts full opacity in the paint.
        state.ClipAlpha(&state.paint.alpha);
        state.SetOpacity(&kFixedOne);
    }
    state.SetLineWidth(kFixedOne);
    state.SetLineCap(kButtCap);
    state.SetLineJoin(kMiterJoin);
    state.SetMiterLimit(PVXStrokeParams::kPlainMiterLimit);
    state.SetLineDash(0, 0, nullptr);
}

void PVXPatternPort::PaintCell(const PVXMatrix& matrix, double dx, double dy, PVXPort& target)
{
    PVXGState* const state = target.CurrentGState();
    if (!state)
        return;
    // Built from the pattern's matrix for each cell, so that moves do not add up.
    PVXMatrix moved = matrix;
    PVXMoveMatrix(moved, dx, dy);
    state->path.SetMatrix(moved);
    PlayEnclosed(target);
}

void PVXPatternPort::PaintCells(const PVXRect& area, const PVXMatrix& matrix, PVXPort& target)
{
    const CellGrid grid = GridUnder(matrix);
    if (grid.IsEmpty())
        return;
    const ExactBox& first = grid.FirstCell();
    // Widened to the left and top by a cell, since places are top left corners: a cell 20 wide at
    // 85 still reaches an area that begins at 100.
    const ExactBox places = {FixedToDouble(area.x0) - first.Width(), FixedToDouble(area.y0) - first.Height(),
                             FixedToDouble(area.x1), FixedToDouble(area.y1)};
    // The negation also refuses a count that is NaN.
    if (!(grid.MostPlacesIn(places) <= kMostCells)) {
        target.SetError();
        return;
    }
    target.GSave();
    if (PVXGState* const state = target.CurrentGState()) {
        BeginCells(*state);
        grid.ForPlacesIn(places, [&](const PVXExactPoint& place) {
            PaintCell(matrix, place.x - first.x0, place.y - first.y0, target);
        });
    }
    target.GRestore();
}
