/*
 * Runs the program's print and page setup dialogs and hands the outcome back in the caller's
 * record. PrintDlgA reads the printer and the page settings from two global memory blocks, fills
 * what is missing with defaults, lets AskUser change them, writes both back and, if asked, makes a
 * device context from them. AskUser takes a scripted answer when one is waiting and opens a real
 * dialog otherwise.
 */
#include "Platform/Shell/DialogError.h"
#include "Platform/Shell/Printing/PrinterDialogs.h"
#include "Platform/Shell/Printing/Printers.h"
#include "Platform/Shell/ShellScript.h"

#include <cstring>

// Records in the program's memory blocks.

template<class Record>
static bool ReadRecord(GlobalHandle block, Record& record)
{
    // A missing or too small block leaves `record` untouched, and the caller then fills in a
    // default.
    if (!block || GlobalSize(block) < sizeof record)
        return false;
    std::memcpy(&record, GlobalLock(block), sizeof record);
    GlobalUnlock(block);
    return true;
}

template<class Record>
static bool WriteRecord(GlobalHandle& block, const Record& record)
{
    // The caller's handle is replaced only on success, so a failed allocation does not lose the
    // old block.
    const GlobalHandle sized = block ? GlobalReAlloc(block, sizeof record, GMEM_MOVEABLE)
                                     : GlobalAlloc(GMEM_MOVEABLE | GMEM_ZEROINIT, sizeof record);
    if (!sized)
        return false;
    block = sized;
    std::memcpy(GlobalLock(block), &record, sizeof record);
    GlobalUnlock(block);
    return true;
}

static bool TakeScriptedAnswer(ShellScript& script, PrinterChoice& choice)
{
    const ShellScript::PrinterAnswer answer = script.printerAnswers.front();
    script.printerAnswers.pop_front();
    if (answer.accept) {
        // An accepted answer without a device means the file printer, and one without a paper
        // width means the usual paper.
        choice.names = *answer.names.device ? answer.names : FilePrinter();
        choice.mode = answer.mode.paperWidth ? answer.mode : UsualDeviceMode();
    }
    return answer.accept;
}

static bool AskUser(const PRINTDLG& record, PrinterChoice& choice)
{
    const bool isSetup = record.flags & PD_PRINTSETUP;
    if (ShellScript* const script = CurrentShellScript()) {
        script->dialogs.push_back(isSetup ? "setup" : "print");
        if (!script->printerAnswers.empty())
            return TakeScriptedAnswer(*script, choice);
    }
    const DialogProcedure setupHook = record.flags & PD_ENABLESETUPHOOK ? record.setupHook : nullptr;
    const DialogProcedure printHook = record.flags & PD_ENABLEPRINTHOOK ? record.printHook : nullptr;
    return isSetup ? AskForPageSetup(record.owner, choice, setupHook, AsParam(&record))
                   : AskForPrinter(record.owner, choice, printHook, setupHook, AsParam(&record));
}

bool PrintDlgA(PRINTDLG* record)
{
    // Cleared first, so that an error from an earlier call is not taken for one of this call. A
    // context that cannot be made sets its own error at the end.
    SetDialogError(0);
    record->dc = nullptr;
    PrinterChoice choice;
    if (!ReadRecord(record->deviceNames, choice.names))
        choice.names = DefaultPrinter();
    if (!ReadRecord(record->deviceMode, choice.mode))
        choice.mode = UsualDeviceMode();
    if (!(record->flags & PD_RETURNDEFAULT) && !AskUser(*record, choice))
        return false;
    if (!WriteRecord(record->deviceNames, choice.names) || !WriteRecord(record->deviceMode, choice.mode))
        return false;
    if (record->flags & PD_RETURNDC)
        record->dc = CreateDCA(choice.names.driver, choice.names.device, choice.names.port, &choice.mode);
    if (!(record->flags & PD_RETURNDC) || record->dc)
        return true;
    SetDialogError(PDERR_NODEFAULTPRN);
    return false;
}
