/*
 * Keeps a set of pixels either in the header embedded in the object, when it is a rectangle, or in
 * a block that copies can share. The array pointer tells which of the two holds the present value;
 * a block may stay behind a rectangle as room for later. New runs come from Prepare or Intersect,
 * neither of which writes into a shared block, and a failure there leaves the set invalid.
 */
#include "Graphics/Raster/RunSet.h"

#include "Graphics/Raster/ScanConvert.h"

#include <algorithm>
#include <cstring>

PVXRunSet::PVXRunSet(const PVXMemRecord* memory) : PVXRunSet(memory, kNoPixels)
{
}

PVXRunSet::PVXRunSet(const PVXMemRecord* memory, const PVXRect16& rect) : memory(memory)
{
    rectangle.SetRectangle(rect);
}

PVXRunSet::PVXRunSet(const PVXRunSet& other) : PVXRunSet(other.memory)
{
    *this = other;
}

PVXRunSet& PVXRunSet::operator=(const PVXRunSet& other)
{
    if (this == &other)
        return *this;
    // A rectangle lies inside the other object, so its bounds are copied; a pointer to it would
    // depend on the other's lifetime.
    if (!other.valid || other.array == &other.rectangle) {
        SetRectangle(other.rectangle.bounds);
        valid = other.valid;
    } else if (*memory == *other.memory) {
        PVXSharePtr(other.block);
        PVXDeletePtr(memory, block);
        array = block = other.block;
        valid = true;
    } else {
        // Each set frees its block with its own memory record, so here the runs are copied.
        Set(*other.array);
    }
    return *this;
}

PVXRunSet::~PVXRunSet()
{
    PVXDeletePtr(memory, block);
}

bool PVXRunSet::SetRectangle(const PVXRect16& rect)
{
    rectangle.SetRectangle(rect);
    array = &rectangle;
    valid = true;
    return true;
}

bool PVXRunSet::Set(const PVXRunArray& runs)
{
    if (&runs == array)
        return valid;
    if (runs.IsRectangle())
        return SetRectangle(runs.bounds);
    if (PVXRunArray* room = Prepare(runs.size))
        std::memcpy(static_cast<void*>(room), &runs, size_t(runs.size));
    return valid;
}

bool PVXRunSet::Intersect(const PVXRunArray& runs)
{
    if (!valid || &runs == array)
        return valid;
    // A block that the present array does not need can take the result.
    PVXRunArray* result = nullptr;
    if (array == &rectangle && block && !PVXPtrIsShared(block) && &runs != block)
        std::swap(result, block);
    const bool done = PVXIntersectRuns(*array, runs, result, memory);
    if (done && !result->IsRectangle())
        array = result;
    else
        SetRectangle(done ? result->bounds : kNoPixels);
    // The old block can go only now: the intersection read from it, and array no longer points
    // there.
    PVXDeletePtr(memory, block);
    block = result;
    return valid = done;
}

bool PVXRunSet::Intersect(const PVXRunSet& other)
{
    valid = valid && other.valid;
    return valid && Intersect(other.Runs());
}

bool PVXRunSet::SetMoved(const PVXRunArray& runs, int32_t dx, int32_t dy)
{
    const auto limitBefore = [](int32_t limit, int32_t step) {
        return int16_t(std::clamp<int64_t>(int64_t(limit) - step, -kDeviceLimit, kDeviceLimit));
    };
    // The places whose pixels are still in the device range after the move: with dx = 10 the right
    // limit becomes kDeviceLimit - 10, while the left one is clamped to -kDeviceLimit. The cut
    // comes first because OffsetRuns refuses a set that would leave the range.
    PVXRunArray staying;
    staying.SetRectangle({limitBefore(-kDeviceLimit, dx), limitBefore(-kDeviceLimit, dy), limitBefore(kDeviceLimit, dx),
                          limitBefore(kDeviceLimit, dy)});
    if (!Set(runs) || (!staying.bounds.Contains(runs.bounds) && !Intersect(staying)))
        return false;
    return IsEmpty() ? SetRectangle(kNoPixels) : OffsetRuns(*array, dx, dy);
}

bool PVXRunSet::SetMappedRectangle(const PVXRect16& rect, const PVXMatrix& matrix, const PVXRect16& bounds)
{
    PVXPath path(memory, matrix);
    const auto corner = [](int32_t x, int32_t y) { return PVXPoint{x * kFixedOne, y * kFixedOne}; };
    void* scratch = nullptr;
    valid = path.MoveTo(corner(rect.x0, rect.y0)) && path.LineTo(corner(rect.x1, rect.y0)) &&
            path.LineTo(corner(rect.x1, rect.y1)) && path.LineTo(corner(rect.x0, rect.y1)) && path.ClosePath() &&
            ScanConvertPath(*this, path, kNonZero, bounds, scratch);
    PVXDeletePtr(memory, scratch);
    return valid;
}

PVXRunArray* PVXRunSet::Prepare(int64_t size)
{
    constexpr int64_t kMostBytes = int64_t(1) << 28; // a thousand spans in every row of the plane
    valid = false;
    if (size > kMostBytes)
        return nullptr;
    // A shared block is replaced even when it is large enough, since other sets still read it. The
    // old one goes only after the new one exists, so array does not dangle when memory runs out.
    if (PVXPtrIsShared(block) || int64_t(PVXPtrSize(block)) < size) {
        void* larger = PVXNewPtr(memory, size_t(size));
        if (!larger)
            return nullptr;
        PVXDeletePtr(memory, block);
        block = static_cast<PVXRunArray*>(larger);
    }
    array = block;
    valid = true;
    return block;
}
