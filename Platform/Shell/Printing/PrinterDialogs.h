#pragma once

#include "Platform/Shell/CommonDialogs.h"

// What the user chooses. False when the dialog was cancelled: nothing has changed then.
struct PrinterChoice {
    DeviceNames names;
    DeviceMode mode;
};
// `setupHook` is for the page setup, which can be opened from it.
bool AskForPrinter(WindowHandle owner, PrinterChoice& choice, DialogProcedure hook, DialogProcedure setupHook,
                   LPARAM hookParameter);
bool AskForPageSetup(WindowHandle owner, PrinterChoice& choice, DialogProcedure hook, LPARAM hookParameter);
