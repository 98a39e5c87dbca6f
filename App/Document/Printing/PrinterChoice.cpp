#include "App/Document/Printing/PrinterChoice.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Services/PlaceWindow.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "Platform/Shell/CommonDialogs.h"
#include "Platform/Shell/Printing/Printers.h"
#include "Platform/User/User.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

// Of an upright sheet and an upright page in points. Pages have whole ones.
bool IsAsLarge(int32_t paperWidth, int32_t paperHeight, const IntPoint& page)
{
    constexpr double kPointsPerUnit = 72 / 254.0; // of a tenth of a millimetre
    constexpr double kUnnoticed = 1.5;
    return std::fabs(paperWidth * kPointsPerUnit - page.x) < kUnnoticed &&
           std::fabs(paperHeight * kPointsPerUnit - page.y) < kUnnoticed;
}

intptr_t CentreDialog(WindowHandle dialog, uint32_t message, WPARAM, LPARAM)
{
    if (message == WM_INITDIALOG)
        PlaceWindow(dialog, 0, 0);
    return message == WM_INITDIALOG;
}

// Where one side of a page begins when it gets another length: around the same middle, but on the pasteboard. One that
// is longer than that lies around its middle.
int32_t StartOfSide(int32_t start, int32_t end, int32_t length, int32_t pasteboard)
{
    if (length == end - start)
        return start;
    if (length > pasteboard)
        return -length / 2;
    return std::clamp(start + (end - start) / 2 - length / 2, -pasteboard / 2, pasteboard / 2 - length);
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
    const IntRect before = pageRect;
    UpdatePageFromPrinter();
    const int32_t left = StartOfSide(before.left, before.right, WidthOf(pageRect), pasteboardWidth);
    const int32_t top = StartOfSide(before.top, before.bottom, HeightOf(pageRect), pasteboardHeight);
    const int32_t dx = left - pageRect.left, dy = top - pageRect.top;
    SetPageRects({Moved(pageRect, dx, dy), Moved(printRect, dx, dy)});
    NoteViewChange();
}

void ViewWindow::PageSetup()
{
    const PageRects before = GetPageRects();
    if (printSetup && RunPrinterDialog(*this, PD_PRINTSETUP) && GetPageRects() != before)
        SetChanged();
}

DeviceContext AskForPrinter(ViewWindow& window)
{
    return RunPrinterDialog(window, PD_RETURNDC) ? std::exchange(window.printSetup->dc, nullptr) : nullptr;
}

void ChoosePaperOfPage(ViewWindow& window)
{
    const GlobalHandle block = window.printSetup ? window.printSetup->deviceMode : nullptr;
    auto* const mode = static_cast<DeviceMode*>(GlobalLock(block));
    if (!mode)
        return;
    const int32_t width = WidthOf(window.pageRect), height = HeightOf(window.pageRect);
    const IntPoint upright = {std::min(width, height), std::max(width, height)};
    mode->orientation = width > height ? kLandscape : kPortrait;
    const auto isAsLarge = [&](const Paper& paper) { return IsAsLarge(paper.width, paper.height, upright); };
    const auto found = std::ranges::find_if(Papers(), isAsLarge);
    if (found != Papers().end() && !IsAsLarge(mode->paperWidth, mode->paperHeight, upright))
        SetPaper(*mode, *found);
    GlobalUnlock(block);
}
