#pragma once

#include "PlugIns/Interface/ZVTypes.h"

// A path as a row of knots, each with an anchor and two handles; knot 0 is its start. A segment whose handles lie on
// their anchors is a line, and the edits turn lines into curves and back. They answer 1, or 0 for a knot that is not
// there or without memory. Handles never move with their anchor.
template<class Path, class Point>
struct ZVKnotFunctions {
    void (*DisposePath)(Path* path);
    Path* (*Clone)(Path* path);
    int32_t (*CountPoints)(Path* path);
    void (*GetPoint)(Path* path, int32_t knot, Point* point);
    void (*GetInHandle)(Path* path, int32_t knot, Point* point);
    void (*GetOutHandle)(Path* path, int32_t knot, Point* point);
    int32_t (*SetPoint)(Path* path, int32_t knot, const Point* point);
    int32_t (*SetInHandle)(Path* path, int32_t knot, const Point* point);
    int32_t (*SetOutHandle)(Path* path, int32_t knot, const Point* point);
    int32_t (*AppendPoint)(Path* path, const Point* point);
    int32_t (*InsertPoint)(Path* path, int32_t knot, const Point* point); // before it, but behind the last
    int32_t (*DeletePoint)(Path* path, int32_t knot);
};

struct ZVPath2DMakers {
    ZVPath2D* (*NewPath)();
};

struct ZVPath2DSuite : ZVPath2DMakers, ZVKnotFunctions<ZVPath2D, ZVPoint2D> {
    static constexpr char kName[] = "ZV Path2D Interface";
    static constexpr int32_t kVersion = kZVSuiteVersion;

    void (*GetTightBounds)(ZVPath2D* path, ZVPoint2D* min, ZVPoint2D* max);
    void (*GetControlBounds)(ZVPath2D* path, ZVPoint2D* min, ZVPoint2D* max);
    void* unused = nullptr;
};

struct ZVPath3DMakers {
    ZVPath3D* (*NewPath)();
    ZVPath3D* (*NewPathAt)(const ZVPoint3D* start);
};

struct ZVPath3DSuite : ZVPath3DMakers, ZVKnotFunctions<ZVPath3D, ZVPoint3D> {
    static constexpr char kName[] = "ZV Path3D Interface";
    static constexpr int32_t kVersion = kZVSuiteVersion;
};
