#pragma once

#include "PlugIns/Draft/Kit/KitCamera.h"
#include "PlugIns/Draft/Kit/PolygonFiller.h"

#include <optional>

struct KitScene {
    std::vector<const Clump*> clumps; // of two in one place the earlier shows
    std::vector<KitLight> lights;
};

struct KitHit {
    const Clump* clump;
    int32_t surface;
    ZVPoint3D point; // in view space
};

// It keeps its buffers from frame to frame. Without memory it throws.
class KitRenderer {
public:
    void Render(const KitScene& scene, const KitCamera& camera, const KitImage& image); // all of it, on white
    static std::optional<KitHit> Pick(const KitScene& scene, const KitCamera& camera);  // what the top left pixel shows

private:
    struct ViewVertex {
        ZVPoint3D point;
        ZVPoint2D uv;
        float light;
        bool facesEye = false;
    };

    void Place(const Clump& clump);
    ViewVertex InView(const KitVertex& vertex, const KitLook& look, std::span<const KitLight> lights) const;
    ScreenVertex Project(const ViewVertex& vertex) const;
    void Add(const KitSurface& surface, std::span<const KitLight> lights);
    void AddClipped(std::span<const ViewVertex> polygon, const KitLook& look);

    KitCamera camera;
    PolygonFiller filler;
    // Of the clump that is being added: what becomes of its origin and axes in view space, and of normals in the world.
    ZVPoint3D origin;
    std::array<ZVPoint3D, 3> axes, normalAxes;
    std::vector<ViewVertex> inView;
};
