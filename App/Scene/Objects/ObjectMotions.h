#pragma once

#include "App/Geometry/Matrix4.h"

#include <optional>
#include <unordered_map>

class Object3D;
class Scene3D;

// How a solid or an artwork was moved, all in all. What was always moved together has equal ones.
struct ObjectMotion {
    void Add(const Matrix4& by, const Vector3& turn);

    bool operator==(const ObjectMotion&) const = default;

    Matrix4 all;
    Vector3 turn;                 // about this axis by its length in degrees, however often it went around
    std::optional<Vector3> pivot; // after turns about one point alone: the object circles around it
};

// How each solid and artwork of a scene was moved since this was made.
class ObjectMotions {
public:
    struct Entry {
        Matrix4 start, now; // the object's matrix
        ObjectMotion motion;
    };

    static bool CanMove(const Object3D& object); // by itself: groups only hold what moves

    explicit ObjectMotions(Scene3D& scene);

    // After a transform of the selection. `turn` tells what the matrix does not: that it was a turn and nothing else, and
    // by how much. It is 0 for other transforms.
    void Add(Scene3D& scene, const Matrix4& by, const Vector3& turn);

    bool IsEmpty() const { return !hasMoved; }
    const Entry* Find(const Object3D& object) const; // null for what came later

private:
    std::unordered_map<const Object3D*, Entry> entries;
    bool hasMoved = false;
};
