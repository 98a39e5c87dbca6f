#pragma once

#include "App/Commands/CommandTarget.h"
#include "App/Commands/NamedCommand.h"
#include "App/Commands/Transform/AlignItem.h"
#include "App/Commands/Transform/SavedMatrices.h"

// Lines up the selected objects of the top level. Locked ones stay, and when there are any, the others line up with
// them alone. With fewer than two objects the user is told.
class AlignCommandBase : public NamedCommand {
public:
    int Undo() override;
    int Redo() override;

protected:
    // Of a partly selected group of a scene, only the selected parts move when `movesSelectedOnly`.
    AlignCommandBase(CommandName name, CommandTarget target, bool movesSelectedOnly);

    bool HasEnoughItems() const;
    int MoveItems();

    const CommandTarget target;
    AlignItems items;

private:
    const bool movesSelectedOnly;
    SavedMatrices otherMatrices;
};

// Moves the centres of their bounds onto one point.
class AlignCommand : public AlignCommandBase {
public:
    explicit AlignCommand(CommandTarget target) : AlignCommandBase(kUndoAlignCentres, target, true) {}

    int Do() override;
};

// Turns the objects so that the one selected face, or straight edge, of each looks along a common direction.
class AlignAlongAxisCommand : public AlignCommandBase {
public:
    enum Kind {
        kTurn = 1,
        kOntoAxis = 2,  // and moves their centres onto one line in that direction
        kOntoPlane = 3, // or onto one plane, or line, across it
    };

    Kind GetKind() const { return kind; }

    int Do() override;

protected:
    AlignAlongAxisCommand(CommandName name, Kind kind, CommandTarget target)
        : AlignCommandBase(name, target, false),
          kind(kind)
    {
    }

private:
    bool KeepsInRange(const AlignItem& item, const BBox3D& selection) const;

    const Kind kind;
};

class AlignAlongAxisCommand1 : public AlignAlongAxisCommand {
public:
    explicit AlignAlongAxisCommand1(CommandTarget target) : AlignAlongAxisCommand(kUndoAlignDirections, kTurn, target)
    {
    }
};

class AlignAlongAxisCommand2 : public AlignAlongAxisCommand {
public:
    explicit AlignAlongAxisCommand2(CommandTarget target) : AlignAlongAxisCommand(kUndoAlignAxes, kOntoAxis, target) {}
};

class AlignAlongAxisCommand3 : public AlignAlongAxisCommand {
public:
    explicit AlignAlongAxisCommand3(CommandTarget target) : AlignAlongAxisCommand(kUndoAlignPlanes, kOntoPlane, target)
    {
    }
};
