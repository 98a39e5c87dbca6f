#include "App/Framework/Services/UIStrings.h"

#include "App/Framework/Application/Application.h"
#include "Platform/Gdi/Text/TextDrawing.h"
#include "Platform/Kernel/Locale.h"
#include "Platform/Kernel/Modules/Resources.h"
#include "Resources/StringIds.h"

#include <charconv>
#include <cstdlib>

std::string LoadResourceString(uint32_t number)
{
    char text[256] = "";
    if (application && application->resourceModule)
        LoadStringA(application->resourceModule, number, text, sizeof text);
    return text;
}

std::string LoadUIString(int group, int index)
{
    constexpr int kFirstGroup = 128, kLastGroup = 326, kGroupSize = 100;
    if (group < kFirstGroup || group > kLastGroup || index < 1 || index > kGroupSize)
        return {};
    return LoadResourceString(static_cast<uint32_t>(group * kGroupSize + index));
}

std::string FillInText(std::string_view format, std::initializer_list<std::string_view> texts)
{
    std::string filled;
    const std::string_view* next = texts.begin();
    for (std::size_t sign; (sign = format.find('%')) != std::string_view::npos;) {
        const std::size_t kind = format.find_first_not_of("0123456789.-+lh", sign + 1);
        if (kind == std::string_view::npos)
            break;
        filled += format.substr(0, sign);
        if (format[kind] == '%')
            filled += '%';
        else if (next != texts.end())
            filled += *next++;
        format.remove_prefix(kind + 1);
    }
    return filled += format;
}

std::string FormatFloat(float value, int decimals)
{
    constexpr int kAllDecimals = 6;
    char digits[64]; // the largest float has 39 before its point
    std::string text(digits,
                     std::to_chars(digits, std::end(digits), value, std::chars_format::fixed, kAllDecimals).ptr);
    const std::size_t point = text.find('.');
    if (point != std::string::npos && decimals != 0)
        text.resize(point + 1 + std::clamp(decimals, 0, kAllDecimals));
    return text;
}

bool IsJapaneseSystem()
{
    constexpr uint16_t kPrimaryLanguage = 0x3FF, kJapanese = 17;
    return (GetSystemDefaultLangID() & kPrimaryLanguage) == kJapanese;
}

// A face that begins with an asterisk is the kind's own.
static FontHandle MakeUIFont(int kind, std::string face, int size, int weight)
{
    if (IsJapaneseSystem())
        return GetStockObject(DEFAULT_GUI_FONT);
    if (face.starts_with('*')) {
        if (kind == kTextFont)
            return GetStockObject(SYSTEM_FONT);
        face = kind == kFixedFont ? "Courier" : "MS Sans Serif";
    }
    return CreateFontA(-size, weight == 0 ? FW_NORMAL : weight == 1 ? FW_BOLD : weight, face.c_str());
}

bool GetUIFont(int kind, FontHandle& font)
{
    constexpr int kTextsOfAFont = 3;
    static FontHandle fonts[kDialogFont + 1];

    font = GetStockObject(SYSTEM_FONT);
    if (kind < kFixedFont || kind > kDialogFont)
        return false;
    if (!fonts[kind]) {
        const auto text = [kind](int index) { return LoadUIString(kStringsFonts, kind * kTextsOfAFont + index); };
        const std::string face = text(1), size = text(2), weight = text(3);
        if (face.empty() || size.empty() || weight.empty())
            return false;
        fonts[kind] = MakeUIFont(kind, face, std::atoi(size.c_str()), std::atoi(weight.c_str()));
    }
    font = fonts[kind];
    return true;
}
