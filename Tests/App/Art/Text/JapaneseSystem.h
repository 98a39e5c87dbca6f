#pragma once

#include "Platform/Kernel/Locale.h"

// While it exists, texts may have characters of two bytes.
struct JapaneseSystem {
    JapaneseSystem() { SetLocaleSettings({.systemLanguage = 0x411}); }
    ~JapaneseSystem() { SetLocaleSettings({}); }
};
