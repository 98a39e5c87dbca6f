#pragma once

#include <cstdint>

class Bezier2D;

// Whether the pixel (px, py), where the mouse is, lies within 3 pixels of something drawn.

bool HitPointNear(int32_t px, int32_t py, int32_t x, int32_t y);

bool HitSegmentNear(int32_t px, int32_t py, int32_t x1, int32_t y1, int32_t x2, int32_t y2);
// On a hit `parameter` tells where: 0 at the first end to 1 at the second, or slightly beyond.
bool HitSegmentNearParam(int32_t px, int32_t py, int32_t x1, int32_t y1, int32_t x2, int32_t y2, float& parameter);

bool HitBezierNear(int32_t px, int32_t py, const Bezier2D& curve);
// On a hit `parameter` is the curve's.
bool HitCurveNear(int32_t px, int32_t py, const Bezier2D& curve, float& parameter);
