/*
 * Links a window's list of viewers and its Apply button to the window itself. The window reports
 * its draw mode and whether it has changes, and the bar stores what it needs to decide which items
 * are enabled. In the other direction ItemHit turns a choice into a menu command or applies the
 * changes, then gives the focus back to the window.
 */
#include "App/Dialog/Artwork/ObjectWindowBar.h"

#include "App/Dialog/Items/BarEdges.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Controls/PopupListControl.h"
#include "App/PlugIn/Views/ViewHandlerSet.h"
#include "App/Views/Artwork/ObjectWindow.h"
#include "Resources/Dialogs/ArtworkItems.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"

#include <algorithm>

constexpr int32_t kRightMargin = 4; // pixels

ObjectWindowBar::ObjectWindowBar(Application* owner, ObjectWindow& window) : Dialog(owner, false), window(window)
{
    defaultItem = kObjectBarApply;
}

uint16_t ObjectWindowBar::GetResourceId() const
{
    return kTemplateObjectWindowBar;
}

bool ObjectWindowBar::OnCreate()
{
    UpdateEnabling();
    return true;
}

// The window has the bar before it has its viewers.
void ObjectWindowBar::SetEntryPopup(int drawMode)
{
    const ViewHandlerAdapter* const viewers = window.viewHandlers.get();
    if (!viewers)
        return;
    auto& list = ItemAs<PopupListControl>(kObjectBarViewers);
    // `viewersListed` survives between calls, so each call appends only the viewers that were
    // added since the last one.
    for (; viewersListed < viewers->Count(); ++viewersListed)
        list.AppendEntry(kChoicesViewers, viewers->NameOf(viewersListed));
    // Entries count from 1, so the active viewer 0 is entry 1. Outside the normal draw mode the
    // first entry is shown.
    list.SetValue(drawMode == kNormalDrawMode ? viewers->ActiveIndex() + 1 : 1);
}

void ObjectWindowBar::SetApplyEnabled(bool enabled)
{
    hasChanges = enabled;
    UpdateEnabling();
}

void ObjectWindowBar::OnActivate()
{
    isActive = true;
    UpdateEnabling();
}

void ObjectWindowBar::OnDeactivate()
{
    isActive = false;
    UpdateEnabling();
}

void ObjectWindowBar::UpdateEnabling()
{
    EnableItem(kObjectBarViewers, isActive);
    EnableItem(kObjectBarApply, isActive && hasChanges);
}

// Applying may delete the window, and this bar with it.
bool ObjectWindowBar::ItemHit(int item, int32_t, int32_t, uint16_t)
{
    // Held in a local, because the member can't be read once the bar is gone. Afterwards the
    // pointer is used only if the application still lists it.
    ObjectWindow* const served = &window;
    if (item == kObjectBarApply)
        served->ApplyToDocument();
    else if (const int32_t entry = GetItem(kObjectBarViewers)->GetValue(); entry >= 1)
        served->DoMenuCommand(static_cast<int16_t>(kMenuFirstViewType + entry - 1));
    if (application->IsListed(served)) {
        served->Select();
        application->ActivateWindow(served);
    }
    return false;
}

bool ObjectWindowBar::OnSize(int32_t width, int32_t height)
{
    if (DialogItem* const button = GetItem(kObjectBarApply)) {
        const IntRect rect = button->GetRect();
        // The button keeps to the right edge: at width 300 a button of 60 starts at 236. In a
        // narrow window it stops at the end of the list.
        button->SetPosition(std::max(width - WidthOf(rect) - kRightMargin, GetItem(kObjectBarViewers)->GetRect().right),
                            rect.top);
    }
    return Dialog::OnSize(width, height);
}

void ObjectWindowBar::Paint(const IntRect&, PaintRecord& paint)
{
    PaintBarEdges(paint.dc, GetClientRect());
}
