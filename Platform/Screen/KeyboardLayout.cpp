/*
 * Tells what a place on the keyboard means in the user's layout: its key code, the shortcuts it
 * may stand for and the text it types. Printing keys are looked up in the display's key map, with
 * the layout and locks kept in `current` and `locks`. PlaceOfCharacter then turns signs back into
 * American keys, so that shortcuts of different layouts share one set of key codes.
 */
#include "Platform/Screen/KeyboardLayout.h"

#include "Platform/Kernel/TextCode.h"

#include <X11/XKBlib.h>
#include <X11/Xutil.h>
#include <X11/keysym.h>
#include <algorithm>

static constexpr uint32_t kMostLayouts = 4;

// The display counts as PC keyboards do, but from 8.
static KeyCode CodeOf(const KeyPlace& place)
{
    return static_cast<KeyCode>(place.scanCode + 8);
}

static bool IsDigit(int32_t key)
{
    return key >= '0' && key <= '9';
}

static bool IsAsciiSign(char32_t character)
{
    return character > ' ' && character <= '~';
}

KeyboardLayout::KeyboardLayout(Display* display)
    : display(display),
      altGr(XkbKeysymToModifiers(display, XK_ISO_Level3_Shift))
{
    XkbStateRec state = {};
    if (XkbGetState(display, XkbUseCoreKbd, &state) != Success)
        return;
    current = state.group;
    locks = state.locked_mods;
}

bool KeyboardLayout::HasAltGr() const
{
    constexpr KeyCode kRightAlt = 108;
    return XkbKeycodeToKeysym(display, kRightAlt, static_cast<int>(current), 0) == XK_ISO_Level3_Shift;
}

uint32_t KeyboardLayout::StateOf(const Modifiers& held) const
{
    return (held.hasShift ? ShiftMask : 0) | (held.hasAltGr ? altGr : 0);
}

// 0 for dead keys, and for all beyond Latin-1.
char32_t KeyboardLayout::CharacterAt(const KeyPlace& place, uint32_t layout, uint32_t state) const
{
    constexpr KeySym kLastLatin1 = 0xFF;
    unsigned int used = 0;
    KeySym symbol = NoSymbol;
    XkbLookupKeySym(display, CodeOf(place), XkbBuildCoreState(state, layout), &used, &symbol);
    // Latin-1 symbols have the numbers of their characters, and NoSymbol is 0 already.
    return symbol <= kLastLatin1 ? static_cast<char32_t>(symbol) : 0;
}

// In the user's layout, else in the first one that has ASCII there; 0 for none.
char KeyboardLayout::SignAt(const KeyPlace& place, const Modifiers& held) const
{
    for (uint32_t i = 0; i < kMostLayouts; ++i) {
        // With `current` at 2, the order is 2, 3, 0, 1.
        const char32_t character = CharacterAt(place, (current + i) % kMostLayouts, StateOf(held));
        if (IsAsciiSign(character))
            return static_cast<char>(character);
    }
    return 0;
}

// On some key of the user's layout, with Shift or without.
bool KeyboardLayout::HasSign(char sign) const
{
    return std::ranges::any_of(AllKeyPlaces(), [&](const KeyPlace& place) {
        const auto gives = [&](uint32_t state) {
            return CharacterAt(place, current, state) == static_cast<char32_t>(sign);
        };
        return IsPrinting(place) && (gives(0) || gives(ShiftMask));
    });
}

int32_t KeyboardLayout::KeyAt(const KeyPlace& place) const
{
    if (!IsPrinting(place) || IsDigit(place.key))
        return place.key;
    bool isShifted = false;
    const KeyPlace* const named = PlaceOfCharacter(SignAt(place, {}), &isShifted);
    // On a German layout, the key at the American Y types z and becomes 'Z'. A sign that takes
    // Shift on the American keyboard would name another stroke, so the place's own key is kept.
    return named && !isShifted ? named->key : place.key;
}

std::vector<ShortcutKey> KeyboardLayout::ShortcutsAt(const KeyPlace& place, const Modifiers& held) const
{
    if (!IsPrinting(place))
        return {};
    std::vector<ShortcutKey> shortcuts;
    // On a French layout, Shift with the first digit key types '1', and without Shift it is '&'.
    // The '1' gives {'1', true} and {'1', false}; the '&' is a shifted '7' in the table and is
    // skipped; the digit's place adds {'1', true} again.
    const char typed = SignAt(place, held), plain = SignAt(place, {.hasAltGr = held.hasAltGr});
    for (const char sign : {typed, plain}) {
        bool isShifted = false;
        const KeyPlace* const named = PlaceOfCharacter(sign, &isShifted);
        if (!named || (isShifted && IsDigit(named->key)))
            continue; // no menu shows Ctrl+&
        shortcuts.push_back({named->key, isShifted || held.hasShift});
        if (sign == typed) // Shift may be only what it takes to type it
            shortcuts.push_back({named->key, isShifted});
    }
    // A Russian letter is not ASCII, so its place also counts as the American key. On a French
    // layout, the key at Q types a, and q is elsewhere: adding 'Q' here would give that shortcut
    // two keys.
    const bool isTypedElsewhere = IsAsciiSign(CharacterAt(place, current, 0)) && HasSign(place.plain);
    if (!held.hasAltGr && (IsDigit(place.key) || !isTypedElsewhere))
        shortcuts.push_back({place.key, held.hasShift});
    // One empty entry sets a printing key without shortcuts apart from other keys, which give an
    // empty list.
    if (shortcuts.empty())
        shortcuts.emplace_back();
    return shortcuts;
}

std::string KeyboardLayout::TextAt(const KeyPlace& place, const Modifiers& held) const
{
    // CodeOf ignores isExtended, so VK_HOME, 0x47, would be looked up as the keypad's 7.
    if (place.isExtended)
        return "";
    XKeyEvent press = {};
    press.type = KeyPress;
    press.display = display;
    press.keycode = CodeOf(place);
    press.state = XkbBuildCoreState(StateOf(held) | locks, current);
    char latin1[8];
    const int length = XLookupString(&press, latin1, sizeof latin1, nullptr, nullptr);
    std::string text;
    // Control characters, such as that of Return, are not text. The casts matter where char is
    // signed: 0xE9 would count as negative and be dropped.
    for (const char character : std::string_view(latin1, static_cast<size_t>(length)))
        if (static_cast<uint8_t>(character) >= ' ' && character != '\x7F')
            AppendUtf8(text, static_cast<uint8_t>(character));
    return text;
}
