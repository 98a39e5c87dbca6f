/*
 * Converts colours to screen bytes and to inks, compares them, and checks who owns their names and
 * patterns. The tables give each colour with its expected result, and Custom builds the named,
 * tinted colours for them. Patterns are counted by reference: each colour that uses one holds it,
 * and the last to let go deletes it together with its artwork. The last test needs RasterPorts,
 * without which no colour can be rendered.
 */
#include "App/Art/Paint/ColorValue.h"

#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Paint/Pattern.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Art/RasterPort.h"
#include "Tests/App/Art/Shapes.h"

#include <gtest/gtest.h>

#include <cmath>
#include <memory>
#include <string>

namespace {

ColorValue Custom(const char* name, float c, float m, float y, float k, float tint)
{
    ColorValue color = ColorValue::Process(c, m, y, k);
    color.kind = kColorCustom;
    color.tint = tint;
    color.SetName(name);
    return color;
}

TEST(ColorValue, BecomesBytesForTheScreen)
{
    // In the first case the tint halves the cyan to 0.25 and leaves the black at 0.2. Red is 1 -
    // 0.25 - 0.2 = 0.55, or 140 of 255, and green is 0.8, or 204. Fractions are cut off, so 0.5
    // gives 127. Sums below 0 or above 1 are limited, and NaN gives 0.
    const struct {
        const char* what;
        ColorValue color;
        RgbaColor expected;
    } cases[] = {
        {"a tint thins the colours, not the black", Custom("a", 0.5f, 0, 0, 0.2f, 0.5f), {140, 204, 204, 255}},
        {"more ink than there can be", ColorValue::Process(0.7f, 0, 0, 0.5f), {0, 127, 127, 255}},
        {"gray", ColorValue::Gray(0.5f), {127, 127, 127, 255}},
        {"brighter than white", ColorValue::Gray(1.5f), {255, 255, 255, 255}},
        {"darker than black", ColorValue::Gray(-1), {0, 0, 0, 255}},
        {"no number", ColorValue::Gray(NAN), {0, 0, 0, 255}},
        {"none", ColorValue(), {0, 0, 0, 255}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.color.ToRGB8(), c.expected) << c.what;
}

TEST(ColorValue, BecomesInkInPlace)
{
    // Here the tint does apply to the black, unlike in ToRGB8: 0.2 becomes 0.1. Gray counts light
    // and black ink counts darkness, so a gray of 0.25 becomes 0.75 black.
    const struct {
        const char* what;
        ColorValue color, expected;
    } cases[] = {
        {"a tint thins the black too", Custom("a", 0.5f, 0, 0, 0.2f, 0.5f), ColorValue::Process(0.25f, 0, 0, 0.1f)},
        {"gray", ColorValue::Gray(0.25f), ColorValue::Process(0, 0, 0, 0.75f)},
        {"none", ColorValue(), ColorValue::Process(0, 0, 0, 1)},
    };
    for (const auto& c : cases) {
        ColorValue color = c.color;
        color.ToProcess();
        EXPECT_TRUE(color.Equals(c.expected)) << c.what;
        // A process colour has no name, so the conversion drops the one it had.
        EXPECT_EQ(color.GetName(), nullptr) << c.what;
    }
}

TEST(ColorValue, KnowsBlackAndWhite)
{
    ColorValue white, black, red;
    white.SetRGB(1, 1, 1);
    black.SetRGB(0, 0, 0);
    red.SetRGB(1, 0, 0);
    // Black can come from the black ink or from the three others together. A tint of 0 leaves no
    // ink and makes white, but black ink at half tint still counts as black. A colour of no kind
    // is neither.
    const struct {
        const char* what;
        ColorValue color;
        bool isBlack, isWhite;
    } cases[] = {
        {"from white light", white, false, true},
        {"from no light", black, true, false},
        {"from red light", red, false, false},
        {"all inks", ColorValue::Process(1, 1, 1, 0), true, false},
        {"no ink", ColorValue::Process(0, 0, 0, 0), false, true},
        {"a tint of nothing", Custom("a", 1, 1, 1, 0.5f, 0), false, true},
        {"a thin tint of black", Custom("a", 0, 0, 0, 1, 0.5f), true, false},
        {"none", ColorValue(), false, false},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(c.color.IsBlack(), c.isBlack) << c.what;
        EXPECT_EQ(c.color.IsWhite(), c.isWhite) << c.what;
    }
    // Equal parts of red, green and blue are stored as gray, others as inks.
    EXPECT_EQ(white.kind, kColorGray);
    EXPECT_EQ(red.kind, kColorProcess);
}

TEST(ColorValue, ComparesWhatCountsForItsKind)
{
    ColorValue flagged = ColorValue::Gray(0.5f);
    flagged.flags = kColorChanged;
    // A gray does not use this ink, so it must not make a difference.
    flagged.m = 1;
    // Equals looks at the tint of custom colours, SameCustom does not: two tints of one colour are
    // the same custom colour without being equal.
    const struct {
        const char* what;
        ColorValue a, b;
        bool equal, sameCustom;
    } cases[] = {
        {"flags, and inks of a gray", ColorValue::Gray(0.5f), flagged, true, false},
        {"kinds", ColorValue::Gray(0), ColorValue::Process(0, 0, 0, 0), false, false},
        {"one ink", ColorValue::Process(0, 0, 0, 1), ColorValue::Process(0, 0, 0.1f, 1), false, false},
        {"the same", Custom("a", 1, 0, 0, 0, 1), Custom("a", 1, 0, 0, 0, 1), true, true},
        {"tints", Custom("a", 1, 0, 0, 0, 1), Custom("a", 1, 0, 0, 0, 0.5f), false, true},
        {"names", Custom("a", 1, 0, 0, 0, 1), Custom("b", 1, 0, 0, 0, 1), false, false},
        {"one name", Custom("a", 1, 0, 0, 0, 1), Custom("", 1, 0, 0, 0, 1), false, false},
        {"no names", Custom("", 1, 0, 0, 0, 1), Custom("", 1, 0, 0, 0, 1), false, false},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(c.a.Equals(c.b), c.equal) << c.what;
        EXPECT_EQ(c.a.SameCustom(c.b), c.sameCustom) << c.what;
    }
}

TEST(ColorValue, KeepsAShortName)
{
    ColorValue color;
    color.SetName(std::string(40, 'x').c_str());
    // Longer names are cut to 31 characters.
    EXPECT_EQ(color.GetName(), std::string(31, 'x'));
    color.SetName("ocean blue");
    // The new name lies inside the old one, behind the six characters of "ocean ". It must be read
    // before its storage is overwritten or freed.
    color.SetName(color.GetName() + 6);
    EXPECT_STREQ(color.GetName(), "blue");
    color.SetName("");
    EXPECT_EQ(color.GetName(), nullptr);
}

TEST(ColorValue, AssignedToItselfStaysWhatItIs)
{
    Pattern* const bricks = new Pattern("bricks");
    {
        ColorValue color = Custom("wall", 1, 0, 0, 0, 1);
        color.SetPattern(bricks);
        bricks->Release(); // the colour holds the only reference now
        const ColorValue& same = color;
        // An assignment that let go of the old pattern before taking the new one would delete the
        // very pattern it is about to take.
        color = same;
        EXPECT_STREQ(color.GetName(), "wall");
        ASSERT_EQ(color.pattern, bricks);
        EXPECT_STREQ(color.pattern->name, "bricks");
    }
}

TEST(Pattern, LivesWithItsArtworkAsLongAsAColourUsesIt)
{
    const unsigned before = CountArtObjects();
    Pattern* const pattern = new Pattern(std::string(300, 'p').c_str());
    // Pattern names are cut to 255 characters, unlike the 31 of a colour.
    EXPECT_EQ(std::string(pattern->name).size(), 255u);
    ASSERT_TRUE(pattern->CreateArt());
    pattern->artwork->AppendChild(NewSquare(0, 0));
    {
        ColorValue first;
        first.SetPattern(pattern);
        const ColorValue second = first;
        // Three references exist here: the creator's and one for each colour. After the next two
        // lines only the second colour holds the pattern, and its artwork must still be there.
        pattern->Release();
        first.SetPattern(nullptr);
        EXPECT_EQ(second.pattern->artwork->children.Count(), 1);
    }
    EXPECT_EQ(CountArtObjects(), before);
}

TEST(ColorValue, IsNotCopiedInPart)
{
    const ColorValue color = Custom("a", 1, 0, 0, 0, 1);
    const unsigned before = ColorValue::Pool().ElementsInUse();
    for (int successes = 0;; ++successes) {
        AllocationFault fault(successes);
        const std::unique_ptr<ColorValue> copy(color.Clone());
        ColorValue assigned;
        const int failure = assigned.AssignFrom(color);
        // Either the clone or the assignment may meet the fault, and the one that does has to
        // report it.
        EXPECT_EQ(copy == nullptr || failure, fault.Struck());
        // A failed assignment leaves the colour without a name, and not with the values of one
        // colour under the name of another.
        EXPECT_EQ(failure != 0, assigned.GetName() == nullptr);
        if (!fault.Struck())
            break;
    }
    EXPECT_EQ(ColorValue::Pool().ElementsInUse(), before);
}

TEST(ColorValue, IsRenderedByTheGraphicsLibrary)
{
    float red = -1, green = -1, blue = -1;
    // Must run before the ports below exist. The three values are left as they were when rendering
    // fails.
    EXPECT_FALSE(ColorValue::Process(0, 1, 1, 0).GetRenderedRGB(red, green, blue)) << "no port can be opened";
    EXPECT_EQ(red, -1);

    const RasterPorts ports;
    ASSERT_TRUE(ColorValue::Process(0, 1, 1, 0).GetRenderedRGB(red, green, blue));
    // Inks are rendered by the library, so only a range is expected. A gray comes back exactly as
    // it was given.
    EXPECT_GT(red, 0.8f);
    EXPECT_LT(green, 0.3f);
    EXPECT_LT(blue, 0.3f);
    ASSERT_TRUE(ColorValue::Gray(0.3f).GetRenderedRGB(red, green, blue));
    EXPECT_EQ(red, 0.3f);
}

} // namespace
