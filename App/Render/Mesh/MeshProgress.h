#pragma once

#include "App/Art/Clip/ClipProgress.h"
#include "App/Art/UserInterface.h"
#include "App/Render/RenderProgress.h"

// Moves the progress bar on, but not beyond the share of the mesh that is being rendered.
inline void AdvanceMeshProgress(int32_t units)
{
    ClipProgress.Raise(units);
    userInterface->ProgressSetValue(ClipProgress.value);
}

// Between two steps: the user sees that work goes on, and may give up.
inline void KeepInTouch(std::source_location place = std::source_location::current())
{
    userInterface->SpinBusyCursor();
    PollRenderCancel(place);
}
