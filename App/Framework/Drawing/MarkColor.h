#pragma once

#include "Platform/Gdi/GdiObjects.h"

// The bits that marks flip in the pixels under them, so that they are gone when they are drawn again. Marks are blue on
// white and orange on black, and no color comes near what it becomes; with all bits flipped, middle gray would.
constexpr GdiColor kMarkBits = MakeColor(0xCC, 0x91, 0x47);
