/*
 * Finds chains of stems in a glyph that names none, and has them solved one after the other. The
 * stems are sorted, counters that are mostly blocked by other stems are dropped, and the rest link
 * each stem to the deepest chain below it. The deepest chain is solved first; its stems then count
 * as placed, so the links are worked out afresh for the next. At the end AdjustFreeStemWidths
 * visits every stem. Links point into the vector of counters, so nothing may be erased from it
 * once linking has begun.
 */
#include "Fonts/Type1/Hints/CounterControl.h"

#include <tuple>

namespace {

using Stems = std::vector<StemRecord*>;

// Whole units along stems.
struct Interval {
    int32_t start, end;

    int32_t Length() const { return std::max(end - start, 0); }
};

Interval ExtentOf(const StemRecord& stem)
{
    return {FixedFloor(stem.extentStart), FixedFloor(stem.extentEnd)};
}

// Stems that do not face each other give an end before the start, which has the length 0.
Interval OverlapOf(const CounterRecord& counter)
{
    const Interval a = ExtentOf(*counter.lower), b = ExtentOf(*counter.upper);
    return {std::max(a.start, b.start), std::min(a.end, b.end)};
}

// What is left of an interval as others are taken out of it.
class Uncovered {
public:
    explicit Uncovered(Interval whole) : pieces{whole} {}

    // One that would leave too many pieces is ignored.
    void Cover(Interval cover)
    {
        // An empty one would do harm: 5 to 3 taken from 0 to 10 would leave 0 to 5 and 3 to 10,
        // and count 2 units twice.
        if (cover.Length() == 0)
            return;
        // Built apart from the pieces, so that giving up halfway leaves them as they were.
        Pieces left = {};
        size_t count = 0;
        for (const Interval& piece : pieces) {
            // What remains before the cover and behind it: 4 to 6 taken from 0 to 10 leaves 0 to 4
            // and 6 to 10.
            for (const Interval rest : {Interval{piece.start, std::min(piece.end, cover.start)},
                                        Interval{std::max(piece.start, cover.end), piece.end}}) {
                if (rest.Length() == 0)
                    continue;
                if (count == left.size())
                    return;
                left[count++] = rest;
            }
        }
        pieces = left;
    }

    int32_t Length() const
    {
        int32_t length = 0;
        for (const Interval& piece : pieces)
            length += piece.Length();
        return length;
    }

private:
    using Pieces = std::array<Interval, 12>;

    Pieces pieces;
};

// Those of each direction together, from the lowest.
Stems CollectStems(std::span<StemRecord> stems)
{
    Stems sorted;
    for (StemRecord& stem : stems) {
        // Holds until a long chain clears it.
        stem.isFree = true;
        sorted.push_back(&stem);
    }
    // LinkStemCounters relies on this order: the depth of a lower stem must be known before that
    // of the stems above it.
    std::ranges::stable_sort(sorted, {},
                             [](const StemRecord* stem) { return std::pair(stem->direction, stem->lower); });
    return sorted;
}

// The two stems face each other for at least half of the way that they share.
bool IsSignificantCounter(const CounterRecord& counter, const Stems& stems)
{
    const Interval overlap = OverlapOf(counter);
    Uncovered open(overlap);
    for (const StemRecord* const stem : stems) {
        if (stem->direction == counter.lower->direction && !stem->IsEdge() && stem->lower > counter.lower->lower &&
            stem->lower < counter.upper->lower)
            open.Cover(ExtentOf(*stem));
    }
    // Of 100 shared units, 60 open ones are enough and 40 are not. Without the first test, stems
    // that share nothing would pass with 0 and 0.
    return open.Length() > 0 && 2 * open.Length() >= overlap.Length();
}

void CollectSignificantCounters(std::vector<CounterRecord>& counters, const Stems& stems)
{
    std::erase_if(counters, [&](const CounterRecord& counter) { return !IsSignificantCounter(counter, stems); });
}

// Links every stem that is not placed to the longest chain below it, and answers the one with the longest of all.
StemRecord* LinkStemCounters(const Stems& stems, std::span<CounterRecord> counters)
{
    // The deepest chain counts first, then the longer overlap, then the narrower counter.
    const auto rank = [](const CounterRecord& counter) {
        return std::tuple(counter.lower->chainDepth, OverlapOf(counter).Length(), -int64_t{counter.width});
    };
    StemRecord* deepest = nullptr;
    for (StemRecord* const stem : stems) {
        // Placed stems are reset as well, so a chain that reaches one ends there with the depth 0.
        stem->chainLink = nullptr;
        stem->chainDepth = 0;
        if (stem->isPlaced)
            continue;
        for (CounterRecord& counter : counters) {
            if (counter.upper == stem && (!stem->chainLink || rank(counter) > rank(*stem->chainLink)))
                stem->chainLink = &counter;
        }
        if (!stem->chainLink)
            continue;
        stem->chainDepth = stem->chainLink->lower->chainDepth + 1;
        if (!deepest || stem->chainDepth > deepest->chainDepth)
            deepest = stem;
    }
    return deepest;
}

// Of those above the stem; null without one.
CounterRecord* ShortestCounter(const StemRecord& stem, std::span<CounterRecord> counters)
{
    CounterRecord* shortest = nullptr;
    for (CounterRecord& counter : counters) {
        if (counter.lower == &stem && (!shortest || counter.width < shortest->width))
            shortest = &counter;
    }
    return shortest;
}

// Whatever lies above the deepest stem is placed, so the chain hangs from there.
void BuildCounterChains(const Stems& stems, std::span<CounterRecord> counters, Fixed weight)
{
    // Every round places at least the deepest stem, so in the end no stem that is left has a
    // counter below it, and the answer is null.
    while (StemRecord* first = LinkStemCounters(stems, counters)) {
        if (CounterRecord* const above = ShortestCounter(*first, counters)) {
            // This stem must be placed: otherwise its own depth would be greater than that of the
            // deepest.
            first = above->upper;
            // Linking passed over it as a placed stem, so the link to the chain is made here.
            first->chainLink = above;
        }
        SolveGroupChain(*first, weight);
    }
}

void AdjustGroupStemWidths(StemRecord& stem, const StemScales& scales)
{
    if (stem.isFree || stem.IsEdge())
        return PlaceStem(stem);
    const Fixed nominal = FixedFromDouble(2 * FixedToDouble(stem.nominalHalfWidth) * scales[stem.direction]);
    // Makes the distance of the edges one more than the whole pixels of the nominal width. For 2.3
    // and edges at 10.25 and 11.75 the growth is 0.75, and the edges become 9 and 12.
    const Fixed growth = (FloorToWhole(nominal) - stem.width + kFixedOne) / 2;
    stem.hintedLower = FloorToWhole(stem.hintedLower - growth);
    stem.hintedUpper = FloorToWhole(stem.hintedUpper + growth);
    stem.width = stem.hintedUpper - stem.hintedLower;
}

} // namespace

void ApplyCounterControl(std::span<StemRecord> stems, std::vector<CounterRecord> counters, Fixed weight,
                         const StemScales& scales)
{
    const Stems sorted = CollectStems(stems);
    CollectSignificantCounters(counters, sorted);
    BuildCounterChains(sorted, counters, weight);
    AdjustFreeStemWidths(stems, scales);
}

void AdjustFreeStemWidths(std::span<StemRecord> stems, const StemScales& scales)
{
    for (StemRecord& stem : stems) {
        // The counters may be gone after ApplyCounterControl, whose own copy the links point into.
        stem.chainLink = nullptr;
        AdjustGroupStemWidths(stem, scales);
    }
}
