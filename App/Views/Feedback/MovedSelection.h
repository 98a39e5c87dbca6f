#pragma once

#include "App/Scene/Objects/Scene3D.h"

#include <vector>

// Moves the selected objects from where they stood at first, and puts them exactly there again. Undoing each step by
// its inverse would not do: after a scale of a thousandth, little is left of their place.
class MovedSelection {
public:
    explicit MovedSelection(Scene3D& scene) : scene(scene)
    {
        const auto save = [this](Object3D& object) {
            places.push_back({&object, object.matrix, object.Bounds(), object.state});
            return kVisitParts;
        };
        scene.Visit(save, {.onlySelected = true});
    }

    void MoveBy(const Matrix4& matrix)
    {
        PutBack();
        scene.Transform(matrix, true);
    }

    void PutBack()
    {
        for (const Place& place : places) {
            place.object->matrix = place.matrix;
            place.object->bounds = place.bounds;
            place.object->state = place.state;
        }
    }

private:
    struct Place {
        Object3D* object;
        Matrix4 matrix;
        BBox3D bounds;
        uint32_t state;
    };

    Scene3D& scene;
    std::vector<Place> places;
};
