#pragma once

#include "App/Geometry/Sweep/SweepVertex.h"
#include "App/System/ItemOrder.h"
#include "App/System/Pooled.h"

class BooleanSweep;
class SweepEdge;

// What waits for the line of the combining sweep. At one point, events come in the order of their types.
class SweepEvent {
public:
    enum Type { kStart, kQuery, kCrossing, kContinue };

    explicit SweepEvent(const SweepVertex& vertex) : vertex(vertex) {}
    virtual ~SweepEvent() = default;

    virtual Type GetType() const = 0;
    virtual void Handle(BooleanSweep& sweep) = 0;
    // Tells the event at the far end of an edge that begins here, if `other` is one.
    virtual void LinkTo(const SweepEvent& /*other*/, int32_t /*handle*/) {}

    const SweepVertex& vertex;
};

// An object, so that it is compiled into the heap, which spends most of a sweep's time on it.
inline constexpr auto CompareSweepEvents = [](const SweepEvent* a, const SweepEvent* b) -> ItemOrder {
    if (PointBefore(a->vertex, b->vertex))
        return kComesBefore;
    if (PointBefore(b->vertex, a->vertex))
        return kComesAfter;
    const int types = a->GetType() - b->GetType();
    return types < 0 ? kComesBefore : types > 0 ? kComesAfter : kComesEqual;
};

// An edge that will enter the status: where it leads, and the queued event there.
struct ComingEdge {
    const SweepVertex* far;
    int32_t id;
    int32_t farEvent = 0; // 0 is none
};

// A vertex at which two edges begin.
class SweepStartEvent final : public Pooled<SweepStartEvent, 100, 1000, SweepEvent> {
public:
    SweepStartEvent(const SweepVertex& vertex, const ComingEdge& lower, const ComingEdge& upper)
        : Pooled(vertex),
          lower(lower),
          upper(upper)
    {
    }

    Type GetType() const override { return kStart; }
    void Handle(BooleanSweep& sweep) override;
    void LinkTo(const SweepEvent& other, int32_t handle) override;

private:
    ComingEdge lower;
    ComingEdge upper;
};

// A point to be located: its flags receive a SweepLocation.
class SweepQueryEvent final : public Pooled<SweepQueryEvent, 100, 1000, SweepEvent> {
public:
    explicit SweepQueryEvent(SweepVertex& query) : Pooled(query), query(query) {}

    Type GetType() const override { return kQuery; }
    void Handle(BooleanSweep& sweep) override;

private:
    SweepVertex& query;
};

// Where two neighbours of the status cross, or end together.
class SweepCrossingEvent final : public Pooled<SweepCrossingEvent, 100, 1000, SweepEvent> {
public:
    SweepCrossingEvent(const SweepVertex& point, SweepEdge& lower, SweepEdge& upper)
        : Pooled(this->point),
          point(point),
          lower(lower),
          upper(upper)
    {
    }

    Type GetType() const override { return kCrossing; }
    void Handle(BooleanSweep& sweep) override;

private:
    void EndBoth(BooleanSweep& sweep);
    void Cross(BooleanSweep& sweep);
    void PassBoundaries(BooleanSweep& sweep);

    SweepVertex point;
    SweepEdge& lower;
    SweepEdge& upper;
};

// A vertex at which one edge ends and the next begins.
class SweepContinueEvent final : public Pooled<SweepContinueEvent, 100, 1000, SweepEvent> {
public:
    SweepContinueEvent(const SweepVertex& vertex, const ComingEdge& next) : Pooled(vertex), next(next) {}

    Type GetType() const override { return kContinue; }
    void Handle(BooleanSweep& sweep) override;
    void LinkTo(const SweepEvent& other, int32_t handle) override;

    SweepEdge* incoming = nullptr; // set when that edge enters the status

private:
    ComingEdge next;
};
