/*
 * Keeps one window's picture on the screen: activation makes the worlds, commands note what has
 * become stale, and the next paint makes it good. CommandDone sets dirty flags and invalidates
 * areas, but exchanges the marks of a changed selection at once. Draw brings the worlds to the
 * port's place, runs the render procedure if the scene is dirty, paints artwork and frame, and has
 * the marks inverted last. That order counts, because marks are combined with the pixels already
 * there. Without both worlds Draw paints nothing and still answers true.
 */
#include "App/PlugIn/Views/ViewTypeHandler.h"

#include "App/Art/Command.h"
#include "App/Art/Groups/TightDrawing.h"
#include "App/Art/SavedGState.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Dialogs/Progress.h"
#include "App/Framework/Services/PixelGeometry.h"
#include "App/Geometry/CountedSelection.h"
#include "App/PlugIn/Suites/Faces.h"
#include "App/PlugIn/Views/WorldDrawing.h"
#include "App/System/ScopedValue.h"
#include "Resources/StringIds.h"

#include <algorithm>
#include <utility>

// Black and white, and all white. A window that has no size yet gets one of a pixel.
static std::unique_ptr<OffscreenBitmap> NewWorld(int32_t width, int32_t height)
{
    // Clamped before the cast, which would turn a length of 40000 into -25536; as it is, such a
    // side becomes 32767.
    const auto side = [](int32_t length) { return static_cast<int16_t>(std::clamp<int32_t>(length, 1, INT16_MAX)); };
    std::unique_ptr<OffscreenBitmap> world(NewOffscreenBitmap(1, side(width), side(height), true, kDeviceBitmap));
    if (world)
        world->Clear();
    return world;
}

// The window is bound before the document and the port, which are read from it, so the members
// must stay declared in this order.
ViewTypeHandler::ViewTypeHandler(ViewHandlerAdapter& view)
    : view(view),
      window(view.GetWindow()),
      document(window.GetResourceId() == kDocumentWindowId ? window.GetDocument() : nullptr),
      port(*window.viewPort)
{
}

// --- The worlds

bool ViewTypeHandler::Activate()
{
    const IntRect client = window.GetClientRect();
    spareWorld = NewWorld(WidthOf(client), HeightOf(client));
    marksWorld = NewWorld(WidthOf(client), HeightOf(client));
    if (!spareWorld || !marksWorld)
        return false;
    // Neither scene nor marks count as present yet, so the first Draw renders, paints and marks
    // the whole view.
    port.InvalidateAll();
    sceneDirty = marksDirty = true;
    return true;
}

void ViewTypeHandler::Deactivate()
{
    if (document)
        document->FreeArtwork();
    reducedPictures.Clear();
    spareWorld.reset();
    marksWorld.reset();
    sceneDirty = false;
}

bool ViewTypeHandler::Resize(int32_t width, int32_t height)
{
    if (!spareWorld || !marksWorld)
        return false;
    // The new pair takes over only when both worlds exist; a failure leaves the old pair in use.
    World spare = NewWorld(width, height), marks = NewWorld(width, height);
    if (!spare || !marks)
        return false;
    // The marks must be copied out before the old world is replaced below.
    CarryOver(*marks);
    spareWorld = std::move(spare);
    marksWorld = std::move(marks);
    Invalidate(); // also for a larger view, whose new part may have marks
    return true;
}

// Marks stay at their place in the content, as do the pixels of a view that scrolls.
void ViewTypeHandler::CarryOver(OffscreenBitmap& newMarks)
{
    IntRect kept;
    // Comes before the early return, so that the new world has the port's origin even if nothing
    // is carried over; the intersection below needs it too.
    PutIntoPort(newMarks);
    if (window.IsEditingText() || !IntRectIntersect(marksWorld->GetUpdateRect(), newMarks.GetRect(), kept))
        return;
    // A view 400 high that scrolls from 0 to 100 keeps the marks between 100 and 400. The strip
    // from 400 to 500 stays outside the update rectangle until it is drawn.
    marksWorld->BlitToMap(newMarks, kBlitCopy, &kept, &kept);
    newMarks.SetUpdateRect(kept);
}

void ViewTypeHandler::PutIntoPort(OffscreenBitmap& world)
{
    world.SetOrigin(static_cast<int16_t>(port.PortRect().left), static_cast<int16_t>(port.PortRect().top));
}

