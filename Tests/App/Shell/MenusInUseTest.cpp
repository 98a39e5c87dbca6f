/*
 * Compares the look of the whole menu between states of the program, and checks how help mode, the
 * Window menu, minimizing, logging out and opening a file deal with real windows. Looks brings the
 * menus up to date and notes text, graying and check mark by command. ChangesSince holds such a
 * note against the present look, and an empty result means no difference. Tests therefore take a
 * note first, go through other states and then compare.
 */
#include "App/Framework/Services/UIStrings.h"
#include "App/Shell/Palettes/ToolPalette.h"
#include "Resources/ResourceIds.h"
#include "Tests/App/Views/Artwork/ObjectWindowFixture.h"

#include <map>
#include <set>

namespace {

// The menus of the whole program, with real documents and windows of objects.
class MenusInUse : public ObjectWindowFixture {
protected:
    // What the user sees of each item, by its command.
    std::map<int, std::string> Looks()
    {
        // Called for its effect of bringing the menus up to date; the answer is not needed.
        CanChoose(kMenuNew);
        std::map<int, std::string> looks;
        NoteLooks(app->menuBar.Handle(), true, looks);
        return looks;
    }

    void NoteLooks(MenuHandle menu, bool opens, std::map<int, std::string>& looks)
    {
        for (int position = 0; position < GetMenuItemCount(menu); ++position) {
            // Grayness is handed down: an item below a gray submenu counts as gray, since the user
            // cannot reach it.
            const bool isEnabled = opens && !(GetMenuState(menu, position, MF_BYPOSITION) & MF_GRAYED);
            // Separators have the id 0 and are left out below, as are the entries for open
            // windows, whose texts depend on the titles.
            const auto id = static_cast<int16_t>(GetMenuItemID(menu, position));
            if (const MenuHandle submenu = GetSubMenu(menu, position))
                NoteLooks(submenu, isEnabled, looks);
            else if (id > 0 && (id < kMenuFirstWindow || id > kMenuLastWindow))
                looks[id] = (isEnabled ? "" : "(gray) ") + app->menuBar.GetItemText(id) +
                            (app->menuBar.IsItemChecked(id) ? " (checked)" : "");
        }
    }

    // Taken by value because before[id] adds an empty text for a command it lacks; such an item is
    // reported with nothing in front of the arrow.
    std::string ChangesSince(std::map<int, std::string> before)
    {
        std::string changes;
        for (const auto& [id, look] : Looks())
            if (look != before[id])
                changes += before[id] + " -> " + look + '\n';
        return changes;
    }

    std::vector<std::string> ListedWindows()
    {
        std::vector<std::string> titles;
        const Menu& bar = app->menuBar;
        // Positions count from one here, so the last equals ItemCount; NoteLooks, which asks
        // Windows itself, counts from zero.
        for (int position = app->WindowMenuBase(); position <= bar.ItemCount(kSubmenuWindow); ++position)
            titles.push_back((bar.IsItemCheckedAt(kSubmenuWindow, position) ? "*" : "") +
                             bar.GetItemTextAt(kSubmenuWindow, position));
        return titles;
    }

