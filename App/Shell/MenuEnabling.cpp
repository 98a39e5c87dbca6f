/*
 * Decides which menu items can be chosen, and words those that show or hide something.
 * EnableMenuCommands is the way in: in help mode it enables what has a topic, otherwise it sets
 * the palette items, then those of the current window, and last lets a modal or focused window in
 * front change the result. Later steps override earlier ones, so their order matters. The tables
 * hold ranges of command numbers and are shared by these steps.
 */
#include "App/Shell/MainApplication.h"

#include "App/Framework/Windows/Window.h"
#include "App/Shell/PaletteTable.h"
#include "App/Views/Editor/MenuEnabling.h"
#include "Resources/MenuCommandId.h"
#include "Resources/StringIds.h"

#include <algorithm>

namespace {

// Commands whose numbers follow one another.
struct Commands {
    // Not explicit, so that a table can mix single numbers with pairs.
    constexpr Commands(uint16_t only) : first(only), last(only) {}
    constexpr Commands(uint16_t first, uint16_t last) : first(first), last(last) {}

    // Both ends belong to the range.
    uint16_t first, last;
};

constexpr Commands kAlwaysPossible[] = {
    kMenuAbout, kMenuNew, kMenuOpen, kMenuPreferences, kMenuExit,
};

// Without a current window these are disabled together, and in help mode they are enabled
// together. Otherwise the window itself decides about them.
constexpr Commands kForWindows[] = {
    {kMenuImport, kMenuPrint},
    kMenuImportColors,
    {kMenuUndo, kMenuShowAll},
    kMenuTransformAgain,
    {kMenuGroup, kMenuUnlockAll},
    {kMenuSequence, kMenuAlignInPlane},
    {kMenuZoomIn, kMenuZoomToFit},
    {kMenuSpareViewA, kMenuCamera},
    kMenuCustomColors,
    kMenuMapArtwork,
    {kMenuEditArtwork, kMenuReleaseClipGroup},
    {kMenuFirstStandardView, kMenuLastStandardView},
    {kMenuFirstLens, kMenuCustomLens},
    kMenuCustomView,
    {kMenuCreateBox, kMenuCreateSphere},
};

// Of each the current window has one checked.
constexpr Commands kChoicesOfWindows[] = {
    {kMenuFirstStandardView, kMenuLastStandardView},
    {kMenuFirstViewType, kMenuLastViewType},
};

// With kForWindows, all that has a help topic.
constexpr Commands kOthersWithHelp[] = {
    {kMenuMovePalette, kMenuRotatePalette},
    {kMenuExtrudePalette, kMenuRevolvePalette},
    kMenuViewRotatePalette,
    kMenuToolPalette,
    {kMenuInfoBar, kMenuObjectsPalette},
    kMenuColorPalette,
    kMenuLightPalette,
    {kMenuHelpIntroduction, kMenuHelpOnHelp},
};

constexpr uint16_t kSubmenus[] = {
    kSubmenuFile, kSubmenuEdit, kSubmenuObject,        kSubmenuRender, kSubmenuWindow,    kSubmenuCreate, kSubmenuView,
    kSubmenuHelp, kSubmenuDraw, kSubmenuStandardViews, kSubmenuText,   kSubmenuTransform, kSubmenuAlign,  kSubmenuLock,
};

void Enable(Menu& menu, std::span<const Commands> commands, bool enable)
{
    // The range 5 to 7 sets 5, 6 and 7. The last number has to be below 65535, or the 16-bit
    // counter would wrap and never pass it.
    for (const Commands& range : commands)
        for (uint16_t command = range.first; command <= range.last; ++command)
            menu.EnableItem(command, enable);
}

// One bit for each.
uint32_t EnabledSubmenus(const Menu& menu)
{
    // Enabled, disabled, enabled gives binary 101, or 5. The 14 submenus fit easily; beyond 32 the
    // first would be shifted out and their changes missed.
    uint32_t enabled = 0;
    for (const uint16_t submenu : kSubmenus)
        enabled = enabled << 1 | menu.IsSubmenuEnabled(submenu);
    return enabled;
}

void SetToggle(Menu& menu, uint16_t command, int showText, bool isShown, bool enable)
{
    // The text for hiding has to follow the one for showing in the string numbers: with showText
    // 300, a visible palette gets string 301.
    menu.SetItemTextFromString(command, showText + isShown);
    menu.EnableItem(command, enable);
}

} // namespace

