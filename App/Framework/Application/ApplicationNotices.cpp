/*
 * Passes notices on to the windows by calling the matching method of Window on each, newest first.
 * The walk is ForAllWindows, so a window may close others while it handles a notice.
 */
#include "App/Framework/Application/Application.h"

#include "App/Framework/Windows/Window.h"

// Values is deduced from the method and from the arguments, and both must agree exactly: an
// int16_t for an int32_t parameter does not compile.
template<class... Values>
static void TellAll(Application& owner, void (Window::*notice)(Values...), Values... values)
{
    owner.ForAllWindows([&](Window& window) {
        window.EndUpdate();
        (window.*notice)(values...);
    });
}

void Application::BroadcastSelectionChanged(Window* window)
{
    TellAll(*this, &Window::SelectionChanged, window);
}

void Application::BroadcastCommandDone(Command& command, const Window* source)
{
    ForAllWindows([&](Window& window) {
        if (window.autoHide && &window != source) {
            window.EndUpdate();
            window.CommandDone(command);
        }
    });
}

void Application::BroadcastDocumentChanged()
{
    // The menus and the tool palette come first, so the windows hear of the change after both
    // calls.
    EnableMenuCommands();
    SwitchToolPalette();
    TellAll(*this, &Window::DocumentChanged);
    ShowToolName(kCurrentToolName);
}

void Application::BroadcastUnitsChanged(int32_t unit)
{
    TellAll(*this, &Window::UnitsChanged, unit);
}

void Application::BroadcastDocumentClosed(int32_t drawMode)
{
    TellAll(*this, &Window::DocumentClosed, drawMode);
}

void Application::BroadcastPreferencesChanged(int32_t tool)
{
    TellAll(*this, &Window::PreferencesChanged, tool);
    ShowToolName(tool);
}

void Application::BroadcastScrolled(const Preferences& previous)
{
    ForAllWindows([&previous](Window& window) { window.Scrolled(previous); });
}
