#pragma once

#include "App/Art/FreeObjects.h"

// Many commands take only whole objects. An empty container counts as fully selected, but is never selected.
inline bool IsTakenWhole(const BaseObject& object)
{
    return IsTaken(object) && object.IsFullySelected();
}

// Deselects the children of a scene or an artwork that a command has no use for. Answers whether any stay.
template<class Root, class Test>
bool KeepSelectedIf(Root& root, Test isOfUse)
{
    for (auto* child : root.children)
        if (child->IsSelected() && !isOfUse(*child))
            child->Select(0, 0);
    root.ChildSelectionChanged(0, nullptr);
    return root.IsSelected();
}
