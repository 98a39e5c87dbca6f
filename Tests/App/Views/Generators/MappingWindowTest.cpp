/*
 * Tests drawing on the surfaces of solids through the mapping window. The usual path is a round
 * trip: surfaces of the first object are selected, the window is opened from the menu, something
 * is drawn, closing applies it, and a second opening shows whether it came back in place. Further
 * tests change the solid in between, by scaling, rebuilding, replacing or undoing, and check that
 * the window and its artwork follow the right surface. The helpers work on the window in front and
 * on object 0, so the order in which windows are opened and closed matters.
 */
#include "App/Views/Generators/MappingWindow.h"

#include "App/Art/Picture/RasterArt.h"
#include "App/Art/SelectObjectCommand.h"
#include "App/Commands/CommandProcessor.h"
#include "App/Commands/Notices.h"
#include "App/Commands/Solids/ExtrudeCommand.h"
#include "App/Commands/Transform/TransformCommands.h"
#include "App/Commands/Workspace.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Surfaces/FlatSurface.h"
#include "App/System/AllocationFault.h"
#include "Resources/StringIds.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Scene/SmallScenes.h"
#include "Tests/App/Views/Artwork/ObjectWindowFixture.h"

namespace {

class MappedArtwork : public ObjectWindowFixture {
public:
    // The cast is unchecked: a mapping window has to be in front.
    MappingWindow& Mapper() { return static_cast<MappingWindow&>(Front()); }
    Surface3D& Surface(int index) { return *static_cast<GObject&>(Object(0)).surfaces[index]; }

    // Marks exactly the given surfaces of object 0 and opens their artwork. It can be called while
    // a mapping window is still open, which is why the document is selected first, and the old
    // selection is cleared so that earlier indexes do not add up.
    void MapSurfaces(std::initializer_list<int> indexes)
    {
        Doc().Select();
        Doc().scene->Select(0, 0);
        for (const int index : indexes) {
            Surface(index).Select(1, 0);
            Surface(index).ChildSelectionChanged(kModeToggleSurface, nullptr);
        }
        Doc().DoCommand(new SelectCommand);
        Choose(kMenuMapArtwork);
    }

    void ApplyAndWiden() // to twice its width
    {
        // The answer is laid ready before the command that asks the question.
        AnswerAlert(kAlertYes);
        Choose(kMenuClose);
        Matrix4 wider;
        wider.Scale(2, 1, 1);
        Doc().DoCommand(new ScaleCommand(Doc().GetCommandTarget(), wider));
    }

    // Makes a new solid when old is null and replaces old otherwise. The tests pass a null profile
    // with an old object when only the caps are to change.
    void Extrude(Object3D* old, std::unique_ptr<ArtList> profile, bool hasCaps = true)
    {
        auto settings = std::make_unique<RefExtension>(hasCaps);
        settings->depth = 40;
        ReplaceObjectCommand::Request request = {&Doc(), *Doc().scene,       *Doc().cameraMapping,
                                                 old,    std::move(profile), "x"};
        Doc().DoCommand(new ExtrudeCommand(std::move(request), std::move(settings), nullptr));
    }

    // Object 0 must be a group. A solid with a single letter is not one, and is reached as
    // Object(0) itself.
    GObject& Letter(int index) { return static_cast<GObject&>(*AsGroup(&Object(0))->children[index]); }

    // Leaves the mapping window in front with a square of 40 in it that has not been applied.
    void DrawOn(Surface3D& surface)
    {
        Doc().Select();
        Doc().DoCommand(Doc().NewDeselectCommand());
        Doc().DoCommand(new SelectObjectCommand(&surface, kModeToggleSurface, SelectObjectCommand::kSelect));
        Choose(kMenuMapArtwork);
        Draw(kRectangleTool, {-20, 20}, {20, -20});
    }

