/*
 * Brings wholly taken objects to the front or to the back in one of two ways. Art is reordered
 * through artEdit, which also serves undo and redo; 3D objects are shifted in space, and their
 * earlier matrices are saved for an exchange. Each 3D object is moved past the bounds of the
 * unselected ones by itself, so the distances between the moved ones are not kept. Both ways
 * refuse when nothing would change.
 */
#include "App/Commands/Transform/ArrangeCommand.h"

#include "App/Commands/Structure/WholeObjects.h"
#include "App/Commands/Transform/Motions.h"
#include "App/Commands/Workspace.h"

#include <algorithm>
#include <optional>

namespace {

enum ViewAxisCode { kAlongX = 1, kAlongY = 2, kAlongZ = 4, kAgainstX = 8, kAgainstY = 16 };

constexpr float kGap = 1;
constexpr double kSamePlace = 0.001; // points

BBox3D BoundsOfUnselected(const Scene3D& scene)
{
    // Starts empty and not as a default box, so that the union holds nothing but the bounds of
    // objects.
    std::optional<BBox3D> box;
    for (const Object3D* object : scene.children) {
        if (object->IsSelected())
            continue;
        if (box)
            box->Union(object->Bounds());
        else
            box = object->Bounds();
    }
    return box.value_or(BBox3D());
}

} // namespace

ArrangeCommand::ArrangeCommand(CommandName name, CommandTarget target, int32_t viewAxisCode)
    : TreeEditCommand(name, target.scene ? kCmdMoves : kCmdEdits, target),
      viewAxisCode(viewAxisCode)
{
}

int ArrangeCommand::Do()
{
    return target.scene ? MoveObjects() : ReorderArt();
}

int ArrangeCommand::Undo()
{
    if (!target.scene)
        return artEdit.Revert();
    otherMatrices.Exchange();
    workspace->RefreshPalette(FollowingPalette::kTransform);
    return 0;
}

int ArrangeCommand::Redo()
{
    return target.scene ? Undo() : artEdit.Apply();
}

int ArrangeCommand::ReorderArt()
{
    Artwork& artwork = *target.artwork;
    // For bringing to the front, the art that is not taken belongs at the start; for sending to
    // the back, the taken art does. With A, B and C, of which only B is taken, neither order is
    // there yet.
    const auto isAtStart = [this](const Art* art) { return IsTakenWhole(*art) != IsToFront(); };
    if (std::ranges::is_partitioned(artwork.children, isAtStart)) // they lie there already
        return kCommandRefused;
    for (Art* art : artwork.children)
        if (IsTakenWhole(*art))
            artEdit.TakeOut(*art);
    for (Art* art : artwork.children)
        if (IsTakenWhole(*art))
            artEdit.PutIn(artwork, *art, IsToFront() ? ArtEdit::kAtEnd : 0);
    return artEdit.Apply();
}

int ArrangeCommand::MoveObjects()
{
    Scene3D& scene = *target.scene;
    // This comes first, so that partly selected objects count among the others and are neither
    // saved nor moved.
    KeepSelectedIf(scene, IsTakenWhole);
    if (otherMatrices.Save(scene, {.onlySelected = true}))
        return 1;
    const BBox3D others = BoundsOfUnselected(scene);
    bool hasMoved = false;
    for (Object3D* object : scene.children) {
        if (!object->IsSelected())
            continue;
        const Vector3 offset = OffsetPast(others, object->Bounds());
        if (offset.Length() < kSamePlace)
            continue;
        scene.NoteMotion(*object, Translation(offset));
        object->Translate(offset, true);
        object->Changed(kBoundsChangedBack);
        hasMoved = true;
    }
    if (!hasMoved)
        return kCommandRefused;
    workspace->RefreshPalette(FollowingPalette::kTransform);
    return 0;
}

Vector3 ArrangeCommand::OffsetPast(const BBox3D& others, const BBox3D& box) const
{
    const int axis = viewAxisCode & (kAlongX | kAgainstX) ? 0 : viewAxisCode & (kAlongY | kAgainstY) ? 1 : 2;
    const bool looksAlong = viewAxisCode & (kAlongX | kAlongY | kAlongZ);
    Vector3 offset;
    // Looking along z, with the others from 0 to 10 and a box from 20 to 25, the offset to the
    // front is 0 - 25 - 1 = -26, which puts the box at -6 to -1. To the back it is 10 - 20 + 1 =
    // -9, which puts it at 11 to 16.
    offset[axis] =
        looksAlong == IsToFront() ? others.min[axis] - box.max[axis] - kGap : others.max[axis] - box.min[axis] + kGap;
    return offset;
}
