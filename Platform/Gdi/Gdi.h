#pragma once

// Everything that the program draws with.
#include "Platform/Gdi/DeviceContexts.h"
#include "Platform/Gdi/Drawing.h"
#include "Platform/Gdi/GdiObjects.h"
#include "Platform/Gdi/Metafiles.h"
#include "Platform/Gdi/Pictures/Bitmaps.h"
#include "Platform/Gdi/Printing.h"
#include "Platform/Gdi/Regions.h"
#include "Platform/Gdi/Text/TextDrawing.h"
