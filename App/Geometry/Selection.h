#pragma once

#include "App/Geometry/IntRect.h"
#include "App/Geometry/SelectionState.h"
#include "App/System/OwningList.h"

class CameraMapping;
class ViewMapping;

// A record of what is selected: an entry for each object, in the order in which the document has them.
// It is built once and never changed afterwards.
class Selection : public Pooled<Selection, 40, 40> {
public:
    Selection() = default;
    Selection(const Selection&) = delete;
    Selection& operator=(const Selection&) = delete;
    virtual ~Selection() = default;

    // Takes an entry just made, which may be null for want of memory. On failure it is deleted and the
    // answer is 1.
    int AppendNew(SelectionState* entry);

    bool EqualsWithBounds(const Selection& other) const;
    bool Equals(const Selection& other) const;

    // Visits the entries and their parts until a visitor answers kVisitStop. Answers what the last one
    // did; an empty list answers kVisitStop, which also ends the walk of the list around it.
    int ForEach(SelectionVisitor visitor, void* data) const;

    // The pixels that what is selected covered when the record was made. All zero unless it has exactly one entry,
    // as that of a scene or an artwork does.
    IntRect ViewBounds3D(const CameraMapping& mapping) const;
    IntRect ViewBounds(const ViewMapping& mapping) const;

    OwningList<SelectionState> entries;
};
