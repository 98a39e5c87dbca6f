#pragma once

#include "App/Art/Artwork.h"
#include "App/Commands/CommandTarget.h"
#include "App/Commands/Structure/TreeEdit.h"
#include "App/Scene/Objects/Scene3D.h"

// A command on a scene or an artwork whose whole change is one edit of its tree, which its Do plans and applies.
class TreeEditCommand : public NamedCommand {
public:
    int Undo() override { return target.scene ? RevertAndCloseWindows(sceneEdit) : artEdit.Revert(); }
    int Redo() override { return target.scene ? ApplyAndCloseWindows(sceneEdit) : artEdit.Apply(); }

protected:
    TreeEditCommand(CommandName name, uint32_t flags, CommandTarget target) : NamedCommand(name, flags), target(target)
    {
    }

    // The flags of a command that makes an object, or rebuilds one.
    static uint32_t FlagsToBuild(const Object3D* former)
    {
        return kCmdEdits | (former ? RedrawOf(*former) : kCmdDeselectFirst);
    }

    const CommandTarget target;
    SceneEdit sceneEdit;
    ArtEdit artEdit;
};
