/*
 * Draws the scene, its selection marks and single areas of it, and finds what lies under a point.
 * DrawArea erases the area and hands each child to an AreaDrawer, which skips what is hidden or
 * outside and copies the progress to the screen from time to time. Drawing stops at the first
 * failure, whose code is the answer.
 */
#include "App/Art/UserInterface.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/Geometry/View/DrawingPortBase.h"
#include "App/Scene/Objects/Scene3D.h"
#include "App/Scene/ScenePreferences.h"
#include "Platform/Kernel/Clock.h"

#include <optional>

namespace {

constexpr uint32_t kTicksBetweenShowings = 30;

// Draws the objects that meet an area. When that takes long, the screen shows now and then how far it has come.
class AreaDrawer {
public:
    AreaDrawer(CameraMapping& view, const IntRect& area, uint32_t drawFlags)
        : view(view),
          area(area),
          drawFlags(drawFlags)
    {
    }

    int DrawTopLevel(Object3D& object)
    {
        // A top-level group is opened by one level, so that its children are skipped one by one
        // and progress can show between them. Groups further down are drawn whole.
        const GGroup* const group = AsGroup(&object);
        if (!group)
            return Draw(object);
        return FirstAnswer(group->children, [this](Object3D& child) { return Draw(child); });
    }

private:
    int Draw(Object3D& object)
    {
        if (object.IsHidden())
            return 0;
        // Comes before this object is drawn, so it shows only finished ones. What is drawn after
        // the last showing is left to the caller to show.
        ShowWhenDue();
        userInterface->SpinBusyCursor();
        const IntRect rect = object.GetScreenRect(view, false);
        if (!IntRectOverlaps(rect, area))
            return 0;
        unshown = unshown ? IntRectUnion(*unshown, rect) : rect;
        return object.DrawInView(view, drawFlags);
    }

    void ShowWhenDue()
    {
        // With the last showing at tick 100, tick 130 is still too early and 131 is due.
        if (!unshown || TickCount() - lastShown <= kTicksBetweenShowings)
            return;
        DrawingPortBase* const port = view.Port();
        IntRect shown;
        if (port && port->BetaBuffer() && !port->showMarksInViewType && IntRectIntersect(*unshown, area, shown)) {
            port->CopyAlphaToBeta(shown);
            port->CopyBetaToScreen(shown);
        }
        // Starts afresh even if nothing was copied, so the next try waits for new drawing and the
        // full interval.
        unshown.reset();
        lastShown = TickCount();
    }

    CameraMapping& view;
    const IntRect area;
    const uint32_t drawFlags;
    std::optional<IntRect> unshown;
    uint32_t lastShown = TickCount();
};

} // namespace

int Scene3D::DrawInView(CameraMapping& view, uint32_t drawFlags)
{
    return DrawChildren(view, drawFlags);
}

int Scene3D::DrawSelection(CameraMapping& view)
{
    return IsSelected() ? DrawSelectionOfChildren(view) : 0;
}

bool Scene3D::HitTest(CameraMapping& view, const Point2D& point, BaseObject** hit, Vector3& hitPoint)
{
    // Cleared first, so that a miss leaves null.
    if (hit)
        *hit = nullptr;
    const IntPoint pixel = view.PageToDevice(point);
    return FirstAnswer(children, [&](Object3D& child) {
        // The rectangle is a quick test that spares the exact one for most children. The first
        // child in the list that is hit wins.
        return child.GetScreenRect(view, false).Contains(pixel) && child.HitTest(view, point, hit, hitPoint);
    });
}

int Scene3D::DrawArea(CameraMapping& view, const IntRect& area, uint32_t drawFlags)
{
    if (DrawingPortBase* const port = view.Port()) {
        port->SetDrawMode(kPenPaints);
        port->EraseRect(area);
    }
    const BusyCursorGuard busy;
    AreaDrawer drawer(view, area, scenePreferences->DrawsMappedArt() ? drawFlags | kDrawMappedArt : drawFlags);
    return FirstAnswer(children, [&](Object3D& child) { return drawer.DrawTopLevel(child); });
}

void Scene3D::RedrawRect(CameraMapping& view, const IntRect* rect)
{
    // A view type that shows the marks itself decides which there are.
    if (DrawingPortBase* const port = view.Port())
        port->ShowMarks(rect, [&] {
            // Holds only while the marks are drawn.
            const InnerPatchLinesOff plainPatches;
            DrawSelection(view);
        });
}
