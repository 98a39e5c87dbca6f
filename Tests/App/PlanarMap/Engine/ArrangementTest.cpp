/*
 * Checks what the rules make of small inputs, for the greater part as exact text. The tables of
 * cases go through Expect, which runs each case with both ways of building the map; ArrangementRun
 * is used directly where the order, single groups, the statistics or a failure matter. Groups
 * number the inputs from 2, clips included, and 1 stands for every face, so in {clip, kB} the
 * second one is 3.
 */
#include "Tests/App/PlanarMap/Engine/ArrangementRun.h"

#include "App/PlanarMap/Support/EngineMemory.h"

#include <gtest/gtest.h>

namespace {

using Paths = std::vector<std::string>;

struct Case {
    const char* what;
    int32_t rule;
    Paths input;
    // Sorted as text: "1 2 3:" comes before "1 2:", since a blank sorts before a colon.
    Paths output; // sorted
};

// Both ways of building the map have to agree, and its own statistics check it before and after.
void Expect(const Case& c)
{
    for (const int32_t incremental : {0, 1}) {
        const ArrangementRun run(c.rule, c.input, {1, incremental, 1});
        EXPECT_FALSE(run.failure) << c.what << ": " << run.failure.message;
        EXPECT_EQ(run.SortedText(), c.output) << c.what << (incremental ? ", incremental" : "");
        EXPECT_EQ(run.comments.size(), 18u) << c.what;
    }
}

// kA and kB share a square of 25, so kOnlyA and kOnlyB have 75 each. The results start where they
// read smallest as text, which is why kBoth begins with 10,10 and not with 5,5.
const std::string kA = "0,0 10,0 10,10 0,10";
const std::string kB = "5,5 15,5 15,15 5,15";
const std::string kOnlyA = "0,0 10,0 10,5 5,5 5,10 0,10";
const std::string kOnlyB = "10,10 10,5 15,5 15,15 5,15 5,10";
const std::string kBoth = "10,10 5,10 5,5 10,5";
const std::string kEither = "0,0 10,0 10,5 15,5 15,15 5,15 5,10 0,10";

const std::string kDisc = "-100,0 c -100,-55 -55,-100 0,-100 c 55,-100 100,-55 100,0 c 100,55 55,100 0,100 "
                          "c -55,100 -100,55 -100,0";

} // namespace

TEST(Arrangement, AppliesTheRulesToTwoSquares)
{
    // Each square winds once, so the even-odd union equals the union and its opposite finds
    // nothing. The outlines cross at 10,5 and 5,10, which cuts each into two edges; a crossing
    // names both paths twice, once for each edge that ends there. "Not first" is all that is
    // covered except kOnlyA, and that is the whole of kB.
    const Case cases[] = {
        {"faces", kRuleFaces, {kA, kB}, {"1 2 3: " + kBoth, "1 2: " + kOnlyA, "1 3: " + kOnlyB}},
        {"edges",
         kRuleEdges,
         {kA, kB},
         {"2: 10,5 10,0 0,0 0,10 5,10 ~", "2: 10,5 10,10 5,10 ~", "3: 10,5 15,5 15,15 5,15 5,10 ~",
          "3: 10,5 5,5 5,10 ~"}},
        {"vertices", kRuleVertices, {kA, kB}, {"2 2 3 3: 10,5 ~", "2 2 3 3: 5,10 ~"}},
        {"curves", kRuleCurves, {kA, kB}, {"2: 0,0 10,0 10,5 10,10 5,10 0,10", "3: 10,5 15,5 15,15 5,15 5,10 5,5"}},
        {"union", kRuleUnion, {kA, kB}, {kEither}},
        {"even-odd union", kRuleEvenOddUnion, {kA, kB}, {kEither}},
        {"not even-odd union", kRuleNotEvenOddUnion, {kA, kB}, {}},
        {"intersection", kRuleIntersection, {kA, kB}, {kBoth}},
        {"not intersection", kRuleNotIntersection, {kA, kB}, {kOnlyA, kOnlyB}},
        {"first", kRuleFirst, {kA, kB}, {kOnlyA}},
        {"not first", kRuleNotFirst, {kA, kB}, {"15,15 5,15 5,5 15,5"}},
        {"last", kRuleLast, {kA, kB}, {kOnlyB}},
        {"not last", kRuleNotLast, {kA, kB}, {kA}},
        {"exclusion", kRuleExclusion, {kA, kB}, {kOnlyA, kOnlyB}},
        {"not exclusion", kRuleNotExclusion, {kA, kB}, {kBoth}},
        {"intersection of one path", kRuleIntersection, {kA}, {kA}},
        {"union of nothing", kRuleUnion, {}, {}},
    };
    for (const Case& c : cases)
        Expect(c);
}

