#pragma once

#include "App/Framework/Services/PixelGeometry.h"
#include "App/Framework/Windows/EventRecord.h"
#include "App/Geometry/View/RgbaColor.h"
#include "App/IO/Streams/FileSpec.h"
#include "App/IO/Streams/FileTypes.h"
#include "Platform/User/Messages.h"
#include "Platform/User/Windows/Windows.h"

#include <string>

class Application;
class Command;
class Menu;
class Preferences;

using WindowKindCode = FourCharCode;
constexpr WindowKindCode kPlainWindowKind = FourCC("xxxx");
constexpr WindowKindCode kViewWindowKind = kFileTypeZV3F; // and the variant of a new document

// What GetResourceId answers for the windows that have no template.
constexpr uint16_t kPlainWindowId = 1000, kDocumentWindowId = 65534, kObjectWindowId = 65535;

// The framework's own messages: wParam; lParam; the answer.
enum FrameworkMessage : uint32_t {
    kMsgSetupWindowMenu = 1124,   // the menu that is about to be shown
    kMsgWindowMenuCommand = 1125, // the item chosen from the caption menu
    kMsgGetWindowObject = 1126,   // -; -; the Window
    kMsgGetUserLong = 1127,       // -; -; the user word
    kMsgSetUserLong = 1128,       // -; the value
    kMsgCloseDialog = 1129,
    kMsgGetDrawingDC = 1130, // -; -; the context that the view draws on now
    kMsgDrawInfo = 1131,     // -; PaintRecord*
    kMsgInfoClick = 1132,    // as a mouse message
};

// The root of every window of the program. It owns one window of the platform, turns the messages that reach it
// into virtual calls, and has a default for each. It also knows the file of what it shows, and saves it safely.
//
// By itself it is a floating window of the main frame. Windows in the application's list belong to the application.
class Window : public Allocated {
public:
    Window(Application* owner, WindowKindCode kindCode);
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;
    virtual ~Window();

    // --- Life

    virtual bool Create(WindowHandle parent = nullptr); // only dialogs take a parent; after a failure, delete it
    virtual bool OnCreate() { return true; }
    virtual uint16_t GetResourceId() const { return kPlainWindowId; }
    virtual WindowKindCode GetKind() const { return kPlainWindowKind; }
    virtual int PaletteIndex() const { return -1; } // its place in the preferences, when it is a palette
    virtual LRESULT WindowProc(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam);

    // --- Looks

    virtual void Paint(const IntRect& /*update*/, PaintRecord& /*paint*/) {}
    void PaintWindow(WindowHandle window); // its own or its view, for WM_PAINT
    virtual void BeginUpdate() {}
    virtual void EndUpdate() {}
    virtual void SetTitle(const std::string& text);
    virtual std::string GetTitle() const;
    virtual RgbaColor GetBackColor() const { return {255, 255, 255, 0}; }
    static RgbaColor GetSelectionColor();
    static int32_t GetScrollBarHeight();

    virtual void Show(); // without activating it
    virtual void Hide();
    bool IsVisible() const;
    virtual bool HideForApp(); // with all floating windows; answers whether it was visible
    virtual void RestoreForApp();

    // --- Place (WindowPlace.cpp). Without a window the rectangles are all zero.

    virtual IntRect GetClientRect() const;
    IntRect GetWindowRect() const; // on the screen
    IntPoint PlaceLeft() const;    // its top left as it was left, also where it can't be there now
    void MoveTo(int32_t x, int32_t y);
    virtual bool SetRect(const IntRect& rect); // false for an empty one, and while maximized or minimized
    void PlaceAt(const IntPoint& wanted);      // or within reach, as PlaceWindow does
    virtual void Zoom() { viewStateChanged = true; }
    virtual int32_t MinWidth() const { return kSmallestSide; }
    virtual int32_t MinHeight() const { return kSmallestSide; }
    virtual void OnMove();
    virtual bool OnSize(int32_t width, int32_t height);
    virtual void OnRectChanged(const IntRect& /*rect*/) {} // as the user has placed it, also where it can't be now
    virtual bool SetViewOption(int32_t /*option*/) { return true; }

    // --- Focus and activation

    virtual bool HasFocus() { return hasFocus; }
    virtual bool CanTakeFocus() { return true; }
    virtual bool TakeFocus();
    virtual bool LoseFocus();
    virtual bool IsActive() const { return active; }
    virtual void Activate(const EventRecord& event);
    virtual void Deactivate(const EventRecord& event);
    virtual void OnActivateChange() {}
    virtual void OnActivate() { TakeFocus(); }
    virtual void OnDeactivate() { LoseFocus(); }
    virtual void Select(); // brings it to the front

