#pragma once

#include "App/Art/Artwork.h"
#include "App/Commands/CommandTarget.h"
#include "App/Commands/NamedCommand.h"
#include "App/Scene/Objects/GGroup.h"
#include "App/System/RecordList.h"

// Removes what is selected and neither hidden nor locked: whole objects, and such parts of groups and paths.
class ClearCommand : public NamedCommand {
public:
    explicit ClearCommand(CommandTarget target) : ClearCommand(kUndoClear, target) {}
    ~ClearCommand() override;

    int Do() override;
    int Undo() override;
    int Redo() override;

protected:
    ClearCommand(CommandName name, CommandTarget target) : NamedCommand(name, kCmdEdits), target(target) {}

private:
    void CloseWindows();

    const CommandTarget target;
    // These two list what was removed, also while it is back in the document.
    GGroup removedObjects;
    Artwork removedArt;
    ArtList pathPieces; // what stays of partly selected paths, while these are back
    RecordList places;
    RecordList rests;
    bool isRestored = false;
};

// The same, after the selection has gone to the clipboard.
class CutCommand : public ClearCommand {
public:
    explicit CutCommand(CommandTarget target) : ClearCommand(kUndoCut, target) {}
};
