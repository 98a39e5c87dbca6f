#pragma once

#include "App/Document/Window/DocumentWindow.h"

#include <algorithm>

// In the order of their menu items, from kMenuFirstLens on.
inline constexpr float kMenuLenses[] = {DocumentWindow::kParallelLens, 35, 18, 80, DocumentWindow::kCustomLens};

// Any lens that is none of the others is the custom one.
constexpr int MenuIndexOfLens(float lens)
{
    return static_cast<int>(std::find(std::begin(kMenuLenses), std::end(kMenuLenses) - 1, lens) - kMenuLenses);
}
