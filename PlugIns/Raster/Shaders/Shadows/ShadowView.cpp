/*
 * Computes the views from which shadow maps are rendered. Fill writes a camera and output for a
 * light, and the fitting functions derive distances and sizes from the scene's bounding box and
 * the camera's view volume. Where eight corners stand for these, they are brought into the lights'
 * space first, then into the light's own frame, to be compared there as boxes. NiSpotShadowView
 * reads the light's camera from the slots, so Fill has to come before it.
 */
#include "PlugIns/Raster/Shaders/Shadows/ShadowView.h"

#include "PlugIns/Raster/Library/Geometry/Bounds.h"
#include "PlugIns/Raster/Library/Scene/Renderer.h"
#include "PlugIns/Raster/Shaders/Support/Arithmetic.h"

#include <cstring>

namespace {

constexpr float kNearPerFar = 0.01f; // for a light in the midst of the scene

bool HasExtraMatrix(const NiCamera& camera)
{
    return (camera.flags & (CAMERA_HAS_MATRIX | CAMERA_EXTRA_MATRIX)) == CAMERA_EXTRA_MATRIX;
}

// The half sides of the picture, in those of the view angle.
NiVector2 ReachOf(const RasterOutputDesc* output)
{
    if (!output)
        return {1, 1};
    const float aspect = output->aspectX / output->aspectY;
    // OUTPUT_FIT_X outranks OUTPUT_FIT_Y, and with neither the angle spans the shorter side: an
    // aspect of 1.5 gives {1.5, 1}, one of 0.5 gives {1, 2}.
    const bool angleSpansHeight = !(output->flags & OUTPUT_FIT_X) && ((output->flags & OUTPUT_FIT_Y) || aspect > 1);
    return angleSpansHeight ? NiVector2{aspect, 1} : NiVector2{1, 1 / aspect};
}

// The camera's view volume, in the lights' space.
NiStatus ViewVolumeOf(const NiShadowViewSlots& slots, NiCorners& corners)
{
    NiMatrix view;
    if (const NiStatus status = NiEyeMatrix(slots.currentCamera, view))
        return status;
    const std::optional<NiMatrix> back = NiMatInvertAffine(view);
    if (!back)
        return FAILURE;
    corners = NiCameraFrustumCorners(slots.currentCamera, slots.currentOutput);
    for (NiVector& corner : corners)
        corner = NiXformPoint(*back, corner);
    return NI_OK;
}

} // namespace

NiVector NiPerpendicularUnit(const NiVector& d)
{
    // The vector d must have unit length. The helper axis is one that d leans on less: for (0, 1,
    // 0) the y axis would leave a zero vector, so x is taken.
    const bool isSteep = std::abs(d.x) <= std::abs(d.y) && std::abs(d.z) < std::abs(d.y);
    return NiVecUnit(isSteep ? NiVector{1, 0, 0} - d * d.x : NiVector{0, 1, 0} - d * d.y);
}

NiStatus NiLightFrame::LookAlong(const NiVector& way)
{
    const NiStatus status = NiVecNormalize(way, direction);
    up = NiPerpendicularUnit(direction);
    return status;
}

NiLightFrame NiLightFrame::Turned(const NiMatrix& normalMatrix) const
{
    return {NiXformDirNormalize(normalMatrix, direction), NiXformDirNormalize(normalMatrix, up)};
}

void NiShadowViewSlots::Fill(const NiShadowMapParams& params, const NiShadowMap& map, const NiVector& eye,
                             const NiLightFrame& frame) const
{
    camera = {};
    camera.eye = eye;
    camera.aim = frame.direction;
    camera.up = frame.up;
    camera.viewAngle = 0;
    // These may still be kFitted here, for NiDepthRange::FillIn to replace.
    camera.hither = params.hither;
    camera.yon = params.yon;
    if (HasExtraMatrix(currentCamera)) {
        camera.flags |= CAMERA_EXTRA_MATRIX;
        camera.matrix = currentCamera.matrix;
    }
    output = {.width = NiTruncate<int16_t>(params.xRes),
              .height = NiTruncate<int16_t>(params.yRes),
              .appData = currentOutput ? currentOutput->appData : nullptr};
    static_assert(sizeof map.name <= kNiShadowMapNameSize);
    std::strcpy(name, map.name.data());
}

NiStatus NiEyeMatrix(const NiCamera& camera, NiMatrix& out)
{
    NiCamera plain = camera;
    // Without the extra matrix the result starts from the lights' space, in which the corners are
    // held.
    plain.flags &= ~CAMERA_EXTRA_MATRIX;
    return NiCameraViewMatrix(plain, out);
}

NiCorners NiCameraFrustumCorners(const NiCamera& camera, const RasterOutputDesc* output)
{
    const NiVector2 reach = ReachOf(output);
    const float tangent = float(std::tan(NiRadians(camera.viewAngle) / 2));
    NiCorners corners;
    NiVector* corner = corners.data();
    // The order matters to NiFitShadowView: z changes slowest and y fastest, so 0 and 1 differ in
    // y, 0 and 2 in x, and 0 and 4 in z.
    for (const float z : {camera.hither, camera.yon}) {
        const float half = camera.IsPerspective() ? z * tangent : camera.viewSize / 2;
        for (const float x : {-reach.u, reach.u}) {
            for (const float y : {-reach.v, reach.v})
                *corner++ = {x * half, y * half, z};
        }
    }
    return corners;
}

