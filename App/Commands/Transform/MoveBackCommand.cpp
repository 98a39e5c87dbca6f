/*
 * Returns each object with a noted motion to the matrix it started from, and drops the motion.
 * Do() refuses when no object is away from its start. Undo() and Redo() both exchange matrices and
 * motions with the saved ones.
 */
#include "App/Commands/Transform/MoveBackCommand.h"

#include "App/Commands/Workspace.h"
#include "App/Scene/Objects/Scene3D.h"

#include <utility>

int MoveBackCommand::Do()
{
    const auto isAway = [](Object3D& object) { // which it is not after whole turns
        return object.motion && object.matrix != object.motion->start ? kVisitStop : kVisitParts;
    };
    if (scene.Visit(isAway) != kVisitStop)
        return kCommandRefused;
    // The motions have to be saved before the walk below clears them.
    if (otherMatrices.Save(scene, {}))
        return 1;
    scene.Visit([](Object3D& object) {
        if (const auto motion = std::exchange(object.motion, nullptr)) {
            object.matrix = motion->start;
            object.Changed(kBoundsChanged);
        }
        return kVisitParts;
    });
    workspace->RefreshPalette(FollowingPalette::kTransform);
    return 0;
}

int MoveBackCommand::Redo()
{
    otherMatrices.Exchange();
    workspace->RefreshPalette(FollowingPalette::kTransform);
    return 0;
}
