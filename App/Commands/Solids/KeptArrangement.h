#pragma once

#include "App/Commands/Solids/OutlineHeirs.h"
#include "App/Scene/Objects/GGroup.h"

#include <vector>

class Art;

// For groups that a generator has built, and into which other objects may have been put since.

inline bool IsGuest(const Object3D& child, const GGroup& group)
{
    return group.extension &&
           !(child.GetType() == kTypeGObject && child.extension && child.extension->kind == group.extension->kind);
}

std::vector<Object3D*> PartsOf(Object3D& object); // without guests; of a solid, itself

const Art* PathBehind(const Object3D& solid); // that it was built from; null when it doesn't know

Outlines OutlinesOf(const std::vector<Object3D*>& solids); // of those paths

// Where one solid has become several, the one that has taken its place; else that object itself. Null when there is
// none.
Object3D* FindHeir(Object3D& old, Object3D& rebuilt);

// By how much the old solid lies off one that was built again as it had been: a document may come from a version of the
// program that put it elsewhere.
Vector3 ShiftOf(Object3D& old, const GGroup& builtAgain);

// Copies the guests of the old group. Runs inside a FailureTrap, as do the next two.
void TakeInGuests(GGroup& rebuilt, const GGroup& old);

// The solids of a group that is built again from the same profile stay as they were arranged: in their order, each in
// its place, with its name. Those that are hidden or locked are not built again, but copied, as are guests; what was
// taken out of the group stays away.
void KeepArrangement(GGroup& rebuilt, const GGroup& old);

// From a changed profile, solids whose paths are as they were stay in their places, with their names, and wholly as
// they are when they are hidden or locked, also where they move on with the others. Bars with another value keep their
// names, and stay hidden or locked. Others that stand for an old one come to its place, and new ones to where most of
// the old ones lie.
void KeepPlaces(GGroup& rebuilt, GGroup& old);
