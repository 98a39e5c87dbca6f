#pragma once

#include "App/Geometry/Contour/Segment2D.h"
#include "App/Geometry/Vector3.h"

// One piece of an outline in space. Like a Segment2D, whose flags it shares, it stores only the points
// behind its start, which is the end of the element before it.
class PathElem3D : public BaseObject {
public:
    void Changed(int) override {}
    int ChildSelectionChanged(int, BaseObject*) override { return 0; }
    bool IsLocked() const override { return flags & kSegLocked; }
    void Select(int mode, int toggle) override;
    bool IsSelected() const override { return flags & kSegSelected; }
    bool IsFullySelected() const override { return flags & kSegSelected; }

    uint32_t flags = 0;
};
