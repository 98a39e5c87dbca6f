#include "App/Commands/SelectAllCommand.h"

#include "App/Art/Artwork.h"
#include "App/Scene/Objects/Scene3D.h"

// The members of a hidden group are hidden too.
static int DeselectHidden(BaseObject& object)
{
    if (!object.IsHidden())
        return kVisitParts;
    object.Select(0, 0);
    object.ChildSelectionChanged(kModeRecount, nullptr);
    return kVisitNext;
}

int SelectAllCommand::Do()
{
    target.Root().Select(1, 0);
    if (target.scene)
        target.scene->Visit(DeselectHidden);
    else
        target.artwork->ForEachOfType(DeselectHidden, 0);
    return 0;
}
