/*
 * Tests what becomes of artwork that is drawn in an object's window and not yet applied, while the
 * document deletes, undoes, redoes or repaints that object. DrawInNewWindow() leaves two applied
 * shapes and a third that the document lacks. GoToDocument() makes the document current, so that
 * menu commands act on its history and not on the window's, and ExpectWork() checks that the
 * window still holds its shapes. The last two tests do the same with a label on a solid and with
 * an extruded outline.
 */
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Dialog/Paint/MaterialEdit.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/Scene/Objects/GObject.h"
#include "Resources/Dialogs/SolidsItems.h"
#include "Tests/App/Views/Artwork/ObjectWindowFixture.h"

namespace {

constexpr int kDontApply = 3; // of the question about changes

// What is drawn in the window of an object, while the document goes its own way.
class UnappliedArt : public ObjectWindowFixture {
public:
    // Two squares are applied, and an ellipse has been drawn since.
    ObjectWindow& DrawInNewWindow()
    {
        OpenNewArtwork();
        Draw(kRectangleTool, {-40, 20}, {0, -20});
        Draw(kRectangleTool, {10, 20}, {40, -20});
        EXPECT_EQ(Front().ApplyToDocument(), 0);
        Draw(kEllipseTool, {60, 20}, {90, -20});
        return Front();
    }

    // A failed ASSERT ends this helper alone, and the calling test goes on.
    void GoToDocument()
    {
        Doc().Select();
        Wait();
        ASSERT_EQ(app->currentWindow, &Doc());
    }

    // The window must be found in the list before anything in it is read, as the reference may
    // dangle once it is closed.
    void ExpectWork(ObjectWindow& window, int items, const std::string& when)
    {
        ASSERT_TRUE(app->IsListed(&window)) << when;
        EXPECT_EQ(window.artwork->children.Count(), items) << when;
        EXPECT_TRUE(window.IsDirty()) << when;
    }

