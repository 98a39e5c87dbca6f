/*
 * Changes the selection of one object and then passes the news to whatever holds it, by a route
 * that depends on the object's category. Do skips both steps when the object is already in the
 * wanted state.
 */
#include "App/Art/SelectObjectCommand.h"

#include "App/Art/Groups/ArtComplex.h"
#include "App/Geometry/Contour/Path2D.h"

int SelectObjectCommand::Do()
{
    if (!target)
        return 0;
    if (change == kToggle) {
        ToggleTarget();
        return 0;
    }
    // A partly selected object counts as neither, so both selecting and deselecting still act on
    // it. A toggling mode goes on regardless, because there an object already selected has to
    // flip.
    const bool isSo = change == kSelect ? target->IsFullySelected() : !target->IsSelected();
    if (isSo && !IsToggleMode(mode))
        return 0;
    target->Select(change, IsToggleMode(mode));
    TellOwner(change == kSelect ? mode : 0); // after a deselection the owner counts again
    return 0;
}

void SelectObjectCommand::ToggleTarget()
{
    const int category = target->GetTypeCategory();
    if (category == kCategoryArt)
        static_cast<Art*>(target)->ToggleSelection();
    else if (category == kCategoryObject3D && ToggleSelection3D)
        ToggleSelection3D(*target);
}

void SelectObjectCommand::TellOwner(int noticeMode)
{
    BaseObject* owner = nullptr;
    switch (target->GetTypeCategory()) {
    case kCategoryArt:
        owner = static_cast<Art*>(target)->parent;
        break;
    case kCategorySegment2D:
        // A contour is told through SelectPoints; owner stays null, so the call at the end is
        // skipped.
        if (Path2D* const contour = static_cast<Segment2D*>(target)->owner)
            contour->SelectPoints(noticeMode, target);
        break;
    case kCategoryObject3D:
        owner = GetParent3D ? GetParent3D(*target) : nullptr;
        break;
    case kCategorySurface3D: // hands it on to its object
        target->ChildSelectionChanged(noticeMode, nullptr);
        break;
    default:
        break;
    }
    if (owner)
        owner->ChildSelectionChanged(noticeMode, target);
}
