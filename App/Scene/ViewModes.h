#pragma once

#include <cstdint>

// How the tools select, and what a part tells its holder after its selection has changed.
enum SelectionMode {
    kModeRecount = 0,
    kModeSelectGroup = 1,   // the outermost group around what was hit
    kModeSelectSurface = 2, // that surface alone
    kModeSelectObject = 3,  // that object, not its neighbours in the group
    kModeToggleGroup = 5,   // these three add to the selection, or take away from it
    kModeToggleSurface = 6,
    kModeToggleObject = 7,
};

// What DrawInView draws.
enum ViewDrawFlag : uint32_t {
    kDrawMappedArt = 0x1,
    kDrawSkipFullySelected = 0x4,
    kDrawSkipUnselected = 0x8,
};
