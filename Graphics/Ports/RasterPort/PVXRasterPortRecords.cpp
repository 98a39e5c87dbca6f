/*
 * Turns what the current path, its stroke or the clip covers into flat records, and brings the
 * runs of such a record back at another translation. A client asks for the size and then for the
 * record, and both calls get their runs through the same helper, so path, clip and matrix must
 * stay the same in between or the buffer may not fit. A null from the helper ends as size 0, an
 * untouched buffer or untouched bounds. Fills and clips from a record go through RunsOf, which
 * needs a state.
 */
#include "Graphics/Ports/RasterPort/PVXRasterPort.h"

#include <algorithm>
#include <cmath>
#include <cstring>

// What the path and the clip of a raster port cover: as records that a client keeps, as bounds, and in a rectangle.

namespace {

// Records know their place by the whole pixels that the matrix translates by. Matrices in float form make none.
bool CanRecord(const PVXGState& state)
{
    return !state.path.Matrix().isFloat;
}

int32_t WholePixels(double translation)
{
    // Floor keeps the steps even on both sides of zero: 0.75 gives 0 and -0.25 gives -1. The clamp
    // keeps the conversion to int32_t in range.
    return int32_t(std::clamp(std::floor(translation), -1e9, 1e9));
}

} // namespace

// ---- Records

uint32_t PVXRasterPort::RecordSize(const PVXRunSet* runs) const
{
    // The runs are tested first: without a state they are null, and State() is not dereferenced.
    return runs && CanRecord(*State()) ? sizeof(PVXCacheRecord) + uint32_t(runs->Runs().size) : 0;
}

void PVXRasterPort::WriteRecord(const PVXRunSet* runs, PVXCacheRecord* buffer) const
{
    // The same test as for the size, so a client that was told 0 finds its buffer unchanged.
    if (!runs || !CanRecord(*State()))
        return;
    const PVXMatrix& matrix = State()->path.Matrix();
    *buffer = {0, int16_t(WholePixels(matrix.Tx())), int16_t(WholePixels(matrix.Ty()))};
    std::memcpy(static_cast<void*>(buffer->Runs()), &runs->Runs(), size_t(runs->Runs().size));
}

// The record's runs under the current translation; null for a record that is none, and without memory.
const PVXRunArray* PVXRasterPort::RunsOf(const PVXCacheRecord& record)
{
    if (record.kind >= kPVXCacheKinds)
        return nullptr;
    const PVXMatrix& matrix = State()->path.Matrix();
    // A record made at 10 and used at 13.6 moves by 13 - 10 = 3; the fraction plays no part.
    const int32_t dx = WholePixels(matrix.Tx()) - record.x, dy = WholePixels(matrix.Ty()) - record.y;
    // These runs lie in the client's record itself. Moved ones lie in movedRuns, until the next
    // record that has to be moved.
    if (record.x == kPVXCacheInPlace || (dx == 0 && dy == 0))
        return record.Runs();
    if (movedRuns.SetMoved(*record.Runs(), dx, dy))
        return &movedRuns.Runs();
    SetError();
    return nullptr;
}

const PVXRunSet* PVXRasterPort::FillForRecord(uint32_t options)
{
    const PVXFillRule rule = options & kPVXCacheEvenOdd ? kEvenOdd : kNonZero;
    return State() ? State()->GetFillRuns(rule, kWholePlane, !(options & kPVXCacheClipped), edgeRoom) : nullptr;
}

const PVXRunSet* PVXRasterPort::StrokeForRecord(uint32_t clipped)
{
    return State() ? State()->GetStrokeRuns(kWholePlane, !clipped, edgeRoom) : nullptr;
}

const PVXRunSet* PVXRasterPort::ClipForRecord() const
{
    // A broken clip has no runs to give, so its size is 0 and its bounds are left alone.
    return State() && State()->clipOk ? &State()->clip : nullptr;
}

uint32_t PVXRasterPort::CurrentFillCacheSize(uint32_t options)
{
    return RecordSize(FillForRecord(options));
}

void PVXRasterPort::CurrentFillCache(uint32_t options, PVXCacheRecord* buffer)
{
    WriteRecord(FillForRecord(options), buffer);
}

uint32_t PVXRasterPort::CurrentStrokeCacheSize(uint32_t clipped)
{
    return RecordSize(StrokeForRecord(clipped));
}

void PVXRasterPort::CurrentStrokeCache(uint32_t clipped, PVXCacheRecord* buffer)
{
    WriteRecord(StrokeForRecord(clipped), buffer);
}

uint32_t PVXRasterPort::CurrentClipCacheSize()
{
    return RecordSize(ClipForRecord());
}

void PVXRasterPort::CurrentClipCache(PVXCacheRecord* buffer)
{
    WriteRecord(ClipForRecord(), buffer);
}

// ---- Bounds; left alone when there are none

void PVXRasterPort::CurrentFillBounds(PVXRect16* bounds)
{
    if (!State())
        return;
    if (const PVXRunSet* runs = State()->GetFillRuns(State()->LastFillRule(), kWholePlane, false, edgeRoom))
        *bounds = runs->Bounds();
}

void PVXRasterPort::CurrentStrokeBounds(PVXRect16* bounds)
{
    if (const PVXRunSet* runs = StrokeForRecord(true))
        *bounds = runs->Bounds();
}

void PVXRasterPort::CurrentClipBounds(PVXRect16* bounds)
{
    if (const PVXRunSet* runs = ClipForRecord())
        *bounds = runs->Bounds();
}

// ---- Whether painting would reach a rectangle

bool PVXRasterPort::InFill(const PVXRect16* rectangle)
{
    return State() && State()->FillMeets(kNonZero, *rectangle, edgeRoom);
}

bool PVXRasterPort::InEOFill(const PVXRect16* rectangle)
{
    return State() && State()->FillMeets(kEvenOdd, *rectangle, edgeRoom);
}

bool PVXRasterPort::InStroke(const PVXRect16* rectangle)
{
    return State() && State()->StrokeMeets(*rectangle, edgeRoom);
}

bool PVXRasterPort::InCache(const PVXRect16* rectangle, const PVXCacheRecord* record)
{
    return State() && State()->clipOk && record->kind < kPVXCacheKinds && RunsMeetRect(*record->Runs(), *rectangle);
}
