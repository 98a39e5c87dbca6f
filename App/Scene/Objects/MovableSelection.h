#pragma once

#include "App/Scene/Objects/Scene3D.h"

// What a transform of the selection moves: not the hidden and locked objects in it.
struct MovableSelection {
    explicit MovableSelection(Scene3D& scene)
    {
        scene.CollectSelected(objects);
        for (const Object3D* object : objects) {
            BBox3D box;
            object->GetBounds(box, true);
            if (object == objects[0])
                bounds = box;
            else
                bounds.Union(box);
        }
    }

    PtrList<Object3D> objects; // the leaves
    BBox3D bounds;
};
