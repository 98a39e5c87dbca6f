/*
 * Changes the normals in the context through NiBumpPerturb. The bump map samples a batch of slopes
 * from its table and applies them in one call, while the grooves work out a slope for each sample
 * from its place in the tile. For the bump map GetInfo has to run before Prepare and Shade,
 * because it sets `traits` and `map.needsExtent`, which they go by.
 */
#include "PlugIns/Raster/Shaders/Support/Normals.h"
#include "PlugIns/Raster/Shaders/Support/ProcData.h"
#include "PlugIns/Raster/Shaders/Textures/MappedTable.h"

// The procedures that give no colour: linked to "before", they tilt the normals that the surface then lights.

namespace {

// By a table of slopes, or by those of an image's brightness.
struct NiBumpmapData : NiProcData {
    NiStatus Create()
    {
        return NiNewParamTable(*instance, {{"scale", map.tiling.scale},
                                           {"offset", map.tiling.offset},
                                           {"repeat", map.repeat},
                                           {"amp", amp},
                                           {"name", map.name},
                                           {"sampletype", map.sampleType},
                                           {"mappingMode", map.mappingMode},
                                           {"autocache", map.autocache},
                                           {"properties", map.properties},
                                           kNiBefore,
                                           kNiAfter});
    }

    NiStatus GetInfo(NiNeeds& needs)
    {
        // Sample reads the extents of the context only if this is set, so the need below and the
        // reading stay in step.
        map.needsExtent = map.SampleType() == NiSampleType::Automatic || map.SampleType() == NiSampleType::Mip;
        needs |= NEED_POINT | NEED_NORMAL | NEED_REFLECT | NEED_NDOTV | NEED_UV | NEED_TANGENTS | PROC_ACTIVE;
        needs |= map.needsExtent ? NEED_UV_EXTENT : 0;
        return NiShaderTableTraits(Environment(), map.Request(NiDataType::Bump), traits);
    }

    NiStatus Prepare(NiNeeds)
    {
        NiTableRequest request = map.Request(NiDataType::Bump);
        // Known only since GetInfo has filled the traits: a table without slopes has them made
        // from its image.
        request.bumpFromImage = !traits.holdsSlopes;
        return map.Prepare(Environment(), request);
    }

    NiStatus Shade(NiShadeContext& context, int count)
    {
        // To have no table is no error; the normals stay as they are.
        if (!map.table)
            return NI_OK;
        NiVector2 slopes[kNiBatch];
        // The slopes are written straight into the array as pairs of floats, so `count` may not
        // exceed kNiBatch.
        const NiStatus status = map.Sample(context, &slopes->u, sizeof(NiVector2) / sizeof(float), count);
        // The slopes count only if sampling succeeded, as the array starts out unset.
        if (!status)
            NiBumpPerturb(context, slopes, amp, 0, count);
        return status;
    }

    NiMappedTable map;
    float amp = 1;

    NiTableTraits traits;
};

// From 0 to 1 in steps of 1/65536, also for what is negative.
float PlaceInTile(float coordinate)
{
    // fmod keeps the sign and bounds the value before it becomes fixed point; the mask then wraps
    // what is negative. So 1.25 gives 0.25, and -0.25 becomes -16384, masked to 49152, which is
    // 0.75.
    return float(NiToFixed(std::fmod(coordinate, 1.0f)) & (kNiFixedOne - 1)) / kNiFixedOne;
}

// Tiles with bevelled edges.
struct NiGroovesData : NiProcData {
    NiStatus Create()
    {
        return NiNewParamTable(*instance, {kNiBefore,
                                           {"scale", tiling.scale},
                                           {"offset", tiling.offset},
                                           {"repeat", repeat},
                                           {"amp", amp},
                                           {"D", bevel},
                                           kNiAfter});
    }

    void GetInfo(NiNeeds& needs) { needs |= NEED_NORMAL | NEED_NDOTV | NEED_UV | NEED_TANGENTS; }
    void Prepare(NiNeeds) { tiling.Prepare(); }

    void Shade(NiShadeContext& context, int count)
    {
        for (int i = 0; i < count; ++i) {
            const NiVector2 st = tiling.Map(context.uv[i]);
            // The flat middle of a tile has no slope and is passed over. The amplitude is already
            // in the slope, hence the factor 1.
            if (const NiVector2 slope = SlopeAt(PlaceInTile(st.u), PlaceInTile(st.v)); slope != NiVector2{})
                NiBumpPerturb(context, &slope, 1, i, 1);
        }
    }

    // The diagonals tell which edge is the nearest.
    NiVector2 SlopeAt(float s, float t) const
    {
        // With a bevel of 0.25 and an amp of 1, (0.1, 0.5) lies nearest the left edge and within
        // its bevel, which gives {1, 0}. (0.5, 0.9) belongs to the top and gives {0, -1}. The
        // centre (0.5, 0.5) counts as right, but 0.5 is not above 0.75, so it stays flat.
        const bool leftOrBottom = 1 - t > s;
        if (t > s)
            return leftOrBottom ? NiVector2{s < bevel ? amp : 0, 0} : NiVector2{0, t > 1 - bevel ? -amp : 0};
        return leftOrBottom ? NiVector2{0, t < bevel ? amp : 0} : NiVector2{s > 1 - bevel ? -amp : 0, 0};
    }

    NiTiling tiling;
    uint8_t repeat = 0; // accepted, without effect: the tiles always repeat
    float amp = 1;
    float bevel = 0.25f; // its width, in tiles
};

} // namespace

constinit const NiProcClass kNiBumpmapClass = NiClassOf<NiBumpmapData>("bumpmap");
constinit const NiProcClass kNiGroovesClass = NiClassOf<NiGroovesData>("grooves");
