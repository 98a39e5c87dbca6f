#pragma once

#include "App/Framework/Application/BrushSet.h"
#include "App/Framework/Services/Menu.h"
#include "App/Geometry/IntRect.h"
#include "Platform/Kernel/FourCC.h"
#include "Platform/Kernel/Modules/Modules.h"
#include "Platform/User/Windows/Windows.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

class BaseObject;
class Clipboard;
class Command;
class DocumentWindow;
class FileFormatRegistry;
class FileSpec;
class FontList;
class Preferences;
class ViewTypeRegistry;
class ViewWindow;
class Window;

enum HelpCommand { kHelpContents = 0, kHelpTopic = 1, kHelpQuit = 2, kHelpOnHelp = 3 };

// What the user is asked to open.
enum OpenFileKind {
    kOpenDocument = 0,
    kOpenToImport = 2,
    kOpenWithCustomButton = 3,
};

// The one object that owns every window, knows which is the current one, tells them all what has happened, and keeps
// the menu bar. What needs the main frame, palettes, documents or plug-ins is left to MainApplication.
//
// A window that is told something may open and close others.
class Application {
public:
    Application(); // it becomes `application`
    Application(const Application&) = delete;
    Application& operator=(const Application&) = delete;
    virtual ~Application();

    // --- Windows

    void AddWindow(Window* window);    // it owns the window from now on
    void RemoveWindow(Window* window); // and deletes it, listed or not
    bool CloseWindow(Window* window);  // false when the user cancels, as in the next two
    bool CloseAllWindows();            // of documents and objects
    bool Exit();
    virtual void Quit() { quitFlag = true; }

    virtual void ActivateWindow(Window* window); // gives it the keyboard; null: back to the current window
    virtual Window* FindWindow(WindowHandle handle) const;
    virtual Window* FrontmostWindow() const;      // of the top-level ones
    virtual Window* FrontmostChildWindow() const; // of those in the frame
    virtual IntRect GetMDIClientRect() const;
    bool IsListed(const Window* window) const;
    void ForAllWindows(const std::function<void(Window&)>& visit); // newest first

    // --- Documents (ApplicationDocuments.cpp)

    virtual ViewWindow* NewDocument() { return nullptr; } // the caller's; its window is yet to be created
    ViewWindow* NewUntitledDocument(bool zoom);           // null after a failure, which the user is told of
    ViewWindow* OpenDocument(const FileSpec& file, FourCharCode type);
    void Open();
    bool IsOpen(const FileSpec& file, const Window* besides = nullptr) const; // in a window other than that
    // As AskSaveFile, but never takes such a file: the document would be saved over the new one in turn.
    bool AskWhereToWrite(FileSpec& file, FourCharCode& format, const std::string& title,
                         const Window* besides = nullptr);

    DocumentWindow* CurrentDocument() const; // the current window, or the document of its object
    static constexpr int kAnyWindowType = -1;
    ViewWindow* FindObjectWindow(const BaseObject* object, int windowType) const;
    virtual void CloseObjectWindows(BaseObject* object); // that has gone, with a group's members (see OutlivesObject)
    virtual void RefreshMappingWindows(const DocumentWindow* document);
    // The object windows of the document, until `visit` answers something other than 0, which is handed on.
    virtual int ForEachWindow(const DocumentWindow* document, const std::function<int(ViewWindow&)>& visit);
    int TrimAllUndo();
    void RedrawMarkedWindows();

    // --- Notices to all windows (ApplicationNotices.cpp)

    virtual void BroadcastSelectionChanged(Window* window);
    virtual void BroadcastCommandDone(Command& command, const Window* source); // to the floating ones
    virtual void BroadcastDocumentChanged();
    virtual void BroadcastUnitsChanged(int32_t unit);
    virtual void BroadcastDocumentClosed(int32_t drawMode);      // in fact: the draw mode has changed
    virtual void BroadcastPreferencesChanged(int32_t tool);      // in fact: the tool has changed
    virtual void BroadcastScrolled(const Preferences& previous); // in fact: the settings have changed

    // --- Palettes

    void TogglePalettes();                     // hides all floating windows, or shows them again
    Window* FindPalette(int index) const;      // by its PaletteIndex; null until it has been opened
    virtual void ShowPalette(int /*index*/) {} // opens it, unless it is open
    virtual void SwitchToolPalette() {}        // to that of the current window
    virtual void ToggleToolPalette() {}
    virtual void ResetToolPalette() {}
    virtual void SelectPaletteTool(int32_t /*tool*/, bool /*select*/) {}
    virtual bool IsToolPaletteVisible() const { return false; }
    static constexpr int32_t kCurrentToolName = -1;
    virtual void ShowToolName(int32_t /*tool*/) {} // in the info bar, if there is one

