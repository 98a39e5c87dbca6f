/*
 * Runs each test twice, once with the viewer that paints a filled square and once with the one
 * that only outlines it, in a bare window over the document's scene. Commands reach the viewers
 * through the window's CommandDone and painting through its DrawContents, while its other
 * overrides draw and hit the artwork through one mapping. The base fixture has to be set up first,
 * because the window borrows the document's scene. Results are read back from the scripted screen.
 */
#include "App/Art/Artwork.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Commands/CommandProcessor.h"
#include "App/Commands/Notices.h"
#include "App/Commands/Transform/TransformCommands.h"
#include "App/PlugIn/Views/ViewHandlerSet.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Framework/PlainView.h"
#include "Tests/App/PlugIn/Views/SceneViewFixture.h"

namespace {

// The least of an object window that a viewer needs.
class ArtView : public PlainView {
public:
    ArtView(Application* owner, Scene3D& scene) : PlainView(owner), scene(scene) { resourceId = kObjectWindowId; }

    void UpdatePortGeometry() override
    {
        PlainView::UpdatePortGeometry();
        if (!viewPort)
            return;
        const IntRect content = GetContentRect();
        // emplace builds a new mapping for the present port, so the pointer that others use is set
        // along with it.
        viewMapping = &mapping.emplace(viewPort.get());
        mapping->SetDeviceRect({content.left, content.top}, {content.right, content.bottom});
        mapping->SetPageRect({-648, -648}, {648, 648});
    }
    void DrawContents(const IntRect& rect, PaintRecord* paint) override
    {
        // The ScreenDrawing temporary lives to the end of the full expression, so the comma keeps
        // it alive during viewers.Draw. As a statement of its own it would be gone before anything
        // is drawn.
        viewPort->SetExternalDC(paint);
        (ScreenDrawing(*viewPort), viewers.Draw(rect));
        viewPort->ClearExternalDC();
    }
    void CommandDone(Command& command) override { viewers.Notify(command); }

    Scene3D* GetScene() override { return &scene; }
    Artwork* GetArtwork() override { return GetEditedArtwork(); }
    PaintAttributeTable* GetArtworkAttributes() override { return scene.attributeTable.get(); }
    void DrawSelectionMarks(bool parts) override { GetArtwork()->DrawSelectionMarks(*mapping, parts); }
    int DrawObjectsInRect(const IntRect& rect, uint32_t mode) override
    {
        return GetArtwork()->EraseAndDraw(*mapping, rect, mode);
    }
    int HitArt(const Point2D& point, BaseObject*& hit) override
    {
        return GetArtwork()->HitTestTopmost(*mapping, point, &hit);
    }

    ViewHandlerSet viewers;

private:
    Scene3D& scene;
    std::optional<ViewMapping> mapping;
};

constexpr int kPainted = 0, kOutlines = 1;

class ObjectViewers : public SceneViewFixture, public testing::WithParamInterface<int> {
public:
    void SetUp() override
    {
        SceneViewFixture::SetUp();
        view = new ArtView(app.get(), *document->scene);
        ASSERT_TRUE(view->Create());
        app->AddWindow(view);
        view->Show();
        square = NewSquare(0, 0, 60);
        square->SetFlags(kArtFilled);
        view->GetArtwork()->AppendNew(square);
        ASSERT_TRUE(view->viewers.Init(*view));
        ASSERT_EQ(view->viewers.ActiveIndex(), kPainted);
        view->viewers.Activate(GetParam());
        Wait();
    }

    void SelectSquare()
    {
        view->GetArtwork()->Select(1, 0);
        view->DoCommand(new SelectCommand);
        Wait();
    }

    Pixels Picture() { return PixelsOf(*screen, view->viewHandle); }
    // Goes from page to content coordinates, takes off the scrolling and finds the place on the
    // screen. The mask drops the top byte, so white compares as 0xFFFFFF and black as 0.
    uint32_t PixelAt(const Point2D& onPage)
    {
        const IntPoint point = view->viewMapping->PageToDevice(onPage);
        screen->Invalidate();
        return screen->PixelAt(PointIn(view->viewHandle, {point.x - view->scrollX, point.y - view->scrollY})) &
               0xFFFFFF;
    }

