/*
 * Exercises the frames that carry an engine failure outward: raise1 starts it, try1 runs an undo
 * and passes it on, and catch1 turns it into a returned value. Undos run from the innermost frame
 * out. Once the frames have closed, topexcept1 must be null again, whichever way they were left.
 */
#include "App/PlanarMap/Support/EngineFailure.h"

#include <gtest/gtest.h>

#include <string>

TEST(EngineFailure, TravelsOutwardThroughTheUndoOfEveryFrame)
{
    std::string undone;
    const EngineFailure failure = catch1([&] {
        try1([&] { try1([] { raise1(kEngineCheck, "torn"); }, [&] { undone += "inner "; }); },
             [&] { undone += "outer"; });
    });
    EXPECT_EQ(failure.code, kEngineCheck);
    EXPECT_STREQ(failure.message, "torn");
    EXPECT_EQ(undone, "inner outer");
    EXPECT_EQ(topexcept1, nullptr);
}

TEST(EngineFailure, AnUndoneFrameAnswersWhatItsBodyAnswers)
{
    int undone = 0;
    EXPECT_EQ(try1([] { return 7; }, [&] { ++undone; }), 7);
    EXPECT_EQ(undone, 0);
    EXPECT_FALSE(catch1([] {}));
}

TEST(EngineFailure, FramesLetTheFailuresOfOthersPassAndCloseBehindThem)
{
    int undone = 0;
    // An int is no engine failure, so the undo stays idle while both frames still close.
    const auto hostFails = [&] { catch1([&] { try1([] { throw 5; }, [&] { ++undone; }); }); };
    EXPECT_THROW(hostFails(), int);
    EXPECT_EQ(undone, 0);
    EXPECT_EQ(topexcept1, nullptr);
}

TEST(EngineFailure, ChecksNameTheirFunctionAndCondition)
{
    const int i = 4;
    EXPECT_STREQ(catch1([&] { ENGINE_CHECK("walk", i < 3 || i == 5); }).message, "(\"walk\", i < 3 || i == 5)");
    EXPECT_STREQ(catch1([&] { ENGINE_CHECK_TEXT("walk", "0", i == 3); }).message, "(\"walk\", 0)");
}

TEST(EngineFailureDeathTest, WithoutAFrameTheProcessEnds)
{
    EXPECT_EXIT(raise1(3, "(\"malloc1\", p)"), testing::ExitedWithCode(1), "abort1\\(3, \\(\"malloc1\", p\\)\\)");
    EXPECT_EXIT(raise1(3, nullptr), testing::ExitedWithCode(1), "abort1\\(3, ");
    // Resetting inside catch1 drops the frame that is still open; closing it then finds none and
    // ends the process.
    EXPECT_EXIT(catch1([] { except1reset(); }), testing::ExitedWithCode(1),
                "abort1\\(1, try1: undefined topexcept1\\)");
}
