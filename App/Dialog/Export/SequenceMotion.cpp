/*
 * Computes the scene at any frame of a movement by placing copies of its objects between their
 * start and their present place. Prepare records the movable objects and joins those with equal
 * motions into bodies; only then can SceneOfFrame be called. Objects and records are matched by
 * nothing but the order of the walk, so a copy must be walked just as the scene was.
 */
#include "App/Dialog/Export/SequenceMotion.h"

#include "App/Commands/Transform/Motions.h"
#include "App/Scene/Light.h"
#include "App/Scene/Objects/Scene3D.h"

#include <algorithm>

// Goes into the parts of groups too. All walks must use this one filter, or the members would no
// longer match the objects.
template<class Visitor>
static void ForEachMovable(Scene3D& scene, Visitor visit)
{
    scene.Visit([&](Object3D& object) {
        if (ObjectMotions::CanMove(object))
            visit(object);
        return kVisitParts;
    });
}

SequenceMotion::Body::Body(const ObjectMotion& motion) : motion(motion), change(motion.all)
{
    // The turn comes from the motion and not from its matrix, which looks the same after a full
    // turn as after none.
    change.turn = motion.way;
}

Matrix4 SequenceMotion::Body::At(double share) const
{
    // The point is brought to the origin, so that stretching and turning leave it in place, and is
    // then set on the straight line between its ends: halfway from 0 to 10 it is at 5.
    Matrix4 matrix = Translation(-from);
    matrix *= change.Part(share);
    matrix.TranslateByVector(Interpolate(from, to, share));
    return matrix;
}

// Gives an index, as a pointer would not survive the growth of the vector.
size_t SequenceMotion::BodyOf(const ObjectMotion& motion)
{
    const auto found = std::ranges::find(bodies, motion, &Body::motion);
    const size_t index = found - bodies.begin();
    if (found == bodies.end())
        bodies.emplace_back(motion);
    return index;
}

bool SequenceMotion::Prepare(Scene3D& moved, int32_t frameCount)
{
    scene = &moved;
    steps = std::max(frameCount - 1, 1);
    ForEachMovable(moved, [this](Object3D& object) {
        const ObjectMotions::Entry* const entry = scene->motions ? scene->motions->Find(object) : nullptr;
        // An object that stands still gets an empty entry, to keep the count in step with the
        // walk. Nothing is cleared first, so Prepare is meant to run once.
        members.emplace_back();
        if (entry && entry->motion != ObjectMotion())
            members.back() = {entry->start, BodyOf(entry->motion)};
    });

    // Share 0 needs only the start matrices, so this works before the bodies know their points.
    const std::unique_ptr<Scene3D> before = SceneAt(0);
    if (!before)
        return false;
    std::vector<std::optional<BBox3D>> boxes(bodies.size());
    ForEachMovable(*before, [&, member = members.begin()](Object3D& object) mutable {
        const std::optional<Member>& own = *member++;
        if (!own)
            return;
        if (std::optional<BBox3D>& box = boxes[own->body])
            box->Union(object.Bounds());
        else
            box = object.Bounds();
    });
    for (size_t i = 0; i < bodies.size(); ++i) {
        // The box is there even when a pivot is used, because a body is only made for a member.
        bodies[i].from = bodies[i].motion.pivot.value_or(boxes[i]->GetCenter());
        bodies[i].to = TransformPoint3(bodies[i].from, bodies[i].motion.all);
    }
    return true;
}

// The first and the last place are the objects' own, to the last digit.
std::unique_ptr<Scene3D> SequenceMotion::SceneAt(double share) const
{
    std::unique_ptr<Scene3D> copy(scene->Clone());
    if (!copy)
        return nullptr;
    copy->Select(0, 0);
    ForEachMovable(*copy, [&, member = members.begin()](Object3D& object) mutable {
        const std::optional<Member>& own = *member++;
        if (!own)
            return;
        // At share 1 the matrix stays as cloned, which is the present place.
        if (share == 0)
            object.matrix = own->start;
        else if (share < 1)
            object.matrix = own->start * bodies[own->body].At(share);
        object.Changed(kBoundsChanged);
        object.Select(1, 0);
        object.ChildSelectionChanged(kModeRecount, nullptr);
    });
    return copy;
}

std::unique_ptr<Scene3D> SequenceMotion::SceneOfFrame(int32_t frame) const
{
    std::unique_ptr<Scene3D> copy = SceneAt(static_cast<double>(frame) / steps);
    if (copy)
        copy->lights.reset(new OwningList<Light>);
    // Room is made for all lights first, so that a lack of memory shows before the first is added.
    if (!copy || !copy->lights || copy->lights->Reserve(scene->lights->Count()) != 0)
        return nullptr;
    for (const Light* const light : *scene->lights) {
        Light* const own = light->Clone();
        if (!own)
            return nullptr;
        copy->lights->Append(own);
    }
    return copy;
}
