#pragma once

#include "App/Scene/Objects/Object3D.h"

#include <vector>

// Where objects of a scene stood before a command or a drag moved them, and how they had come there, so that they are
// put exactly there again. An inverse would not do: after a scale of a thousandth, little is left of their place.
class SavedMatrices {
public:
    int Save(Object3D& root, const VisitFilter& filter); // of what a walk visits; 1 without memory
    void Exchange();                                     // with where they stand now
    void PutBack() const;                                // where a drag has moved them meanwhile, as often as it does

private:
    struct Entry {
        Object3D* object;
        Matrix4 matrix;
        std::shared_ptr<const ObjectMotion> motion;
        BBox3D bounds;
        uint32_t state;
    };

    std::vector<Entry> entries;
};
