/*
 * Checks which shortcut a key press gives under various keyboard layouts. Each layout is set on a
 * virtual X server, KeyboardLayout is built from it, and for each sign in kShortcuts the press
 * that should give it is tried. Presses are written as places on an American keyboard, whatever
 * the keys type in the layout.
 */
#include "Platform/Screen/KeyboardLayout.h"
#include "Tests/Platform/Screen/VirtualDisplay.h"

#include <X11/Xlib.h>
#include <gtest/gtest.h>

namespace {

constexpr std::string_view kShortcuts = "+-[]zyaw1"; // of a program; all with Ctrl

// Which of them a press gives, 0 for none. "S8" is the key that is 8 on an American keyboard, with Shift; G is AltGr.
char ShortcutOf(const KeyboardLayout& layout, const std::string& keys)
{
    bool isShifted = false;
    // Only the place counts here; whether Shift or AltGr is held comes from the prefix in keys.
    const KeyPlace* const place = PlaceOfCharacter(keys.back(), &isShifted);
    // A press may stand for several shortcuts; the first that the program knows wins. '+' for
    // example is the key of '=' with Shift, so both the key and hasShift have to match.
    for (const ShortcutKey& pressed : layout.ShortcutsAt(*place, {keys.starts_with("S"), keys.starts_with("G")}))
        for (const char sign : kShortcuts)
            if (PlaceOfCharacter(sign, &isShifted)->key == pressed.key && isShifted == pressed.hasShift)
                return sign;
    return 0;
}

} // namespace

TEST(KeyboardLayout, CtrlGoesByWhatTheKeysTypeAndElseByTheirPlace)
{
    // keys[i] belongs to kShortcuts[i]. With "de" the plus is typed by the key at the American ],
    // hence "]" comes first, and z and y change places. French is there twice, as [ is reached
    // both by AltGr with 5 and by its American place. With "fr,ru" Russian is current, yet z is
    // still at the French place, W.
    const struct {
        const char* layouts;
        uint32_t current;
        std::vector<std::string> keys; // of the shortcuts
    } cases[] = {
        {"us", 0, {"S=", "-", "[", "]", "z", "y", "a", "w", "1"}},
        {"de", 0, {"]", "/", "G8", "G9", "y", "z", "a", "w", "1"}},
        {"us,de", 1, {"]", "/", "G8", "G9", "y", "z", "a", "w", "1"}},
        {"fr", 0, {"S=", "6", "G5", "G-", "w", "y", "q", "z", "S1"}},
        {"fr", 0, {"S=", "6", "[", "]", "w", "y", "q", "z", "1"}},
        {"se", 0, {"-", "/", "G8", "G9", "z", "y", "a", "w", "1"}},
        {"dk", 0, {"-", "/", "G8", "G9", "z", "y", "a", "w", "1"}},
        {"es", 0, {"]", "/", "G[", "G]", "z", "y", "a", "w", "1"}},
        {"it", 0, {"]", "/", "G[", "G]", "z", "y", "a", "w", "1"}},
        {"cz", 0, {"1", "/", "[", "]", "y", "z", "a", "w", "S1"}},
        {"tr", 0, {"S4", "=", "G8", "G9", "z", "y", "a", "w", "1"}},
        {"us(dvorak)", 0, {"S]", "'", "-", "=", "/", "t", "a", ",", "1"}},
        {"ru", 0, {"S=", "-", "[", "]", "z", "y", "a", "w", "1"}},
        {"us,ru", 1, {"S=", "-", "[", "]", "z", "y", "a", "w", "1"}},
        {"il", 0, {"S=", "-", "]", "[", "z", "y", "a", "w", "1"}}, // W types an apostrophe there
        {"fr,ru", 1, {"S=", "-", "[", "]", "w", "y", "q", "z", "1"}},
    };
    const VirtualDisplay server;
    if (!server.IsRunning())
        GTEST_SKIP() << "Xvfb is not installed";
    Display* const display = XOpenDisplay(nullptr);
    for (const auto& c : cases) {
        // The second value is the index of the current layout among those named, so 1 in "us,de"
        // is German.
        server.SetKeyboard(c.layouts, c.current);
        const KeyboardLayout layout(display);
        for (size_t i = 0; i < c.keys.size(); ++i)
            EXPECT_EQ(ShortcutOf(layout, c.keys[i]), kShortcuts[i]) << c.layouts << ", " << c.keys[i];
    }
    server.SetKeyboard("us(dvorak)");
    // On this layout the key at Q types an apostrophe; 0 says that none of the nine shortcuts
    // matches.
    EXPECT_EQ(ShortcutOf(KeyboardLayout(display), "q"), 0) << "the quote is no Ctrl+Q";
    XCloseDisplay(display);
}
