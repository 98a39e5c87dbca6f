#include "App/Commands/Transform/MoveBackCommand.h"

#include "App/Commands/Workspace.h"
#include "App/Scene/Objects/Scene3D.h"

int MoveBackCommand::Do()
{
    if (!scene.motions || scene.motions->IsEmpty())
        return kCommandRefused;
    if (otherMatrices.Save(scene, {}))
        return 1;
    bool isBack = true;
    scene.Visit([&](Object3D& object) {
        if (const ObjectMotions::Entry* const entry = scene.motions->Find(object)) {
            isBack &= object.matrix == entry->start;
            object.matrix = entry->start;
            object.Changed(kBoundsChanged);
        }
        return kVisitParts;
    });
    workspace->RefreshPalette(FollowingPalette::kTransform);
    return isBack ? kCommandRefused : 0; // after whole turns
}

int MoveBackCommand::Redo()
{
    otherMatrices.Exchange();
    workspace->RefreshPalette(FollowingPalette::kTransform);
    return 0;
}
