#pragma once

#include "App/Document/Clipboard/GlobalBlocks.h"

class RasterArt;
class ViewWindow;
class WindowArt;

// The forms in which the selected art of an object's window leaves it, for the clipboard and for drags. Null and false
// are failures that the user has been told of.

OwnedBlock WriteSelectedArt(ViewWindow& window); // as LM text, with tiles in place of patterns
std::unique_ptr<RasterArt> RasterizeSelectedArt(ViewWindow& window);

// Both take the place of what the clipboard store holds. After a failure that is empty.
bool StoreSelectedArt(ViewWindow& window);
// Adds both forms of any art of a window to the store, or neither.
bool StoreArt(ViewWindow& window, const WindowArt& art);
