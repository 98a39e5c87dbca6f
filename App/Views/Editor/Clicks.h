#pragma once

#include "App/Geometry/IntRect.h"
#include "App/Scene/ViewModes.h"

class ViewWindow;

// What a press of the mouse means, in the windows of documents and of objects.

SelectionMode SelectionModeForTool(uint16_t modifiers, int32_t tool);
void CountClicks(ViewWindow& window, const IntPoint& point); // into its `clickCount`

// Waits for what the press counted last becomes. It is a drag once the mouse has left its place, and when it has hardly
// moved, a quarter of a second after a first click; a click when the button goes up before that, however late. The
// movement that made it a drag is left to whoever follows it, even if the button is up by now.
bool BecomesDrag(const ViewWindow& window);
