/*
 * Checks how a flex is drawn and how the white counters between stems are evened out. Flex output
 * goes through a pen into a sink that writes it down as text. For counters, a row of stems is
 * built with its links ready, a solver moves the stems, and the tests read back the pixel on which
 * each one starts.
 */
#include "Fonts/Glyphs.h"
#include "Fonts/Type1/Hints/CounterControl.h"
#include "Fonts/Type1/Hints/Flex.h"

#include <gtest/gtest.h>

namespace {

// The ends of what is drawn, in pixels.
struct Ends final : PathSink {
    void RasterMoveTo(PVXPoint) override {}
    void RasterLineTo(PVXPoint to) override { Add("line", to); }
    void RasterCurveTo(PVXPoint, PVXPoint, PVXPoint, PVXPoint to) override { Add("curve", to); }
    void RasterClosePath() override {}

    void Add(const char* kind, PVXPoint to)
    {
        const auto tenths = [](Fixed value) { return std::to_string(RoundToInteger(10 * value)); };
        // The parentheses make a string first; kind + ' ' alone would only move the pointer.
        text += kind + (' ' + tenths(to.x) + ',' + tenths(to.y) + ' ');
    }

    std::string text;
};

TEST(Flex, IsFlatOrAWholePixelDeep)
{
    const auto at = [](double x, double y) { return ToFixedPoint({x, y}); };
    // The curves meet 10 units off the straight line, so a scale of 0.07 makes the flex 0.7 pixel
    // deep, drawn as a whole one, and 0.04 makes it 0.4, drawn flat. Under the slanting matrix the
    // joint is not rounded: (50, 10) lands on (1.8, 1.4).
    const FlexRecord flex = {at(50, 0), {at(10, 0), at(30, 10)}, at(50, 10), {at(70, 10), at(90, 0)}, at(100, 0)};
    const struct {
        const char* what;
        FontMatrix matrix;
        const char* tenths;
    } cases[] = {
        {"0.4 pixel", {0.04, 0, 0, 0.04}, "line 40,0 "},
        {"0.7 pixel", {0.07, 0, 0, 0.07}, "curve 35,10 curve 70,0 "},
        {"2.3 pixels, mirrored", {0.23, 0, 0, -0.23}, "curve 115,-20 curve 230,0 "},
        {"a quarter turn", {0, 0.07, -0.07, 0}, "curve -10,35 curve 0,70 "},
        {"any other turn", {0.04, 0.02, -0.02, 0.04}, "curve 18,14 curve 40,20 "},
    };
    for (const auto& c : cases) {
        const RasterTransform transform(c.matrix);
        Ends ends;
        DevicePen pen(transform, ends);
        RenderFlex(flex, 50 * kFixedOne, pen);
        EXPECT_EQ(ends.text, c.tenths) << c.what;
    }
}

// Stems one pixel wide, at 20 units to the pixel; their lower edges are in pixels.
struct Stems {
    explicit Stems(const std::vector<double>& lowerEdges, int sign = 1)
    {
        for (const double edge : lowerEdges) {
            const Fixed lower = FixedFromDouble(edge), upper = lower + kFixedOne;
            stems.push_back(
                {kVerticalStem, 20 * lower, 20 * upper, sign * lower, sign * upper, 0, 0, kFixedOne, 5 * kFixedOne});
        }
        // Counters point at the stems and chainLink points at the counters, so each vector must be
        // complete before addresses in it are taken; growing could move its elements.
        for (size_t i = 0; i + 1 < stems.size(); ++i)
            counters.emplace_back(stems[i], stems[i + 1]).width *= sign;
        for (CounterRecord& counter : counters)
            counter.upper->chainLink = &counter;
    }

    std::vector<int> Places() const
    {
        std::vector<int> places;
        for (const StemRecord& stem : stems)
            places.push_back(FixedFloor(stem.hintedLower));
        return places;
    }

