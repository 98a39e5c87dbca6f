#pragma once

#include "App/Commands/Structure/TreeEditCommand.h"
#include "App/Commands/Transform/SavedMatrices.h"

// Puts the wholly selected objects of the top level in front of all others, or behind them: art in the order of
// painting, and 3D objects in space, along the axis that the camera looks along (see Camera::GetViewAxisCode).
class ArrangeCommand : public TreeEditCommand {
public:
    int Do() override;
    int Undo() override;
    int Redo() override;

protected:
    ArrangeCommand(CommandName name, CommandTarget target, int32_t viewAxisCode);

private:
    bool IsToFront() const { return GetNameId() == kUndoBringToFront; }
    int ReorderArt();
    int MoveObjects();
    Vector3 OffsetPast(const BBox3D& others, const BBox3D& box) const;

    const int32_t viewAxisCode;
    SavedMatrices otherMatrices;
};

class BringToFrontCommand : public ArrangeCommand {
public:
    BringToFrontCommand(Scene3D& scene, int32_t viewAxisCode) : ArrangeCommand(kUndoBringToFront, scene, viewAxisCode)
    {
    }
    explicit BringToFrontCommand(Artwork& artwork) : ArrangeCommand(kUndoBringToFront, artwork, 0) {}
};

class SendToBackCommand : public ArrangeCommand {
public:
    SendToBackCommand(Scene3D& scene, int32_t viewAxisCode) : ArrangeCommand(kUndoSendToBack, scene, viewAxisCode) {}
    explicit SendToBackCommand(Artwork& artwork) : ArrangeCommand(kUndoSendToBack, artwork, 0) {}
};
