#pragma once

#include <cstdint>

// What the user has chosen about vector rendering.
struct RenderPreferences {
    bool patchLines = true;         // outlines show the inner lines of patches
    bool renderOption = false;      // see kRenderOption
    bool keepBackFaces = false;     // of closed solids
    bool shadeMappedArt = true;     // else it keeps its own colours
    bool prefKeepCurvesRaw = false; // art is cut to its faces, not masked; intersections are not refitted
    bool prefFineShading = false;   // denser grids of shade values
    int32_t blendSteps = 25;        // of attributes that name none
    int32_t draftSteps = 5;         // see kRenderDraftSteps
};

// The program sets it at its start.
inline RenderPreferences (*GetRenderPreferences)() = [] { return RenderPreferences(); };

// The steps of shading for attributes that name none. Whoever renders sets it from the preferences.
inline int32_t DefaultBlendSteps = 10;
