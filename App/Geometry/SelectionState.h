#pragma once

#include "App/Geometry/BBox3D.h"
#include "App/System/Pooled.h"

class BaseObject;
class Selection;
class SelectionState;

// What the visitor of a record answers.
enum SelectionVisit { kVisitParts = 0, kVisitNext = 1, kVisitStop = 2 };
using SelectionVisitor = int (*)(const SelectionState& entry, void* data);

// One selected object in a record of a selection, or one selected point or segment of a contour.
class SelectionState : public Pooled<SelectionState, 50, 50> {
public:
    explicit SelectionState(BaseObject* object) : object(object) {}
    explicit SelectionState(int32_t item) : item(item) {}
    SelectionState(const SelectionState&) = delete;
    SelectionState& operator=(const SelectionState&) = delete;
    ~SelectionState() { DeleteChildren(); }

    void DeleteChildren();

    // The same object with the same parts; where it lay counts in the first only.
    bool EqualsWithBounds(const SelectionState& other) const;
    bool Equals(const SelectionState& other) const;

    int Visit(SelectionVisitor visitor, void* data) const;

    BaseObject* object = nullptr;  // not owned; null for an item of a contour
    int32_t item = 0;              // the contour's number for it
    BBox3D bounds;                 // when the record was made
    Selection* children = nullptr; // the selected parts, owned; null when the whole object is selected

private:
    bool IsSameThing(const SelectionState& other) const { return object == other.object && item == other.item; }
};
