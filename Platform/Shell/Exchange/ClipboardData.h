#pragma once

#include "Platform/Kernel/GlobalMemory.h"

#include <cstdint>
#include <string>
#include <string_view>

// What lies behind a clipboard format: a GlobalHandle, or for CF_BITMAP a BitmapHandle.

// With everything that belongs to it.
void FreeClipboardData(uint32_t format, void* data);

GlobalHandle BlockOf(std::string_view bytes);
std::string BytesOf(GlobalHandle block);
