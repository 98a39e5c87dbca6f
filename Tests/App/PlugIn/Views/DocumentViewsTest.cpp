/*
 * Checks how the wireframe and the vector preview paint and hit test in a document window. The
 * fixture adds a box and a sphere, both 100 wide, around x = -120 and x = 120; the tests change
 * the scene, scroll or drag, and then count ink or differing pixels around known points. Some
 * change objects without telling the view, so that old pixels left standing prove that a place was
 * not drawn again.
 */
#include "App/Art/Lists/PreparedArt.h"
#include "App/Commands/CommandProcessor.h"
#include "App/Commands/Notices.h"
#include "App/Commands/Transform/TransformCommands.h"
#include "App/PlugIn/Suites/Faces.h"
#include "App/PlugIn/Views/ViewSuites.h"
#include "App/Scene/Surfaces/Surface3D.h"
#include "App/Views/Feedback/MoveFeedback.h"
#include "Resources/MenuCommandId.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/PlugIn/Views/SceneViewFixture.h"
#include "Tests/App/Scene/SmallScenes.h"

namespace {

// Looks at the screen after each step.
class WatchedMove : public MoveFeedback {
public:
    // The look comes before this step's own work, so it sees what the step before left on the
    // screen. What the last step draws is not looked at, which is why the watched paths end with
    // one more point a pixel away from the stop that matters.
    bool Step(MouseTracker& tracker) override
    {
        afterStep();
        return MoveFeedback::Step(tracker);
    }

    std::function<void()> afterStep = [] {};
};

class BuiltInViews : public SceneViewFixture {
public:
    void SetUp() override
    {
        SceneViewFixture::SetUp();
        box = &Add(NewBox({-120, 100, 0}));
        sphere = &Add(NewSphere({120, 100, 0}));
    }

    void Move(WatchedMove& move, const std::vector<IntPoint>& path)
    {
        const IntPoint click = BeginDrag(path);
        move.StartInScene(*document->cameraMapping, click, 0, {});
        TrackWithFeedback(move, *document, click);
    }

    GObject *box = nullptr, *sphere = nullptr;
};

class EachBuiltInView : public BuiltInViews, public testing::WithParamInterface<int> {
public:
    void SetUp() override
    {
        BuiltInViews::SetUp();
        ChooseViewType(GetParam());
    }
};

INSTANTIATE_TEST_SUITE_P(Documents, EachBuiltInView, testing::Values(kViewNameWireframe, kViewNameVector));

TEST_P(EachBuiltInView, LeavesNoStalePixel)
{
    // The entries run in this order and build on one another: delete takes the sphere that was
    // selected two steps earlier, and undo brings it back. Each must alter the picture, or the
    // comparison with the pixels before it fails.
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"turn the camera",
         [&] {
             LookFrom({-26, 24});
         }},
        {"select", [&] { Select({box}); }},
        {"move",
         [&] {
             document->DoCommand(new MoveCommand(*document->scene, {30, -150, 0}));
         }},
        {"select another", [&] { Select({sphere}); }},
        {"scroll", [&] { document->ScrollTo(document->vBarHandle, 40, true); }},
        {"delete", [&] { document->DoCommand(document->NewClearCommand()); }},
        {"undo", [&] { document->commandProcessor->Undo(); }},
        {"change the lens",
         [&] {
             LookFrom({-26, 24}, 80);
         }},
        {"zoom", [&] { Choose(kMenuZoomIn); }},
        {"see the margins", [&] { Choose(kMenuZoomToFit); }},
        {"grow",
         [&] {
             screen->Resize({1200, 900}, false);
         }},
        {"deselect as a tool does", [&] { document->scene->DeselectAllAndRedraw(document->cameraMapping.get()); }},
    };
    for (const auto& [what, change] : changes) {
        const Pixels before = Shown();
        change();
        EXPECT_EQ(CountStalePixels(), 0) << what;
        EXPECT_TRUE(before != Shown()) << what;
        SavePicture(document->viewHandlers->ActiveName() + " " + what);
    }
    // A render that fails falls back to the wireframe, so without this check the preview's round
    // could pass on the wrong view.
    EXPECT_TRUE(document->IsViewType(GetParam()));
}

