/*
 * Aligns top-level objects in two stages: Do() collects an item for each object that takes part
 * and gives it a motion, and MoveItems() then applies the motions. Nothing moves until every
 * motion is known, so a refusal half way leaves the document as it was. A scene is undone by
 * exchanging saved matrices, art by the inverse of each motion, so the items have to be kept as
 * long as the command.
 */
#include "App/Commands/Transform/AlignCommands.h"

#include "App/Art/Artwork.h"
#include "App/Art/Groups/ShownBounds.h"
#include "App/Art/UserInterface.h"
#include "App/Commands/Transform/MatrixRange.h"
#include "App/Commands/Transform/Motions.h"
#include "App/Commands/Workspace.h"
#include "App/Scene/Objects/Scene3D.h"
#include "Resources/StringIds.h"

#include <algorithm>
#include <cmath>

AlignCommandBase::AlignCommandBase(CommandName name, CommandTarget target, bool movesSelectedOnly)
    : NamedCommand(name, kCmdMoves),
      target(target),
      movesSelectedOnly(movesSelectedOnly)
{
}

bool AlignCommandBase::HasEnoughItems() const
{
    if (items.Count() < 2)
        userInterface->ErrorAlert(target.scene ? kErrorAlignNeedsFaces : kErrorAlignNeedsEdges);
    return items.Count() >= 2;
}

int AlignCommandBase::Undo()
{
    if (target.scene)
        otherMatrices.Exchange();
    for (const AlignItem* item : items) {
        Matrix4 inverse = item->motion;
        inverse.Invert();
        if (target.artwork && !item->isLocked)
            static_cast<Art*>(item->object)->Transform(inverse, false);
    }
    workspace->RefreshPalette(FollowingPalette::kTransform);
    return 0;
}

int AlignCommandBase::Redo()
{
    // Exchanging the matrices a second time brings the aligned ones back, so Undo() serves both
    // ways for a scene.
    return target.scene ? Undo() : MoveItems();
}

// As far as the rounding of an earlier alignment lets one tell.
static bool IsStill(const AlignItem& item)
{
    constexpr double kSamePlace = 0.001; // points
    const Vector3 moved = TransformPoint3(item.centre, item.motion) - item.centre;
    // Items without a normal pass this test, as a zero vector stays zero when turned.
    const Vector3 turned = TransformVector3(item.normal, item.motion) - item.normal;
    return item.isLocked || (moved.Length() < kSamePlace && turned.Length() < kSamePlace);
}

int AlignCommandBase::MoveItems()
{
    if (std::ranges::all_of(items, [](const AlignItem* item) { return IsStill(*item); }))
        return kCommandRefused;
    // The matrices are saved before the first object moves, so a failure here returns with
    // everything still in place.
    if (target.scene && otherMatrices.Save(*target.scene, {.onlySelected = movesSelectedOnly}))
        return 1;
    for (const AlignItem* item : items) {
        if (item->isLocked)
            continue;
        if (target.scene)
            static_cast<Object3D*>(item->object)->Transform(item->motion, movesSelectedOnly);
        else
            static_cast<Art*>(item->object)->Transform(item->motion, false);
        item->object->Changed(kBoundsChanged);
    }
    workspace->RefreshPalette(FollowingPalette::kTransform);
    return 0;
}

// --- Centres

static Vector3 CentreOf(const Art& art)
{
    return InSpace(CentreOfShape(art));
}

static Vector3 CentreOf(const Object3D& object)
{
    return object.Bounds().GetCenter();
}

static bool IsAligned(const Art& art)
{
    return art.IsSelected() && !art.IsHidden() && !IsLoneAnchor(art);
}

static bool IsAligned(const Object3D& object)
{
    return object.IsSelected() && !object.IsHidden();
}

