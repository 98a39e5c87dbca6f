#pragma once

#include "App/Art/Command.h"

class BaseObject;

// Selects or deselects one object of a document: art, a segment of a contour, a 3D object or one of its
// surfaces. The selection of what holds it follows. It cannot be undone.
class SelectObjectCommand : public Command {
public:
    enum Change { kDeselect = 0, kSelect = 1, kToggle = 2 };

    // The modes are those of marquees: with a toggling one an object that is selected already is deselected.
    SelectObjectCommand(BaseObject* target, int mode, Change change) : target(target), mode(mode), change(change) {}

    int Do() override;

private:
    void ToggleTarget();
    void TellOwner(int noticeMode);

    BaseObject* const target; // not owned; without one nothing happens
    const int mode;
    const Change change;
};

// What the command asks of the 3D model, which sets them at its start: the group that holds an object, or null,
// and the object's own way of flipping its selection.
inline BaseObject* (*GetParent3D)(BaseObject& object) = nullptr;
inline void (*ToggleSelection3D)(BaseObject& object) = nullptr;
