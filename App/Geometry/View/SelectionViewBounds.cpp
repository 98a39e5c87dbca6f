#include "App/Geometry/Selection.h"
#include "App/Geometry/View/CameraMapping.h"

// Only the recorded bounds are read, never the objects, which may be gone. Those of a text that is being edited are
// its editor's frame.
template<class ToDevice>
static IntRect BoundsOfOnlyEntry(const Selection& selection, ToDevice toDevice)
{
    if (selection.entries.Count() != 1)
        return {};
    const SelectionState& entry = *selection.entries[0];
    if (!entry.children || entry.children->entries.IsEmpty())
        return toDevice(entry.bounds);

    IntRect united;
    for (const SelectionState* part : entry.children->entries)
        united = IntRectCover(united, toDevice(part->bounds));
    return united;
}

IntRect Selection::ViewBounds3D(const CameraMapping& mapping) const
{
    return BoundsOfOnlyEntry(*this, [&](const BBox3D& box) { return mapping.BoxToDeviceRect(box); });
}

IntRect Selection::ViewBounds(const ViewMapping& mapping) const
{
    return BoundsOfOnlyEntry(*this, [&](const BBox3D& box) {
        return mapping.PageRectToDevice({Point2DFromPoint3D(box.min), Point2DFromPoint3D(box.max)});
    });
}
