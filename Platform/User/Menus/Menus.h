#pragma once

#include "Platform/Kernel/Modules/Resources.h"
#include "Platform/User/Input/MessageLoop.h"

// Items go by their command id, which is looked for through the whole tree, or by their position from 0.
constexpr uint32_t MF_BYCOMMAND = 0, MF_BYPOSITION = 0x400;
// States and kinds. "&" in a text underlines the access key, a tab sets off the accelerator's name. A break begins a
// new column 4 pixels further on.
constexpr uint32_t MF_STRING = 0, MF_ENABLED = 0, MF_UNCHECKED = 0, MF_GRAYED = 0x1, MF_DISABLED = 0x2,
                   MF_CHECKED = 0x8, MF_POPUP = 0x10, MF_MENUBREAK = 0x40, MF_END = 0x80, MF_OWNERDRAW = 0x100,
                   MF_SEPARATOR = 0x800;
constexpr uint32_t kNoMenuItem = 0xFFFFFFFF;

MenuHandle LoadMenuA(ModuleHandle module, NameOrNumber name);
MenuHandle CreatePopupMenu();      // also for a bar
bool DestroyMenu(MenuHandle menu); // with its submenus; a window destroys its own bar

bool SetMenu(WindowHandle window, MenuHandle menu); // null takes it away; the one before is not destroyed
MenuHandle GetMenu(WindowHandle window);
bool DrawMenuBar(WindowHandle window);
// The caption menu, to be changed: a palette shows it for a right click on its caption. `revert` gives the first one
// back and answers null.
MenuHandle GetSystemMenu(WindowHandle window, bool revert);

MenuHandle GetSubMenu(MenuHandle menu, int32_t position);
int32_t GetMenuItemCount(MenuHandle menu);                 // -1 for null
uint32_t GetMenuItemID(MenuHandle menu, int32_t position); // kNoMenuItem for submenus and where there is none
int32_t GetMenuStringA(MenuHandle menu, uint32_t item, char* buffer, int32_t size, uint32_t flags);
uint32_t GetMenuState(MenuHandle menu, uint32_t item, uint32_t flags); // MF_... or kNoMenuItem

// `idOrMenu` is the command id, or with MF_POPUP AsParam(submenu). `text` is the item's data with MF_OWNERDRAW.
bool AppendMenuA(MenuHandle menu, uint32_t flags, uintptr_t idOrMenu, const void* text);
bool InsertMenuA(MenuHandle menu, uint32_t before, uint32_t flags, uintptr_t idOrMenu, const void* text);
bool ModifyMenuA(MenuHandle menu, uint32_t item, uint32_t flags, uintptr_t idOrMenu, const void* text);
bool DeleteMenu(MenuHandle menu, uint32_t item, uint32_t flags); // destroys a submenu
bool RemoveMenu(MenuHandle menu, uint32_t item, uint32_t flags); // leaves it
// The state before, or kNoMenuItem.
uint32_t EnableMenuItem(MenuHandle menu, uint32_t item, uint32_t flags); // MF_ENABLED, MF_GRAYED or MF_DISABLED
uint32_t CheckMenuItem(MenuHandle menu, uint32_t item, uint32_t flags);  // MF_CHECKED or MF_UNCHECKED

// Runs until the user chose or let go. The choice is not the answer: it is posted to the owner as WM_COMMAND, which the
// caller may take from the queue itself. The menu keeps clear of the rectangle on the screen when it can.
bool TrackPopupMenu(MenuHandle menu, int32_t x, int32_t y, WindowHandle owner, const PixelRect* keepClear);

uint32_t GetMenuCheckMarkDimensions(); // width and height as halves

// Accelerators. A hit first sends WM_INITMENU, then WM_COMMAND with code 1, unless the item is disabled; either way the
// key is used up.
using AcceleratorHandle = const struct AcceleratorTable*;
AcceleratorHandle LoadAcceleratorsA(ModuleHandle module, NameOrNumber name);
bool TranslateAcceleratorA(WindowHandle window, AcceleratorHandle table, const WindowMessage* message);
