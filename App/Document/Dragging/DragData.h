#pragma once

#include "Platform/Kernel/GlobalMemory.h"

class DocumentWindow;
class ViewWindow;

uint16_t NativeDragFormat();  // objects and their paint, as the records of a document
uint16_t ArtworkDragFormat(); // LM text
bool IsPictureFormat(uint16_t format);

// A window's selection in the formats of a drag, for the receiver. Null when it can't be had; the user has been told.
GlobalHandle RenderNativeDragData(DocumentWindow& document);
GlobalHandle RenderLMDragData(ViewWindow& window);
void* RenderImageDragData(ViewWindow& window, uint16_t format);
