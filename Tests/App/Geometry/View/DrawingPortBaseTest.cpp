/*
 * Checks two services the base class builds on a port's own functions: gathering areas to be
 * redrawn, and centring text. TextPort supplies fixed measurements and keeps what the base class
 * passes on.
 */
#include "Tests/App/Geometry/View/RecordingPort.h"

#include <gtest/gtest.h>

namespace {

// Measures and draws texts of 10 pixels a character.
class TextPort : public RecordingPort {
public:
    TextPort() : RecordingPort(100, 50) {}

    void InvalidateWindowRect(const IntRect& rect) override { invalidated = rect; }
    void GetFontMetrics(FontMetrics& metrics) override { metrics = {12.9f, 9.9f, 3, 0, 10}; }
    int TextWidth(const char* text) override { return 10 * static_cast<int>(strlen(text)); }
    void DrawText(int32_t x, int32_t y, const char*) override { start = {x, y}; }

    IntRect invalidated;
    IntPoint start;
};

} // namespace

TEST(DrawingPortBase, GathersWhatWaitsToBeRedrawnTwice)
{
    TextPort port;
    IntRect area;
    EXPECT_FALSE(port.TakeInvalidRect(area));

    // Areas that arrive before the next take are joined into the smallest rectangle around both.
    port.UnionInvalidRect({10, 10, 20, 20});
    port.UnionInvalidRect({15, 5, 30, 12});
    EXPECT_TRUE(port.TakeInvalidRect(area));
    EXPECT_EQ(area, IntRect(10, 5, 30, 20));
    EXPECT_FALSE(port.TakeInvalidRect(area));

    port.InvalidateAll();
    EXPECT_EQ(port.invalidated, IntRect(0, 0, 100, 50));
    EXPECT_TRUE(port.TakeInvalidRect(area));
    EXPECT_EQ(area, IntRect(0, 0, 100, 50));
    // The second store is separate: taking from the first did not empty it. It still holds the two
    // earlier rectangles and not the whole port, which InvalidateAll added to the first.
    EXPECT_TRUE(port.TakeInvalidRectB(area));
    EXPECT_EQ(area, IntRect(10, 5, 30, 20));
    EXPECT_FALSE(port.TakeInvalidRectB(area));
}

TEST(DrawingPortBase, CentresTextWithoutLeavingTheRectangle)
{
    // "abc" is 30 wide in a width of 51, so half of the remaining 21, rounded down to 10, gives x
    // = 20. A text that is too wide starts at the left edge, and a rectangle whose bottom is above
    // its top gives y = 20, its top.
    const struct {
        const char* text;
        IntRect rect;
        IntPoint start;
    } cases[] = {
        {"abc", {10, 20, 61, 51}, {20, 38}},
        {"too wide", {10, 20, 60, 50}, {10, 38}},
        {"a", {10, 20, 60, 0}, {30, 20}},
    };
    TextPort port;
    for (const auto& c : cases) {
        port.DrawTextCentred(c.rect, c.text);
        EXPECT_EQ(port.start, c.start) << c.text << ": " << port.start.x << ',' << port.start.y;
    }
}
