#pragma once

#include "App/Scene/Objects/Object3D.h"

#include <vector>

// Where objects of a scene stood before a command moved them, and how they had come there, so that Undo and Redo put
// them exactly there and back.
class SavedMatrices {
public:
    int Save(Object3D& root, const VisitFilter& filter); // of what a walk visits; 1 without memory
    void Exchange();                                     // with where they stand now

private:
    struct Entry {
        Object3D* object;
        Matrix4 matrix;
        std::shared_ptr<const ObjectMotion> motion;
    };

    std::vector<Entry> entries;
};
