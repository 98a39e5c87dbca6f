/*
 * Works out how much of a light reaches a sample by following a ray from one occluder to the next
 * and multiplying the light's colour by what each lets through. NiShadowRays builds the ray and
 * tries the primitive that stopped the previous one, then the whole scene. An occluder's intrinsic
 * colour decides where it suffices; otherwise the occluder is shaded in a context of its own, with
 * secondary rays switched off meanwhile.
 */
#include "PlugIns/Raster/Shaders/Rays/ShadowRays.h"

#include "PlugIns/Raster/Library/Geometry/Primitive.h"
#include "PlugIns/Raster/Library/Scene/ShadeEnv.h"
#include "PlugIns/Raster/Shaders/Rays/HitContext.h"
#include "PlugIns/Raster/Shaders/Support/Arithmetic.h"
#include "PlugIns/Raster/Tables/Context.h"

namespace {

constexpr uint32_t kShadowQuery = RAY_NEAREST | RAY_SHADOW;

// An occluder is shaded only to learn how much it lets through: neither it nor its lights send rays of their own.
class WithoutRays {
public:
    explicit WithoutRays(NiHitContext& context) : context(context) { Mark(NO_SECONDARY_RAYS); }
    ~WithoutRays() { Mark(0); }

private:
    void Mark(uint16_t bit)
    {
        const auto mark = [bit](NiProcInstance& instance) {
            instance.linkBits = (instance.linkBits & ~NO_SECONDARY_RAYS) | bit;
        };
        mark(context.Surface());
        for (NiLightRecord& light : context.lights)
            mark(*light.instance);
    }

    NiHitContext& context;
};

// Where shading fails, `sample` stays as it is; the failure shows when the occluder itself is drawn.
NiStatus ShadeOccluder(NiShadeEnv& environment, const NiRay& ray, const NiHitRecord& hit, NiColorSample& sample)
{
    NiHitContext context(environment, ray, hit);
    NiStatus status = context.Open();
    if (status || !context.CanShade())
        return status;
    // Declared after the context, so it is destroyed first and clears the marks while the
    // context's lights can still be reached.
    const WithoutRays quiet(context);
    context.results[0] = sample;
    status = NiShadeLights(context, 0, 1);
    if (!status)
        status = NiProcShade(context.Surface(), context, context.results, 1);
    if (!status)
        sample = context.results[0];
    return status & TERMINATE ? status : NI_OK;
}

NiStatus LookAtOccluder(NiShadeEnv& environment, const NiRay& ray, const NiHitRecord& hit, NiColorSample& sample)
{
    sample = NiSampleOf(kNiWhite);
    NiProcInstance* const surface = hit.primitive->surface;
    // Surfaces with neither need keep the preset white and are not asked for a colour.
    if (!surface || surface->HasFailed() || !(surface->needs & (PROC_TRANSPARENT | NEED_REFRACT)))
        return NI_OK;
    const NiStatus status = surface->slots.GetColor(*surface, sample, NiSurfaceColor::Intrinsic);
    if (status == NO_INTRINSIC_COLOR || (!status && (surface->needs & PROC_ACTIVE)))
        return ShadeOccluder(environment, ray, hit, sample);
    return status;
}

// False when the ray ends there. It goes further than rounding can hold it back: between two surfaces in one plane it
// would otherwise meet each in turn, perhaps for ever.
bool MovePast(NiRay& ray, const NiHitRecord& hit)
{
    constexpr float kRounding = 16 * std::numeric_limits<float>::epsilon();
    // The extra grows with the coordinates, as rounding does: an origin of length 1000 and a hit
    // at 24 add about 0.002.
    const float step = hit.t + kRounding * (NiVecLength(ray.origin) + hit.t);
    // Noted before the subtraction, because 0 means unlimited: a distance used up exactly has to
    // end the ray, not free it.
    const bool isBounded = ray.maxDistance != 0;
    ray.origin = ray.At(step);
    ray.source = hit.primitive;
    if (isBounded)
        ray.maxDistance -= step;
    return !isBounded || ray.maxDistance > 0;
}

} // namespace

NiStatus NiTraceShadow(NiShadeEnv& environment, NiPrimitive* object, NiRay ray, NiShadowTrace& trace)
{
    // The light's colour is carried over while the earlier hit and occluder are cleared; a null
    // object then leaves the light unchanged.
    trace = {trace.color};
    if (!object)
        return NI_OK;
    float tolerance = 1;
    if (object != environment.sceneRoot) {
        if (const NiStatus status = NiRayToleranceScale(*environment.renderer, *object, ray, tolerance, kShadowQuery))
            return status;
    }

    ray.depth |= kNiShadowRayMark;
    for (;;) {
        NiHit hit;
        ray.id = environment.context->rayCounter++;
        if (const NiStatus status = NiIntersect(environment, *object, {ray, kShadowQuery, tolerance}, hit);
            status || !hit)
            return status;
        NiColorSample occluder;
        if (const NiStatus status = LookAtOccluder(environment, ray, *hit, occluder))
            return status;
        const float opacity = occluder.color.a;
        if (opacity >= 1) {
            trace = {kNiBlack, true, hit->primitive};
            return NI_OK;
        }
        // An opacity of 0.25 with a filter of 1 leaves 0.75 of the light, and a second such
        // surface 0.5625.
        trace = {trace.color * NiWithAlpha(occluder.filter * (1 - opacity), opacity), true};
        if (!MovePast(ray, *hit))
            return NI_OK;
    }
}

NiStatus NiShadowRays::TraceAlong(const NiShadeContext& context, int sample, const NiVector& direction,
                                  NiShadowTrace& trace)
{
    return Trace(context, sample, {.direction = direction}, trace);
}

NiStatus NiShadowRays::TraceTo(const NiShadeContext& context, int sample, const NiVector& point, NiShadowTrace& trace)
{
    const NiVector way = point - context.P[sample];
    // Limited to the light's distance, so what lies beyond the light casts no shadow here.
    return Trace(context, sample, {.direction = NiVecUnit(way), .maxDistance = NiVecLength(way)}, trace);
}

NiStatus NiShadowRays::Trace(const NiShadeContext& context, int sample, NiRay ray, NiShadowTrace& trace)
{
    NiShadeEnv& environment = *context.trace;
    ray.source = context.hits ? context.hits[sample].primitive : nullptr;
    // With no primitive to pass over, the ray has to start clear of the surface.
    ray.origin = ray.source ? context.P[sample] : context.P[sample] + ray.direction;

    const NiColor light = trace.color;
    NiStatus status = NiTraceShadow(environment, lastOccluder, ray, trace);
    if (!status && !trace.opaque) {
        // The first try may have dimmed the light through a partly transparent surface, which the
        // scene's trace can meet again, so it starts over from the full colour.
        trace = {light};
        status = NiTraceShadow(environment, environment.sceneRoot, ray, trace);
    }
    // Null after a ray that got through, so the next one goes straight to the scene.
    lastOccluder = trace.opaque;
    return status;
}
