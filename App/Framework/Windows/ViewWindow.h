#pragma once

#include "App/Commands/CommandTarget.h"
#include "App/Commands/CommandWindow.h"
#include "App/Commands/State/MovePageCommand.h"
#include "App/Framework/Windows/ScrollDocWindow.h"
#include "Platform/Gdi/Printing.h"

#include <functional>

class Art;
class ArtList;
class Artwork;
class BaseObject;
class CCDict;
class CommandProcessor;
class DocumentWindow;
class GfxPort;
class PaintAttributeTable;
class Point2D;
class Scene3D;
class ViewHandlerAdapter;
class ViewMapping;

enum ViewDrawMode {
    kSequenceDrawMode = 2, // a sequence is being set up
    kNormalDrawMode = 4,
};

// The window of a document or of an object: a page on a pasteboard, at one of seventeen zoom steps, with the commands
// that can be undone in it.
//
// Page coordinates are points around the middle of the pasteboard. In content coordinates a margin surrounds the
// pasteboard, wide enough to keep it in the middle of the view.
class ViewWindow : public ScrollDocWindow, public CommandWindow, public PageOwner {
public:
    static constexpr int kSmallestZoom = 0, kActualSize = 8, kLargestZoom = 16;

    ViewWindow(Application* owner, WindowKindCode kindCode);
    ~ViewWindow() override;

    WindowKindCode GetKind() const override { return kViewWindowKind; }
    void SetTitle(const std::string& name) override; // the caption shows the zoom behind it
    std::string GetTitle() const override { return documentName; }
    void SetTitleFromName() { SetTitle(documentName); }
    void Show() override;
    bool OnSize(int32_t width, int32_t height) override;
    bool TakeFocus() override;
    bool LoseFocus() override;
    bool CanClose() override { return true; }
    bool CanSaveAs() override { return true; }

    // --- Saving (ViewWindowSaving.cpp)
    bool IsDirty() override;
    bool SaveAs() override;
    int AskSaveChanges() override;

    // --- Commands

    int DoCommand(Command* command) override;
    void CommandDone(Command& command) override { ScrollDocWindow::CommandDone(command); }
    Scene3D* GetEditedScene() override;
    Artwork* GetEditedArtwork() override;
    CommandTarget GetCommandTarget(); // whichever of the two it has
    void ClearUndo() override;
    int TrimUndo() override;
    bool CanUndo() override;
    bool CanRedo();

    // --- The view

    bool CreateViewContents(WindowHandle view) override;
    bool PrepareView() override;
    void UpdatePortGeometry() override;
    void FlushView() override;
    void ExposeScrolledStrips(int32_t dx, int32_t dy, bool updateNow) override;
    void ViewOptionChanged(int32_t option) override;
    int32_t ContentWidth() const override;
    int32_t ContentHeight() const override;
    uint16_t ScrollWidth() const override;
    uint16_t ScrollHeight() const override;
    uint16_t LineStepX() const override { return kLineStep; }
    uint16_t LineStepY() const override { return kLineStep; }
    IntRect GetContentRect() const; // the pasteboard
    IntPoint CenterPoint() const;   // of what is visible
    virtual void SetDrawMode(int mode);
    void RefreshMarked();

    // --- Zooming (ViewWindowZoom.cpp). The tools are given the press, and make no command.

    float ZoomFactor() const;
    virtual void ComputeMargins();
    virtual void FitToWindow(); // after a change of zoom or layout
    Command* ZoomIn(const IntPoint& point);
    Command* ZoomOut(const IntPoint& point);
    Command* HandTool(const IntPoint& point);
    void ZoomActual(bool keepCentre);
    void ZoomToFit();
    IntRect TrackRubberBand(const IntPoint& start); // until the release; it scrolls at the edges

    // --- The page (ViewWindowPage.cpp); rectangles in content coordinates

    IntRect GetPageRect() const override;
    IntRect GetPrintRect() const;
    virtual void UpdatePageFromPrinter();
    // The caller's context for the chosen printer, from CreateDCA or CreateICA; null when there is none.
    DeviceContext OpenPrinter(decltype(CreateDCA)* create) const;
    void PageSetup() override;                                                // App/Document/Printing
    void FollowPrinter();                                                     // the same
    PageRects GetPageRects() const override { return {pageRect, printRect}; } // these two as PageRects has them
    void SetPageRects(const PageRects& rects) override;
    void InvalidatePageArea() override;
    void DrawPageFrame(const IntRect& rect); // the margins; this and the next within a phase of the port
    void DrawPageMarks(const IntRect& rect);
    Command* TrackPagePlacement(const IntPoint& point);

    // --- Tools (ViewWindowTools.cpp)

    // The tool that stands in for `tool` while those keys are held, or 0.
    virtual int32_t ToolCursor(int32_t tool, int32_t x, int32_t y, uint16_t modifiers);
    int32_t UpdateTemporaryTool(int32_t x, int32_t y, uint16_t modifiers) override;
    void ToggleSelectionTool();

