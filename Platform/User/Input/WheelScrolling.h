#pragma once

struct ScreenEvent;

// The wheel becomes line steps of the scroll bar that is nearest to the pointer.
void ScrollByWheel(const ScreenEvent& event);
