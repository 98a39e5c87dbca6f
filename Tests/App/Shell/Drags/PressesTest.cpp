/*
 * Presses, holds, moves and releases the mouse on a selected square, and checks which of these
 * gestures change it. The tests run on a cube in a document and again on a rectangle in a drawing;
 * the fixture places points, counts objects and describes the outline in the same terms for both.
 * SetUp builds the thing and keeps the text of the Undo item, which later shows whether a command
 * was added. Gestures are scripted with delays, and the outcome is read after the program has had
 * time to work through them.
 */
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Resources/Dialogs/TransformItems.h"
#include "Tests/App/Views/Artwork/ObjectWindowFixture.h"

namespace {

// A cube of 100 points in a document, and the same square in a drawing. Both are selected, around the middle.
class Presses : public ObjectWindowFixture, public testing::WithParamInterface<bool> {
public:
    void SetUp() override
    {
        ObjectWindowFixture::SetUp();
        if (GetParam()) {
            OpenNewArtwork();
            Draw(kRectangleTool, {-50, 50}, {50, -50});
        } else {
            AddBox({});
            Choose(kMenuSelectAll);
        }
        undo = MenuText(kMenuUndo);
    }

    // For the cube the point lies in the plane z = 0, which passes through its middle.
    PixelPoint Place(const Point2D& point) { return GetParam() ? At(point) : OnScreen({point.x, point.y, 0}); }

    // Left, bottom, right and top in whole points. The same expected strings serve both kinds, so
    // the text made here must have the form of Extent(); the depth of the cube is left out.
    std::string Shape()
    {
        if (GetParam())
            return Extent();
        const BBox3D box = Doc().scene->Bounds();
        const auto text = [](float value) { return std::to_string(std::lround(value)); };
        return text(box.min.x) + ' ' + text(box.min.y) + ' ' + text(box.max.x) + ' ' + text(box.max.y);
    }

    int Count() { return GetParam() ? Items().Count() : ObjectCount(); }
    int32_t RotateTool() const { return GetParam() ? kRotate2DTool : kRotateZTool; }

    // The count would show a copy left behind, the outline a change of place or size, and the menu
    // text a command that did nothing visible but can be undone.
    void ExpectNothingDone()
    {
        EXPECT_EQ(Count(), 1);
        EXPECT_EQ(Shape(), "-50 -50 50 50");
        EXPECT_EQ(MenuText(kMenuUndo), undo);
    }

    std::string undo;
};

TEST_P(Presses, LongOnesThatDoNotMoveAreClicks)
{
    // Unary plus makes plain integers of the constants, since a braced list in a range-for needs a
    // single element type, here that of RotateTool().
    for (const int32_t tool : {+kSelectionTool, +kScaleTool, RotateTool()}) {
        for (const char* const key : {"", "Alt"}) {
            SCOPED_TRACE(std::to_string(tool) + ' ' + key);
            Use(tool);
            DragThrough({Place({50, 20})}, ScriptedScreen::KeyNamed(key));
            ExpectNothingDone();
        }
    }
}

TEST_P(Presses, ThoseThatComeBackToTheirPlaceChangeNothing)
{
    for (const int32_t tool : {+kSelectionTool, +kScaleTool, RotateTool()}) {
        SCOPED_TRACE(tool);
        Use(tool);
        // The way leads 30 points right and 50 up, then back. Alt is held as well, so a copy would
        // also be noticed.
        DragThrough({Place({50, 20}), Place({80, 70}), Place({50, 20})}, VK_MENU);
        ExpectNothingDone();
    }
}

// The program may be drawing while the mouse is pressed, moved and let go.
TEST_P(Presses, ThatMoveAreDragsHoweverQuick)
{
    // The move adds 40 and 10 to the sides. The scaling goes from the middle: 100 / 50 = 2 across
    // and 75 / 50 = 1.5 up. The turn is 45 degrees, which puts the corners at 50 * 1.414, about
    // 71, on the axes.
    const struct {
        int32_t tool;
        Point2D from, to;
        const char* shape;
    } cases[] = {
        {kSelectionTool, {50, 20}, {90, 30}, "-10 -40 90 60"},
        {kScaleTool, {50, 50}, {100, 75}, "-100 -75 100 75"},
        {RotateTool(), {50, 0}, {60, 60}, "-71 -71 71 71"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.tool);
        Use(c.tool);
        screen->Move(Place(c.from)).After(10).Press().Move(Place(c.to)).Release();
        Wait(1000);
        EXPECT_EQ(Shape(), c.shape);
        // The next case again starts from the square of -50 to 50.
        Choose(kMenuUndo);
    }
}

TEST_P(Presses, AMovementOfAPixelIsADragOnceItHasTakenItsTime)
{
    const PixelPoint from = Place({50, 20}), to = {from.x + 1, from.y};
    Use(kSelectionTool);
    // From press to release this takes 50 + 50, the second attempt 50 + 400. The pixel is the same
    // in both, so the time alone decides.
    screen->Move(from).After(10).Press().After(50).Move(to).After(50).Release();
    Wait(1000);
    ExpectNothingDone();
    screen->Move(from).After(10).Press().After(50).Move(to).After(400).Release();
    Wait(1000);
    EXPECT_EQ(Shape(), "-49 -50 51 50");
}

TEST_P(Presses, TheRotatePaletteSaysHowFarAQuickTurnWent)
{
    Choose(kMenuRotatePalette);
    Window& palette = *app->FindPalette(kRotatePalette);
    Use(RotateTool());
    const PixelPoint middle = Place({});
    // Screen y grows downwards, so the pointer goes up and round to a place straight above the
    // middle, a quarter turn. The stop on the way is at about 17 degrees, which the palette would
    // still show if the last movement, 5 before the release, were missed.
    screen->Move({middle.x + 100, middle.y}).After(10).Press().After(20).Move({middle.x + 100, middle.y - 30});
    screen->After(20).Move({middle.x, middle.y - 100}).After(5).Release();
    Wait(1000);
    EXPECT_EQ(std::abs(std::stoi(TextOf(GetDlgItem(palette.handle, kRotateFieldZ)))), 90);
}

TEST_P(Presses, FittingInTheWindowShowsThePageWhereItHasBeenMoved)
{
    Use(kPageTool);
    DragThrough({Place({0, 0}), Place({-150, -200})});
    ViewWindow& window = *AsViewWindow(app->currentWindow);
    const IntRect before = window.pageRect;
    // Left and right cancel out when the page is centred on zero. Without this check a drag that
    // moved nothing would let the test pass.
    ASSERT_NE(before.left + before.right, 0) << "the page lies in the middle";
    for (int zooms = 0; zooms < 3; ++zooms)
        Choose(kMenuZoomIn);
    Choose(kMenuZoomToFit);
    const IntRect page = window.GetPageRect(), shown = window.GetClientRect();
    EXPECT_TRUE(shown.Contains({page.left, page.top}) && shown.Contains({page.right, page.bottom}));
    // Equal margins left and right, give or take 2 pixels for rounding, mean that the view is
    // centred on the moved page.
    EXPECT_NEAR(page.left - shown.left, shown.right - page.right, 2);
}

INSTANTIATE_TEST_SUITE_P(, Presses, testing::Bool(),
                         [](const auto& isDrawing) { return isDrawing.param ? "InADrawing" : "InADocument"; });

} // namespace
