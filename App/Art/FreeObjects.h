#pragma once

#include "App/Art/Groups/ArtComplex.h"

// What commands may touch, in documents and drawings alike: of what is selected, only what is neither hidden nor
// locked. A group that is so in part gives its free members, and keeps the others. Whether the drawing behind an object
// may be edited is another question: see App/Scene/Objects/EditableDrawing.h.

inline bool IsFree(const BaseObject& object)
{
    return !object.IsHidden() && !object.IsLocked();
}

// Operations that are not `selectedOnly` take every object.
inline bool IsTaken(const BaseObject& object, bool selectedOnly = true)
{
    return !selectedOnly || (object.IsSelected() && IsFree(object));
}

// The objects in a container that have flags of their own; null for a leaf, as which a text counts. For 3D objects see
// App/Scene/Objects/Members.h.
inline const PtrList<Art>* MembersOf(const Art& art)
{
    const int type = art.GetType();
    const bool hasMembers = type == kTypeArtwork || type == kTypeArtGroup || type == kTypeArtCompound;
    return hasMembers ? &static_cast<const ArtComplex&>(art).children : nullptr;
}

// With all that lies in it.
template<class Node>
bool IsWhollyFree(const Node& node)
{
    const auto* const members = MembersOf(node);
    return IsFree(node) &&
           !(members && FirstAnswer(*members, [](const Node& member) { return !IsWhollyFree(member); }));
}

template<class Node>
bool HasFreeSelection(const Node& node)
{
    const auto* const members = MembersOf(node);
    return IsTaken(node) &&
           (!members || FirstAnswer(*members, [](const Node& member) { return HasFreeSelection(member); }));
}

// A mask stays when any of what it clips is selected, too, but not all of that can go.
inline bool StaysAsMask(const Art& art)
{
    const auto isSelected = [](const Art& clipped) { return clipped.IsSelected() && !ClipsOthers(clipped); };
    const auto hasToStay = [](const Art& clipped) { return !IsWhollyFree(clipped) && !ClipsOthers(clipped); };
    return ClipsOthers(art) && art.parent && FirstAnswer(art.parent->children, isSelected) &&
           FirstAnswer(art.parent->children, hasToStay);
}

// Whether any of it may also be taken out of the drawing, or be copied.
inline bool HasRemovableSelection(const Art& art)
{
    const auto* const members = MembersOf(art);
    return IsTaken(art) && !StaysAsMask(art) && (!members || FirstAnswer(*members, HasRemovableSelection));
}
