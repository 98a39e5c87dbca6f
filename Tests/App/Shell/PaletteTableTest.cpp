/*
 * Checks where palettes open, how they keep out of one another's way and what of this survives a
 * restart. The tests show palettes through the application, move them with MoveTo and compare
 * window rectangles. Choose(kMenuExit), End and Start together make a restart: the program leaves
 * by its own command, then a new application is built, so pointers to palettes must be fetched
 * again afterwards. Start hides the Color palette, which tests that need it show again. A place
 * that was set by MoveTo counts as the user's choice, whereas one that the program has found may
 * give way.
 */
#include "App/Shell/PaletteTable.h"

#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Controls/NumericEditControl.h"
#include "App/Framework/Dialogs/Dialog.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Tests/App/Views/Artwork/ObjectWindowFixture.h"

namespace {

using Palettes = DocumentFixture;

// Leaves through the menu command, so that the program does its own saving on exit. The palettes
// of earlier rounds stay open, so the later restarts have to restore several at once.
TEST_F(Palettes, ComeBackWhereTheyWereAfterARestart)
{
    for (const int index : {kMovePalette, kScalePalette, kRotatePalette, kLightPalette, kRevolvePalette,
                            kExtrudePalette, kViewRotatePalette, kObjectsPalette}) {
        app->ShowPalette(index);
        app->FindPalette(index)->MoveTo(100 + index, 200);
        Wait();
        // Read from the window before End, which does away with the application and its palettes.
        const IntRect place = app->FindPalette(index)->GetWindowRect();
        Choose(kMenuExit);
        End();
        Start();
        const Window* const palette = app->FindPalette(index);
        ASSERT_TRUE(palette && palette->IsVisible()) << index;
        EXPECT_EQ(palette->GetWindowRect(), place) << index;
    }
}

// Opens the palettes of the table one after another and checks each against all that are already
// open, beginning with the tool palette, so that each pair is compared once.
TEST_F(Palettes, FirstOpenBesideOneAnotherBelowTheBarOfTheWindow)
{
    screen->Resize({1600, 1000}, false);
    Wait();
    std::vector<PixelRect> places = {WindowRectOf(app->FindPalette(kDocumentToolPalette)->handle)};
    for (const PaletteEntry& palette : PaletteTable()) {
        app->ShowPalette(palette.index);
        const Window* const window = app->FindPalette(palette.index);
        // Some entries may have nothing to show here. The count at the end keeps this from letting
        // the test pass without palettes.
        if (!window || !window->IsVisible())
            continue;
        const PixelRect place = WindowRectOf(window->handle);
        EXPECT_GE(place.top, WindowRectOf(app->mdiClient).top + 30) << palette.index;
        for (const PixelRect& other : places)
            EXPECT_FALSE(place.Meets(other)) << palette.index;
        places.push_back(place);
    }
    // The tool palette and at least eight more.
    EXPECT_GE(places.size(), 9u);
}

// Hides each palette before the next one opens. If hidden ones still held their places, the later
// palettes would be pushed left, over the middle of the screen.
TEST_F(Palettes, FirstOpenBesideThePageWhereverHiddenOnesHaveBeen)
{
    for (const int index : {kExtrudePalette, kRevolvePalette, kLightPalette, kViewRotatePalette, kObjectsPalette}) {
        app->ShowPalette(index);
        EXPECT_GT(app->FindPalette(index)->GetWindowRect().left, screen->Size().width / 2) << index;
        app->FindPalette(index)->Hide();
    }
}

// Puts two palettes at one corner in two ways. In the first half the program itself had chosen the
// corner for Extrude, so on its return it must avoid Objects, which lies there now. In the second
// half MoveTo has put Extrude there, so it must come back to the same corner although the two
// overlap.
TEST_F(Palettes, GiveWayToWhatHasOpenedInTheirPlaceUnlessTheUserHasMovedThem)
{
    const auto placeOf = [this](int index) { return WindowRectOf(app->FindPalette(index)->handle); };
    app->ShowPalette(kExtrudePalette);
    const PixelRect corner = placeOf(kExtrudePalette);
    app->FindPalette(kExtrudePalette)->Hide();
    app->ShowPalette(kObjectsPalette);
    app->FindPalette(kObjectsPalette)->MoveTo(corner.left, corner.top);
    app->ShowPalette(kExtrudePalette);
    EXPECT_FALSE(placeOf(kExtrudePalette).Meets(placeOf(kObjectsPalette)));

    app->FindPalette(kExtrudePalette)->MoveTo(corner.left, corner.top);
    app->FindPalette(kExtrudePalette)->Hide();
    app->ShowPalette(kExtrudePalette);
    EXPECT_EQ(placeOf(kExtrudePalette), corner);
}

using PalettesAndWindows = ObjectWindowFixture;

// Opening and closing an artwork window brings another kind of window to the front and back again.
// The place is read before that, with the artwork closed, and must be the same after the round
// trip.
TEST_F(PalettesAndWindows, StayInTheirPlacesWhileAnotherKindOfWindowIsInFront)
{
    screen->Resize({1280, 800}, false);
    OpenNewArtwork();
    app->ShowPalette(kScalePalette);
    app->ShowPalette(kTextPalette); // steps aside for what documents have
    Choose(kMenuClose);
    app->ShowPalette(kLightPalette);
    app->ShowPalette(kRevolvePalette);
    const IntRect place = app->FindPalette(kLightPalette)->GetWindowRect();
    OpenNewArtwork();
    Choose(kMenuClose);
    EXPECT_EQ(app->FindPalette(kLightPalette)->GetWindowRect(), place);
}

// Closes the document first, so the palettes have to find their places with no window open. Light
// opens first, and both later ones are checked against it.
TEST_F(PalettesAndWindows, OpenBesideOneAnotherAlsoWithoutAWindow)
{
    Choose(kMenuClose);
    for (const int index : {kLightPalette, kExtrudePalette, kObjectsPalette})
        app->ShowPalette(index);
    const auto placeOf = [this](int index) { return WindowRectOf(app->FindPalette(index)->handle); };
    EXPECT_FALSE(placeOf(kExtrudePalette).Meets(placeOf(kLightPalette)));
    EXPECT_FALSE(placeOf(kObjectsPalette).Meets(placeOf(kLightPalette)));
}

class PalettesAndScreens : public DocumentFixture {
protected:
    void Resize(PixelSize size)
    {
        screen->Resize(size, false);
        Wait();
    }
    // Shows the palette before moving it, since FindPalette can give null for one that has never
    // been opened.
    void Leave(int index, IntPoint place)
    {
        app->ShowPalette(index);
        app->FindPalette(index)->MoveTo(place.x, place.y);
        Wait();
    }
    void StartAgain()
    {
        Choose(kMenuExit);
        End();
        Start();
        app->ShowPalette(kColorPalette); // which Start hides
    }
    PixelRect PlaceOf(int index) { return WindowRectOf(app->FindPalette(index)->handle); }
};

// Color is put by hand and Move finds its own place beside it. On a restart Move comes first in
// the table, before Color is there to be avoided, so its place has to be remembered and not
// searched for again.
TEST_F(PalettesAndScreens, ThePlacesThatWereFoundAreKeptToo)
{
    EXPECT_GT(PlaceOf(kColorPalette).left, screen->Size().width / 2) << "beside the page at the first start";
    Resize({1600, 1000});
    Leave(kColorPalette, {1300, 60});
    app->ShowPalette(kMovePalette); // comes before Color in the table
    const PixelRect color = PlaceOf(kColorPalette), move = PlaceOf(kMovePalette);
    EXPECT_FALSE(move.Meets(color));
    // The second restart checks that a place which was itself restored is saved again unchanged.
    for (int restart = 0; restart < 2; ++restart) {
        StartAgain();
        EXPECT_EQ(PlaceOf(kColorPalette), color);
        EXPECT_EQ(PlaceOf(kMovePalette), move);
    }
}

// Both palettes lie to the right of x = 1000 and at the same height, so merely pushing each one to
// the edge of the smaller screen would stack them. Restarts on the small screen must not replace
// the places chosen on the large one, as these are expected back in the end.
TEST_F(PalettesAndScreens, OnASmallerOneNoneHidesAnotherAndOnALargerOneTheyGoBack)
{
    Resize({1600, 1000});
    Leave(kDocumentToolPalette, {1500, 100});
    Leave(kColorPalette, {1200, 100});
    const PixelRect tools = PlaceOf(kDocumentToolPalette), color = PlaceOf(kColorPalette);
    ASSERT_FALSE(tools.Meets(color));
    Resize({1000, 700});
    for (int restart = 0; restart < 2; ++restart) {
        StartAgain();
        EXPECT_FALSE(PlaceOf(kDocumentToolPalette).Meets(PlaceOf(kColorPalette)));
    }
    Resize({1600, 1000});
    EXPECT_EQ(PlaceOf(kDocumentToolPalette), tools);
    EXPECT_EQ(PlaceOf(kColorPalette), color);
}

// Three palettes share the corner 700, 500, which lies inside a frame of 800 by 600 but leaves
// them only 100 pixels in either direction. In the small frame they must lie whole in its right
// half; in one of 1024 by 768 they must return to exactly that corner.
TEST_F(Palettes, ThatHaveNoRoomInASmallFrameReturnWhenItGrowsEvenAfterARestart)
{
    const auto resizeFrame = [this](PixelSize size) {
        screen->Resize(size, false);
        Wait();
    };
    const int indexes[] = {kScalePalette, kObjectsPalette, kDocumentToolPalette};
    const IntPoint place = {700, 500};
    app->ShowPalette(kScalePalette);
    app->ShowPalette(kObjectsPalette);
    for (const int index : indexes)
        app->FindPalette(index)->MoveTo(place.x, place.y);
    for (int restart = 0; restart < 2; ++restart) {
        resizeFrame({800, 600});
        Choose(kMenuExit);
        End();
        Start();
    }
    for (const int index : indexes) {
        const IntRect rect = app->FindPalette(index)->GetWindowRect();
        EXPECT_TRUE(rect.left > 400 && rect.right <= 800) << index << ": whole, and not over the page";
    }
    resizeFrame({1024, 768});
    for (const int index : indexes) {
        const IntRect rect = app->FindPalette(index)->GetWindowRect();
        EXPECT_EQ((IntPoint{rect.left, rect.top}), place) << index;
    }
}

// Two restarts, so that a shift at each of them would add up. Up to 2 pixels in all are allowed.
TEST_F(Palettes, ThatWereNeverMovedStayAtTheEdgeAfterARestart)
{
    const int32_t left = app->FindPalette(kDocumentToolPalette)->GetWindowRect().left;
    for (int restart = 0; restart < 2; ++restart) {
        Choose(kMenuExit);
        End();
        Start();
    }
    EXPECT_NEAR(app->FindPalette(kDocumentToolPalette)->GetWindowRect().left, left, 2);
}

TEST_F(Palettes, LookActiveAgainAfterADialogAlsoWhenOneWasDraggedBefore)
{
    // A spot 6 pixels in from the corner of the palette, whose colour tells an active title from
    // an inactive one. The colour is read from the screen first, so the test doesn't depend on a
    // certain one.
    const PixelPoint title = WindowRectOf(app->FindPalette(kDocumentToolPalette)->handle).TopLeft() + PixelPoint{6, 6};
    const uint32_t active = screen->PixelAt(title);
    app->ShowPalette(kColorPalette);
    const PixelPoint color = WindowRectOf(app->FindPalette(kColorPalette)->handle).TopLeft() + PixelPoint{60, 8};
    Drag(color, color + PixelPoint{0, 50});
    // Queued before the keys that open the dialog, as it runs while Press is still waiting. Esc
    // then closes the dialog, which lets the outer Press return.
    InNextDialog([&](WindowHandle) {
        EXPECT_NE(screen->PixelAt(title), active);
        Press("Esc");
    });
    Press("Ctrl+K");
    EXPECT_EQ(screen->PixelAt(title), active);
}

TEST_F(Palettes, ThatTheTabKeyHasHiddenAreThereAfterARestart)
{
    app->ShowPalette(kExtrudePalette);
    // Takes the focus away from the palette, since Tab typed into one of its number fields leaves
    // the palettes visible, as the last test here expects.
    app->ActivateWindow(nullptr);
    ASSERT_TRUE(app->IsToolPaletteVisible());
    Press("Tab");
    ASSERT_FALSE(app->IsToolPaletteVisible());
    ASSERT_FALSE(app->FindPalette(kExtrudePalette)->IsVisible());
    Choose(kMenuExit);
    End();
    Start();
    EXPECT_TRUE(app->IsToolPaletteVisible());
    const Window* const extrude = app->FindPalette(kExtrudePalette);
    EXPECT_TRUE(extrude && extrude->IsVisible());
}

// Each shortcut opens its palette and, pressed again at the end of the round, closes it. The
// second round opens it with 25 still in the field; only if that is selected does typing 30
// replace it and not give something like 2530.
TEST_F(Palettes, WhoseFirstNumberIsWantedTakeItAtOnceHoweverOftenTheyOpen)
{
    AddBox({});
    Choose(kMenuSelectAll);
    for (const char* const shortcut : {"F2", "F3", "F4", "Ctrl+E", "Ctrl+R"}) {
        for (const char* const number : {"25", "30"}) {
            Press(shortcut);
            Type(number);
            const NumericEditControl* const field = Dialog::FocusedEditField();
            ASSERT_TRUE(field) << shortcut;
            EXPECT_EQ(field->GetText(), number) << shortcut;
            // In a field Tab must only move on, and not hide the palettes as it does elsewhere.
            Press("Tab");
            EXPECT_TRUE(app->IsToolPaletteVisible()) << shortcut;
            Press(shortcut);
        }
    }
}

} // namespace
