#pragma once

#include "App/Scene/MeshGeometry/PollRenderCancel.h"
#include "Resources/StringIds.h"

#include <cstdint>

// The length of the progress bar during a render, in the units that surfaces estimate.
class RenderBudget {
public:
    void Start(int32_t surfaceUnits); // shows the bar, with a reserve for ordering faces
    void Extend(int32_t units);       // for work that nobody had estimated
    void SpendOnOrdering(int32_t faces);

private:
    int32_t total = 0;
    int32_t reserve = 0;
};

inline RenderBudget renderBudget;