    static constexpr StemScales kScales = {0.05, 0.05};
    std::vector<StemRecord> stems;
    std::vector<CounterRecord> counters;
};

TEST(CounterControl, CountersOfNearlyOneWidthComeOutEqual)
{
    // In the first case 3.2 and 3.3 become 3, and 3.95 becomes 4. In the second, 2.5 and 2.5
    // become 3 and 2, and the last stem stays at 7; with a weight of 0.1 both become 3 and the
    // last stem goes from 7.1 to 8.
    const struct {
        const char* what;
        std::vector<double> edges;
        double weight;
        std::vector<int> places;
    } cases[] = {
        {"3.2, 3.3 and 3.95 in ten pixels", {0, 4.2, 8.5, 13.45}, 0, {0, 4, 8, 13}},
        {"two of 2.5 must share five pixels", {0, 3.5, 7}, 0, {0, 4, 7}},
        {"unless the chain may shrink or grow", {0.1, 3.6, 7.1}, 0.1, {0, 4, 8}},
        {"a narrow counter stays open", {0, 1.55, 5.4}, 0, {0, 2, 5}},
    };
    for (const auto& c : cases) {
        Stems glyph(c.edges);
        SolveCounterChain(glyph.stems.back(), FixedFromDouble(c.weight));
        EXPECT_EQ(glyph.Places(), c.places) << c.what;
    }
}

TEST(CounterControl, AChainHangsOnAStemThatIsPlacedAndMayBeReversed)
{
    Stems anchored({0.4, 4.4, 8.4});
    // Must come before the chain is solved. Both counters measure 3 pixels, so the others follow
    // to 5 and 9, although 4.4 and 8.4 are nearer to 4 and 8.
    anchored.stems[0].PlaceAt(kFixedOne);
    SolveCounterChain(anchored.stems.back(), kFixedOne);
    EXPECT_EQ(anchored.Places(), (std::vector{1, 5, 9}));

    Stems reversed({0.2, 4.4, 8.4}, -1);
    SolveGroupChain(reversed.stems.back(), 0);
    EXPECT_EQ(reversed.Places(), (std::vector{0, -4, -8}));
}

TEST(CounterControl, AChainOfHundredsIsStillEven)
{
    std::vector<double> edges;
    // The counters alternate between 2.2 and 1.8 pixels; all must come out as 2, which sets stem i
    // at 3i.
    for (int i = 0; i < 300; ++i)
        edges.push_back(3 * i + (i % 2) * 0.2);
    Stems glyph(edges);
    SolveCounterChain(glyph.stems.back(), 0);
    for (int i = 0; i < 300; ++i)
        ASSERT_EQ(glyph.Places()[i], 3 * i);
}

TEST(CounterControl, FindsChainsOnlyAmongStemsThatFaceEachOther)
{
    const std::vector<double> edges = {0.3, 3.55, 6.7, 9.6};
    Stems facing(edges), apart(edges);
    facing.counters.emplace_back(facing.stems[0], facing.stems[3]); // the others lie between
    ApplyCounterControl(facing.stems, facing.counters, 0, Stems::kScales);
    EXPECT_EQ(facing.Places(), (std::vector{0, 3, 6, 9}));

    // Moves every second stem to another extent, so no neighbours face each other and each stem is
    // rounded by itself: 3.55 to 4, 9.6 to 10. In the chain above, equal counters of 2 put these
    // two at 3 and 9.
    for (const int i : {1, 3}) {
        apart.stems[i].extentStart = 2000 * kFixedOne;
        apart.stems[i].extentEnd = 3000 * kFixedOne;
    }
    ApplyCounterControl(apart.stems, apart.counters, 0, Stems::kScales);
    EXPECT_EQ(apart.Places(), (std::vector{0, 4, 7, 10}));
    ApplyCounterControl({}, {}, 0, Stems::kScales);
}

TEST(CounterControl, StemsOfLongChainsGetTheirNominalWidths)
{
    Stems glyph({0, 4, 8, 12});
    glyph.stems[1].nominalHalfWidth = 25 * kFixedOne; // two and a half pixels in all
    SolveCounterChain(glyph.stems.back(), 0);
    // The stem grows about its middle: 2.5 pixels round to 3, and 3 pixels about 4.5 start at 3.
    AdjustFreeStemWidths(glyph.stems, Stems::kScales);
    EXPECT_EQ(glyph.Places(), (std::vector{0, 3, 8, 12}));
    EXPECT_EQ(glyph.stems[1].width, 3 * kFixedOne);
}

} // namespace
