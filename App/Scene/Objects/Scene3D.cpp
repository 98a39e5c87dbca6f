/*
 * Sets up, copies and frees the root group of a document, and adapts the group's selection calls
 * to it. InitAttributes builds the attribute table and the lights. Clone takes children and table
 * only, so the lights of a copy stay null. Holders share a scene through its reference count, and
 * the last Release deletes it.
 */
#include "App/Scene/Objects/Scene3D.h"

#include "App/Art/Paint/CCDict.h"
#include "App/Art/Picture/LatestPictures.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/Geometry/Selection.h"
#include "App/System/CloneOwned.h"

Scene3D::~Scene3D()
{
    if (RasterForgetProc)
        RasterForgetProc(*this);
    latestPictures.Clear(); // of its artwork, which isn't painted again
}

bool Scene3D::InitAttributes()
{
    attributeTable.reset(new PaintAttributeTable);
    if (!attributeTable)
        return false;
    PaintAttribute* const first = new PaintAttribute;
    if (first)
        first->SetDefaultColors();
    if (attributeTable->AppendNew(first))
        return false;

    attributeTable->dictionary = new CCDict;
    if (!attributeTable->dictionary || CCDict::LoadArtworkColors(*attributeTable, false))
        return false;
    lights.reset(new OwningList<Light>);
    return lights != nullptr;
}

Scene3D* Scene3D::Clone() const
{
    std::unique_ptr<Scene3D> copy(new Scene3D);
    // Until both parts are copied the pointer owns the copy, so a failure halfway frees it.
    const bool isComplete = copy && CloneChildrenInto(*copy) && CloneOwned(copy->attributeTable, attributeTable);
    return isComplete ? copy.release() : nullptr;
}

void Scene3D::DeleteChildren()
{
    while (!children.IsEmpty())
        delete RemoveFirstChild();
}

void Scene3D::Release()
{
    if (--refCount == 0)
        delete this;
}

void Scene3D::SetWorldMatrix(const Matrix4& applied, uint32_t value, const std::optional<UserTurn>& turn)
{
    worldMatrixSet = true;
    worldValue = value;
    // Both get the matrix, then one of them is inverted in place.
    worldInverse = worldMatrix = applied;
    worldInverse.Invert();
    // A call without a turn also clears the turn of the transform before.
    worldTurn = turn;
}

// --- Selection

int Scene3D::ChildSelectionChanged(int mode, BaseObject* child)
{
    // The ranges rest on the order of the mode constants.
    if (mode >= kModeSelectGroup && mode <= kModeSelectObject)
        KeepOnlySelected(child);
    else if (mode == kModeRecount || (mode >= kModeToggleGroup && mode <= kModeToggleObject))
        Recount();
    return 0;
}

int Scene3D::SaveSelection(Selection& selection)
{
    return IsSelected() ? SaveSelectionOfChildren(selection) : 0;
}

void Scene3D::ApplySelectionEntry(Selection& selection)
{
    // Rewinds, so that a selection applied before starts at its first entry again.
    selection.entries.SetCursor(0);
    GGroup::ApplySelectionEntry(selection);
}

int Scene3D::CollectSelected(PtrList<Object3D>& list)
{
    const int failure = GGroup::CollectSelected(list);
    // Clears the whole list, with what the caller had put in it before.
    if (failure)
        list.Clear();
    return failure;
}

int Scene3D::CollectSelectedSurfaces(PtrList<Object3D>& objects, PtrList<Surface3D>& surfaces)
{
    const int failure = FirstAnswer(children, [&](Object3D& child) {
        return child.IsSelected() ? child.CollectSelectedSurfaces(objects, surfaces) : 0;
    });
    if (failure) {
        objects.Clear();
        surfaces.Clear();
    }
    return failure;
}
