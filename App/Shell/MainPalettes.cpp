/*
 * Creates the palettes, brings back those that were open in the last run and records which are
 * open now. There are two tool palettes, one for object windows and one for documents;
 * currentToolPalette points to the one in use, and SwitchToolPalette changes it to suit the
 * current window. The other palettes are described by PaletteTable and open through their menu
 * commands. RecordOpenPalettes has to run while the windows still exist, since it asks them for
 * their state and then lets go of the tool palettes.
 */
#include "App/Shell/MainApplication.h"

#include "App/Dialog/FloatingPalette.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Dialogs/Dialog.h"
#include "App/Shell/PaletteTable.h"
#include "App/Shell/Palettes/ToolPalette.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"

#include <algorithm>
#include <utility>
#include <vector>

static ToolPalette* AddToolPalette(Application& owner, int layout, int index)
{
    // A default point means that no place was kept, and the palette then stays where
    // CreateToolPalette has put it.
    const IntPoint saved = preferences.GetPalettePosition(index);
    ToolPalette* const palette = CreateToolPalette(&owner, layout, saved.x, saved.y);
    if (!palette)
        return nullptr;
    if (saved != IntPoint())
        palette->PlaceAt(saved);
    owner.AddWindow(palette);
    return palette;
}

void MainApplication::CreateToolPalettes()
{
    objectToolPalette = AddToolPalette(*this, kDataObjectTools, kObjectToolPalette);
    if (!objectToolPalette)
        return;
    objectToolPalette->Hide();
    // currentToolPalette is set only here, after the object palette exists, and is null if this
    // one fails. So where it is not null, both palettes exist, and SwitchToolPalette relies on
    // that.
    currentToolPalette = documentToolPalette = AddToolPalette(*this, kDataDocumentTools, kDocumentToolPalette);
    if (documentToolPalette && !preferences.IsPaletteOpen(kDocumentToolPalette))
        documentToolPalette->Hide();
}

void MainApplication::RestorePalettes()
{
    CreateToolPalettes();

    // A copy, to be filtered and reordered. If A, B and C were open and only B has a kept place,
    // they open as B, A, C.
    std::vector<PaletteEntry> open(PaletteTable().begin(), PaletteTable().end());
    std::erase_if(open, [](const PaletteEntry& palette) { return !preferences.IsPaletteOpen(palette.index); });
    // The others look for a place beside those that have one.
    std::ranges::stable_partition(
        open, [](const PaletteEntry& palette) { return preferences.GetPalettePosition(palette.index) != IntPoint(); });
    for (const PaletteEntry& palette : open) {
        DoMenuCommand(palette.command);
        Dialog::ClearFocusedField();
    }
    if (preferences.IsPaletteOpen(kHelpPalette))
        DoMenuCommand(kMenuHelpIntroduction);

    // Showing and hiding it at once leaves the objects palette built but unseen.
    if (open.empty()) {
        ShowPalette(kObjectsPalette);
        if (Window* const objects = FindPalette(kObjectsPalette))
            objects->Hide();
    }
    // Opening palettes can move the activation, so the frame takes it back at the end.
    SetActiveWindow(frameWindow);
}

// One that the Tab key has hidden comes back too: the next run knows nothing of that key.
void MainApplication::RecordOpenPalettes()
{
    for (const PaletteEntry& palette : PaletteTable()) {
        const auto* const window = static_cast<const FloatingPalette*>(FindPalette(palette.index));
        preferences.SetPaletteOpen(palette.index, window && (window->WasOpen() || window->hiddenForApp));
    }
    if (infoBar)
        preferences.SetPaletteOpen(kInfoBarPalette, infoBar->IsVisible());
    preferences.SetPaletteOpen(kDocumentToolPalette,
                               currentToolPalette && (IsToolPaletteVisible() || currentToolPalette->hiddenForApp));
    // Set whatever its state is, so that RestorePalettes does not open the help by itself in the
    // next run.
    preferences.SetPaletteOpen(kHelpPalette, false);
    objectToolPalette = documentToolPalette = currentToolPalette = nullptr; // they go next
}

void MainApplication::ShowPalette(int index)
{
    // A palette that is visible already is left alone, and an index that is not in the table does
    // nothing.
    const Window* const window = FindPalette(index);
    for (const PaletteEntry& palette : PaletteTable())
        if (palette.index == index && !(window && window->IsVisible()))
            palette.show(this);
}

// The tool that rotates has a number of its own in each palette.
static int32_t CounterpartOf(int32_t tool)
{
    return tool == kTrackballTool ? kRotate2DTool : tool == kRotate2DTool ? kTrackballTool : tool;
}

void MainApplication::SwitchToolPalette()
{
    if (!currentToolPalette || !currentWindow)
        return;
    const uint16_t kind = currentWindow->GetResourceId();
    if (kind == kObjectWindowId || kind == kDocumentWindowId) {
        ToolPalette* const wanted = kind == kObjectWindowId ? objectToolPalette : documentToolPalette;
        // True only when the palette really changes. Without this test a second call for the same
        // kind of window would turn kTrackballTool into kRotate2DTool and back again.
        if (std::exchange(currentToolPalette, wanted) != wanted) {
            ChosenTool() = CounterpartOf(ChosenTool());
            // The wanted palette may not have the tool; selection is the fallback.
            if (!wanted->SelectTool(ChosenTool(), true))
                wanted->SelectTool(kSelectionTool, true);
        }
    }

    // The new palette takes over the state of the other one. If that was visible, they change
    // places; if it was hidden for the application, the mark moves over, so that the right one
    // comes back later. If it was closed, both stay closed.
    ToolPalette* const other = currentToolPalette == objectToolPalette ? documentToolPalette : objectToolPalette;
    if (other->IsVisible()) {
        other->Hide();
        currentToolPalette->Show();
    } else if (std::exchange(other->hiddenForApp, false)) {
        currentToolPalette->hiddenForApp = true;
    }
}

void MainApplication::ToggleToolPalette()
{
    if (IsToolPaletteVisible())
        currentToolPalette->Hide();
    else if (currentToolPalette)
        currentToolPalette->Show();
}

void MainApplication::ResetToolPalette()
{
    if (currentToolPalette)
        currentToolPalette->ResetToolVariants();
}

void MainApplication::SelectPaletteTool(int32_t tool, bool select)
{
    if (currentToolPalette)
        currentToolPalette->SelectTool(tool, select);
}

bool MainApplication::IsToolPaletteVisible() const
{
    return currentToolPalette && currentToolPalette->IsVisible();
}
