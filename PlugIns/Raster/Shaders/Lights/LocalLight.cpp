/*
 * Lights in all directions from a point, with shadows from rays or from six depth maps that form a
 * cube around it. The cube stays aligned with the world, so Transform brings the world's axes and
 * a view for each face into the camera's space. Shade then uses the directions left by
 * LightDirection, picks a face for each point and acquires that face's map when it is first
 * needed. For rendering the maps, BeginShadowViews settles the distances and NextShadowView hands
 * out the faces one by one. The face number ties kFaces, maps and faceMatrix together, so their
 * order must agree.
 */
#include "PlugIns/Raster/Library/Scene/Renderer.h"
#include "PlugIns/Raster/Shaders/Lights/LightData.h"
#include "PlugIns/Raster/Tables/Context.h"

namespace {

// Rendering and acquiring both use this angle; if they differed, points would be projected to the
// wrong texels.
constexpr float kFaceAngle = 100; // degrees: more than a cube's, so that the filter finds texels beyond the edges

// The cube around the light has a depth map on each face; two faces in turn look along each axis of the world.
constexpr int kFaceCount = 6;
// Even entries look along the positive axis and odd ones along the negative. FaceTowards and the
// filling of axes in Transform both rely on this order.
constexpr NiLightFrame kFaces[kFaceCount] = {
    {{1, 0, 0}, {0, 1, 0}},  {{-1, 0, 0}, {0, 1, 0}}, {{0, 1, 0}, {1, 0, 0}},
    {{0, -1, 0}, {1, 0, 0}}, {{0, 0, 1}, {0, 1, 0}},  {{0, 0, -1}, {0, 1, 0}},
};

int FaceTowards(const NiVector& way)
{
    const float x = std::abs(way.x), y = std::abs(way.y), z = std::abs(way.z);
    // The largest component decides, and ties go to z first, then to y. The vector {-3, 1, 2}
    // gives axis 0 and, being negative there, face 1, which looks along {-1, 0, 0}.
    const int axis = !(z < std::max(x, y)) ? 2 : x > y ? 0 : 1;
    return 2 * axis + (way[axis] > 0 ? 0 : 1);
}

// From a point, in all directions.
struct NiLocalData : NiPointLightData {
    NiStatus Create()
    {
        NiShadowMapParams& views = shadows.params;
        return NiNewParamTable(*instance, {{"position", position},
                                           {"color", color},
                                           {"intensity", intensity},
                                           {"flags", flags},
                                           {"falloff", falloff},
                                           {"minBias", views.minBias},
                                           {"maxBias", views.maxBias},
                                           {"sMapName0", maps[0].name},
                                           {"sMapName1", maps[1].name},
                                           {"sMapName2", maps[2].name},
                                           {"sMapName3", maps[3].name},
                                           {"sMapName4", maps[4].name},
                                           {"sMapName5", maps[5].name},
                                           {"xRes", views.xRes},
                                           {"yRes", views.yRes},
                                           {"resFactor", views.resFactor},
                                           {"numSamples", views.numSamples},
                                           {"hither", views.hither},
                                           {"yon", views.yon},
                                           {"noise", views.noise}});
    }

    void GetInfo(NiNeeds& needs) { needs |= kNeeds | NiLightShadows::NeedsOf(flags, NEED_TRACE); }

    void Prepare(NiNeeds offered)
    {
        NiPointLightData::Prepare(offered);
        shadows.Prepare(flags, offered);
    }

    NiStatus Transform(const NiMatrix& transform, const NiMatrix& normalMatrix)
    {
        // Goes first, because the face views below are built around place.
        NiPointLightData::Transform(transform, normalMatrix);
        if (!shadows.byMaps)
            return NI_OK;
        // The inverse leads from the world to the camera's space. A matrix that cannot be inverted
        // leaves no way to place the cube, so the light fails.
        const std::optional<NiMatrix> toCamera = NiMatInvertAffine(*Environment().pointMatrix);
        if (!toCamera)
            return FAILURE;
        for (int face = 0; face < kFaceCount; ++face) {
            const NiLightFrame frame = kFaces[face].Turned(*toCamera);
            // Faces 0, 2 and 4 look along the positive x, y and z axes, so their turned directions
            // are the world's axes themselves.
            if (face % 2 == 0)
                axes[face / 2] = frame.direction;
            if (const NiStatus status = NiMatLookAt(faceMatrix[face], place, frame.direction, frame.up))
                return status;
        }
        return NI_OK;
    }

