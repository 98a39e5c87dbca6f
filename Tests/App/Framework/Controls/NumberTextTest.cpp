/*
 * Checks the conversion between numbers and the text of number fields: rounding, reading back,
 * judging what was typed, and narrowing full-width characters. The functions are called directly,
 * without a dialog. Formatting, reading and checking all depend on the global DecimalSeparator, so
 * a text has to be read with the separator it was made with.
 */
#include "App/Framework/Controls/NumberText.h"

#include "App/Framework/Services/Keyboard.h"
#include "Tests/App/Framework/FrameworkFixture.h"

#include <cmath>

namespace {

class NumberText : public FrameworkFixture {};

TEST_F(NumberText, IsRoundedAndHasNoNeedlessSigns)
{
    // Positive halves go up, 2.5 to 3. What rounds to nothing loses its sign, so -0.0004 gives 0,
    // and 1e30 stops at 32767.99.
    const struct {
        float value;
        int decimals;
        const char* text;
    } cases[] = {
        {12.5f, 3, "12.5"},      {2, 3, "2"},       {0.0004f, 3, "0"},    {-0.0004f, 3, "0"},
        {2.5f, 0, "3"},          {1.25f, 1, "1.3"}, {-0.25f, 2, "-0.25"}, {9.9996f, 3, "10"},
        {100, 2, "100"},         {0.5f, 6, "0.5"},  {-0.4f, 0, "0"},      {1e30f, 2, "32767.99"},
        {std::nanf(""), 2, "0"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(FormatDecimal(c.value, c.decimals), c.text) << c.value;
}

TEST_F(NumberText, ShowsEveryTypedHundredthAsItWasTyped)
{
    // The product with 100 can fall just beside a whole number, hence lround and not a cast.
    for (int hundredths = -100'000; hundredths <= 100'000; ++hundredths)
        ASSERT_EQ(std::lround(ReadDecimal(FormatDecimal(hundredths / 100.0f, 2)) * 100), hundredths);
}

TEST_F(NumberText, IsCheckedForTheKindOfItsField)
{
    using enum NumberForm;
    const struct {
        const char* text;
        NumberForm integer, real, length;
    } cases[] = {
        {" -12", Settled, Settled, Settled},    {"12 ", Settled, Settled, Unsettled},
        {"1.5", Invalid, Unsettled, Unsettled}, {".5 ", Invalid, Unsettled, Unsettled},
        {"2 IN ", Invalid, Invalid, Unsettled}, {"-2.5cm", Invalid, Invalid, Unsettled},
        {"mm", Invalid, Invalid, Unsettled},    {"-mm", Invalid, Invalid, Invalid},
        {"2 miles", Invalid, Invalid, Invalid}, {"2 in 3", Invalid, Invalid, Invalid},
        {"", Invalid, Invalid, Invalid},        {"-", Invalid, Invalid, Invalid},
        {".", Invalid, Invalid, Invalid},       {"1,5", Invalid, Invalid, Invalid},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(CheckInteger(c.text), c.integer) << c.text;
        EXPECT_EQ(CheckReal(c.text), c.real) << c.text;
        EXPECT_EQ(CheckLength(c.text), c.length) << c.text;
    }
}

TEST_F(NumberText, HasTheUsersSeparator)
{
    DecimalSeparator = ',';
    EXPECT_EQ(FormatDecimal(1.5f, 2), "1,5");
    EXPECT_EQ(ReadDecimal("-1,5 cm"), -1.5);
    EXPECT_EQ(ReadUnit("-1,5 cm"), 2);
    // With a point as the separator the same text is Unsettled.
    EXPECT_EQ(CheckReal("1.5"), NumberForm::Invalid);
}

TEST_F(NumberText, OfFullWidthIsNarrowed)
{
    // Five two-byte characters and an x make 11 bytes, of which 6 remain. Offset 2 follows the
    // first pair and becomes 1; offset 8 follows the fourth and becomes 4.
    std::string text = "\x82\x50\x82\x51\x81\x44\x82\x54x\x82\xA0";
    int32_t start = 2, end = 8;
    NarrowNumericText(text, start, end);
    EXPECT_EQ(text, "12.5x@");
    EXPECT_EQ(std::pair(start, end), std::pair(1, 4));
}

} // namespace
