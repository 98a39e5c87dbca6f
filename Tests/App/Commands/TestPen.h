#pragma once

#include "App/Commands/Paths/CommandTracker.h"

// A pen tool that only remembers its path.
class TestPen : public CommandTracker {
public:
    void SetCurrentPath(ArtPath& drawn) override { path = &drawn; }
    bool HasCurrentPath() override { return path; }
    void ClearCurrentPath() override { path = nullptr; }

    ArtPath* path = nullptr;
};
