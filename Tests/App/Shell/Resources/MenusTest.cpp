/*
 * Loads menus and the accelerator table from the resource module and holds them against the enums
 * in the headers. A menu is first copied into a tree of plain items, which Visit walks so that the
 * tests can gather ids, texts and access keys without handles. Accelerators become names spelled
 * as in menu texts, so that both can be compared as strings. The tree of the main bar is built
 * anew for each test.
 */
#include "Platform/User/Menus/Menus.h"
#include "Platform/Kernel/Modules/ResourceRecords.h"
#include "Platform/Screen/Keys.h"
#include "Platform/User/Controls/AccessKey.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"
#include "Tests/App/Shell/Resources/ResourceFixture.h"

namespace {

class ResourceMenus : public ResourceFixture {
protected:
    struct Item {
        std::string text;
        int id = 0; // of a submenu: the one that names it; 0 for a separator
        std::vector<Item> items;
    };

    static std::vector<Item> ItemsOf(MenuHandle menu)
    {
        std::vector<Item> items(GetMenuItemCount(menu));
        for (int position = 0; Item & item : items) {
            char text[256] = {};
            GetMenuStringA(menu, position, text, sizeof text, MF_BYPOSITION);
            item.text = text;
            if (const MenuHandle submenu = GetSubMenu(menu, position)) {
                item.items = ItemsOf(submenu);
                // A submenu goes by the id of its first entry, so it needs at least one; front()
                // of an empty list is undefined.
                item.id = item.items.front().id;
            } else {
                item.id = static_cast<int>(GetMenuItemID(menu, position));
            }
            ++position;
        }
        return items;
    }

    Item Load(int id) const
    {
        const MenuHandle menu = LoadMenuA(module, id);
        // The menu itself becomes a root without text or id. When loading fails the root has no
        // items, which callers have to check before they use front(). The items are copies, so the
        // menu can be destroyed right after.
        const Item whole = {"", 0, menu ? ItemsOf(menu) : std::vector<Item>()};
        DestroyMenu(menu);
        return whole;
    }

    // Goes depth first, a submenu before its items. The root passed in is not visited itself.
    static void Visit(const Item& menu, const std::function<void(const Item&)>& visit)
    {
        for (const Item& item : menu.items) {
            visit(item);
            Visit(item, visit);
        }
    }

    // The commands by their keys, written as menus show them.
    std::map<std::string, int> Shortcuts() const
    {
        const std::map<int, std::string> signs = {{VK_OEM_OPEN, "["},  {VK_OEM_CLOSE, "]"},   {VK_OEM_PLUS, "+"},
                                                  {VK_OEM_MINUS, "-"}, {VK_OEM_COMMA, ","},   {VK_OEM_PERIOD, "."},
                                                  {VK_ADD, "Num +"},   {VK_SUBTRACT, "Num -"}};
        const ResourceHandle table = FindResourceA(module, kMainMenuBar, RT_ACCELERATOR);
        std::map<std::string, int> shortcuts;
        // Each record has four words: flags, key, command and one that the loop's step skips.
        // Reading one word more or less would shift all later records.
        for (RecordReader words(LockResource(table), SizeofResource(module, table)); !words.IsAtEnd(); words.Word()) {
            // Initializers in one declaration run from left to right, so the words arrive in the
            // order of the record.
            const int flags = words.Word(), key = words.Word(), command = words.Word();
            std::string name = std::string(flags & FCONTROL ? "Ctrl+" : "") + (flags & FALT ? "Alt+" : "") +
                               (flags & FSHIFT ? "Shift+" : "");
            // Other keys are taken as their own character: FCONTROL and FSHIFT with 'Z' give
            // "Ctrl+Shift+Z", while VK_F1 + 4 gives "F5".
            name += signs.contains(key)             ? signs.at(key)
                    : key >= VK_F1 && key <= VK_F12 ? "F" + std::to_string(key - VK_F1 + 1)
                                                    : std::string(1, static_cast<char>(key));
            EXPECT_TRUE(shortcuts.emplace(name, command).second) << name << " twice";
            EXPECT_FALSE(name.starts_with("Alt")) << name << " never arrives";
        }
        return shortcuts;
    }

