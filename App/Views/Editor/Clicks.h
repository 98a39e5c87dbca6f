#pragma once

#include "App/Geometry/IntRect.h"
#include "App/Scene/ViewModes.h"

class DrawingPort;
class ViewWindow;

// What a press of the mouse means, in the windows of documents and of objects.

SelectionMode SelectionModeForTool(uint16_t modifiers, int32_t tool);
void CountClicks(ViewWindow& window, const IntPoint& point); // into its `clickCount`

// Waits until the mouse has left the click or that many ticks are over. False when the button goes up first.
constexpr uint32_t kTicksUntilDrag = 15;
bool BecomesDrag(DrawingPort& port, const IntPoint& click, uint32_t clickTime, uint32_t ticks = kTicksUntilDrag);
