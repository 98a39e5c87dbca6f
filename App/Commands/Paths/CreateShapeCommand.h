#pragma once

#include "App/Commands/Structure/ArtEditCommand.h"

class Artwork;

// Adds the closed path that a shape tool has dragged out, painted with the current attribute.
class CreateShapeCommand : public ArtEditCommand {
public:
    enum Shape { kEllipse = kUndoEllipse, kRectangle = kUndoRectangle, kRoundedRectangle = kUndoRoundedRectangle };

    CreateShapeCommand(const PaintAttributeTable& attributes, Artwork& artwork, Shape shape, const Rect2D& frame)
        : ArtEditCommand(static_cast<CommandName>(shape), artwork, kCmdDeselectFirst),
          attributes(attributes),
          shape(shape),
          frame(frame)
    {
    }

    int Do() override;

private:
    const PaintAttributeTable& attributes;
    const Shape shape;
    const Rect2D frame;
};
