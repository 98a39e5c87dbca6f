#include "App/Framework/Services/Keyboard.h"

#include "App/Framework/Services/Input.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/Framework/Windows/EventRecord.h"
#include "Platform/Kernel/Locale.h"
#include "Platform/User/User.h"

#include <algorithm>

namespace {

// Of a key's lParam
constexpr LPARAM kExtendedKey = 1 << 24, kWithAlt = 1 << 29;
constexpr LPARAM kScanCodeMask = 0xFF << 16 | kExtendedKey, kLeftControlScanCode = 0x1D << 16;

struct EditingKey {
    int32_t key;
    uint8_t character;
    uint8_t onKeypad; // with NumLock
    bool movesCaret;
};

constexpr EditingKey kEditingKeys[] = {
    {VK_PRIOR, kPageUpKey, '9', true},      {VK_NEXT, kPageDownKey, '3', true},  {VK_END, kEndKey, kEndKey, true},
    {VK_HOME, kHomeKey, '7', true},         {VK_LEFT, kLeftArrowKey, '4', true}, {VK_UP, kUpArrowKey, '8', true},
    {VK_RIGHT, kRightArrowKey, '6', true},  {VK_DOWN, kDownArrowKey, '2', true}, {VK_INSERT, 0, '0', false},
    {VK_DELETE, kBackspaceKey, '.', false},
};

// Some Japanese keyboards have no NumLock.
bool HasNumLock()
{
    constexpr int32_t kJapanese = 7, kSubtypesWithout = 0x01 | 0x04 | 0x08;
    return GetKeyboardType(0) != kJapanese || !(GetKeyboardType(1) & kSubtypesWithout);
}

bool MayHaveAltGr()
{
    constexpr uint32_t kPrimaryLanguage = 0x3FF, kChinese = 4, kEnglish = 9, kJapanese = 17, kKorean = 18;
    const uint32_t language = GetKeyboardLayout() & kPrimaryLanguage;
    return language != kChinese && language != kEnglish && language != kJapanese && language != kKorean;
}

uint8_t CharacterOf(int32_t key)
{
    if (key >= VK_NUMPAD0 && key <= VK_NUMPAD9)
        return static_cast<uint8_t>('0' + key - VK_NUMPAD0);
    switch (key) {
    case VK_MULTIPLY:
        return '*';
    case VK_ADD:
        return '+';
    case VK_SUBTRACT:
        return '-';
    case VK_DECIMAL:
        return '.';
    case VK_DIVIDE:
        return '/';
    default:
        return key >= VK_BACK ? static_cast<uint8_t>(key) : 0;
    }
}

} // namespace

uint8_t TranslateKey(uint32_t virtualKey, LPARAM lParam, bool& eat, bool digits)
{
    const auto key = static_cast<int32_t>(virtualKey);
    const EditingKey* const editing = std::ranges::find(kEditingKeys, key, &EditingKey::key);
    if (editing == std::end(kEditingKeys)) {
        eat = true;
        return digits ? CharacterOf(key) : 0;
    }
    eat = !editing->movesCaret;
    const bool isOnKeypad = HasNumLock() && !(lParam & kExtendedKey) && (GetKeyState(VK_NUMLOCK) & 1);
    return isOnKeypad ? editing->onKeypad : editing->character;
}

uint8_t TranslateEnterKey(uint32_t character, LPARAM lParam)
{
    if (character == kReturnKey && (lParam & kExtendedKey))
        return kEnterKey;
    return static_cast<uint8_t>(character);
}

bool IsAltGrKey(uint32_t, LPARAM lParam)
{
    const bool mayBePartOfIt = (lParam & kScanCodeMask) == kLeftControlScanCode ||
                               (lParam & (kExtendedKey | kWithAlt)) == (kExtendedKey | kWithAlt);
    if (!AltGrDown && mayBePartOfIt && MayHaveAltGr())
        AltGrDown = WasKeyDown(VK_MENU) && WasKeyDown(VK_CONTROL);
    return AltGrDown;
}

bool IsEditControl(WindowHandle window)
{
    return IsOfClass(window, "edit");
}

char ReadDecimalSeparator()
{
    char text[256] = "";
    GetLocaleInfoA(LOCALE_USER_DEFAULT, LOCALE_SDECIMAL, text, sizeof text);
    return *text ? *text : '.';
}
