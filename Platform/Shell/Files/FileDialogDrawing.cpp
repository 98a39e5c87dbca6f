/*
 * Paints the rows of the two lists and the heading above the files. DrawItem picks the painter by
 * control and row; the painters lay the background first, which also sets the text color, and then
 * put the icon and the text over it. Rows and heading take their columns from the same Columns, so
 * that titles and values stay in line. Nothing is kept between calls: each row is read afresh from
 * places or entries.
 */
#include "Platform/Gdi/DeviceContexts.h"
#include "Platform/Gdi/Drawing.h"
#include "Platform/Gdi/Text/TextDrawing.h"
#include "Platform/Shell/Files/FileDialog.h"
#include "Platform/Shell/Files/FileDialogItems.h"
#include "Platform/Shell/Files/FileIcons.h"
#include "Platform/User/Input/Input.h"

static constexpr int32_t kIconPlace = 4, kTextPlace = kIconPlace + kFileIconSize + 6, kGap = 8;

// Cut with dots at its end where it is too long.
static void DrawLine(DeviceContext dc, std::string text, const PixelRect& area, uint32_t side)
{
    const auto widthOf = [&](const std::string& line) {
        PixelSize size;
        GetTextExtentPoint32A(dc, line.data(), static_cast<int32_t>(line.size()), &size);
        return size.width;
    };
    // The width is measured together with the dots, so that both fit. Characters go one by one
    // from the end; in a very narrow area the dots alone remain.
    if (widthOf(text) > area.Width()) {
        while (!text.empty() && widthOf(text + "\x85") > area.Width())
            text.pop_back();
        text += "\x85";
    }
    PixelRect place = area;
    DrawTextA(dc, text.c_str(), -1, &place, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | side);
}

// What is selected stands out where the keyboard is, and is only marked elsewhere.
static bool IsStrong(const DRAWITEMSTRUCT& item)
{
    return (item.state & ODS_SELECTED) && GetFocus() == item.window;
}

static void DrawBackground(const DRAWITEMSTRUCT& item)
{
    // Three states: highlighted in the list with the focus, light gray when selected elsewhere,
    // and the plain window color otherwise. The text color has to follow the same test, or it
    // could vanish in the background.
    const int32_t color = IsStrong(item) ? COLOR_HIGHLIGHT : (item.state & ODS_SELECTED) ? COLOR_3DLIGHT : COLOR_WINDOW;
    FillRect(item.dc, &item.rect, GetSysColorBrush(color));
    SetTextColor(item.dc, GetSysColor(IsStrong(item) ? COLOR_HIGHLIGHTTEXT : COLOR_WINDOWTEXT));
    if (item.state & ODS_FOCUS)
        DrawFocusRect(item.dc, &item.rect);
}

static void DrawSign(const DRAWITEMSTRUCT& item, FileIcon icon)
{
    // Centered by the height of the row, as places and files have rows of different heights.
    DrawIcon(item.dc, item.rect.left + kIconPlace, (item.rect.top + item.rect.bottom - kFileIconSize) / 2,
             IconOf(icon));
}

namespace {

// From the right edge of a list, which keeps room for its scroll bar.
struct Columns {
    // Counted from the right, so that only the name column grows with the dialog. With a right
    // edge of 430 and a scroll bar of 16, the time starts at 430 - 16 - 118 = 296 and the size at
    // 296 - 70 = 226.
    explicit Columns(int32_t right)
        : timeLeft(right - GetSystemMetrics(SM_CXVSCROLL) - kTimeWidth),
          sizeLeft(timeLeft - kSizeWidth)
    {
    }

    // timeLeft must be declared first: members are initialized in this order, and sizeLeft is
    // computed from it.
    int32_t timeLeft, sizeLeft;
};

} // namespace

void FileDialog::DrawItem(const DRAWITEMSTRUCT& item) const
{
    // An empty list can ask for row -1 to show its focus. Cast to size_t it fails the comparison,
    // and nothing is read from the vectors.
    if (item.controlId == kHeading)
        DrawHeading(item);
    else if (item.controlId == kPlaces && static_cast<size_t>(item.itemId) < places.size())
        DrawPlace(item);
    else if (item.controlId == kFiles && static_cast<size_t>(item.itemId) < entries.size())
        DrawEntry(item);
}

void FileDialog::DrawPlace(const DRAWITEMSTRUCT& item) const
{
    const UserPlace& place = places[static_cast<size_t>(item.itemId)];
    DrawBackground(item);
    DrawSign(item, place.kind == UserPlace::kHome   ? FileIcon::kHome
                   : place.kind == UserPlace::kDisk ? FileIcon::kDisk
                                                    : FileIcon::kFolder);
    PixelRect text = item.rect;
    text.left += kTextPlace;
    DrawLine(item.dc, place.shown, text, DT_LEFT);
}

void FileDialog::DrawEntry(const DRAWITEMSTRUCT& item) const
{
    const FolderEntry& entry = entries[static_cast<size_t>(item.itemId)];
    DrawBackground(item);
    DrawSign(item, entry.isFolder ? FileIcon::kFolder : FileIcon::kFile);
    PixelRect text = item.rect, list;
    GetClientRect(item.window, &list);
    const auto [timeLeft, sizeLeft] = Columns(list.right);
    text.left += kTextPlace;
    text.right = sizeLeft - kGap;
    DrawLine(item.dc, entry.name, text, DT_LEFT);
    // Size and time are gray beside the name, but not on the highlight, where they keep its text
    // color. This has to follow the drawing of the name.
    if (!IsStrong(item))
        SetTextColor(item.dc, GetSysColor(COLOR_GRAYTEXT));
    text.left = sizeLeft;
    text.right = timeLeft - kGap;
    DrawLine(item.dc, entry.size, text, DT_RIGHT);
    text.left = timeLeft + kGap;
    text.right = timeLeft + kTimeWidth;
    DrawLine(item.dc, entry.time, text, DT_LEFT);
}

void FileDialog::DrawHeading(const DRAWITEMSTRUCT& item) const
{
    FillRect(item.dc, &item.rect, GetSysColorBrush(COLOR_BTNFACE));
    SetTextColor(item.dc, GetSysColor(COLOR_BTNTEXT));
    PixelRect text = item.rect;
    const auto [timeLeft, sizeLeft] = Columns(text.right - 2);
    text.left += kIconPlace + 2;
    DrawLine(item.dc, "Name", text, DT_LEFT);
    text.left = sizeLeft;
    text.right = timeLeft - kGap;
    DrawLine(item.dc, "Size", text, DT_RIGHT);
    text.left = timeLeft + kGap;
    // The last title may run to the right edge, where the rows leave room for the scroll bar.
    text.right = item.rect.right;
    DrawLine(item.dc, "Modified", text, DT_LEFT);
}
