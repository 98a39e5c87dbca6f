#pragma once

#include "Platform/Gdi/GdiObjects.h"

// What marks are drawn with. They flip the bits that it lacks in the pixels under them, so that they are gone when they
// are drawn again: they are blue on white and orange on black, and no color comes near what it becomes. With all bits
// flipped, middle gray would.
constexpr GdiColor kMarkColor = MakeColor(0x33, 0x6E, 0xB8);
