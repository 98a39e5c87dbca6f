/*
 * Small services over the host's suites: lines for the debug log, a walk that gathers what is to
 * be drawn, and boxes around surfaces and flat art, in their own space, in the world or on the
 * page. Nothing is kept between calls. The other log functions write their text through Log, and
 * the corners of flat art are those of its widened frame.
 */
#include "PlugIns/Raster/Plugin/RasterHost.h"

#include "PlugIns/Common/Facets/ArtPicture.h"
#include "PlugIns/Interface/ZVGeometrySuites.h"
#include "PlugIns/Interface/ZVSceneSuites.h"
#include "PlugIns/Interface/ZVServiceSuites.h"

#include <algorithm>

void Log(const char* text)
{
    Host<ZVDebugSuite>().PutText(Host<ZVDebugSuite>().GetLog(), text);
}

void LogNumber(const char* label, int32_t number)
{
    Log(label);
    Host<ZVDebugSuite>().PutInteger(Host<ZVDebugSuite>().GetLog(), number);
    Log("\n");
}

void LogStatus(NiStatus status)
{
    constexpr size_t kLongest = 500;
    char text[kLongest];
    Log(NfStatusText(status, 0, text, sizeof text));
    Log("\n");
}

bool ListShownObjects(ZVObject* scene, bool selectedOnly, NiArray<ZVObject*>& objects)
{
    // An object without a shape is passed over, but its parts are still visited. The walk is
    // stopped only when the list cannot grow, which is what makes the answer false.
    const auto add = [](ZVObject* object, void* list) -> int32_t {
        const bool hasShape = IsFlatArt(object) || Objects().any->GetType(object) == kZVGObject;
        return !hasShape || static_cast<NiArray<ZVObject*>*>(list)->Append(object) ? kZVVisitParts : kZVVisitStop;
    };
    return Objects().group->GroupVisit(scene, add, &objects, selectedOnly, true, selectedOnly) != kZVVisitStop;
}

ZVBox3D BoundsOfSurface(ZVObject* surface, const ZVMatrix& transform)
{
    ZVBox3D box;
    Objects().surface->SurfaceExtendBounds(surface, &box);
    Host<ZVBBox3DSuite>().Transform(&box, &transform);
    return box;
}

ZVBox2D FrameOfFlatArt(ZVObject* object)
{
    constexpr float kNarrowest = 4; // points
    // The margin for one extent: 1 point gives 1.5, which on both sides makes 4, and from 4 points
    // up it is 0.
    return FrameAround(object, [](float extent) { return std::max((kNarrowest - extent) / 2, 0.f); });
}

std::array<ZVPoint3D, 4> CornersOfFlatArt(ZVObject* object)
{
    const ZVBox2D box = FrameOfFlatArt(object);
    return {{{box.x0, box.y0, 0}, {box.x0, box.y1, 0}, {box.x1, box.y1, 0}, {box.x1, box.y0, 0}}};
}

ZVBox2D ScreenBox(const ZVCamera* camera, const ZVBox3D& inWorld)
{
    const auto& boxes = Host<ZVBBox2DSuite>();
    ZVBox2D box;
    // Any corner may be the outermost once it is projected, so all are taken; the first sets the
    // box and the others extend it.
    for (int32_t index = 0; index < std::ssize(inWorld.corners); ++index) {
        ZVPoint3D corner, inView, onPage;
        Host<ZVBBox3DSuite>().GetCorner(&inWorld, index, &corner);
        Host<ZVCameraSuite>().WorldToCamera(camera, &corner, &inView);
        Host<ZVCameraSuite>().ProjectPoint(camera, &inView, &onPage);
        const ZVPoint2D point = {onPage.x, onPage.y};
        (index == 0 ? boxes.SetToPoint : boxes.AddPoint)(&box, &point);
    }
    return box;
}
