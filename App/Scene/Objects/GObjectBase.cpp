/*
 * Answers for a single leaf the questions of selection, copying and depth, with each filter read
 * from the object's own flags.
 */
#include "App/Scene/Objects/GObjectBase.h"

#include "App/Art/FreeObjects.h"
#include "App/Geometry/Selection.h"
#include "App/Geometry/View/Camera.h"
#include "App/Scene/Objects/GGroup.h"

int GObjectBase::AddSelectionEntry(Selection& selection, uint32_t bits, bool onlySelected)
{
    return TestFlags(bits) && (!onlySelected || IsSelected()) ? AppendEntry(selection, nullptr) : 0;
}

int GObjectBase::CollectSelected(PtrList<Object3D>& list)
{
    return IsTaken(*this) ? list.Append(this) : 0;
}

int GObjectBase::CopySelectedInto(GGroup& target, bool onlyFree) const
{
    const bool isTaken = Passes({.onlySelected = true, .skipHidden = onlyFree, .skipLocked = onlyFree});
    return isTaken ? target.AddNewChild(Clone()) : 0;
}

bool GObjectBase::IsBeforeNearPlane(const Camera& camera) const
{
    // Bounds answers a copy in scene coordinates, so taking it into view space leaves the object's
    // cached box as it was.
    BBox3D box = Bounds();
    box.Transform(camera.GetViewMatrix());
    return box.ClassifyCameraDepth(camera) == kDepthBehindNear;
}