TEST(Arrangement, MergesFacesUnderTheirTopmostPath)
{
    const std::string inA = "2,2 8,2", outside = "20,0 30,0 40,0";
    ArrangementRun reduced(kRuleReduced, {kA, kB});
    ASSERT_EQ(reduced.paths.size(), 2u);
    EXPECT_EQ(reduced.paths[0].groups.back(), 2);
    EXPECT_EQ(reduced.paths[1].groups.back(), 3);
    // kB lies on top and takes the shared 25, so kA is left with 100 - 25 = 75 and kB keeps its
    // 100.
    EXPECT_EQ(reduced.paths[0].Area(), 75);
    EXPECT_EQ(reduced.paths[1].Area(), 100);

    // A closed subpath of two points runs there and back and encloses nothing. Above kA it comes
    // out as a line of its own and again as a bound of the face; below kA it is covered.
    const Case cases[] = {
        {"lines stay, and bound the face below them",
         kRuleReduced,
         {kA, inA, outside},
         {"1 2: " + kA + " / 2,2 8,2", "3: 2,2 8,2 ~", "4: 20,0 30,0 40,0 ~"}},
        {"a line below is gone", kRuleReduced, {inA, kA}, {"1 3: " + kA}},
        {"only lines stay", kRuleZeroWidth, {kA, inA, outside}, {"3: 2,2 8,2 ~", "4: 20,0 30,0 40,0 ~"}},
    };
    for (const Case& c : cases)
        Expect(c);
}

TEST(Arrangement, PutsTheTopmostPathLast)
{
    EXPECT_EQ(ArrangementRun(kRuleFaces, {kA, kB}).Text(),
              (Paths{"1 2: " + kOnlyA, "1 3: " + kOnlyB, "1 2 3: " + kBoth}));
}

TEST(Arrangement, FindsTheSignificantVertices)
{
    // In the last case the second path lies on the right side of kA. At 10,0 the side from 0,0
    // gives one 2, and the shared edge gives a 2 and a 3.
    const Case cases[] = {
        {"free ends", kRuleVertices, {"0,0 10,0"}, {"2: 0,0 ~", "2: 10,0 ~"}},
        {"a junction", kRuleVertices, {kA, "10,5 20,5"}, {"2 2 3: 10,5 ~", "3: 20,5 ~"}},
        {"where two paths take turns", kRuleVertices, {kA, "10,0 10,10"}, {"2 2 3: 10,0 ~", "2 2 3: 10,10 ~"}},
    };
    for (const Case& c : cases)
        Expect(c);
    // A ring without corners is there all the same.
    const ArrangementRun ring(kRuleVertices, Paths{kA});
    // Where on the ring the vertex lies is left open, so only its groups are checked: one edge
    // that both starts and ends there gives 2 twice.
    ASSERT_EQ(ring.paths.size(), 1u);
    EXPECT_EQ(ring.paths[0].groups, (std::vector<int32_t>{2, 2}));
}

TEST(Arrangement, KnowsHowOftenAPathWindsAround)
{
    // The inner square runs the same way as the outer one in `twice`, which makes the winding 2,
    // and the other way in `hole`, where 1 - 1 leaves 0.
    const std::string twice = "0,0 30,0 30,30 0,30 / 10,10 20,10 20,20 10,20";
    const std::string hole = "0,0 30,0 30,30 0,30 / 10,10 10,20 20,20 20,10";
    const Case cases[] = {
        {"once or twice", kRuleUnion, {twice}, {"0,0 30,0 30,30 0,30"}},
        {"oddly", kRuleEvenOddUnion, {twice}, {hole}},
        {"evenly", kRuleNotEvenOddUnion, {twice}, {"10,10 20,10 20,20 10,20"}},
        {"forth and back", kRuleUnion, {hole}, {hole}},
        {"a hole is a face", kRuleFaces, {hole}, {"1 2: " + hole, "1: 10,10 20,10 20,20 10,20"}},
    };
    for (const Case& c : cases)
        Expect(c);
}

