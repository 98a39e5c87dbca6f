#include "App/Art/Lists/ArtList.h"

#include "App/Geometry/BBox3D.h"
#include "App/Geometry/View/CameraMapping.h"

#include <algorithm>
#include <utility>

// Where the camera shows the objects on the page.
static BBox3D PlanarBox(const ArtList& list)
{
    Rect2D bounds;
    list.GetBounds(bounds, false, nullptr);
    return BBox3D(bounds);
}

// Every object that changes tells its list, which then counts all of them. While this exists, it does so only once: at
// the end.
class ArtList::CountOnce {
public:
    explicit CountOnce(ArtList& list) : list(list), outer(std::exchange(list.heldCount, this)) {}
    ~CountOnce()
    {
        list.heldCount = outer;
        list.CountSelection();
    }
    CountOnce(const CountOnce&) = delete;
    CountOnce& operator=(const CountOnce&) = delete;

    bool isAsked = false;

private:
    ArtList& list;
    CountOnce* const outer;
};

// Empty containers are never selected, but count as fully selected, so that those around them can be.
void ArtList::CountSelection()
{
    if (heldCount) {
        heldCount->isAsked = true;
        return;
    }
    selectedCount = 0;
    fullySelectedCount = 0;
    for (const Art* art : *this) {
        selectedCount += art->IsSelected();
        fullySelectedCount += art->IsFullySelected();
    }
}

// After a cut the list counts nothing until it is told to count again, though something may have stayed.
void ArtList::Recount(int32_t selectedMore, int32_t fullySelectedMore)
{
    selectedCount = std::max(selectedCount + selectedMore, 0);
    fullySelectedCount = std::max(fullySelectedCount + fullySelectedMore, 0);
}

void ArtList::SelectAll(bool on, bool toggle)
{
    if (IsEmpty())
        return;
    const bool state = toggle ? !CountSelected() : on;
    for (Art* art : *this)
        art->Select(state, 0);
    CountSelection();
}

void ArtList::ToggleEach()
{
    const CountOnce count(*this);
    for (Art* art : *this)
        art->ToggleSelection();
}

void ArtList::ClearFlagsAndSelect(uint32_t bits)
{
    const CountOnce count(*this);
    for (Art* art : *this)
        art->ClearFlagsAndSelect(bits);
}

void ArtList::Deselect(ViewMapping* mapping)
{
    const bool isSeen = mapping && CountSelected();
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
        SelectAll(child && child->IsSelected());
        break;
    case 2: // one alone
    case 3:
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

    bool hasChanged;
    {
        const CountOnce count(*this);
        for (Art* art : *this)
            if (art->SelectInRect(rect, mode) && mode == 0)
                return true;
        hasChanged = count.isAsked;
    }
    return hasChanged && CountSelected();
}

bool ArtList::SelectInViewRect(const CameraMapping& mapping, const Rect2D& rect, int mode)
{
    if (IsEmpty() || !mapping.BoxToPageRect(PlanarBox(*this)).Intersects(rect))
        return false;
    const CountOnce count(*this);
    for (Art* art : *this)
        if (!art->IsHidden() && art->SelectInViewRect(mapping, rect, mode) && mode == 0)
            return true;
    return false; // also when objects were selected
}

int ArtList::HitTestTopmost(const ViewMapping& mapping, const Point2D& point, BaseObject** hit)
{
    if (hit)
        *hit = nullptr;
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
    return FirstAnswer([&](Art& art) { return art.IsHidden() ? 0 : art.HitTestInView(mapping, point, hit, hitPoint); });
}
