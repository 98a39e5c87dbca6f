#pragma once

#include "App/PlanarMap/FaceRecordList.h"

#include <utility>

// Deletes the faces that pass the test, in one walk. The list stays whole if the test raises a failure.
template<class Test>
void DropFaces(FaceRecordList& faces, const Test& isDropped)
{
    int32_t firstKept = faces.Count();
    for (int32_t i = faces.Count() - 1; i >= 0; i--)
        if (!isDropped(*faces[i]))
            std::swap(faces[--firstKept], faces[i]);
    for (; firstKept > 0; firstKept--)
        delete faces.PopFront();
}
