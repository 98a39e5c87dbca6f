/*
 * Compares and walks one entry along with its children, a Selection whose methods call back into
 * its entries, so both go down through every level.
 */
#include "App/Geometry/SelectionState.h"

#include "App/Geometry/Selection.h"

namespace {

using Comparison = bool (Selection::*)(const Selection&) const;

bool SameParts(const Selection* a, const Selection* b, Comparison equals)
{
    // Two null lists are the same; a null one and an empty one are not.
    return a == b || (a && b && (a->*equals)(*b));
}

} // namespace

void SelectionState::DeleteChildren()
{
    delete children;
    // Lets the destructor call this again.
    children = nullptr;
}

bool SelectionState::EqualsWithBounds(const SelectionState& other) const
{
    return IsSameThing(other) && bounds == other.bounds &&
           SameParts(children, other.children, &Selection::EqualsWithBounds);
}

bool SelectionState::Equals(const SelectionState& other) const
{
    return IsSameThing(other) && SameParts(children, other.children, &Selection::Equals);
}

int SelectionState::Visit(SelectionVisitor visitor, void* data) const
{
    if (!visitor)
        return kVisitStop;
    const int answer = visitor(*this, data);
    return answer == kVisitParts && children ? children->ForEach(visitor, data) : answer;
}
