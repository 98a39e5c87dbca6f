#pragma once

#include "Platform/User/Menus/Menus.h"

// The menu behind the caption, with its items enabled as the window's state has them. It may have been changed.
MenuHandle SystemMenuToOpen(WindowHandle window);
