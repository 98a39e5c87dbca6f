#pragma once

#include "App/Art/Command.h"

#include <cstdint>
#include <memory>

class ArtPath;
class Artwork;

// A drag of one segment of a path, while something else is selected, and stays so.
class DragSegmentCommand : public Command {
public:
    // `drag` does its work on the selection.
    DragSegmentCommand(Artwork& artwork, ArtPath& path, int32_t segment, std::unique_ptr<Command> drag);

    int Do() override { return Run(&Command::Do); }
    int Undo() override { return Run(&Command::Undo); }
    int Redo() override { return Run(&Command::Redo); }
    int16_t GetNameId() const override { return drag->GetNameId(); }

private:
    int Run(int (Command::*step)());

    Artwork& artwork;
    ArtPath& path;
    const int32_t segment;
    const std::unique_ptr<Command> drag;
};
