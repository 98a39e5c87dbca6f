/*
 * Tests the half-edge functions on small hand-made stars of edges: the order of directions, the
 * search for a new edge's place around a vertex, and the steps around vertices and faces. Spoke
 * makes each edge and lists it, and the destructor frees the listed edges one by one, so a test
 * that links edges must unlink them before it ends.
 */
#include "App/PlanarMap/Engine/HalfEdge.h"

#include "App/PlanarMap/Engine/Surgery.h"
#include "App/PlanarMap/Exact/Arc.h"
#include "App/PlanarMap/Exact/Curve.h"
#include "App/PlanarMap/Support/RecordMemory.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

// Edges that all start in (0, 0), not linked to each other.
class HalfEdgeTest : public testing::Test {
protected:
    ~HalfEdgeTest() override
    {
        for (ipmedg* e : edges)
            ipmcpxedgdes(e, true);
        EXPECT_EQ(RecordsInUse(), 0);
    }

    ipmedg* Spoke(int32_t x, int32_t y)
    {
        const iplpnt points[] = {{0, 0}, {x, y}};
        ipmcrv* c = ipmcrviplcre(points, 1, 2, 1, IPMPNTMINCD, IPMPNTMAXCD);
        ipmedg* e = ipmedgcre(0);
        // Both halves get an arc on the same segment: e sits at its start with fraction 0 / 1 and
        // runs along it, e->f sits at its end with 1 / 1 and runs back.
        ipmarccre1(e, c, ipmnmlarctyp, 0, 1, 0, 0, 0, 1);
        ipmarccre1(e->f, c, ipmnmlarctyp, 0, 0, 0, 1, 1, 1);
        edges.push_back(e);
        return e;
    }

    std::vector<ipmedg*> edges;
};

} // namespace

TEST_F(HalfEdgeTest, OrdersDirectionsCounterClockwiseFromTheRight)
{
    // The last direction is a hair below the first, so it must sort behind all the others and not
    // count as equal to the first.
    const iplpnt around[] = {{5, 0}, {9, 1}, {1, 1}, {0, 3}, {-2, 1}, {-7, 0}, {-1, -1}, {0, -4}, {536870909, -1}};
    std::vector<ipmedg*> spokes;
    for (const iplpnt& p : around)
        spokes.push_back(Spoke(p.x, p.y));
    for (int i = 0; i < std::ssize(spokes); ++i)
        for (int k = 0; k < std::ssize(spokes); ++k)
            EXPECT_EQ(ipmedgvocmp(spokes[i], spokes[k]), (i > k) - (i < k)) << i << ", " << k;
    EXPECT_EQ(ipmedgvocmp(spokes[2], Spoke(2, 2)), 0);
}

TEST_F(HalfEdgeTest, FindsThePlaceOfANewOneAroundAVertex)
{
    ipmedg *right = Spoke(1, 0), *up = Spoke(0, 1), *left = Spoke(-1, 0);
    EXPECT_EQ(ipmedgvopre(up, right), right);
    right->v = up;
    up->v = left;
    left->v = right;
    const struct {
        const char* what;
        iplpnt direction;
        ipmedg* before;
    } cases[] = {
        {"between two", {1, 1}, right},
        {"behind the last", {0, -1}, left},
        {"like the first", {2, 0}, right},
        {"like the last", {-2, 0}, left},
    };
    for (const auto& c : cases) {
        ipmedg* e = Spoke(c.direction.x, c.direction.y);
        for (ipmedg* from : {right, up, left})
            EXPECT_EQ(ipmedgvopre(e, from), c.before) << c.what;
    }
    // The ring was tied by hand, and the destructor expects every edge to stand alone.
    for (ipmedg* e : {right, up, left})
        e->v = e;
}

TEST_F(HalfEdgeTest, WalksAroundItsVertexAndFaces)
{
    ipmedg *a = Spoke(1, 0), *b = Spoke(0, 1);
    ipmedg *backToA = a->f, *backToB = b->f;
    ipmedgsplfv(backToA, backToB); // joins the origins
    EXPECT_EQ(ipmedgv(a), b);
    EXPECT_EQ(ipmedgvinv(a), b);
    EXPECT_EQ(ipmedgf(backToA), b);
    EXPECT_EQ(ipmedgfinv(a), backToB);
    EXPECT_EQ(ipmedgfv(a), backToA);
    EXPECT_EQ(ipmedgfvinv(a), backToA);
    EXPECT_EQ(ipmedgrfl(a), backToA);

    EXPECT_EQ(ipmedgext(a), b);
    ipmedgersset(b, 1);
    EXPECT_FALSE(ipmedgvis(b));
    EXPECT_EQ(ipmedgext(a), a);
    // The same splice a second time parts the origins again.
    ipmedgsplfv(backToA, backToB);
    EXPECT_EQ(ipmedgv(a), a);
    EXPECT_STREQ(catch1([] { ipmedgfv(nullptr); }).message, R"(("ipmedgfv", e))");
}
