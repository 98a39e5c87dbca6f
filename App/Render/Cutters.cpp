#include "App/Render/Cutters.h"

#include "App/Scene/Surfaces/Surface3D.h"

Cutter::Cutter(Surface3D& surface) : surface(&surface), bounds(surface.GetBounds())
{
}

void StopWaiting(CutterList& waiting, const Object3D* owner)
{
    std::erase_if(waiting, [owner](const Cutter& cutter) { return cutter.surface->owner == owner; });
}
