#pragma once

#include "PlugIns/Raster/Library/Geometry/Primitive.h"
#include "PlugIns/Raster/Library/Geometry/Vertex.h"
#include "PlugIns/Raster/Library/Scene/Lights.h"

// How a primitive comes by the procedure that shades it. Whatever goes wrong is reported; if the application goes on,
// the renderer's error procedure stands in.

NiStatus NiResolvePrimProc(NiRenderer& renderer, const NiProcList* list, int attribute, NiRef<NiProcInstance>& surface);

// Gives the primitive its `surface` and `variableMask`, unless it has them.
NiStatus NiPrimVarMask(NiRenderer& renderer, NiPrimitive& primitive, int attribute);

// Whether the surface is one, and finds in vertices of that format all it needs; else the format becomes bare
// positions.
NiStatus NiPrimCheckProcVars(NiRenderer& renderer, NiPrimitive& primitive, NiVertexFormat& format);

// All of that, for a primitive with these vertices.
NiStatus NiPrimVertexFormat(NiRenderer& renderer, NiPrimitive& primitive, int attribute, const NiVertexArray& vertices,
                            NiVertexFormat& format);

std::span<NiLightRecord> NiLightsOf(const NiPrimitive& primitive);

// Offers a failure of the render to the application, unless there is none. 0: go on without what failed.
NiStatus NiReport(const NiRenderer& renderer, NiStatus status, NiStatus category = RENDER_ERROR);
