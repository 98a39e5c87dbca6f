/*
 * Runs the walks over the faces, vertices, edges, rings and visible edges of a planar map and
 * checks what their callbacks get to see. The fixture makes a map with its frame, and the tests
 * add squares and lines, which take ascending group numbers. Callbacks write through the void
 * pointer, into a counter, a list of rings or a sum of segments, and the tests compare the result
 * with numbers worked out from the figure. When a test ends, the map is destroyed first, and then
 * no record may be left in use.
 */
#include "App/PlanarMap/Engine/Traversal.h"

#include "App/PlanarMap/Engine/HalfEdge.h"
#include "App/PlanarMap/Engine/Map.h"
#include "App/PlanarMap/Engine/Visibility.h"
#include "App/PlanarMap/Exact/Curve.h"
#include "App/PlanarMap/Support/EngineMemory.h"
#include "App/PlanarMap/Support/RecordMemory.h"
#include "App/PlanarMap/Support/Statistics.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

namespace {

class TraversalTest : public testing::Test {
protected:
    TraversalTest() { ipminc(m); }
    ~TraversalTest() override
    {
        ipmdes(m);
        EXPECT_EQ(RecordsInUse(), 0);
    }

    void InsertSquare(int32_t from, int32_t to)
    {
        // Four segments need five points, the first one repeated to close the ring.
        const iplpnt points[] = {{from, from}, {to, from}, {to, to}, {from, to}, {from, from}};
        ipminsipl(m, points, 4, ++group, 1);
    }
    void InsertLine(iplpnt from, iplpnt to)
    {
        const iplpnt points[] = {from, to};
        ipminsipl(m, points, 1, ++group, 1);
    }

    ipm* m = ipmcre(0, 1, nullptr, nullptr);
    // Raised before each insertion, so the first figure of a test gets ipminfg + 1. The groups 2
    // and 3 expected further down follow from this order.
    int32_t group = ipminfg;
};

void Count(ipm*, ipmedg*, void* data)
{
    ++*static_cast<int*>(data);
}

// A ring by its flag and the origin of the half-edge that stands for it.
struct Ring {
    int32_t flag;
    iplpnt start;
};

void Note(ipm*, ipmedg* e, int32_t flag, void* data)
{
    Ring ring{flag, {}};
    ipmedgpnt(e, &ring.start);
    static_cast<std::vector<Ring>*>(data)->push_back(ring);
}

int32_t CountPiece(const iplpnt*, int32_t segments, const ipmgeorun*, void* x)
{
    *static_cast<int32_t*>(x) += segments;
    return 1;
}

int32_t NoCurve(const iplpnt*, const ipmgeorun*, void*)
{
    return 0;
}

} // namespace

TEST_F(TraversalTest, MeetsEveryElementOfTheFrameOnce)
{
    const struct {
        const char* what;
        ipm* (*walk)(ipm*, ipmtvscbk, void*);
        int count;
    } cases[] = {{"faces", ipmtvsfac, 2}, {"vertices", ipmtvsvtx, 4}, {"edges", ipmtvsedg, 4}};
    for (const auto& c : cases) {
        // The second walk must count the same as the first, so a walk may not leave the map in a
        // state that hides elements from the next.
        for (int again = 0; again < 2; ++again) {
            int count = 0;
            c.walk(m, Count, &count);
            EXPECT_EQ(count, c.count) << c.what;
        }
    }
}

TEST_F(TraversalTest, EndsInOrderWhenACallbackFails)
{
    InsertSquare(0, 10);
    int calls = 0;
    const auto fail = [](ipm*, ipmedg*, void* data) {
        ++*static_cast<int*>(data);
        raise1(7, "stop");
    };
    const EngineFailure failure = catch1([&] { ipmtvsedg(m, fail, &calls); });
    EXPECT_EQ(failure.code, 7);
    EXPECT_STREQ(failure.message, "stop");
    EXPECT_EQ(calls, 1);
    // The failure left the first walk after one edge. A complete walk afterwards shows that the
    // map was put in order on the way out.
    int edges = 0;
    ipmtvsedg(m, Count, &edges);
    EXPECT_EQ(edges, ipmbasedgs(m));
}

