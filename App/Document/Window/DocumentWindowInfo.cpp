/*
 * Fills and paints the info box, which names the selection, and serves its popup menu. ShowInfo
 * stores the text and whether there is a menu, then calls for a redraw; DrawInfo works from these
 * two fields and doesn't look at the scene. Menu entries are numbered from 1, and the chosen
 * number goes back to a newly made ObjectEditHelper.
 */
#include "App/Document/Window/DocumentWindow.h"

#include "App/Dialog/Objects/ObjectEditHelper.h"
#include "App/Framework/Drawing/DrawingPort.h"
#include "App/Framework/Services/Menu.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Platform/User/Input/Input.h"
#include "Platform/User/Metrics.h"

namespace {

constexpr int32_t kFullInfoWidth = 250;
constexpr int32_t kArrowWidth = 7, kArrowMargin = 3;
constexpr RgbaColor kBlack = {0, 0, 0, 0};

RgbaColor FaceColor()
{
    const GdiColor color = GetSysColor(COLOR_BTNFACE);
    return {RedOf(color), GreenOf(color), BlueOf(color), 0};
}

// It points down, at the right end of the box.
void PaintArrow(DrawingPort& port, const IntRect& box)
{
    // With a width of 7 the rows are 7, 5, 3 and 1 pixels wide. Starting (7 + 1) / 4 = 2 pixels
    // above the middle centres these four rows.
    const int32_t right = box.right - kArrowMargin, top = box.top + HeightOf(box) / 2 - (kArrowWidth + 1) / 4;
    for (int32_t row = 0; 2 * row < kArrowWidth; ++row)
        port.PaintRect({right - kArrowWidth + row, top + row, right - row, top + row + 1});
}

} // namespace

// It is asked while the window's parts are laid out, when the view still has its former size, or none.
int32_t DocumentWindow::InfoBoxWidth() const
{
    // What the view has beyond MinWidth goes to the box, within limits: 500 pixels with a minimum
    // of 300 give 200, 700 give the full 250, and a view below the minimum gives 0, not a negative
    // width.
    const int32_t viewWidth = ClientRectOf(handle).Width() - GetSystemMetrics(SM_CXVSCROLL) + 1;
    return std::clamp(viewWidth - MinWidth(), 0, kFullInfoWidth);
}

void DocumentWindow::ShowSelectionSummary()
{
    ShowInfo(ObjectEditHelper(*this).GetName(), HasSelection());
}

// The menu opens upwards, so its first entry is the lowest.
bool DocumentWindow::BuildPopupMenu(Menu& menu, bool)
{
    uint16_t count = 0;
    const ObjectEditHelper helper(*this);
    // Each entry goes in above the former ones, while the numbers follow the order of the list.
    // The first entry thus has number 1 and ends up at the bottom.
    for (const ObjectEditHelper::Entry& entry : helper.ListEntries())
        menu.InsertItem(0, 0, ++count, entry.text);
    return count > 0;
}

void DocumentWindow::DoPopupItem(int16_t id)
{
    // The number means the same entry as in the menu as long as the helper still lists the same
    // ones.
    ObjectEditHelper(*this).EditObject(id);
}

void DocumentWindow::ShowInfo(const std::string& text, bool hasMenu)
{
    infoText = text;
    infoHasMenu = hasMenu;
    RedrawInfo();
}

void DocumentWindow::DrawInfo(PaintRecord* paint)
{
    if (!infoPort)
        return;
    DrawingPort& port = *infoPort;
    // The extra column holds the line at the right edge, and the inner box leaves out the row of
    // the upper line, so that filling the face covers neither.
    const IntRect box = GetInfoRect(), framed = {box.left, box.top, box.right + 1, box.bottom};
    const IntRect inside = {box.left, box.top + 1, box.right, box.bottom};
    port.SetExternalDC(paint);
    {
        // This scope has to end before the external DC is taken away from the port.
        const ScreenDrawing drawing(port);
        port.SetVisibleRect(framed);
        port.SetClipRect(framed);
        port.DrawLine(box.left, box.top, box.right, box.top);
        port.DrawLine(box.right, box.top, box.right, box.bottom);

        port.SetClipRect(inside);
        port.SetColor(FaceColor());
        port.PaintRect(inside);
        port.SetColor(kBlack);
        port.SetFontKind(kDialogFont);
        port.DrawTextCentred(inside, infoText.c_str());
        if (infoHasMenu) {
            port.SetPenPattern(active ? kPenSolid : kPenGray);
            PaintArrow(port, inside);
            port.SetPenPattern(kPenSolid);
        }
    }
    port.ClearExternalDC();
}
