#pragma once

#include "Fonts/FontArithmetic.h"
#include "Fonts/FontTrap.h"

#include <span>

enum EdgeFlag : uint16_t {
    // Where the contour's next and previous crossings lie.
    kNextIsLower = 0x1,
    kPreviousIsLower = 0x2,
    kNextIsToTheRight = 0x4, // in the same row
    kPreviousIsToTheRight = 0x8,
    kNeighbourIsHigher = 0x100,

    kSlopeClassBits = 0xF0,
    kWasMoved = 0x200, // by the pattern correction
    kStartsSpan = 0x400,
    kWasInserted = 0x800, // by the connectivity repair; it belongs to no contour
    kIsLink = 0x1000,
    kIsNoCrossing = 0x2000, // a vertex or a link
};
constexpr int kSlopeClassShift = 4;

// A place where a contour crosses the centre line of a row or has a vertex. The records of a contour lie one behind
// another, between two links that make a ring of them: the x of the last is where the ring goes on, the y of the
// first where it comes from.
struct EdgeRecord {
    uint16_t flags;
    int16_t pixel; // the column at which a span starts, or before which it ends
    uint32_t next; // the row's next record, as an offset into the pool; 0 is none
    Fixed x, y;

    int32_t Row() const { return FixedFloor(y); }
};
static_assert(sizeof(EdgeRecord) == 16);

enum Along { kBackward = -1, kForward = 1 };

// Hands out the records of one glyph from its client's buffer.
class EdgePool {
public:
    void Reset(std::span<EdgeRecord> buffer)
    {
        base = free = buffer.data();
        limit = base + buffer.size();
        SetAside(sizeof(EdgeRecord));
    }

    // These two raise kEdgeMemoryExhausted.
    EdgeRecord* Take(size_t count)
    {
        Need(count);
        free += count;
        return free - count;
    }
    void SetAside(size_t bytes)
    {
        const size_t count = (bytes + sizeof(EdgeRecord) - 1) / sizeof(EdgeRecord);
        Need(count);
        limit -= count;
    }

    std::span<EdgeRecord> InUse() const { return {base, free}; }
    uint32_t OffsetOf(const EdgeRecord* record) const { return static_cast<uint32_t>(record - base); }
    EdgeRecord* At(uint32_t offset) const { return offset ? base + offset : nullptr; }

    // The crossing or vertex beside one of a closed contour.
    EdgeRecord* Step(EdgeRecord* record, Along way) const
    {
        record += way;
        return record->flags & kIsLink ? base + (way == kForward ? record->x : record->y) : record;
    }
    // The contour must have one.
    EdgeRecord* CrossingBeside(EdgeRecord* record, Along way) const
    {
        do
            record = Step(record, way);
        while (record->flags & kIsNoCrossing);
        return record;
    }
    EdgeRecord* NextCrossing(EdgeRecord* record) const { return CrossingBeside(record, kForward); }
    EdgeRecord* PreviousCrossing(EdgeRecord* record) const { return CrossingBeside(record, kBackward); }

    // 1 when the contour leaves the crossing upwards that way, -1 when downwards.
    int SideOf(EdgeRecord* crossing, Along way) const { return Step(crossing, way)->y > crossing->y ? 1 : -1; }

private:
    void Need(size_t count) const
    {
        if (count > static_cast<size_t>(limit - free))
            RaiseFontError(kEdgeMemoryExhausted);
    }

    EdgeRecord *base = nullptr, *free = nullptr, *limit = nullptr;
};