TEST(Arrangement, TakesWhateverItIsGiven)
{
    const std::string beside = "10,0 20,0 20,10 10,10", corner = "10,10 20,10 20,20 10,20";
    // What has no area drops out of a union. Corners on a side that was shared stay as points,
    // such as 10,0 and 10,10 in the joined squares. Squares that meet in one corner keep separate
    // outlines, while a hole that touches its outline forms one subpath with it that passes 0,0
    // twice.
    const Case cases[] = {
        {"repeated points, single points and lines without a length",
         kRuleUnion,
         {"0,0 10,0 10,0 10,10 10,10 0,10 0,0", "3,3", "20,20 20,20", "30,30 40,30 30,30"},
         {kA}},
        {"a shared edge", kRuleUnion, {kA, beside}, {"0,0 10,0 20,0 20,10 10,10 0,10"}},
        {"a shared edge between faces", kRuleFaces, {kA, beside}, {"1 2: " + kA, "1 3: " + beside}},
        {"part of an edge shared",
         kRuleUnion,
         {kA, "10,3 15,3 15,6 10,6"},
         {"0,0 10,0 10,3 15,3 15,6 10,6 10,10 0,10"}},
        {"touching corners", kRuleUnion, {kA, corner}, {kA, corner}},
        {"a corner on an edge", kRuleUnion, {kA, "10,5 20,0 20,10"}, {"0,0 10,0 10,5 10,10 0,10", "10,5 20,0 20,10"}},
        {"a hole that touches the outline", kRuleUnion, {kA + " / 0,0 2,5 5,2"}, {"0,0 10,0 10,10 0,10 0,0 2,5 5,2"}},
        {"the same twice", kRuleIntersection, {kA, kA}, {kA}},
        {"the same against itself", kRuleExclusion, {kA, "0,10 10,10 10,0 0,0"}, {}},
        {"a curve that rounds to a point", kRuleUnion, {kA, "3,3 c 4,3 3,3 3,3"}, {kA}},
        {"a curve that is a line", kRuleUnion, {kA, "0,0 c 0,0 10,0 10,0 10,10 0,10"}, {kA}},
        {"a subpath without curves before the first with some",
         kRuleCurves,
         {"3,3 / 4,4 4,4 / 0,0 10,0 10,10"},
         {"2: 0,0 10,0 10,10"}},
        {"the farthest points",
         kRuleUnion,
         {"-536870909,-536870909 536870909,-536870909 536870909,536870909 -536870909,536870909"},
         {"-536870909,-536870909 536870909,-536870909 536870909,536870909 -536870909,536870909"}},
    };
    for (const Case& c : cases)
        Expect(c);
}

TEST(Arrangement, GivesCurvesBackAsCurves)
{
    // The rectangle covers the quarter of the disc between 0,-100 and 100,0, so that curve goes
    // and the other three come back unchanged. The cut at 50 splits two curves, and the new points
    // are whole numbers again.
    const Case cases[] = {
        {"alone", kRuleUnion, {kDisc}, {kDisc}},
        {"between curves and lines",
         kRuleUnion,
         {kDisc, "0,-200 200,-200 200,0 0,0"},
         {"-100,0 c -100,-55 -55,-100 0,-100 0,-200 200,-200 200,0 100,0 c 100,55 55,100 0,100 "
          "c -55,100 -100,55 -100,0"}},
        {"cut",
         kRuleIntersection,
         {kDisc, "-200,50 200,50 200,200 -200,200"},
         {"-86,50 86,50 c 69,80 37,100 0,100 c -37,100 -69,80 -86,50"}},
    };
    for (const Case& c : cases)
        Expect(c);
}

TEST(Arrangement, ShowsPathsOnlyWithinTheirClips)
{
    const std::string clip = kA + " clip", small = "2,2 7,2 7,7 2,7";
    // A clip takes a number but is no operand: kB counts as the first path behind it, and a clip
    // at the very end leaves `small` as the last. A face in the clip that no path covers has group
    // 1 alone, and reducing drops it.
    const Case cases[] = {
        {"union", kRuleUnion, {clip, kB, small}, {"10,10 5,10 5,7 2,7 2,2 7,2 7,5 10,5"}},
        {"intersection", kRuleIntersection, {clip, kB, small}, {"5,5 7,5 7,7 5,7"}},
        {"not intersection",
         kRuleNotIntersection,
         {clip, kB, small},
         {"10,10 5,10 5,7 7,7 7,5 10,5", "2,2 7,2 7,5 5,5 5,7 2,7"}},
        {"first", kRuleFirst, {clip, kB, small}, {"10,10 5,10 5,7 7,7 7,5 10,5"}},
        {"last", kRuleLast, {clip, kB, small, "endclip", "50,50 51,50 51,51 clip"}, {"2,2 7,2 7,5 5,5 5,7 2,7"}},
        {"after its end", kRuleUnion, {clip, "endclip", kB}, {"15,15 5,15 5,5 15,5"}},
        {"one inside the other", kRuleUnion, {clip, kB + " clip", "0,0 8,0 8,8 0,8"}, {"5,5 8,5 8,8 5,8"}},
        {"faces end at the clip too", kRuleFaces, {clip, kB}, {"1 3: " + kBoth, "1: " + kOnlyA}},
        {"reduced faces", kRuleReduced, {clip, kB}, {"1 3: " + kBoth}},
    };
    for (const Case& c : cases)
        Expect(c);
}