    // The ellipse is off centre in both directions, from -30 to 10 across and from -25 to 20 up,
    // so a mirrored, turned or shifted picture would give another extent.
    void ExpectArtToComeBackInPlace(std::initializer_list<int> indexes, const char* picture)
    {
        MapSurfaces(indexes);
        ASSERT_EQ(Mapper().state, MappingWindow::kUsable);
        Draw(kEllipseTool, {-30, 20}, {10, -25});
        SavePicture(picture);
        AnswerAlert(kAlertYes);
        Choose(kMenuClose);
        MapSurfaces(indexes);
        EXPECT_EQ(Extent(), "-30 -25 10 20");
    }
};

TEST_F(MappedArtwork, LiesOnAFaceWhereItWasDrawn)
{
    AddBox({0, 0, 0}, {120, 80, 100});
    ExpectArtToComeBackInPlace({2}, "mapping-face");
    // Face 2 now has a picture of its own, so the six faces are not shown as one surface. Two
    // faces out of six give a different state, with a message in the window.
    MapSurfaces({0, 1, 2, 3, 4, 5});
    EXPECT_EQ(Mapper().state, MappingWindow::kMappedByFaces);
    MapSurfaces({0, 1});
    EXPECT_EQ(Mapper().state, MappingWindow::kSeveralSurfaces);
    SavePicture("mapping-message");
}

TEST_F(MappedArtwork, OpensWithinTheFrameHoweverLongTheSurfaceIs)
{
    AddBox({0, 0, 0}, {900, 80, 100});
    // A maximized MDI child passes that state on to the next one that becomes active, and then the
    // size the window chooses for itself would not show.
    ShowWindow(Doc().handle, SW_RESTORE);
    MapSurfaces({0, 1, 2, 3, 4, 5});
    const PixelRect frame = WindowRectOf(app->mdiClient), window = WindowRectOf(Mapper().handle);
    EXPECT_GT(window.Width(), frame.Width() / 2);
    EXPECT_TRUE(frame.Contains(window));
}

TEST_F(MappedArtwork, LiesAroundABoxWhereItWasDrawn)
{
    AddBox({0, 0, 0}, {120, 80, 100});
    ExpectArtToComeBackInPlace({0, 1, 2, 3, 4, 5}, "mapping-box");
    // One face is selected, but its picture belongs to all six together, and the window says so.
    MapSurfaces({1});
    EXPECT_EQ(Mapper().state, MappingWindow::kMappedAsOne);
}

TEST_F(MappedArtwork, StaysOnItsFaceOfABoxThatIsStretched)
{
    AddBox({0, 0, 0}, {100, 100, 100});
    MapSurfaces({0, 1, 2, 3, 4, 5});
    Draw(kRectangleTool, {-90, 40}, {-10, -40});
    ApplyAndWiden();
    MapSurfaces({0, 1, 2, 3, 4, 5});
    // Doubling the width takes -90 to -180 and -10 to -20; the height stays. The rectangle keeps
    // its share of the face instead of its old distances.
    EXPECT_EQ(Extent(), "-180 -40 -20 40");
}

TEST_F(MappedArtwork, DoesNotCreepAroundABoxHoweverOftenItIsApplied)
{
    AddBox({}, {120, 80, 1000});
    MapSurfaces({0, 1, 2, 3, 4, 5});
    Draw(kEllipseTool, {-90, 20}, {70, -25});
    Rect2D applied[10];
    for (Rect2D& bounds : applied) {
        // Nothing was edited since the window was opened, so it is marked as changed to make
        // closing apply the artwork again.
        Front().SetChanged();
        AnswerAlert(kAlertYes);
        Choose(kMenuClose);
        // Read from the surface between closing and opening, so each entry is the result of one
        // more round trip. The comparison at the end is exact, because a rounding error of any
        // size would add up with each round.
        Surface(0).GetArtB(0)->GetBounds(bounds, false, nullptr);
        MapSurfaces({0, 1, 2, 3, 4, 5});
    }
    EXPECT_EQ(applied[9], applied[0]) << "to the last bit";
}

// It is laid out again when the document is opened.
TEST_F(MappedArtwork, TextAroundACornerLooksTheSameWhenItIsOpenedAgain)
{
    AddBox({}, {100, 100, 100});
    MapSurfaces({0, 1, 2, 3, 4, 5});
    Use(kTextTool);
    ClickAt({-25, 5});
    Type("Corner");
    Use(kSelectionTool);
    ApplyAndWiden();
    MapSurfaces({0, 1, 2, 3, 4, 5});
    // Applied once more after the stretch, so that the letters on the surface are those laid out
    // for the wider box before they are compared with what the file gives back.
    Front().SetChanged();
    AnswerAlert(kAlertYes);
    Choose(kMenuClose);
    // Collects a corner of each letter's outline from the text on surface 0. It looks the object
    // up at each call, since the document is another one after opening.
    const auto letters = [this] {
        std::vector<Point2D> corners;
        for (Art* letter : AsInnerContainer((*Surface(0).GetArtB(0))[0])->children)
            corners.push_back(letter->ExactBounds().MinCorner());
        return corners;
    };
    const std::vector<Point2D> shown = letters();
    SaveAs("corner.vsc");
    Choose(kMenuClose);
    Open("corner.vsc");
    const std::vector<Point2D> read = letters();
    // Stops here on a difference, for the loop below uses one index for both lists.
    ASSERT_EQ(read.size(), shown.size());
    for (size_t i = 0; i < shown.size(); i++)
        EXPECT_LT((read[i] - shown[i]).Length(), 0.01f) << "letter " << i;
}

// A frame of 4 points, whose outlines reach as far on the solid before it is applied again and after. The window of a
// front shows it in its first size.
TEST_F(MappedArtwork, KeepsItsStrokesWhenItsSolidWasScaledAndItIsEdited)
{
    // The solid grows by 2.5: the square's reach of 20 becomes 50 and its line of 4 becomes 10.
    // For the front both stay at 20 and 4.
    const struct {
        const char* what;
        std::function<void()> add;
        const char* extent;
        float lineWidth;
    } cases[] = {
        {"a side", [this] { AddBox(Vector3()); }, "-50 -50 50 50", 10},
        {"a ball", [this] { AddSphere(Vector3()); }, "-50 -50 50 50", 10},
        {"a front", [this] { Extrude(nullptr, std::unique_ptr<ArtList>(NewArtList({NewSquare(0, 0, 80)}))); },
         "-20 -20 20 20", 4},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        c.add();
        MapSurfaces({0});
        // The line width is read through this reference again after the window has closed and
        // another has opened, which relies on the table outliving the window.
        PaintAttributeTable& paint = *Front().GetArtworkAttributes();
        paint.currentIndex = paint.AddFillStroke(ColorValue(), ColorValue::Gray(0), 4);
        Draw(kRectangleTool, {-20, 20}, {20, -20});
        Front().artwork->AppendChild(NewBlankPicture({-5, -5, 5, 5}));
        AnswerAlert(kAlertYes);
        Choose(kMenuClose);
        Matrix4 larger;
        larger.Scale(2.5, 2.5, 2.5);
        Doc().DoCommand(new ScaleCommand(Doc().GetCommandTarget(), larger));
        const auto shown = [this] {
            Rect2D bounds;
            Surface(0).GetArtB(0)->GetBounds(bounds, false, nullptr);
            const Point2D scale = Surface(0).GetMapScale(); // the units of flat art are those of its last drawing
            return Point2D((bounds.x1 - bounds.x0) * scale.x, (bounds.y1 - bounds.y0) * scale.y);
        };
        const Point2D before = shown();

        MapSurfaces({0});
        EXPECT_EQ(Extent(), c.extent);
        EXPECT_FLOAT_EQ(paint[Items()[0]->GetAttrIndex()].lineWidth, c.lineWidth);
        EXPECT_FALSE(Items()[1]->flags & kArtPainted) << "a picture gets no line";
        Front().SetChanged();
        AnswerAlert(kAlertYes);
        Choose(kMenuClose);
        // Applying the artwork with its wider line must leave the size on the solid as it was; a
        // line scaled twice or not at all would change the bounds.
        EXPECT_LT((shown() - before).Length(), 0.001);
        // The solid is removed so that Object(0) is the new one in the next case.
        Doc().Select();
        Choose(kMenuSelectAll);
        Choose(kMenuClear);
    }
}

TEST_F(MappedArtwork, LiesOnACurvedSurfaceWhereItWasDrawn)
{
    AddSphere({0, 0, 0});
    ExpectArtToComeBackInPlace({0}, "mapping-sphere");
}

TEST_F(MappedArtwork, ShowsInThePreviewUntilItIsUndone)
{
    Use(kCylinderTool);
    HoldAndDrag(OnScreen({-50, 50, 0}), OnScreen({50, -50, 0}));
    Use(kSelectionTool);
    Choose(kMenuOffAxisView);
    ChooseViewType(kViewNameVector);
    // Selection marks would count as differing pixels, so everything is deselected before each
    // picture that is compared.
    Choose(kMenuDeselectAll);
    const std::vector<uint32_t> bare = ViewPixels();
    const auto& surfaces = static_cast<GObject&>(Object(0)).surfaces;
    // The curved side is found by its kind, which spares the test from knowing its place among the
    // surfaces.
    MapSurfaces({static_cast<int>(std::ranges::find_if(surfaces, &Surface3D::IsPatchMesh) - surfaces.begin())});
    PaintAttributeTable& paint = *Front().GetArtworkAttributes();
    paint.currentIndex = paint.AddForColor(ColorValue::Process(0, 1, 1, 0));
    Draw(kRectangleTool, {-140, 15}, {140, -15});
    SavePicture("mapping-cylinder");
    AnswerAlert(kAlertYes);
    Choose(kMenuClose);
    Choose(kMenuDeselectAll);
    SavePicture("mapping-preview");
    EXPECT_GT(PixelsUnlike(bare), 500);
    Choose(kMenuUndo);
    Choose(kMenuDeselectAll);
    // One undo takes the whole mapping away, and the view matches the bare one pixel for pixel.
    EXPECT_EQ(PixelsUnlike(bare), 0);
}

TEST_F(MappedArtwork, FollowsItsObjectToTheOneThatReplacesIt)
{
    AddBox({0, 0, 0});
    AddBox({200, 0, 0}, {60, 60, 60});
    MapSurfaces({2});
    Draw(kRectangleTool, {-20, 20}, {20, -20});
    // The window was opened for the first box and holds a rectangle that is not applied. Once it
    // is retargeted, applying it must fill the same surface of the second box and leave the first
    // bare.
    workspace->RetargetObjectWindows(&Doc(), Object(0), Object(1));
    ASSERT_EQ(Mapper().ApplyToDocument(), 0);
    EXPECT_FALSE(Surface(2).GetArtB(0));
    EXPECT_TRUE(static_cast<GObject&>(Object(1)).surfaces[2]->GetArtB(0));
}

TEST_F(MappedArtwork, IsNotLostBeforeItIsApplied)
{
    AddBox({0, 0, 0});
    MapSurfaces({0});
    Draw(kRectangleTool, {-20, 20}, {20, -20});
    // Refreshing must not fill the window from the surface, which has no artwork yet.
    app->RefreshMappingWindows(&Doc());
    EXPECT_EQ(Items().Count(), 1);
    // No answer is laid ready: turning the window to another surface applies the rectangle to
    // surface 0 without a question, then shows surface 1, which is empty.
    MapSurfaces({1});
    EXPECT_TRUE(Surface(0).GetArtB(0));
    EXPECT_TRUE(Items().IsEmpty());
    // This key goes back to the surface before, and its artwork is loaded again.
    Type("[");
    EXPECT_EQ(Mapper().surface, &Surface(0));
    EXPECT_EQ(Items().Count(), 1);
}

TEST_F(MappedArtwork, IsNotLostWhenItsLetterIsBuiltAgainOrThatIsUndone)
{
    Extrude(nullptr, std::unique_ptr<ArtList>(NewArtList({NewSquare(0, 0, 50), NewSquare(80, 0, 50)})), false);
    // Looks the surface up at each call, since a rebuilt solid has other surfaces and a kept
    // pointer would be stale.
    const auto wall = [this](int number) { return Letter(1).surfaces[number]; };
    DrawOn(*wall(1));

    Extrude(&Object(0), nullptr);
    // The caps take the numbers 0 and 1, so what was wall 1 is now wall 3. Undo and redo have to
    // move the window to and fro in the same way.
    EXPECT_EQ(Mapper().surface, wall(3)) << "two caps have come before it";
    Doc().commandProcessor->Undo();
    EXPECT_EQ(Mapper().surface, wall(1));
    Doc().commandProcessor->Redo();
    EXPECT_EQ(Items().Count(), 1);
    // Both squares change in size and the second in place as well, so the window can only go by
    // the letter's position in the list. The drawing, still not applied, moves along.
    Extrude(&Object(0), std::unique_ptr<ArtList>(NewArtList({NewSquare(0, 0, 30), NewSquare(60, 0, 40)})));
    EXPECT_EQ(Items().Count(), 1) << "it is for the letter that has taken the place";
    ASSERT_EQ(Mapper().ApplyToDocument(), 0);
    EXPECT_TRUE(wall(3)->GetArtB(0));
}

TEST_F(MappedArtwork, StaysWithItsOwnLetterWhenOthersComeOrGo)
{
    Extrude(nullptr, std::unique_ptr<ArtList>(NewArtList({NewSquare(0, 0, 50), NewSquare(80, 0, 40)})));
    DrawOn(*Letter(0).surfaces[2]);
    DrawOn(*Letter(1).surfaces[3]);
    // The window of the second letter. It stays the same window through all that follows, and only
    // its object changes.
    ObjectWindow* const label = &Front();

    // The square that is left has the place of the first letter but the size of the second, 40.
    // The second letter's window is the one that gets it.
    Extrude(&Object(0), std::unique_ptr<ArtList>(NewArtList({NewSquare(0, 0, 40)})));
    EXPECT_EQ(label->object, &Object(0)) << "the only one left";
    EXPECT_EQ(app->FindObjectWindow(&Object(0), kMappingWindow), label);
    Doc().commandProcessor->Undo();
    EXPECT_EQ(label->object, &Letter(1));
    Doc().commandProcessor->Redo();
    // The square of 40 comes first now and a square of 50 second, so the window goes to letter 0
    // although its drawing began on letter 1.
    Extrude(&Object(0), std::unique_ptr<ArtList>(NewArtList({NewSquare(0, 0, 40), NewSquare(60, 0, 50)})));
    EXPECT_EQ(label->object, &Letter(0));
    Doc().commandProcessor->Undo();
    EXPECT_EQ(label->object, &Object(0));
    EXPECT_EQ(label->artwork->children.Count(), 1);
}

TEST_F(MappedArtwork, OnlyASurfaceThatIsSeenFromBothSidesIsReversed)
{
    AddBox({0, 0, 0}, {120, 80, 100});
    MapSurfaces({2});
    // The command is offered only once the face carries the double-sided flag, which is set
    // directly below.
    EXPECT_FALSE(CanChoose(kMenuReverseSurface));

    FlatSurface& face = static_cast<FlatSurface&>(Surface(2));
    const Vector3 normal = face.GetNormal();
    face.flags |= kSurfaceDoubleSided;
    Draw(kRectangleTool, {-30, 20}, {10, -25});
    Choose(kMenuReverseSurface);
    EXPECT_EQ(face.GetNormal(), -normal);
    EXPECT_EQ(StalePixelsInFront(), 0);
    ASSERT_EQ(Mapper().ApplyToDocument(), 0);
    // The window is filled from the surface again, so the extent shows that the artwork survived
    // the turned normal without being mirrored.
    Mapper().Fill();
    EXPECT_EQ(Extent(), "-30 -25 10 20");
}

TEST_F(MappedArtwork, StaysInItsWindowWhenApplyingFails)
{
    AddBox({0, 0, 0}, {120, 80, 100});
    MapSurfaces({2});
    Draw(kEllipseTool, {-30, 20}, {10, -25});
    int successes = 0;
    // Each round lets one more allocation succeed before one fails, until applying gets through
    // without meeting the failure and answers 0. After a failed round the surface must be bare,
    // the window still changed and its drawing whole, or the next round would start from something
    // else.
    for (int answer = 1; answer != 0; ++successes) {
        AnswerAlert(kAlertYes);
        {
            // The inner block ends the fault before the checks, which may allocate themselves.
            const AllocationFault fault(successes, 1);
            answer = Front().ApplyToDocument();
        }
        // A round that fails before the question leaves its answer unused, and it must not be
        // there for a later one.
        ForgetAnswers();
        const ArtList* const mapped = Surface(2).GetArtB(0);
        ASSERT_EQ(mapped && !mapped->IsEmpty(), answer == 0) << successes;
        ASSERT_EQ(Front().IsDirty(), answer != 0) << successes;
        ASSERT_EQ(Extent(), "-30 -25 10 20");
    }
    // Shows that the fault really struck at several places and the loop did not end at once.
    EXPECT_GT(successes, 5);
}

TEST_F(MappedArtwork, ADrawingWithoutItsOutlinesOutlivesAnUndoInTheDocument)
{
    AddBox({});
    MapSurfaces({0});
    MappingWindow& window = Mapper();
    Draw(kEllipseTool, {-30, 20}, {10, -25});
    ASSERT_EQ(window.ApplyToDocument(), 0);
    Draw(kEllipseTool, {-10, 20}, {30, -25});
    window.state = MappingWindow::kNoMemory; // as when the box was built anew, and there was none for them
    Doc().Select();
    Wait();
    Choose(kMenuUndo);
    // Undoing in the document takes the applied ellipse off the box, but the window keeps it along
    // with the later one and counts as changed, so neither is lost.
    EXPECT_EQ(window.artwork->children.Count(), 2);
    EXPECT_TRUE(window.IsDirty());
}

} // namespace
