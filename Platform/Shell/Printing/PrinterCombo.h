#pragma once

#include "Platform/Shell/CommonDialogs.h"

#include <vector>

// The list of printers in a dialog: those of the print service, then the file.
class PrinterCombo {
public:
    void Fill(WindowHandle control, const DeviceNames& chosen);
    // When the dialog gets a WM_TIMER. True when the print service has answered and the list is new.
    bool Update();
    const DeviceNames& Chosen() const;

private:
    void List(const DeviceNames& chosen);

    WindowHandle combo = nullptr;
    std::vector<DeviceNames> printers;
};
