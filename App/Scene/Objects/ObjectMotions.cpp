#include "App/Scene/Objects/ObjectMotions.h"

#include "App/Geometry/StretchAndTurn.h"
#include "App/Scene/Objects/Scene3D.h"

#include <cmath>
#include <numbers>

namespace {

constexpr double kNoTurn = 0.001; // degrees

// Of all turns that lead to where the matrix does, the one closest to the way that was gone.
Vector3 TurnClosestTo(const Vector3& gone, const Matrix4& all)
{
    constexpr double kWhole = 360;
    const Vector3 shortest = StretchAndTurn(all).turn;
    const Vector3 axis = Normalized(shortest.Length() > kNoTurn ? shortest : gone);
    return shortest + axis * (kWhole * std::round(Dot(gone - shortest, axis) / kWhole));
}

// Half a circle is as far either way: the objects go on as before.
Vector3 GoingOn(const Vector3& turn, const Vector3& before)
{
    constexpr double kHalf = 180, kSame = 0.1;
    return std::fabs(turn.Length() - kHalf) < kSame && Dot(turn, before) < 0 ? -turn : turn;
}

// The point of the axis that the matrix turns about which is closest to the origin. None when it does more than turn.
std::optional<Vector3> PivotOf(const Matrix4& by, const Vector3& turn)
{
    constexpr double kRadiansPerDegree = std::numbers::pi / 180, kSame = 0.01;
    if (turn.Length() < kNoTurn)
        return std::nullopt;
    const Vector3 axis = Normalized(turn);
    const Vector3 step = TransformPoint3({}, by);
    const Vector3 pivot = step * 0.5 + Cross(axis, step) * (0.5 / std::tan(turn.Length() * kRadiansPerDegree / 2));
    return (TransformPoint3(pivot, by) - pivot).Length() < kSame ? std::optional(pivot) : std::nullopt;
}

} // namespace

void ObjectMotion::Add(const Matrix4& by, const Vector3& given)
{
    constexpr double kSame = 0.01;
    const bool isFirst = all == Matrix4() && turn.Length() == 0;
    const Vector3 step = GoingOn(given.Length() > 0 ? given : StretchAndTurn(by).turn, turn);
    if (isFirst && given.Length() > 0)
        pivot = PivotOf(by, step);
    else if (pivot && (TransformPoint3(*pivot, by) - *pivot).Length() > kSame)
        pivot.reset();
    all *= by;
    turn = TurnClosestTo(turn + step, all);
}

bool ObjectMotions::CanMove(const Object3D& object)
{
    return object.GetType() == kTypeGObject || object.GetType() == kTypeArtGObject;
}

ObjectMotions::ObjectMotions(Scene3D& scene)
{
    scene.Visit([this](Object3D& object) {
        if (CanMove(object))
            entries[&object] = {object.matrix, object.matrix, {}};
        return kVisitParts;
    });
}

// A whole turn leaves the matrix as it was.
void ObjectMotions::Add(Scene3D& scene, const Matrix4& by, const Vector3& turn)
{
    const auto add = [&](Object3D& object) {
        const auto found = entries.find(&object);
        if (found == entries.end() || (object.matrix == found->second.now && turn.Length() == 0))
            return kVisitParts;
        found->second.now = object.matrix;
        found->second.motion.Add(by, turn);
        hasMoved = true;
        return kVisitParts;
    };
    scene.Visit(add, {.onlySelected = true, .skipHidden = true, .skipLocked = true});
}

const ObjectMotions::Entry* ObjectMotions::Find(const Object3D& object) const
{
    const auto found = entries.find(&object);
    return found == entries.end() ? nullptr : &found->second;
}
