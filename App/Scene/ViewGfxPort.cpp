/*
 * Opens a port on the view's off-screen buffer, or on its window when there is no buffer, and
 * saves the graphics state before clipping and setting the matrix.
 */
#include "App/Scene/ViewGfxPort.h"

#include "App/Art/Picture/PixelMap.h"
#include "App/Geometry/Matrix4.h"
#include "App/Geometry/View/DrawingPortBase.h"
#include "App/Geometry/View/ViewMapping.h"

ViewGfxPort::ViewGfxPort(const ViewMapping& view)
{
    DrawingPortBase* const target = view.Port();
    if (!target)
        return;
    if (PixelMap* const buffer = target->CurrentPixelMap()) {
        // A port that the buffer already has is borrowed. With openedOn null, the destructor
        // leaves it open.
        openedOn = buffer->port ? nullptr : buffer;
        port = openedOn ? buffer->CreatePort() : buffer->port;
    } else if (NewGfxPort) {
        windowPort.reset(NewGfxPort(target->GetWindow()));
        port = windowPort.get();
    }
    if (!port)
        return;
    saved.emplace(*port);
    port->ClipRect(target->PortRect());
    port->SetMatrix(view.GetMatrix());
}

ViewGfxPort::~ViewGfxPort()
{
    // The state has to be restored while the port still exists.
    saved.reset();
    if (openedOn)
        openedOn->DeletePort();
}
