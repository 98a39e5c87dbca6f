#pragma once

#include "App/System/Allocation.h"

#include <cstdint>

class CountedSelection;

enum CommandFlags : uint32_t {
    kCmdDone = 0x1,          // done, and not undone since: the document owns what the command has made
    kCmdUndoable = 0x2,      // kept for Undo; others are deleted once they are done
    kCmdDeselectFirst = 0x4, // everything is deselected before it is done
    // What it changes, for those who show the document
    kCmdRedrawView = 0x8,
    kCmdObjectsChanged = 0x10,   // added, removed, replaced or reshaped
    kCmdTransformed = 0x20,      // objects moved
    kCmdMaterialsChanged = 0x40, // and colours
    kCmdMappingChanged = 0x80,   // of artwork on surfaces
    kCmdLightsChanged = 0x100,
    kCmdNamesChanged = 0x200,
    kCmdViewChanged = 0x400,       // the page moved
    kCmdCopied = 0x800,            // to the clipboard
    kCmdDocumentChanged = 0x1000,  // only says so
    kCmdRearranged = 0x2000,       // objects changed containers or windows
    kCmdSelectionTouched = 0x4000, // counts as a change of selection, whatever is selected
    kCmdScrolled = 0x8000          // the view was: on the screen, what is still seen of it has moved along
};

// Any of these changes what the document shows.
constexpr uint32_t kCmdAnyDocumentChange = kCmdObjectsChanged | kCmdTransformed | kCmdMaterialsChanged |
                                           kCmdMappingChanged | kCmdLightsChanged | kCmdNamesChanged | kCmdViewChanged |
                                           kCmdDocumentChanged;

// A change of the document that can be taken back. Its maker hands it to a window, whose command processor
// then owns it.
//
// Do, Undo and Redo answer 0, 1 without memory, or a refusal of the command's own; a Do that fails leaves
// the document as it was. They find the objects selected that were selected when the command was first
// done. By itself a command does nothing.
class Command : public Allocated {
public:
    Command() = default;
    Command(const Command&) = delete;
    Command& operator=(const Command&) = delete;
    virtual ~Command();

    virtual int Do() { return 0; }
    virtual int Undo() { return 0; }
    virtual int Redo() { return Do(); }
    virtual int16_t GetNameId() const { return 0; } // of its name in the Undo menu; 0 is none

    uint32_t GetFlags() const { return flags; }
    bool TestFlags(uint32_t mask) const { return flags & mask; } // any of them
    void SetFlags(uint32_t mask) { flags |= mask; }
    void ClearFlags(uint32_t mask) { flags &= ~mask; }

    // What was selected before and after the command was done. It holds a reference to each.
    CountedSelection* GetBefore() const { return before; }
    CountedSelection* GetAfter() const { return after; }
    void SetBefore(CountedSelection* selection) { Exchange(before, selection); }
    void SetAfter(CountedSelection* selection) { Exchange(after, selection); }
    bool SelectionChanged() const;
    // Whatever can be undone is work, also where nothing looks different: locking, ungrouping, another order.
    bool LeavesWorkToSave() const { return TestFlags(kCmdAnyDocumentChange | kCmdUndoable); }

private:
    static void Exchange(CountedSelection*& held, CountedSelection* selection);

    uint32_t flags = 0;
    CountedSelection* before = nullptr;
    CountedSelection* after = nullptr;
};
