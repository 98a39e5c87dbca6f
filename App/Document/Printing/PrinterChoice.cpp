#include "App/Document/Printing/PrinterChoice.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Services/PlaceWindow.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "Platform/Shell/CommonDialogs.h"
#include "Platform/User/User.h"

#include <utility>

namespace {

intptr_t CentreDialog(WindowHandle dialog, uint32_t message, WPARAM, LPARAM)
{
    if (message == WM_INITDIALOG)
        PlaceWindow(dialog, 0, 0);
    return message == WM_INITDIALOG;
}

bool RunPrinterDialog(ViewWindow& window, uint32_t flags)
{
    PRINTDLG& setup = *window.printSetup;
    DeleteDC(std::exchange(setup.dc, nullptr));
    setup.owner = window.owner->frameWindow;
    setup.printHook = setup.setupHook = CentreDialog;
    setup.flags = flags | PD_ENABLEPRINTHOOK | PD_ENABLESETUPHOOK;
    if (!PrintDlgA(&setup))
        return false;
    window.FollowPrinter();
    return true;
}

} // namespace

// The page takes the size of the paper, and stays where the user has put it.
void ViewWindow::FollowPrinter()
{
    const auto middleOfPage = [this] {
        return IntPoint{pageRect.left + WidthOf(pageRect) / 2, pageRect.top + HeightOf(pageRect) / 2};
    };
    const IntPoint before = middleOfPage();
    UpdatePageFromPrinter();
    const int32_t dx = before.x - middleOfPage().x, dy = before.y - middleOfPage().y;
    SetPageRects({Moved(pageRect, dx, dy), Moved(printRect, dx, dy)});
    NoteViewChange();
}

void ViewWindow::PageSetup()
{
    if (printSetup && RunPrinterDialog(*this, PD_PRINTSETUP))
        SetChanged();
}

DeviceContext AskForPrinter(ViewWindow& window)
{
    return RunPrinterDialog(window, PD_RETURNDC) ? std::exchange(window.printSetup->dc, nullptr) : nullptr;
}
