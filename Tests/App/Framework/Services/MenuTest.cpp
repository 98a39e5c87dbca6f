/*
 * Looks up, renames and inserts items, in the program's menu bar and in a popup made for the test.
 * Positions that come back count from 1, and 0 means that nothing was inserted.
 */
#include "Resources/MenuCommandId.h"
#include "Tests/App/Framework/FrameworkFixture.h"

namespace {

using FrameworkMenu = FrameworkFixture;

TEST_F(FrameworkMenu, SubmenusAreNamedByAnItemThatIsTakenOut)
{
    uint16_t submenu;
    int position;
    ASSERT_TRUE(app.menuBar.FindItem(kMenuNew, submenu, position));
    EXPECT_EQ(submenu, kSubmenuFile);
    EXPECT_EQ(position, 1);
    ASSERT_TRUE(app.menuBar.FindSubmenuPosition(kSubmenuCreate, submenu, position));
    EXPECT_EQ(submenu, kSubmenuObject);
    EXPECT_FALSE(app.menuBar.FindSubmenuPosition(9999, submenu, position));
}

TEST_F(FrameworkMenu, ARenamedItemKeepsItsShortcutAndItsState)
{
    Menu& menu = app.menuBar;
    menu.EnableItem(kMenuUndo, false);
    menu.CheckItem(kMenuUndo, true);
    menu.SetItemText(kMenuUndo, "Undo Move");
    // The part after the tab is kept when the new text has none, and replaced when it brings its
    // own.
    EXPECT_EQ(menu.GetItemText(kMenuUndo), "Undo Move\tCtrl+Z");
    EXPECT_FALSE(menu.IsItemInTreeEnabled(kMenuUndo));
    EXPECT_TRUE(menu.IsItemChecked(kMenuUndo));
    menu.SetItemText(kMenuUndo, "Back\tF2");
    EXPECT_EQ(menu.GetItemText(kMenuUndo), "Back\tF2");
}

TEST_F(FrameworkMenu, ItemsGoBeforeAPositionOrToTheEnd)
{
    Menu menu(CreatePopupMenu());
    EXPECT_EQ(menu.InsertItem(0, -1, 1, "b"), 1);
    // Position 7 is past the end, so the item is added last, as with -1. With "a" put before
    // position 0 the order is a, b, c, and the third item is "c".
    EXPECT_EQ(menu.InsertItem(0, 7, 2, "c"), 2);
    EXPECT_EQ(menu.InsertItem(0, 0, 3, "a"), 1);
    menu.ChangeItemIdAt(0, 3, 9);
    EXPECT_EQ(menu.GetItemText(9), "c");
    DestroyMenu(menu.Handle());

    // Without a menu behind it, inserting and asking must do no harm.
    Menu none;
    EXPECT_EQ(none.InsertItem(0, 0, 1, "a"), 0);
    EXPECT_FALSE(none.IsItemEnabled(1) || none.IsItemChecked(1));
}

} // namespace
