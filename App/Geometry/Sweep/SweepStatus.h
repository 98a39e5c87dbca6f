#pragma once

#include "App/Geometry/Sweep/SweepVertex.h"

#include <algorithm>
#include <iterator>
#include <limits>
#include <list>
#include <utility>

// Neighbouring edges of a status.
template<class Edge>
struct StatusBlock {
    Edge* first = nullptr;
    int32_t count = 0;

    // Where a point surely lies above every edge of the block: between `left` and `right` and higher
    // than `top`.
    bool measured = false;
    double left = 0;
    double right = 0;
    double top = 0;
};

// The base of the edges of a status.
template<class Edge>
class StatusEdge {
public:
    StatusEdge() = default;
    StatusEdge(const SweepVertex& start, const SweepVertex& end) : start(&start), end(&end) {}

    const SweepVertex* start = nullptr; // not after `end`
    const SweepVertex* end = nullptr;
    Edge* below = nullptr;
    Edge* above = nullptr;
    int32_t crossBelow = 0; // the queued crossings with the neighbours; 0 is none
    int32_t crossAbove = 0;
    typename std::list<StatusBlock<Edge>>::iterator block;
};

// The edges that the line of a plane sweep crosses, from bottom to top; it owns them. They are linked
// with their neighbours, and counted off in blocks, so that a search passes those far below at once.
template<class Edge>
class SweepStatus {
public:
    SweepStatus() = default;
    SweepStatus(const SweepStatus&) = delete;
    SweepStatus& operator=(const SweepStatus&) = delete;
    ~SweepStatus();

    bool IsEmpty() const { return !bottom; }
    // The first edge from the bottom that `passes(edge)` denies, null when there is none; `passed` counts
    // those before it. `passes` must hold for every edge that the point lies above by Orient.
    template<class Passes>
    Edge* FirstNotPassed(const SweepVertex& point, Passes passes, int32_t& passed);

    void InsertBelow(Edge* edge, Edge* reference); // null: at the top
    void InsertAbove(Edge* edge, Edge* reference) { InsertBelow(edge, reference->above); }
    void Delete(Edge* edge);
    void Swap(Edge* lower, Edge* upper);                            // neighbours
    void NoteNewEnds(Edge* edge) { edge->block->measured = false; } // after a change of `start` or `end`

private:
    static constexpr int32_t kLargestBlock = 64;
    using Block = typename std::list<StatusBlock<Edge>>::iterator;

    static void Measure(StatusBlock<Edge>& block);
    void Halve(Block block);
    void Link(Edge* below, Edge* above);

    Edge* bottom = nullptr;
    Edge* top = nullptr;
    std::list<StatusBlock<Edge>> blocks;
};

template<class Edge>
SweepStatus<Edge>::~SweepStatus()
{
    while (bottom)
        delete std::exchange(bottom, bottom->above);
}

template<class Edge>
template<class Passes>
Edge* SweepStatus<Edge>::FirstNotPassed(const SweepVertex& point, Passes passes, int32_t& passed)
{
    passed = 0;
    for (StatusBlock<Edge>& block : blocks) {
        if (!block.measured)
            Measure(block);
        if (block.left <= point.x && point.x <= block.right && point.y > block.top) {
            passed += block.count;
            continue;
        }
        Edge* edge = block.first;
        for (int32_t i = 0; i < block.count; ++i, ++passed, edge = edge->above)
            if (!passes(*edge))
                return edge;
    }
    return nullptr;
}

template<class Edge>
void SweepStatus<Edge>::InsertBelow(Edge* edge, Edge* reference)
{
    if (!top)
        blocks.emplace_back();
    edge->block = reference ? reference->block : std::prev(blocks.end());
    Link(reference ? reference->below : top, edge);
    Link(edge, reference);

    StatusBlock<Edge>& block = *edge->block;
    if (block.first == reference)
        block.first = edge;
    block.measured = false;
    if (++block.count > kLargestBlock)
        Halve(edge->block);
}

template<class Edge>
void SweepStatus<Edge>::Delete(Edge* edge)
{
    Link(edge->below, edge->above);
    StatusBlock<Edge>& block = *edge->block;
    if (block.first == edge)
        block.first = edge->above;
    block.measured = false;
    if (--block.count == 0)
        blocks.erase(edge->block);
    delete edge;
}

template<class Edge>
void SweepStatus<Edge>::Swap(Edge* lower, Edge* upper)
{
    Edge* const below = lower->below;
    Link(lower, upper->above);
    Link(upper, lower);
    Link(below, upper);

    const bool lowerWasFirst = lower->block->first == lower;
    if (upper->block->first == upper)
        upper->block->first = lower;
    if (lowerWasFirst)
        lower->block->first = upper;
    std::swap(lower->block, upper->block);
    NoteNewEnds(lower);
    NoteNewEnds(upper);
}

// Orient tells for certain only by a margin against rounding, and not for edges too steep.
template<class Edge>
void SweepStatus<Edge>::Measure(StatusBlock<Edge>& block)
{
    constexpr double kRounding = 1e-12;
    constexpr double kFar = std::numeric_limits<double>::infinity();
    double bottom = kFar;
    block.top = block.left = -kFar;
    block.right = kFar;
    const Edge* edge = block.first;
    for (int32_t i = 0; i < block.count; ++i, edge = edge->above) {
        const SweepVertex& start = *edge->start;
        const SweepVertex& end = *edge->end;
        block.left = std::max(block.left, start.x);
        block.right = std::min(block.right, end.x - start.x > kSweepEpsilon ? end.x : -kFar);
        block.top = std::max({block.top, start.y, end.y});
        bottom = std::min({bottom, start.y, end.y});
    }
    block.top += kSweepEpsilon + kRounding * (block.top - bottom);
    block.measured = true;
}

template<class Edge>
void SweepStatus<Edge>::Halve(Block block)
{
    const Block upper = blocks.emplace(std::next(block));
    upper->count = block->count / 2;
    block->count -= upper->count;
    Edge* edge = block->first;
    for (int32_t i = 0; i < block->count; ++i)
        edge = edge->above;
    upper->first = edge;
    for (int32_t i = 0; i < upper->count; ++i, edge = edge->above)
        edge->block = upper;
}

template<class Edge>
void SweepStatus<Edge>::Link(Edge* below, Edge* above)
{
    (below ? below->above : bottom) = above;
    (above ? above->below : top) = below;
}
