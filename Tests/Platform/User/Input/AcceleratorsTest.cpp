/*
 * Checks which key presses become commands through an accelerator table, and what the menu has to
 * say about them. The constructor writes a table into a module file, loads it back and makes a
 * window whose procedure logs menu requests, commands and characters in told. Press clears that
 * log, plays one key through a loop with TranslateAcceleratorA and returns what was logged, so
 * that a test compares a single string.
 */
#include "Platform/Kernel/Modules/RecordWriter.h"
#include "Platform/Kernel/Modules/ResourceRecords.h"
#include "Platform/Kernel/Modules/ResourceTable.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"
#include "Tests/Platform/User/Menus/MenuSource.h"
#include "Tests/Platform/User/Windows/WindowFixture.h"

class Accelerators : public WindowFixture {
protected:
    Accelerators()
    {
        RecordWriter record;
        const auto add = [&](uint16_t flags, int32_t key, uint16_t command) {
            // An entry is four words: flags, key, command and a zero that fills it up.
            for (int32_t number : {int32_t{flags}, key, int32_t{command}, 0})
                record.Word(static_cast<uint16_t>(number));
        };
        add(FVIRTKEY | FCONTROL, 'C', 303);
        add(FVIRTKEY | FCONTROL | FSHIFT, 'C', 304);
        add(FVIRTKEY, VK_F6, 401);
        add(FVIRTKEY | FALT, VK_BACK, 300);
        // Without FVIRTKEY the entry is matched by the character that was typed, not by the key.
        add(0, '+', 505);
        add(FVIRTKEY | FCONTROL, 'D', 1101); // in no menu
        folder.Write("keys", ResourceTable::Pack({{RT_ACCELERATOR, 1, record.Take()}}));
        module = LoadLibraryExA(folder.Program("keys").c_str(), LOAD_LIBRARY_AS_DATAFILE);
        table = LoadAcceleratorsA(module, 1);

        main = MakeMain([this](WindowHandle, uint32_t message, WPARAM wParam, LPARAM) -> std::optional<LRESULT> {
            if (message == WM_INITMENU) {
                told += "menu ";
                // Disabled only when the menu is asked, so the command can be held back only if
                // WM_INITMENU comes before the item's state is read.
                EnableMenuItem(bar, 304, MF_GRAYED);
            }
            // A high word of 1 marks a command from an accelerator; others get a question mark,
            // which no expected string has.
            if (message == WM_COMMAND)
                told += std::to_string(LowWord(wParam)) + (HighWord(wParam) == 1 ? " " : "? ");
            if (message == WM_CHAR)
                told += std::string("'") + static_cast<char>(wParam) + "' ";
            return {};
        });
        bar = MakeMenu({{"Edit", 0, 0, {{"Copy", 303}, {"Paste", 304}, {"Undo", 300, MF_DISABLED}}},
                        {"View", 0, MF_GRAYED, {{"Palette", 401}, {"Zoom", 505}}}});
        SetMenu(main, bar);
        RunUntilIdle();
    }
    // The module is freed before the members go, among them the folder with its file.
    ~Accelerators() override { FreeLibrary(module); }

    std::string Press(const std::string& key)
    {
        told.clear();
        screen.At(screen.Milliseconds() + 10).Key(key, key == "+" ? key : "");
        WindowMessage message;
        // A key that became a command must not be translated too, or its character would follow.
        while (GetMessageA(&message, nullptr, 0, 0))
            if (!TranslateAcceleratorA(main, table, &message)) {
                TranslateMessage(&message);
                DispatchMessageA(&message);
            }
        return told;
    }

    const TemporaryFolder folder;
    ModuleHandle module = nullptr;
    AcceleratorHandle table = nullptr;
    WindowHandle main = nullptr;
    MenuHandle bar = nullptr;
    std::string told;
};

TEST_F(Accelerators, AskTheMenuAndLeaveDisabledItemsAlone)
{
    // "menu " alone means that the menu was asked and refused the command. An empty string means
    // that no entry matched, so nobody was asked.
    const struct {
        const char* what;
        const char* key;
        const char* told;
    } cases[] = {
        {"an item that is to be had", "Ctrl+C", "menu 303 "},
        {"one that the program disables when asked", "Ctrl+Shift+C", "menu "},
        {"disabled from the start, with Alt", "Alt+Backspace", "menu "},
        {"in a disabled menu", "F6", "menu "},
        {"in no menu", "Ctrl+D", "menu 1101 "},
        {"other modifiers are other keys", "Shift+F6", ""},
        {"no accelerator", "x", "'x' "},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Press(c.key), c.told) << c.what;

    EnableMenuItem(bar, 1, MF_BYPOSITION | MF_ENABLED);
    EXPECT_EQ(Press("F6"), "menu 401 ");
    EXPECT_EQ(Press("+"), "menu 505 ") << "by its character";
    EnableWindow(main, false);
    EXPECT_EQ(Press("Ctrl+C"), "");
}

TEST_F(Accelerators, TakeTheFirstMeaningOfAKeyThatTheyKnow)
{
    // The first meaning has no entry. 'C' gives 303 and is taken before 'D', which would give
    // 1101.
    const std::vector<ShortcutKey> meanings = {{VK_OEM_PLUS, true}, {'C', false}, {'D', false}};
    screen.KeyDown(VK_CONTROL).Add({.kind = ScreenEvent::kKeyDown, .key = VK_OEM_CLOSE, .shortcuts = meanings});
    // Shift has no entry of its own; pressing it just plays the waiting events and returns the
    // log.
    EXPECT_EQ(Press("Shift"), "menu 303 ");
}

TEST_F(Accelerators, AreTheSameTableEachTime)
{
    EXPECT_EQ(LoadAcceleratorsA(module, 1), table);
    EXPECT_EQ(LoadAcceleratorsA(module, 2), nullptr);
    // F6 is in the table, so the refusals below come from the null table and the null window.
    const WindowMessage key = {.window = main, .message = WM_KEYDOWN, .wParam = VK_F6};
    EXPECT_FALSE(TranslateAcceleratorA(main, nullptr, &key));
    EXPECT_FALSE(TranslateAcceleratorA(nullptr, table, &key));
}
