#include "Platform/User/Menus/MenuBar.h"

#include "Platform/Gdi/DeviceContexts.h"
#include "Platform/Gdi/Drawing.h"
#include "Platform/Gdi/Text/TextDrawing.h"
#include "Platform/User/Controls/AccessKey.h"
#include "Platform/User/Controls/ControlBase.h"
#include "Platform/User/Input/Input.h"
#include "Platform/User/Menus/MenuBarEntries.h"
#include "Platform/User/Menus/MenuRecord.h"
#include "Platform/User/Windows/Documents.h"
#include "Platform/User/Windows/FrameParts.h"
#include "Platform/User/Windows/WindowPlacement.h"
#include "Platform/User/Windows/WindowTree.h"

#include <utility>

static constexpr int32_t kBesideText = 7;
static constexpr int32_t kIconWidth = kSmallIcon + 6;

static WindowHandle markedWindow = nullptr;
static int32_t markedPosition = kNoBarEntry;

// In lines from the top left of the bar on. What has no room in one line goes on in the next.
static std::vector<BarEntry> LayOut(const WindowRecord& window, int32_t width)
{
    std::vector<BarEntry> entries;
    const int32_t height = GetSystemMetrics(SM_CYMENU);
    PixelPoint next;
    const auto add = [&](int32_t position, int32_t entryWidth) {
        if (next.x > 0 && next.x + entryWidth > width)
            next = {0, next.y + height};
        entries.push_back({position, RectAt(next, {entryWidth, height})});
        next.x += entryWidth;
    };
    if (MaximizedDocumentIn(window)) {
        width -= kDocumentBoxesWidth;
        add(kDocumentMenu, kIconWidth);
    }
    const TextRuler ruler(nullptr);
    const std::vector<MenuItem>& items = RecordOf(window.menu)->items;
    for (size_t i = 0; i < items.size(); ++i)
        add(static_cast<int32_t>(i), ruler.WidthOf(WithoutAccessMarks(items[i].text)) + 2 * kBesideText);
    return entries;
}

int32_t MenuBarHeight(WindowHandle window, int32_t width)
{
    const WindowRecord* record = RecordOf(window);
    if (!record || !RecordOf(record->menu))
        return 0;
    const std::vector<BarEntry> entries = LayOut(*record, width);
    return entries.empty() ? GetSystemMetrics(SM_CYMENU) : entries.back().place.bottom;
}

std::vector<BarEntry> BarEntriesOf(WindowHandle window)
{
    const WindowRecord* record = RecordOf(window);
    if (!record || !RecordOf(record->menu))
        return {};
    const PixelRect bar = MenuBarOf(*record);
    std::vector<BarEntry> entries = LayOut(*record, bar.Width());
    for (BarEntry& entry : entries)
        entry.place = entry.place.Moved(bar.TopLeft() + FrameOnScreen(*record).TopLeft());
    return entries;
}

void MarkBarEntry(WindowHandle window, int32_t position)
{
    const bool isNew = markedWindow != window || markedPosition != position;
    markedWindow = window;
    markedPosition = position;
    if (isNew && IsWindow(window))
        PaintFrame(window);
}

static void PaintDocumentIcon(DeviceContext dc, const WindowRecord& window, const PixelRect& place)
{
    const IconHandle icon = RecordOf(MaximizedDocumentIn(window))->windowClass->values.icon;
    const int32_t left = place.left + (place.Width() - kSmallIcon) / 2;
    const int32_t top = place.top + (place.Height() - kSmallIcon) / 2;
    DrawIcon(dc, left, top, SmallIcon(icon ? icon : LoadIconA(nullptr, IDI_APPLICATION)));
}

static void PaintItem(DeviceContext dc, const MenuItem& item, PixelRect place, bool isMarked)
{
    if (isMarked)
        FillRect(dc, &place, GetSysColorBrush(item.IsDisabled() ? COLOR_3DLIGHT : COLOR_HIGHLIGHT));
    SetTextColor(dc, GetSysColor(item.IsDisabled() ? COLOR_GRAYTEXT : isMarked ? COLOR_HIGHLIGHTTEXT : COLOR_MENUTEXT));
    DrawTextA(dc, item.text.c_str(), -1, &place, DT_SINGLELINE | DT_CENTER | DT_VCENTER);
}

void PaintMenuBar(WindowHandle window, DeviceContext dc, const PixelRect& bar)
{
    const WindowRecord& record = *RecordOf(window);
    if (!RecordOf(record.menu))
        return;
    FillRect(dc, &bar, GetSysColorBrush(COLOR_MENU));
    const GdiHandle font = SelectObject(dc, GetStockObject(DEFAULT_GUI_FONT));
    const int32_t mode = SetBkMode(dc, TRANSPARENT);
    for (const BarEntry& entry : LayOut(record, bar.Width())) {
        const PixelRect place = entry.place.Moved(bar.TopLeft());
        const bool isMarked = window == markedWindow && entry.position == markedPosition;
        if (entry.position == kDocumentMenu)
            PaintDocumentIcon(dc, record, place);
        else
            PaintItem(dc, RecordOf(record.menu)->items[entry.position], place, isMarked);
    }
    SetBkMode(dc, mode);
    SelectObject(dc, font);
}

// A window's own menu.

static void MeasureAgain(WindowHandle window)
{
    SetWindowPos(window, nullptr, 0, 0, 0, 0,
                 SWP_NOSIZE | SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE | SWP_FRAMECHANGED);
}

bool SetMenu(WindowHandle window, MenuHandle menu)
{
    WindowRecord* record = RecordOf(window);
    if (!record || !record->parent || record->Has(WS_CHILD) || (menu && !RecordOf(menu)))
        return false;
    if (std::exchange(record->menu, menu) != menu)
        MeasureAgain(window);
    return true;
}

MenuHandle GetMenu(WindowHandle window)
{
    const WindowRecord* record = RecordOf(window);
    return record ? record->menu : nullptr;
}

bool DrawMenuBar(WindowHandle window)
{
    const WindowRecord* record = RecordOf(window);
    if (!record || !record->menu)
        return false;
    const PixelRect client = MeasureFrame(window, RectAt({}, record->frame.Size()));
    if (client.top != record->client.top)
        MeasureAgain(window); // its items take more lines, or fewer
    else
        PaintFrame(window);
    return true;
}

void DestroyWindowMenus(WindowHandle window)
{
    WindowRecord& record = *RecordOf(window);
    DestroyMenu(std::exchange(record.menu, nullptr));
    DestroyMenu(std::exchange(record.systemMenu, nullptr));
}
