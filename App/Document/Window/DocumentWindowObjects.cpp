/*
 * Opens objects for editing and starts new artwork. A press on a surface goes to the extension of
 * its solid, a press on placed artwork to an ObjectWindow. For new artwork the window is opened
 * without an object and is told where in the scene it belongs; TrackArtworkSize supplies its size
 * when the user drags a box.
 */
#include "App/Document/Window/DocumentWindow.h"

#include "App/Commands/Notices.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Drawing/DrawingPort.h"
#include "App/Geometry/Saturate.h"
#include "App/Scene/Objects/EditableDrawing.h"
#include "App/Scene/Surfaces/Surface3D.h"
#include "App/Views/Artwork/ObjectWindow.h"
#include "App/Views/Feedback/PrimitiveFeedback.h"

// Of a window around a view of that size, at no place of its own.
static IntRect WindowRectFor(const IntPoint& viewSize)
{
    constexpr IntPoint kBorders = {16, 41}; // with the caption
    constexpr int32_t kTooSmall = 100, kSmall = 200;
    // The limit is applied to each side after the borders are added: a view of 50 by 300 gives 66
    // and 341, and so a window of 200 by 341.
    const auto side = [](int32_t wanted) { return wanted < kTooSmall ? kSmall : wanted; };
    return {0, 0, side(viewSize.x + kBorders.x), side(viewSize.y + kBorders.y)};
}

void DocumentWindow::OpenObject(BaseObject& object)
{
    if (object.GetTypeCategory() == kCategorySurface3D) {
        Object3D* const solid = static_cast<Surface3D&>(object).owner;
        if (solid && solid->extension)
            solid->extension->Edit(*this, *solid);
    } else if (object.GetType() == kTypeArtGObject && MayEditDrawing(object, DrawingAccess::kPressOnObject)) {
        OpenArtworkWindow(static_cast<Object3D&>(object));
    }
}

void DocumentWindow::OpenArtworkWindow(Object3D& placedArt)
{
    // An open kExtrudeBevelWindow for the same object doesn't count, and a new window is opened in
    // spite of it.
    ViewWindow* const open = owner->FindObjectWindow(&placedArt, Application::kAnyWindowType);
    if (open && open->WindowType() != kExtrudeBevelWindow)
        open->Select();
    else
        ObjectWindow::Open(new ObjectWindow(owner, *this, &placedArt));
}

void DocumentWindow::NewArtworkObject(const IntPoint& anchor, const IntPoint& size)
{
    // The place is worked out before the two commands run, so it goes by the mapping as it was at
    // the press.
    const Vector3 place = DeviceToScene(anchor);
    DoCommand(NewCommand<ViewChangeNotice>());
    DoCommand(NewDeselectCommand());
    ObjectWindow* const window = new ObjectWindow(owner, *this, nullptr);
    if (!ObjectWindow::Open(window))
        return;
    window->newObjectPosition = place;
    // A size of zero, as after a mere click or from the menu, leaves the window at the size it was
    // opened with.
    if (size != IntPoint())
        window->SetRect(WindowRectFor(size));
    window->CenterView(kCenterOnPasteboard);
}

// In pixels; zero after a mere click.
IntPoint DocumentWindow::TrackArtworkSize(const IntPoint& click)
{
    BoxFeedback drag;
    if (!drag.Track(*this, click, DeviceToScene(click), true))
        return {};
    const int axis = ViewAxisIndex(*cameraMapping);
    // A box can be dragged to either side, so the sign is dropped. With a zoom factor of 2 an
    // extent of 36 becomes 72 pixels.
    const auto pixels = [this](float extent) { return SaturatingInt(std::abs(extent) * ZoomFactor()); };
    // The axis that points at the viewer can't be seen, so z takes its place: as the width when
    // looking along x, as the height when looking along y.
    return {pixels(axis == 0 ? drag.size.z : drag.size.x), pixels(axis == 1 ? drag.size.z : drag.size.y)};
}
