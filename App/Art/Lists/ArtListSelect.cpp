/*
 * Changes the selection of a list's objects and finds those at a point or in a rectangle. The
 * numbers of selected and fully selected objects are kept in `counts` while `isCounted` is set,
 * and are counted afresh on demand otherwise. Methods that change many objects count again at the
 * end. The searches first compare with the bounds of the whole list, so that most misses cost no
 * look at the objects.
 */
#include "App/Art/Lists/ArtList.h"

#include "App/Geometry/BBox3D.h"
#include "App/Geometry/View/CameraMapping.h"

#include <algorithm>

// Where the camera shows the objects on the page.
static BBox3D PlanarBox(const ArtList& list)
{
    Rect2D bounds;
    list.GetBounds(bounds, false, nullptr);
    return BBox3D(bounds);
}

// Empty containers are never selected, but count as fully selected, so that those around them can be.
const ArtList::SelectionCounts& ArtList::Counts() const
{
    if (isCounted)
        return counts;
    counts = {};
    for (const Art* art : *this) {
        counts.selected += art->IsSelected();
        counts.fullySelected += art->IsFullySelected();
    }
    isCounted = true;
    return counts;
}

void ArtList::SetCounts(const SelectionCounts& known)
{
    counts = known;
    isCounted = true;
}

// After a cut the list counts nothing until it is told to count again, though something may have stayed.
void ArtList::Recount(int32_t selectedMore, int32_t fullySelectedMore)
{
    // After a cut the counts are zero although selected objects may remain. If one of these is
    // deselected, 0 - 1 would give -1, so the counts stop at 0.
    counts.selected = std::max(counts.selected + selectedMore, 0);
    counts.fullySelected = std::max(counts.fullySelected + fullySelectedMore, 0);
}

void ArtList::SelectAll(bool on, bool toggle)
{
    if (IsEmpty())
        return;
    // A toggle ignores `on`: if anything is selected everything goes off, and only a list without
    // any selection goes on.
    const bool state = toggle ? !CountSelected() : on;
    for (Art* art : *this)
        art->Select(state, 0);
    CountSelection();
}

void ArtList::ToggleEach()
{
    for (Art* art : *this)
        art->ToggleSelection();
    CountSelection();
}

void ArtList::ClearFlagsAndSelect(uint32_t bits)
{
    for (Art* art : *this)
        art->ClearFlagsAndSelect(bits);
    CountSelection();
}

void ArtList::Deselect(ViewMapping* mapping)
{
    const bool isSeen = mapping && CountSelected();
    // The place is measured while the objects are still selected, since afterwards the selection
    // has no bounds.
    const IntRect place = isSeen ? GetBoundsInView(*mapping, true, nullptr) : IntRect();
    SelectAll(false);
    if (isSeen)
        DrawFeedback(*mapping, &place);
}

void ArtList::ChildSelectionChanged(int mode, BaseObject* child)
{
    switch (mode) {
    case 1: // one for all
        SelectAll(true);
        break;
    case 5:
        // All objects follow the child; without a child they are all deselected.
        SelectAll(child && child->IsSelected());
        break;
    case 2: // one alone
    case 3:
        // The child keeps its own state, and a null child means that every object is deselected.
        for (Art* art : *this)
            if (art != child)
                art->Select(0, 0);
        [[fallthrough]];
    case 0:
    case 6:
    case 7:
        CountSelection();
        break;
    default:
        break;
    }
}

bool ArtList::SelectInRect(const Rect2D& rect, int mode)
{
    Rect2D place;
    GetBounds(place, false, nullptr);
    if (IsEmpty() || !place.Intersects(rect))
        return false;

    Counts(); // so that a change shows
    for (Art* art : *this)
        if (art->SelectInRect(rect, mode) && mode == 0)
            return true;
    // If the counts are still valid, no child has changed, and the answer is false even with
    // objects selected earlier. The flag must be read first, because CountSelected may count again
    // and set it.
    return !isCounted && CountSelected();
}

bool ArtList::SelectInViewRect(const CameraMapping& mapping, const Rect2D& rect, int mode)
{
    if (IsEmpty() || !mapping.BoxToPageRect(PlanarBox(*this)).Intersects(rect))
        return false;
    for (Art* art : *this)
        if (!art->IsHidden() && art->SelectInViewRect(mapping, rect, mode) && mode == 0)
            return true;
    CountSelection();
    return false; // also when objects were selected
}

int ArtList::HitTestTopmost(const ViewMapping& mapping, const Point2D& point, BaseObject** hit)
{
    if (hit)
        *hit = nullptr;
    // The test is made in device coordinates, with the bounds as they appear in the view.
    if (IsEmpty() || !GetBoundsInView(mapping, false, nullptr).Contains(mapping.PageToDevice(point)))
        return 0;
    return FirstAnswerFromTop([&](Art& art) { return art.HitTestTopmost(mapping, point, hit); });
}

int ArtList::HitTestInView(const CameraMapping& mapping, const Point2D& point, BaseObject** hit, Vector3& hitPoint)
{
    if (hit)
        *hit = nullptr;
    if (IsEmpty() || !mapping.BoxToDeviceRect(PlanarBox(*this)).Contains(mapping.PageToDevice(point)))
        return 0;
    // Unlike HitTestTopmost, this asks from the start of the list, and passes over hidden objects.
    return FirstAnswer([&](Art& art) { return art.IsHidden() ? 0 : art.HitTestInView(mapping, point, hit, hitPoint); });
}
