/*
 * Works out the scale and offset that take points from eye space to pixels and depth, and applies
 * them to vertices. NiViewPortSetup fills the view box from the output and the camera, and has to
 * run before the other two use it. NiDivideByW projects a vertex in place and scales its surface
 * coordinates and object point to match. NiClipInfo keeps the inverse factors.
 */
#include "PlugIns/Raster/Library/Geometry/ViewBox.h"

#include "PlugIns/Raster/Library/Geometry/Vertex.h"
#include "PlugIns/Raster/Library/Scene/OutputDescription.h"

namespace {

constexpr double kHalfRadiansPerDegree = 3.14159 / 360;
constexpr double kNearDepth = 1;
constexpr double kDepthRange = 32766;
constexpr float kAttributeScaleAtNearPlane = 32768;
constexpr float kParallelAttributeScale = 256;

void FitAspect(NiViewBox& viewBox, uint16_t flags)
{
    // OUTPUT_FIT_X wins if both flags are set; with neither, the smaller aspect decides. Aspects
    // of 1 and 0.75 fit y: the factor is 0.75 and scale.x shrinks by it.
    const bool fitsX = (flags & OUTPUT_FIT_X) || (!(flags & OUTPUT_FIT_Y) && viewBox.aspectX <= viewBox.aspectY);
    viewBox.aspectFactor = fitsX ? viewBox.aspectX / viewBox.aspectY : viewBox.aspectY / viewBox.aspectX;
    (fitsX ? viewBox.scale.y : viewBox.scale.x) *= viewBox.aspectFactor;
}

void Magnify(NiViewBox& viewBox, double factor)
{
    viewBox.scale.x = float(viewBox.scale.x * factor);
    viewBox.scale.y = float(viewBox.scale.y * factor);
}

} // namespace

void NiViewPortSetup(NiViewBox& viewBox, const RasterOutputDesc& output, const NiCamera& camera)
{
    const float width = output.width, height = output.height;
    viewBox.projection = camera.IsPerspective() ? NiProjection::Perspective : NiProjection::Parallel;
    viewBox.range = {{0, 0, camera.hither}, {width, height, camera.yon}};
    viewBox.aspectX = output.aspectX;
    viewBox.aspectY = output.aspectY;
    viewBox.scale = {width / 2, height / 2, 0};
    viewBox.offset = {width / 2 + output.centerX, height / 2 - output.centerY, 0}; // y grows upwards
    FitAspect(viewBox, output.flags);

    if (viewBox.IsPerspective()) {
        // An angle of 90 degrees gives a focal factor of about 1, which leaves the scale as it is.
        const double focal = 1 / std::tan(camera.viewAngle * kHalfRadiansPerDegree);
        const double share = 1 - double(camera.hither) / camera.yon;
        // Builds on the factor that FitAspect has left, so it must follow that call.
        viewBox.aspectFactor = float(std::max(width, height) * focal * viewBox.aspectFactor / 2);
        Magnify(viewBox, focal);
        // Chosen so that scale.z / z + offset.z runs from 1 at hither to 32767 at yon. For hither
        // 1 and yon 2 the share is 0.5, the scale -65532 and the offset 65533. The two distances
        // must differ, and yon must not be 0.
        viewBox.scale.z = float(-camera.hither / share * kDepthRange);
        viewBox.offset.z = float(kDepthRange / share + kNearDepth);
    } else {
        // Half the width times 2 / viewSize makes width / viewSize pixels per unit, before the
        // aspect.
        Magnify(viewBox, 2.0 / camera.viewSize);
        // Depth is linear here, with the same ends: 1 at hither and 32767 at yon.
        viewBox.scale.z = float(kDepthRange / (double(camera.yon) - camera.hither));
        viewBox.offset.z = float(kNearDepth - double(viewBox.scale.z) * camera.hither);
    }

    viewBox.cropped = output.flags & OUTPUT_CROPPED;
    // Without cropping the crop is the full range, so it can be used either way.
    viewBox.crop = viewBox.range;
    if (viewBox.cropped)
        viewBox.crop = {{float(output.windowColumns[0]), float(output.windowRows[0]), camera.hither},
                        {float(output.windowColumns[1]), float(output.windowRows[1]), camera.yon}};
}

void NiDivideByW(float* vertex, NiNeeds mask, const NiViewBox& viewBox)
{
    // Copied first, because the factor below needs the z from before the projection. In
    // perspective a z of 0 cannot be divided by, and the vertex stays as it was.
    const NiVector position = NiVectorAt(vertex);
    if (viewBox.IsPerspective() && position.z == 0)
        return;
    NiStoreVector(viewBox.Project(position), vertex);
    if (!(mask & (NEED_UV | NEED_OBJECT_POINT)))
        return;
    // In perspective the factor falls with distance: with hither at 1 it is 32768 there and 8192
    // at z = 4.
    const float factor = viewBox.IsPerspective() ? viewBox.range.min.z * kAttributeScaleAtNearPlane / position.z
                                                 : kParallelAttributeScale;
    // UV and object point are neighbours in kNiVertexGroups, so one run covers whichever of them
    // is present and ends where tangents would begin.
    for (int i = NiVarOffset(mask, NEED_UV), end = NiVarOffset(mask, NEED_TANGENTS); i < end; ++i)
        vertex[i] *= factor;
}

// attributeScale undoes the factor of NiDivideByW except for its division by z, so in perspective
// a value comes back as value / z. Its initializer reads `perspective`, which must therefore be
// declared before it. The three scales must not be 0.
NiClipInfo::NiClipInfo(const NiViewBox& viewBox)
    : perspective(viewBox.IsPerspective()),
      inverseScale{1 / viewBox.scale.x, 1 / viewBox.scale.y, 1 / viewBox.scale.z},
      offset(viewBox.offset),
      depthScale(viewBox.scale.z),
      attributeScale(1 / (perspective ? viewBox.range.min.z * kAttributeScaleAtNearPlane : kParallelAttributeScale))
{
}
