#pragma once

#include "App/Geometry/StretchAndTurn.h"
#include "App/Scene/Objects/ObjectMotions.h"

#include <memory>
#include <vector>

// The way of all that was moved while a sequence was set up, from where it was to where it is, in equal steps. What was
// always moved together goes as one body. The scene itself is never moved.
class SequenceMotion {
public:
    bool Prepare(Scene3D& scene, int32_t frameCount); // false without memory

    // A copy of the scene, with its lights, as it is in the frame. What moves is selected in it, and nothing else. Null
    // without memory.
    std::unique_ptr<Scene3D> SceneOfFrame(int32_t frame) const;

private:
    struct Body {
        explicit Body(const ObjectMotion& motion);
        Matrix4 At(double share) const;

        ObjectMotion motion;
        StretchAndTurn change;
        Vector3 from, to; // of the point that it stretches and turns about: its middle, or what it circles around
    };
    struct Member {
        Matrix4 start; // the object's
        size_t body;
    };

    size_t BodyOf(const ObjectMotion& motion);
    std::unique_ptr<Scene3D> SceneAt(double share) const;

    Scene3D* scene = nullptr;
    std::vector<Body> bodies;
    std::vector<std::optional<Member>> members; // of all that can be moved, as a walk meets it; none stands still
    int32_t steps = 1;
};
