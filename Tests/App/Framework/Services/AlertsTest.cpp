/*
 * Checks the texts that alerts are made of, the alerts themselves, and the busy cursor. An alert
 * returns only when it has been ended, so each test queues its button or key before it opens one.
 * The texts noted by the fixture then show which alerts came, and in which order.
 */
#include "App/Framework/Services/Alerts.h"

#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Services/Cursors.h"
#include "App/Framework/Services/UIStrings.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"
#include "Tests/App/Framework/FrameworkFixture.h"

namespace {

using AlertsTest = FrameworkFixture;

TEST(UIStrings, NumbersAreCutAndTextsFilledIn)
{
    EXPECT_EQ(FormatFloat(1.999f, 2), "1.99");
    EXPECT_EQ(FormatFloat(-2.5f, 0), "-2.500000");
    EXPECT_EQ(FormatFloat(2.5f, -1), "2.");
    // 39 digits, the point and six decimals make 46: asking for nine decimals doesn't bring more
    // than six.
    EXPECT_EQ(FormatFloat(3e38f, 9).size(), 46u);
    // Text that is filled in isn't searched again, so its %s and %n stay as they are, and so does
    // a lone % at the end.
    EXPECT_EQ(FillInText("%s is 100%% of %ld, %s%", {"%s%n", "7"}), "%s%n is 100% of 7, %");
}

TEST_F(AlertsTest, AnAlertShowsItsTextAndAnswersItsButton)
{
    AnswerAlerts({3});
    EXPECT_EQ(RunAlert(kTemplateSaveChanges, "50%s.vsc", kAlertYes), 3);
    EXPECT_NE(alerts.at(0).find("50%s.vsc"), std::string::npos);
    EXPECT_EQ(currentAlertWindow, nullptr);

    screen->At(screen->Milliseconds() + 50).Key("Esc");
    EXPECT_FALSE(ConfirmAlert(kAskSkipPlacedFiles));
    screen->At(screen->Milliseconds() + 50).Key("Esc");
    EXPECT_EQ(RunAlert(kTemplateMessage, "Only OK", 1), kAlertClosed);
    EXPECT_EQ(RunAlert(4711, "", 1), kAlertCancel);
}

TEST_F(AlertsTest, ALimitIsExceededOnlyWhereTheDigitsShowIt)
{
    preferences.unit = kUnitInches;
    // Points are compared as the inches shown: 72.288 is cut to 1.00, which equals the limit,
    // while 1.011 inches show as 1.01. Below, 35 points show as 0.48 and fall short of 0.50.
    EXPECT_FALSE(RangeAlert(kRangeWidth, 72 * 1.004f, 36, 72, 2));
    AnswerAlerts({1, 1});
    EXPECT_TRUE(RangeAlert(kRangeWidth, 72 * 1.011f, 36, 72, 2));
    EXPECT_TRUE(RangeAlert(kRangeWidth, 35, 36, 72, 2));
    EXPECT_EQ(alerts.at(0), FillInText(LoadUIString(kStringsRanges, kRangeWidth),
                                       {"0.50", "1.00", Units::GetShortName(kUnitInches)}));
}

TEST_F(AlertsTest, AReadersStatusIsToldInOrder)
{
    const auto error = [](int index) { return LoadUIString(kStringsErrors, index); };
    const std::string question = LoadUIString(kStringsQuestions, kAskSkipUnusableArt);
    // The four answers serve three calls. 0x201 shows one error. The first 0x32 asks, gets 1 and
    // goes on to the patterns; the second gets 2 and ends there, which is what true tells.
    AnswerAlerts({1, 1, 1, 2});
    EXPECT_TRUE(ShowStatusAlerts(0x201));
    EXPECT_FALSE(ShowStatusAlerts(0x32));
    EXPECT_TRUE(ShowStatusAlerts(0x32));
    EXPECT_EQ(alerts, (std::vector{error(kErrorUnknownFormat), question, error(kErrorPatternsMet), question}));
}

TEST_F(AlertsTest, TheBusyCursorTurnsAfterAWhileAndGoesAgain)
{
    SetCursorById(kCursorOpenHand);
    const CursorHandle before = GetCursor();
    BeginBusyCursor();
    // A second begin must not take the busy cursor for the one to bring back. One end is enough
    // for both.
    BeginBusyCursor();
    const CursorHandle first = GetCursor();
    SpinBusyCursor();
    EXPECT_EQ(GetCursor(), first);
    screen->Wait(200);
    SpinBusyCursor();
    const CursorHandle second = GetCursor();
    EXPECT_NE(second, first);
    SpinBusyCursor();
    EXPECT_EQ(GetCursor(), second) << "it turns with every object, not in its own time";
    EndBusyCursor();
    EXPECT_EQ(GetCursor(), before);
}

} // namespace
