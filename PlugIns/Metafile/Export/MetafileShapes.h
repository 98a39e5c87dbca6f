#pragma once

#include "PlugIns/Common/Facets/MeshPatches.h"
#include "PlugIns/Metafile/Library/MetafileObject.h"

// The host's surfaces as geometry.
struct MetafileShape {
    struct Vertex {
        ZVPoint2D uv;
        ZVPoint3D normal;
    };

    void AddVertex(const ZVPoint3D& point, const Vertex& attributes);

    MetafileObject geometry;
    std::vector<Vertex> vertices; // none when there is no area to write
};

MetafileShape ShapeOfRegion(ZVObject* region);
MetafileShape ShapeOfPolygon(ZVObject* polygon);
MetafileShape ShapeOfPatch(const MeshPatches& mesh, const MeshPatches::Place& place);
MetafileShape ShapeOfArt(ZVObject* artObject);
