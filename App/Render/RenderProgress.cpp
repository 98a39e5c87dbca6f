/*
 * Sets the length of the progress bar and lengthens it when ordering needs more than was kept
 * back.
 */
#include "App/Render/RenderProgress.h"

#include "App/Art/UserInterface.h"
#include "App/Geometry/Saturate.h"

#include <algorithm>

void RenderBudget::Start(int32_t surfaceUnits)
{
    constexpr int32_t kUnitsPerReserved = 4;
    reserve = surfaceUnits / kUnitsPerReserved;
    // For 100 units, 25 are kept back and the total is 125; adding as doubles avoids integer
    // overflow.
    total = SaturatingInt(static_cast<double>(surfaceUnits) + reserve);
    userInterface->ProgressSetMessageDirect(kProgressMessageRendering, total);
}

void RenderBudget::Extend(int32_t units)
{
    total = SaturatingInt(static_cast<double>(total) + units);
    userInterface->ProgressSetTotal(total);
}

void RenderBudget::SpendOnOrdering(int32_t faces)
{
    if (faces > reserve)
        Extend(faces);
    reserve = std::max(reserve - faces, 0);
}
