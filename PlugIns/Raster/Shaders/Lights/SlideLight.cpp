/*
 * Projects an image from a point, as a slide projector does. Prepare builds the projector's frame,
 * fetches the image and works out the half angles it covers; Transform turns the frame into the
 * camera's space. Shade takes the directions that LightDirection stored, expresses them in that
 * frame and looks up the image by angle. Samples outside the image, or behind the projector, get
 * black.
 */
#include "PlugIns/Raster/Shaders/Lights/LightData.h"
#include "PlugIns/Raster/Shaders/Support/TableSampling.h"

namespace {

// Turns a direction towards the projector into its own frame, where z is positive in front of it.
NiMatrix OrientationOf(const NiLightFrame& frame)
{
    const NiVector side = NiVecCross(frame.direction, frame.up);
    NiMatrix axes;
    for (int row = 0; row < 3; ++row) {
        // All three axes are negated because lastDirs points from the surface back to the light,
        // against the way the projector looks. A point straight ahead thus gets a z of +1.
        axes[row][0] = -side[row];
        axes[row][1] = -frame.up[row];
        axes[row][2] = -frame.direction[row];
    }
    return NiMatNormalXform(axes);
}

// A projector. It has no colour but the image's: the working colour is what the occluders leave of white.
struct NiSlideData : NiPointLightData {
    NiStatus Create()
    {
        return NiNewParamTable(*instance, {{"position", position},
                                           {"direction", direction},
                                           {"up", up},
                                           {"name", name},
                                           {"flags", flags},
                                           {"dist", dist}});
    }

    void GetInfo(NiNeeds& needs) { needs |= kNeeds; }

    NiStatus Prepare(NiNeeds offered)
    {
        NiPointLightData::Prepare(offered);
        if (NiVecNormalize(direction, givenFrame.direction) || NiVecNormalize(up, givenFrame.up))
            return INVALID_VECTOR;
        orientation = OrientationOf(givenFrame);
        if (const NiStatus status = NiShaderTableGet(image, Environment(), {.name = name.data()}))
            return status;
        // Shade needs two coordinates, so an image must have two dimensions. Releasing any other
        // table makes Shade see no image and stay black.
        if (image->dimsMinus1 != 1) {
            image.Release();
            return INFO_MISSING;
        }
        // A side of 200 texels at distance 100 gives atan(200 / 200), or 45 degrees each way. The
        // 2.0 keeps the division out of integers.
        const auto halfAngleOf = [&](int32_t side) { return float(std::atan(side / (2.0 * dist))); };
        halfAngle = {halfAngleOf(image->size[0]), halfAngleOf(image->size[1])};
        return NI_OK;
    }

    void Transform(const NiMatrix& transform, const NiMatrix& normalMatrix)
    {
        NiPointLightData::Transform(transform, normalMatrix);
        orientation = OrientationOf(givenFrame.Turned(normalMatrix));
    }

    void Shade(NiShadeContext&, NiColor* out, int count)
    {
        std::fill_n(out, count, kNiBlack);
        if (!image)
            return;
        const NiTableSampling sampling(*image.table, NiMappingMode::Clamp);
        for (int i = 0; i < count; ++i) {
            const NiVector way = NiXformDir(orientation, lastDirs[i]);
            // The place is proportional to the angle, not to its tangent: with a half angle of
            // 0.8, an angle of 0.4 lands at (1 + 0.5) / 2 = 0.75 and -0.8 at 0.
            const NiVector2 angle = {std::atan2(way.x, way.z), std::atan2(way.y, way.z)};
            if (way.z > 0 && std::abs(angle.u) <= halfAngle.u && std::abs(angle.v) <= halfAngle.v)
                out[i] =
                    sampling.ColorAt({(1 + angle.u / halfAngle.u) / 2, (1 + angle.v / halfAngle.v) / 2}) * workColor;
        }
    }

    NiVector direction = {}; // both must be given
    NiVector up = {};
    NiName name = {};
    int32_t dist = 100; // from the lens to the image, in texels

    NiLightFrame givenFrame;
    NiMatrix orientation;
    NiShaderTable image;
    NiVector2 halfAngle = {}; // radians
};

} // namespace

constinit const NiProcClass kNiSlideClass = NiClassOf<NiSlideData>("slide");
