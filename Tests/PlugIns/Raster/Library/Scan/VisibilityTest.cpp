/*
 * Tests how the spans of one row are cut into segments and ordered by depth. Recorder feeds the
 * spans to the visibility stage and is also the output that the stage calls back, so it collects
 * each segment with the numbers of its spans from front to back. Hand-made rows check ties, hidden
 * spans and crossings; a last test compares random rows with a plain sort at sample places.
 */
#include "PlugIns/Raster/Library/Scan/Visibility.h"

#include <gtest/gtest.h>
#include <random>

namespace {

struct Given {
    double DepthAt(double x) const { return leftZ + (rightZ - leftZ) * (x - leftX) / (rightX - leftX); }

    double leftX, rightX, leftZ, rightZ;
    uint16_t flags = 0;
    // Relies on being declared after flags: a span given with flags but no value lets everything
    // through, and one without flags nothing.
    float letsThrough = flags ? 1 : 0;
};

struct Seen {
    NiPiece piece;
    std::vector<int> order; // numbers of the spans
};

class Recorder : public NiOutputDesc {
public:
    // The stage takes the spans by rising left edge, and the caller has to give them so. A span's
    // number is its index in the list, so callers can look it up again.
    std::vector<Seen> Resolve(const std::vector<Given>& spans, bool dropsHiddenSpans = true)
    {
        NiVisibilityStage stage;
        stage.Init(*this, {.dropsHiddenSpans = dropsHiddenSpans});
        for (int number = 0; const Given& given : spans) {
            NiSpan& span = *stage.NewSpan();
            span.flags = given.flags;
            span.letsThrough = given.letsThrough;
            span.leftX = NiToFixed(given.leftX);
            span.rightX = NiToFixed(given.rightX);
            span.leftZ = NiToFixed(given.leftZ);
            span.rightZ = NiToFixed(given.rightZ);
            span.surfaceId = number++;
            stage.NiVisAddSpan(span);
        }
        // Brings out the segments still open at the end of the row; the list is complete only
        // after this.
        stage.NiVisEndRow();
        return std::move(seen);
    }

private:
    void BeginRow(int) override {}
    NiStatus Segment(NiSpan& front, NiPiece piece) override
    {
        seen.push_back({piece, {}});
        for (const NiSpan* span = &front; span; span = span->next)
            seen.back().order.push_back(span->surfaceId);
        return NI_OK;
    }

