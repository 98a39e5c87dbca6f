/*
 * Lights a cone from a point, fading between an inner and an outer opening, with shadows from one
 * depth map or from rays. Prepare turns the openings into a byte table indexed by the cosine of
 * the angle to the axis, and Transform turns the axis and, for maps, the view into the camera's
 * space. Shade looks up the directions that LightDirection stored for the same batch, then applies
 * shadows and falloff. NextShadowView offers a single view, aimed along the same axis and slightly
 * wider than the cone.
 */
#include "PlugIns/Raster/Shaders/Lights/LightData.h"
#include "PlugIns/Raster/Tables/Context.h"

namespace {

// With the margin added, the shadow view opens to at most 160.5 degrees, short of the 180 at which
// a perspective view breaks down.
constexpr float kWidestCone = 160;  // degrees
constexpr float kViewMargin = 0.5f; // by which the shadow view is wider than the cone

// Bytes by the angle from the axis: the share (1 - cosine) / 2 of the way through the table.
NiStatus NiSpotConeTable(NiContext* context, float inner, float outer, int32_t entries, NiTableRef& cone)
{
    NiStatus status = NfTableNew(cone, context, NiResidency::Memory);
    NiTable* const table = cone.get();
    if (!status)
        status = NfTableInit(table, NiDataType::Byte, &entries, NiOrganisation::Array1D);
    // Dropping the table lets LookUpCone report it missing instead of reading one that was not set
    // up.
    if (status) {
        cone.reset();
        return status;
    }
    // An opening is the full angle, so its half is the angle from the axis. With 1024 entries, an
    // opening of 90 degrees gives about 150 and one of 120 gives 256.
    const auto placeOf = [&](float opening) { return entries * (1 - std::cos(NiRadians(opening) / 2)) / 2; };
    const double fading = placeOf(inner), dark = placeOf(outer);
    for (int32_t i = 0; i < entries; ++i)
        table->data[i] = i < fading ? UINT8_MAX : i < dark ? uint8_t(UINT8_MAX * (dark - i) / (dark - fading)) : 0;
    return NfTableSetSample(table, NiSampleType::Table);
}

// From a point, into a cone with a soft rim.
struct NiSpotData : NiPointLightData {
    NiStatus Create()
    {
        NiShadowMapParams& view = shadows.params;
        return NiNewParamTable(*instance, {{"position", position},
                                           {"direction", direction},
                                           {"color", color},
                                           {"intensity", intensity},
                                           {"inner", inner},
                                           {"outer", outer},
                                           {"minBias", view.minBias},
                                           {"maxBias", view.maxBias},
                                           {"sMapName", map.name},
                                           {"xRes", view.xRes},
                                           {"yRes", view.yRes},
                                           {"resFactor", view.resFactor},
                                           {"numSamples", view.numSamples},
                                           {"numEntries", numEntries},
                                           {"hither", view.hither},
                                           {"yon", view.yon},
                                           {"noise", view.noise},
                                           {"flags", flags},
                                           {"falloff", falloff}});
    }

    float Inner() const { return NiLimit(inner, 0, kWidestCone); }
    // The outer opening is at least the inner one: inner 60 with outer 45 gives 60 for both.
    float Outer() const { return NiLimit(outer, Inner(), kWidestCone); }

    void GetInfo(NiNeeds& needs) { needs |= kNeeds | NiLightShadows::NeedsOf(flags, NEED_TRACE); }

    NiStatus Prepare(NiNeeds offered)
    {
        NiPointLightData::Prepare(offered);
        shadows.Prepare(flags, offered);
        const NiStatus status = givenFrame.LookAlong(direction);
        frame = givenFrame;
        // At least one entry is asked for, whatever numEntries holds.
        return status ? status
                      : NiSpotConeTable(Environment().context, Inner(), Outer(), std::max(numEntries, 1), coneTable);
    }

    NiStatus Transform(const NiMatrix& transform, const NiMatrix& normalMatrix)
    {
        NiPointLightData::Transform(transform, normalMatrix);
        // Turned from the given frame, so that repeated transforms do not add up. The view below
        // needs both this frame and the new place.
        frame = givenFrame.Turned(normalMatrix);
        return shadows.byMaps ? NiMatLookAt(viewMatrix, place, frame.direction, frame.up) : NI_OK;
    }

