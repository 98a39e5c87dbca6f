#pragma once

#include "App/Framework/Drawing/DrawingPort.h"
#include "App/Framework/Windows/Window.h"

#include <memory>

class Dialog;
struct PRINTDLG;

inline constexpr char kViewClassName[] = "ZentuVertiscapeViewClass";

// A window in the main frame whose view scrolls over a larger content, with scroll bars, a grow box, an info box left
// of the horizontal bar and perhaps a bar along the top.
//
// Content coordinates are pixels of all that can be scrolled to; the view's top left lies at (scrollX, scrollY).
class ScrollDocWindow : public Window {
public:
    ScrollDocWindow(Application* owner, WindowKindCode kindCode);
    ~ScrollDocWindow() override;

    bool Create(WindowHandle parent = nullptr) override;
    bool OnCreate() override;
    LRESULT WindowProc(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam) override;
    void Paint(const IntRect& update, PaintRecord& paint) override;
    void Show() override;
    void Zoom() override;
    void Select() override;
    bool TakeFocus() override;
    bool LoseFocus() override;
    void OnActivate() override;
    void OnDeactivate() override {}
    bool SetViewOption(int32_t option) override;
    bool OnSize(int32_t width, int32_t height) override;
    void MouseDown(const EventRecord& event) override;
    void KeyDown(const EventRecord& event) override { ViewKeyDown(event); }
    IntRect GetClientRect() const override; // what the view shows of the content

    // --- The view, which subclasses fill

    virtual bool CreateViewContents(WindowHandle /*view*/) { return false; } // makes `viewPort`
    virtual bool PrepareView() { return false; }
    virtual void UpdatePortGeometry() {}
    virtual void DrawContents(const IntRect& /*rect*/, PaintRecord* /*paint*/) {}
    virtual void FlushView() {}
    virtual void ViewMouseDown(const EventRecord& /*event*/) {} // in content coordinates
    virtual void ViewKeyDown(const EventRecord& /*event*/) {}
    virtual void ViewSizeChanged(int32_t /*width*/, int32_t /*height*/) {}
    virtual void ViewOptionChanged(int32_t /*option*/) {}
    virtual int32_t CanUseTool(int32_t /*tool*/) { return 0; } // the index of its name; 0 when it can't
    // The tool that the held keys give for now, or 0; it becomes the current one.
    virtual int32_t UpdateTemporaryTool(int32_t /*x*/, int32_t /*y*/, uint16_t /*modifiers*/) { return 0; }
    virtual int32_t ContentWidth() const { return 0; }
    virtual int32_t ContentHeight() const { return 0; }
    virtual IntRect GetPageRect() const { return {0, 0, ContentWidth(), ContentHeight()}; }
    virtual IntRect GetViewRect() const;                        // with its top left at (0, 0)
    virtual IntPoint ScreenToView(const IntPoint& point) const; // to content coordinates
    virtual IntPoint ViewToScreen(const IntPoint& point) const;

    // --- Scrolling (ScrollDocWindowScrolling.cpp)

    virtual void Layout();
    virtual void SetScrollRanges();
    virtual void SetScrollPositions();
    virtual void UpdateScrollBars();
    // By `delta` pixels, as far as the bar goes. Answers how far the picture has moved, which is the other way.
    virtual int32_t ScrollTo(WindowHandle bar, int16_t delta, bool updateNow);
    // A step toward each edge that the point is near, drawn with those flags. Answers the number of them.
    virtual int AutoScroll(int32_t x, int32_t y, bool flagA, bool flagB);
    virtual void ExposeScrolledStrips(int32_t /*dx*/, int32_t /*dy*/, bool /*updateNow*/) {}
    virtual uint16_t ScrollWidth() const { return 0; }
    virtual uint16_t ScrollHeight() const { return 0; }
    virtual uint16_t LineStepX() const { return 0; }
    virtual uint16_t LineStepY() const { return 0; }
    virtual uint16_t PageStepX() const;
    virtual uint16_t PageStepY() const;

    // --- Around the view

    virtual Dialog* CreateViewBar() { return nullptr; } // yet to be created; the subclass keeps and deletes it
    virtual Dialog* GetViewBar() const { return nullptr; }
    virtual int32_t InfoBoxWidth() const { return 0; }
    virtual IntRect GetInfoRect() const;
    virtual void DrawInfo(PaintRecord* /*paint*/) {}
    virtual void RedrawInfo() { DrawInfo(nullptr); }
    virtual void ShowPopupMenu(const IntPoint& point, uint16_t modifiers); // above the info box
    virtual bool BuildPopupMenu(Menu& /*menu*/, bool /*flag*/) { return false; }
    virtual void DoPopupItem(int16_t /*id*/) {}

    std::unique_ptr<DrawingPort> viewPort;
    std::unique_ptr<DrawingPort> infoPort;
    WindowHandle viewHandle = nullptr;
    WindowHandle infoHandle = nullptr;
    WindowHandle growHandle = nullptr;
    WindowHandle hBarHandle = nullptr;
    WindowHandle vBarHandle = nullptr;
    std::unique_ptr<PRINTDLG> printSetup; // null without a printer; its blocks and context are the window's
    int16_t scrollX = 0;
    int16_t scrollY = 0;
    bool drawFlagA = true; // for the drawing of subclasses
    bool drawFlagB = true;

protected:
    void NoteViewChange(); // runs a ViewChangeNotice

private:
    bool CreateChildren();
    bool CreateBar();
    void ReadDefaultPrinter();
    void OnMdiActivate(WindowHandle activated);
    void OnScrollBar(WindowHandle bar, int32_t code, int32_t position);
    void Detach();
    void ScrollViewBy(int32_t dx, int32_t dy, bool updateNow);
    void ScrollPixels(int32_t dx, int32_t dy);

    uintptr_t caretTimer = 0;
};

inline ScrollDocWindow* currentViewWindow = nullptr; // the one last activated
inline WindowHandle currentViewHandle = nullptr;     // the view that last had the keyboard
