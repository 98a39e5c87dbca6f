/*
 * Drives the number fields of an open palette as a user does, with keys and clicks, and then
 * compares text, value, focus, alerts and beeps. A field shows a rounded number in the user's unit
 * but gives its value in points, and many cases guard the path between the two. Input takes effect
 * while Run handles messages, so each check of typed input comes after a Run.
 */
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Services/Keyboard.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Platform/Kernel/Locale.h"
#include "Tests/App/Framework/Dialogs/SampleDialog.h"

namespace {

class Fields : public SampleFixture {
protected:
    void TypeInto(int item, const std::string& text)
    {
        palette.FocusItem(item, true);
        screen->Type(text);
        Run(1000);
    }

    // Has to stay the first member: the two references below are taken from it, and members are
    // initialised in the order of declaration.
    SampleDialog& palette = OpenPalette();
    NumericEditControl& length = palette.Field(kSampleLength);
    NumericEditControl& count = palette.Field(kSampleCount);
};

TEST_F(Fields, TakeALengthInAnyUnit)
{
    // The limits apply in the user's unit before the conversion: 99999 becomes 32767 cm, which is
    // about 928,828 points. An unknown unit is ignored, so "2 miles" is 2 cm.
    const struct {
        const char* typed;
        float centimetres;
    } cases[] = {
        {"3", 3}, {"2 in", 5.08f}, {"-2in", -5.08f}, {"15 MM", 1.5f},    {"36 pt", 1.27f}, {"2 miles", 2},
        {"-", 0}, {"mm", 0},       {"99999", 32767}, {"-99999", -32768}, {"nan", 0},
    };
    preferences.unit = kUnitCentimetres;
    for (const auto& c : cases) {
        TypeInto(kSampleLength, c.typed);
        EXPECT_FLOAT_EQ(length.GetRawFloat(), c.centimetres) << c.typed;
        EXPECT_FLOAT_EQ(length.GetFloat(), c.centimetres * 72 / 2.54f) << c.typed;
    }
}

TEST_F(Fields, WithAUnitAreReplacedAsAWholeAfterADoubleClick)
{
    length.SetPointValue(72);
    const PixelRect field = WindowRectOf(length.window);
    // Selecting just the word under the mouse would leave the number or the unit standing beside
    // the new 96.
    const PixelPoint behindTheUnit = {field.right - 6, field.top + field.Height() / 2};
    screen->Click(behindTheUnit).Click(behindTheUnit).Type("96");
    Run(1000);
    EXPECT_EQ(length.GetFloat(), 96);
}

TEST_F(Fields, KeepAnExactValueThatNobodyEdited)
{
    // Reading the shown text back would lose digits: 1.71 in is 123.12 points. The value may
    // change only through an edit.
    constexpr float kExact = 123.456789f;
    length.SetPointValue(kExact);
    for (const auto& [unit, text] : {std::pair(kUnitInches, "1.71 in"), {kUnitMillimetres, "43.6 mm"}}) {
        palette.UnitsChanged(unit);
        preferences.unit = unit;
        palette.FocusItem(kSampleLength, true);
        palette.FocusItem(kSampleCount, true);
        EXPECT_EQ(length.GetText(), text);
        EXPECT_EQ(length.GetFloat(), kExact);
    }
    // Typing the very number that is shown is an edit too, and gives about 123.59 points.
    TypeInto(kSampleLength, "43.6");
    EXPECT_NE(length.GetFloat(), kExact);
}

TEST_F(Fields, FixedInPointsIgnoreTheUsersUnit)
{
    preferences.unit = kUnitInches;
    length.flags |= kFieldInPoints;
    length.SetPointValue(12);
    palette.UnitsChanged(kUnitCentimetres);
    EXPECT_EQ(length.GetText(), "12 pt");
    TypeInto(kSampleLength, "1 in");
    EXPECT_EQ(length.GetFloat(), 72);
}

TEST_F(Fields, LeftWithoutANumberComplainOnceAndGetTheLastGoodOneBack)
{
    TypeInto(kSampleLength, "40");
    screen->Key("Tab");
    screen->Type("7");
    Run(300);
    TypeInto(kSampleLength, "4o");
    // One answer more than needed, so that a second complaint would be counted below.
    AnswerAlerts({1, 1});
    screen->Key("Tab");
    Run(500);
    EXPECT_EQ(alerts.size(), 1u);
    EXPECT_EQ(length.GetText(), "40 pt");
    EXPECT_EQ(GetFocus(), length.window);
    EXPECT_TRUE(palette.IsFocusedField(kSampleLength));
    EXPECT_EQ(count.GetValue(), 7);
}

TEST_F(Fields, SayWithWhichSignANumberIsTyped)
{
    DecimalSeparator = ',';
    TypeInto(kSampleLength, "1.5");
    AnswerAlerts({1});
    screen->Key("Tab");
    Run(500);
    ASSERT_EQ(alerts.size(), 1u);
    EXPECT_NE(alerts[0].find("12,5"), std::string::npos) << alerts[0];
}

TEST_F(Fields, ThatAreFullTakeOnlyWhatReplacesOrRemoves)
{
    // Five characters fit, so the 6 and the % are refused with a beep each.
    TypeInto(kSampleCount, "123456%");
    EXPECT_EQ(count.GetText(), "12345");
    EXPECT_EQ(screen->Beeps(), 2);

    screen->Key("Backspace");
    screen->Key("Home");
    screen->Type("9");
    Run(300);
    EXPECT_EQ(count.GetValue(), 91234);

    count.FocusAndSelectAll();
    count.Copy();
    count.CollapseSelection();
    // Nothing is selected any more, so the paste would have to add to a full field.
    count.Paste();
    EXPECT_EQ(count.GetText(), "91234");
    EXPECT_EQ(screen->Beeps(), 3);
}

TEST_F(Fields, OfAPaletteTellEachKeyAndHaveNoUndo)
{
    TypeInto(kSampleName, "ab");
    EXPECT_EQ(TakeHits().back(), kSampleName);
    screen->Key("Ctrl+Z");
    screen->Key("Ctrl+A");
    Run(300);
    EXPECT_EQ(palette.Field(kSampleName).GetText(), "ab");
    // The start at 0 shows that Ctrl+A did select.
    EXPECT_EQ(palette.Field(kSampleName).GetSelection().start, 0);
    EXPECT_EQ(screen->Beeps(), 1);
}

TEST_F(Fields, ReadFullWidthDigitsOnAJapaneseSystem)
{
    // The palette exists already, so its fields have to follow a change of the locale after their
    // creation.
    SetLocaleSettings({.systemLanguage = 17, .decimalSeparator = '.'});
    length.SetText("\x82\x50\x82\x51\x81\x44\x82\x54");
    EXPECT_EQ(length.GetFloat(), 12.5f);
    EXPECT_TRUE(length.ValidateText());
}

} // namespace
