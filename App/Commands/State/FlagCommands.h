#pragma once

#include "App/Commands/CommandTarget.h"
#include "App/Commands/NamedCommand.h"
#include "App/Commands/State/FlagChange.h"

// Sets or clears one flag on paths, pictures, texts and solids; a group has it when all its children do.
class FlagCommand : public NamedCommand {
public:
    int Do() override;
    int Undo() override;
    int Redo() override { return Undo(); }

protected:
    enum Action {
        kSetOnSelected,
        kSetOnOthers,
        kClearOnSelected,
        kClearOnAll, // what had the flag becomes the selection
    };

    FlagCommand(CommandName name, uint32_t flags, CommandTarget target, Action action, uint32_t artFlag,
                uint32_t objectFlag);

    int Judge() const; // the plan: 0, or what Do answers in place of carrying it out

    const CommandTarget target;
    const Action action;
    FlagChange change;

private:
    template<class Node>
    bool Plan(Node& node);
    template<class Node>
    void SelectFlagged(Node& node);
};

class HideObjectsCommand : public FlagCommand {
public:
    enum Mode {
        kHideSelection = kUndoHideSelection,
        kHideOthers = kUndoHideOthers,
        kShowSelection = kUndoShowSelection,
        kShowAll = kUndoShowAll,
    };

    HideObjectsCommand(CommandTarget target, Mode mode);

    int Do() override;
};

class LockCommand : public FlagCommand {
public:
    enum Mode { kSelection, kOthers };

    LockCommand(CommandTarget target, Mode mode);
};

class UnlockCommand : public FlagCommand {
public:
    enum Mode { kSelection, kAll };

    UnlockCommand(CommandTarget target, Mode mode);
};

// Makes guides of the selected art of the top level, as a whole, or ordinary art of them. Texts stay as they are.
class GuidesCommand : public FlagCommand {
public:
    enum Mode { kMake = kUndoMakeGuides, kRelease = kUndoReleaseGuides };

    GuidesCommand(Artwork& artwork, Mode mode);

    int Do() override;
};
