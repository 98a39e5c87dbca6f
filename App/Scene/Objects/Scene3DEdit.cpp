/*
 * Changes the scene's selection or children and then redraws only the part of the view concerned.
 * Selection changes go through ChangeSelection, which measures the marks before and after and
 * refreshes both places. Transforming, removing and splitting redraw the objects themselves
 * instead. With a null view the change is still made, and nothing is drawn.
 */
#include "App/Art/Lists/ArtList.h"
#include "App/Art/SelectObjectCommand.h"
#include "App/Art/UserInterface.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/Scene/Objects/Scene3D.h"
#include "App/Scene/SceneWindows.h"

#include <optional>

// Where the view, if there is one, shows the selection, if there is one.
static std::optional<IntRect> PlaceOfSelection(const Scene3D& scene, const CameraMapping* view)
{
    if (!view || !scene.IsSelected())
        return std::nullopt;
    return scene.GetScreenRect(*view, true);
}

// Makes the change, and redraws the marks wherever the selection was or is.
template<class Change>
static void ChangeSelection(Scene3D& scene, CameraMapping* view, Change change)
{
    // Has to be measured before the change, because afterwards the old marks can't be found any
    // more.
    const std::optional<IntRect> before = PlaceOfSelection(scene, view);
    change();
    const std::optional<IntRect> after = PlaceOfSelection(scene, view);
    if (!before && !after)
        return;
    // Selecting from nothing leaves only the place after, deselecting everything only the one
    // before; otherwise both are covered at once.
    const IntRect area = before && after ? IntRectUnion(*before, *after) : before ? *before : *after;
    scene.RedrawRect(*view, &area);
}

bool Scene3D::SelectInRect(CameraMapping& view, const Rect2D& rect, int mode)
{
    bool isHit = false;
    ChangeSelection(*this, &view, [&] { isHit = SelectChildrenInRect(view, rect, mode); });
    return isHit;
}

void Scene3D::ApplySelectionAndRedraw(CameraMapping* view, Selection& selection)
{
    // An empty scene has no marks to refresh, but the entry is applied all the same.
    ChangeSelection(*this, children.IsEmpty() ? nullptr : view, [&] { ApplySelectionEntry(selection); });
}

void Scene3D::SelectAllAndRedraw(CameraMapping* view)
{
    ChangeSelection(*this, view, [this] { Select(1, 0); });
}

void Scene3D::DeselectAllAndRedraw(CameraMapping* view)
{
    if (!children.IsEmpty())
        ChangeSelection(*this, view, [this] { Select(0, 0); });
}

void Scene3D::SelectNextSurfaceAndRedraw(CameraMapping* view, bool backward)
{
    if (!IsSelected())
        return;
    ChangeSelection(*this, view, [&] {
        // Artwork is passed over. If nothing else is selected, the selection stays as it is.
        Object3D* const first = FirstAnswer(children, [](Object3D& child) {
            return child.IsSelected() && child.GetType() != kTypeArtGObject ? &child : nullptr;
        });
        if (!first)
            return;
        first->SelectNextSurface(backward);
        DeselectAllBut(first);
        first->ChildSelectionChanged(kModeRecount, nullptr);
    });
}

void Scene3D::TransformAndRedraw(CameraMapping* view, const Matrix4& by, bool onlySelected)
{
    // Taken before the objects move, so that the redraw below also covers the place they leave.
    const IntRect before = view ? GetScreenRect(*view, onlySelected) : IntRect();
    for (Object3D* child : children)
        if (!onlySelected || (child->IsSelected() && !child->IsLocked()))
            child->Transform(by, onlySelected);
    state = 0;
    if (view)
        Redraw(view, IntRectUnion(before, GetScreenRect(*view, onlySelected)));
}

int32_t Scene3D::RemoveChild(CameraMapping* view, Object3D* child)
{
    if (!Contains(child))
        return -1;
    // Contains has left the cursor on the child; the place and the removal both depend on that, so
    // nothing may move the cursor in between.
    const int32_t place = children.Cursor();
    RemoveChildAtCursor();
    // The child is only taken out, not deleted, and can still tell where it was shown.
    if (view)
        Redraw(view, child->GetScreenRect(*view, false));
    return place;
}

int Scene3D::SplitChildrenAndRedraw(CameraMapping* view, PtrList<Object3D>& objects, RecordList& records,
                                    RecordList& nested, bool onlyFree)
{
    if (children.IsEmpty())
        return 0;
    // Measured first, since the split takes the selected objects out of the scene.
    const std::optional<IntRect> place = PlaceOfSelection(*this, view);
    if (SplitChildrenInto(objects, records, nested, onlyFree))
        return 1;
    if (place)
        Redraw(view, *place);
    return 0;
}

int Scene3D::SplitChildrenCommand(CameraMapping* view, GGroup& holder, RecordList& records, RecordList& nested)
{
    if (SplitChildrenAndRedraw(view, holder.children, records, nested, true))
        return 1;
    // A group that isn't fully selected stands here for parts taken out of it. Groups that came
    // over whole keep their windows.
    for (Object3D* taken : holder.children)
        if (GGroup* const group = AsGroup(taken); group && !group->IsFullySelected())
            sceneWindows->CloseWindowsOfObjectsIn(*group);
    // The split put the children straight into the holder's list, so its selection state and
    // bounds have to catch up.
    holder.ChildSelectionChanged(kModeRecount, nullptr);
    holder.Changed(kBoundsChangedBack);
    return 0;
}

void Scene3D::PostSelectCommands(const std::function<void(Command*)>& doCommand, BaseObject* object)
{
    const auto post = [&](Command* command) {
        if (!command) {
            userInterface->NoMemoryAlert();
            return false;
        }
        doCommand(command);
        return true;
    };
    // The scene is deselected first, or the object wouldn't be alone. Without memory for that
    // command the second isn't posted either.
    if (object && post(new SelectObjectCommand(this, kModeSelectGroup, SelectObjectCommand::kDeselect)))
        post(new SelectObjectCommand(object, kModeSelectSurface, SelectObjectCommand::kSelect));
}
