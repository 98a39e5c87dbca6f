#pragma once

#include "App/Commands/Placement.h"
#include "App/Geometry/IntRect.h"

#include <cstdint>

class BaseObject;
class ViewWindow;

enum DragMessage { kDragEntered = 1, kDragMoved = 2, kDragLeft = 3 }; // a drop leaves first

// A list of the objects of a window, whose rows can be dragged and dropped on.
class DragList {
public:
    // Where the last feedback has shown that a drop would go.
    struct Target {
        BaseObject* object = nullptr;
        Placement placement = kPlaceInto;
        bool copies = false;
    };

    virtual ViewWindow* ShownWindow() = 0;    // may be null
    virtual IntRect SelectedRowsBounds() = 0; // in the client coordinates of the list
    virtual void RowDragFeedback(DragMessage message, const IntPoint& onScreen) = 0;
    virtual Target GetDropTarget() = 0;
    virtual void ActivateForDrop() = 0;

protected:
    ~DragList() = default;
};
