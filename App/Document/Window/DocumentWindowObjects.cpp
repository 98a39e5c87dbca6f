#include "App/Document/Window/DocumentWindow.h"

#include "App/Framework/Drawing/DrawingPort.h"
#include "App/Geometry/Saturate.h"
#include "App/Scene/Surfaces/Surface3D.h"
#include "App/Views/Feedback/PrimitiveFeedback.h"

void DocumentWindow::OpenObject(BaseObject& object)
{
    if (object.GetTypeCategory() == kCategorySurface3D) {
        Object3D* const solid = static_cast<Surface3D&>(object).owner;
        if (solid && solid->extension)
            solid->extension->Edit(*this, *solid);
    } else if (object.GetType() == kTypeArtGObject && !object.IsHidden() && !object.IsLocked()) {
        OpenArtworkWindow(static_cast<Object3D&>(object));
    }
}

// In pixels; zero after a mere click.
IntPoint DocumentWindow::TrackArtworkSize(const IntPoint& click)
{
    BoxFeedback drag;
    if (!viewPort->StillDown() || !drag.Track(*this, click, DeviceToScene(click), true))
        return {};
    const int axis = ViewAxisIndex(*cameraMapping);
    const auto pixels = [this](float extent) { return SaturatingInt(std::abs(extent) * ZoomFactor()); };
    return {pixels(axis == 0 ? drag.size.z : drag.size.x), pixels(axis == 1 ? drag.size.z : drag.size.y)};
}
