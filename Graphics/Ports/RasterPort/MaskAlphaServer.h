#pragma once

#include "Graphics/Images/PVXServer.h"
#include "Graphics/Raster/Memory.h"
#include "Graphics/Raster/RunArray.h"

// A server of the alpha in a mask of kind kAlphaRuns, which lies in device pixels. Unless it takes a copy, the mask
// must stay for as long as the server does. The caller holds one reference; null when there is no memory.
PVXServer* MakeMaskAlphaServer(const PVXMemRecord* memory, const PVXRunArray& mask, bool takesCopy);
