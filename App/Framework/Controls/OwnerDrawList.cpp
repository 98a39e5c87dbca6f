/*
 * Fills a list box with one blank row per source item and leaves the drawing to the callback.
 * Refill stores each row's index as its item data, and OnItemNotify reads it back into row before
 * the callback runs. The selection lives in the list box alone.
 */
#include "App/Framework/Controls/OwnerDrawList.h"

#include "App/Framework/Services/PixelGeometry.h"
#include "Platform/User/Input/MessageLoop.h"

constexpr int32_t kAllRows = -1;

bool OwnerDrawList::Attach(WindowHandle child)
{
    if (!Control::Attach(child))
        return false;
    kind = kItemList;
    return true;
}

void OwnerDrawList::Refill()
{
    // Redrawing is off while the rows are replaced, so the list does not flicker.
    Send(WM_SETREDRAW, false);
    Send(LB_RESETCONTENT);
    for (int32_t index = 0; index < SourceCount(); ++index) {
        Send(LB_ADDSTRING, 0, AsParam(""));
        Send(LB_SETITEMDATA, index, index);
    }
    Send(WM_SETREDRAW, true);
}

void OwnerDrawList::AddItem(const std::string& text)
{
    Send(LB_ADDSTRING, 0, AsParam(text.c_str()));
}

void OwnerDrawList::SetSelectedIndex(int32_t index)
{
    if (!countSource)
        return;
    Send(LB_SETSEL, false, kAllRows);
    if (index >= 0)
        SelectItem(index, true);
}

int32_t OwnerDrawList::GetSelectedIndex() const
{
    int32_t found = kNoneSelected;
    for (int32_t index = 0; index < SourceCount(); ++index) {
        if (!IsItemSelected(index))
            continue;
        // A second selected row settles the answer, so the search stops there.
        if (found != kNoneSelected)
            return kSeveralSelected;
        found = index;
    }
    return found;
}

void OwnerDrawList::SelectItem(int32_t index, bool on)
{
    Send(LB_SETSEL, on, index);
    Send(LB_SETTOPINDEX, index);
}

bool OwnerDrawList::IsItemSelected(int32_t index) const
{
    // An index without a row gives a negative answer, which counts as not selected.
    return Send(LB_GETSEL, index) > 0;
}

void OwnerDrawList::OnItemNotify(const DRAWITEMSTRUCT& request)
{
    // A change of focus alone draws nothing.
    if (request.action != ODA_DRAWENTIRE && request.action != ODA_SELECT)
        return;
    const auto index = static_cast<int32_t>(SendMessageA(request.window, LB_GETITEMDATA, request.itemId, 0));
    row = {request.dc, ToIntRect(request.rect), index, (request.state & ODS_SELECTED) != 0};
    RunCallback();
}
