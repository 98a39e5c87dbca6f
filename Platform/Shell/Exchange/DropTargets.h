#pragma once

#include "Platform/Shell/Exchange/Ole.h"

// Who takes what is dropped at a point of the screen: the window there or the nearest one around it that is registered.
// Null when there is none.
IDropTarget* DropTargetAt(PixelPoint point);

// Brings a step of another program's drag, or files from the desktop, to the target there (ForeignDrag.cpp).
void TakeForeignDrag(const struct ScreenEvent& event);
void EndForeignDrag();
