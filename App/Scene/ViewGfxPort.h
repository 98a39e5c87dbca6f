#pragma once

#include "App/Art/SavedGState.h"

#include <memory>
#include <optional>

class PixelMap;
class ViewMapping;

// A port of the graphics library on what a view is drawing into, in the coordinates of the page. What is done to
// its graphics state ends with it.
class ViewGfxPort {
public:
    explicit ViewGfxPort(const ViewMapping& view);
    ~ViewGfxPort();

    GfxPort* Get() const { return port; } // null when none could be opened

private:
    GfxPort* port = nullptr;
    PixelMap* openedOn = nullptr; // a buffer that had no port before
    std::unique_ptr<GfxPort> windowPort;
    std::optional<SavedGState> saved;
};
