/*
 * Keeps a group's flag bits and those of its children in step. Changes go down to the children and
 * questions are answered from them, without a look at the group's own word. UpdateParentFlags
 * works the other way: it derives the group's own bits from its direct children, then lets the
 * base class carry on.
 */
#include "App/Scene/Objects/GGroup.h"
#include "App/Scene/Objects/Object3DParts.h"

void GGroup::UpdateParentFlags(uint32_t bits)
{
    // Pass one bit at a time: a child that has just one of two bits counts here as having both.
    if (!HoldsForAll(children, [=](const Object3D& child) { return child.flags & bits; }))
        ClearFlags(bits);
    else if (!(flags & bits))
        SetFlags(bits);
    Object3D::UpdateParentFlags(bits);
}

void GGroup::SetFlagsDeep(uint32_t bits)
{
    for (Object3D* child : children)
        child->SetFlagsDeep(bits);
}

uint32_t GGroup::GetFlags() const
{
    // The group's own bits stay out of the answer, so an empty group gives 0.
    uint32_t united = 0;
    for (const Object3D* child : children)
        united |= child->GetFlags();
    return united;
}

void GGroup::ClearFlagsDeep(uint32_t bits)
{
    for (Object3D* child : children)
        child->ClearFlagsDeep(bits);
}

bool GGroup::TestFlags(uint32_t bits) const
{
    return FirstAnswer(children, [=](const Object3D& child) { return child.TestFlags(bits); });
}

bool GGroup::TestFlagsIfSelected(uint32_t bits) const
{
    return FirstAnswer(children, [=](const Object3D& child) { return child.IsSelected() && child.TestFlags(bits); });
}

void GGroup::SetFlagsIfSelected(uint32_t bits)
{
    // The call below tests again, so in a partly selected subgroup only the selected children
    // change.
    for (Object3D* child : children)
        if (child->IsSelected())
            child->SetFlagsIfSelected(bits);
}

void GGroup::ClearFlagsIfSelected(uint32_t bits)
{
    for (Object3D* child : children)
        if (child->IsSelected())
            child->ClearFlagsIfSelected(bits);
}

void GGroup::ClearFlagsAndSelect(uint32_t bits)
{
    for (Object3D* child : children)
        child->ClearFlagsAndSelect(bits);
}
