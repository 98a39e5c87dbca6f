/*
 * Keeps view handlers, palettes and rendering in step with commands and preferences. CommandDone
 * updates the document's own flags and its view handlers before ObjectChanged passes the news to
 * other windows. Scrolled compares the former preferences with the present ones and redraws what
 * they affect. Both sides meet in needsRender, which can stay set from a command until a later
 * change of preferences leads to RenderAgain.
 */
#include "App/Document/Window/DocumentWindow.h"

#include "App/Commands/Notices.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Drawing/DrawingPort.h"
#include "App/PlugIn/Views/DocumentViewHandlers.h"
#include "App/System/ScopedValue.h"
#include "Resources/StringIds.h"

namespace {

constexpr uint32_t kSpoilsRendering = kCmdObjectsChanged | kCmdTransformed | kCmdMaterialsChanged | kCmdLightsChanged;
constexpr uint32_t kConcernsPalettes = kCmdObjectsChanged | kCmdNamesChanged | kCmdRearranged;

// What the palettes do as they follow a command is not reported to them again.
bool arePalettesFollowing = false;

// Pointers to members let settings of different types share one comparison, which stops at the
// first difference.
template<class... Settings>
bool AnyDiffers(const Preferences& previous, Settings... settings)
{
    return ((previous.*settings != preferences.*settings) || ...);
}

bool ChangesRendering(const Preferences& previous)
{
    using P = Preferences;
    // The last three settings count just while operationSetting is on in the present preferences.
    return AnyDiffers(previous, &P::renderOptionB, &P::renderOptionExtra, &P::renderFlag) ||
           (preferences.operationSetting && AnyDiffers(previous, &P::renderSetting, &P::renderOptionC, &P::meshOption));
}

} // namespace

bool DocumentWindow::IsDirty()
{
    // A document without changes of its own is still dirty if one of the windows visited for it
    // is.
    return ViewWindow::IsDirty() || owner->ForEachWindow(this, [](ViewWindow& window) { return window.IsDirty(); });
}

void DocumentWindow::ClearUndo()
{
    // The matrix for repeating a transform goes along with the undo. The scene may not exist yet,
    // or no longer.
    ViewWindow::ClearUndo();
    if (scene)
        scene->worldMatrixSet = false;
}

void DocumentWindow::CommandDone(Command& command)
{
    if (arePalettesFollowing)
        return;
    if (command.LeavesWorkToSave())
        SetChanged();
    if (command.TestFlags(kSpoilsRendering))
        needsRender = true;
    if (viewHandlers)
        viewHandlers->Notify(command);
    // The flag is held until this method returns, so a command that the palettes issue meanwhile
    // is turned away at the top.
    const ScopedValue following(arePalettesFollowing, true);
    ObjectChanged(command);
}

void DocumentWindow::ObjectChanged(Command& command)
{
    // A command that both moves objects and changes the selection takes this branch alone. A mere
    // transform leaves names and selection as they were, so refreshing the mapping windows is
    // enough.
    if (command.SelectionChanged() || command.TestFlags(kConcernsPalettes)) {
        ShowSelectionSummary();
        owner->BroadcastCommandDone(command, this);
    } else if (command.TestFlags(kCmdTransformed)) {
        owner->RefreshMappingWindows(this);
    }
}

void DocumentWindow::SelectionChanged(Window* window)
{
    if (window == this)
        ShowSelectionSummary();
}

void DocumentWindow::Scrolled(const Preferences& previous)
{
    using P = Preferences;
    RenderAgainIfAffected(previous);
    if (AnyDiffers(previous, &P::renderOptionA))
        owner->RefreshMappingWindows(this);
    // A view type keeps its picture until it is told that something has changed.
    if (AnyDiffers(previous, &P::drawOption, &P::renderOptionA, &P::viewOption, &P::showPageMarks)) {
        ViewChangeNotice notice;
        viewHandlers->Notify(notice);
        viewPort->InvalidateContent(GetClientRect());
    }
}

void DocumentWindow::RenderAgainIfAffected(const Preferences& previous)
{
    // The two view types depend on different settings. Under other view types a change of
    // preferences gives no reason by itself, but one left over from an earlier command still
    // counts.
    if ((IsViewType(kViewNameVector) && ChangesRendering(previous)) ||
        (IsViewType(kViewNameSpare) && AnyDiffers(previous, &Preferences::drawOption, &Preferences::renderOptionA)))
        needsRender = true;
    if (needsRender)
        RenderAgain();
}

void DocumentWindow::RenderAgain()
{
    needsRender = true;
    DocumentChangeNotice notice;
    viewHandlers->Notify(notice);
    viewPort->InvalidateAll();
}