    NiStatus Shade(NiShadeContext& context, NiColor* out, int count)
    {
        // When this is false, samples facing away from the light keep the full colour too, since
        // the test for facing is in Shadow.
        const bool hasShadows = shadows.byMaps || (shadows.byRays && MayTraceRays());
        for (int i = 0; i < count; ++i) {
            NiShadowTrace light = {workColor};
            if (const NiStatus status = hasShadows ? Shadow(context, i, light) : NI_OK)
                return status;
            out[i] = light.color;
        }
        NiApplyFalloff(context, out, count);
        return NI_OK;
    }

    NiStatus Shadow(const NiShadeContext& context, int sample, NiShadowTrace& light)
    {
        if (!(NiVecDot(lastDirs[sample], context.N[sample]) > 0)) {
            light.color = kNiBlack;
            return NI_OK;
        }
        // Prepare sets at most one of byMaps and byRays, so past this point the shadows come from
        // maps.
        if (shadows.byRays)
            return shadows.rays.TraceTo(context, sample, place, light);
        // Stays 0 when the face's map is empty, which leaves the sample fully lit.
        float fraction = 0;
        const NiStatus status = ShadowAt(context.P[sample], fraction);
        light.color = NiWithAlpha(light.color * (1 - fraction), 1);
        return status;
    }

    NiStatus ShadowAt(const NiVector& point, float& fraction)
    {
        const NiVector way = point - place;
        // Dot products with the turned axes give the way from the light in world directions, the
        // terms in which the cube's faces are laid out.
        const int face = FaceTowards({NiVecDot(way, axes[0]), NiVecDot(way, axes[1]), NiVecDot(way, axes[2])});
        NiShadowMap& map = maps[face];
        // Each face is acquired on its own when a point first falls on it. An empty map returns
        // NI_OK here and leaves the fraction untouched.
        if (const NiStatus status = map.IsAcquired() ? NI_OK : map.Acquire(Environment(), kFaceAngle);
            status || map.IsEmpty())
            return status;
        const NiVector inView = NiXformPoint(faceMatrix[face], point);
        // The face was chosen because the point lies in front of it, so a negative depth means
        // that the face and its matrix disagree.
        if (inView.z < 0)
            return DMAP_MAPPING_ERROR;
        fraction = map.NiShadowFraction(map.Project(inView), shadows.params, NiBesideMap::LeftOut,
                                        Environment().context->randomState);
        return NI_OK;
    }

    // The distances that the first render fits serve the later ones too.
    NiStatus BeginShadowViews()
    {
        NiShadowMapParams& views = shadows.params;
        shadows.viewCount = 0;
        if (!views.FitsDistances())
            return NI_OK;
        const NiRenderer& renderer = *Environment().renderer;
        NiCorners scene;
        const NiStatus status = NiSceneCorners(renderer, renderer.camera, scene);
        // Writing the range into the parameters is what makes FitsDistances false from then on, so
        // all six faces share one range.
        if (!status)
            NiLocalShadowRange(NiBoxAround(scene), place).FillIn(views.hither, views.yon);
        return status;
    }

    NiStatus NextShadowView(NiCamera& camera, RasterOutputDesc& output, char* name, const NiCamera& currentCamera,
                            const RasterOutputDesc* currentOutput)
    {
        if (shadows.viewCount >= kFaceCount)
            return kNiNoShadowView;
        if (shadows.params.FitsDistances()) // the views are asked for also when their beginning has failed
            return ROOT_EXTENT_REQUIRED;
        // The old count is the face, so the six calls after BeginShadowViews go through kFaces in
        // order, each with its own map.
        const int face = shadows.viewCount++;
        NiShadowViewSlots{camera, output, name, currentCamera, currentOutput}.Fill(shadows.params, maps[face], place,
                                                                                   kFaces[face]);
        camera.viewAngle = kFaceAngle;
        return NI_OK;
    }

    NiLightShadows shadows;
    NiShadowMap maps[kFaceCount];

    NiVector axes[3] = {}; // the world's, in the camera's space
    NiMatrix faceMatrix[kFaceCount];
};

} // namespace

constinit const NiProcClass kNiLocalClass = NiClassOf<NiLocalData>("local");
