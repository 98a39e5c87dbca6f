#pragma once

#include "App/Commands/Paths/SavedGeometry.h"
#include "App/Commands/Structure/TreeEditCommand.h"
#include "App/Commands/Transform/SavedMatrices.h"

// Applies a matrix to what is selected, visible and unlocked, and records it for doing it again. It is refused, and the
// user is told, when the selection would leave the range of coordinates (see MatrixRange.h).
class MatrixCommand : public TreeEditCommand {
public:
    int Do() override;
    int Undo() override;
    int Redo() override;

protected:
    MatrixCommand(CommandName name, CommandTarget target, const Matrix4& matrix, uint32_t flags = kCmdMoves);

    bool ChangesNothing() const;
    bool CheckRange() const; // false when it is refused
    void Record(bool madeCopies);
    virtual void MoveArt(const Matrix4& by) { target.artwork->Transform(by, true); }

    const Matrix4 matrix;
    std::optional<UserTurn> turn; // for a sequence

private:
    int Perform();
    bool CanInvertOnArt() const;

    SavedMatrices otherMatrices;
    SavedGeometry otherGeometry; // where the inverse would not do
};

class MoveCommand : public MatrixCommand {
public:
    MoveCommand(Scene3D& scene, const Vector3& offset);
    MoveCommand(Artwork& artwork, const Point2D& offset);

protected:
    void MoveArt(const Matrix4& by) override;
};

class ScaleCommand : public MatrixCommand {
public:
    ScaleCommand(CommandTarget target, const Matrix4& matrix) : MatrixCommand(kUndoScale, target, matrix) {}
};

class RotateCommand : public MatrixCommand {
public:
    RotateCommand(CommandTarget target, const Matrix4& matrix, const std::optional<UserTurn>& turn = {})
        : MatrixCommand(kUndoRotate, target, matrix)
    {
        this->turn = turn;
    }
};

// Any matrix, applied to the selection or to copies of it, which then are the selection.
class TransformCommand : public MatrixCommand {
public:
    // `isDuplicate` only chooses its name.
    TransformCommand(CommandTarget target, const Matrix4& matrix, bool copies, bool isDuplicate,
                     const std::optional<UserTurn>& turn = {});

    // Its maker calls this before it hands the command to the window. It makes the copies; false means that they would
    // be out of range or there is no memory, which the user is told, and the command is of no use.
    bool PostDuplicate();

    int Do() override;
    int Undo() override;
    int Redo() override;

private:
    int CopyObjects();
    int CopyArt();

    const bool copies;
    bool hasCopies = false;
};
