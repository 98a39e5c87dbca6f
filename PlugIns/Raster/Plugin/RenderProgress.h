#pragma once

#include "PlugIns/Interface/ZVTypes.h"

// The host's bar for one render, of which the rows take most and the making of geometry the rest.
class RenderProgress {
public:
    RenderProgress(ZVObject* scene, int32_t rows);
    ~RenderProgress(); // fills the bar

    void SceneExported();
    // Both answer false once the user has cancelled. Units are those that the host counts the scene in.
    bool AdvanceByUnits(int32_t units);
    bool Advance(int32_t steps);

    bool IsCancelled() const { return isCancelled; }

private:
    int32_t total;
    float stepsPerUnit;
    bool isCancelled = false;
};
