#pragma once

#include "App/Geometry/Matrix4.h"

#include <optional>
#include <unordered_map>

class Object3D;
class Scene3D;

// A turn as the user made it. Its matrix tells only turns of less than half a circle.
struct UserTurn {
    Vector3 way; // about this axis by its length in degrees, however often it goes around
    Vector3 pivot;
};

// How a solid or an artwork was moved, all in all. What was always moved together has equal ones.
struct ObjectMotion {
    void Add(const Matrix4& by, const std::optional<UserTurn>& turn);

    bool operator==(const ObjectMotion&) const = default;

    Matrix4 all;
    Vector3 way;                  // as in a UserTurn
    std::optional<Vector3> pivot; // of the first turn, as it lay to the object at the start: what it circles around
};

// How each solid and artwork of a scene was moved since this was made.
class ObjectMotions {
public:
    struct Entry {
        Matrix4 start; // the object's matrix
        ObjectMotion motion;
    };

    static bool CanMove(const Object3D& object); // by itself: groups only hold what moves

    explicit ObjectMotions(Scene3D& scene);

    // After a transform of the selection; `turn` when it was a turn and nothing else.
    void Add(Scene3D& scene, const Matrix4& by, const std::optional<UserTurn>& turn);

    bool IsEmpty() const { return !hasMoved; }
    const Entry* Find(const Object3D& object) const; // null for what came later

private:
    std::unordered_map<const Object3D*, Entry> entries;
    bool hasMoved = false;
};
