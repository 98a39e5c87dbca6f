#pragma once

#include "Platform/Shell/CommonDialogs.h"

#include <deque>
#include <string>
#include <vector>

// While a script is set, nothing outside the program happens: what it would ask for is recorded, and dialogs answer as
// scripted. Tests own it.
struct ShellScript {
    std::vector<std::string> openedAddresses;  // the browser's and the help's, as xdg-open would get them
    std::vector<std::string> printedDocuments; // the PostScript of each job
    std::vector<std::string> dialogs;          // "open", "save", "print", "setup", in the order they ran

    struct FileAnswer {
        std::string path; // the program's; empty: cancel
        uint32_t filterIndex = 1;
        uint32_t error = 0;
    };
    std::deque<FileAnswer> fileAnswers; // when there are none left the real dialog is shown

    struct PrinterAnswer {
        bool accept = true;
        DeviceNames names;
        DeviceMode mode;
    };
    std::deque<PrinterAnswer> printerAnswers;
    bool printersTakePostScript = true;
};
void SetShellScript(ShellScript* script); // null: the real thing again
ShellScript* CurrentShellScript();
