/*
 * Checks how the application keeps its list of windows, the Window menu and the current window in
 * step. Windows are opened, closed singly or as a group, and closed in the middle of a notice that
 * is still going round. The last test looks at memory, which has to return to the system when a
 * view closes.
 */
#include "App/Scene/Objects/GGroup.h"
#include "Resources/MenuCommandId.h"
#include "Tests/App/Framework/FrameworkFixture.h"
#include "Tests/App/System/FreeMemory.h"

namespace {

using ApplicationTest = FrameworkFixture;

TEST_F(ApplicationTest, TheWindowMenuFollowsItsWindows)
{
    Menu& menu = app.menuBar;
    const int ownItems = menu.ItemCount(kSubmenuWindow);
    ASSERT_EQ(ownItems + 2, app.WindowMenuBase());
    PlainView &first = NewView(), &second = NewView();
    second.SetTitle("Black & White");
    app.CloseWindow(&first);
    // An ampersand in a menu marks the access key, so the one in the title has to be doubled.
    EXPECT_EQ(menu.GetItemTextAt(kSubmenuWindow, app.WindowMenuBase()), "Black && White");
    // The remaining window moves up to the first place of the list but keeps the command it was
    // given as the second.
    EXPECT_TRUE(menu.IsItemChecked(kMenuFirstWindow + 1));
    app.CloseWindow(&second);
    EXPECT_EQ(menu.ItemCount(kSubmenuWindow), ownItems);
}

TEST_F(ApplicationTest, AfterTheLastCommandOfTheWindowMenuFreeOnesAreTaken)
{
    const auto add = [this] {
        auto* const window = new Window(&app, kPlainWindowKind);
        window->removeOnClose = true;
        app.AddWindow(window);
        return window;
    };
    // This window stays open and holds the first command, while the loop uses up and frees all the
    // others. The next window then has to start over at the first free one.
    add();
    for (int command = kMenuFirstWindow + 1; command <= kMenuLastWindow; ++command)
        app.RemoveWindow(add());
    add();
    EXPECT_EQ(app.menuBar.GetItemIdAt(kSubmenuWindow, app.WindowMenuBase() + 1), kMenuFirstWindow + 1);
}

TEST_F(ApplicationTest, ANoticeMayCloseWindowsThatAreYetToGetIt)
{
    struct Closing : Window {
        using Window::Window;
        // Closes the windows while the broadcast is still going through them, so the loop there
        // must cope with a list that shrinks.
        void UnitsChanged(int32_t) override { owner->CloseAllWindows(); }
    };
    NewView();
    NewView();
    app.AddWindow(new Closing(&app, kPlainWindowKind));
    app.BroadcastUnitsChanged(1);
    EXPECT_EQ(app.windows.size(), 1u);
    EXPECT_EQ(app.currentWindow, nullptr);
}

TEST_F(ApplicationTest, TheWindowsOfAGroupsMembersCloseWithIt)
{
    GGroup group, other;
    auto* const member = new GGroup;
    group.children.Append(member);
    const auto open = [this](const BaseObject* object) {
        PlainView& view = NewView();
        view.resourceId = kObjectWindowId;
        view.object = object;
        return &view;
    };
    PlainView* const staying = open(&other);
    open(member);
    open(member);
    // Only the group is named, yet both windows of its member must go, and the one of the
    // unrelated group stays and becomes current.
    app.CloseObjectWindows(&group);
    EXPECT_EQ(app.FindObjectWindow(member, Application::kAnyWindowType), nullptr);
    EXPECT_EQ(app.FindObjectWindow(&other, Application::kAnyWindowType), staying);
    EXPECT_EQ(app.currentWindow, staying);
}

TEST_F(ApplicationTest, WhatAClosedViewHasFreedGoesBackToTheSystem)
{
    if (!kHeapGivesMemoryBack)
        GTEST_SKIP();
    PlainView& view = NewView();
    LeaveFreedBlocks();
    const int64_t kept = ResidentBytes();
    app.CloseWindow(&view);
    // Half of the freed bytes is enough, since the heap may keep some and closing the view changes
    // the figure too.
    EXPECT_LT(ResidentBytes(), kept - kFreedBytes / 2);
}

} // namespace
