/*
 * Keeps an entry at the end of the Window menu for each window in windowMenuWindows. The window at
 * index i has its entry at position WindowMenuBase() + i, so the list and the menu must gain and
 * lose windows together and in the same order. The separator in front of the entries is there only
 * while the list has a window.
 */
#include "App/Framework/Application/Application.h"

#include "App/Framework/Windows/Window.h"
#include "Resources/MenuCommandId.h"

#include <algorithm>

uint16_t Application::WindowMenuId() const
{
    return kSubmenuWindow;
}

int Application::WindowMenuBase() const
{
    // Positions count from 1: the own items take 1 to 12, the separator 13 and the first window
    // 14.
    constexpr int kOwnItems = 12; // and a separator follows them
    return kOwnItems + 2;
}

int Application::WindowMenuIndexOf(const Window* window) const
{
    const auto found = std::ranges::find(windowMenuWindows, window);
    return found != windowMenuWindows.end() ? static_cast<int>(found - windowMenuWindows.begin()) : -1;
}

// When all are taken, the one behind them, which selects nothing.
uint16_t Application::FreeWindowMenuCommand()
{
    // Fresh numbers go out first. Once they are used up, the search below finds the first command
    // that no menu holds, such as that of a closed window.
    if (kMenuFirstWindow + nextWindowMenuId <= kMenuLastWindow)
        return static_cast<uint16_t>(kMenuFirstWindow + nextWindowMenuId++);
    uint16_t command = kMenuFirstWindow, submenu;
    for (int position; command <= kMenuLastWindow && menuBar.FindItem(command, submenu, position);)
        ++command;
    return command;
}

void Application::OnWindowAdded(Window* window)
{
    constexpr int kAtTheEnd = -1;
    if (!window->removeOnClose)
        return;
    windowMenuWindows.push_back(window);
    if (WindowMenuCount() == 1)
        menuBar.InsertSeparator(WindowMenuId(), kAtTheEnd);
    menuBar.InsertItem(WindowMenuId(), kAtTheEnd, FreeWindowMenuCommand(), LiteralMenuText(window->GetTitle()));
    OnWindowActivated(currentWindow);
}

void Application::OnWindowRemoved(Window* window)
{
    const int32_t index = WindowMenuIndexOf(window);
    if (index < 0)
        return;
    // The entry goes before the separator, whose deletion would shift it by one. The count still
    // includes this window, so 1 means that it is the last.
    menuBar.DeleteItemAt(WindowMenuId(), WindowMenuBase() + index);
    if (WindowMenuCount() == 1)
        menuBar.DeleteItemAt(WindowMenuId(), WindowMenuBase() - 1);
    std::erase(windowMenuWindows, window);
}

void Application::OnWindowActivated(Window* window)
{
    for (int index = 0; index < WindowMenuCount(); ++index)
        menuBar.CheckItemAt(WindowMenuId(), WindowMenuBase() + index, windowMenuWindows[index] == window);
}

void Application::OnWindowRenamed(Window* window)
{
    if (const int32_t index = WindowMenuIndexOf(window); index >= 0)
        menuBar.SetItemTextAt(WindowMenuId(), WindowMenuBase() + index, LiteralMenuText(window->GetTitle()));
}

void Application::SelectFromWindowMenu(int position)
{
    const int index = position - WindowMenuBase();
    if (index >= 0 && index < WindowMenuCount())
        BringToFront(*windowMenuWindows[index]);
}

void Application::BringToFront(Window& window)
{
    if (IsIconic(window.handle))
        SendMessageA(mdiClient, WM_MDIRESTORE, AsParam(window.handle), 0);
    currentWindow = &window;
    window.Select();
    BroadcastDocumentChanged();
}

void Application::SelectNeighbourWindow(int step)
{
    const int count = WindowMenuCount(), start = WindowMenuIndexOf(currentWindow);
    for (int distance = 1; start >= 0 && distance < count; ++distance) {
        // Adding count keeps the sum from going below 0 for a step of -1: from index 0 of 3, (0 -
        // 1 + 3) % 3 is 2. The distance stays below count, so the search ends before it is back at
        // the start.
        Window* const window = windowMenuWindows[(start + distance * step + count) % count];
        if (!window->autoHide && !window->modal)
            return window->Select();
    }
}
