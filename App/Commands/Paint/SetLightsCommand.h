/*
 * Exchanges the lights of a scene with a list that the command owns. One swap serves all three
 * steps, so whichever list is out of the scene stays with the command for the next one. Do first
 * compares the two lists by value.
 */
#pragma once

#include "App/Commands/NamedCommand.h"
#include "App/Commands/Workspace.h"
#include "App/Scene/Objects/Scene3D.h"

#include <algorithm>
#include <tuple>

// Order counts: the same lights in another order are not equal. The ties hold references, so
// nothing is copied.
inline bool AreEqual(const PtrList<Light>& lights, const PtrList<Light>& others)
{
    const auto values = [](const Light* light) {
        return std::tie(light->kind, light->direction, light->position, light->innerConeAngle, light->outerConeAngle,
                        light->color);
    };
    return std::ranges::equal(lights, others, {}, values, values);
}

// Replaces all lights of a scene. It is refused when they are the same.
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
        if (AreEqual(*scene.lights, *otherLights))
            return kCommandRefused;
        scene.lights.swap(otherLights);
        return 0;
    }

    int Undo() override
    {
        scene.lights.swap(otherLights);
        workspace->RefreshPalette(FollowingPalette::kLight);
        return 0;
    }

    // A second swap brings the new lights back, and the palette is refreshed as after Undo.
    int Redo() override { return Undo(); }

private:
    Scene3D& scene;
    std::unique_ptr<OwningList<Light>> otherLights; // those that the scene has not got at present
};
