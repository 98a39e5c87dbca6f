/*
 * Applies one matrix to the selection or to copies of it. Without copies, a scene is undone by
 * exchanging matrices, and art by the inverse matrix or, where that would not lead back, by
 * exchanging saved geometry. With copies, PostDuplicate() has to make them before Do() is called,
 * which then puts them in through Redo().
 */
#include "App/Commands/Transform/TransformCommands.h"

#include "App/Art/UserInterface.h"
#include "App/Commands/Transform/MatrixRange.h"
#include "App/Commands/Transform/Motions.h"
#include "App/Commands/Workspace.h"
#include "Resources/StringIds.h"

#include <cmath>

MatrixCommand::MatrixCommand(CommandName name, CommandTarget target, const Matrix4& matrix, uint32_t flags)
    : TreeEditCommand(name, flags, target),
      matrix(matrix)
{
}

int MatrixCommand::Do()
{
    // CheckRange() alerts the user, so it comes second: a command that changes nothing is refused
    // without a message.
    if (ChangesNothing() || !CheckRange())
        return kCommandRefused;
    const int failure = Perform();
    workspace->RefreshPalette(FollowingPalette::kTransform);
    return failure;
}

int MatrixCommand::Undo()
{
    if (target.scene) {
        otherMatrices.Exchange();
    } else if (otherGeometry.IsSaved()) {
        otherGeometry.Exchange(*target.artwork);
    } else {
        // No geometry was saved, because CanInvertOnArt() found that the inverse leads back.
        Matrix4 inverse = matrix;
        inverse.Invert();
        MoveArt(inverse);
    }
    workspace->RefreshPalette(FollowingPalette::kTransform);
    return 0;
}

int MatrixCommand::Redo()
{
    if (target.scene)
        otherMatrices.Exchange();
    else if (otherGeometry.IsSaved())
        otherGeometry.Exchange(*target.artwork);
    else
        MoveArt(matrix);
    Record(false);
    workspace->RefreshPalette(FollowingPalette::kTransform);
    return 0;
}

// A full turn ends where it began, but a sequence shows it.
bool MatrixCommand::ChangesNothing() const
{
    const bool isShown = target.scene && target.scene->IsInSequence() && turn && turn->way != Vector3();
    return (matrix == Matrix4() && !isShown) || !target.HasFreeSelection();
}

bool MatrixCommand::CheckRange() const
{
    if (MatrixKeepsSelectionInRange(target, matrix))
        return true;
    userInterface->ErrorAlert(kErrorTooFarOut);
    return false;
}

// Dragging some points of a path bends it in ways that the inverse does not retrace.
bool MatrixCommand::CanInvertOnArt() const
{
    constexpr double kSmallestDeterminant = 1e-5;
    const auto isPartlySelected = [](const Art& art) { return art.IsSelected() && !art.IsFullySelected(); };
    // Scaling x and y to 0.001 gives a determinant of 0.000001, below the limit, so the geometry
    // is saved. Scaling them to 0.01 gives 0.0001, and the inverse will do unless some art is
    // partly selected.
    return std::fabs(matrix.Determinant()) >= kSmallestDeterminant &&
           !target.artwork->children.FirstAnswer(isPartlySelected);
}

int MatrixCommand::Perform()
{
    if (target.scene) {
        // Saved before NoteMotion() is called, so that the exchange in Undo() also brings back the
        // motion noted earlier.
        if (otherMatrices.Save(*target.scene, {.onlySelected = true}))
            return 1;
        target.scene->NoteMotion(*target.scene, matrix, turn);
        target.scene->Transform(matrix, true);
    } else {
        if (!CanInvertOnArt() && otherGeometry.Save(*target.artwork))
            return 1;
        MoveArt(matrix);
    }
    Record(false);
    return 0;
}

void MatrixCommand::Record(bool madeCopies)
{
    if (target.scene)
        target.scene->SetWorldMatrix(matrix, madeCopies, turn);
    else
        target.artwork->SetTransform(matrix, madeCopies);
}

// --- Moving

MoveCommand::MoveCommand(Scene3D& scene, const Vector3& offset) : MatrixCommand(kUndoMove, scene, Translation(offset))
{
}

MoveCommand::MoveCommand(Artwork& artwork, const Point2D& offset)
    : MatrixCommand(kUndoMove, artwork, Translation(InSpace(offset)))
{
}

void MoveCommand::MoveArt(const Matrix4& by)
{
    // The image of the origin is the offset itself: for a move by (3, 4), Undo() passes the
    // inverse and this gives (-3, -4).
    target.artwork->Translate(TransformPoint2({}, by), true);
}

// --- Transforming, and copies

TransformCommand::TransformCommand(CommandTarget target, const Matrix4& matrix, bool copies, bool isDuplicate,
                                   const std::optional<UserTurn>& turn)
    : MatrixCommand(isDuplicate ? kUndoDuplicate : kUndoTransform, target, matrix, copies ? kCmdEdits : kCmdMoves),
      copies(copies)
{
    this->turn = turn;
}

bool TransformCommand::PostDuplicate()
{
    if (!copies)
        return true;
    // Do() does not check the range when there are copies, so it has to happen here, before any
    // are made.
    if (!CheckRange())
        return false;
    const BusyCursorGuard busy;
    hasCopies = !(target.scene ? CopyObjects() : CopyArt());
    if (!hasCopies)
        userInterface->NoMemoryAlert();
    return hasCopies;
}

int TransformCommand::CopyObjects()
{
    GGroup made;
    if (target.scene->CopySelectedInto(made, true))
        return 1;
    // The copies are selected first, because Transform() is told to move only what is selected.
    made.Select(1, 0);
    made.ForgetMotion();
    made.Transform(matrix, true);
    while (Object3D* const copy = made.children.PopFront())
        sceneEdit.Add(*target.scene, copy);
    // The result of adding is not looked at for each copy; this one question at the end covers
    // them all.
    return !sceneEdit.IsComplete();
}

int TransformCommand::CopyArt()
{
    ArtList made;
    if (target.artwork->CopySelectedInto(made, true))
        return 1;
    made.ReleaseMasks();
    // TransformSelected() passes over what is not selected, so this has to come before it.
    made.SelectAll(true);
    made.TransformSelected(matrix, true);
    while (Art* const copy = made.PopFront())
        artEdit.Add(*target.artwork, copy);
    return !artEdit.IsComplete();
}

int TransformCommand::Do()
{
    const BusyCursorGuard busy;
    if (!copies)
        return MatrixCommand::Do();
    // Where PostDuplicate() was not called or did not succeed, there is nothing to put in, and the
    // command fails with 1.
    if (const int failure = hasCopies ? Redo() : 1)
        return failure;
    if (target.scene)
        target.scene->AssignNames();
    return 0;
}

int TransformCommand::Undo()
{
    const BusyCursorGuard busy;
    if (!copies)
        return MatrixCommand::Undo();
    return TreeEditCommand::Undo();
}

int TransformCommand::Redo()
{
    const BusyCursorGuard busy;
    if (!copies)
        return MatrixCommand::Redo();
    // Deselecting comes before the copies are put in, so it reaches the originals and leaves the
    // selection of the copies alone.
    target.Root().Select(0, 0);
    const int failure = TreeEditCommand::Redo();
    if (!failure)
        Record(true);
    return failure;
}