NiStatus NiSceneCorners(const NiRenderer& renderer, const NiCamera& camera, NiCorners& corners)
{
    const NiState& root = *renderer.rootState;
    if (root.bound.kind != NiBoundKind::Box)
        return ROOT_EXTENT_REQUIRED;
    // An extra matrix applies to the objects, so the box needs it to reach the lights' space.
    const NiMatrix matrix = HasExtraMatrix(camera) ? NiMatMultiply(root.transform, camera.matrix) : root.transform;
    for (int i = 0; i < kNiBoxCorners; ++i)
        corners[i] = NiXformPoint(matrix, NiBoxCorner(root.bound.box, i));
    return NI_OK;
}

NiBox NiBoxAround(const NiCorners& corners, const NiMatrix& matrix)
{
    return NiBoxAround(corners.size(), [&](size_t i) { return NiXformPoint(matrix, corners[i]); });
}

NiStatus NiFitShadowView(const NiShadowViewSlots& slots, const NiCorners& scene, const NiLightFrame& frame,
                         NiFittedView& view)
{
    NiCorners volume;
    if (const NiStatus status = ViewVolumeOf(slots, volume))
        return status;
    // An origin for the frame, picked from corners of the volume; it is added back to the centre
    // below, so it need not be the exact middle.
    const NiVector reference =
        NiVector{volume[0].x + volume[2].x, volume[0].y + volume[1].y, volume[0].z + volume[4].z} * 0.5f;
    NiMatrix toFrame;
    if (const NiStatus status = NiMatLookAt(toFrame, reference, frame.direction, frame.up))
        return status;

    // Across the light only what both cover matters; towards it, casters outside the view do too.
    const NiBox seen = NiBoxUnion(NiBoxAround(volume, toFrame), {}), filled = NiBoxAround(scene, toFrame);
    const NiVector low = {std::max(seen.min.x, filled.min.x), std::max(seen.min.y, filled.min.y),
                          std::max(seen.min.z, filled.min.z)};
    // In z, a view from -5 to 5 and a scene from -20 to 8 give -5 to 8, hence a halfDepth of 6.5.
    const NiVector high = {std::min(seen.max.x, filled.max.x), std::min(seen.max.y, filled.max.y),
                           std::max(seen.max.z, filled.max.z)};
    const NiVector middle = (low + high) * 0.5f, extent = high - low;
    view.center =
        reference + NiVecCross(frame.up, frame.direction) * middle.x + frame.up * middle.y + frame.direction * middle.z;
    view.halfDepth = extent.z / 2;
    view.size =
        std::max(std::abs(extent.x), std::abs(extent.y)); // where they don't meet, a view of nothing that is seen
    return NI_OK;
}

void NiDepthRange::FillIn(float& hither, float& yon) const
{
    if (hither == NiShadowMapParams::kFitted)
        hither = near;
    if (yon == NiShadowMapParams::kFitted)
        yon = far;
}

NiDepthRange NiLocalShadowRange(const NiBox& scene, const NiVector& position)
{
    const NiVector toMin = scene.min - position, toMax = scene.max - position;
    NiDepthRange range = {-toMax.x, -toMin.x};
    for (int axis = 0; axis < 3; ++axis) {
        for (const NiDepthRange& face :
             {NiDepthRange{-toMax[axis], -toMin[axis]}, NiDepthRange{toMin[axis], toMax[axis]}}) {
            // A face that has the whole scene behind it does not widen the range.
            if (face.far > 0)
                range = {std::min(range.near, face.near), std::max(range.far, face.far)};
        }
    }
    // A perspective view needs a near distance above 0; with a far of 50 it becomes 0.5.
    if (range.near <= 0)
        range.near = range.far * kNearPerFar;
    return range;
}

NiStatus NiSpotShadowView(const NiShadowViewSlots& slots, const NiCorners& scene, NiDepthRange& range)
{
    constexpr float kUsualNear = 5;
    constexpr float kSmallScene = 10;
    NiCorners volume;
    NiMatrix toLight;
    NiStatus status = ViewVolumeOf(slots, volume);
    if (!status)
        status = NiMatLookAt(toLight, slots.camera.eye, slots.camera.aim, slots.camera.up);
    if (status)
        return status;

    const NiBox filled = NiBoxAround(scene, toLight);
    // The far end stops where the view volume does, since shadows beyond it are not seen; the near
    // end keeps casters outside the view.
    range = {filled.min.z, std::min(filled.max.z, NiBoxAround(volume, toLight).max.z)};
    // A near of 0 or less becomes 5 where far is 200, but 0.08 where far is 8, which 5 would
    // nearly reach.
    if (range.near <= 0)
        range.near = range.far <= 0 || range.far > kSmallScene ? kUsualNear : range.far * kNearPerFar;
    // A scene behind the light, with far at -3, ends up as 5 to 6, so the range is not reversed.
    if (range.far < range.near)
        range.far = range.near + 1;
    return NI_OK;
}
