#include "App/Commands/CommandTarget.h"

#include "App/Art/Artwork.h"
#include "App/Scene/Objects/Members.h"
#include "App/Scene/Objects/Scene3D.h"

BaseObject& CommandTarget::Root() const
{
    if (scene)
        return *scene;
    return *artwork;
}

bool CommandTarget::HasFreeSelection() const
{
    return scene ? ::HasFreeSelection<Object3D>(*scene) : ::HasFreeSelection<Art>(*artwork);
}

// The members of a hidden group are hidden too.
static int Deselect(BaseObject& object)
{
    if (!object.IsHidden())
        return kVisitParts;
    if (object.IsSelected()) {
        object.Select(0, 0);
        object.ChildSelectionChanged(kModeRecount, nullptr);
    }
    return kVisitNext;
}

void CommandTarget::DeselectHidden() const
{
    if (scene)
        scene->Visit(Deselect);
    else
        artwork->ForEachOfType(Deselect, 0);
}
