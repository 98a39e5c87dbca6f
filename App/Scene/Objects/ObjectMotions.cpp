/*
 * Keeps, for each solid and artwork in a scene, how far it has been moved since the table was
 * made. The constructor records the starting matrices. Each later Add visits the free part of the
 * selection and folds the step into the entries, both as one joined matrix and as a turn that may
 * go beyond a full circle. Objects that weren't there at the start have no entry and are passed
 * over.
 */
#include "App/Scene/Objects/ObjectMotions.h"

#include "App/Geometry/StretchAndTurn.h"
#include "App/Scene/Objects/Scene3D.h"

#include <cmath>

namespace {

constexpr double kNoTurn = 0.001; // degrees

// Of all turns that lead to where the matrix does, the one closest to the way that was gone.
Vector3 TurnClosestTo(const Vector3& gone, const Matrix4& all)
{
    constexpr double kWhole = 360;
    const Vector3 shortest = StretchAndTurn(all).turn;
    // A full circle leaves hardly any turn in the matrix and so no axis; the way gone supplies it.
    const Vector3 axis = Normalized(shortest.Length() > kNoTurn ? shortest : gone);
    // Adds whole circles only. If 350 degrees were gone and the matrix tells -10, the difference
    // is one circle, and the answer is 350.
    return shortest + axis * (kWhole * std::round(Dot(gone - shortest, axis) / kWhole));
}

// Half a circle is as far either way: the objects go on as before.
Vector3 GoingOn(const Vector3& turn, const Vector3& before)
{
    constexpr double kHalf = 180, kSame = 0.1;
    return std::fabs(turn.Length() - kHalf) < kSame && Dot(turn, before) < 0 ? -turn : turn;
}

} // namespace

void ObjectMotion::Add(const Matrix4& by, const std::optional<UserTurn>& turn)
{
    if (turn && !pivot) {
        // Must come before `all` takes in this step, since the pivot is given where the object
        // lies now.
        Matrix4 toStart = all;
        toStart.Invert();
        pivot = TransformPoint3(turn->pivot, toStart);
    }
    const Vector3 step = turn ? turn->way : GoingOn(StretchAndTurn(by).turn, way);
    all *= by;
    way = TurnClosestTo(way + step, all);
}

bool ObjectMotions::CanMove(const Object3D& object)
{
    return object.GetType() == kTypeGObject || object.GetType() == kTypeArtGObject;
}

ObjectMotions::ObjectMotions(Scene3D& scene)
{
    scene.Visit([this](Object3D& object) {
        if (CanMove(object))
            entries[&object] = {object.matrix, {}};
        return kVisitParts;
    });
}

void ObjectMotions::Add(Scene3D& scene, const Matrix4& by, const std::optional<UserTurn>& turn)
{
    const auto add = [&](Object3D& object) {
        if (const auto found = entries.find(&object); found != entries.end()) {
            found->second.motion.Add(by, turn);
            hasMoved = true;
        }
        return kVisitParts;
    };
    scene.Visit(add, {.onlySelected = true, .skipHidden = true, .skipLocked = true});
}

const ObjectMotions::Entry* ObjectMotions::Find(const Object3D& object) const
{
    const auto found = entries.find(&object);
    return found == entries.end() ? nullptr : &found->second;
}