    std::vector<Seen> seen;
};

TEST(RasterVisibility, OrdersTheSpansOfTheFirstSegment)
{
    // Two spans that start at the same depth are both kept, even if one is never in front, as with
    // 5 to 9 behind a level 5. A span that starts deeper behind an opaque one is dropped, unless
    // the stage is told to keep it.
    const struct {
        const char* what;
        std::vector<Given> spans;
        bool drops;
        std::vector<int> order;
    } cases[] = {
        {"the smaller slope is in front", {{0, 4, 5, 5}, {0, 4, 5, 9}}, true, {0, 1}},
        {"of equals the newer one", {{0, 4, 5, 5}, {0, 4, 5, 5}}, true, {1, 0}},
        {"hidden", {{0, 4, 1, 1}, {0, 4, 5, 5}}, true, {0}},
        {"behind glass", {{0, 4, 1, 1, SPAN_SEE_THROUGH}, {0, 4, 5, 5}}, true, {0, 1}},
        {"behind an overlay", {{0, 4, 1, 1, SPAN_OVERLAY}, {0, 4, 5, 5}}, true, {0, 1}},
        {"for a depth map", {{0, 4, 1, 1}, {0, 4, 5, 5}}, false, {0, 1}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Recorder().Resolve(c.spans, c.drops).at(0).order, c.order) << c.what;
}

TEST(RasterVisibility, ClosesASegmentJustPastACrossing)
{
    // The first span has depth x and the second 4 - x / 2, so they meet at x = 8 / 3, in front of
    // the third at 6. The segment ends 128 fixed point units later, when the order has surely
    // changed.
    const std::vector<Seen> seen = Recorder().Resolve({{0, 8, 0, 8}, {0, 8, 4, 0}, {0, 8, 6, 6}});
    ASSERT_GE(seen.size(), 2u);
    EXPECT_EQ(seen[0].piece.x1, NiToFixed(8 / 3.0) + 128);
    EXPECT_EQ(seen[0].order, (std::vector{0, 1, 2}));
    EXPECT_EQ(seen[1].order, (std::vector{1, 0, 2}));
}

TEST(RasterVisibility, ClosesNoSegmentForWhatCrossesBehindAnOpaqueSpan)
{
    // The twenty spans all meet at x = 32 and depth 40, where the opaque one is at 25, and they
    // stay behind it to the end, at 56 or more against 50. The span added later goes from 30 to 10
    // and passes the opaque one at about x = 27.
    std::vector<Given> spans = {{0, 64, 0, 50}};
    for (int i = 0; i < 20; ++i)
        spans.push_back({0, 64, 5.0 + i, 75.0 - i});
    EXPECT_EQ(Recorder().Resolve(spans).size(), 1u);
    spans.push_back({0, 64, 30, 10}); // comes out in front
    EXPECT_EQ(Recorder().Resolve(spans).size(), 2u);
}

TEST(RasterVisibility, ClosesNoSegmentForWhatCrossesBehindManyLayers)
{
    const auto segmentsBehind = [](int layers) {
        // The two opaque spans cross at x = 32. Eight layers of 0.5 let 1/256 of the light through
        // and the crossing still counts; twenty let through about a millionth and it does not.
        std::vector<Given> spans(layers, {0, 64, 0, 0, SPAN_SEE_THROUGH, 0.5f});
        spans.push_back({0, 64, 10, 20});
        spans.push_back({0, 64, 20, 10});
        return Recorder().Resolve(spans).size();
    };
    EXPECT_EQ(segmentsBehind(8), 2u);
    EXPECT_EQ(segmentsBehind(20), 1u);
}

// Down to the first opaque one.
std::vector<double> VisibleDepths(const std::vector<Given>& spans, const std::vector<int>& order, double x)
{
    std::vector<double> depths;
    for (int number : order) {
        depths.push_back(spans[number].DepthAt(x));
        if (spans[number].flags == 0)
            break;
    }
    return depths;
}

TEST(RasterVisibility, AgreesWithSortingAtEveryPlace)
{
    // Two spans one pixel wide with opposite slopes can part by nearly 200 a pixel, so a lag of
    // 0.002 pixels already makes 0.4 in depth.
    constexpr double kLag = 0.5; // in depth: the order changes a few thousandths of a pixel after a crossing
    std::minstd_rand random(11);
    const auto below = [&](int limit) { return double(random() % (limit * 64)) / 64; };
    for (int row = 0; row < 1000; ++row) {
        // Every fiftieth row has 120 spans, all see-through, so that none ends the list early. The
        // others have 1 to 12, about two thirds of them opaque.
        std::vector<Given> spans(row % 50 ? 1 + row % 12 : 120);
        for (Given& span : spans) {
            span.leftX = row % 3 ? below(40) : 0;
            span = {span.leftX, span.leftX + 1 + below(30), below(100), below(100),
                    uint16_t(row % 50 && random() % 3 ? 0 : SPAN_SEE_THROUGH)};
        }
        // Sorting comes before Resolve, so that the numbers it gives out are indices into the
        // sorted list.
        std::ranges::sort(spans, {}, &Given::leftX);
        const std::vector<Seen> seen = Recorder().Resolve(spans);

        // Edges lie at multiples of 1/64 and 0.508 falls between 32/64 and 33/64, so no sample
        // hits an edge. The last possible end is just under 71.
        for (double x = 0.508; x < 72; x += 1) {
            std::vector<int> sorted;
            for (int i = 0; i < int(spans.size()); ++i)
                if (spans[i].leftX <= x && x < spans[i].rightX)
                    sorted.push_back(i);
            std::ranges::sort(sorted, {}, [&](int i) { return spans[i].DepthAt(x); });
            const auto segment = std::ranges::find_if(
                seen, [&](const Seen& each) { return each.piece.x0 <= NiToFixed(x) && NiToFixed(x) < each.piece.x1; });
            ASSERT_EQ(segment == seen.end(), sorted.empty()) << row << " at " << x;
            if (sorted.empty())
                continue;
            // Depths are compared rather than numbers, since close to a crossing two spans may
            // still be in the old order.
            const std::vector<double> expected = VisibleDepths(spans, sorted, x);
            const std::vector<double> found = VisibleDepths(spans, segment->order, x);
            for (size_t i = 0; i < std::min(found.size(), expected.size()); ++i)
                ASSERT_NEAR(found[i], expected[i], kLag) << row << " at " << x;
            // The lists may differ in length; comparing their last depths catches one that ends
            // too early or runs on too far.
            ASSERT_NEAR(found.back(), expected.back(), kLag) << row << " at " << x;
        }
    }
}

} // namespace