TEST_P(EachBuiltInView, ShowsADragAndNothingOfItAfterwards)
{
    Select({box});
    const Pixels before = Shown();
    std::vector<std::pair<bool, bool>> seen; // the box's outer edges at its two stops
    WatchedMove move;
    // With its centre at -120 the box has its left edge at -170; with its centre at -20 it has its
    // right edge at 30. One spot thus belongs to the first stop and the other to the second.
    move.afterStep = [&] { seen.push_back({CountInk({-170, -50}, 2) > 0, CountInk({30, -50}, 2) > 0}); };
    Move(move, {{-120, 100}, {-120, -50}, {-20, -50}, {-20, -51}});

    EXPECT_EQ(seen[seen.size() - 2], std::pair(true, false));
    EXPECT_EQ(seen.back(), std::pair(false, true));
    Wait();
    // The feedback alone moves nothing in the scene, as no command is run, so the old picture must
    // be back.
    EXPECT_EQ(CountDifferences(before, Shown()), 0);
}

TEST_P(EachBuiltInView, ScrollsUnderADragAndLeavesNothingBehind)
{
    Select({box});
    const int scrollBefore = document->scrollY;
    // Scene y counts upwards from the origin, so this is the height two pixels above the bottom of
    // the window. With the origin at 300 and the bottom at 600 it is -298, which is 598 from the
    // top.
    const int edge = InView({}).y - document->GetClientRect().bottom + 2;
    WatchedMove move;
    Move(move, {{-120, 100}, {-120, 0}, {-120, edge}, {-118, edge}, {-116, edge}, {-116, edge + 50}});
    EXPECT_GT(document->scrollY, scrollBefore);
    document->DoCommand(new MoveCommand(*document->scene, move.offset));
    EXPECT_EQ(CountStalePixels(), 0);
}

TEST_P(EachBuiltInView, FindsTheSurfaceUnderTheMouse)
{
    const bool isShaded = GetParam() == kViewNameVector;
    document->ScrollTo(document->hBarHandle, 30, true);
    // The first and third points are at an outline, which both views hit. The second is inside the
    // box, where the wireframe has no line and the preview finds a filled face.
    const struct {
        IntPoint point;
        GObject* object;
    } cases[] = {
        {{-170, 100}, box}, {{-110, 110}, isShaded ? box : nullptr}, {{120, 149}, sphere}, {{0, -100}, nullptr}};
    for (const auto& c : cases) {
        // Starts out as the box, so that a miss has to set it to null.
        BaseObject* hit = box;
        Vector3 hitPoint;
        EXPECT_EQ(document->viewHandlers->HitTest(InView(c.point), hit, hitPoint) != 0, c.object != nullptr)
            << c.point.x;
        EXPECT_EQ(hit ? static_cast<Surface3D*>(hit)->owner : nullptr, c.object) << c.point.x;
    }
}

TEST_F(BuiltInViews, TheWireframeDrawsOnlyWhatIsDraggedAndWhatHasChanged)
{
    Select({box});
    sphere->SetFlags(kObjectHidden); // behind the view's back: it goes once the scene is drawn there
    const int sphereInk = CountInk({120, 100}, 55);
    InvalidateRect(document->viewHandle, nullptr, true);
    Wait();
    EXPECT_EQ(CountInk({120, 100}, 55), sphereInk);

    int inkAtStart = -1, inkOnSphere = -1;
    WatchedMove move;
    // Overwritten at each look, so the last one counts: by then the box has passed over the sphere
    // and stands at 120, -100, clear of both places. The hidden sphere must still have its ink, as
    // the drag does not redraw the scene.
    move.afterStep = [&] {
        inkAtStart = CountInk({-120, 100}, 55);
        inkOnSphere = CountInk({120, 100}, 55);
    };
    Move(move, {{-120, 100}, {-120, 98}, {120, 100}, {120, -100}, {120, -101}});
    EXPECT_EQ(inkAtStart, 0);
    EXPECT_EQ(inkOnSphere, sphereInk);
}

