/*
 * Plays mouse and keyboard on the objects palette and checks the scene or artwork behind it.
 * Points in the list come from At and MarkAt, which turn a row and a column into screen pixels;
 * Order then reads the rows back as one string. SetUp makes three named boxes, so rows and objects
 * have the same numbers until a group or an opened object puts rows in between. Tests that queue
 * several mouse steps on the screen need a Wait before the result can be read.
 */
#include "App/Dialog/Objects/ObjectsPalette.h"
#include "App/Art/Artwork.h"
#include "App/Dialog/Objects/ObjectEditHelper.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Resources/Dialogs/ObjectsItems.h"
#include "Resources/Dialogs/SolidsItems.h"
#include "Tests/App/Dialog/Solids/PaletteFixture.h"

namespace {

// Pixels from the left edge of the list. The header counts as row -1, so At reaches it with the
// same sum as the rows.
constexpr int32_t kEye = 7, kLock = 22, kTriangle = 39, kName = 56, kHeader = -1;
constexpr int kDontSave = 3;

class ObjectList : public PaletteFixture {
public:
    void SetUp() override
    {
        PaletteFixture::SetUp();
        for (const float x : {-120.f, 0.f, 120.f}) {
            AddBox({x, 0, 0});
            // The name follows from the position: -120 is Left, 0 is Middle and 120 is Right.
            Object(ObjectCount() - 1).SetName(x < 0 ? "Left" : x > 0 ? "Right" : "Middle");
        }
        OpenPalette(kMenuObjectsPalette, kObjectsPalette);
    }
    ObjectsPalette& List() { return *static_cast<ObjectsPalette*>(app->FindPalette(kObjectsPalette)); }
    // The marks stand in columns at the right edge, in the order of the editors, so the x is
    // counted back from the width of the list.
    PixelPoint MarkAt(ObjectEditor editor, int row)
    {
        const int32_t width = WindowRectOf(GetDlgItem(palette, kObjectsList)).Width();
        return At(width - (kObjectEditorCount - editor) * ObjectsPalette::kMarkWidth + 10, row);
    }
    // One dash per level and a space after each name, so a group's member reads "-Left ". The rows
    // of closed objects do not appear.
    std::string Order()
    {
        std::string names;
        for (const ObjectRow& row : ListRows(*Doc().scene, Listing::kExpandedRows))
            names += std::string(row.depth, '-') + GetObjectLabel(*row.object) + ' ';
        return names;
    }
    void AddExtrusion()
    {
        AddFlatArt("Tile", "0 0 m 40 0 L 40 40 L 0 0 L z");
        Choose(kMenuExtrudePalette);
        ClickItem(app->FindPalette(kExtrudePalette)->handle, kExtrudeApply);
        // The second choice hides the extrude palette again.
        Choose(kMenuExtrudePalette);
    }
    // An offset of 9 is the middle of a row. When dragging, 14 aims behind the row and 1 in front
    // of it.
    PixelPoint At(int32_t x, int row, int32_t offset = 9)
    {
        const PixelRect list = WindowRectOf(GetDlgItem(palette, kObjectsList));
        return {list.left + x, list.top + ObjectsPalette::kRowsTop + row * List().RowHeight() + offset};
    }
    void ScrollThroughMany(int lines)
    {
        // Thirty more boxes make the list longer than its window, so it can scroll. Each click on
        // the arrow at the bottom of the bar moves it by one line.
        for (int more = 0; more < 30; ++more)
            AddBox({0, 0, 0});
        const PixelRect bar = WindowRectOf(GetDlgItem(palette, kObjectsScrollBar));
        for (int line = 0; line < lines; ++line)
            Click({bar.left + 5, bar.bottom - 5});
    }
    void ClickWith(const char* key, PixelPoint at)
    {
        Hold(key);
        Click(at);
        LetGo(key);
    }
};

TEST_F(ObjectList, SelectsRowsRangesAndSurfaces)
{
    Click(At(kName, 0));
    EXPECT_EQ(ObjectEditHelper(Doc()).GetName(), "Left");
    ClickWith("Shift", At(kName, 2));
    EXPECT_EQ(ObjectEditHelper(Doc()).GetName(), "3 objects");
    // Takes the middle row out of the range again, which leaves two.
    ClickWith("Ctrl", At(kName, 1));
    EXPECT_FALSE(Object(1).IsSelected());
    EXPECT_EQ(ObjectEditHelper(Doc()).ListEntries().size(), 2u);
    // There are three rows, so row 5 is empty space, and a click there clears the selection.
    Click(At(kName, 5));
    EXPECT_FALSE(Doc().HasSelection());
    Click(At(kName, 1));
    Click(At(kTriangle, 1));
    // The three objects plus the six sides of the opened box.
    EXPECT_EQ(ListRows(*Doc().scene, Listing::kExpandedRows).size(), 9u);
    SavePicture("objects");
}

TEST_F(ObjectList, AClickCountsWhereItWasWhenThePointerHasMovedOn)
{
    // By the time the list handles the click, the pointer is over the eye in the header. If the
    // list asked for the present position, it would hide objects instead of selecting the middle
    // one.
    screen->Move(At(kName, 1)).Press().Release().Move(At(kEye, kHeader));
    Wait();
    EXPECT_EQ(ObjectEditHelper(Doc()).GetName(), "Middle");
    EXPECT_FALSE(Object(0).IsHidden());
}

TEST_F(ObjectList, OfSeveralSelectedRowsAClickLeavesOneAndADragMovesAll)
{
    Click(At(kName, 0));
    ClickWith("Shift", At(kName, 1));
    // Pressing on a row that is already selected must not drop the others yet, or the drag would
    // move just one. A plain click, as below, does reduce the selection to its row.
    HoldAndDrag(At(kName, 0), At(kName, 2, 14));
    EXPECT_EQ(Order(), "Right Left Middle ");
    EXPECT_EQ(ObjectEditHelper(Doc()).GetName(), "2 objects");
    Click(At(kName, 2));
    EXPECT_EQ(ObjectEditHelper(Doc()).GetName(), "Middle");
}

TEST_F(ObjectList, HidesAndLocksRowsAndAll)
{
    Click(At(kEye, 1));
    EXPECT_TRUE(Object(1).IsHidden() && !Object(0).IsHidden());
    Click(At(kEye, 1));
    EXPECT_FALSE(Object(1).IsHidden());
    Click(At(kLock, kHeader));
    EXPECT_TRUE(Object(0).IsLocked() && Object(1).IsLocked());
    // One undo takes back the locking of the whole list.
    Choose(kMenuUndo);
    EXPECT_FALSE(Object(0).IsLocked());
}

TEST_F(ObjectList, TheHeaderLooksOnlyAtTheTopLevelOfAScene)
{
    Choose(kMenuSelectAll);
    Choose(kMenuGroup);
    // Hides one member while the group itself stays visible. The header looks at the group alone,
    // finds nothing hidden and hides everything; had it looked at the members, it would have shown
    // them.
    Click(At(kEye, 2));
    Click(At(kEye, kHeader));
    EXPECT_TRUE(std::ranges::all_of(PartsOf(Object(0)), &BaseObject::IsHidden));
}

TEST_F(ObjectList, RenamesInPlace)
{
    DoubleClick(At(kName, 1));
    Type("Hub");
    Press("Enter");
    EXPECT_STREQ(Object(1).GetName(), "Hub");
    Choose(kMenuUndo);
    EXPECT_STREQ(Object(1).GetName(), "Middle");
}

TEST_F(ObjectList, AShortcutEntersTheNameAndLeavesTheKeysInIt)
{
    DoubleClick(At(kName, 1));
    Type("Hubs");
    // The shortcut enters "Hubs" but keeps the name open, so Backspace still works on the text and
    // Enter stores "Hub".
    Press("Ctrl++");
    EXPECT_STREQ(Object(1).GetName(), "Hubs");
    Press("Backspace");
    Press("Enter");
    EXPECT_EQ(Order(), "Left Hub Right ");
}

TEST_F(ObjectList, DragsARowBehindAnother)
{
    HoldAndDrag(At(kName, 0), At(kName, 2, 14));
    ASSERT_EQ(ObjectCount(), 3);
    EXPECT_STREQ(Object(2).GetName(), "Left");
}

TEST_F(ObjectList, EscGivesARenamingUp)
{
    DoubleClick(At(kName, 1));
    Type("Hub");
    Press("Esc");
    // Going to another row would take a name still being typed, so this shows that Esc really
    // ended it.
    Click(At(kName, 2));
    EXPECT_EQ(Order(), "Left Middle Right ");
}

TEST_F(ObjectList, ARowGoesToTheEndAlsoWhenAGroupIsLast)
{
    Click(At(kName, 1));
    ClickWith("Shift", At(kName, 2));
    Choose(kMenuGroup);
    ASSERT_EQ(Order().substr(0, 5), "Left ");
    // The group and its two members fill rows 1 to 3. Dropped below them, the row must go behind
    // the group and not into it.
    HoldAndDrag(At(kName, 0), At(kName, 5));
    EXPECT_EQ(Object(0).GetType(), kTypeGGroup);
    EXPECT_STREQ(Object(1).GetName(), "Left");
    Choose(kMenuUndo);
    EXPECT_STREQ(Object(0).GetName(), "Left");
}

TEST_F(ObjectList, AnObjectThatWasDraggedIsStillThatOfItsWindows)
{
    AddFlatArt("Tile", "0 0 m 40 0 L 40 40 L 0 0 L z");
    // The address is kept to prove that dragging moves the object itself, since a window refers to
    // it.
    Object3D* const tile = &Object(3);
    Doc().OpenObject(*tile);
    ObjectWindow* const window = Front();
    ASSERT_TRUE(window);
    // Drawing goes to the window in front, and the list shows the document in front, so both are
    // activated in turn.
    const auto drawAndApply = [&](const char* contour) {
        Activate(*window);
        Draw(contour);
        EXPECT_EQ(window->ApplyToDocument(), 0);
        Activate(Doc());
    };
    drawAndApply("0 0 m 0 90 L 40 40 L 0 0 L z");
    HoldAndDrag(At(kName, 3), At(kName, 0, 1));
    EXPECT_EQ(Order(), "Tile Left Middle Right ");
    EXPECT_EQ(&Object(0), tile);
    drawAndApply("0 0 m 0 190 L 40 40 L 0 0 L z");
    EXPECT_EQ(Order(), "Tile Left Middle Right ");
    // The second contour is 190 high, so the window still changes the object after its move.
    EXPECT_GT(tile->Bounds().max.y - tile->Bounds().min.y, 180);
    // Undoes the second drawing and the drag. The first drawing stays, and the window must still
    // show the same object.
    for (int step = 0; step < 2; ++step)
        Choose(kMenuUndo);
    EXPECT_EQ(Order(), "Left Middle Right Tile ");
    EXPECT_EQ(window->ShownObject(), tile);
}

TEST_F(ObjectList, ANameIsTakenWhenTheUserGoesElsewhere)
{
    DoubleClick(At(kName, 1));
    Type("Hub");
    Click(OnScreen({0, -200, 0}));
    EXPECT_EQ(Order(), "Left Hub Right ");
}

TEST_F(ObjectList, ADragShowsItsRectangleAndKeepsItsTargetBelowTheLastRow)
{
    // Counts the pixels that are not white in a square of 21 by 21; the mask leaves out the unused
    // top byte.
    const auto inkAround = [this](PixelPoint centre) {
        int count = 0;
        for (int32_t y = -10; y <= 10; ++y)
            for (int32_t x = -10; x <= 10; ++x)
                count += (screen->PixelAt({centre.x + x, centre.y + y}) & 0xFFFFFF) != 0xFFFFFF;
        return count;
    };
    // SetTimer takes a plain function, which cannot capture, so the lambda is reached through a
    // static. It refers to local variables, so the timer must be stopped before the test returns.
    static std::function<void()> look;
    // Both points are below the three rows, where the list is blank unless the drag rectangle is
    // drawn there.
    const PixelPoint passed = At(kName + 60, 4), end = At(kName + 60, 7);
    int inkPassed = -1, inkAtEnd = -1;
    look = [&] { inkPassed = inkAround(passed), inkAtEnd = inkAround(end); };
    // The pointer arrives at the end after about 500 ms and is held there until about 1500. The
    // timer looks at 1000, in the middle of the hold, and Wait lasts past the release.
    screen->Move(At(kName, 0)).Press().After(400).Move(At(kName, 2, 14)).After(50).Move(passed).After(50).Move(end);
    screen->After(1000).Release();
    const uintptr_t timer = SetTimer(nullptr, 0, 1000, [](WindowHandle, uint32_t, uintptr_t, uint32_t) { look(); });
    Wait(1600);
    KillTimer(nullptr, timer);
    // The rectangle has left no trace where it passed, is visible at its present place, and is
    // gone after the drop.
    EXPECT_EQ(inkPassed, 0);
    EXPECT_GT(inkAtEnd, 20);
    EXPECT_EQ(inkAround(end), 0);
    EXPECT_EQ(Order(), "Middle Right Left ");
}

TEST_F(ObjectList, ARowDroppedOnAGroupJoinsItAndWithAltACopyDoes)
{
    Click(At(kName, 0));
    ClickWith("Shift", At(kName, 1));
    Choose(kMenuGroup);
    const std::string before = Order();
    // The group may come before or after the single box. If it is first, its two members take rows
    // 1 and 2 and the single box is in row 3; otherwise that box is in row 0 and the group in row
    // 1.
    const int group = Object(0).GetType() == kTypeGGroup ? 0 : 1, single = group == 0 ? 3 : 0;
    HoldAndDrag(At(kName, single), At(kName, group));
    ASSERT_EQ(ObjectCount(), 1);
    EXPECT_EQ(PartsOf(Object(0)).size(), 3u);
    Choose(kMenuUndo);
    EXPECT_EQ(Order(), before);

    Hold("Alt");
    HoldAndDrag(At(kName, single), At(kName, group));
    LetGo("Alt");
    // With Alt the single box stays and its copy makes the third member.
    ASSERT_EQ(ObjectCount(), 2);
    EXPECT_EQ(PartsOf(Object(group)).size(), 3u);
}

TEST_F(ObjectList, AScrolledListKeepsItsFirstObjectAndItsSize)
{
    ScrollThroughMany(2);
    SelectOnly(&Object(0));
    // The deleted object was above the visible part. The list must move its start along with it,
    // so that "Right" stays in the first row.
    Choose(kMenuClear);
    Click(At(kName, 0));
    EXPECT_EQ(ObjectEditHelper(Doc()).GetName(), "Right");

    const int32_t height = WindowRectOf(palette).Height();
    const PixelPoint corner = MiddleOf(GetDlgItem(palette, kObjectsGrowBox));
    Drag(corner, {corner.x, corner.y + 100});
    End();
    Start();
    // After the restart the palette is a new window, so its handle is fetched again; the old one
    // belonged to the ended run.
    EXPECT_NEAR(WindowRectOf(List().handle).Height(), height + 100, 10);
}

TEST_F(ObjectList, StaysWhereItWasScrolledWhileALabelIsDrawn)
{
    ScrollThroughMany(5);
    for (const int row : {0, 2}) { // the first that is shown, which the label replaces, and another
        Click(At(kName, row));
        ASSERT_EQ(Selected(), std::to_string(5 + row));
        Choose(kMenuMapArtwork);
        ASSERT_TRUE(Front());
        // The list now shows the artwork and starts at its top. The document's own position must
        // come back when the window closes.
        EXPECT_EQ(List().FirstShownRow(), 0);
        Draw("0 0 m 30 0 L 30 30 L 0 0 L z");
        EXPECT_EQ(Front()->ApplyToDocument(), 0);
        Choose(kMenuClose);
        EXPECT_EQ(List().FirstShownRow(), 5);
    }
}

TEST_F(ObjectList, AMarkSelectsItsObjectAndADoubleClickOpensItsWindow)
{
    AddExtrusion();
    SelectOnly(nullptr);
    DoubleClick(MarkAt(kRevolveEditor, 3));
    EXPECT_EQ(Selected(), "") << "it has no such mark";
    Click(MarkAt(kExtrudeEditor, 3));
    EXPECT_EQ(Selected(), "3");

    Click(At(kLock, 3));
    // A locked object does not open its window; the next click unlocks it.
    DoubleClick(MarkAt(kExtrudeEditor, 3));
    EXPECT_FALSE(Front());
    Click(At(kLock, 3));
    Click(At(kTriangle, 3));
    SavePicture("objects-marks");
    DoubleClick(MarkAt(kExtrudeEditor, 3));
    ASSERT_TRUE(Front());
    EXPECT_EQ(Front()->WindowType(), kExtrudeProfileWindow);
}

TEST_F(ObjectList, ListsAndChangesTheArtOfAnObjectsWindow)
{
    Choose(kMenuNewArtwork);
    app->SelectPaletteTool(kRectangleTool, true);
    const PixelPoint middle = MiddleOf(Front()->handle);
    // The rectangles are 40 wide and 60 apart, so they do not touch and a drag starts on empty
    // ground.
    for (const int32_t x : {-150, -90, -30})
        HoldAndDrag({middle.x + x, middle.y}, {middle.x + x + 40, middle.y + 40});
    const std::vector<BaseObject*> art = PartsOf(*Front()->artwork);
    ASSERT_EQ(art.size(), 3u);

    Click(At(kName, 0));
    EXPECT_TRUE(art[0]->IsFullySelected() && !art[2]->IsSelected());
    HoldAndDrag(At(kName, 0), At(kName, 2, 14));
    const std::vector<BaseObject*> reordered = PartsOf(*Front()->artwork);
    ASSERT_EQ(reordered.size(), 3u);
    EXPECT_STREQ(reordered[2]->GetName(), "Path1");
    Click(At(kEye, 0));
    Click(At(kLock, 1));
    // After the drag the rows hold the second, third and first path, so the eye in row 0 belongs
    // to art[1] and the lock in row 1 to art[2].
    EXPECT_TRUE(art[1]->IsHidden() && art[2]->IsLocked() && !art[1]->IsLocked() && !art[2]->IsHidden());
    SavePicture("objects-art");
    // Something is hidden at the top level, so this click shows everything; the lock works in the
    // same way.
    Click(At(kEye, kHeader));
    Click(At(kLock, kHeader));
    EXPECT_FALSE(art[1]->IsHidden() || art[2]->IsLocked());
    DoubleClick(At(kName, 2));
    Type("Door");
    Press("Enter");
    EXPECT_STREQ(reordered[2]->GetName(), "Door");
    EXPECT_EQ(Order(), "Left Middle Right ");
}

TEST_F(ObjectList, TheInfoBoxOffersTheSelectedObjectsAndThenTheirWindows)
{
    const auto chooseFromTop = [this](int entry) {
        // The keys are queued together with the click, because the open menu has to receive them
        // while it waits for a choice. Nothing is played before Wait.
        screen->Click(MiddleOf(Doc().infoHandle));
        for (int step = 0; step < entry; ++step)
            screen->After(20).Key("Down");
        screen->After(20).Key("Enter");
        Wait(1000);
    };
    AddExtrusion();
    Choose(kMenuSelectAll);
    // Object 3 is the first entry, so the second is object 2.
    chooseFromTop(2);
    EXPECT_EQ(Selected(), "2") << "the last object is listed first";
    SelectOnly(&Object(3));
    // With one object selected the entries are its windows: the second is the extrude palette, the
    // first the profile window.
    chooseFromTop(2);
    EXPECT_TRUE(app->FindPalette(kExtrudePalette)->IsVisible());
    chooseFromTop(1);
    ASSERT_TRUE(Front());
    EXPECT_EQ(Front()->WindowType(), kExtrudeProfileWindow);
}

TEST_F(ObjectList, AGroupsRowsStandBelowIt)
{
    Choose(kMenuSelectAll);
    Choose(kMenuGroup);
    // Row 0 is the group, so row 2 is its second member.
    Click(At(kEye, 2));
    const std::vector<BaseObject*> members = PartsOf(Object(0));
    EXPECT_TRUE(members[1]->IsHidden() && !members[0]->IsHidden());
    Click(At(kTriangle, 0));
    EXPECT_EQ(ListRows(*Doc().scene, Listing::kExpandedRows).size(), 1u);
}

TEST_F(ObjectList, ForgetsTheRangeAndTheRenamingOfADocumentThatCloses)
{
    // Leaves two things open when the document closes: the row where a Shift range would begin and
    // an unfinished name.
    Click(At(kName, 0));
    DoubleClick(At(kName, 1));
    Type("Hub");
    AnswerAlert(kDontSave);
    Choose(kMenuClose);
    // A click with no document must not leave a starting row behind either.
    Click(At(kName, 0));
    Choose(kMenuNew);
    AddBox({0, 0, 0});
    AddBox({100, 0, 0});
    ClickWith("Shift", At(kName, 1));
    // A remembered starting row would have selected both boxes, "0" as well as "1".
    EXPECT_EQ(Selected(), "1");
    EXPECT_STRNE(Object(1).GetName(), "Hub");
}

} // namespace
