#pragma once

#include "App/Geometry/IntRect.h"
#include "App/Scene/ViewModes.h"

class DrawingPort;
class ViewWindow;

// What a press of the mouse means, in the windows of documents and of objects.

SelectionMode SelectionModeForTool(uint16_t modifiers, int32_t tool);
void CountClicks(ViewWindow& window, const IntPoint& point); // into its `clickCount`

// Both wait, and answer false when the button goes up first.
bool BecomesDrag(
    const ViewWindow& window);  // for a quarter of a second from the click counted last, or until it is left
bool IsHeld(DrawingPort& port); // for a sixth of a second from now
