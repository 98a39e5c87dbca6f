/*
 * Mirrors the document's view type, standard view and lens in three popups, and turns a choice in
 * them into a menu command of the window. The document's state comes in through the Set methods
 * and ShowEntry; ItemHit leads the other way. Indexes count from 0 in the document but from 1 in
 * the popups, and these two methods convert between them.
 */
#include "App/Dialog/Bars/DocumentViewBar.h"

#include "App/Dialog/Items/BarEdges.h"
#include "App/Document/Window/Lenses.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Controls/PopupListControl.h"
#include "App/PlugIn/Views/DocumentViewHandlers.h"
#include "Resources/Dialogs/BarsItems.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"

uint16_t DocumentViewBar::GetResourceId() const
{
    return kTemplateDocumentViewBar;
}

bool DocumentViewBar::OnCreate()
{
    GetItem(kViewBarView)->SetMenu(kChoicesViews);
    GetItem(kViewBarLens)->SetMenu(kChoicesLenses);
    SetViewPopup(document.viewAngles, document.roll);
    SetLensPopup(document.lens);
    return true;
}

void DocumentViewBar::ShowEntry(int item, int indexFromZero)
{
    if (DialogItem* const popup = GetItem(item); popup && popup->GetValue() != indexFromZero + 1)
        popup->SetValue(indexFromZero + 1);
}

// The window has the bar before it has its view types.
void DocumentViewBar::SetModePopup()
{
    const ViewHandlerAdapter* const types = document.viewHandlers.get();
    if (!types)
        return;
    // Names are only ever appended, and `typesListed` remembers how far the list has got, so
    // repeated calls add no duplicates.
    for (; typesListed < types->Count(); ++typesListed)
        ItemAs<PopupListControl>(kViewBarType).AppendEntry(kChoicesViewTypes, types->NameOf(typesListed));
    ShowEntry(kViewBarType, types->ActiveIndex());
}

void DocumentViewBar::SetViewPopup(const ViewAngles& angles, float roll)
{
    // Any roll rules out a standard view and selects the entry after them, at index
    // kStandardViewCount.
    ShowEntry(kViewBarView, roll == 0 ? Camera::FindStandardView(angles) : kStandardViewCount);
}

void DocumentViewBar::SetLensPopup(float lens)
{
    ShowEntry(kViewBarLens, MenuIndexOfLens(lens));
}

void DocumentViewBar::EnablePopups(bool on)
{
    for (const int item : {kViewBarType, kViewBarView, kViewBarLens})
        EnableItem(item, on);
}

bool DocumentViewBar::ItemHit(int item, int32_t, int32_t, uint16_t)
{
    const int index = GetItem(item)->GetValue() - 1;
    // Commands must follow the order of the entries: the third lens has index 2 and sends
    // kMenuFirstLens + 2.
    const int first = item == kViewBarType   ? kMenuFirstViewType
                      : item == kViewBarView ? kMenuFirstStandardView
                                             : kMenuFirstLens;
    // The entry after the standard views has no command of its own; choosing it only returns to
    // the window.
    const bool isCustomView = item == kViewBarView && index == kStandardViewCount;
    if (index >= 0 && !isCustomView)
        document.DoMenuCommand(static_cast<int16_t>(first + index));
    document.Select();
    owner->ActivateWindow(&document);
    return false;
}

void DocumentViewBar::Paint(const IntRect&, PaintRecord& paint)
{
    PaintBarEdges(paint.dc, GetClientRect());
}
