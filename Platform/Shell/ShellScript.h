#pragma once

#include "Platform/Shell/CommonDialogs.h"

#include <deque>
#include <string>
#include <vector>

// While a script is set, nothing outside the program happens: what it would ask for is recorded, and dialogs answer as
// scripted. Tests own it.
struct ShellScript {
    std::vector<std::string> openedAddresses;  // the browser's and, at the next message, the help's
    std::vector<std::string> printedDocuments; // the PostScript of each job
    std::vector<std::string> dialogs;          // "open", "save", "print", "setup", in the order they ran

    struct FileAnswer {
        std::string path; // the program's; empty: cancel
        uint32_t filterIndex = 1;
        uint32_t error = 0; // such as FNERR_INVALIDFILENAME: the dialog fails
    };
    std::deque<FileAnswer> fileAnswers; // when there are none left the real dialog is shown

    // Without names it is the file that is chosen, without a mode the locale's paper.
    struct PrinterAnswer {
        bool accept = true;
        DeviceNames names;
        DeviceMode mode;
    };
    std::deque<PrinterAnswer> printerAnswers;
    std::vector<std::string> printers; // of the print service; the first is the default
    bool printersTakePostScript = true;
};
void SetShellScript(ShellScript* script); // null: the real thing again
ShellScript* CurrentShellScript();
