/*
 * Runs the frame of the program with plain views for documents and checks windows, menus,
 * palettes, keys and help mode. Start and End begin and finish a run within one test; what
 * outlasts End, such as files and preferences, is what the next Start finds. View gives the window
 * that is in front at the moment of the call, so its result changes with the commands. Alerts and
 * dialogs run inside the command that raises them, hence answers and handlers are set up before
 * it.
 */
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/Shell/Palettes/ToolPalette.h"
#include "Resources/MenuCommandId.h"
#include "Resources/StringIds.h"
#include "Tests/App/Framework/FrameworkFixture.h"
#include "Tests/App/Shell/PlainProgram.h"

#include <filesystem>

namespace {

constexpr int kDiscard = 3;

class MainApplicationTest : public PlainProgram {
protected:
    std::string Untitled(int number)
    {
        return LoadUIString(kStringsGeneral, kGeneralUntitled) + std::to_string(number);
    }

    void OpenFile(const std::string& name)
    {
        // These words suffice as a drawing here, while an empty file is not opened.
        folder.Write(name, "a drawing");
        AnswerFileDialog(name);
        Choose(kMenuOpen);
    }

    PlainView& NewObjectWindow()
    {
        auto* const view = new PlainView(app.get());
        // The id makes it a window of objects, for which the program shows the other tool palette.
        view->resourceId = kObjectWindowId;
        view->Create();
        app->AddWindow(view);
        view->Show();
        Wait();
        return *view;
    }
};

TEST_F(MainApplicationTest, StartsWithOneMaximizedDocumentThatHasTheKeyboard)
{
    Start();
    EXPECT_EQ(Titles(), Untitled(1) + ';');
    EXPECT_TRUE(IsZoomed(View().handle));
    EXPECT_EQ(screen->Title(), "Vertiscape - [" + Untitled(1) + " <100%>]");
    EXPECT_EQ(GetFocus(), View().viewHandle);
    EXPECT_TRUE(app->documentToolPalette->IsVisible());
    EXPECT_FALSE(app->objectToolPalette->IsVisible());
    SavePicture("Start");
}

TEST_F(MainApplicationTest, ADocumentBesideAMaximizedOneIsCentredLikeIt)
{
    Start();
    const IntRect visible = View().GetClientRect();
    Choose(kMenuNew);
    EXPECT_EQ(View().GetClientRect(), visible);
    // Restoring one window of an MDI client ends the maximized state for the others, too.
    SendMessageA(app->mdiClient, WM_MDIRESTORE, AsParam(View().handle), 0);
    for (const Window* window : app->windowMenuWindows)
        EXPECT_FALSE(IsZoomed(window->handle));
    EXPECT_LT(WidthOf(View().GetClientRect()), WidthOf(visible));
}

TEST_F(MainApplicationTest, ArrangedWindowsKeepTheirMiddle)
{
    Start();
    Choose(kMenuNew);
    for (const int16_t command : {kMenuTile, kMenuCascade}) {
        Choose(command);
        for (Window* window : app->windowMenuWindows) {
            ViewWindow& view = *AsViewWindow(window);
            // Without the margin, the centre of the view is the middle of the content: for a width
            // of 600 it is 300, give or take 2.
            EXPECT_NEAR(view.CenterPoint().x - view.hMargin, view.ContentWidth() / 2, 2) << command;
            EXPECT_NEAR(view.CenterPoint().y - view.vMargin, view.ContentHeight() / 2, 2) << command;
        }
    }
}

TEST_F(MainApplicationTest, TheFirstDocumentGivesWayToAnOpenedOneUnlessItWasChanged)
{
    Start();
    OpenFile("a.vsc");
    EXPECT_EQ(Titles(), "a.vsc;");
    // A new run is needed, for the first half has used up the untouched first document.
    End();

    Start();
    View().SetChanged();
    OpenFile("a.vsc");
    EXPECT_EQ(Titles(), Untitled(1) + ";a.vsc;");
}

TEST_F(MainApplicationTest, AFileIsOpenOnlyOnceAndOneThatCannotBeReadLeavesNothing)
{
    Start();
    OpenFile("a.vsc");
    AnswerAlert(kAlertYes);
    OpenFile("a.vsc");
    EXPECT_EQ(Alerts(), std::vector{LoadUIString(kStringsFailures, kFailureAlreadyOpen)});

    folder.Write("empty.vsc", "");
    AnswerFileDialog("empty.vsc");
    Choose(kMenuOpen);
    EXPECT_EQ(Titles(), "a.vsc;");
    EXPECT_EQ(View().GetTitle(), "a.vsc");
}

TEST_F(MainApplicationTest, WithoutADocumentOnlyWhatNeedsNoneCanBeChosen)
{
    Start();
    EXPECT_FALSE(CanChoose(kMenuTile));
    Choose(kMenuClose);
    EXPECT_EQ(app->currentWindow, nullptr);
    for (const int16_t command : {kMenuSave, kMenuPrint, kMenuClose, kMenuCloseAll, kMenuGroup, kMenuTextPalette})
        EXPECT_FALSE(CanChoose(command)) << command;
    for (const int16_t command : {kMenuNew, kMenuOpen, kMenuPreferences, kMenuExit})
        EXPECT_TRUE(CanChoose(command)) << command;
    EXPECT_FALSE(app->menuBar.IsSubmenuEnabled(kSubmenuEdit));

    Press("Ctrl+N");
    // The numbers go on, though the first document was closed before.
    EXPECT_EQ(Titles(), Untitled(2) + ';');
    EXPECT_TRUE(CanChoose(kMenuClose));
    EXPECT_TRUE(app->menuBar.IsSubmenuEnabled(kSubmenuEdit));
}

TEST_F(MainApplicationTest, TheWindowMenuSelectsCyclesAndTiles)
{
    Start();
    Choose(kMenuNew);
    Choose(kMenuNew);
    // With three documents and the last in front, next goes round to the first and previous back
    // to the third.
    Choose(kMenuNextWindow);
    EXPECT_EQ(View().GetTitle(), Untitled(1));
    Choose(kMenuPreviousWindow);
    EXPECT_EQ(View().GetTitle(), Untitled(3));
    // Entries count from zero, so + 1 is the second window.
    Choose(kMenuFirstWindow + 1);
    EXPECT_EQ(View().GetTitle(), Untitled(2));
    EXPECT_TRUE(app->menuBar.IsItemChecked(kMenuFirstWindow + 1));
    EXPECT_FALSE(app->menuBar.IsItemChecked(kMenuFirstWindow + 2));

    Choose(kMenuTile);
    EXPECT_FALSE(WindowRectOf(app->windowMenuWindows[0]->handle).Meets(WindowRectOf(View().handle)));
    SavePicture("Tiled");
}

TEST_F(MainApplicationTest, CancellingTheQuestionToSaveCancelsTheExit)
{
    Start();
    View().SetChanged();
    AnswerAlert(kAlertCancel);
    Press("Alt+F4");
    EXPECT_FALSE(HasQuit());
    EXPECT_NE(Alerts().at(0).find(Untitled(1)), std::string::npos);
    EXPECT_TRUE(app->IsToolPaletteVisible());

    InNextDialog([this](WindowHandle alert) {
        SavePicture("SaveChanges");
        ClickItem(alert, kDiscard);
    });
    Choose(kMenuExit);
    EXPECT_TRUE(HasQuit());
}

TEST_F(MainApplicationTest, TheDocumentThatAQuestionIsAboutIsInFront)
{
    Start();
    Choose(kMenuNew);
    Choose(kMenuNew);
    for (Window* const window : app->windowMenuWindows)
        window->SetChanged();
    // Out of the maximized state, one window can be an icon by itself, and the handler below
    // expects it to be opened again for its question.
    SendMessageA(app->mdiClient, WM_MDIRESTORE, AsParam(View().handle), 0);
    ShowWindow(app->windowMenuWindows[1]->handle, SW_MINIMIZE);
    // One handler for each of the three documents; View is looked up when the question is there
    // and so names a different window each time.
    for (int question = 0; question < 3; ++question)
        InNextDialog([this](WindowHandle alert) {
            EXPECT_NE(StaticTextsOf(alert).find(View().GetTitle()), std::string::npos);
            EXPECT_EQ(app->FrontmostChildWindow(), &View());
            EXPECT_FALSE(IsIconic(View().handle));
            ClickItem(alert, kDiscard);
        });
    Choose(kMenuExit);
    EXPECT_TRUE(HasQuit());
}

TEST_F(MainApplicationTest, PlacesUnitsAndOpenPalettesOutlastARestart)
{
    // Three runs: the first moves the palette and the frame and changes the unit, the second finds
    // them so and hides the palette, the third finds it hidden.
    Start();
    const PixelRect tools = WindowRectOf(app->documentToolPalette->handle);
    const PixelPoint caption = tools.TopLeft() + PixelPoint{8, 8};
    Drag(caption, caption + PixelPoint{200, 100});
    preferences.unit = kUnitMillimetres;
    // Brings the frame out of the maximized state first, so that the rectangle set next is its
    // normal place.
    SendMessageA(app->frameWindow, WM_SYSCOMMAND, SC_RESTORE, 0);
    MoveWindow(app->frameWindow, 0, 0, 800, 600, true);
    Wait();
    const PixelRect frame = WindowRectOf(app->frameWindow);
    End();

    Start();
    EXPECT_EQ(WindowRectOf(app->documentToolPalette->handle), tools.Moved({200, 100}));
    EXPECT_EQ(WindowRectOf(app->frameWindow), frame);
    EXPECT_FALSE(IsZoomed(app->frameWindow));
    EXPECT_EQ(preferences.unit, kUnitMillimetres);
    Choose(kMenuToolPalette);
    End();

    Start();
    EXPECT_FALSE(app->IsToolPaletteVisible());
    EXPECT_FALSE(CanChoose(kMenuResetTools));
}

TEST_F(MainApplicationTest, TabHidesThePalettesAndBringsBackThoseOfTheCurrentWindow)
{
    Start();
    // Two downs and one up are a single press: were the repeat to count, the palettes would be
    // back again.
    Hold("Tab");
    Hold("Tab"); // as keyboards repeat it
    LetGo("Tab");
    EXPECT_FALSE(app->IsToolPaletteVisible());
    // Opened while the palettes are hidden; the next Tab has to bring back the palette of this
    // window, not the one that was hidden.
    NewObjectWindow();
    Press("Tab");
    EXPECT_TRUE(app->objectToolPalette->IsVisible());
    EXPECT_FALSE(app->documentToolPalette->IsVisible());
}

TEST_F(MainApplicationTest, TheToolGoesAlongToTheOtherKindOfWindow)
{
    // The trackball changes to the 2D rotation, the hand stays, and the sphere gives way to the
    // selection tool.
    const struct {
        int32_t inDocument, inObject;
    } cases[] = {{kTrackballTool, kRotate2DTool}, {kHandTool, kHandTool}, {kSphereTool, kSelectionTool}};
    Start();
    for (const auto& c : cases) {
        app->SelectPaletteTool(c.inDocument, true);
        NewObjectWindow();
        EXPECT_EQ(CurrentTool, c.inObject);
        EXPECT_TRUE(app->objectToolPalette->IsVisible());
        Choose(kMenuClose);
        EXPECT_TRUE(app->documentToolPalette->IsVisible());
    }
}

TEST_F(MainApplicationTest, KeysReachTheViewAsCharacters)
{
    Start();
    for (const char* key : {"Left", "Down", "Home", "Delete", "Backspace", "Enter"})
        Press(key);
    // Windows reports AltGr as Ctrl and Alt together, yet the @ must arrive as a character and not
    // be taken for a shortcut.
    screen->Key("AltGr+Q", "@");
    Type("é");
    // Delete and Backspace both arrive as \b, and é as the one byte E9 of the Windows code page.
    EXPECT_EQ(View().typed, "\x1C\x1F\x01\b\b\r@\xE9");
}

TEST_F(MainApplicationTest, AnActivePaletteLeavesDeleteShortcutsAndMenusToTheFrame)
{
    Start();
    const auto activatePalette = [this] {
        SetFocus(app->documentToolPalette->handle);
        Wait();
    };
    activatePalette();
    Press("Delete");
    EXPECT_EQ(View().typed, "\b");
    Press("Ctrl+N");
    EXPECT_EQ(app->WindowMenuCount(), 2);

    activatePalette();
    screen->Key("Alt+F");
    // The open menu runs a loop of its own, so the n is laid down for later and played while Wait
    // runs.
    screen->After(20).Type("n");
    Wait(200);
    EXPECT_EQ(app->WindowMenuCount(), 3);

    activatePalette();
    Press("Alt+F4");
    EXPECT_FALSE(HasQuit());
}

TEST_F(MainApplicationTest, SpaceGivesTheHandForAsLongAsItIsHeld)
{
    Start();
    Click(MiddleOf(View().viewHandle));
    Hold("Space");
    EXPECT_EQ(CurrentTool, kHandTool);
    Hold("Ctrl");
    EXPECT_EQ(CurrentTool, kZoomInTool);
    // Without Ctrl the hand is back; letting go of Space then ends the loan, and SavedTool holds
    // nothing more to return to.
    LetGo("Ctrl");
    LetGo("Space");
    EXPECT_EQ(CurrentTool, kSelectionTool);
    EXPECT_EQ(SavedTool, kNoTool);
}

TEST_F(MainApplicationTest, SpaceThatRepeatsWithAltIsNoMenuKey)
{
    Start();
    SetFocus(app->documentToolPalette->handle);
    for (const char* key : {"Ctrl", "Alt", "Space"})
        Hold(key);
    // From here on the repeated Space is Alt+Space, with which Windows opens a window's system
    // menu; the palette has to stay active.
    LetGo("Ctrl");
    Hold("Space"); // as keyboards repeat it
    EXPECT_EQ(GetActiveWindow(), app->documentToolPalette->handle);
    LetGo("Space");
    LetGo("Alt");
}

TEST_F(MainApplicationTest, InHelpModeACommandIsExplainedInsteadOfDone)
{
    Start();
    Press("Shift+F1");
    Press("Esc");
    EXPECT_FALSE(app->helpMode);

    for (const int16_t command : {kMenuClose, kMenuCloseAll}) {
        Press("Shift+F1");
        // Gray with one document outside help mode, but in it the item can be chosen to be
        // explained.
        EXPECT_TRUE(CanChoose(kMenuTile));
        Choose(command);
        EXPECT_FALSE(app->helpMode);
        ASSERT_EQ(shell.openedAddresses.size(), 1u);
        EXPECT_TRUE(shell.openedAddresses[0].ends_with("/Help/Vertiscape.html#topic10203")) << shell.openedAddresses[0];
        shell.openedAddresses.clear();
    }
    EXPECT_EQ(app->WindowMenuCount(), 1);
}

TEST_F(MainApplicationTest, TheWebPageOpensInTheBrowser)
{
    Start();
    Choose(kMenuHelpWebPage);
    ASSERT_EQ(shell.openedAddresses.size(), 1u);
    EXPECT_TRUE(shell.openedAddresses[0].starts_with("file:///")) << shell.openedAddresses[0];
    EXPECT_EQ(folder.Read("config/vertiscape/bookmark.htm"), "");
}

TEST_F(MainApplicationTest, VisiblePalettesGetTheTimer)
{
    struct Counting : Window {
        using Window::Window;
        void OnTimer() override { ++ticks; }
        int ticks = 0;
    };
    Start();
    auto* const palette = new Counting(app.get(), kPlainWindowKind);
    palette->Create();
    app->AddWindow(palette);
    // Four ticks in two blink times mean a timer of half a blink: with 530 ms it fires at 265,
    // 530, 795 and 1060, and the 10 ms more let the fourth arrive.
    Wait(2 * GetCaretBlinkTime() + 10);
    EXPECT_EQ(palette->ticks, 4);
    palette->Hide();
    Wait(GetCaretBlinkTime());
    EXPECT_EQ(palette->ticks, 4);
}

TEST_F(MainApplicationTest, TheInfoBarTakesItsHeightFromTheDocuments)
{
    constexpr int32_t kHeight = 20;
    struct Bar : Window {
        using Window::Window;
        bool Create(WindowHandle parent) override
        {
            // The assignment is also the result: a null handle makes Create return false.
            return (handle = CreateWindowExA(0, "STATIC", "", WS_CHILD, 0, 0, 9, kHeight, parent, 0, nullptr));
        }
    };
    struct WithBar : PlainMainApplication {
        Window* NewInfoBar() override { return new Bar(this, kPlainWindowKind); }
    };
    // Must be set before Start, which makes the program with it, in the second run as well.
    makeApplication = [] { return std::make_unique<WithBar>(); };
    Start();
    const int32_t frameHeight = ClientRectOf(app->frameWindow).bottom;
    EXPECT_EQ(app->GetMDIClientRect().bottom, frameHeight - kHeight);
    Choose(kMenuInfoBar);
    EXPECT_EQ(app->GetMDIClientRect().bottom, frameHeight);
    End();
    Start();
    EXPECT_FALSE(app->infoBar->IsVisible());
}

} // namespace