    const Item bar = Load(kMainMenuBar);
};

TEST_F(ResourceMenus, EveryCommandThatDoesSomethingCanBeReached)
{
    std::set<int> reached;
    Visit(bar, [&](const Item& item) { reached.insert(item.id); });
    for (const auto& [keys, command] : Shortcuts())
        reached.insert(command);

    const std::set<int> elsewhere = {kMenuResetVariants, kMenuFirstWindow, kMenuLastWindow, kMenuFirstViewType,
                                     kMenuLastViewType};
    const std::set<int> idle = {
        kMenuExportPostScriptView, kMenuSpareViewA, kMenuSpareViewB,  kMenuFirstLens, kMenuLastLens,
        kMenuCustomLens,           kMenuCustomView, kMenuSpareMapping};
    // An equality, so it fails both ways: for a command that nothing reaches and for one listed
    // above that a menu or key does reach. A command that gains a menu item must leave those
    // lists.
    for (const auto& [name, id] : MembersOf("MenuCommandId"))
        EXPECT_EQ(reached.contains(id), !elsewhere.contains(id) && !idle.contains(id)) << name;
    for (int view = kMenuFirstStandardView; view <= kMenuLastStandardView; ++view)
        EXPECT_TRUE(reached.contains(view));
}

TEST_F(ResourceMenus, ItemsShowTheShortcutsThatWork)
{
    std::map<std::string, int> shortcuts = Shortcuts();
    shortcuts.insert({{"Del", kMenuClear}, {"Ctrl+Tab", kMenuToggleSelectionTool}}); // the message loop's
    Visit(bar, [&](const Item& item) {
        if (const size_t tab = item.text.find('\t'); tab != std::string::npos) {
            // Looking up an unknown name inserts 0, so an item that shows a shortcut without an
            // accelerator fails unless its own id is 0.
            EXPECT_EQ(shortcuts[item.text.substr(tab + 1)], item.id) << item.text;
        }
    });
}

TEST_F(ResourceMenus, SubmenusAreNamedAndTheirItemsHaveAccessKeysOfTheirOwn)
{
    std::string barKeys;
    for (const Item& menu : bar.items)
        barKeys += AccessKeyOf(menu.text);
    // The letters may come in any order, but each exactly once, so this also rules out two menus
    // with the same key.
    EXPECT_TRUE(std::ranges::is_permutation(barKeys, std::string("FEOVRWHD"))) << barKeys;

    std::map<int, size_t> sizes;
    Visit(bar, [&](const Item& menu) {
        if (menu.items.empty())
            return;
        // The first entry only carries the submenu's id. It is left out of the size and of the
        // access keys below.
        EXPECT_EQ(menu.items.front().text, "***") << menu.text;
        EXPECT_TRUE(sizes.emplace(menu.id, menu.items.size() - 1).second) << menu.text;
        // Starting with 0 makes an item whose access key comes out as 0 fail like a duplicate.
        // Separators, which have no text, are let through.
        std::set<char> keys = {0};
        for (const Item& item : std::span(menu.items).subspan(1))
            EXPECT_TRUE(item.text.empty() || keys.insert(AccessKeyOf(item.text)).second) << item.text;
    });
    for (const auto& [name, id] : MembersOf("SubmenuId"))
        EXPECT_EQ(sizes.contains(id), id != kSubmenuCaption) << name;
    EXPECT_EQ(sizes[kSubmenuWindow], 12u);
}

TEST_F(ResourceMenus, RenamedItemsKeepTheirAccessKeys)
{
    std::set<std::string> texts;
    // Only the part before the tab is kept, or the whole text when there is none. The access key's
    // mark stays in, so a replacement text has to match in that too.
    Visit(bar, [&](const Item& item) { texts.insert(item.text.substr(0, item.text.find('\t'))); });
    for (const auto& [name, index] : MembersOf("MenuItemString"))
        EXPECT_TRUE(index == kItemEndSequence || texts.contains(Text(kStringsMenuItems, index))) << name;
}

TEST_F(ResourceMenus, ListsHaveAnEntryForEachChoice)
{
    const std::map<int, size_t> counts = {
        {kChoicesStandardViews, 13}, {kChoicesViews, 14},    {kChoicesLenses, 5},         {kChoicesUnits, 4},
        {kChoicesTextDirections, 2}, {kChoicesSizeUnits, 3}, {kChoicesResolutionUnits, 2}};
    for (const auto& [name, id] : MembersOf("MenuResourceId")) {
        const Item menu = Load(id);
        // Both levels must have items before front() is used below. The assertion ends the test at
        // the first menu that fails.
        ASSERT_FALSE(menu.items.empty() || menu.items.front().items.empty()) << name;
        if (counts.contains(id)) {
            // Counts all entries of the first submenu; unlike the sizes of the bar's submenus,
            // nothing is taken off for a first entry.
            EXPECT_EQ(menu.items.front().items.size(), counts.at(id)) << name;
        }
    }
}

} // namespace