    ArtView* view = nullptr;
    Art* square = nullptr;
};

// The number at the end of a test's name is the position in this list, not the viewer's index: /0
// runs kOutlines and /1 runs kPainted.
INSTANTIATE_TEST_SUITE_P(Both, ObjectViewers, testing::Values(kOutlines, kPainted));

TEST_P(ObjectViewers, ShowAndHitTheInsideOnlyWhenTheyPaintIt)
{
    const bool paints = GetParam() == kPainted;
    EXPECT_EQ(PixelAt({15, 20}) != 0xFFFFFF, paints);
    // The square's left edge is at x 0. A point on it is hit in both viewers, one 15 inside only
    // where the inside is painted, and one 10 outside in neither.
    const std::pair<Point2D, bool> cases[] = {{{0, 20}, true}, {{15, 20}, paints}, {{-10, 20}, false}};
    for (const auto& [point, isHit] : cases) {
        BaseObject* hit = nullptr;
        Vector3 hitPoint;
        EXPECT_EQ(view->viewers.HitTest(view->viewMapping->PageToDevice(point), hit, hitPoint) != 0, isHit) << point.x;
        EXPECT_EQ(hit != nullptr, isHit) << point.x;
    }
}

// A scan is many times as fine as the screen.
TEST_P(ObjectViewers, ShowEachLineOfAScan)
{
    constexpr int32_t kSide = 800;
    constexpr float kShown = 100;
    for (int32_t line = 400; line < 408; ++line) {
        RasterArt* const scan = new RasterArt;
        scan->raster = new RasterData;
        scan->raster->AllocateRGB(kSide, kSide);
        scan->raster->Fill({0, 255, 255, 255});
        std::fill_n(scan->raster->Row(line), scan->raster->rowBytes, uint8_t{0});
        scan->SetRectangle(0, -1, 1, 0);
        Matrix4 place;
        place.Scale(kShown, kShown, 1);
        // The unit rectangle comes to lie at x -200 to -100 and y 0 to 100. Row 400 is then at a
        // height of 50, and the column at x -150 crosses it far from the outline.
        place.Translate(-200, 100, 0);
        scan->Transform(place, false);
        view->GetArtwork()->AppendNew(scan);
        view->FlushView();
        Wait();
        int dark = 0;
        for (float y = 30; y < 70; ++y)
            dark += PixelAt({-150, y}) != 0xFFFFFF;
        EXPECT_EQ(dark > 0, GetParam() == kPainted) << line;
        // Empties the artwork, the fixture's square included, so that the next scan is looked at
        // alone.
        view->GetArtwork()->children.DeleteAll();
    }
}

TEST_P(ObjectViewers, FollowCommandsAndTheirUndoing)
{
    SelectSquare();
    const Pixels before = Picture();
    view->DoCommand(new MoveCommand(*view->GetArtwork(), {-70, -40}));
    Wait();
    const Pixels moved = Picture();
    // Asks for another drawing without changing the artwork. If nothing differs, the move itself
    // had already left the picture complete.
    view->DoCommand(new ViewChangeNotice);
    Wait();
    EXPECT_EQ(CountDifferences(moved, Picture()), 0);
    EXPECT_GT(CountDifferences(moved, before), 0);
    view->commandProcessor->Undo();
    Wait();
    EXPECT_EQ(CountDifferences(before, Picture()), 0);
}

TEST_P(ObjectViewers, DrawATrackersFeedbackAndTakeItAwayAgain)
{
    const Pixels before = Picture();
    const auto lineAt = [&](float y) {
        // The feedback may be kept after this call of lineAt has returned, so y is captured by
        // copy.
        view->viewers.SetTrackingFeedback(
            [=, this] {
                view->viewMapping->DrawLine({-80, y}, {-20, y});
            },
            view->viewMapping->PageRectToDevice({{-80, y}, {-20, y}}));
        Command step;
        view->viewers.Track(step);
    };
    view->viewers.BeginTracking();
    lineAt(10);
    EXPECT_NE(PixelAt({-50, 10}), 0xFFFFFFu);
    lineAt(50);
    EXPECT_EQ(PixelAt({-50, 10}), 0xFFFFFFu);
    EXPECT_NE(PixelAt({-50, 50}), 0xFFFFFFu);
    view->viewers.SetTrackingFeedback(nullptr, {});
    view->viewers.EndTracking();
    Wait();
    EXPECT_EQ(CountDifferences(before, Picture()), 0);
}

TEST_P(ObjectViewers, DrawWhatLiesUnderTheArtwork)
{
    view->viewers.SetDrawFeedback([&] { view->viewMapping->DrawLine({-40, 20}, {40, 20}); });
    view->FlushView();
    Wait();
    EXPECT_EQ(PixelAt({-20, 20}), 0u);
    EXPECT_EQ(PixelAt({15, 20}) == 0, GetParam() == kOutlines);
}

} // namespace
