/*
 * Lights all points from one direction, with shadows from a depth map, from rays or not at all.
 * Prepare picks the kind of shadow and builds the frame, Transform turns that frame into the
 * camera's space, and Shade reads it for each sample. The same frame aims the parallel view that
 * NextShadowView sets up for rendering the map. The map is acquired by the first Shade that needs
 * it, and viewMatrix is made at that moment.
 */
#include "PlugIns/Raster/Library/Scene/Renderer.h"
#include "PlugIns/Raster/Shaders/Lights/LightData.h"
#include "PlugIns/Raster/Tables/Context.h"

#include <cfloat>

namespace {

constexpr float kFitted = NiShadowMapParams::kFitted;
constexpr float kEyeDistance = 1.5f; // of a fitted view from its centre, in half depths

// From one direction, like the sun.
struct NiInfiniteData : NiLightData {
    NiStatus Create()
    {
        NiShadowMapParams& maps = shadows.params;
        return NiNewParamTable(*instance, {{"direction", direction},
                                           {"color", color},
                                           {"intensity", intensity},
                                           {"flags", flags},
                                           {"minBias", maps.minBias},
                                           {"maxBias", maps.maxBias},
                                           {"sMapName", map.name},
                                           {"xRes", maps.xRes},
                                           {"yRes", maps.yRes},
                                           {"resFactor", maps.resFactor},
                                           {"numSamples", maps.numSamples},
                                           {"hither", maps.hither},
                                           {"yon", maps.yon},
                                           {"noise", maps.noise},
                                           {"camOrigin", camOrigin},
                                           {"projPlaneSize", projPlaneSize}});
    }

    void GetInfo(NiNeeds& needs) { needs |= NiLightShadows::NeedsOf(flags); }

    NiStatus Prepare(NiNeeds offered)
    {
        ResetLight();
        shadows.Prepare(flags, offered);
        const NiStatus status = givenFrame.LookAlong(direction);
        // Copied even when LookAlong fails, so that frame matches the parameters before a
        // Transform has turned it.
        frame = givenFrame;
        return status;
    }

    void Transform(const NiMatrix&, const NiMatrix& normalMatrix) { frame = givenFrame.Turned(normalMatrix); }
    void LightDirection(NiShadeContext&, NiVector* out, int count) { std::fill_n(out, count, frame.direction); }

    NiStatus Shade(NiShadeContext& context, NiColor* out, int count)
    {
        // Acquires the map on first use. Later batches find it acquired and go straight on, so
        // viewMatrix keeps the frame of that first batch.
        if (const NiStatus status = shadows.byMaps && !map.IsAcquired() ? AcquireMap() : NI_OK)
            return status;
        // Without usable shadows the colour goes out unchanged, even for samples facing away. The
        // test for facing below belongs to the shadowed path alone.
        if (!(shadows.byMaps ? !map.IsEmpty() : shadows.byRays && MayTraceRays())) {
            std::fill_n(out, count, workColor);
            return NI_OK;
        }
        for (int i = 0; i < count; ++i) {
            NiShadowTrace light = {workColor};
            // Written as a negated comparison so that a NaN from a bad normal also ends up black.
            // Samples facing away need neither a map lookup nor a ray.
            if (!(NiVecDot(frame.direction, context.N[i]) > 0))
                light.color = kNiBlack;
            else if (shadows.byMaps)
                light.color = NiWithAlpha(workColor * (1 - ShadowAt(context.P[i])), 1);
            else if (const NiStatus status = shadows.rays.TraceAlong(context, i, frame.direction, light))
                return status;
            out[i] = light.color;
        }
        return NI_OK;
    }

    // The map knows where it was rendered from, in the world.
    NiStatus AcquireMap()
    {
        NiMatrix toCamera;
        NiStatus status = NiEyeMatrix(Environment().renderer->camera, toCamera);
        if (status || (status = map.Acquire(Environment())))
            return status;
        const auto& [x, y, z] = map.View().eye;
        // The eye stored with the map is in world space and is brought into the camera's space,
        // where the shaded points are. The frame points towards the light, so the view looks along
        // its negative.
        return NiMatLookAt(viewMatrix, NiXformPoint(toCamera, {x, y, z}), -frame.direction, frame.up);
    }

    float ShadowAt(const NiVector& point) const
    {
        const NiDepthRecord& view = map.View();
        const NiVector p = NiXformPoint(viewMatrix, point);
        // A parallel view needs no division by depth. With a plane size of 10 and a width of 512,
        // p.x = 2.5 gives (0.25 + 0.5) * 512 = 384, and p.x = 0 falls in the middle at 256.
        const NiVector inWindow = {(p.x / view.planeSize + 0.5f) * float(view.width),
                                   (p.y / view.planeSize + 0.5f) * float(view.height), p.z};
        return map.NiShadowFraction(inWindow, shadows.params, NiBesideMap::Lit, Environment().context->randomState);
    }

    void BeginShadowViews() { shadows.viewCount = 0; }

    NiStatus NextShadowView(NiCamera& camera, RasterOutputDesc& output, char* name, const NiCamera& currentCamera,
                            const RasterOutputDesc* currentOutput)
    {
        // The count is set before anything can fail, so a failed fit also uses up the single view
        // until BeginShadowViews resets it.
        if (std::exchange(shadows.viewCount, 1) != 0)
            return kNiNoShadowView;
        const NiShadowViewSlots slots = {camera, output, name, currentCamera, currentOutput};
        // One coordinate left at FLT_MAX is enough for the whole eye to be fitted.
        const bool fitsEye = camOrigin.x == FLT_MAX || camOrigin.y == FLT_MAX || camOrigin.z == FLT_MAX;
        NiCorners scene;
        NiFittedView fitted;
        NiStatus status = NiSceneCorners(*Environment().renderer, currentCamera, scene);
        if (!status && (fitsEye || projPlaneSize == kFitted || shadows.params.FitsDistances()))
            status = NiFitShadowView(slots, scene, frame, fitted);
        if (status)
            return status;

        // Puts the eye outside the fitted depth. With a half depth of 10 it stands 15 from the
        // centre, and the distances run from 5 to 25.
        const float distance = fitted.halfDepth * kEyeDistance;
        slots.Fill(shadows.params, map, fitsEye ? fitted.center + frame.direction * distance : camOrigin,
                   {-frame.direction, frame.up});
        camera.projection = NiProjection::Parallel;
        camera.viewSize = projPlaneSize == kFitted ? fitted.size : projPlaneSize;
        NiDepthRange{distance - fitted.halfDepth, distance + fitted.halfDepth}.FillIn(camera.hither, camera.yon);
        return NI_OK;
    }

    NiVector direction = {-1, -1, -1};                // towards the light
    NiVector camOrigin = {FLT_MAX, FLT_MAX, FLT_MAX}; // the eye of its shadow view, fitted unless it is given
    float projPlaneSize = kFitted;
    NiLightShadows shadows;
    NiShadowMap map;

    NiLightFrame givenFrame, frame;
    NiMatrix viewMatrix; // into the map's view; made once, with the map
};

} // namespace

constinit const NiProcClass kNiInfiniteClass = NiClassOf<NiInfiniteData>("infinite");
