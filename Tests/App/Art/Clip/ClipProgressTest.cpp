#include "App/Art/Clip/ClipProgress.h"
#include "App/Art/UserInterface.h"
#include "App/System/Failure.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

class WatchedProgress : public UserInterface {
public:
    // Installs itself in the global pointer for its lifetime. The destructor puts back nobody
    // rather than an earlier interface, so two of these must not be nested.
    WatchedProgress() { userInterface = this; }
    ~WatchedProgress() override { userInterface = &nobody; }

    bool ProgressPollCancel() override { return isCancelled; }
    void ProgressSetValue(int32_t value) override { shown.push_back(value); }

    bool isCancelled = false;
    std::vector<int32_t> shown;
};

TEST(ClipProgress, CountsStepsAtItsPace)
{
    // The first step counts, then each divider-th one: with a divider of 2, steps 1, 3, 5 and 7
    // give 4. Of the counted values the first and then each third is shown.
    const struct {
        const char* what;
        int32_t divider;
        int32_t steps;
        int32_t value;
        std::vector<int32_t> shown;
    } cases[] = {
        {"every step, each third is shown", 1, 7, 7, {1, 4, 7}},
        {"every second step", 2, 7, 4, {1, 4}},
        {"a divider of nothing counts every step", 0, 4, 4, {1, 4}},
        {"the maximum is not shown", 1, 20, 10, {1, 4, 7}},
    };
    for (const auto& c : cases) {
        WatchedProgress watched;
        ClipProgressRecord progress;
        progress.active = true;
        progress.maximum = 10;
        progress.divider = c.divider;
        for (int32_t i = 0; i < c.steps; i++)
            progress.CountStep(1);
        EXPECT_EQ(progress.value, c.value) << c.what;
        EXPECT_EQ(watched.shown, c.shown) << c.what;
    }
}

TEST(ClipProgress, PassesManyObjectsAtOnce)
{
    WatchedProgress watched;
    ClipProgressRecord progress;
    progress.AdvancePast(5);
    EXPECT_EQ(progress.value, 0) << "not active";

    progress.active = true;
    progress.divider = 4;
    progress.AdvancePast(10); // ten objects are two steps
    progress.AdvancePast(3);
    progress.AdvancePast(3); // one of the three that do not count
    // The ten objects add 2 and the first call with three adds 3. The last call falls within the
    // divider's pause and adds nothing.
    EXPECT_EQ(progress.value, 5);
    EXPECT_EQ(watched.shown, std::vector<int32_t>{2});
}

TEST(ClipProgress, ACancelEndsTheOperation)
{
    WatchedProgress watched;
    watched.isCancelled = true;
    ClipProgressRecord progress;
    // The user already wants to cancel here, but an inactive record lets the poll pass without a
    // failure.
    EXPECT_EQ(FailureTrap::Run([&] { progress.PollCancel(__FILE__, __LINE__); }), kFailNone) << "nobody can cancel";
    progress.active = true;
    EXPECT_EQ(FailureTrap::Run([&] { progress.PollCancel(__FILE__, __LINE__); }), kFailUserCancel);
}

} // namespace
