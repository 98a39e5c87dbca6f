#include "App/Shell/PaletteTable.h"

#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Controls/NumericEditControl.h"
#include "App/Framework/Dialogs/Dialog.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Tests/App/Document/DocumentFixture.h"

namespace {

using Palettes = DocumentFixture;

TEST_F(Palettes, ComeBackWhereTheyWereAfterARestart)
{
    for (const int index : {kMovePalette, kScalePalette, kRotatePalette, kLightPalette, kRevolvePalette,
                            kExtrudePalette, kViewRotatePalette, kObjectsPalette}) {
        app->ShowPalette(index);
        app->FindPalette(index)->MoveTo(100 + index, 200);
        Wait();
        const IntRect place = app->FindPalette(index)->GetWindowRect();
        Choose(kMenuExit);
        End();
        Start();
        const Window* const palette = app->FindPalette(index);
        ASSERT_TRUE(palette && palette->IsVisible()) << index;
        EXPECT_EQ(palette->GetWindowRect(), place) << index;
    }
}

TEST_F(Palettes, FirstOpenBesideOneAnotherBelowTheBarOfTheWindow)
{
    screen->Resize({1600, 1000}, false);
    Wait();
    std::vector<PixelRect> places = {WindowRectOf(app->FindPalette(kDocumentToolPalette)->handle)};
    for (const PaletteEntry& palette : PaletteTable()) {
        app->ShowPalette(palette.index);
        const Window* const window = app->FindPalette(palette.index);
        if (!window || !window->IsVisible())
            continue;
        const PixelRect place = WindowRectOf(window->handle);
        EXPECT_GE(place.top, WindowRectOf(app->mdiClient).top + 30) << palette.index;
        for (const PixelRect& other : places)
            EXPECT_FALSE(place.Meets(other)) << palette.index;
        places.push_back(place);
    }
    EXPECT_GE(places.size(), 9u);
}

TEST_F(Palettes, FirstOpenBesideThePageWhereverHiddenOnesHaveBeen)
{
    for (const int index : {kExtrudePalette, kRevolvePalette, kLightPalette, kViewRotatePalette, kObjectsPalette}) {
        app->ShowPalette(index);
        EXPECT_GT(app->FindPalette(index)->GetWindowRect().left, screen->Size().width / 2) << index;
        app->FindPalette(index)->Hide();
    }
}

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

TEST_F(Palettes, ThatTheTabKeyHasHiddenAreThereAfterARestart)
{
    app->ShowPalette(kExtrudePalette);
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
            Press("Tab");
            EXPECT_TRUE(app->IsToolPaletteVisible()) << shortcut;
            Press(shortcut);
        }
    }
}

} // namespace
