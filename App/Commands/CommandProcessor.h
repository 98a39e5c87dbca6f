#pragma once

#include "App/Commands/UndoList.h"

class CommandWindow;
class CountedSelection;

// Runs the commands of one window and keeps those that can be undone. Each is stamped with what was selected
// before and after it, and finds that selected again when it is redone or undone.
//
// Answers are those of the commands. Whatever fails leaves the document and the list as they were.
class CommandProcessor : public UndoList {
public:
    // What SetCommandState gives a command.
    enum Stamp { kLeaveStamp = -1, kStampNothing = 0, kStampCurrent = 1 };

    static CommandProcessor* Create(CommandWindow& window); // null without memory
    ~CommandProcessor();

    int DoCommand(Command* command); // takes it over; null is nothing to do
    int Undo();                      // both answer 0 when there is nothing to do
    int Redo();

    // --- For those who change the document without a command, and report it with one
    int CaptureSelection(); // makes what is selected now the current record
    // Lends the current record, which comes back through ApplyState.
    CountedSelection* GetState();
    // Makes the record the current one and, unless it was that already, selects what it names.
    int ApplyState(CountedSelection* record);
    void SetCommandState(Command& command, Stamp before, Stamp after); // captures the selection first
    void ResetToBase();                                                // after the document was replaced
    void NotifyWindow(Command& command);

private:
    CommandProcessor(CommandWindow& window, CountedSelection* base);

    int Perform(Command& command);
    int Deselect();
    int SelectForStep(CountedSelection& record, bool& isKept);
    // After the command was undone or redone
    void SelectAfterStep(const Command& command, CountedSelection* record);
    void NotifyOfStep(Command& command, bool isSelectionKept);
    void NotifyOfSelection();

    void MakeCurrent(CountedSelection* record);
    int Select(CountedSelection* record);

    CommandWindow& window;
    CountedSelection* const base; // an empty record; one reference to it, and one to the current record
    CountedSelection* current;
    CountedSelection* lent = nullptr;
};
