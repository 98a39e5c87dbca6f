/*
 * Reads a light's depth map and tells how much of the light a point is denied. A map must be
 * acquired before it is read; for perspective views, Acquire also sets up the view port that
 * Project uses to bring a point into the map's window. NiShadowFraction then lays a square grid
 * around that window point and goes over it twice, first to average the slopes stored there, then
 * to compare depths.
 */
#include "PlugIns/Raster/Shaders/Shadows/ShadowMap.h"

#include "PlugIns/Raster/Library/Scene/OutputDescription.h"
#include "PlugIns/Raster/Shaders/Support/Arithmetic.h"

namespace {

constexpr float kRandomRange = 65536;

// A square grid of samples around a point of the map.
class FilterGrid {
public:
    FilterGrid(const NiTable& map, const NiVector& point, const NiShadowMapParams& params)
        : side(params.numSamples >= 1 ? int(std::sqrt(params.numSamples) + 0.5) : 1),
          map(map)
    {
        // With 10 samples side is 3, so a width of 3 gives a step of 1 and samples at x - 1, x and
        // x + 1. Subtracting x0 and y0 moves them to the map's own origin.
        const float width = params.resFactor >= 1 ? params.resFactor : 1;
        step = width / float(side);
        firstX = point.x + (step - width) / 2 - float(map.extra.depth->x0);
        firstY = point.y + (step - width) / 2 - float(map.extra.depth->y0);
    }

    // Calls `visit(texel, column, row)` for the samples that fall on the map.
    template<class Visit>
    void ForEachSample(Visit visit) const
    {
        const auto* const texels = reinterpret_cast<const NiDepthTexel*>(map.data);
        for (int row = 0; row < side; ++row) {
            const double y = firstY + float(row) * step;
            // Tested before the casts to size_t, which have no valid result for a negative
            // position.
            for (int column = 0; y >= 0 && y < map.size[1] && column < side; ++column) {
                if (const double x = firstX + float(column) * step; x >= 0 && x < map.size[0])
                    visit(texels[size_t(y) * map.size[0] + size_t(x)], column, row);
            }
        }
    }

    const int side;

private:
    const NiTable& map;
    float step, firstX, firstY;
};

} // namespace

NiStatus NiShadowMap::Acquire(const NiShadeEnv& environment)
{
    const NiStatus status = NiShaderTableGet(table, environment, {.name = name.data(), .dataType = NiDataType::Depth});
    if (status || table->extra.depth)
        return status;
    // Released so that IsAcquired stays false for a table without depth.
    table.Release();
    return MISSING_MAP_DATA;
}

NiStatus NiShadowMap::Acquire(const NiShadeEnv& environment, float viewAngle)
{
    if (const NiStatus status = Acquire(environment))
        return status;
    const RasterOutputDesc window = {.width = int16_t(View().width), .height = int16_t(View().height)};
    NiCamera camera;
    camera.viewAngle = viewAngle;
    camera.hither = View().hither;
    camera.yon = View().yon;
    NiViewPortSetup(viewPort, window, camera);
    return NI_OK;
}

NiVector NiShadowMap::Project(const NiVector& inView) const
{
    const NiVector inWindow = viewPort.Project(inView);
    return {inWindow.x, inWindow.y, inView.z};
}

float NiShadowMap::NiShadowFraction(const NiVector& inWindow, const NiShadowMapParams& params, NiBesideMap beside,
                                    uint16_t& random) const
{
    const FilterGrid grid(*table.table, inWindow, params);
    float onMap = 0, covered = 0, slopeX = 0, slopeY = 0;
    grid.ForEachSample([&](const NiDepthTexel& texel, int, int) {
        ++onMap;
        if (texel.depth != 0) {
            ++covered;
            slopeX += texel.slopeX;
            slopeY += texel.slopeY;
        }
    });
    // Nothing was drawn under the filter, so the light is whole, and the divisions below are
    // spared a zero.
    if (covered == 0)
        return 0;
    slopeX /= covered;
    slopeY /= covered;

    // The point's surface is taken to slope as those in the map do, lest it shadow itself.
    const float middle = float(grid.side - 1) / 2;
    const float nearest = inWindow.z - (std::abs(slopeX) + std::abs(slopeY));
    float shadowed = 0;
    grid.ForEachSample([&](const NiDepthTexel& texel, int column, int row) {
        if (texel.depth == 0)
            return;
        const float bias =
            (NiRandom(random) / kRandomRange + 0.5f) * (params.maxBias - params.minBias) + params.minBias;
        // With no slope, a point at 100 and a bias of 3, a texel at 96 shadows it and one at 98
        // does not.
        if (texel.depth < nearest + slopeX * (middle - float(column)) + slopeY * (middle - float(row)) - bias)
            ++shadowed;
    });

    // With 4 of 6 samples on the map shadowed in a grid of 9, LeftOut gives 0.67 and Lit 0.44.
    const float fraction = shadowed / (beside == NiBesideMap::LeftOut ? onMap : float(grid.side) * float(grid.side));
    return fraction > 0 && fraction < 1 ? NiLimit(fraction + NiRandom(random) / kRandomRange * params.noise) : fraction;
}
