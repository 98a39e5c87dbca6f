/*
 * Fills the tables through which a plug-in's view type asks about the window that it draws, its
 * artwork and its scene. Each entry wraps a small function that takes the view's adapter and reads
 * the answer from its window, or from the adapter itself for the type's data, activity and
 * tracking. Nothing is cached here, so the answers follow the window's present state. Questions
 * about the camera have an answer only in document windows.
 */
#include "App/Art/Artwork.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "App/Geometry/Selection.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/PlugIn/Suites/Slot.h"
#include "App/PlugIn/Views/ViewHandlerAdapter.h"
#include "App/PlugIn/Views/ViewSuites.h"
#include "App/Scene/Objects/Scene3D.h"

namespace {

using View = ViewHandlerAdapter;

// The margin counts on both sides: content 600 wide with a margin of 50 gives 700. The rectangle
// starts at 0, 0, so the content itself begins at the margins.
IntRect PasteboardWithMargins(const ViewWindow& window)
{
    return {0, 0, window.ContentWidth() + 2 * window.hMargin, window.ContentHeight() + 2 * window.vMargin};
}

// Null in an object window.
CameraMapping* CameraMappingOf(const ViewWindow& window)
{
    // The resource id is tested first, because the cast is meant only for a document window's
    // mapping.
    return window.GetResourceId() == kDocumentWindowId ? static_cast<CameraMapping*>(window.viewMapping) : nullptr;
}

// C++ requires these initializers to stay in the order in which the structure declares its fields.
// CurrentEntry can be null, so IsTracking asks first whether the current type is active.
const ZVWindowQueries kWindowQueries = {
    .GetClientRect = Slot([](View& view, IntRect& rect) { rect = view.GetWindow().GetClientRect(); }),
    .GetViewRect = Slot([](View& view, IntRect& rect) { rect = view.GetWindow().GetContentRect(); }),
    .GetPageRect = Slot([](View& view, IntRect& rect) { rect = PasteboardWithMargins(view.GetWindow()); }),
    .GetZoom = Slot([](View& view) { return view.GetWindow().ZoomFactor(); }),
    .GetWindowHandle = Slot([](View& view) { return view.GetWindow().handle; }),
    .GetPortDC = Slot([](View& view) { return view.GetWindow().viewPort->Context(); }),
    .GetScrollOffset = Slot([](View& view, IntPoint& offset) {
        offset = {view.GetWindow().scrollX, view.GetWindow().scrollY};
    }),
    .SetPortOrigin =
        Slot([](View& view, const IntPoint& origin) { view.GetWindow().viewPort->SetOrigin(origin.x, origin.y); }),
    .GetTypeData = Slot([](View& view) { return view.CurrentEntry() ? view.CurrentEntry()->typeData : nullptr; }),
    .SetTypeData = Slot([](View& view, void* data) {
        // Without a current entry the pointer is dropped, and GetTypeData answers null.
        if (View::Entry* const entry = view.CurrentEntry())
            entry->typeData = data;
    }),
    .GetScaleX = Slot<1>([](View& view) { return view.GetWindow().hScale; }),
    .GetScaleY = Slot<1>([](View& view) { return view.GetWindow().vScale; }),
    .IsActive = Slot([](View& view) { return view.IsCurrentActive(); }),
    .InvalidateView = Slot([](View& view) { view.GetWindow().viewPort->InvalidateAll(); }),
    .InvalidateRect = Slot([](View& view, const IntRect& rect) { view.GetWindow().viewPort->InvalidateContent(rect); }),
    .InvalidateSelection = Slot([](View& view, const Selection& selection) { view.InvalidateSelection(&selection); }),
    .GetSelectionRect =
        Slot([](View& view, const Selection& selection, IntRect& rect) { rect = view.GetSelectionRect(&selection); }),
    .IsTracking = Slot([](View& view) { return view.IsCurrentActive() && view.CurrentEntry()->isTracking; }),
    .GetPictureShift = Slot([](View& view, Point2D& shift) { shift = view.PictureShift(); }),
};

const ZVArtworkQueries kArtworkQueries = {
    .GetShownArt = Slot([](View& view, ZVObject*& art) { art = ToFace(view.GetWindow().GetArtwork()); }),
    .GetArtRect = Slot([](View& view, const Art& art, IntRect& rect) {
        // Measured through the window's mapping, so the result holds only until that changes.
        rect = art.GetDeviceBounds(*view.GetWindow().viewMapping, false, nullptr);
    }),
};

const ZVSceneQueries kSceneQueries = {
    .GetCamera = Slot([](View& view, ZVCamera*& camera) {
        const CameraMapping* const mapping = CameraMappingOf(view.GetWindow());
        // An object window has no camera and answers null, so a plug-in has to test for it.
        camera = mapping ? ToFace(&mapping->camera) : nullptr;
    }),
    .GetScene = Slot([](View& view, ZVObject*& scene) { scene = ToFace(view.GetWindow().GetScene()); }),
    .GetObjectScreenRect = Slot([](View& view, const Object3D& object, IntRect& rect) {
        // In an object window the caller's rectangle stays as it was.
        if (const CameraMapping* const mapping = CameraMappingOf(view.GetWindow()))
            rect = object.GetScreenRect(*mapping, false);
    }),
};

} // namespace

// The tables are matched by position, so their order must be that of the suite's fields.
const ZVViewTypeSuite kZVViewType = {&kWindowQueries, &kArtworkQueries, &kSceneQueries};
