#pragma once

#include "Platform/Gdi/GdiObjects.h"

// The small signs of the dialogs for files.
enum class FileIcon { kFolder, kFile, kHome, kDisk };
constexpr int32_t kFileIconSize = 16;
IconHandle IconOf(FileIcon icon);
