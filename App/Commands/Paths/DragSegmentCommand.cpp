/*
 * Lends the selection to another command: each step selects the one segment, runs the same step of
 * the drag, and puts the old selection back even if that step failed.
 */
#include "App/Commands/Paths/DragSegmentCommand.h"

#include "App/Art/Artwork.h"
#include "App/Commands/Paths/Anchors.h"
#include "App/Commands/Workspace.h"
#include "App/Geometry/Selection.h"

DragSegmentCommand::DragSegmentCommand(Artwork& artwork, ArtPath& path, int32_t segment, std::unique_ptr<Command> drag)
    : artwork(artwork),
      path(path),
      segment(segment),
      drag(std::move(drag))
{
    // The parameter of the same name has been moved from and is null by now.
    SetFlags(this->drag->GetFlags());
}

int DragSegmentCommand::Run(int (Command::*step)())
{
    Selection selected;
    if (artwork.SaveSelection(selected))
        return 1;
    artwork.Select(0, 0);
    SelectOnlySegment(path, segment);
    const int failure = (drag.get()->*step)();
    artwork.RestoreSelection(selected);
    workspace->RefreshPalette(FollowingPalette::kTransform);
    return failure;
}