TEST_F(TraversalTest, CallsTheInnerStepsAroundEachElement)
{
    int steps = 0;
    // Four corners, two half-edges starting the turn in each, and two met during each turn make 4
    // * 2 * 2 = 16 calls.
    ipmtvsbas(m, nullptr, Count, nullptr, nullptr, &steps, ipmstaedg(m), ipmtsflp(m), ipmtvsv, ipmtvsf);
    EXPECT_EQ(steps, 16); // two half-edges meet in each corner, and each of them turns around it
    EXPECT_EQ(catch1([&] { ipmtvsbas(m, nullptr, nullptr, nullptr, nullptr, nullptr, ipmstaedg(m), 0, 3, 1); }).code,
              kEngineCheck);
}

TEST_F(TraversalTest, PutsTheRingsOfAFaceTogether)
{
    InsertSquare(0, 100);
    InsertSquare(10, 20);
    InsertSquare(30, 40);
    std::vector<Ring> rings;
    ipmtvsvisfac(m, nullptr, Note, &rings);
    ASSERT_EQ(rings.size(), 8u);
    // The outside and the squares have one ring, the ground has two and the face between the squares three.
    int longest = 0, faces = 0;
    // A flag of 0 opens a new face and sets the length back to 1, any other flag adds a ring to
    // the face before it. The eight rings are 1 + 2 + 3 + 1 + 1 over five faces.
    for (int i = 0, length = 0; i < 8; ++i) {
        length = rings[i].flag ? length + 1 : 1;
        longest = std::max(longest, length);
        faces += !rings[i].flag;
    }
    EXPECT_EQ(faces, 5);
    EXPECT_EQ(longest, 3);

    // Around a given place the outline comes first, from its corner farthest to the right.
    const iplpnt between{25, 25};
    std::vector<Ring> face;
    ipmtvsvisfac(m, ipmloc(m, &between), Note, &face);
    ASSERT_EQ(face.size(), 3u);
    EXPECT_EQ(face[0].flag, 0);
    EXPECT_EQ(face[0].start.x, 100);
    EXPECT_EQ(face[0].start.y, 100);
    EXPECT_TRUE(face[1].flag && face[2].flag);
}

TEST_F(TraversalTest, FindsTheNearestVisibleEdge)
{
    InsertSquare(0, 100);
    InsertLine({20, 50}, {80, 50});
    const struct {
        const char* what;
        iplpnt p;
        int32_t group;
    } cases[] = {{"above the line", {50, 60}, 3}, {"next to the wall", {50, 95}, 2}, {"outside", {110, 50}, 2}};
    for (const auto& c : cases)
        EXPECT_EQ(ipmcrvg(ipmloc(m, &c.p)->a->c), c.group) << c.what;
    EXPECT_STREQ(catch1([&] { ipmtvsvisedgbasedg(m, ipmstaedg(m), [](ipm*, ipmedg*, void*) {}); }).message,
                 R"(("ipmvis::ipmtvsvisedgbasedg: not implemented", 0))");
}

TEST_F(TraversalTest, WritesOneFaceOrOneChainAlone)
{
    InsertSquare(0, 100);
    InsertLine({20, 50}, {80, 50});
    const iplpnt inside{50, 60};
    ipmedg* const line = ipmloc(m, &inside);
    int32_t segments = 0;
    ipmfacgeo(m, line, CountPiece, NoCurve, &segments, nullptr, nullptr);
    EXPECT_EQ(segments, 6); // the walls and both sides of the line
    // CountPiece adds to what is there, so the sum has to start again at zero.
    segments = 0;
    ipmedggeo(m, line, CountPiece, NoCurve, &segments, nullptr, nullptr);
    EXPECT_EQ(segments, 1);
}

TEST_F(TraversalTest, CountsWhereCurvesMeet)
{
    EXPECT_EQ(ipmints(m), 0);
    InsertLine({0, 0}, {10, 10});
    InsertLine({0, 10}, {10, 0});
    EXPECT_EQ(ipmints(m), 1);
    // Passes through (5, 5), where the diagonals already cross. Three curves in one point make
    // three pairs, so the count goes from 1 to 3 although there is still a single crossing point.
    InsertLine({0, 5}, {10, 5});
    EXPECT_EQ(ipmints(m), 3);
}
