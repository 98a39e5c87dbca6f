/*
 * Records the motion of objects during a sequence and builds copies of the scene partway along it.
 * NoteMotion runs before each move and hangs a motion on each selected, free solid or artwork.
 * CloneOnItsWay later clones the scene and places whatever has a motion by the share asked for.
 */
#include "App/Scene/Objects/Scene3D.h"

static std::unique_ptr<OwningList<Light>> CloneLights(const OwningList<Light>& lights)
{
    std::unique_ptr<OwningList<Light>> copies(new OwningList<Light>);
    // Room for all lights is made here, so the appends below need no more memory.
    if (!copies || copies->Reserve(lights.Count()) != 0)
        return nullptr;
    for (const Light* const light : lights) {
        Light* const copy = light->Clone();
        if (!copy)
            return nullptr;
        copies->Append(copy);
    }
    return copies;
}

void Scene3D::SetInSequence(bool on)
{
    isInSequence = on;
    // Switching off forgets the motions too, not just switching on.
    ForgetMotion();
}

// Groups only hold what moves.
void Scene3D::NoteMotion(Object3D& moved, const Matrix4& by, const std::optional<UserTurn>& turn)
{
    if (!isInSequence)
        return;
    BBox3D selection;
    moved.GetBounds(selection, true);
    const auto note = [&](Object3D& object) {
        if (object.GetType() != kTypeGObject && object.GetType() != kTypeArtGObject)
            return kVisitParts;
        // Only the first step takes the present matrix as the start, which is why this must run
        // before the object moves.
        ObjectMotion motion =
            object.motion ? *object.motion : ObjectMotion{object.matrix, {}, {}, selection.GetCenter()};
        motion.Add(by, turn);
        // Others may hold the old motion, so it is replaced, never changed.
        object.motion = std::make_shared<const ObjectMotion>(motion);
        return kVisitParts;
    };
    moved.Visit(note, {.onlySelected = true, .skipHidden = true, .skipLocked = true});
}

bool Scene3D::HasMotion()
{
    return Visit([](Object3D& object) { return object.motion ? kVisitStop : kVisitParts; }) == kVisitStop;
}

// The first and the last place are the objects' own, to the last digit.
std::unique_ptr<Scene3D> Scene3D::CloneOnItsWay(double share) const
{
    std::unique_ptr<Scene3D> copy(Clone());
    if (!copy || !(copy->lights = CloneLights(*lights)))
        return nullptr;
    copy->Select(0, 0);
    copy->Visit([share](Object3D& object) {
        if (!object.motion)
            return kVisitParts;
        // At 0 the start is used directly, at 0.5 PlaceAt works it out, and from 1 on the clone
        // keeps the matrix it has.
        if (share < 1)
            object.matrix = share > 0 ? object.motion->PlaceAt(share) : object.motion->start;
        object.Changed(kBoundsChanged);
        object.Select(1, 0);
        object.ChildSelectionChanged(kModeRecount, nullptr);
        return kVisitParts;
    });
    return copy;
}
