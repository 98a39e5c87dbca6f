#pragma once

#include "App/Scene/Solids/Bevel/OutlineRun.h"

// An anchor between walls that come towards each other moves ahead of them. Where they are curved or short, they
// meet before it arrives, and it would stand out as a thorn: this ends all that would go farther where they meet.
// `width` is the farthest that the outline moves.
void KeepCornersBetweenWalls(std::vector<OutlineRun>& runs, bool closed, BevelSide side, double width);
