#pragma once

#include "PlugIns/Common/Facets/MapSpace.h"
#include "PlugIns/Common/Facets/MeshTexture.h"
#include "PlugIns/Raster/Library/Core/Array.h"
#include "PlugIns/Raster/Library/Scene/Renderer.h"
#include "PlugIns/Raster/Plugin/CurveCuts.h"

// Cuts surfaces into polygons, each of which goes to the renderer at once.
class Tessellator {
public:
    struct Vertex {
        ZVPoint3D point;
        ZVPoint3D normal; // only of meshes
        ZVPoint2D inTexture;
    };

    explicit Tessellator(NiRenderer& renderer) : renderer(renderer) {}

    NiStatus ExportPatchMesh(ZVObject* mesh, uint16_t attribute, const SolidCuts& cuts);
    NiStatus ExportRegion3D(ZVObject* region, uint16_t attribute, const SolidCuts& cuts);
    NiStatus ExportPolygon3D(ZVObject* polygon, uint16_t attribute);
    NiStatus SupplyArtObject(ZVObject* flatArt, uint16_t attribute);

    int32_t PolygonCount() const { return polygonCount; }

private:
    enum class Kind { Smooth, Flat, Hole };

    NiStatus TessellatePatch(const MeshPatches& mesh, const MeshTexture& texture, const MeshPatches::Place& place,
                             uint16_t attribute, int32_t divisions);
    NiStatus ExportContour(const MapSpace& space, std::span<const ZVPoint3D> points, Kind kind, uint16_t attribute);
    NiStatus NewPolygon(std::span<const Vertex> vertices, Kind kind, uint16_t attribute);

    NiRenderer& renderer;
    NiArray<Vertex> scratch; // the grid of a patch, or a contour
    int32_t polygonCount = 0;
};

// Leaves out the first vertex that lies on a later one, if there is such a one.
std::span<Tessellator::Vertex> DropCoincidentVertex(std::span<Tessellator::Vertex> vertices);
