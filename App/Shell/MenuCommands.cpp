/*
 * Carries out a menu command, given its number. DoMenuCommand offers it to the current window
 * first, then to the table of handlers, then to the help mode, and last to the palettes and the
 * list of open windows. The functions before the table do what is too long for a row or is shared
 * by several.
 */
#include "App/Shell/MainApplication.h"

#include "App/Dialog/Artwork/TextPalette.h"
#include "App/Dialog/Camera/CameraPalette.h"
#include "App/Dialog/Settings/PreferencesDialog.h"
#include "App/Document/Clipboard/Clipboard.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/Input.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "App/Shell/PaletteTable.h"
#include "App/Shell/Palettes/SplashWindow.h"
#include "App/System/ScopedValue.h"
#include "App/Views/Editor/MenuHandler.h"
#include "Platform/Kernel/LastError.h"
#include "Platform/User/User.h"
#include "Resources/Dialogs/ArtworkItems.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

#include <cerrno>

namespace {

using Program = MainApplication;

// The method is a template argument, so each instance is a plain function that fits into the
// table. A null command means there is nothing to do, and the window then gets none.
template<Command* (Window::*make)()>
void Edit(Program& program)
{
    if (Window* const window = program.currentWindow)
        if (Command* const command = (window->*make)())
            window->DoCommand(command);
}

void Paste(Program& program)
{
    // The data has to be fetched before the window can make its command. A fetch that fails with
    // ECANCELED stays silent; any other error is reported.
    if (program.clipboard->FetchForPaste())
        Edit<&Window::Paste>(program);
    else if (GetLastError() != ECANCELED)
        ErrorAlert(kErrorNothingPasted);
}

void Undo(Program& program)
{
    if (program.currentWindow)
        program.currentWindow->Undo();
}

void Arrange(Program& program, uint32_t how, WPARAM direction)
{
    // SendMessageA returns when the client has finished, so the flag is set during all the moving
    // and sizing that the two messages cause. The minimized windows are put in order first. The
    // direction matters for tiling; cascading passes 0.
    const ScopedValue arranging(ViewWindow::areBeingArranged, true);
    SendMessageA(program.mdiClient, WM_MDIICONARRANGE, 0, 0);
    SendMessageA(program.mdiClient, how, direction, 0);
}

// The third value is for rows whose help topic is not that of their own number: Close All shares
// the topic of Close. Some have kActsInHelpMode there instead. The rows that create shapes have no
// function, just the topic of the tool.
constexpr MenuHandler<Program> kHandlers[] = {
    {kMenuAbout, [](Program& p) { p.About(); }},
    {kMenuNew, [](Program& p) { p.NewUntitledDocument(false); }},
    {kMenuOpen, [](Program& p) { p.Open(); }},
    {kMenuClose, [](Program& p) { p.CloseWindow(p.currentWindow); }},
    {kMenuCloseAll, [](Program& p) { p.CloseAllWindows(); }, kCommandTopicBase + kMenuClose},
    {kMenuPreferences, [](Program&) { PreferencesDialog::Run(); }},
    {kMenuExit, [](Program& p) { p.Exit(); }},

    {kMenuUndo, Undo},
    {kMenuCut, Edit<&Window::Cut>},
    {kMenuCopy, Edit<&Window::Copy>},
    {kMenuPaste, Paste},

    {kMenuCamera, [](Program& p) { CameraPalette::Show(&p); }},
    {kMenuTextSize, [](Program& p) { TextPalette::ShowField(&p, kFontSize); }, kCommandTopicBase + kMenuTextPalette},
    {kMenuTextSpacing, [](Program& p) { TextPalette::ShowField(&p, kFontSpacing); },
     kCommandTopicBase + kMenuTextPalette},

    {kMenuCreateBox, nullptr, kToolTopicBase + kBoxTool},
    {kMenuCreateCone, nullptr, kToolTopicBase + kConeTool},
    {kMenuCreateCylinder, nullptr, kToolTopicBase + kCylinderTool},
    {kMenuCreateSphere, nullptr, kToolTopicBase + kSphereTool},

    {kMenuToolPalette, [](Program& p) { p.ToggleToolPalette(); }},
    {kMenuResetTools, [](Program& p) { p.ResetToolPalette(); }, kActsInHelpMode},
    {kMenuInfoBar, [](Program& p) { p.ShowInfoBar(p.infoBar && !p.infoBar->IsVisible()); }},
    {kMenuCascade, [](Program& p) { Arrange(p, WM_MDICASCADE, 0); }},
    {kMenuTile,
     [](Program& p) { Arrange(p, WM_MDITILE, WasKeyDown(VK_SHIFT) ? MDITILE_HORIZONTAL : MDITILE_VERTICAL); }},
    {kMenuNextWindow, [](Program& p) { p.SelectNeighbourWindow(1); }, kActsInHelpMode},
    {kMenuPreviousWindow, [](Program& p) { p.SelectNeighbourWindow(-1); }, kActsInHelpMode},

    {kMenuHelpIntroduction, [](Program& p) { p.ShowHelp(kTopicProgram, kHelpTopic); }},
    {kMenuHelpWebPage, [](Program& p) { p.OpenHelpPage(); }, kActsInHelpMode},
    {kMenuHelpContents, [](Program& p) { p.ShowHelp(0, kHelpContents); }, kActsInHelpMode},
    {kMenuHelpSearch, [](Program& p) { p.ShowHelp(1, kHelpContents); }},
    {kMenuHelpOnHelp, [](Program& p) { p.ShowHelp(0, kHelpOnHelp); }},
};

} // namespace

void MainApplication::DoMenuCommand(int16_t id)
{
    // The current window comes first, so it can treat a number in its own way before the
    // application does. Whoever returns true ends the search.
    if ((currentWindow && currentWindow->DoMenuCommand(id)) || RunMenuHandler(*this, kHandlers, id))
        return;

    // Also the items of a kind of window that is not in front.
    if (id < kMenuHelpIntroduction && ExplainInHelpMode(kCommandTopicBase + id))
        return;

    // What arrives here had no handler and was not explained as help. The number of a palette is
    // looked up in the same table that RestorePalettes takes its commands from.
    for (const PaletteEntry& palette : PaletteTable())
        if (palette.command == id)
            palette.show(this);

    // FindItem runs only for numbers in the range of the window list, and position is read only
    // after it has succeeded, so neither variable needs a start value. The place comes from the
    // menu itself and is not computed from the number.
    uint16_t submenu;
    if (int position; IsWithin(id, kMenuFirstWindow, kMenuLastWindow) && menuBar.FindItem(id, submenu, position))
        SelectFromWindowMenu(position);
}

void MainApplication::About()
{
    // The splash window also serves as the About box, told apart by kSplashAbout.
    ShowSplash(this, kSplashAbout);
}
