#include "App/Scene/Objects/EditableDrawing.h"

#include "App/Art/FreeObjects.h"
#include "App/Scene/Objects/ArtGObject.h"

// With all of its art, as when the user locks it.
static bool IsWhollyLocked(const BaseObject& object)
{
    const bool isPlacedArt = object.GetType() == kTypeArtGObject;
    const ArtList* const art = isPlacedArt ? static_cast<const ArtGObject&>(object).GetEffectiveArt() : nullptr;
    return object.IsLocked() && !(art && art->TestFlagsAll(kArtLocked) == kFlagsMixed);
}

bool MayEditDrawing(const BaseObject& object, DrawingAccess access)
{
    if (access == DrawingAccess::kPressOnObject)
        return IsFree(object);
    const bool isOpen = access == DrawingAccess::kApply; // then it may be hidden
    return (isOpen || !object.IsHidden()) && !IsWhollyLocked(object);
}