TEST_F(BuiltInViews, EscGivesUpALongWireframeWhoseRestComesWithTheNextChange)
{
    const IntPoint place = {0, -100};
    // The box to look for is added after these 500, so that a drawing stopped by Esc has not
    // reached it.
    for (int i = 0; i < 500; ++i)
        document->scene->AddNewChild(NewBox({0, 100, 0}));
    document->scene->AddNewChild(NewBox({0, -100, 0}));
    document->FlushView();
    // Esc is queued for the present moment, so it is already waiting when UpdateWindow begins to
    // draw.
    screen->At(screen->Milliseconds()).Key("Esc");
    UpdateWindow(document->viewHandle);
    EXPECT_EQ(CountInk(place, 60), 0);
    Select({box});
    EXPECT_GT(CountInk(place, 60), 0);
}

// The marks move along, and are known where they have gone.
TEST_F(BuiltInViews, ThePreviewPaintsOnlyWhatHasScrolledIntoView)
{
    ChooseViewType(kViewNameVector);
    Select({box, sphere});
    const int inkBefore = CountInk({120, 100}, 55);
    for (Art* const face : *document->GetArtList()) // behind the view's back
        face->SetFlags(kArtHidden);
    for (const int step : {16, 7, -40})
        document->ScrollTo(document->vBarHandle, static_cast<int16_t>(step), true);
    // The faces are hidden, so drawing this place again would lose its ink. It stays because
    // scrolling shifts the old pixels and paints just the strip that came into view.
    EXPECT_EQ(CountInk({120, 100}, 55), inkBefore);

    for (Art* const face : *document->GetArtList())
        face->ClearFlags(kArtHidden);
    Select({box});
    EXPECT_EQ(CountStalePixels(), 0);
}

TEST_F(BuiltInViews, ThePreviewKnowsTheDepthOfWhatIsHitInPerspective)
{
    ChooseViewType(kViewNameVector);
    LookFrom({0, 0}, 35);
    for (const int x : {-120, 120}) {
        BaseObject* hit = nullptr;
        Vector3 hitPoint;
        ASSERT_TRUE(document->viewHandlers->HitTest(InView({x, 100}), hit, hitPoint));
        // Box and sphere both reach 50 towards the viewer from z = 0, so their fronts lie at -50.
        EXPECT_NEAR(document->GetCamera().ScreenToWorld(hitPoint).z, -50, 1.5) << x;
    }
}

TEST_F(BuiltInViews, ThePreviewTakesASolidUnderThePointBeforeItsNeighbour)
{
    GObject* const neighbour = &Add(NewBox({-20, 100, 0}));
    ChooseViewType(kViewNameVector);
    // The two boxes touch at -70. One pixel outside, at -171 and 31, still counts as a hit, but
    // that leeway must not let a box win at a point inside the other, as at -71 and -69.
    for (const auto& [x, solid] : {std::pair(-171, box), {-71, box}, {-69, neighbour}, {31, neighbour}}) {
        BaseObject* hit = nullptr;
        Vector3 hitPoint;
        ASSERT_TRUE(document->viewHandlers->HitTest(InView({x, 100}), hit, hitPoint)) << x;
        EXPECT_EQ(static_cast<Surface3D*>(hit)->owner, solid) << x;
    }
}

