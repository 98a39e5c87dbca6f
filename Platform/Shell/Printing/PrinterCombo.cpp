/*
 * Fills a combo box with printers and refreshes it once the print service has answered. Fill lists
 * what is known and, while an answer is due, starts a timer on the dialog; Update, called at its
 * ticks, stops it and lists anew with the same choice. Rows and `printers` share their order,
 * which Chosen relies on.
 */
#include "Platform/Shell/Printing/PrinterCombo.h"

#include "Platform/Shell/Printing/Printers.h"
#include "Platform/User/Input/Input.h"

constexpr uintptr_t kAnswerTimer = 1;
constexpr uint32_t kPause = 50; // milliseconds

static bool IsSame(const DeviceNames& one, const DeviceNames& other)
{
    // The kind counts as well, since a service printer may bear the file printer's name.
    return std::string_view(one.device) == other.device && IsFilePrinter(one) == IsFilePrinter(other);
}

void PrinterCombo::Fill(WindowHandle control, const DeviceNames& chosen)
{
    combo = control;
    AskPrintService();
    List(chosen);
    if (!HasPrintServiceAnswered())
        SetTimer(GetParent(combo), kAnswerTimer, kPause, nullptr);
}

bool PrinterCombo::Update()
{
    // An open list holds the capture; it is left alone until a later tick.
    const bool isOpen = GetCapture() == combo;
    if (isOpen || !HasPrintServiceAnswered())
        return false;
    KillTimer(GetParent(combo), kAnswerTimer);
    List(DeviceNames(Chosen()));
    return true;
}

void PrinterCombo::List(const DeviceNames& chosen)
{
    // A choice without a name becomes the real default as soon as that is known.
    const DeviceNames usual = DefaultPrinter(), wanted = *chosen.device ? chosen : usual;
    printers.clear();
    if (!*usual.device)
        printers.push_back(usual);
    for (const std::string& name : KnownPrinters())
        printers.push_back(ServicePrinter(name));
    printers.push_back(FilePrinter());
    SendMessageA(combo, CB_RESETCONTENT, 0, 0);
    for (const DeviceNames& printer : printers)
        SendMessageA(combo, CB_ADDSTRING, 0, AsParam(*printer.device ? printer.device : "Default printer"));
    const auto current =
        std::ranges::find_if(printers, [&](const DeviceNames& printer) { return IsSame(printer, wanted); });
    SendMessageA(combo, CB_SETCURSEL, current == printers.end() ? 0 : current - printers.begin(), 0);
}

const DeviceNames& PrinterCombo::Chosen() const
{
    return printers[static_cast<size_t>(SendMessageA(combo, CB_GETCURSEL, 0, 0))];
}
