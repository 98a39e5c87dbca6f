#pragma once

#include "App/Document/Dragging/DragList.h"
#include "Platform/Kernel/GlobalMemory.h"

#include <optional>

class DocumentWindow;

// What is dropped enters a window by commands of that window. Handles stay the caller's. False when nothing has come of
// it; the user has been told whatever there is to tell.

// With its centre at that point of the content, or else in the middle of the view.
using DropPoint = std::optional<IntPoint>;
bool PasteNativeData(DocumentWindow& document, GlobalHandle text, const DropPoint& point);
bool PasteLMData(ViewWindow& window, GlobalHandle text, const DropPoint& point);
bool PasteImageData(ViewWindow& window, void* picture, uint16_t format, const DropPoint& point);

// The selection itself, dragged within the list of the window's objects.
bool PasteIntoObjectList(ViewWindow& window, const DragList::Target& target);
