#pragma once

#include "App/Commands/Structure/ArtEditCommand.h"

class ArtPath;
class Artwork;
class CommandTracker;

// Joins the first two selected open paths at the selected ends that are closest, or closes the only one. The result
// lies on top, or within a group or compound in the place of the first.
class JoinPathsCommand : public ArtEditCommand {
public:
    explicit JoinPathsCommand(Artwork& artwork) : JoinPathsCommand(kUndoJoin, artwork) {}
    static bool CanJoin(const Artwork& artwork); // nothing else is selected

    int Do() override;

protected:
    using ArtEditCommand::ArtEditCommand;

    int Install(std::unique_ptr<ArtPath> joined); // in the place of both

    ArtPath* first = nullptr;
    ArtPath* second = nullptr;
};

// The pen, drawing one open path, was pressed on an end of another and dragged.
class DragJoinPathsCommand : public JoinPathsCommand {
public:
    struct Joint {
        Point2D incoming; // the tips of the handles at the end that was pressed
        Point2D outgoing;
        bool keepSecondDirection; // that end is the second path's start
        bool isCorner;
    };

    DragJoinPathsCommand(Artwork& artwork, CommandTracker& tracker, ArtPath* first, ArtPath* second,
                         const Joint& joint);

    int Do() override;
    int Undo() override;
    int Redo() override;

private:
    int JoinWithHandles(Path2D& contour, const Path2D& other) const;

    CommandTracker& tracker;
    const Joint joint;
};
