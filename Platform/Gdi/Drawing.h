#pragma once

#include "Platform/Gdi/GdiObjects.h"

// Shapes take the pen for their outline and the brush for their inside, mixed as SetROP2 says. Right and bottom edges
// of rectangles are not drawn, nor is the last point of a line. Without a pen, rectangles and ellipses end one pixel
// earlier still.
bool MoveTo(DeviceContext dc, int32_t x, int32_t y);
bool LineTo(DeviceContext dc, int32_t x, int32_t y);
bool Polyline(DeviceContext dc, const PixelPoint* points, int32_t count);
bool PolyBezier(DeviceContext dc, const PixelPoint* points, uint32_t count); // a point, then three for each curve
bool Polygon(DeviceContext dc, const PixelPoint* points, int32_t count);     // what an odd number of edges encloses
bool Rectangle(DeviceContext dc, int32_t left, int32_t top, int32_t right, int32_t bottom);
bool Ellipse(DeviceContext dc, int32_t left, int32_t top, int32_t right, int32_t bottom);

// With a brush of their own, whatever is selected.
bool FillRect(DeviceContext dc, const PixelRect* rect, BrushHandle brush);
bool FrameRect(DeviceContext dc, const PixelRect* rect, BrushHandle brush); // one pixel wide, inside the rectangle
bool InvertRect(DeviceContext dc, const PixelRect* rect);
bool DrawFocusRect(DeviceContext dc, const PixelRect* rect); // dots that vanish when drawn again

constexpr uint32_t BDR_RAISEDOUTER = 1, BDR_SUNKENOUTER = 2, BDR_RAISEDINNER = 4, BDR_SUNKENINNER = 8;
constexpr uint32_t EDGE_RAISED = BDR_RAISEDOUTER | BDR_RAISEDINNER, EDGE_SUNKEN = BDR_SUNKENOUTER | BDR_SUNKENINNER,
                   EDGE_ETCHED = BDR_SUNKENOUTER | BDR_RAISEDINNER, EDGE_BUMP = BDR_RAISEDOUTER | BDR_SUNKENINNER;
constexpr uint32_t BF_LEFT = 1, BF_TOP = 2, BF_RIGHT = 4, BF_BOTTOM = 8, BF_RECT = 15;
constexpr uint32_t BF_MIDDLE = 0x800;  // fills the inside with the button face
constexpr uint32_t BF_ADJUST = 0x2000; // the rectangle becomes the inside
bool DrawEdge(DeviceContext dc, PixelRect* rect, uint32_t edge, uint32_t flags);

bool DrawIcon(DeviceContext dc, int32_t x, int32_t y, IconHandle icon);
