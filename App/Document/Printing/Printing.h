#pragma once

#include "App/Document/Export/WindowArt.h"
#include "Platform/Gdi/DeviceContexts.h"

// Prints one page: on the printer that the user is asked for, or on the one chosen before. Without `art` it is the
// window's own, and the page stays blank when that has none.
void PrintDocumentWindow(ViewWindow& window, bool askUser, const WindowArt* art = nullptr);

// For printers without PostScript: draws what is printed of the window's page over that rectangle of the context. Runs
// inside a FailureTrap, and answers 0 or a FailureString.
int DrawPageToDC(ViewWindow& window, const IntRect& deviceRect, DeviceContext dc, const ArtList& art,
                 PaintAttributeTable& attributes);
