#pragma once

#include "PlugIns/Interface/ZVTypes.h"

// The host's bar for one render, of which the rows take most and the making of geometry the rest.
class RenderProgress {
public:
    RenderProgress(ZVObject* scene, int32_t rows);
    ~RenderProgress(); // fills the bar

    void SceneExported();
    // These answer false once the user has cancelled.
    bool ObjectPrepared(size_t done, size_t count); // before the scene is exported
    bool AdvanceOver(ZVObject* surface);            // or flat art
    bool Advance(int32_t steps);

    bool IsCancelled() const { return isCancelled; }

private:
    bool GoesOn();

    int32_t total;
    float stepsPerUnit;
    bool isCancelled = false;
};

// Shows the bar and the busy cursor, where the host has not done so itself.
class ProgressDisplay {
public:
    ProgressDisplay();
    ProgressDisplay(const ProgressDisplay&) = delete;
    ~ProgressDisplay();
};
