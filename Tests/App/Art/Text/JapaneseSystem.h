#pragma once

#include "Platform/Kernel/Locale.h"

// While it exists, texts may have characters of two bytes.
struct JapaneseSystem {
    static constexpr uint16_t kJapanese = 17;

    JapaneseSystem() { SetLocaleSettings({.systemLanguage = kJapanese}); }
    ~JapaneseSystem() { SetLocaleSettings({}); }
};
