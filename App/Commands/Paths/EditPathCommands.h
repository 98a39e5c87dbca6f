#pragma once

#include "App/Commands/Paths/Anchors.h"
#include "App/Commands/Structure/ArtEditCommand.h"

class Artwork;
class CommandTracker;

// One action of the pen: it has placed, or dragged the handles of, one anchor.
class EditPathCommand : public ArtEditCommand {
protected:
    EditPathCommand(CommandTracker& tracker, Artwork& artwork, ArtPath* path, const AnchorPoints& points,
                    CommandName name = kUndoPen);

    // The segment from the contour's end to the anchor. It is refused when it would have no length.
    int MakeSegment(const Path2D& contour, std::unique_ptr<Segment2D>& segment) const;
    void GoOnDrawing(ArtPath& drawn); // with nothing selected but its last anchor

    CommandTracker& tracker;
    ArtPath* path;
    const AnchorPoints points;
};

// Starts a path, painted with the current attribute.
class NewPathCommand : public EditPathCommand {
public:
    NewPathCommand(CommandTracker& tracker, const PaintAttributeTable& attributes, Artwork& artwork,
                   const AnchorPoints& points)
        : EditPathCommand(tracker, artwork, nullptr, points),
          attributes(attributes)
    {
    }

    int Do() override;
    int Undo() override;
    int Redo() override;

private:
    const PaintAttributeTable& attributes;
};

// The last anchor of the path that is being drawn comes or goes.
class LastPointCommand : public EditPathCommand {
protected:
    using EditPathCommand::EditPathCommand;

    int Append();
    int TakeOff();

    // What the path has not got at present.
    std::unique_ptr<Segment2D> segment;
    Point2D endHandle;

private:
    void ExchangeEnd();

    bool isClosed = false;
};

class DrawPathPointsCommand : public LastPointCommand {
public:
    DrawPathPointsCommand(CommandTracker& tracker, Artwork& artwork, ArtPath& path, const AnchorPoints& points)
        : LastPointCommand(tracker, artwork, &path, points)
    {
    }

    int Do() override;
    int Undo() override { return TakeOff(); }
    int Redo() override { return Append(); }
};

// The path has more than one anchor.
class TakeBackPointCommand : public LastPointCommand {
public:
    TakeBackPointCommand(CommandTracker& tracker, Artwork& artwork, ArtPath& path)
        : LastPointCommand(tracker, artwork, &path, {}, kUndoClear)
    {
    }

    int Do() override;
    int Undo() override { return Append(); }
    int Redo() override { return TakeOff(); }
};

// Gives the last anchor of the path that is being drawn other handles.
class LastHandlesCommand : public EditPathCommand {
public:
    LastHandlesCommand(CommandTracker& tracker, Artwork& artwork, ArtPath& path, const AnchorPoints& points,
                       bool isCorner);

    int Do() override;
    int Undo() override { return LastHandlesCommand::Do(); }
    int Redo() override { return LastHandlesCommand::Do(); }

protected:
    void ExchangeHandles(Path2D& contour); // with these, at its last anchor

    Point2D incoming;
    Point2D endHandle;
    bool isCorner;
};

// Takes up an open path at an end, to go on drawing it. It is replaced by a copy, turned round when that end is its
// start.
class TakeUpPathCommand : public LastHandlesCommand {
public:
    TakeUpPathCommand(CommandTracker& tracker, Artwork& artwork, ArtPath& path, const AnchorPoints& points,
                      bool isAtStart, bool isCorner)
        : LastHandlesCommand(tracker, artwork, path, points, isCorner),
          isAtStart(isAtStart)
    {
        SetFlags(kCmdRedrawView); // no selection tells where the path has been
    }

    int Do() override;
    int Undo() override;
    int Redo() override;

protected:
    virtual int EditCopy(Path2D& contour);
    virtual void TellTracker(ArtPath& copy) { GoOnDrawing(copy); }

private:
    const bool isAtStart;
    ArtPath* edited = nullptr;
};

// Closes the path that is being drawn; the anchor is its start.
class ClosePathCommand : public TakeUpPathCommand {
public:
    ClosePathCommand(CommandTracker& tracker, Artwork& artwork, ArtPath& path, const AnchorPoints& points,
                     bool isCorner)
        : TakeUpPathCommand(tracker, artwork, path, points, false, isCorner)
    {
    }

protected:
    int EditCopy(Path2D& contour) override;
    void TellTracker(ArtPath& copy) override;
};