    void LookAtMenusInHelpMode()
    {
        Press("Shift+F1");
        Looks();
        Press("Esc");
    }
};

TEST_F(MenusInUse, ShowThePresentStateWhateverCameBefore)
{
    Choose(kMenuNew);
    // Noted with two documents open, the one from the start and a new one; the later comparison
    // needs two again, hence two New commands after CloseAll.
    const auto inDocument = Looks();
    Choose(kMenuNewArtwork);
    const auto inObject = Looks();
    EXPECT_FALSE(CanChoose(kMenuCreateBox)) << "solids are made in documents";
    LookAtMenusInHelpMode();
    EXPECT_EQ(ChangesSince(inObject), "");

    Choose(kMenuCloseAll);
    const auto withoutWindow = Looks();
    LookAtMenusInHelpMode();
    EXPECT_EQ(ChangesSince(withoutWindow), "");

    Choose(kMenuNew);
    Choose(kMenuNew);
    EXPECT_EQ(ChangesSince(inDocument), "");
    LookAtMenusInHelpMode();
    EXPECT_EQ(ChangesSince(inDocument), "");

    AddBox({});
    Choose(kMenuSelectAll);
    Choose(kMenuZoomIn);
    Looks();
    // Otherwise CloseAll would ask whether to save the box.
    Doc().ClearChanged();
    Choose(kMenuCloseAll);
    EXPECT_EQ(ChangesSince(withoutWindow), "");
}

TEST_F(MenusInUse, InHelpModeEveryItemIsExplainedAndNoneIsDone)
{
    const std::set<int> actsAnyway = {kMenuResetTools, kMenuHelpWebPage,     kMenuHelpContents,
                                      kMenuNextWindow, kMenuPreviousWindow,  kMenuShowSelection,
                                      kMenuLockOthers, kMenuUnlockSelection, kMenuToggleSelectionTool};
    // The situations run one after the other in the same program, each starting from what the one
    // before left.
    const std::pair<const char*, std::function<void()>> situations[] = {
        {"a document",
         [this] {
             AddBox({});
             Choose(kMenuSelectAll);
         }},
        {"an object", [this] { Choose(kMenuNewArtwork); }},
        {"no window",
         [this] {
             Doc().ClearChanged();
             Choose(kMenuCloseAll);
         }},
    };
    for (const auto& [inFront, bringAbout] : situations) {
        bringAbout();
        const auto before = Looks();
        app->EnterHelpMode();
        // Noted in help mode, where no item should be gray; a gray one could not be chosen and is
        // reported instead.
        for (const auto& [id, look] : Looks()) {
            if (actsAnyway.contains(id) || id >= kMenuFirstViewType)
                continue;
            shell.openedAddresses.clear();
            // Explaining an item ends the help mode, so it is entered anew for the next.
            Press("Shift+F1");
            if (look.starts_with("(gray)")) {
                ADD_FAILURE() << look << " with " << inFront;
                continue;
            }
            Choose(static_cast<int16_t>(id));
            EXPECT_TRUE(!app->helpMode && shell.openedAddresses.size() == 1) << look << " with " << inFront;
        }
        // Left before the comparison, for the menus look different in help mode.
        app->LeaveHelpMode();
        EXPECT_EQ(ChangesSince(before), "") << inFront;
    }
}

TEST_F(MenusInUse, EachItemOfTheHelpMenuOpensOnePage)
{
    const std::pair<int16_t, const char*> cases[] = {{kMenuHelpContents, ".html"},
                                                     {kMenuHelpIntroduction, ".html#topic40001"},
                                                     {kMenuHelpSearch, ".html#search"},
                                                     {kMenuHelpOnHelp, ".html#help"},
                                                     {kMenuHelpWebPage, ".html"}};
    for (const auto& [item, page] : cases) {
        shell.openedAddresses.clear();
        Choose(item);
        ASSERT_EQ(shell.openedAddresses.size(), 1u) << page;
        EXPECT_TRUE(shell.openedAddresses[0].ends_with(page)) << shell.openedAddresses[0];
    }
}

TEST_F(MenusInUse, TheWindowMenuFollowsOpeningRenamingAndClosing)
{
    using Titles = std::vector<std::string>;
    // One open document takes up two entries, which are gone once the last window is closed: 12
    // items would become 10.
    const int ownItems = app->menuBar.ItemCount(kSubmenuWindow) - 2;
    // Windows draws && as one ampersand and takes a single one as the sign to underline the next
    // letter.
    SaveAs("R&D.vsc");
    Choose(kMenuNewArtwork);
    const std::string drawing = LiteralMenuText(Front().GetTitle());
    Choose(kMenuNew);
    const std::string second = Doc().GetTitle();
    EXPECT_EQ(ListedWindows(), (Titles{"R&&D.vsc", drawing, '*' + second}));

    Choose(kMenuFirstWindow + 1);
    EXPECT_EQ(GetFocus(), Front().viewHandle);
    EXPECT_TRUE(app->objectToolPalette->IsVisible());
    Choose(kMenuPreviousWindow);
    EXPECT_EQ(ListedWindows(), (Titles{"*R&&D.vsc", drawing, second}));
    // The drawing belongs to this document and goes with it, so one entry is left.
    Choose(kMenuClose);
    EXPECT_EQ(ListedWindows(), Titles{'*' + second});
    Choose(kMenuClose);
    EXPECT_EQ(app->menuBar.ItemCount(kSubmenuWindow), ownItems);
}

TEST_F(MenusInUse, AMinimizedWindowComesBackWhenItIsChosen)
{
    const Window& first = Doc();
    Choose(kMenuNew);
    SendMessageA(first.handle, WM_SYSCOMMAND, SC_MINIMIZE, 0);
    Wait();
    Choose(kMenuFirstWindow);
    EXPECT_EQ(app->currentWindow, &first);
    EXPECT_FALSE(IsIconic(first.handle));
}

TEST_F(MenusInUse, ALogOutWaitsForTheOpenDialogAndThenAsksToSave)
{
    AddBox({});
    Doc().SetChanged();
    bool wasAsked = false;
    InNextDialog([&](WindowHandle dialog) {
        screen->Add({.kind = ScreenEvent::kSessionEnds});
        Wait(100);
        EXPECT_TRUE(IsWindowVisible(dialog));
        // Set up before the Esc, which closes the preferences and lets the waiting end of the
        // session ask its question.
        InNextDialog([&](WindowHandle alert) {
            wasAsked = true;
            ClickItem(alert, kAlertCancel);
        });
        Press("Esc");
    });
    Choose(kMenuPreferences);
    Wait(100);
    EXPECT_TRUE(wasAsked);
    EXPECT_FALSE(HasQuit());
}

// The first document gives way to one that is opened, but not with a drawing that is yet to be applied.
TEST_F(MenusInUse, OpeningAFileLeavesADrawingInTheFirstDocumentAlone)
{
    SaveAs("a.vsc");
    End();
    Start();
    Choose(kMenuNewArtwork);
    Draw(kRectangleTool, {0, 0}, {50, 50});
    Open("a.vsc");
    // The first document, its drawing and the opened file; had the first given way, its drawing
    // would be gone, too.
    EXPECT_EQ(app->WindowMenuCount(), 3);
}

} // namespace