int AlignCommand::Do()
{
    const auto collect = [this](const auto& children) {
        for (auto* child : children)
            if (IsAligned(*child) && items.Add(*child, child->IsLocked(), CentreOf(*child)))
                return 1;
        return 0;
    };
    if (target.scene ? collect(target.scene->children) : collect(target.artwork->children))
        return 1;
    if (!HasEnoughItems())
        return kCommandRefused;
    const Vector3 point = items.CommonPoint();
    // Centres at x = 0 and x = 10 have the common point 5 and get motions of +5 and -5. Locked
    // items get a motion too, which MoveItems() skips.
    for (AlignItem* item : items)
        item->motion = Translation(point - item->centre);
    return MoveItems();
}

// --- Faces and edges

// Opposite directions take a half turn; for art, one that keeps it in its plane.
static Matrix4 TurnOnto(const Vector3& from, const Vector3& to)
{
    constexpr double kParallelSine = 2e-6;
    constexpr double kHalfTurn = 180;
    Matrix4 turn;
    // For unit vectors the length of the cross product is the sine of the angle between them. Near
    // zero it gives no usable axis, and the sign of the dot product tells opposite directions from
    // equal ones, which need no turn.
    if (Cross(from, to).Length() > kParallelSine) {
        turn.RotateBetween(to, from);
    } else if (Dot(from, to) < 0) {
        // Chosen well away from `from`, so that what is left after taking out the part along
        // `from` is at least about 0.5 long and can be divided by its length.
        const Vector3 across = std::fabs(from.z) < 0.5f ? Vector3(0, 0, 1) : Vector3(0, 1, 0);
        const Vector3 axis = across - from * Dot(across, from);
        turn.RotateAxis(axis * (1 / axis.Length()), kHalfTurn);
    }
    return turn;
}

static Vector3 PartAlong(const Vector3& vector, const Vector3& direction)
{
    // Dividing by the square makes the length of `direction` irrelevant: (3, 4, 0) along (2, 0, 0)
    // gives 6 / 4 = 1.5 times the direction, which is (3, 0, 0).
    const double square = Dot(direction, direction);
    return square > 0 ? direction * (Dot(vector, direction) / square) : Vector3();
}

int AlignAlongAxisCommand::Do()
{
    if (target.scene ? items.CollectFaces(*target.scene) : items.CollectEdges(*target.artwork))
        return 1;
    if (!HasEnoughItems())
        return kCommandRefused;
    BBox3D selection;
    if (target.scene)
        target.scene->GetBounds(selection, true);
    const Vector3 point = items.CommonPoint();
    const Vector3 direction = items.ChooseDirection(target.artwork != nullptr);

    for (AlignItem* item : items) {
        if (item->isLocked)
            continue;
        // Art turns about the centre of its shape and not of its edge, so the turn shifts the
        // centre of the edge. That is why toPoint is measured from the centre after the turn.
        const Vector3 pivot = target.scene ? item->centre : CentreOf(*static_cast<Art*>(item->object));
        item->motion = About(pivot, TurnOnto(item->normal, item->isFlipped ? -direction : direction));
        if (!KeepsInRange(*item, selection))
            return kCommandRefused;
        const Vector3 toPoint = point - TransformPoint3(item->centre, item->motion);
        // With the direction (0, 1, 0) and toPoint (3, 4, 0), kOntoAxis moves by (3, 0, 0) and
        // kOntoPlane by (0, 4, 0). kTurn adds no shift.
        if (kind == kOntoAxis)
            item->motion.TranslateByVector(toPoint - PartAlong(toPoint, direction));
        else if (kind == kOntoPlane)
            item->motion.TranslateByVector(PartAlong(toPoint, direction));
    }
    return MoveItems();
}

bool AlignAlongAxisCommand::KeepsInRange(const AlignItem& item, const BBox3D& selection) const
{
    return target.scene ? MatrixKeepsBoxInRange(selection, item.motion)
                        : MatrixKeepsRectInRange(static_cast<Art*>(item.object)->Bounds(), item.motion);
}
