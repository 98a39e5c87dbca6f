#pragma once

#include "Platform/Shell/Exchange/Ole.h"

#include <string>
#include <vector>

// Who takes what is dropped at a point of the screen: the window there or the nearest one around it that is registered.
// Null when there is none.
IDropTarget* DropTargetAt(PixelPoint point);

// Files from the desktop, by their real paths.
void DropFiles(PixelPoint point, const std::vector<std::string>& files);
