#pragma once

#include "PlugIns/Draft/Kit/KitCamera.h"
#include "PlugIns/Draft/Kit/PolygonFiller.h"

#include <optional>

struct KitScene {
    std::vector<const Clump*> clumps; // of two in one place the later shows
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
    enum Side { kOuter, kInner }; // the normals point out of the first

    struct ViewVertex {
        ZVPoint3D point;
        ZVPoint2D uv;
        std::array<float, 2> light; // on each side
        Side seen = kOuter;
    };

    void Place(const Clump& clump);
    ViewVertex InView(const KitVertex& vertex, const KitLook& look, std::span<const KitLight> lights) const;
    ScreenVertex Project(const ViewVertex& vertex, Side side) const;
    void Add(const KitSurface& surface, std::span<const KitLight> lights);
    void AddClipped(std::span<const ViewVertex> polygon, Side side, const KitLook& look);

    KitCamera camera;
    PolygonFiller filler;
    // Of the clump that is being added: what becomes of its origin and axes in view space, and of normals in the world.
    ZVPoint3D origin;
    std::array<ZVPoint3D, 3> axes, normalAxes;
    std::vector<ViewVertex> inView;
};
