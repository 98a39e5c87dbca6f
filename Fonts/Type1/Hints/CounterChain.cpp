/*
 * Shares out whole pixels among the counters of one chain of stems and then places the stems.
 * Chain follows the links down from the first stem to the end, or to a stem that already has its
 * place. DistributePixels groups counters of similar width, rounds all targets down and gives
 * single pixels back until the length fits the span. Only then can a top be chosen and Place be
 * called, since both add up the finished targets. The results are left in the stem records, where
 * later chains find them as fixed points.
 */
#include "Fonts/Type1/Hints/CounterControl.h"

#include <numeric>

namespace {

using Counters = std::vector<CounterRecord*>;

// Counters are alike within 12 units of the font, but never more than 0.6 pixel.
Fixed ThresholdAt(const StemRecord& stem)
{
    constexpr int64_t kUnits = 12, kMost = 39322;
    // Pixels for each unit: at 0.02 the threshold is 0.24 pixel, and at 0.1 it would be 1.2, so
    // the limit holds.
    const Fixed scale = FontFixedDivide(stem.deviceUpper - stem.deviceLower, stem.upper - stem.lower);
    return static_cast<Fixed>(std::min(kUnits * Magnitude(scale), kMost));
}

// The neighbours that differ least and have not been compared; the end when there are none.
size_t ClosestPair(const Counters& counters)
{
    const auto difference = [&](size_t i) { return Magnitude(counters[i]->width - counters[i + 1]->width); };
    size_t best = counters.size();
    for (size_t i = 0; i + 1 < counters.size(); ++i) {
        // Of equal differences the first in the chain wins.
        if (!counters[i]->isMerged && (best == counters.size() || difference(i) < difference(best)))
            best = i;
    }
    return best;
}

void GroupCounters(const Counters& counters, Fixed threshold)
{
    for (size_t i = 0; i < counters.size(); ++i) {
        counters[i]->classMinimum = counters[i]->classMaximum = counters[i]->width;
        counters[i]->classIndex = i;
        counters[i]->isMerged = false;
    }
    // Every round marks one pair as compared, joined or not, so this ends. With a threshold of
    // 0.24, the widths 2.0, 2.1 and 2.5 give the targets 2.05, 2.05 and 2.5.
    for (size_t pair; (pair = ClosestPair(counters)) < counters.size();) {
        counters[pair]->isMerged = true;
        // Copies, because the loop below overwrites the class of these very records while it still
        // compares with it.
        const CounterRecord earlier = *counters[pair], later = *counters[pair + 1];
        const Fixed minimum = std::min(earlier.classMinimum, later.classMinimum);
        const Fixed maximum = std::max(earlier.classMaximum, later.classMaximum);
        if (maximum - minimum > threshold)
            continue;
        for (CounterRecord* const counter : counters) {
            if (counter->classIndex == earlier.classIndex || counter->classIndex == later.classIndex) {
                counter->classIndex = later.classIndex;
                counter->classMinimum = minimum;
                counter->classMaximum = maximum;
            }
        }
    }
    // Halved before they are added, so that the sum cannot overflow.
    for (CounterRecord* const counter : counters)
        counter->target = counter->classMinimum / 2 + counter->classMaximum / 2;
}

// Those first that lose least by being rounded down. One that would be closed by it comes last.
bool CounterPrecedes(const CounterRecord* a, const CounterRecord* b)
{
    // Targets of 0.7, 3.6 and 2.1 are ordered 2.1, 3.6, 0.7, as 0.7 would become 0. Widened to 64
    // bits, any place can be negated.
    const auto rank = [](const CounterRecord* counter) {
        const Fixed target = counter->target, place = counter->lower->lower;
        return std::tuple(target >= kFixedHalf && target < kFixedOne, target - FloorToWhole(target),
                          counter->lower->direction == kHorizontalStem ? int64_t{place} : -int64_t{place});
    };
    return rank(a) < rank(b);
}

void OrderCounters(Counters& counters)
{
    std::ranges::stable_sort(counters, CounterPrecedes);
}

// Moves the split out of a class, if that changes the chain by no more than `slack` pixels.
size_t SplitBetweenClasses(const Counters& ordered, size_t split, size_t slack)
{
    // There is no counter before the split whose class could be looked up.
    if (split == 0)
        return split;
    const auto isOfClass = [&](size_t i) { return ordered[i]->classIndex == ordered[split - 1]->classIndex; };
    size_t first = split - 1, end = split;
    while (first > 0 && isOfClass(first - 1))
        --first;
    while (end < ordered.size() && isOfClass(end))
        ++end;
    // Each counter that the split passes changes the chain by one pixel. Going back to the start
    // of the class, which rounds more of them up, is tried first.
    return end == split ? split : split - first <= slack ? first : end - split <= slack ? end : split;
}

// Stems from the top down, with the counters between them. In a reversed one, "down" is towards higher pixels.
class Chain {
public:
    explicit Chain(StemRecord& first)
        : first(first),
          last(&first),
          sign(first.deviceLower <= first.deviceUpper ? 1 : -1)
    {
        // A placed stem still belongs to the chain, but only as its fixed lower end.
        while (last->chainLink) {
            counters.push_back(last->chainLink);
            last = last->chainLink->lower;
            if (last->isPlaced)
                break;
        }
        top = first.isPlaced ? first.hintedUpper : first.deviceUpper;
        span = sign * (top - (last->isPlaced ? last->hintedLower : last->deviceLower));
        // Stems of a chain with three or more counters get their final widths from
        // AdjustGroupStemWidths.
        if (counters.size() > 2) {
            for (CounterRecord* const counter : counters)
                counter->lower->isFree = counter->upper->isFree = false;
        }
    }

