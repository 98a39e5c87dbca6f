#pragma once

#include "App/Scene/Objects/GGroup.h"

// For groups that a generator has built, and into which other objects may have been put since.

inline bool IsGuest(const Object3D& child, const GGroup& group)
{
    return group.extension &&
           !(child.GetType() == kTypeGObject && child.extension && child.extension->kind == group.extension->kind);
}

// Copies the guests of the old group. Runs inside a FailureTrap, as does the next.
void TakeInGuests(GGroup& rebuilt, const GGroup& old);

// The solids of a group that is built again from the same profile stay as they were arranged: in their order, each in
// its place, with its name, hidden or locked. What was taken out of the group stays away, and guests are copied.
void KeepArrangement(GGroup& rebuilt, const GGroup& old);
