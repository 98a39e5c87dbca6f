#pragma once

#include "App/Document/Clipboard/GlobalBlocks.h"
#include "App/Document/Export/SelectionCopy.h"

class RasterArt;
class ViewWindow;
class WindowArt;

// The forms in which the selected art of an object's window leaves it, for the clipboard and for drags. Null and false
// are failures that the user has been told of.

OwnedBlock WriteSelectedArt(ViewWindow& window); // as LM text, with tiles in place of patterns
std::unique_ptr<RasterArt> RasterizeSelectedArt(ViewWindow& window);

// Both forms take the place of all that the clipboard store holds. After a failure, or a cancel, that is still there.
bool StoreSelectedArt(ViewWindow& window, LockedItems locked = LockedItems::kCome);
bool StoreArt(ViewWindow& window, const WindowArt& art); // any art of the window