void MainApplication::EnableMenuCommands()
{
    // Taken before anything changes. The titles in the bar are always in view and need a redraw
    // when one changes, while the items of a closed menu are drawn when it opens.
    const uint32_t before = EnabledSubmenus(menuBar);
    menuBar.EnableAll(true);
    Enable(menuBar, kAlwaysPossible, true);
    if (helpMode) {
        EnableForHelp();
    } else {
        EnablePaletteItems();
        EnableForCurrentWindow();
        // Comes last, so that a modal window, or a focused one that hides with the application,
        // can override what was set for the current window.
        Window* const front = FrontmostWindow();
        if (front && (front->modal || (front->autoHide && front->HasFocus())))
            front->EnableMenuCommands(menuBar);
    }
    if (EnabledSubmenus(menuBar) != before)
        menuBar.Redraw();
}

void MainApplication::EnableForHelp()
{
    // Items under a disabled title could not be reached, so the titles are enabled even when no
    // window is open.
    for (const uint16_t submenu : kSubmenus)
        menuBar.EnableSubmenu(submenu, true);
    Enable(menuBar, kForWindows, true);
    Enable(menuBar, kOthersWithHelp, true);
}

void MainApplication::EnablePaletteItems()
{
    // Also false when there is no current window. Text palettes then are unavailable, while those
    // that are merely barred from object windows can be opened.
    const bool isForObject = currentWindow && currentWindow->GetResourceId() == kObjectWindowId;
    for (const PaletteEntry& palette : PaletteTable()) {
        const Window* const window = FindPalette(palette.index);
        const bool isAvailable = palette.availability == PaletteEntry::kForText
                                     ? isForObject && fontList
                                     : palette.availability == PaletteEntry::kAlways || !isForObject;
        // A palette that has no window yet counts as hidden and offers to be shown.
        SetToggle(menuBar, palette.command, palette.showText, window && window->IsVisible(), isAvailable);
    }
    SetToggle(menuBar, kMenuToolPalette, kItemShowTools, IsToolPaletteVisible(), true);
    menuBar.EnableItem(kMenuResetTools, IsToolPaletteVisible());
    // Without a bar the item keeps the text for showing and is disabled.
    SetToggle(menuBar, kMenuInfoBar, kItemShowInfoBar, infoBar && infoBar->IsVisible(), infoBar);
}

void MainApplication::EnableForCurrentWindow()
{
    menuBar.EnableSubmenu(kSubmenuEdit, currentWindow);
    menuBar.EnableSubmenu(kSubmenuCreate, currentWindow);
    if (currentWindow) {
        // These are set before the window's own EnableMenuCommands, which can still change them.
        Enable(menuBar, {kMenuImport, kMenuCloseAll, kMenuImportColors}, true);
        menuBar.EnableItem(kMenuPaste, currentWindow->CanPaste());
        currentWindow->EnableMenuCommands(menuBar);
    } else {
        // No window is left to word this item, so it goes back to its first text.
        menuBar.SetItemTextFromString(kMenuSequence, kItemBeginSequence);
        Enable(menuBar, kForWindows, false);
        for (const Commands& choices : kChoicesOfWindows)
            Withdraw(menuBar, choices.first, choices.last);
    }

    // Palettes that hide with the application and modal windows do not count. One window alone has
    // nothing to be arranged with; from two on both items are enabled.
    const auto arrangeable =
        std::ranges::count_if(windows, [](const Window* window) { return !window->autoHide && !window->modal; });
    menuBar.EnableItem(kMenuCascade, arrangeable > 1);
    menuBar.EnableItem(kMenuTile, arrangeable > 1);
}
