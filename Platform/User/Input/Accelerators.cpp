/*
 * Turns key presses into menu commands by means of tables read from the module's resources.
 * LoadAcceleratorsA reads a table and hands out its address; TranslateAcceleratorA tries each
 * reading of the key against the entries and lets RunCommand act on the first match. The modifiers
 * are looked up as of the last message taken from the queue, so a message has to be tried before
 * the next one is taken.
 */
#include "Platform/Kernel/Modules/ResourceRecords.h"
#include "Platform/User/Input/Input.h"
#include "Platform/User/Input/KeyStates.h"
#include "Platform/User/Menus/MenuRecord.h"
#include "Platform/User/Windows/WindowTree.h"

struct AcceleratorKey {
    uint16_t flags;
    uint16_t key; // VK_... with FVIRTKEY, else a character
    uint16_t command;
};

struct AcceleratorTable {
    std::vector<AcceleratorKey> keys;
};

AcceleratorHandle LoadAcceleratorsA(ModuleHandle module, NameOrNumber name)
{
    static std::map<std::pair<ModuleHandle, ResourceHandle>, AcceleratorTable> tables; // live as long as the program
    const ResourceHandle resource = FindResourceA(module, name, RT_ACCELERATOR);
    const void* data = LockResource(LoadResource(module, resource));
    if (!data)
        return nullptr;
    // A second load of the same resource finds the table filled and gives the same address.
    // Addresses in a std::map stay valid while others are added.
    const auto [place, isNew] = tables.try_emplace({module, resource});
    RecordReader reader(data, SizeofResource(module, resource));
    while (isNew && !reader.IsAtEnd()) {
        const uint16_t flags = reader.Word(), key = reader.Word(), command = reader.Word();
        // The fourth word of an entry is read just to reach the next one.
        reader.Word();
        if (reader.IsGood())
            place->second.keys.push_back({flags, key, command});
    }
    return &place->second;
}

// What the key last taken may stand for, the likeliest first.
static std::vector<ShortcutKey> PressedShortcuts(const WindowMessage& message)
{
    const std::vector<ShortcutKey>& known = KeysAtLastMessage().shortcuts;
    if (!known.empty())
        return known;
    return {{static_cast<int32_t>(message.wParam), GetKeyState(VK_SHIFT) < 0}};
}

static bool Matches(const AcceleratorKey& key, const WindowMessage& message, const ShortcutKey& pressed)
{
    // Character entries ask for no modifiers but Alt, which decides between WM_SYSCHAR and
    // WM_CHAR.
    if (!(key.flags & FVIRTKEY))
        return key.key == message.wParam && message.message == (key.flags & FALT ? WM_SYSCHAR : WM_CHAR);
    const auto isHeld = [](int32_t modifier) { return GetKeyState(modifier) < 0; };
    // All three modifiers must agree, so an entry for Ctrl+S does not answer to Ctrl+Alt+S. Shift
    // comes from the reading, not from the keyboard.
    return (message.message == WM_KEYDOWN || message.message == WM_SYSKEYDOWN) && key.key == pressed.key &&
           pressed.hasShift == bool(key.flags & FSHIFT) && isHeld(VK_CONTROL) == bool(key.flags & FCONTROL) &&
           isHeld(VK_MENU) == bool(key.flags & FALT);
}

// The program brings its menu up to date first: only then does the item say whether the command is to be had.
static void RunCommand(WindowHandle window, uint16_t command)
{
    if (const MenuHandle menu = GetMenu(window))
        SendMessageA(window, WM_INITMENU, reinterpret_cast<WPARAM>(menu), 0);
    const MenuPlace place = FindMenuItem(GetMenu(window), command, MF_BYCOMMAND);
    // A command that no menu holds is sent regardless. The 1 in the high half marks an
    // accelerator: command 100 arrives as 0x10064.
    if (!place.menu || (place.isReachable && !place.Item().IsDisabled()))
        SendMessageA(window, WM_COMMAND, command | 1u << 16, 0);
}

bool TranslateAcceleratorA(WindowHandle window, AcceleratorHandle table, const WindowMessage* message)
{
    const WindowRecord* record = RecordOf(window);
    if (!record || !table || !IsUsable(*record))
        return false;
    for (const ShortcutKey& pressed : PressedShortcuts(*message))
        for (const AcceleratorKey& key : table->keys)
            if (Matches(key, *message, pressed)) {
                RunCommand(window, key.command);
                // The key counts as used even when RunCommand held the command back.
                return true;
            }
    return false;
}
