/*
 * Lights from a point but casts soft shadows by tracing rays to random points on a sphere around
 * it. Prepare picks the points once, Transform moves them with the light, and Shade averages what
 * arrives from them at each sample. All samples ask the same points in the same order until the
 * next Prepare.
 */
#include "PlugIns/Raster/Shaders/Lights/LightData.h"
#include "PlugIns/Raster/Tables/Context.h"

namespace {

NiVector RandomDirection(uint16_t& random)
{
    for (;;) {
        const NiVector way = {float(NiRandom(random)), float(NiRandom(random)), float(NiRandom(random))};
        // A zero vector has no direction to normalize, so it is drawn again.
        if (way != NiVector{})
            return NiVecUnit(way);
    }
}

// A ball of light, whose shadows have soft edges.
struct NiSphereLightData : NiPointLightData {
    struct Point {
        NiVector given, placed;
    };

    NiStatus Create()
    {
        return NiNewParamTable(*instance, {{"position", position},
                                           {"color", color},
                                           {"intensity", intensity},
                                           {"flags", flags},
                                           {"radius", radius},
                                           {"maxsamples", maxsamples},
                                           {"minsamples", minsamples}});
    }

    void GetInfo(NiNeeds& needs) { needs |= kNeeds | (flags & LIGHT_RAY_SHADOW ? NEED_TRACE_POINT : 0); }

    NiStatus Prepare(NiNeeds offered)
    {
        NiPointLightData::Prepare(offered);
        rays = {};
        // At least one point is kept even for a maxsamples of zero or less.
        if (!points.Resize(std::max<int16_t>(maxsamples, 1)))
            return NO_MEMORY;
        for (Point& point : points)
            point.given = point.placed = position + RandomDirection(Environment().context->randomState) * radius;
        return NI_OK;
    }

    void Transform(const NiMatrix& transform, const NiMatrix& normalMatrix)
    {
        NiPointLightData::Transform(transform, normalMatrix);
        // Moves the given point rather than the placed one, so repeated transforms do not add up.
        for (Point& point : points)
            point.placed = NiXformPoint(transform, point.given);
    }

    NiStatus Shade(NiShadeContext& context, NiColor* out, int count)
    {
        // The check for points also protects Shadow, where an empty array would give clamp a lower
        // bound above its upper one and leave nothing to divide by.
        const bool hasShadows = (flags & LIGHT_RAY_SHADOW) && MayTraceRays() && !points.empty();
        for (int i = 0; i < count; ++i) {
            NiColor arriving = workColor;
            if (const NiStatus status = hasShadows ? Shadow(context, i, arriving) : NI_OK)
                return status;
            out[i] = arriving;
        }
        return NI_OK;
    }

    // All points are asked only where the first few disagree.
    NiStatus Shadow(const NiShadeContext& context, int sample, NiColor& arriving)
    {
        const int few = std::clamp<int>(minsamples, 1, int(points.size()));
        int asked = 0, blocked = 0;
        NiColor sum = {};
        for (const Point& point : points) {
            NiShadowTrace light = {workColor};
            if (const NiStatus status = rays.TraceTo(context, sample, point.placed, light))
                return status;
            sum = sum + light.color;
            blocked += light.hit;
            // With the defaults, five rays are traced first. If none or all five are blocked the
            // sample is done; if two are, the remaining 25 follow. The equality holds once, so
            // agreement is not tested again later.
            if (++asked == few && (blocked == 0 || blocked == few))
                break;
        }
        // Divides by the rays really traced, 5 or 30 with the defaults. Alpha is left as it was in
        // the working colour.
        NiSetRGB(arriving, sum * (1 / float(asked)));
        return NI_OK;
    }

    float radius = 100;
    int16_t minsamples = 5;
    int16_t maxsamples = 30;

    NiArray<Point> points; // on its surface
    NiShadowRays rays;
};

} // namespace

constinit const NiProcClass kNiSphereLightClass = NiClassOf<NiSphereLightData>("sphere");
