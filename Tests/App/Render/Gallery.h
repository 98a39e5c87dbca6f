#pragma once

#include "Tests/App/Render/Studio.h"

// Scenes to be looked at, and timed.
void AddBevelledWord(Studio& studio, const std::string& word); // of the letters A, B, C, L and O; 90 for each
GObject& AddLabelledBottle(Studio& studio, int labelPaths);    // 80 wide and 200 high
void AddTorusThroughBox(Studio& studio);                       // within 130 of the origin
void AddHeap(Studio& studio, int solids);                      // thrown into one place, within 100 of the origin
