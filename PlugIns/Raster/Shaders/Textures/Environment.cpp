/*
 * Colours each sample by where its reflected vector points. GetInfo learns the traits of the
 * table, Prepare fetches it in the format that they call for, and Shade turns the vector into a
 * direction for ColorTowards, which reads a single row, a cube or a globe. The globe is sampled
 * with jitter from the random state in the context, so its result depends on what has been drawn
 * from that state before.
 */
#include "PlugIns/Raster/Shaders/Support/ShaderTable.h"
#include "PlugIns/Raster/Shaders/Support/SurfaceData.h"
#include "PlugIns/Raster/Shaders/Support/TableSampling.h"
#include "PlugIns/Raster/Tables/Context.h"
#include "PlugIns/Raster/Tables/Samplers/CubeSamplers.h"

namespace {

// These are the values that the parameter "type" takes; Shade refuses others.
enum MapType : int16_t { kLatitudeLongitude = 1, kCube = 2 };

// In the order in which they lie in the table.
enum CubeFace : int32_t { kTop, kLeft, kFront, kRight, kBack, kBottom };

// Both parts of `st` lie between -distance and distance, as the face is chosen by the largest
// component.
struct CubePlace {
    CubeFace face;
    float distance; // of the face from the centre
    NiVector2 st;   // from the middle of the face
};

CubePlace PlaceOnCube(const NiVector& d)
{
    // The largest component picks the face. The comparisons settle ties: y wins over x and z, and
    // z wins over x, so (1, 1, 0) is on the top and (1, 0, 1) on the front.
    const float x = std::abs(d.x), y = std::abs(d.y), z = std::abs(d.z);
    if (z < x && y < x)
        return d.x >= 0 ? CubePlace{kRight, x, {-d.z, d.y}} : CubePlace{kLeft, x, {d.z, d.y}};
    if (z < x || z <= y)
        return d.y >= 0 ? CubePlace{kTop, y, {d.x, -d.z}} : CubePlace{kBottom, y, {d.x, d.z}};
    return d.z >= 0 ? CubePlace{kFront, z, {d.x, d.y}} : CubePlace{kBack, z, {-d.x, d.y}};
}

NiColor NiEnvShadeCube(const NiTable* table, const NiVector& direction)
{
    const auto [face, distance, fromMiddle] = PlaceOnCube(direction);
    // Scales the face to a width of 1 and moves its middle to 0.5. For (2, 1, 0.5) the face is the
    // right one at distance 2 with (-0.5, 1) from the middle, which becomes (0.375, 0.75).
    const float toSide = 0.5f / distance;
    const float st[] = {NiLimit(fromMiddle.u * toSide + 0.5f), NiLimit(fromMiddle.v * toSide + 0.5f)};
    NiColor texel = {};
    (table->dataType == NiDataType::RGB8 ? NiSampleCubeEnvRGB8 : NiSampleCubeEnvRGBA8)(table, st, face, &texel.r);
    return texel * kNiPerByte;
}

// What the reflected view meets far away: on a globe, on a cube or, with a table of one row, at its height.
struct NiEnvironmentData : NiSurfaceData {
    NiStatus Create()
    {
        return NiNewParamTable(*instance, {kNiBefore,
                                           {"name", name},
                                           {"color", color},
                                           {"flip", flip},
                                           {"shininess", shininess},
                                           {"type", type},
                                           {"localMap", localMap},
                                           {"shadowColor", shadowColor},
                                           {"lineColor", lineColor},
                                           {"properties", properties},
                                           kNiAfter});
    }

    NiTableRequest Request() const
    {
        // GetInfo asks before the traits are known, Prepare afterwards. Only the second request
        // has the data type that fits the table.
        return {.name = name.data(),
                .subName = properties.data(),
                .dataType = traits.opaque ? NiDataType::RGB8 : NiDataType::RGBA8,
                .properties = properties.data()};
    }

    NiStatus GetInfo(NiNeeds& needs)
    {
        needs |= NEED_REFLECT | PROC_ACTIVE;
        return name[0] ? NiShaderTableTraits(Environment(), Request(), traits) : NI_OK;
    }

    NiStatus Prepare(NiNeeds) { return name[0] ? NiShaderTableGet(map, Environment(), Request()) : NI_OK; }

