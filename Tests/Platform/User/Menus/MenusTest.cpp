#include "Platform/Kernel/Modules/RecordWriter.h"
#include "Platform/Kernel/Modules/ResourceTable.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"
#include "Tests/Platform/User/Menus/MenuSource.h"

#include <gtest/gtest.h>

static MenuHandle MakeBar()
{
    return MakeMenu({{"File", 0, 0, {{"New", 200}, {"-"}, {"Exit", 212}}},
                     {"View", 0, 0, {{"Zoom", 450}, {"Tool", 0, 0, {{"Square", 1002}}}}}});
}

TEST(Menus, CommandsAreFoundInTheWholeTreeAndPositionsInOneMenu)
{
    const struct {
        const char* what;
        void (*edit)(MenuHandle bar);
        const char* result;
    } cases[] = {
        {"nothing", [](MenuHandle) {}, "File(New=200 - Exit=212) View(Zoom=450 Tool(Square=1002))"},
        {"states by command",
         [](MenuHandle bar) {
             EXPECT_EQ(EnableMenuItem(bar, 1002, MF_GRAYED), MF_ENABLED);
             EXPECT_EQ(EnableMenuItem(bar, 1002, MF_DISABLED), MF_GRAYED);
             EXPECT_EQ(CheckMenuItem(bar, 200, MF_CHECKED), MF_UNCHECKED);
             EXPECT_EQ(CheckMenuItem(bar, 999, MF_CHECKED), kNoMenuItem);
         },
         "File(New=200c - Exit=212) View(Zoom=450 Tool(Square=1002d))"},
        {"states by position", [](MenuHandle bar) { EnableMenuItem(bar, 1, MF_BYPOSITION | MF_GRAYED); },
         "File(New=200 - Exit=212) View(Zoom=450 Tool(Square=1002))g"},
        {"inserted before a command", [](MenuHandle bar) { InsertMenuA(bar, 1002, MF_CHECKED, 1001, "Rectangle"); },
         "File(New=200 - Exit=212) View(Zoom=450 Tool(Rectangle=1001c Square=1002))"},
        {"inserted by position and beyond the end",
         [](MenuHandle bar) {
             InsertMenuA(GetSubMenu(bar, 0), 0, MF_BYPOSITION, 1, "First");
             InsertMenuA(GetSubMenu(bar, 0), 99, MF_BYPOSITION, 2, "Last");
             EXPECT_FALSE(InsertMenuA(bar, 999, MF_BYCOMMAND, 3, "Nowhere"));
         },
         "File(First=1 New=200 - Exit=212 Last=2) View(Zoom=450 Tool(Square=1002))"},
        {"modified: states are those of the call", [](MenuHandle bar) { ModifyMenuA(bar, 450, MF_GRAYED, 451, "In"); },
         "File(New=200 - Exit=212) View(In=451g Tool(Square=1002))"},
        {"deleted",
         [](MenuHandle bar) {
             DeleteMenu(bar, 200, MF_BYCOMMAND);
             DeleteMenu(bar, 1, MF_BYPOSITION);
             EXPECT_FALSE(DeleteMenu(bar, 1, MF_BYPOSITION));
         },
         "File(- Exit=212)"},
    };
    for (const auto& c : cases) {
        const MenuHandle bar = MakeBar();
        c.edit(bar);
        EXPECT_EQ(Describe(bar), c.result) << c.what;
        EXPECT_TRUE(DestroyMenu(bar));
    }
}

TEST(Menus, GoWithTheMenuThatHoldsThem)
{
    const MenuHandle bar = MakeBar(), file = GetSubMenu(bar, 0), view = GetSubMenu(bar, 1), tool = GetSubMenu(view, 1);
    EXPECT_FALSE(AppendMenuA(tool, MF_POPUP, static_cast<uintptr_t>(AsParam(view)), "Endless"));

    EXPECT_TRUE(RemoveMenu(bar, 0, MF_BYPOSITION));
    EXPECT_EQ(GetMenuItemCount(file), 3) << "removing leaves it";
    EXPECT_TRUE(ModifyMenuA(view, 1, MF_BYPOSITION, 5, "No menu any more"));
    EXPECT_EQ(GetMenuItemCount(tool), -1);
    EXPECT_TRUE(DestroyMenu(bar));
    EXPECT_EQ(GetMenuItemCount(view), -1);
    EXPECT_FALSE(DestroyMenu(bar));
    EXPECT_FALSE(AppendMenuA(bar, 0, 1, "Gone"));
    EXPECT_EQ(GetMenuState(nullptr, 0, MF_BYPOSITION), kNoMenuItem);
    DestroyMenu(file);
}

TEST(Menus, LoadFromResources)
{
    RecordWriter record;
    const auto add = [&](uint32_t flags, uint16_t id, const char* text) {
        record.Word(static_cast<uint16_t>(flags));
        record.Word(id);
        record.Text(text);
    };
    add(MF_POPUP, 0, "File");
    add(0, 200, "New");
    add(MF_POPUP | MF_END, 0, "Recent");
    add(MF_GRAYED | MF_END, 250, "None");
    add(MF_CHECKED | MF_END, 100, "About");
    const std::string whole = record.Take();
    const TemporaryFolder folder;
    folder.Write("menus", ResourceTable::Pack({{RT_MENU, 1, whole}, {RT_MENU, 2, whole.substr(0, whole.size() - 9)}}));
    const ModuleHandle module = LoadLibraryExA(folder.Program("menus").c_str(), LOAD_LIBRARY_AS_DATAFILE);

    const MenuHandle menu = LoadMenuA(module, 1);
    EXPECT_EQ(Describe(menu), "File(New=200 Recent(None=250g)) About=100c");
    DestroyMenu(menu);
    EXPECT_EQ(LoadMenuA(module, 2), nullptr) << "it ends too early";
    EXPECT_EQ(LoadMenuA(module, 3), nullptr);
    FreeLibrary(module);
}
