#pragma once

#include "Platform/User/Windows/Windows.h"

// Which window is active, which has the focus and whether the desktop gives the program its keyboard.

// `how` is WA_ACTIVE or WA_CLICKACTIVE. Null: none.
void Activate(WindowHandle window, uint32_t how);
// A press on the window comes: it becomes active with the documents around it, before it hears of the press.
void ActivateByPress(WindowHandle window);
// The focus follows the activation, unless it is there already.
void SettleFocus();
// The window is hidden, disabled or going away: others take over what it or one of its children holds.
void PassOnActivation(WindowHandle window);
void PassOnFocus(WindowHandle window);
// The desktop gave the keyboard to the program, or to another one.
void SetProgramActive(bool active);
// Programs look at the clipboard when they become active. Something new has come since.
void LookAtClipboard();

void ResetActivation();
