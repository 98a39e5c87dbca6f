#pragma once

#include "Tests/Platform/Screen/ScriptedScreen.h"

#include <initializer_list>

// One after the other, as a user presses them who reads what comes up: "Tab", "Alt+P".
inline void PressKeys(ScriptedScreen& screen, std::initializer_list<const char*> keys)
{
    for (const char* const key : keys)
        screen.After(600).Key(key);
}
