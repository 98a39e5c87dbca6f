#pragma once

#include "Platform/Shell/CommonDialogs.h"

#include <vector>

// The list of printers in a dialog: those of the print service, then the file.
class PrinterCombo {
public:
    void Fill(WindowHandle control, const DeviceNames& chosen);
    const DeviceNames& Chosen() const;

private:
    WindowHandle combo = nullptr;
    std::vector<DeviceNames> printers;
};
