/*
 * Checks which mouse cursor is shown before a button is pressed. The fixture moves a scripted
 * mouse to a point and compares the cursor that Windows then has with one loaded from the
 * program's resources. One test uses tools in the document, the other walks them over a path,
 * where the order of the rows matters.
 */
#include "Resources/ResourceIds.h"
#include "Tests/App/Views/Artwork/ObjectWindowFixture.h"

namespace {

class ToolCursors : public ObjectWindowFixture {
public:
    testing::AssertionResult Shows(int cursor, PixelPoint at)
    {
        // The mouse comes from one pixel to the right, so it moves even when it already stands at
        // the point.
        screen->Move({at.x + 1, at.y}).After(10).Move(at);
        Wait();
        // LoadCursorA gives the same shared handle each time for one resource, so comparing
        // handles is enough. A null handle fails, or a missing resource would match a hidden
        // cursor.
        const CursorHandle wanted = LoadCursorA(app->resourceModule, cursor);
        return wanted && GetCursor() == wanted ? testing::AssertionSuccess() : testing::AssertionFailure() << cursor;
    }
};

constexpr int Own(int32_t tool)
{
    return kToolCursorBase + tool;
}

TEST_F(ToolCursors, SayWhenAToolCanDoNothingInTheDocument)
{
    const PixelPoint middle = OnScreen({});
    for (const int32_t tool : {kSelectionTool, kBoxTool, kZoomInTool, kRotateZDragTool}) {
        CurrentTool = tool;
        EXPECT_TRUE(Shows(Own(tool), middle));
    }
    CurrentTool = kZoomInTool;
    while (CanChoose(kMenuZoomIn))
        Choose(kMenuZoomIn);
    EXPECT_TRUE(Shows(kCursorZoomLimit, middle));
    Hold("Alt");
    EXPECT_TRUE(Shows(Own(kZoomOutTool), middle));
    LetGo("Alt");

    Doc().SetDrawMode(kSequenceDrawMode);
    CurrentTool = kBoxTool;
    EXPECT_TRUE(Shows(kCursorUnusable, middle));
}

TEST_F(ToolCursors, SayWhatAPressWouldDoToAPath)
{
    constexpr Point2D kStart = {-60, 0}, kCorner = {0, 0}, kEnd = {0, 50}, kOnLine = {-30, 0}, kAside = {40, -30};
    OpenNewArtwork();
    Use(kPenTool);
    EXPECT_TRUE(Shows(kCursorPenStart, At(kAside)));
    for (const Point2D& point : {kStart, kCorner, kEnd})
        ClickAt(point);

    const struct {
        int32_t tool;
        Point2D at;
        int cursor;
    } cases[] = {
        {kPenTool, kAside, Own(kPenTool)},
        {kPenTool, kStart, kCursorPenClose},
        {kPenTool, kEnd, kCursorPenAdjust},
        {kAddPointTool, kOnLine, Own(kAddPointTool)},
        {kAddPointTool, kCorner, kCursorAddPointIdle},
        {kDeletePointTool, kCorner, Own(kDeletePointTool)},
        {kDeletePointTool, kOnLine, kCursorDeletePointIdle},
        {kScissorsTool, kCorner, kCursorScissorsReady},
        {kScissorsTool, kEnd, Own(kScissorsTool)},
        {kConvertPointTool, kCorner, Own(kConvertPointTool)},
        {kConvertPointTool, kOnLine, kCursorConvertPointIdle},
        {kPenTool, kStart, kCursorPenContinue}, // another tool has ended the path
        {kPenTool, kCorner, kCursorPenStart},
    };
    // A tool is chosen just when it changes, because that ends the path: the first three rows are
    // still drawing it, while the last two find it ended, so kStart gives Continue and not Close.
    for (const auto& c : cases) {
        if (c.tool != CurrentTool)
            Use(c.tool);
        EXPECT_TRUE(Shows(c.cursor, At(c.at)));
    }
}

} // namespace
