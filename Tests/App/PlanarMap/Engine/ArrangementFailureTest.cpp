/*
 * Makes runs of the engine fail at one point after another and checks that the failure comes back
 * with its code and that neither memory nor records are left behind. One test lets memory requests
 * fail, the other the operators in the client's table. Both start with a failure at the very first
 * chance and let one more go by each time, until a run gets through to its end.
 */
#include "Tests/App/PlanarMap/Engine/ArrangementRun.h"

#include "App/PlanarMap/Support/EngineMemory.h"
#include "App/PlanarMap/Support/RecordMemory.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/System/MemoryGrowth.h"

#include <gtest/gtest.h>

namespace {

const std::vector<std::string> kPaths = {
    "0,0 1000,0 1000,1000 0,1000 clip",
    "100,100 c 100,900 900,900 900,100 500,500",
    "0,500 1000,500 1000,500 1500,2000 / 300,300 300,600 600,600 600,300",
    "0,0 1000,0 1000,1000 0,1000",
};

// Runs the paths with memory running out after every possible number of requests.
void ExhaustEverywhere(int32_t rule, const RunOptions& options)
{
    int successes = 0;
    for (bool struck = true; struck; ++successes) {
        AllocationFault fault(successes);
        const int32_t code = ArrangementRun(rule, kPaths, options).failure.code;
        struck = fault.Struck();
        ASSERT_EQ(code, struck ? kEngineExhausted : 0) << "rule " << rule << " after " << successes;
    }
    // successes ends one above the number of requests in the run that got through, so at least 20
    // are asked for. A fault that did not strike at all would otherwise end the loop at once and
    // go unnoticed.
    EXPECT_GT(successes, 20);
}

// Every operator of the client raises a failure when this many calls have gone by.
int callsLeft = 0;

void Call()
{
    // With callsLeft at 2, two calls go by and the third raises and leaves -1. The test below
    // tells from the negative count that a call has failed.
    if (callsLeft-- == 0)
        raise1(kEngineExhausted, nullptr);
}

PathOperatorTable FailingTable()
{
    // The lambdas capture nothing, as function pointers require, hence the counter outside them.
    PathOperatorTable out{};
    out.newpath = out.closepath = out.openpath = out.endpath = [](PathOperatorTable*) { Call(); };
    out.moveto = out.lineto = [](PathOperatorTable*, int32_t, int32_t) { Call(); };
    out.curveto = [](PathOperatorTable*, int32_t, int32_t, int32_t, int32_t, int32_t, int32_t) { Call(); };
    out.extension = [](PathOperatorTable*, const int32_t*, int32_t, const char*) { Call(); };
    out.comment = [](PathOperatorTable*, const char*) { Call(); };
    return out;
}

} // namespace

TEST(ArrangementFailure, LeavesNothingBehindWhereverMemoryRunsOut)
{
    for (const int32_t incremental : {0, 1}) {
        for (const int32_t rule : {kRuleFaces, kRuleReduced, kRuleVertices, kRuleCurves, kRuleUnion}) {
            const RunOptions options{10, incremental, 0};
            const std::vector<std::string> expected = ArrangementRun(rule, kPaths, options).SortedText();
            EXPECT_EQ(MemoryGrowth([&] { ExhaustEverywhere(rule, options); }), 0u) << "rule " << rule;
            EXPECT_EQ(RecordsInUse(), 0) << "rule " << rule;
            EXPECT_EQ(ArrangementRun(rule, kPaths, options).SortedText(), expected);
        }
    }
}

TEST(ArrangementFailure, PassesOnWhatTheClientsOperatorsRaise)
{
    for (int32_t rule = kRuleFaces; rule <= kRuleUnion; ++rule) {
        int calls = 0;
        const auto failAtEveryCall = [&] {
            calls = 0;
            for (bool failed = true; failed; ++calls) {
                PathOperatorTable out = FailingTable();
                // Statistics are on, so that the comment operator has its turn as well.
                PlanarArrangement* in = ipmarrcre(&out, 20480, 10, 0, 1, rule);
                for (const std::string& path : kPaths)
                    FeedPath(in, path);
                // Set after the feeding, so that only calls made during ipmarrrun are counted.
                callsLeft = calls;
                const EngineFailure failure = catch1([&] { ipmarrrun(in); });
                failed = callsLeft < 0;
                ASSERT_EQ(failure.code, failed ? kEngineExhausted : 0) << "rule " << rule << ", call " << calls;
                ASSERT_EQ(failure.message, nullptr);
                // A failed run does not take the arrangement with it; it still has to be
                // destroyed.
                ipmarrdes(in);
                alloc1flush();
            }
        };
        EXPECT_EQ(MemoryGrowth(failAtEveryCall), 0u) << "rule " << rule;
        EXPECT_EQ(RecordsInUse(), 0) << "rule " << rule;
        EXPECT_GT(calls, 18) << "rule " << rule;
    }
}