    void PressInPalette(int16_t menuItem, int index, int item)
    {
        Choose(menuItem);
        ClickItem(app->FindPalette(index)->handle, item);
        Choose(menuItem);
    }
};

TEST_F(UnappliedArt, OutlivesItsObjectWhateverTakesThatAway)
{
    const struct {
        const char* what;
        int16_t command;
        int16_t back;
    } cases[] = {
        {"deleting", kMenuClear, kMenuUndo},
        {"cutting", kMenuCut, kMenuUndo},
        {"ungrouping", kMenuUngroup, kMenuUndo},
        {"undoing the Apply that made it", kMenuUndo, kMenuRedo},
    };
    ObjectWindow& window = DrawInNewWindow();
    // Each row brings the object back before the next one starts. The last row depends on that:
    // with the first three commands undone, the Apply is what Undo takes next.
    for (const auto& c : cases) {
        GoToDocument();
        Choose(c.command);
        ExpectWork(window, 3, c.what);
        EXPECT_FALSE(window.object) << c.what;
        Choose(c.back);
        ExpectWork(window, 3, std::string(c.what) + ", and back");
        EXPECT_EQ(window.object, &Object(0)) << c.what;
    }
    Choose(kMenuClear);
    EXPECT_EQ(window.ApplyToDocument(), 0);
    ASSERT_EQ(ObjectCount(), 1);
    EXPECT_EQ(window.object, &Object(0)) << "a new one";
    EXPECT_FALSE(window.IsDirty());
    // The Apply has made a new object and left the window clean, and a clean window closes along
    // with its object.
    Choose(kMenuClear);
    EXPECT_FALSE(app->IsListed(&window)) << "it had nothing to lose";
}

TEST_F(UnappliedArt, IsNotTakenUpByAnObjectThatComesLater)
{
    ObjectWindow& window = DrawInNewWindow();
    GoToDocument();
    // Undo takes the object away in the first round and a box in the later ones, so the rounds end
    // with 2, 3 and 4 boxes. A box that Redo brings back must not be linked to the window either.
    for (int later = 0; later < 3; ++later) {
        Choose(kMenuUndo);
        AddBox({});
        AddBox({});
        Choose(kMenuUndo);
        Choose(kMenuRedo);
        EXPECT_FALSE(window.object);
    }
}

TEST_F(UnappliedArt, IsWhatTheDocumentHasUndone)
{
    ObjectWindow& window = DrawInNewWindow();
    window.ApplyToDocument();
    const std::string applied = Describe(Object(0).Bounds());
    GoToDocument();
    // Two Applies are on the document's history, of two shapes and of three. The first Undo leaves
    // an object with two, the second removes it, and the window keeps three throughout.
    Choose(kMenuUndo);
    ExpectWork(window, 3, "undone");
    Choose(kMenuUndo);
    ExpectWork(window, 3, "the first undone too");
    Choose(kMenuRedo);
    ExpectWork(window, 3, "the first redone");
    Choose(kMenuRedo);
    EXPECT_FALSE(window.IsDirty()) << "the document has all of it";
    Choose(kMenuUndo);
    EXPECT_NE(Describe(Object(0).Bounds()), applied);
    EXPECT_EQ(window.ApplyToDocument(), 0);
    EXPECT_EQ(Describe(Object(0).Bounds()), applied);

    Choose(kMenuUndo);
    // The answer is set before the call that asks the question. The ellipse is dropped with the
    // window, so editing again shows the two shapes that the document has left.
    AnswerAlert(kDontApply);
    app->CloseWindow(&window);
    Choose(kMenuEditArtwork);
    ASSERT_EQ(Items().Count(), 2);
    GoToDocument();
    Choose(kMenuRedo);
    Choose(kMenuEditArtwork);
    EXPECT_EQ(Items().Count(), 3) << "a window in which nothing was drawn follows";
    EXPECT_FALSE(Front().IsDirty());
}

TEST_F(UnappliedArt, TakesThePaintThatItsObjectGetsInTheDocument)
{
    PaintAttributeTable& table = *Doc().scene->attributeTable;
    table.currentIndex = table.AddForColor(ColorValue::Process(0.1f, 0, 0, 0)); // without a stroke
    const auto paint = [&](float cyan) {
        GoToDocument();
        IntList indexes;
        ASSERT_EQ(Doc().scene->CollectAttrIndexes(indexes, true), 0);
        MaterialEdit edit(table, indexes);
        edit.SetColor(kFillSlot, ColorValue::Process(cyan, 0, 0, 0));
        Doc().DoCommand(edit.NewCommand(*Doc().scene, table));
    };
    // Lists the cyan of each fill, cut after one decimal: 0.5 is written as 0.500000 and kept as
    // 0.5.
    const auto colors = [&table](const ArtList& art) {
        std::string text;
        for (const Art* const item : art)
            text += std::to_string(table[item->GetAttrIndex()].fillColor.c).substr(0, 3) + ' ';
        return text;
    };
    ObjectWindow& window = DrawInNewWindow();
    const ArtList& drawn = window.artwork->children;
    const std::string before = colors(drawn);
    paint(0.5f);
    EXPECT_EQ(colors(drawn), "0.5 0.5 0.5 ");
    ExpectWork(window, 3, "painted");
    paint(0.8f);
    Choose(kMenuUndo);
    EXPECT_EQ(colors(drawn), "0.5 0.5 0.5 ");
    Choose(kMenuUndo);
    EXPECT_EQ(colors(drawn), before);
    Choose(kMenuRedo);
    ASSERT_EQ(window.ApplyToDocument(), 0);
    EXPECT_EQ(colors(*static_cast<ArtGObject&>(Object(0)).GetEffectiveArt()), "0.5 0.5 0.5 ");

    paint(0.8f);
    EXPECT_FALSE(window.IsDirty()) << "it shows what the document has";
    window.Select();
    Wait();
    // Undo in the window takes back the ellipse and not the paint, which leaves two shapes in 0.8.
    Choose(kMenuUndo);
    EXPECT_EQ(colors(drawn), "0.8 0.8 ") << "and still knows what was drawn last";
    ASSERT_EQ(window.ApplyToDocument(), 0);
    EXPECT_EQ(colors(*static_cast<ArtGObject&>(Object(0)).GetEffectiveArt()), "0.8 0.8 ");

    // Both squares turn 0.2, the window undoes the second, and the document's Undo returns just
    // the first to 0.8. Redo then brings the second back as it was, in 0.2.
    paint(0.2f);
    window.Select();
    Wait();
    Choose(kMenuUndo);
    GoToDocument();
    Choose(kMenuUndo);
    window.Select();
    Wait();
    Choose(kMenuRedo);
    EXPECT_EQ(colors(drawn), "0.8 0.2 ") << "what was undone here meanwhile has kept its paint";

    ASSERT_EQ(window.ApplyToDocument(), 0);
    paint(0.5f);
    paint(0.6f);
    Choose(kMenuUndo);
    Choose(kMenuUndo);
    EXPECT_EQ(colors(drawn), "0.8 0.2 ") << "two colours again, that were painted as one";
}

TEST_F(UnappliedArt, OfALabelWaitsForItsSolid)
{
    AddBox({}, {120, 80, 100});
    // The reference is used again at the end, so Undo and Redo must bring back this same object
    // and not a copy.
    const auto& box = static_cast<GObject&>(Object(0));
    Choose(kMenuSelectAll);
    Choose(kMenuMapArtwork);
    ObjectWindow& label = Front();
    Draw(kEllipseTool, {-30, 20}, {10, -25});
    for (const auto& [away, back] : {std::pair(kMenuClear, kMenuUndo), std::pair(kMenuUndo, kMenuRedo)}) {
        GoToDocument();
        if (away == kMenuClear)
            Choose(kMenuSelectAll);
        Choose(away);
        ASSERT_EQ(ObjectCount(), 0);
        label.Select();
        Wait();
        // Both answers are set before Close. There is no solid to apply to, so the window has to
        // stay open with its ellipse.
        AnswerAlert(kAlertYes);
        AnswerAlert(kAlertYes);
        Choose(kMenuClose);
        EXPECT_TRUE(WasTold(kStringsErrors, kErrorObjectGone) || Alerts().size() > 1);
        ExpectWork(label, 1, "without the solid");
        GoToDocument();
        Choose(back);
        ExpectWork(label, 1, "with it again");
    }
    EXPECT_EQ(label.ApplyToDocument(), 0);
    EXPECT_TRUE(box.surfaces[0]->GetArtB(0));
}

TEST_F(UnappliedArt, OfAnOutlineBuildsTheSolidAgain)
{
    PressInPalette(kMenuExtrudePalette, kExtrudePalette, kExtrudeProfileButton);
    ObjectWindow& outline = Front();
    Draw(kRectangleTool, {-40, 30}, {40, -30});
    ASSERT_EQ(outline.ApplyToDocument(), 0);
    const std::string first = Describe(Object(0).Bounds());
    Draw(kRectangleTool, {60, 30}, {100, -30});
    GoToDocument();
    Choose(kMenuUndo);
    ExpectWork(outline, 2, "undone");
    Choose(kMenuRedo);
    EXPECT_EQ(outline.object, &Object(0));
    ASSERT_EQ(outline.ApplyToDocument(), 0);
    const std::string second = Describe(Object(0).Bounds());
    EXPECT_NE(second, first);
    // The first Undo returns the solid to its earlier bounds and the second removes it, for which
    // the empty string stands.
    for (const std::string& now : {first, std::string()}) {
        Choose(kMenuUndo);
        ExpectWork(outline, 2, "with \"" + now + "\"");
        ASSERT_EQ(ObjectCount() ? Describe(Object(0).Bounds()) : "", now);
    }
    EXPECT_EQ(outline.ApplyToDocument(), 0);
    ASSERT_EQ(ObjectCount(), 1);
    // The two rectangles reach from -40 to 100 across, 140 in all, so centring gives -70 to 70.
    EXPECT_EQ(Describe(Object(0).Bounds()), "-70 -30 0 to 70 30 50") << "in the middle of the view, as any new solid";
    EXPECT_EQ(outline.object, &Object(0));
}

} // namespace