    // Leaves whole pixels in the counters' targets.
    void DistributePixels(Fixed weight)
    {
        // The same records in another order, so targets set through one list are seen through the
        // other.
        Counters ordered = counters;
        GroupCounters(ordered, ThresholdAt(first));
        OrderCounters(ordered);
        // Only after the ordering, which needs the fractions.
        for (CounterRecord* const counter : counters)
            counter->target = FloorToWhole(counter->target);

        const int32_t count = static_cast<int32_t>(counters.size());
        // With 3 counters, a rounded length of 18 and a span of 20, 1 counter stays down and 2 get
        // a pixel.
        int32_t roundedDown = count + FixedFloor(Total()) - RoundToInteger(span), change = 0;
        // If the length is only 15, this starts at -2 and becomes 1 with a change of 1: one
        // counter gets one pixel, two get two, 5 in all. Without counters the loop would never
        // end.
        for (; roundedDown < 0 && count > 0; roundedDown += count)
            ++change;
        for (; roundedDown > count && count > 0; roundedDown -= count)
            --change;
        // One for a loose chain, a half with one end placed, and 0 between two placed stems, where
        // the length must not give way.
        const Fixed freedom = kFixedOne - (first.isPlaced + last->isPlaced) * kFixedHalf;
        const Fixed slack = FontFixedMultiply(FontFixedMultiply(span, freedom), weight);
        const size_t split = count ? SplitBetweenClasses(ordered, roundedDown, std::max(RoundToInteger(slack), 0)) : 0;
        for (size_t i = 0; i < ordered.size(); ++i)
            ordered[i]->target = std::max(ordered[i]->target + (change + (i >= split)) * kFixedOne, 0);
    }

    // Of the two whole pixels around the centred place, the one that moves the outer stems least.
    Fixed TopNearestToDesign() const
    {
        // Twice the distance of each outer stem's centre from its unhinted one, which avoids
        // halving; the larger of the two counts.
        const auto miss = [&](Fixed upper) {
            const Fixed lower = upper - Total();
            return std::max(Magnitude(2 * upper - first.width - first.deviceUpper - first.deviceLower),
                            Magnitude(2 * lower + last->width - last->deviceUpper - last->deviceLower));
        };
        // Half of what the chain grew goes above it, half below.
        const Fixed below = FloorToWhole(top + (Total() - span) / 2);
        return miss(below) <= miss(below + kFixedOne) ? below : below + kFixedOne;
    }

    // Multiplying by the sign makes "up" the larger value for the rounding, and then turns it
    // back.
    Fixed CentredTop() const { return sign * RoundToWhole(sign * top + (Total() - span) / 2); }

    // `freeTop` is for a chain that hangs on no stem that is placed.
    void Place(Fixed freeTop)
    {
        // With only the last stem placed, the chain is built up from that stem's lower edge.
        if (!first.isPlaced)
            PlaceBelow(first, last->isPlaced ? last->hintedLower + sign * Total() : freeTop);
        // From the top down, as each stem hangs from the hinted edge of the one above.
        for (const CounterRecord* const counter : counters) {
            if (!counter->lower->isPlaced)
                PlaceBelow(*counter->lower, counter->upper->hintedLower - sign * counter->target);
        }
    }

private:
    Fixed Total() const
    {
        return std::accumulate(
            counters.begin(), counters.end(), first.width,
            [](Fixed sum, const CounterRecord* counter) { return sum + counter->target + counter->lower->width; });
    }

    void PlaceBelow(StemRecord& stem, Fixed upper) const
    {
        stem.hintedUpper = upper;
        stem.hintedLower = upper - sign * stem.width;
        stem.isPlaced = true;
    }

    StemRecord &first, *last;
    const int sign;
    Counters counters;
    Fixed top, span;
};

} // namespace

void SolveCounterChain(StemRecord& first, Fixed weight)
{
    Chain chain(first);
    chain.DistributePixels(weight);
    chain.Place(chain.TopNearestToDesign());
}

void SolveGroupChain(StemRecord& first, Fixed weight)
{
    Chain chain(first);
    chain.DistributePixels(weight);
    chain.Place(chain.CentredTop());
}