    // --- Menus

    virtual void DoMenuCommand(int16_t /*id*/) {}
    virtual void EnableMenuCommands() {}
    virtual void UpdateMenus(bool enable); // all of them

    // The Window menu lists the windows of documents and objects (WindowMenu.cpp). Positions count from 1.
    virtual uint16_t WindowMenuId() const;
    virtual int WindowMenuBase() const; // the position of the first
    virtual int WindowMenuCount() const { return static_cast<int>(windowMenuWindows.size()); }
    virtual void SelectFromWindowMenu(int position);
    void BringToFront(Window& window);    // of those in that menu, also when it is minimized
    void SelectNeighbourWindow(int step); // 1: the next one in that menu, -1: the one before
    virtual void OnWindowAdded(Window* window);
    virtual void OnWindowRemoved(Window* window);
    virtual void OnWindowActivated(Window* window);
    virtual void OnWindowRenamed(Window* window);

    // --- Asking and telling the user. The questions answer false after Cancel.

    // `format` is the type of the chosen kind of file, 0 for "any". With `plain` the kinds are those of documents.
    virtual bool AskOpenFile(FileSpec& /*file*/, FourCharCode& /*format*/, OpenFileKind, bool* /*customButton*/,
                             bool /*plain*/)
    {
        return false;
    }
    // The title also decides which formats are offered; the name of `file` is proposed.
    virtual bool AskSaveFile(FileSpec& /*file*/, FourCharCode& /*format*/, const std::string& /*title*/)
    {
        return false;
    }
    // For a folder: the name of `folder` becomes its path, which ends in a backslash.
    virtual bool AskSaveFileName(FileSpec& /*folder*/, const std::string& /*prompt*/, const std::string& /*proposal*/)
    {
        return false;
    }
    virtual void ErrorAlert(int group, int index);
    void NoMemoryAlert();
    virtual void About() {}

    // --- Help

    virtual bool ShowHelp(int32_t /*value*/, HelpCommand) { return true; }
    virtual void EnterHelpMode();
    virtual void LeaveHelpMode();
    // In help mode: shows the topic and leaves the mode. False outside it, when the user means the thing itself.
    bool ExplainInHelpMode(int32_t topic);

    // --- The system's clipboard follows the program's while another program is in front

    virtual void ExportClipboard() {}
    virtual void ImportClipboard() {}

    BrushHandle FaceBrush() const; // the background of dialogs

    std::vector<Window*> windows;           // owned; newest first
    std::vector<Window*> windowMenuWindows; // in the order of the menu
    Window* currentWindow = nullptr;        // of a document or an object
    Window* focusWindow = nullptr;
    Window* infoBar = nullptr;
    Menu menuBar;
    std::unique_ptr<BrushSet> brushSet;

    // Null before the start has made them
    Clipboard* clipboard = nullptr;
    FontList* fontList = nullptr; // stays null without any font
    ViewTypeRegistry* viewTypeRegistry = nullptr;
    FileFormatRegistry* fileFormatRegistry = nullptr;

    ModuleHandle resourceModule = nullptr; // ZVRes
    WindowHandle frameWindow = nullptr;
    WindowHandle mdiClient = nullptr;
    AcceleratorHandle accelerators = nullptr;
    bool newShell = true; // the system gives palettes their small caption itself

    bool quitFlag = false;
    bool isExiting = false;    // the user may be asked what to save, and stay
    bool palettesShown = true; // false after the Tab key has hidden them
    bool helpMode = false;     // whatever the user chooses next is explained instead of done

protected:
    virtual void RecordOpenPalettes() {} // in the preferences, at the exit
    void DeleteAllWindows();

private:
    int WindowMenuIndexOf(const Window* window) const; // -1 when it is not there
    uint16_t FreeWindowMenuCommand();
    void ShowDocument(ViewWindow& document, bool isAlone);
    void CloseStartUpDocument(const Window* opened);
    Window* FirstWindow(const std::function<bool(Window&)>& fits) const; // null when none does

    int32_t untitledCount = 0;
    int16_t nextWindowMenuId = 0;
};

inline Application* application = nullptr;
