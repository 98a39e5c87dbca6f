#pragma once

#include "App/Geometry/BBox3D.h"

#include <memory>
#include <vector>

class GObject;
class Object3D;
class ShadeContext;
class Surface3D;
struct FlatShape;

// A surface in view space that may pass through others.
struct Cutter {
    explicit Cutter(Surface3D& surface, bool showsInside = false);

    Surface3D* surface; // not owned
    BBox3D bounds;
    std::shared_ptr<const FlatShape> shape; // null for a mesh
    bool showsInside;                       // what turns away of its solid is seen, too
};

using CutterList = std::vector<Cutter>;

// The surfaces of the objects that are rendered together. Their owners are the objects of the document.
struct Cutters {
    CutterList regions;
    CutterList polygons;
    CutterList artQuads; // polygons that stand for placed art
    CutterList patchMeshes;

    // Of two flat faces that cross, one is cut. An object leaves these lists when its own faces have been.
    CutterList waitingRegions;
    CutterList waitingPolygons;
    CutterList waitingArtQuads;
};

constexpr double kInPlane = 0.02; // what reaches no further through a plane only touches it

// What has neither a fill nor art shows only lines.
bool HidesNothing(const Surface3D& surface, const ShadeContext& shading);

// The half of its lines that shows on the surface itself, in points of the page; 0 without lines.
double InnerHalfOfLine(const Surface3D& surface, const ShadeContext& shading);

// How deep a side of a solid may reach into another one and still only stand on it: less than so many of those halves.
// Sunk by just one, all sides stand, however near to the eye.
constexpr double kStandingDepth = 1.1;

// Whether one of them may hide parts of the other.
bool MustBeCut(const Surface3D& a, const Surface3D& b, const ShadeContext& shading);

// Whether the inside shows, through a surface without a fill.
bool IsSeeThrough(const GObject& solid, const ShadeContext& shading);

void StopWaiting(CutterList& waiting, const Object3D* owner);
