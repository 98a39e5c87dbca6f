#pragma once

#include "Platform/User/Windows/Windows.h"

#include <optional>

// How much of the whole a page shows, in units of the range: the thumb becomes as long. 0: it has its usual length.
void SetScrollPage(WindowHandle bar, int32_t page);

// What a key asks of all that scrolls, as a SB_...; none for other keys.
std::optional<uint32_t> ScrollCodeOf(int32_t key);
// Where that leads from `position`, perhaps beyond the range. Codes of the thumb lead nowhere.
int32_t ScrolledPlace(uint32_t code, int32_t position, int32_t page, int32_t minimum, int32_t maximum);