    NiStatus Shade(NiShadeContext& context, NiColorSample* out, int count)
    {
        // Tested before the table, so a wrong type fails even where the plain colour would do.
        if (type != kLatitudeLongitude && type != kCube)
            return INVALID_PROC_FLAG;
        if (!map || map->IsEmpty()) {
            std::fill_n(out, count, NiSampleOf(color));
            return NI_OK;
        }
        const NiTableSampling sampling(*map.table, NiMappingMode::Clamp);
        for (int i = 0; i < count; ++i) {
            const NiVector direction =
                localMap ? context.R[i] : NiXformDirNormalize(*context.trace->directionMatrix, context.R[i]);
            out[i] = NiSampleOf(ColorTowards(direction, sampling));
        }
        return NI_OK;
    }

    NiColor ColorTowards(const NiVector& direction, const NiTableSampling& sampling) const
    {
        // A table of one row goes by height alone, whatever the type: y from -1 to 1 becomes 0 to
        // 1, and the horizon is at 0.5.
        if (map->dimsMinus1 != 1)
            return sampling.ColorAt({NiLimit((1 + direction.y) / 2), 0});
        return type == kCube ? NiEnvShadeCube(map.table, direction) : NiEnvShadeLatLong(direction, sampling);
    }

    NiColor NiEnvShadeLatLong(const NiVector& d, const NiTableSampling& sampling) const
    {
        constexpr float kPi = std::numbers::pi_v<float>;
        // Straight up or down there is no angle, and 0 is taken. Otherwise (1, 0, 0) gives 0.25 of
        // a turn, and (-1, 0, 0) gives -0.25, which the next line makes 0.75.
        const float turns = d.x == 0 && d.z == 0 ? 0 : std::atan2(d.x, d.z) / (2 * kPi);
        const float u = turns < 0 ? turns + 1 : turns;
        // Rounding can leave a unit vector slightly longer than 1, for which asin would give NaN.
        const float v = std::asin(NiLimit(d.y, -1, 1)) / kPi + 0.5f;
        const NiVector2 halfTexel = {0.5f / float(map->size[0]), 0.5f / float(map->size[1])};
        // Less half a texel, u can fall just below 0; the wrapping of the jittered samples takes
        // care of that.
        return NiEnvSampleJittered({(flip ? 1 - u : u) - halfTexel.u, v - halfTexel.v}, sampling);
    }

    // The mean of a few samples nearby, which go on around the globe and over its poles.
    NiColor NiEnvSampleJittered(const NiVector2& middle, const NiTableSampling& sampling) const
    {
        constexpr int kSamples = 4;
        constexpr float kLeastSpread = 0.0006f;
        const float width = float(map->size[0]), height = float(map->size[1]);
        // It shrinks as the shininess grows; at 2 it is 0 and the samples coincide.
        const float spread = (2 - shininess) * kLeastSpread / -INT16_MIN;
        // The shorter side gets the larger reach, so that the jitter spans as many texels both
        // ways: at 1024 by 512 the factors are 1 and 2.
        const NiVector2 reach = {spread * std::max(height / width, 1.0f), spread * std::max(width / height, 1.0f)};

        // A reference, so that the draws go on from one sample to the next instead of repeating.
        uint16_t& random = Environment().context->randomState;
        NiColor sum = {};
        for (int i = 0; i < kSamples; ++i) {
            const float u = middle.u + NiRandom(random) * reach.u;
            const float v = middle.v + NiRandom(random) * reach.v;
            // Across the seam u goes on at the other side, -0.01 at 0.99. Past a pole v turns
            // back, 1.01 to 0.99 and -0.01 to 0.01. One step suffices, as the reach is small.
            sum = sum + sampling.ColorAt({u < 0 ? u + 1 : u > 1 ? u - 1 : u, v > 1 ? 2 - v : std::abs(v)});
        }
        return sum * (1.0f / kSamples);
    }

    NiName name = {};
    NiName properties = {};
    NiColor color = kNiWhite; // without a table
    int32_t flip = 0;
    float shininess = 0.32f;
    int16_t type = kCube;
    int32_t localMap = 0; // the map turns with the camera

    NiTableTraits traits;
    NiShaderTable map;
};

} // namespace

constinit const NiProcClass kNiEnvironmentClass = NiClassOf<NiEnvironmentData>("environment");
