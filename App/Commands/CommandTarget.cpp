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

// The members of a hidden group are hidden too. A group that is selected as a whole keeps its hidden members, as after
// a click: without them it would come apart when it is copied, and could not be grouped.
static int Deselect(BaseObject& object)
{
    if (!object.IsHidden())
        return object.IsFullySelected() ? kVisitNext : kVisitParts;
    if (object.IsSelected()) {
        object.Select(0, 0);
        object.ChildSelectionChanged(kModeRecount, nullptr);
    }
    return kVisitNext;
}

void CommandTarget::DeselectHidden() const
{
    if (scene)
        for (Object3D* const object : scene->children)
            object->Visit(Deselect);
    else
        for (Art* const art : artwork->children)
            art->ForEachOfType(Deselect, 0);
}
