#pragma once

#include "Platform/Gdi/DeviceContexts.h"

class ViewWindow;

// The caller's; null after Cancel, and when there is no such printer. After OK the window's page follows the printer.
DeviceContext AskForPrinter(ViewWindow& window);

// For a page that came with a document: the paper of its size, or at least the way that it lies.
void ChoosePaperOfPage(ViewWindow& window);
