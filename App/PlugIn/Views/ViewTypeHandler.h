#pragma once

#include "App/Art/Picture/ReducedPictures.h"
#include "App/Framework/Drawing/DrawingPort.h"
#include "App/PlugIn/Views/ViewHandlerAdapter.h"

class ArtList;
class DocumentWindow;

// What drawing answers when the user has broken it off.
constexpr int kDrawingInterrupted = 101;

// The default viewer of one window. It paints the window's artwork, which a render procedure may make first, and
// inverts the screen wherever the selection has a mark. A black and white world remembers those places, so that the
// marks can change without the artwork being painted again.
//
// Points and rectangles are in content coordinates. False is a failure.
class ViewTypeHandler : public Allocated {
public:
    explicit ViewTypeHandler(ViewHandlerAdapter& view);
    virtual ~ViewTypeHandler() = default;

    // --- The worlds exist while the type is active
    bool Activate();
    void Deactivate(); // a document's artwork goes too
    bool Resize(int32_t width, int32_t height);

    // --- The picture
    virtual bool Draw(const IntRect& rect);
    virtual void CommandDone(const Command& command);
    virtual int HitTest(const IntPoint& /*point*/, BaseObject*& /*hit*/, Vector3& /*hitPoint*/) { return 0; }
    void DrawFrameInto(OffscreenBitmap& world); // for what is visible

    // --- The marks (ViewTypeHandlerMarks.cpp)
    void Present(const IntRect& rect, bool force); // inverts them; `force` draws them anew first
    void RefreshMarks();                           // exchanges those on the screen for the selection's present ones
    virtual void RefreshMarksIn(const IntRect& /*changed*/) { RefreshMarks(); }
    void ClearMarks(); // forgets them; the screen stays

    // --- Drags, whose objects take the place of the marks
    virtual void BeginTracking() {}
    virtual void TrackCommand(const Command& command);
    virtual void EndTracking();

    ZVDrawProc renderProc = nullptr; // runs before a paint when the scene has changed; 0 is a failure
    std::function<void()> preDrawFeedback;
    std::function<void()> postDrawFeedback;
    IntRect feedbackRect; // of the latter

protected:
    using World = std::unique_ptr<OffscreenBitmap>;

    virtual void Invalidate() { marksDirty = true; }
    virtual void CarryOver(OffscreenBitmap& newMarks);
    virtual bool HasGrayAxes() const { return true; } // which a black and white world can't show

    bool FollowPort(); // to its place and size; false without worlds
    IntRect VisiblePart(const IntRect& rect) const;
    void Show(OffscreenBitmap& world, BlitMode mode, const IntRect& rect);
    void DrawFrame(const IntRect& rect); // the margins, the page's marks and the axes
    void DrawDraggedObjects(const Command& command);
    int HitOutlines(const IntPoint& point, BaseObject*& hit, Vector3& hitPoint);
    static bool ChangesWholeView(const Command& command);

    ViewHandlerAdapter& view;
    ViewWindow& window;
    DocumentWindow* const document; // null in an object window
    DrawingPort& port;

    World spareWorld;
    World marksWorld; // white outside its update rectangle
    bool sceneDirty = false;
    bool marksDirty = false;

private:
    bool Render(const IntRect& rect);
    bool PaintWindow(const IntRect& rect);
    void PaintArt(ArtList& art, const IntRect& rect);
    void PutIntoPort(OffscreenBitmap& world);

    void RedrawMarks(const IntRect& area);
    void MarksForCommand(const Command& command);
    void ExchangeMarks(BlitMode mode, const std::function<void()>& drawNewMarks);
    void AddToMarkedArea(const IntRect& area);

    ReducedPictures reducedPictures; // of those in the window
    bool isRendering = false;
};
