#pragma once

#include "App/Geometry/Contour/Path2D.h"
#include "App/System/OwningList.h"

// A list that owns its contours.
class PtrListOfPath2D : public OwningList<Path2D> {
public:
    // Moves all contours of the other list to the end of this one. Answers 1 without memory; then nothing
    // has moved.
    int TakeAll(PtrListOfPath2D& other);
    void ClearFlag40000(); // kPathJoiner, on every contour
};