TEST_F(BuiltInViews, ThePreviewTakesALineHoweverItRuns)
{
    const struct {
        const char* line;
        IntPoint aside; // by a pixel
        int zooms;
    } cases[] = {
        {"-30 0 m 30 0 L", {0, 1}, 0},  {"0 -30 m 0 30 L", {1, 0}, 0}, {"-30 -30 m 30 30 L", {1, -1}, 0},
        {"-30 0 m 30 0 L", {0, 1}, -2}, {"-30 0 m 30 0 L", {0, 1}, 2},
    };
    PaintAttributeTable& paints = *document->scene->attributeTable;
    const int32_t thin = paints.AddFillStroke(ColorValue(), ColorValue::Gray(0), 1);
    for (const auto& c : cases) {
        // Takes away the box and the sphere too, and later the line of the case before, so that a
        // point can hit this line or nothing.
        document->scene->DeleteChildren();
        ArtPath* const line = NewPath(c.line);
        line->SetAttrIndex(&paints, thin, false);
        const std::unique_ptr<ArtList> drawn(NewArtList({line}));
        ArtGObject* const placed = new ArtGObject;
        // The release hands the prepared art to the placed object, which in turn goes to the
        // scene; the list is freed at the end of the round.
        placed->SetArt(PrepareArt(*drawn, paints).art.release());
        document->scene->AddChild(placed);
        document->DoCommand(new DocumentMarkCommand);
        ChooseViewType(kViewNameVector);
        for (int i = 0; i < std::abs(c.zooms); ++i)
            Choose(c.zooms < 0 ? kMenuZoomOut : kMenuZoomIn);
        Wait();
        // Steps go sideways from the line: one off still hits and six off does not, whichever way
        // the line runs and at each of the zooms.
        for (const auto& [steps, isHit] : {std::pair(-6, 0), {-1, 1}, {0, 1}, {1, 1}, {6, 0}}) {
            BaseObject* hit = nullptr;
            Vector3 hitPoint;
            const IntPoint place = {steps * c.aside.x, steps * c.aside.y};
            EXPECT_EQ(document->viewHandlers->HitTest(InView(place), hit, hitPoint), isHit)
                << c.line << ", zoomed " << c.zooms << ", aside " << steps;
        }
        Choose(kMenuZoomActual);
        ChooseViewType(kViewNameWireframe);
    }
}

TEST_F(BuiltInViews, ThePreviewDoesNotHitWhatWasDeletedSinceItsLastPaint)
{
    ChooseViewType(kViewNameVector);
    Select({box});
    document->DoCommand(document->NewClearCommand());
    BaseObject* hit = nullptr;
    Vector3 hitPoint;
    // The point lies inside the box, where the preview would find a face. No Wait comes between
    // the deletion and this test, so the hit test cannot rely on a new paint.
    EXPECT_FALSE(document->viewHandlers->HitTest(InView({-110, 110}), hit, hitPoint));
}

TEST_F(BuiltInViews, ThePreviewIsWholeAfterARenderThatWasPaintedOver)
{
    ChooseViewType(kViewNameVector);
    Select({box});
    kZVDefaultViewer.SetRenderProc(ToFace<ViewHandlerAdapter>(document->viewHandlers.get()),
                                   [](ZVView*, const ZVRect*) {
                                       // The lambda cannot capture, as it is passed as a plain
                                       // function, so it asks the application for the window. It
                                       // has the window painted in the middle of the render and
                                       // does the real work after that.
                                       DocumentWindow& window = *application->CurrentDocument();
                                       window.FlushView(); // as when a dialog goes
                                       UpdateWindow(window.viewHandle);
                                       return int32_t{RunDocumentOperation(window)};
                                   });
    document->DoCommand(new MoveCommand(*document->scene, {0, -20, 0}));
    Wait();
    // A reach of 2 covers 5 by 5 = 25 pixels, so the middle of the sphere must be filled without a
    // gap.
    EXPECT_EQ(CountInk({120, 100}, 2), 25);
}

TEST_F(BuiltInViews, ARenderThatFailsBringsBackTheWireframe)
{
    const Pixels wireframe = Shown();
    ChooseViewType(kViewNameVector);
    // A 0 from the render procedure counts as failure: the view type goes back, the artwork is
    // given up, and the picture must equal the one taken at the start.
    kZVDefaultViewer.SetRenderProc(ToFace<ViewHandlerAdapter>(document->viewHandlers.get()),
                                   [](ZVView*, const ZVRect*) { return 0; });
    document->DoCommand(new DocumentMarkCommand);
    Wait();
    EXPECT_TRUE(document->IsViewType(kViewNameWireframe));
    EXPECT_FALSE(document->artwork);
    EXPECT_EQ(CountDifferences(wireframe, Shown()), 0);
}

} // namespace
