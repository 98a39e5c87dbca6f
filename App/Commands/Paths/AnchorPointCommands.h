#pragma once

#include "App/Art/Paths/ArtPath.h"
#include "App/Commands/Structure/ArtEditCommand.h"

class Artwork;
class CommandTracker;
class ViewMapping;

// The tools that are clicked on a path. Each puts an edited copy in its place, and is refused where the click
// meets no segment and no anchor. The point lies on the page; the tracker may be null.

// Splits the segment in two at the click, and selects the new anchor.
class AddAnchorPointCommand : public ArtEditCommand {
public:
    AddAnchorPointCommand(CommandTracker* tracker, const ViewMapping& mapping, Artwork& artwork, const Point2D& point)
        : AddAnchorPointCommand(kUndoAddAnchorPoint, tracker, mapping, artwork, point)
    {
    }

    int Do() override;
    int Undo() override;
    int Redo() override;

protected:
    struct Click {
        bool isOnAnchor;
        int32_t index; // of the anchor or the segment
    };

    AddAnchorPointCommand(CommandName name, CommandTracker* tracker, const ViewMapping& mapping, Artwork& artwork,
                          const Point2D& point);

    virtual int EditPath(ArtPath& copy, const Click& click); // which is not in the artwork yet

    std::unique_ptr<ArtPath> cutOff; // what EditPath wants to lie behind the copy

private:
    bool IsPenDrawing() const;

    CommandTracker* const tracker;
    const ViewMapping& mapping;
    const Point2D point;
    ArtPath* clicked = nullptr;
    ArtPath* edited = nullptr;
};

// Makes one segment of the two at the anchor.
class DeleteAnchorPointCommand : public AddAnchorPointCommand {
public:
    DeleteAnchorPointCommand(CommandTracker* tracker, const ViewMapping& mapping, Artwork& artwork,
                             const Point2D& point)
        : AddAnchorPointCommand(kUndoDeleteAnchorPoint, tracker, mapping, artwork, point)
    {
    }

protected:
    int EditPath(ArtPath& copy, const Click& click) override;
};

// The scissors: open a closed path at the click, and cut an open one in two.
class SplitPathCommand3 : public AddAnchorPointCommand {
public:
    SplitPathCommand3(const ViewMapping& mapping, Artwork& artwork, const Point2D& point)
        : AddAnchorPointCommand(kUndoScissors, nullptr, mapping, artwork, point)
    {
    }

protected:
    int EditPath(ArtPath& copy, const Click& click) override;

private:
    int CutInTwo(ArtPath& path, int32_t anchor);
};
