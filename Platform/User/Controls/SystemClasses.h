#pragma once

#include "Platform/User/Windows/Windows.h"

// Registers a class that is there before the program asks for any; `atom` 0 gives it one.
void RegisterSystemClass(const WindowClass& windowClass, uint16_t atom = 0);

// Each is called once, before the first window, and registers the classes of its files.
void RegisterControlClasses(); // BUTTON, STATIC, EDIT, COMBOBOX, LISTBOX, SCROLLBAR, trackbar, progress bar
void RegisterDialogClass();
void RegisterMenuClass();     // open menus
void RegisterDocumentClass(); // MDICLIENT
