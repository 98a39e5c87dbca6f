#pragma once

#include "App/Geometry/Matrix4.h"

#include <optional>

// A turn as the user made it. Its matrix tells only turns of less than half a circle.
struct UserTurn {
    Vector3 way; // about this axis by its length in degrees, however often it goes around
    Vector3 pivot;
};

// How a solid or an artwork was moved since a sequence began, all in all. What was always moved together differs only
// in its start, and so stays together on the way.
struct ObjectMotion {
    // `turn` when it was a turn and nothing else.
    void Add(const Matrix4& by, const std::optional<UserTurn>& turn);

    void MoveOn(const Vector3& atStart, const Vector3& now); // see Object3D

    // The object's matrix after that share of the way.
    Matrix4 PlaceAt(double share) const;

    Matrix4 start; // the object's matrix
    Matrix4 all;
    Vector3 turns; // their sum, as in a UserTurn
    Vector3 pivot; // of the stretch and the turns, as it lay to the object at the start
};