TEST(Arrangement, ReportsTheSizeOfTheMap)
{
    const ArrangementRun run(kRuleUnion, {"0,0 30,0 30,30 0,30", "10,10 20,10 20,20 10,20"}, {1, 0, 1});
    ASSERT_EQ(run.comments.size(), 18u);
    EXPECT_EQ(run.comments[0], "%crvs: 8\n");
    EXPECT_EQ(run.comments[1], "%chds: 8\n");
    // Four lines on the map before the inner square is merged away, and four after. The faces
    // include the outside, so vertices - edges + faces is components + 1: 2 - 2 + 3 = 3, then 1 -
    // 1 + 2 = 2.
    const auto visible = [&](int from) { return Paths(run.comments.begin() + from, run.comments.begin() + from + 4); };
    EXPECT_EQ(visible(5), (Paths{"%viscmps: 2\n", "%visfacs: 3\n", "%visedgs: 2\n", "%visvtxs: 2\n"}));
    EXPECT_EQ(visible(14), (Paths{"%viscmps: 1\n", "%visfacs: 2\n", "%visedgs: 1\n", "%visvtxs: 1\n"}));
}

TEST(Arrangement, JoinsManyShapesThatOverlapWithoutNotingWhichOfThemCoverEachFace)
{
    constexpr int kShapes = 4000, kRequests = 180; // the notes would fill 100 blocks more
    // Set relative to the count so far, so that earlier tests do not use up the allowance.
    alloc1smax = alloc1s + kRequests;
    const ArrangementRun run(kRuleUnion, [](PathOperatorTable* in) {
        for (int i = 1; i <= kShapes; ++i) {
            const std::string size = std::to_string(i);
            // Each triangle lies within the next larger one, so the largest is the whole union.
            FeedPath(in, "0,-" + size + " " + size + "," + size + " -" + size + "," + size);
        }
    });
    alloc1smax = 0;
    EXPECT_EQ(run.Text(), (Paths{"-4000,4000 0,-4000 4000,4000"}));
}

TEST(Arrangement, RefusesWhatItCannotUse)
{
    // The messages repeat the engine's checks word for word, so a check that is reworded there has
    // to be changed here as well. 536870910 is one past the largest coordinate, and it is
    // ipmarrrun that refuses the rule, after the feeding.
    const struct {
        const char* what;
        int32_t rule;
        Paths input;
        std::string message;
    } cases[] = {
        {"a clip that was not opened", kRuleUnion, {"endclip"}, R"(("ipmarr::endclip", in && vtrlen(in->gcs) > 1))"},
        {"a point outside",
         kRuleUnion,
         {"0,0 536870910,0"},
         R"(("ipmcrv::ipmcrvbnd", min <= p[i].x && p[i].x <= max && min <= p[i].y && p[i].y <= max))"},
        {"an unknown rule", 17, {kA}, R"(("ipmarrrun", 0))"},
    };
    for (const auto& c : cases) {
        const ArrangementRun run(c.rule, c.input);
        EXPECT_EQ(run.failure.code, kEngineCheck) << c.what;
        EXPECT_EQ(run.failure.message, c.message) << c.what;
    }
    // FeedPath begins each path with newpath, so points without one have to be fed by hand.
    const ArrangementRun pathless(kRuleUnion, [](PathOperatorTable* in) {
        in->moveto(in, 0, 0);
        in->lineto(in, 5, 5);
    });
    EXPECT_STREQ(pathless.failure.message, R"(("ipminsipl", (g == 0 || g > ipminfg) && gc >= 0))");
}
