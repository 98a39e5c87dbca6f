#pragma once

#include "Fonts/TrueType/Bytecode/Interpreter.h"

#include <utility>

[[noreturn]] void InterpreterPanic();

// Every index that a program gives goes through this.
template<class Range>
auto& CheckedAt(Range&& range, int32_t index)
{
    if (static_cast<uint32_t>(index) >= range.size())
        InterpreterPanic();
    return range[index];
}

// Along an axis, as most are, measuring and moving take no multiplications.
struct UnitVector {
    enum Kind : uint8_t { kAlongX, kAlongY, kOblique };

    static constexpr UnitVector XAxis() { return {kUnitLength, 0, kAlongX}; }
    static constexpr UnitVector YAxis() { return {0, kUnitLength, kAlongY}; }
    static UnitVector NormalizeVector(ScalerVector vector); // the x axis for one of no length

    UnitVector Perpendicular() const { return {F2Dot14(-y), x}; }
    ScalerVector Times(F26Dot6 length) const { return {Multiply2Dot14(length, x), Multiply2Dot14(length, y)}; }
    uint8_t Touches() const { return (x ? kTouchedInX : 0) | (y ? kTouchedInY : 0); }

    F26Dot6 Project(ScalerVector v) const { return kind == kAlongX ? v.x : kind == kAlongY ? v.y : ProjectOnVector(v); }
    F26Dot6 ProjectOnVector(ScalerVector v) const { return Multiply2Dot14(v.x, x) + Multiply2Dot14(v.y, y); }

    F2Dot14 x, y;
    Kind kind = kOblique;
};

// The machine while one program runs.
struct LocalGraphicsState {
    LocalGraphicsState(GlobalGraphicsState& global, const Zone& twilight, const Zone& glyph, TraceCallback trace);
    LocalGraphicsState(const LocalGraphicsState&) = delete;

    // ---- Running
    void Run(std::string_view span); // and then goes on where it was
    void Spend(int64_t work)
    {
        if ((global.budget -= work) < 0)
            InterpreterPanic();
    }
    const uint8_t* TakeCode(size_t count)
    {
        if (count > static_cast<size_t>(end - next))
            InterpreterPanic();
        return std::exchange(next, next + count);
    }
    bool HasFlag(uint8_t bit = 1) const { return opcode & bit; }

    // ---- The stack
    int32_t* Drop(size_t count) // answers the deepest of them
    {
        if (count > static_cast<size_t>(top - stackBase))
            InterpreterPanic();
        return top -= count;
    }
    int32_t* Grow(size_t count)
    {
        if (count > static_cast<size_t>(stackEnd - top))
            InterpreterPanic();
        return std::exchange(top, top + count);
    }
    int32_t Pop() { return *Drop(1); }
    void Push(int32_t value) { *Grow(1) = value; }
    ZonePoint& PopPoint(const Zone* zone) { return CheckedAt(zone->points, Pop()); }
    const Zone* PopZone() { return &CheckedAt(zones, Pop()); }

    // Does the work as often as SLOOP has asked.
    template<class Work>
    void Loop(Work work)
    {
        for (int32_t left = std::exchange(loop, 0); left >= 0; --left)
            work();
    }

    // ---- Measuring and moving
    bool IsTwilight(const Zone* zone) const { return zone == &zones[0]; }
    const Zone& GlyphZone() const { return zones[1]; }
    F26Dot6 CurrentDistance(const ZonePoint& from, const ZonePoint& to) const
    {
        return projection.Project(to.current - from.current);
    }
    void UpdateDotProduct(); // after any change of the vectors
    // The step along the freedom vector that changes a projection by the distance.
    ScalerVector StepFor(F26Dot6 distance) const;
    void Move(ZonePoint& point, F26Dot6 distance) const
    {
        if (movement == UnitVector::kAlongX) {
            point.current.x += distance;
            point.touched |= kTouchedInX;
        } else if (movement == UnitVector::kAlongY) {
            point.current.y += distance;
            point.touched |= kTouchedInY;
        } else {
            MoveAlongFreedom(point, distance);
        }
    }

    // ---- Sizes, which differ by direction when the glyph is stretched
    F26Dot6 Stretched(F26Dot6 size) const
    {
        return global.transform.isNearIdentity ? size : FontFixedMultiply(size, StretchAlongProjection());
    }
    F26Dot6 ReadControlValue(int32_t index) const { return Stretched(CheckedAt(global.controlValues, index)); }
    int32_t PixelsPerEm() const { return Stretched(RoundToInteger(global.ppem)); }

    GlobalGraphicsState& global;
    GraphicsParameters& parameters;
    TraceCallback trace;

    const std::array<Zone, 2> zones;
    const Zone *zp0, *zp1, *zp2;
    int32_t rp0 = 0, rp1 = 0, rp2 = 0;
    int32_t loop = 0; // how often the next instruction is repeated
    UnitVector projection = UnitVector::XAxis(), freedom = projection, dual = projection;

    int32_t *const stackBase, *const stackEnd, *top;
    const uint8_t *start = nullptr, *next = nullptr, *end = nullptr; // of the program or function that runs
    uint8_t opcode = 0;

private:
    void RunPlain();
    void RunTraced();
    void MoveAlongFreedom(ZonePoint& point, F26Dot6 distance) const;
    Fixed StretchAlongProjection() const;

    int32_t dotProduct = kUnitLength;
    UnitVector::Kind movement = UnitVector::kAlongX; // along an axis only when both vectors are
    int depth = 0;
};
