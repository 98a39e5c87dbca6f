#pragma once

#include "App/Commands/Paths/Anchors.h"
#include "App/Commands/Structure/ArtEditCommand.h"

#include <optional>

class CommandTracker;

// The tool that converts anchors has given one new handles; the path is replaced by a copy that has them. The
// anchor becomes a corner when that is forced or it lacks a handle, and smooth otherwise. The tracker may be null.
class PathPointDragCommand : public ArtEditCommand {
public:
    PathPointDragCommand(CommandTracker* tracker, Artwork& artwork, ArtPath& path, int32_t anchor,
                         const AnchorPoints& points, bool isForcedCorner)
        : PathPointDragCommand(kUndoConvertAnchorPoint, tracker, artwork, path, anchor, points)
    {
        isCorner = isForcedCorner || points.incoming == points.anchor || points.outgoing == points.anchor;
    }

    int Do() override;
    int Undo() override;
    int Redo() override;

protected:
    PathPointDragCommand(CommandName name, CommandTracker* tracker, Artwork& artwork, ArtPath& path, int32_t anchor,
                         const AnchorPoints& points);

private:
    int SetHandles(Path2D& contour) const;
    int SetIncoming(Path2D& contour, int32_t index) const;
    int SetOutgoing(Path2D& contour, int32_t index) const;

    CommandTracker* const tracker;
    ArtPath& path;
    const int32_t anchor;
    const AnchorPoints points;
    std::optional<bool> isCorner;
    ArtPath* edited = nullptr;
};

// A handle was dragged. The anchor stays a corner, or smooth.
class PathPointDragCommand2 : public PathPointDragCommand {
public:
    PathPointDragCommand2(CommandTracker* tracker, Artwork& artwork, ArtPath& path, int32_t anchor,
                          const AnchorPoints& points)
        : PathPointDragCommand(kUndoDragHandle, tracker, artwork, path, anchor, points)
    {
    }
};
