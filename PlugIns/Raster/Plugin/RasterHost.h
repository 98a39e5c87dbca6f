#pragma once

#include "PlugIns/Common/HostObjects.h"
#include "PlugIns/Common/PlugInStrings.h"
#include "PlugIns/Raster/Library/Core/Array.h"
#include "PlugIns/Raster/Library/Core/Status.h"

#include <array>

// What the plug-in asks of the host in more than one place.

constexpr float kPageSide = 1296; // of the square that the host's camera projects onto

constexpr PlugInString kRasterName = {128, 1}, kRasterProgressText = {128, 2};

// Into the host's debug log.
void Log(const char* text);
void LogNumber(const char* label, int32_t number);
void LogStatus(NiStatus status);

// The solids and the flat art that show, in the scene's order; of a selection, what is not locked. False without
// memory.
bool ListShownObjects(ZVObject* scene, bool selectedOnly, NiArray<ZVObject*>& objects);

ZVBox3D BoundsOfSurface(ZVObject* surface, const ZVMatrix& transform);
// What is shown of a flat artwork's own plane: a single thin line has room around it for the pixels that it needs.
ZVBox2D FrameOfFlatArt(ZVObject* object);
std::array<ZVPoint3D, 4> CornersOfFlatArt(ZVObject* object); // of the frame, clockwise from the lower left

// Until `visit` answers a failure, which is handed on.
template<class Visit>
NiStatus ForEachSurface(ZVObject* solid, Visit visit)
{
    const int32_t count = Objects().gObject->GObjectCountSurfaces(solid);
    for (int32_t index = 0; index < count; ++index) {
        if (const NiStatus status = visit(Objects().gObject->GObjectGetSurface(solid, index)))
            return status;
    }
    return NI_OK;
}

ZVBox2D ScreenBox(const ZVCamera* camera, const ZVBox3D& inWorld); // on the page
