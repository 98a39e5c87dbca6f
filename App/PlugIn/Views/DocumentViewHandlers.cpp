/*
 * Creates the view types of a document window, picks the one it starts with and puts their names
 * into the menu. Init notes the fallback while the entries are still being created, and Activate
 * relies on it when a type fails. The menu is filled by the first window that gets that far, as
 * the registry remembers that it was done.
 */
#include "App/PlugIn/Views/DocumentViewHandlers.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Dialogs/Progress.h"
#include "App/PlugIn/Views/ViewTypeRegistry.h"
#include "Resources/MenuCommandId.h"
#include "Resources/StringIds.h"

#include <utility>

bool DocumentViewHandlers::Init(ViewWindow& owner)
{
    ViewTypeRegistry* const registry = application->viewTypeRegistry;
    if (!registry)
        return false;

    bool hasPreferred = false;
    CreateEntries(owner, registry->viewTypes, [&](int index) {
        if (IsNamed(index, kViewNameWireframe))
            fallback = index;
        // Activate also answers true when the fallback has stepped in, so the index is compared as
        // well.
        if (IsNamed(index, kViewNameDraft))
            hasPreferred = Activate(index) && ActiveIndex() == index;
        else if (index == fallback && !hasPreferred)
            Activate(index);
    });
    if (!std::exchange(registry->isInMenu, true))
        AddMenuItems();
    return Count() > 0;
}

bool DocumentViewHandlers::Activate(int index)
{
    if (index != ActiveIndex())
        plugInProgressSwitch = true;
    if (ViewHandlerAdapter::Activate(index))
        return true;
    // This goes one level deep at most: a failing fallback, or an index without a type, ends it
    // with false.
    return GetViewType(index) && index != fallback && Activate(fallback);
}

// They head the menu that holds the commands that zoom.
void DocumentViewHandlers::AddMenuItems()
{
    uint16_t submenu = 0;
    int position = 0;
    if (!application->menuBar.FindItem(kMenuZoomIn, submenu, position))
        return;
    for (int index = 0; index < Count(); ++index)
        application->menuBar.InsertItem(submenu, index, kMenuFirstViewType + index, LiteralMenuText(NameOf(index)));
}
