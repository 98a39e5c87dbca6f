/*
 * Builds a menu from the menu resource of a module. The records are read in one pass, and the
 * items of a submenu follow the item that opens it, so reading recurses. A record that cannot be
 * read or added fails the whole load.
 */
#include "Platform/Kernel/Modules/ResourceRecords.h"
#include "Platform/User/Menus/Menus.h"

static constexpr int32_t kDeepest = 16; // menu within menu

static MenuHandle ReadMenu(RecordReader& reader, int32_t depth);

static bool ReadItem(RecordReader& reader, MenuHandle menu, int32_t depth, bool& isLast)
{
    const uint32_t flags = reader.Word();
    const uint16_t id = reader.Word();
    const std::string text = reader.Text();
    isLast = flags & MF_END;
    if (!reader.IsGood())
        return false;
    if (!(flags & MF_POPUP))
        return AppendMenuA(menu, flags, id, text.c_str());
    // Limits the recursion that the data can cause: a submenu nested deeper makes the load fail.
    const MenuHandle submenu = depth < kDeepest ? ReadMenu(reader, depth + 1) : nullptr;
    return submenu && AppendMenuA(menu, flags, static_cast<uintptr_t>(AsParam(submenu)), text.c_str());
}

static MenuHandle ReadMenu(RecordReader& reader, int32_t depth)
{
    const MenuHandle menu = CreatePopupMenu();
    for (bool isLast = false; !isLast;)
        if (!ReadItem(reader, menu, depth, isLast)) {
            // No half-built menu is handed out.
            DestroyMenu(menu);
            return nullptr;
        }
    return menu;
}

MenuHandle LoadMenuA(ModuleHandle module, NameOrNumber name)
{
    const ResourceHandle resource = FindResourceA(module, name, RT_MENU);
    const void* data = LockResource(LoadResource(module, resource));
    if (!data)
        return nullptr;
    RecordReader reader(data, SizeofResource(module, resource));
    return ReadMenu(reader, 0);
}
