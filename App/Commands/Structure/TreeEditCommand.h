#pragma once

#include "App/Art/Artwork.h"
#include "App/Commands/CommandTarget.h"
#include "App/Commands/State/FlagChange.h"
#include "App/Commands/Structure/TreeEdit.h"
#include "App/Scene/Objects/Scene3D.h"

// A command on a scene or an artwork whose whole change is one edit of its tree, which its Do plans and applies. The
// windows of objects follow these out of the scene and back.
class TreeEditCommand : public NamedCommand {
public:
    int Undo() override;
    int Redo() override;

protected:
    TreeEditCommand(CommandName name, uint32_t flags, CommandTarget target, uint32_t role = kArtMask)
        : NamedCommand(name, flags),
          target(target),
          role(role, 0)
    {
    }

    // The flags of a command that makes an object, or rebuilds one.
    static uint32_t FlagsToBuild(const Object3D* former)
    {
        return kCmdEdits | (former ? RedrawOf(*former) : kCmdDeselectFirst);
    }

    void Unmask(Art& art); // plans that what clips others becomes ordinary art

    // Before the windows of what has left the scene close.
    virtual void HandOverWindows(bool /*isUndone*/) {}

    const CommandTarget target;
    SceneEdit sceneEdit;
    ArtEdit artEdit;
    FlagChange role; // of art in its container, which it loses where it goes

private:
    void FollowWithWindows(const PtrList<Object3D>& gone, const PtrList<Object3D>& back, bool isUndone);
};
