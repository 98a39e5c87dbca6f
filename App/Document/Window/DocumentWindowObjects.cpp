#include "App/Document/Window/DocumentWindow.h"

#include "App/Scene/Surfaces/Surface3D.h"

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
