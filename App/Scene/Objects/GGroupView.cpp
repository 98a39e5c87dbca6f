/*
 * Draws, hit-tests and selects a group in a view by passing each call on to its children. A hidden
 * group is left out of hit testing and selecting, and shows no selection. Drawing stops at the
 * first child that answers nonzero, and hit testing at the first child hit, so the order of the
 * children counts.
 */
#include "App/Scene/Objects/GGroup.h"

#include <optional>

IntRect GGroup::GetScreenRect(const CameraMapping& view, bool selectedOnly) const
{
    // Starts with no rectangle, as an all-zero one would pull the union to the origin: a lone
    // child from 10 to 20 would come out as 0 to 20.
    std::optional<IntRect> united;
    for (const Object3D* child : children) {
        if (selectedOnly && !child->IsSelected())
            continue;
        const IntRect rect = child->GetScreenRect(view, selectedOnly);
        united = united ? IntRectUnion(*united, rect) : rect;
    }
    return united.value_or(IntRect());
}

int GGroup::DrawInView(CameraMapping& view, uint32_t drawFlags)
{
    return IsLeftOutOfDrawing(drawFlags) ? 0 : DrawChildren(view, drawFlags);
}

int GGroup::DrawChildren(CameraMapping& view, uint32_t drawFlags)
{
    return FirstAnswer(children, [&](Object3D& child) { return child.DrawInView(view, drawFlags); });
}

int GGroup::DrawSelection(CameraMapping& view)
{
    return IsSelected() && !IsHidden() ? DrawSelectionOfChildren(view) : 0;
}

int GGroup::DrawSelectionOfChildren(CameraMapping& view)
{
    return FirstAnswer(children, [&](Object3D& child) { return child.DrawSelection(view); });
}

bool GGroup::HitTest(CameraMapping& view, const Point2D& point, BaseObject** hit, Vector3& hitPoint)
{
    if (hit)
        *hit = nullptr;
    return !IsHidden() &&
           FirstAnswer(children, [&](Object3D& child) { return child.HitTest(view, point, hit, hitPoint); });
}

bool GGroup::SelectChildrenInRect(CameraMapping& view, const Rect2D& rect, int mode)
{
    bool isHit = false;
    for (Object3D* child : children)
        isHit |= child->SelectInRect(view, rect, mode);
    return isHit;
}

bool GGroup::SelectInRect(CameraMapping& view, const Rect2D& rect, int mode)
{
    // Read before the children change their selection. In kModeToggleGroup a group that was fully
    // selected ends up deselected, and one that was partly selected or not at all becomes fully
    // selected.
    const bool wasFullySelected = IsFullySelected();
    if (IsHidden() || !SelectChildrenInRect(view, rect, mode))
        return false;
    if (mode == kModeSelectGroup || mode == kModeToggleGroup)
        Select(mode == kModeSelectGroup || !wasFullySelected, 0);
    // Select does not tell the parent; this recounts the group's bits and does.
    ChildSelectionChanged(kModeRecount, nullptr);
    return true;
}