// A port of another size needs new worlds; one that has only moved keeps them, and the marks move
// by way of the spare world. Either way the marks are dirty afterwards, since newly visible parts
// have none yet.
bool ViewTypeHandler::FollowPort()
{
    if (!spareWorld || !marksWorld)
        return false;
    const IntRect& visible = port.PortRect();
    if (marksWorld->GetRect() == visible || visible.IsEmpty())
        return true;
    if (marksWorld->GetSize() != IntPoint{WidthOf(visible), HeightOf(visible)}) {
        Resize(WidthOf(visible), HeightOf(visible));
    } else {
        spareWorld->Clear();
        // Emptied here because CarryOver leaves the rectangle alone when it has nothing to copy.
        spareWorld->SetUpdateRect({});
        CarryOver(*spareWorld);
        std::swap(spareWorld, marksWorld);
    }
    // Both need the new origin, as ExchangeMarks swaps them and copies between them by content
    // coordinates. After a resize the spare world has not been placed yet; after a scroll it is
    // the former marks world, still at the old place.
    PutIntoPort(*spareWorld);
    PutIntoPort(*marksWorld);
    Invalidate();
    return true;
}

IntRect ViewTypeHandler::VisiblePart(const IntRect& rect) const
{
    IntRect visible;
    IntRectIntersect(rect, port.PortRect(), visible);
    return visible;
}

void ViewTypeHandler::Show(OffscreenBitmap& world, BlitMode mode, const IntRect& rect)
{
    const IntRect visible = VisiblePart(rect);
    if (visible.IsEmpty())
        return;
    // A draw target takes the pixels instead of the window. Source and destination share one
    // rectangle, because both are in content coordinates.
    if (OffscreenBitmap* const target = port.GetDrawTarget()) {
        world.BlitToMap(*target, mode, &visible, &visible);
    } else {
        const OnScreen open(port);
        port.DrawOffscreen(world, mode, &visible, &visible);
    }
}

// --- The picture

bool ViewTypeHandler::Draw(const IntRect& rect)
{
    if (!FollowPort())
        return true;
    if (isRendering) { // from under one of the render's dialogs; the artwork is only half there
        port.EraseRect(rect);
        DrawFrame(rect);
        // Tells the Render under way that its window was erased; it invalidates the window when
        // the procedure returns.
        marksDirty = true;
        return true;
    }

    // A failed render does not stop the paint: the window still gets its contents, frame and
    // marks, and only then is a document's view type applied again.
    const bool isRendered = !sceneDirty || Render(rect);
    if (!PaintWindow(rect))
        return false;
    DrawFrame(rect);
    Present(rect, false);
    if (!isRendered && document)
        document->ReapplyViewType();
    return true;
}

bool ViewTypeHandler::Render(const IntRect& rect)
{
    // Cleared before the procedure runs, so that whatever sets them meanwhile is noticed: a scene
    // that changes during the render is still dirty for the next paint.
    sceneDirty = marksDirty = false;
    if (document)
        reducedPictures.Clear(); // all will be new
    plugInProgressSwitch = true;
    // Both guards last until the return: dialogs can come up while the port has no phase open, and
    // a Draw that they cause takes the short way for a render in progress.
    const SuspendedDrawing suspended(port);
    const ScopedValue rendering(isRendering, true);
    const bool isRendered = !renderProc || renderProc(ToFace(&view), ToFace(&rect));
    // Reads whether the marks were made dirty meanwhile and, in the same step, makes them dirty in
    // any case, so that Present draws them anew over the new picture.
    if (const bool wasErasedMeanwhile = std::exchange(marksDirty, true); wasErasedMeanwhile)
        port.InvalidateWindow();
    return isRendered;
}

// While an object window's selection is being dragged it is no part of the picture.
bool ViewTypeHandler::PaintWindow(const IntRect& rect)
{
    if (!window.gfxPort)
        return true;
    ArtList unselected;
    ArtList* art = window.GetArtList();
    // Gets the window's whole list, before the selected objects are left out below.
    if (art)
        reducedPictures.Follow(*art);
    if (art && !document && !window.drawFlagB) {
        if (art->CopyUnselectedInto(unselected, false) != 0)
            return false;
        art = &unselected;
    }

    // Restores the clip and the matrix on return, so that neither reaches the next drawing.
    const SavedGState saved(*window.gfxPort);
    window.gfxPort->ClipRect(rect);
    window.gfxPort->SetMatrix(window.viewMapping->GetMatrix());
    port.EraseRect(rect);
    if (art)
        PaintArt(*art, rect);
    return true;
}

