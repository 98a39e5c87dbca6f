#pragma once

#include "App/PlugIn/Views/ViewHandlerAdapter.h"

// The viewers of an object window. It starts with the one that paints the artwork.
class ViewHandlerSet : public ViewHandlerAdapter {
public:
    bool Init(ViewWindow& owner) override; // false when the last viewer can't be created

    // Draws what lies under the artwork, whenever the active viewer draws that. Null ends it.
    void SetDrawFeedback(std::function<void()> draw);
};
