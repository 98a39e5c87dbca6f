/*
 * Lights from a point with a strength that depends on the angle to an axis. Prepare fetches the
 * named byte table, Transform turns the axis into the camera's space, and LightDirection leaves in
 * lastDirs the directions that Shade makes into places in the table. LightDirection must therefore
 * have run on the same batch before Shade does.
 */
#include "PlugIns/Raster/Shaders/Lights/LightData.h"

namespace {

constexpr float kPerProfileUnit = 1.0f / 256;

// From a point, as strong in each direction as a row of bytes says: its last straight ahead, its first straight behind.
struct NiDirectedData : NiPointLightData {
    NiStatus Create()
    {
        return NiNewParamTable(*instance, {{"position", position},
                                           {"direction", direction},
                                           {"color", color},
                                           {"intensity", intensity},
                                           {"tableName", tableName},
                                           {"flags", flags},
                                           {"falloff", falloff}});
    }

    void GetInfo(NiNeeds& needs) { needs |= kNeeds; }

    NiStatus Prepare(NiNeeds offered)
    {
        NiPointLightData::Prepare(offered);
        ahead = NiVecUnit(direction);
        return NiShaderTableGet(
            profile, Environment(),
            {.name = tableName.data(), .dataType = NiDataType::Byte, .sampleType = NiSampleType::Table});
    }

    void Transform(const NiMatrix& transform, const NiMatrix& normalMatrix)
    {
        NiPointLightData::Transform(transform, normalMatrix);
        // Starts from the parameter, so repeated transforms do not add up, and normalizes again
        // because the matrix may scale.
        ahead = NiXformDirNormalize(normalMatrix, direction);
    }

    void Attenuate(const NiOccluderEntry& occluders) { AttenuateWithAlpha(occluders); }

    void Shade(NiShadeContext& context, NiColor* out, int count)
    {
        // lastDirs points back to the light: a point straight ahead gives a dot of -1 and place 1,
        // one at right angles place 0.5. Without a table the light is even.
        for (int i = 0; i < count; ++i)
            out[i] = profile ? workColor * StrengthAt((1 - NiVecDot(ahead, lastDirs[i])) / 2) : workColor;
        NiApplyFalloff(context, out, count);
    }

    float StrengthAt(float place) const
    {
        uint8_t byte = 0;
        profile->sampler(profile.table, &place, nullptr, &byte);
        return byte * kPerProfileUnit;
    }

    NiVector direction = {};
    NiName tableName = {};

    NiVector ahead = {};
    NiShaderTable profile;
};

} // namespace

constinit const NiProcClass kNiDirectedClass = NiClassOf<NiDirectedData>("directed");
