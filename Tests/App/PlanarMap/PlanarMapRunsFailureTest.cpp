/*
 * Puts planar map runs under trouble and checks what they leave behind: memory that runs out, far
 * too many crossings, input the engine can't handle, and a failure of the operation around a run.
 * Counts of records, face objects and memory, and the scratch level, have to come back to what
 * they were. A run that fails answers null, while faces already handed out stay whole until their
 * owner drops them.
 */
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/PlanarMap/PlanarMapRuns.h"

#include "App/PlanarMap/PlanarMapScale.h"
#include "App/PlanarMap/Support/RecordMemory.h"
#include "App/System/AllocationFault.h"
#include "App/System/Failure.h"
#include "Tests/App/PlanarMap/Faces.h"
#include "Tests/App/System/MemoryGrowth.h"

#include <gtest/gtest.h>

namespace {

// A run whose result has holes, curves and ids.
class PlanarMapRunsFailure : public testing::Test {
protected:
    PlanarMapFaces Run() const { return PlanarMapRunFaceAndFaces(*dome, *others, kPlanarFaces, 0, 50); }

    // Runs with memory running out after every possible number of requests.
    void ExhaustEverywhere(bool inScratch) const
    {
        int successes = 0;
        // Each round lets one more request succeed until the fault no longer strikes. If a run
        // made 30 requests, rounds 0 to 29 would fail and round 30 would be the first whole run.
        for (bool struck = true; struck; ++successes) {
            AllocationFault fault(successes);
            bool hasFaces = false;
            const auto run = [&] {
                hasFaces = Run() != nullptr;
                // The level is 1 inside one trap and 0 outside, and a run has to restore it
                // whether or not it was struck.
                EXPECT_EQ(GetScratchLevel(), unsigned{inScratch}) << successes;
            };
            if (inScratch)
                FailureTrap::Run(run);
            else
                run();
            struck = fault.Struck();
            ASSERT_EQ(hasFaces, !struck) << successes;
        }
        // Makes sure that the loop had something to try: a run with few requests would prove
        // little.
        EXPECT_GT(successes, 20);
    }

    const std::unique_ptr<FaceRecord> dome{NewFace({"0 0 m 100 0 l 100 90 0 90 0 0 c"})};
    // The first square lies within the dome and cuts a hole into it; the second crosses the curved
    // side.
    const std::unique_ptr<FaceRecordList> others{
        NewFaces({"40 20 m 60 20 l 60 40 l 40 40 l", "90 -9 m 200 -9 l 200 50 l 90 50 l"})};
};

} // namespace

TEST_F(PlanarMapRunsFailure, LeavesNothingBehindWhereverMemoryRunsOut)
{
    const std::string expected = Describe(Run().get());
    const unsigned objects = CountFaceObjects();
    for (const bool inScratch : {false, true}) {
        EXPECT_EQ(MemoryGrowth([&] { ExhaustEverywhere(inScratch); }), 0u) << inScratch;
        EXPECT_EQ(RecordsInUse(), 0) << inScratch;
        EXPECT_EQ(CountFaceObjects(), objects) << inScratch;
        EXPECT_EQ(Describe(Run().get()), expected) << inScratch;
    }
}

TEST_F(PlanarMapRunsFailure, ComesBeforeMillionsOfCrossingsHaveTakenAllMemory)
{
    constexpr int kLines = 1500; // in each direction
    PtrListOfPath2D grid;
    for (float i = 0; i < kLines; i++)
        for (const auto& [from, to] : {std::pair(Point2D(i, -1), Point2D(i, kLines)), {{-1, i}, {kLines, i}}}) {
            Path2D* const line = new Path2D(from);
            grid.Append(line);
            line->AppendNew(new LineSegment2D(to));
        }
    EXPECT_FALSE(PlanarMapRunPathList(grid, kPlanarFaces, 0, 50));
    EXPECT_EQ(RecordsInUse(), 0);
}

TEST_F(PlanarMapRunsFailure, OfTheOperationAroundARunSparesItsFaces)
{
    const std::string expected = Describe(Run().get());
    const unsigned objects = CountFaceObjects();
    PlanarMapFaces faces;
    const int code = FailureTrap::Run([&] {
        FailureTrap::Run([&] {
            faces = Run();
            // Two traps are open here. The faces go to a variable outside both, and have to
            // outlive the inner trap as well as the failure raised after it.
            EXPECT_EQ(GetScratchLevel(), 2u);
        });
        RaiseFailure(__FILE__, __LINE__, kFailUserCancel);
    });
    EXPECT_EQ(code, kFailUserCancel);
    EXPECT_EQ(Describe(faces.get()), expected);
    faces.reset();
    EXPECT_EQ(CountFaceObjects(), objects);
}

TEST_F(PlanarMapRunsFailure, OfTheEngineIsNoFailureOfTheOperation)
{
    const std::unique_ptr<FaceRecord> endless(NewFace({"0 0 m 9 0 l 9 9 l"}));
    endless->outline->start.x = std::numeric_limits<float>::infinity();
    const int code = FailureTrap::Run([&] {
        EXPECT_EQ(PlanarMapRunFaceDepth(*endless, *dome, kPlanarUnion, 0, 50), nullptr);
        EXPECT_EQ(PlanarMapRunFaceDepth(*dome, *dome, kPlanarUnion, 0, 0), nullptr) << "no flatness";
        EXPECT_EQ(GetScratchLevel(), 1u);
    });
    EXPECT_EQ(code, kFailNone);
}
