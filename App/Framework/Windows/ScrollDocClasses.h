#pragma once

#include "Platform/User/Windows/Windows.h"

// The window classes of a ScrollDocWindow and its parts. Each window keeps that object in its first long.

inline constexpr char kScrollDocClassName[] = "ZentuVertiscapeScrollDocumentClass";
inline constexpr char kInfoClassName[] = "ZentuVertiscapeInfoClass";
inline constexpr char kGrowBoxClassName[] = "ZentuVertiscapeGrowBoxClass";

void UseScrollDocClasses();
void EndUseOfScrollDocClasses();

void ForgetScrollDocWindow(WindowHandle window); // its messages get the system's default from now on
