#pragma once

#include "App/Commands/NamedCommand.h"
#include "App/Commands/Transform/SavedMatrices.h"

class Scene3D;

// Takes all that was moved while a sequence was set up to where it was before, each object to its own place.
class MoveBackCommand : public NamedCommand {
public:
    // What it moves need not be selected, where views look for what has moved.
    explicit MoveBackCommand(Scene3D& scene) : NamedCommand(kUndoTransform, kCmdMoves | kCmdRedrawView), scene(scene) {}

    int Do() override;
    int Undo() override { return Redo(); }
    int Redo() override;

private:
    Scene3D& scene;
    SavedMatrices otherMatrices;
};