    void Attenuate(const NiOccluderEntry& occluders) { AttenuateWithAlpha(occluders); }

    NiStatus Shade(NiShadeContext& context, NiColor* out, int count)
    {
        float cone[kNiBatch];
        NiStatus status = LookUpCone(cone, count);
        // The angle must be the one that NextShadowView rendered with, or points would project to
        // the wrong texels.
        if (!status && shadows.byMaps && !map.IsAcquired())
            status = map.Acquire(Environment(), Outer() + kViewMargin);
        if (status)
            return status;

        // An empty map means no shadows at all; it does not fall back to rays.
        const bool hasShadows = shadows.byMaps ? !map.IsEmpty() : shadows.byRays && MayTraceRays();
        for (int i = 0; i < count; ++i) {
            NiShadowTrace light = {workColor * (cone[i] * kNiPerByte)};
            // Samples outside the cone are black already, so they cost neither a lookup nor a ray.
            // This also keeps them from asking the map about points outside its view.
            if (hasShadows && cone[i] != 0 && (status = Shadow(context, i, light)))
                return status;
            out[i] = light.color;
        }
        NiApplyFalloff(context, out, count);
        return NI_OK;
    }

    NiStatus LookUpCone(float* bytes, int count) const
    {
        if (!coneTable)
            return INFO_MISSING;
        float places[kNiBatch] = {};
        for (int i = 0; i < count; ++i)
            places[i] = (1 + NiVecDot(lastDirs[i], frame.direction)) / 2;
        return coneTable->vectorSampler(coneTable.get(), places, nullptr, bytes, count);
    }

    NiStatus Shadow(const NiShadeContext& context, int sample, NiShadowTrace& light)
    {
        // The negated comparison also turns a NaN black.
        if (!(NiVecDot(lastDirs[sample], context.N[sample]) > 0))
            light.color = kNiBlack;
        else if (shadows.byMaps)
            light.color = light.color * (1 - ShadowAt(context.P[sample]));
        else
            return shadows.rays.TraceTo(context, sample, place, light);
        return NI_OK;
    }

    float ShadowAt(const NiVector& point) const
    {
        const NiVector inView = NiXformPoint(viewMatrix, point);
        // A point behind the light cannot be projected into the map and counts as fully shadowed.
        if (inView.z < 0)
            return 1;
        return map.NiShadowFraction(map.Project(inView), shadows.params, NiBesideMap::Lit,
                                    Environment().context->randomState);
    }

    void BeginShadowViews() { shadows.viewCount = 0; }

    NiStatus NextShadowView(NiCamera& camera, RasterOutputDesc& output, char* name, const NiCamera& currentCamera,
                            const RasterOutputDesc* currentOutput)
    {
        if (shadows.viewCount != 0)
            return kNiNoShadowView;
        const NiShadowViewSlots slots = {camera, output, name, currentCamera, currentOutput};
        // The camera is filled in and given its angle before NiSpotShadowView receives the slots
        // that lead to it.
        slots.Fill(shadows.params, map, place, frame);
        camera.viewAngle = Outer() + kViewMargin;
        if (shadows.params.FitsDistances()) {
            NiCorners scene;
            NiDepthRange range;
            NiStatus status = NiSceneCorners(*Environment().renderer, currentCamera, scene);
            if (status || (status = NiSpotShadowView(slots, scene, range)))
                return status;
            // The range goes into the camera and not into the parameters, so each render fits its
            // distances anew.
            range.FillIn(camera.hither, camera.yon);
        }
        // Counted once nothing can fail any more, so a view whose fitting failed may be asked for
        // again.
        shadows.viewCount = 1;
        return NI_OK;
    }

    NiVector direction = {}; // away from the light; it must be given
    float inner = 45;        // the openings of the fully lit cone and of the whole, in degrees
    float outer = 45;
    int32_t numEntries = 1024;
    NiLightShadows shadows;
    NiShadowMap map;

    NiLightFrame givenFrame, frame;
    NiTableRef coneTable;
    NiMatrix viewMatrix; // into the map's view
};

} // namespace

constinit const NiProcClass kNiSpotClass = NiClassOf<NiSpotData>("spot");