void ViewTypeHandler::PaintArt(ArtList& art, const IntRect& rect)
{
    // A plug-in's picture comes without attributes of its own.
    PaintAttributeTable* const own = window.GetArtworkAttributes();
    PaintAttributeTable& attributes = own ? *own : *window.GetScene()->attributeTable;
    BusyTickerStartUntimed(this);
    if (preDrawFeedback)
        preDrawFeedback();
    const bool isOfFaces = document && document->IsViewType(kViewNameVector);
    ViewMapping* const mapping = window.viewMapping;
    const float scale = mapping->GetMatrix().m[0];
    // The size of a screen pixel in page units: at a scale of 2 it is 0.5.
    const ScopedValue pixelSize(window.gfxPort->pixelSize, 1 / scale);
    const ScopedValue reduces(paintedPictures, &reducedPictures);
    const Rect2D area(mapping->DeviceToPage({rect.left, rect.bottom}), mapping->DeviceToPage({rect.right, rect.top}));
    const int answer = isOfFaces
                           ? TightDrawing(*window.gfxPort, attributes, mapping->GetMatrix(), area, mapping).Draw(art)
                           : art.DrawAll(*window.gfxPort, attributes, mapping);
    // A picture broken off halfway is incomplete, so everything is invalidated for a later paint.
    // This does not count as a failure.
    if (answer == kDrawingInterrupted)
        port.InvalidateAll();
    BusyTickerStop();
}

void ViewTypeHandler::DrawFrame(const IntRect& rect)
{
    window.DrawPageFrame(rect);
    window.DrawPageMarks(rect);
    if (document && preferences.viewOption)
        document->DrawAxes(rect, HasGrayAxes());
}

// WorldDrawing gives the world the port's origin and leaves it without a clip, so the caller's
// origin and clip are saved first. The inner block ends that guard before they are put back;
// otherwise its destructor would clear the clip again.
void ViewTypeHandler::DrawFrameInto(OffscreenBitmap& world)
{
    const IntPoint origin = world.GetOrigin();
    const IntRect clip = world.GetClipRect(), client = window.GetClientRect();
    {
        const WorldDrawing into(port, world, client);
        DrawFrame(client);
    }
    world.SetOrigin(static_cast<int16_t>(origin.x), static_cast<int16_t>(origin.y));
    world.SetClipRect(clip);
}

bool ViewTypeHandler::ChangesWholeView(const Command& command)
{
    return command.TestFlags(kCmdRedrawView | kCmdDocumentChanged);
}

void ViewTypeHandler::CommandDone(const Command& command)
{
    // Only what has come into view is painted, unless the rest may be unlike the picture: it is erased while the scene
    // is rendered, and windows of objects leave out what is dragged, and show what does not scroll.
    if (document && !isRendering && command.TestFlags(kCmdScrolled))
        return;

    constexpr uint32_t kChangesBefore = kCmdObjectsChanged | kCmdTransformed | kCmdMaterialsChanged;
    constexpr uint32_t kChangesAfter = kChangesBefore | kCmdMappingChanged;
    constexpr uint32_t kChangesAll = kCmdDocumentChanged | kCmdLightsChanged;

    // Only noted here; the render itself waits for the next Draw.
    sceneDirty |= command.TestFlags(kChangesAfter | kChangesAll);
    if (command.SelectionChanged())
        RefreshMarks();
    marksDirty |= command.TestFlags(kCmdRedrawView);

    // A scene is rendered as a whole: fitted curves and enlarged pixels also change beside the objects that did.
    if (command.TestFlags(kChangesAll | kCmdRedrawView) || (document && sceneDirty))
        return port.InvalidateAll();
    // A moved object is invalidated where it was and, below, where it is now. Rearranging alone
    // needs only the former place, a changed mapping only the latter.
    if (command.TestFlags(kChangesBefore | kCmdRearranged)) // artwork covers what lies behind it in the tree
        view.InvalidateSelection(command.GetBefore());
    if (command.TestFlags(kChangesAfter))
        view.InvalidateSelection(command.GetAfter());
}

int ViewTypeHandler::HitOutlines(const IntPoint& point, BaseObject*& hit, Vector3& hitPoint)
{
    const Point2D onPage = window.viewMapping->DeviceToPage(point);
    hit = nullptr;
    return document ? document->HitScene(onPage, &hit, hitPoint) : window.HitArt(onPage, hit);
}
