/*
 * Keeps the list of windows and the two pointers into it, currentWindow and focusWindow, and
 * carries out closing, activation, hiding of palettes and help mode. CloseWindow asks the window
 * first and then hands it to RemoveWindow, which unlists it, clears both pointers and deletes it.
 * Exit closes documents first, since there the user may still cancel, and then everything else.
 * ForAllWindows is the walk to use when a visit may open or close windows.
 */
#include "App/Framework/Application/Application.h"

#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/Cursors.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "App/System/LowMemory.h"
#include "App/System/ScopedValue.h"
#include "Platform/Shell/CommonDialogs.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

#include <algorithm>
#include <utility>

Application::Application()
{
    application = this;
    SetIsFileOfDocument([](const char* path) { return application && application->IsOpen(FileSpec(path)); });
}

Application::~Application()
{
    DeleteAllWindows();
    application = nullptr;
}

bool Application::IsListed(const Window* window) const
{
    return std::ranges::find(windows, window) != windows.end();
}

Window* Application::FirstWindow(const std::function<bool(Window&)>& fits) const
{
    const auto found = std::ranges::find_if(windows, [&fits](Window* window) { return fits(*window); });
    return found != windows.end() ? *found : nullptr;
}

void Application::ForAllWindows(const std::function<void(Window&)>& visit)
{
    // The walk goes over a copy, because a visit may change the list. A window that an earlier
    // visit has deleted is skipped by its address alone, and one that is added meanwhile is not
    // visited.
    for (Window* const window : std::vector(windows))
        if (IsListed(window))
            visit(*window);
}

Window* Application::FindWindow(WindowHandle handle) const
{
    // A null handle would match any listed window whose own handle is still null.
    return handle ? FirstWindow([handle](Window& window) { return window.handle == handle; }) : nullptr;
}

Window* Application::FindPalette(int index) const
{
    return FirstWindow([index](Window& window) { return window.PaletteIndex() == index; });
}

Window* Application::FrontmostWindow() const
{
    WindowHandle front = GetWindow(frameWindow, GW_HWNDFIRST);
    // This stops at the first visible window in the stacking order, whoever owns it; if it is not
    // on the list, the answer is null.
    while (front && !IsWindowVisible(front))
        front = GetWindow(front, GW_HWNDNEXT);
    return FindWindow(front);
}

Window* Application::FrontmostChildWindow() const
{
    return FindWindow(GetWindow(mdiClient, GW_CHILD));
}

IntRect Application::GetMDIClientRect() const
{
    return ToIntRect(ClientRectOf(mdiClient));
}

void Application::AddWindow(Window* window)
{
    windows.insert(windows.begin(), window);
    OnWindowAdded(window);
}

void Application::RemoveWindow(Window* window)
{
    // OnWindowRemoved is called while the window still exists and is still listed. A window that
    // was never added skips this and is just deleted.
    if (IsListed(window)) {
        OnWindowRemoved(window);
        std::erase(windows, window);
    }
    if (focusWindow == window)
        focusWindow = nullptr;
    if (currentWindow == window)
        currentWindow = nullptr;
    // Asked before the deletion, because AsViewWindow reads the window.
    const bool heldArtwork = AsViewWindow(window);
    delete window;
    if (heldArtwork)
        ReturnFreeMemory();
    // Done after the deletion, so that the window that has gone cannot be chosen again.
    if (!currentWindow)
        currentWindow = FrontmostChildWindow();
}

bool Application::CloseWindow(Window* window)
{
    if (!IsListed(window))
        return true;
    if (!window->Close())
        return false;
    if (focusWindow == window)
        focusWindow = nullptr;
    // Close may already have removed the window, so the list is searched before its fields are
    // read.
    if (IsListed(window) && (window->removeOnClose || window->modal)) {
        RemoveWindow(window);
        BroadcastDocumentChanged();
    }
    return true;
}

// Documents take the windows of their objects along.
bool Application::CloseAllWindows()
{
    const auto isDocument = [](Window& window) {
        return window.removeOnClose && window.GetResourceId() != kObjectWindowId;
    };
    // The search starts anew each time, as a closed document may take others off the list. The
    // filter asks for removeOnClose, so a successful CloseWindow does unlist the window and the
    // loop ends.
    while (Window* const window = FirstWindow(isDocument))
        if (!CloseWindow(window))
            return false;
    return true;
}

bool Application::Exit()
{
    const ScopedValue exiting(isExiting, true);
    if (!CloseAllWindows())
        return false;
    // Must come before the palettes are closed by the next step.
    RecordOpenPalettes();
    ForAllWindows([this](Window& window) { CloseWindow(&window); });
    DeleteAllWindows();
    Quit();
    return true;
}

void Application::DeleteAllWindows()
{
    while (!windows.empty())
        RemoveWindow(windows[0]);
}

void Application::ActivateWindow(Window* window)
{
    // A window that refuses the keyboard leaves the focus where it was.
    if (window && !window->TakeFocus())
        return;
    if (focusWindow && focusWindow != window && focusWindow->HasFocus())
        focusWindow->LoseFocus();
    focusWindow = window;
    if (!focusWindow && currentWindow && currentWindow->TakeFocus())
        focusWindow = currentWindow;
}

void Application::TogglePalettes()
{
    // Flipped before the walk, so the visits see the new state: from true it becomes false, and
    // the autoHide windows are hidden.
    palettesShown = !palettesShown;
    ForAllWindows([this](Window& window) {
        if (window.autoHide && palettesShown)
            window.RestoreForApp();
        else if (window.autoHide)
            window.HideForApp();
    });
    if (palettesShown) {
        ActivateWindow(nullptr);
        BroadcastDocumentChanged();
    }
}

void Application::UpdateMenus(bool enable)
{
    menuBar.EnableAll(enable);
    menuBar.Redraw();
}

void Application::ErrorAlert(int group, int index)
{
    ShowMessage(LoadUIString(group, index));
}

void Application::NoMemoryAlert()
{
    ErrorAlert(kStringsFailures, kFailureNoMemory);
}

void Application::EnterHelpMode()
{
    helpMode = true;
    ShowHelpCursor();
}

void Application::LeaveHelpMode()
{
    // The cursor is reset only if the mode was on, so a second call does nothing.
    if (std::exchange(helpMode, false))
        SetCursorById(kCursorArrow);
}

bool Application::ExplainInHelpMode(int32_t topic)
{
    if (!helpMode)
        return false;
    ShowHelp(topic, kHelpTopic);
    LeaveHelpMode();
    return true;
}

BrushHandle Application::FaceBrush() const
{
    // Without a brush set this is the system's own brush, which the caller must not delete.
    return brushSet ? brushSet->face : GetSysColorBrush(COLOR_BTNFACE);
}