    // --- Input

    virtual void MouseDown(const EventRecord& /*event*/) {}
    virtual void KeyDown(const EventRecord& /*event*/) {}
    virtual void AdjustCursor(int32_t /*x*/, int32_t /*y*/) {}
    virtual void OnTimer() {} // twice for each blink of the caret: to the view with the focus and to visible palettes
    virtual void OnIdle() {}

    // --- Commands. Those that are answered belong to the caller, those handed to DoCommand to the window.

    virtual int DoCommand(Command* command);
    virtual void Undo() {}
    virtual void ClearUndo() {}
    virtual int TrimUndo() { return 0; } // the number of commands deleted
    virtual Command* Cut() { return nullptr; }
    virtual Command* Copy() { return nullptr; }
    virtual Command* Paste() { return nullptr; }
    virtual Command* NewClearCommand() { return nullptr; }
    virtual Command* NewSelectAllCommand() { return nullptr; }

    // --- Menus

    virtual bool DoMenuCommand(int16_t id); // true when it was this window's
    virtual void EnableMenuCommands(Menu& menu);
    virtual bool DoWindowMenuCommand(int16_t /*id*/) { return false; } // of its caption menu
    virtual void SetupWindowMenu(Menu& /*menu*/) {}
    virtual bool CanUndo() { return false; }
    virtual bool HasSelection() { return false; }
    virtual bool CanPaste() { return false; }
    virtual bool CanSelectAll() { return false; }
    virtual bool CanClose() { return false; }
    virtual bool CanSaveAs() { return false; }

    // --- Notices from the application

    virtual void OnWindowAdded(Window* /*window*/) {}
    virtual void UnitsChanged(int32_t /*unit*/) {}
    virtual void SelectionChanged(Window* /*window*/) {}
    virtual void CommandDone(Command& command);
    virtual void DocumentChanged() {}                         // another window is the current one
    virtual void DocumentClosed(int32_t /*drawMode*/) {}      // in fact: the draw mode has changed
    virtual void PreferencesChanged(int32_t /*tool*/) {}      // in fact: the tool has changed
    virtual void Scrolled(const Preferences& /*previous*/) {} // in fact: the settings have changed

    // --- The document (WindowSaving.cpp)

    virtual bool IsDirty() { return changed; }
    virtual bool IsChanged() { return changed; }
    virtual void SetChanged() { changed = true; }
    virtual void ClearChanged() { changed = false; }
    virtual bool ReadFile(const FileSpec& /*file*/, FourCharCode /*type*/) { return true; }
    // Whole or not at all, through a FileDraft.
    virtual bool WriteFile(const FileSpec& /*file*/, FourCharCode /*type*/) { return true; }
    virtual bool Close(); // false when the user cancels
    virtual bool Save();  // a failure leaves the file as it was
    virtual bool SaveAs() { return false; }
    virtual int AskSaveChanges(); // the button chosen
    virtual void PageSetup() {}
    virtual void Print(bool /*showDialog*/, int /*option*/) {}

    Application* owner;
    WindowKindCode kindCode;
    WindowHandle handle = nullptr; // null before Create and after its destruction
    FileSpec fileSpec;
    FourCharCode fileType = 0; // the variant that the file was read or last saved in; 0: that of GetKind

    bool changed = false;
    bool untitled = false; // saving asks for a name
    bool active = false;
    bool autoHide = true; // it floats, and hides with the other floating windows
    bool modal = false;
    bool hiddenForApp = false;
    bool viewStateChanged = false; // zoomed, and not saved since
    bool removeOnClose = false;    // closing deletes it
    bool hasFocus = false;

protected:
    // A window that has almost left the screen is brought back: to the edge, or to the middle of a new screen.
    // The screen is the program's frame, which people shrink and enlarge; so from the middle it returns when it can.
    void KeepOnScreenAfterMove();
    void KeepOnScreenAfterDisplayChange(int32_t screenWidth, int32_t screenHeight);
    void Displace(const IntPoint& place); // for as long as there is no room where it was left
    // Handles kMsgSetupWindowMenu, kMsgWindowMenuCommand and kMsgGetWindowObject, and answers 0 to others.
    LRESULT AnswerFrameworkMessage(uint32_t message, WPARAM wParam);

private:
    static constexpr int32_t kSmallestSide = 75;

    void ReportRect();
    void MoveBackTo(const IntRect& before, const IntPoint& place);

    IntPoint displacedFrom{}, displacedTo{}; // for lack of room on the screen
};
