#pragma once

#include "Platform/Gdi/GdiObjects.h"

#include <initializer_list>
#include <string>
#include <string_view>

// Every text that the user sees comes from the resources. One that is missing is empty.
std::string LoadUIString(int group, int index); // groups 128 to 326, indexes 1 to 100
std::string LoadResourceString(uint32_t number);

// Puts the texts in the places of "%s", "%d" and their like, in order; "%%" is a per cent sign.
std::string FillInText(std::string_view format, std::initializer_list<std::string_view> texts);

// Cut, never rounded, behind that many of six decimals; 0 keeps all six, fewer than 0 only the point.
std::string FormatFloat(float value, int decimals);

enum UIFontKind { kFixedFont = 0, kTextFont = 1, kOldDialogFont = 2, kLabelFont = 3, kDialogFont = 4 };
// The font is kept for the life of the program. False, with the system's font, when the resources lack its description.
bool GetUIFont(int kind, FontHandle& font);

bool IsJapaneseSystem();
