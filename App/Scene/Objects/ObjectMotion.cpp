#include "App/Scene/Objects/ObjectMotion.h"

#include "App/Geometry/StretchAndTurn.h"

#include <cmath>

namespace {

constexpr double kCircle = 360;

// Half a circle is as far either way: the objects go on as before.
Vector3 GoingOn(const Vector3& turn, const Vector3& before)
{
    constexpr double kSame = 0.1;
    const bool isHalf = std::fabs(turn.Length() - kCircle / 2) < kSame;
    return isHalf && Dot(turn, before) < 0 ? turn - Normalized(turn) * kCircle : turn;
}

// What the turns went beyond that which remains of them. By hand, nobody turns an object by exactly a circle; but two
// half circles about different axes, which leave another half, are none.
Vector3 WholeCircles(const Vector3& turns, const Vector3& remaining)
{
    constexpr double kClose = 0.1;
    const Vector3 beyond = turns - remaining;
    return Normalized(beyond) * (kCircle * std::floor(beyond.Length() / kCircle + kClose));
}

} // namespace

// The first turn tells what the object circles around.
void ObjectMotion::Add(const Matrix4& by, const std::optional<UserTurn>& turn)
{
    if (turn && turns == Vector3()) {
        Matrix4 toStart = all;
        toStart.Invert();
        pivot = TransformPoint3(turn->pivot, toStart);
    }
    turns += turn ? turn->way : GoingOn(StretchAndTurn(by).turn, turns);
    all *= by;
}

void ObjectMotion::MoveOn(const Vector3& atStart, const Vector3& now)
{
    start.TranslateByVector(atStart);
    Matrix4 toFormer;
    toFormer.TranslateByVector(-atStart);
    all = toFormer * all;
    all.TranslateByVector(now);
    pivot += atStart;
}

Matrix4 ObjectMotion::PlaceAt(double share) const
{
    StretchAndTurn change(all);
    change.turn = GoingOn(change.turn, turns);
    change.circles = WholeCircles(turns, change.turn);
    Matrix4 place = start;
    place.TranslateByVector(-pivot);
    place *= change.Part(share);
    place.TranslateByVector(Interpolate(pivot, TransformPoint3(pivot, all), share));
    return place;
}
