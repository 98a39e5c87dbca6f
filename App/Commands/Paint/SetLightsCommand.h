#pragma once

#include "App/Commands/NamedCommand.h"
#include "App/Commands/Workspace.h"
#include "App/Scene/Objects/Scene3D.h"

// Replaces all lights of a scene.
class SetLightsCommand : public NamedCommand {
public:
    SetLightsCommand(Scene3D& scene, std::unique_ptr<OwningList<Light>> lights)
        : NamedCommand(kUndoLights, kCmdUndoable | kCmdLightsChanged),
          scene(scene),
          otherLights(std::move(lights))
    {
    }

    int Do() override
    {
        scene.lights.swap(otherLights);
        return 0;
    }

    int Undo() override
    {
        scene.lights.swap(otherLights);
        workspace->RefreshPalette(FollowingPalette::kLight);
        return 0;
    }

    int Redo() override { return Undo(); }

private:
    Scene3D& scene;
    std::unique_ptr<OwningList<Light>> otherLights; // those that the scene has not got at present
};
