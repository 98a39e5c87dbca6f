#include "Platform/Shell/Printing/PrinterCombo.h"

#include "Platform/Shell/Printing/Printers.h"

void PrinterCombo::Fill(WindowHandle control, const DeviceNames& chosen)
{
    combo = control;
    printers.clear();
    SendMessageA(combo, CB_RESETCONTENT, 0, 0);
    for (const std::string& name : FindPrinters())
        printers.push_back(ServicePrinter(name));
    printers.push_back(FilePrinter());
    size_t current = 0;
    for (size_t i = 0; i < printers.size(); ++i) {
        const DeviceNames& printer = printers[i];
        SendMessageA(combo, CB_ADDSTRING, 0, AsParam(printer.device));
        if (std::string_view(printer.device) == chosen.device && IsFilePrinter(printer) == IsFilePrinter(chosen))
            current = i;
    }
    SendMessageA(combo, CB_SETCURSEL, current, 0);
}

const DeviceNames& PrinterCombo::Chosen() const
{
    return printers[static_cast<size_t>(SendMessageA(combo, CB_GETCURSEL, 0, 0))];
}