    // --- What it shows

    virtual DocumentWindow* GetDocument() = 0; // itself, or the one that its object belongs to
    virtual Scene3D* GetScene() = 0;
    virtual Artwork* GetArtwork() = 0;
    virtual ArtList* GetArtList(); // the children of that, or what a document has rendered; may be null
    virtual PaintAttributeTable* GetArtworkAttributes() = 0;
    virtual CCDict* GetColorDictionary() = 0;
    virtual ViewHandlerAdapter* GetViewHandlers() { return nullptr; }

    // Of object windows
    static constexpr int kMappingWindowType = 4;
    virtual const BaseObject* ShownObject() const { return nullptr; }
    // As that leaves the document. A window that answers false has nothing to lose, and is to close.
    virtual bool OutlivesObject() { return false; }
    virtual int WindowType() const { return 0; }
    virtual std::string ObjectName() const { return {}; } // also of an object that it is yet to make
    virtual bool IsEditingText() const { return false; }
    virtual bool TakesDrops() const { return true; }
    virtual void RegisterTextArt(Art& /*art*/) {} // the texts in it can be edited in this window from now on
    virtual void UpdateTitle() {}                 // after that of its document has changed
    virtual void Fill() {}                        // a mapping window takes in the selected surface again

    // --- What documents and objects each do in their own way

    virtual void CenterView(int mode) = 0;
    virtual int DrawHighlight(const IntRect& rect) = 0;
    virtual void ObjectChanged(Command& command) = 0;
    virtual void DocumentSetup() = 0;
    virtual void Revert() = 0;
    virtual Command* Import() = 0;
    virtual Command* Export() = 0;
    virtual Command* NewDuplicateCommand() = 0;
    virtual Command* NewTransformAgainCommand() = 0;
    virtual Command* NewGroupCommand() = 0;
    virtual Command* NewUngroupCommand() = 0;
    virtual Command* NewArrangeCommand26() = 0;
    virtual Command* NewArrangeCommand27() = 0;
    virtual Command* ScaleToolDown(const IntPoint& point) = 0;
    virtual Command* ScaleDrag(const IntPoint& point) = 0;
    virtual Command* RotateToolDown(const IntPoint& point) = 0;
    virtual Command* RotateDrag(const IntPoint& point) = 0;
    virtual bool GetSelectionRect(IntRect& rect) = 0;
    virtual void DrawSelectionMarks(bool alsoSelectedParts) = 0; // artwork then also shows their outlines
    virtual int DrawObjectsInRect(const IntRect& rect, uint32_t drawFlags) = 0; // of ViewDrawFlag; erases it first
    virtual int HitArt(const Point2D& /*pagePoint*/, BaseObject*& /*hit*/) { return 0; }

    std::string documentName;
    int zoomIndex = kActualSize;
    int32_t pasteboardWidth = 1296; // points
    int32_t pasteboardHeight = 1296;
    int32_t hMargin = kSmallestMargin; // pixels
    int32_t vMargin = kSmallestMargin;
    // In points, with y growing downwards, unlike that of artwork. A letter until the printer says otherwise.
    IntRect pageRect{-306, -396, 306, 396};
    IntRect printRect{-276, -366, 276, 366};
    PageRects newPage; // as a new window has it
    float hScale = 1;
    float vScale = 1;
    int drawMode = kNormalDrawMode;
    int32_t clickCount = 0; // for the double clicks of tools
    uint32_t clickTime = 0;
    IntPoint clickPoint;
    FourCharCode exportType = kFileTypeText; // that was chosen last

    ViewMapping* viewMapping = nullptr; // the subclass's, on `viewPort`
    std::unique_ptr<GfxPort> gfxPort;
    std::unique_ptr<CommandProcessor> commandProcessor;
    static inline bool areBeingArranged = false; // tiled or cascaded: each keeps its middle

protected:
    int AskInFront(uint16_t templateId); // the alert, with the window's title; answers the button

private:
    void KeepMiddle(const std::function<void()>& resize);

    bool wasMaximized = false;
    static constexpr uint16_t kLineStep = 16;
    static constexpr int32_t kSmallestMargin = 200;

    void CentreOn(const IntPoint& point); // of the pasteboard, in pixels
    void CentrePasteboard();
    void SetZoom(int index);
    int LargestZoomThat(const std::function<bool(double zoom)>& fits) const;
    void ZoomAround(const IntPoint& point, int newIndex);
    void ZoomToRect(const IntRect& rect);
    int16_t ScrollByLines(WindowHandle bar, int32_t distance, int32_t lineStep);
    IntRect PageToContent(const IntRect& rect) const;
    void ShowDefaultItemOfBar(bool show);
};

ViewWindow* AsViewWindow(Window* window); // null unless it is the window of a document or of an object
