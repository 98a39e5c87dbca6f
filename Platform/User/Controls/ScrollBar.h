#pragma once

#include "Platform/User/Windows/Windows.h"

// How much of the whole a page shows, in units of the range: the thumb becomes as long. 0: it has its usual length.
void SetScrollPage(WindowHandle bar, int32_t page);
