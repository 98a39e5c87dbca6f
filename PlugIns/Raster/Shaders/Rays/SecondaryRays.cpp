/*
 * Follows reflected and refracted rays from shaded samples and returns the colour they find. AddTo
 * builds the rays and passes them to NiTraceRay, which intersects the scene and shades the hit in
 * a context of its own. The surface met there may trace further rays, so the recursion is held
 * back by maxRayDepth and, where it is set, pruningWeight. Rays that hit nothing go to the
 * environment procedure, which is made at the first miss and kept in the shared NiShadeEnv.
 */
#include "PlugIns/Raster/Shaders/Rays/SecondaryRays.h"

#include "PlugIns/Raster/Library/Geometry/Polygon.h"
#include "PlugIns/Raster/Library/Scene/ProcList.h"
#include "PlugIns/Raster/Library/Scene/Renderer.h"
#include "PlugIns/Raster/Shaders/Rays/HitContext.h"
#include "PlugIns/Raster/Shaders/Support/Arithmetic.h"
#include "PlugIns/Raster/Tables/Context.h"

namespace {

constexpr NiColorSample kUnusableSurface = NiSampleOf({0, 0, 1, 1});

// The ray keeps the incoming direction, which callers may turn, and leaves maxDistance at its
// default. Its weight is the product along the path: 0.5 times a share of 0.2 gives 0.1, which a
// pruningWeight of 0.15 would cut. With pruningWeight 0 it stays 1.
NiRay RayFrom(const NiShadeEnv& environment, const NiRay& incoming, const NiHitRecord& hit, float weight)
{
    const bool hasCones = environment.renderer->options & OPTION_RAY_CONES;
    return {.origin = hit.point,
            .direction = incoming.direction,
            .depth = incoming.depth + 1,
            .source = hit.primitive,
            .travelled = hasCones ? incoming.travelled + hit.t : 0,
            .weight = environment.pruningWeight == 0 ? 1 : incoming.weight * weight};
}

// An interpolated normal can send a reflection into its own polygon.
NiVector AboveThePlane(const NiVector& reflected, NiVector normal, const NiVector& incoming)
{
    constexpr float kSineOfOneDegree = 0.0174524f;
    constexpr float kTangentOfOneDegree = 0.017455f;
    if (NiVecDot(normal, incoming) > 0)
        normal = -normal;
    const float height = NiVecDot(reflected, normal);
    // At a height of -0.1 the part along the normal is taken out, which leaves a unit vector in
    // the plane, and the tangent then lifts it by one degree.
    return height < kSineOfOneDegree ? NiVecUnit(reflected - normal * height) + normal * kTangentOfOneDegree
                                     : reflected;
}

NiVector Refracted(const NiVector& direction, const NiVector& normal, float ratio)
{
    // The normal is taken to face the ray, so cosine is positive. The ratio scales the sine of the
    // angle: at cosine 0.5 a ratio of 1.5 gives 1 - 2.25 * 0.75 = -0.69, and there is no refracted
    // ray.
    const float cosine = -NiVecDot(direction, normal);
    const float squared = 1 - ratio * ratio * (1 - cosine * cosine);
    if (squared < 0) // total reflection
        return direction + normal * (2 * cosine);
    return direction * ratio + normal * (ratio * cosine - std::sqrt(squared));
}

// A negative opacity weighs the colour and covers nothing.
void LayOver(const NiRenderer& renderer, NiColorSample& front, const NiTraced& behind)
{
    // An alpha of -0.5 halves the colour and then becomes 0. This happens even with nothing behind
    // to combine with.
    front.color = NiWithAlpha(front.color * std::abs(front.color.a), std::max(front.color.a, 0.0f));
    if (behind.HasColor() && renderer.combine)
        renderer.combine(front, behind.sample, front);
}

NiStatus SeeThrough(const NiShadeContext& context, NiRayFlag kind)
{
    const NiRay& ray = context.rays[0];
    const NiHitRecord& hit = context.hits[0];
    NiRay onward = RayFrom(*context.trace, ray, hit, 1);
    // A limit of 0 means none. A ray limited to 10 that hit at 4 has 6 left.
    if (ray.maxDistance != 0)
        onward.maxDistance = ray.maxDistance - hit.t;
    NiTraced behind;
    const NiStatus status = NiTraceRay(*context.trace, onward, kind, behind);
    LayOver(*context.trace->renderer, context.results[0], behind);
    return status;
}

// What runs after the surface also works on what is seen through it.
NiStatus ShadeHit(NiHitContext& context, NiRayFlag kind)
{
    NiProcInstance& surface = context.Surface();
    NiStatus status = NiShadeLights(context, 0, 1);
    if (!status && (surface.linkBits & LINKS_BEFORE))
        status = NiExecLinkedProcs(surface.params, context, PARAM_BEFORE, 1);
    if (!status)
        status = surface.slots.Shade(surface, context, context.results, 1);
    // Surfaces with NEED_REFRACT are left to trace what lies behind them; a second ray from here
    // would count it twice.
    if (!status && context.results[0].color.a < 1 && !(surface.needs & NEED_REFRACT))
        status = SeeThrough(context, kind);
    if (!status && (surface.linkBits & LINKS_AFTER))
        status = NiExecLinkedProcs(surface.params, context, PARAM_AFTER, 1);
    return status;
}

// A ray that hits nothing has little more than its direction to offer.
bool CanBeEnvironment(const NiProcInstance& procedure, const NiRenderer& renderer)
{
    NiNeeds unknown = NEED_NDOTV | NEED_UV | NEED_OBJECT_POINT | NEED_VERTEX_COLOR | NEED_TANGENTS | NEED_EXTRAS |
                      NEED_RESULTS | NEED_TRACE_POINT | NEED_TRACE_REFRACT | NEED_AFTER_ILLUMINATE | PROC_OWN_COSINES;
    if (!(renderer.options & OPTION_TRACED_ENVIRONMENT))
        unknown |= NEED_POINT | NEED_NORMAL | NEED_TRACE;
    return procedure.resultType == PT_COLOR_SAMPLE_ARRAY && !(procedure.needs & unknown);
}

NiStatus MakeEnvironment(NiShadeEnv& environment)
{
    NiProcInstance* procedure = nullptr;
    const NiStatus status = NiGetProcInstance(environment.environmentList, environment, 0, kNiFirstOfGroup, procedure);
    // Kept even if it is refused below: later misses then find the failed instance and stop,
    // instead of making and reporting it again.
    environment.environment = procedure;
    if (!procedure)
        return status;
    if (procedure->HasFailed() || CanBeEnvironment(*procedure, *environment.renderer))
        return NI_OK; // a failure has been reported, and the application goes on without it
    procedure->state |= PROC_FAILED;
    return NiHandleError(INVALID_GLOBAL_ENVIRONMENT | ATTR_ERROR, *environment.context);
}

} // namespace

NiStatus NiTraceReflection(const NiShadeContext& context, int sample, float weight, NiTraced& traced)
{
    const NiVector& incoming = context.rays[sample].direction;
    NiRay ray = RayFrom(*context.trace, context.rays[sample], context.hits[sample], weight);
    ray.direction = NiReflectDir(context.N[sample], incoming);
    if (const auto plane = ray.source ? NiGeometricNormal(*ray.source) : std::nullopt)
        ray.direction = AboveThePlane(ray.direction, *plane, incoming);
    return NiTraceRay(*context.trace, ray, RAY_REFLECTED, traced);
}

NiStatus NiTraceRefraction(const NiShadeContext& context, int sample, float weight, float ior, NiTraced& traced)
{
    constexpr float kLeastInvertible = 1e-5f;
    NiRay ray = RayFrom(*context.trace, context.rays[sample], context.hits[sample], weight);
    // At 1 the ray goes straight on. Inside, the reciprocal undoes the bend of the way in, 0.8
    // becoming 1.25, unless ior is too near 0 to be inverted.
    if (ior != 1)
        ray.direction = Refracted(ray.direction, context.N[sample],
                                  context.inside[sample] && ior > kLeastInvertible ? 1 / ior : ior);
    return NiTraceRay(*context.trace, ray, RAY_REFRACTED, traced);
}

NiStatus NiTraceRay(NiShadeEnv& environment, NiRay ray, NiRayFlag kind, NiTraced& traced)
{
    traced = {};
    if (!environment.sceneRoot)
        return NiTraceMiss(environment, ray, traced);
    ray.id = environment.context->rayCounter++;
    if (ray.depth > environment.maxRayDepth) {
        // This leaves no colour, so callers add nothing, while a pruned ray below counts as black
        // and is still laid under the surface.
        traced.end = NiRayEnd::TooDeep;
        return NI_OK;
    }
    if (ray.weight < environment.pruningWeight) {
        traced = {NiRayEnd::Pruned, NiSampleOf(kNiBlack)};
        return NI_OK;
    }

    NiHit hit;
    if (const NiStatus status = NiIntersect(environment, *environment.sceneRoot, {ray, RAY_NEAREST | kind}, hit))
        return status;
    if (!hit)
        return NiTraceMiss(environment, ray, traced);

    NiHitContext context(environment, ray, *hit);
    NiStatus status = context.Open();
    if (!status && context.CanShade())
        status = ShadeHit(context, kind);
    // Copied before the context goes out of scope, as its destructor then restores the lights'
    // values. CanShade is asked once more because the surface may have failed since.
    traced = {NiRayEnd::Surface, context.CanShade() ? context.results[0] : kUnusableSurface};
    return status;
}

NiStatus NiTraceMiss(NiShadeEnv& environment, const NiRay& ray, NiTraced& traced)
{
    traced = {};
    if (!environment.environmentList)
        return NI_OK;
    NiStatus status = environment.environment ? NI_OK : MakeEnvironment(environment);
    if (status || environment.environment->HasFailed())
        return status;

    NiProcInstance& procedure = *environment.environment;
    NiRayContext context(&environment);
    NiRay incoming = ray;
    context.sampleCount = 1;
    context.rays = &incoming;
    // The direction stands in for a reflection vector, which is why the procedure is prepared with
    // NEED_REFLECT.
    context.R[0] = ray.direction;
    context.results[0] = kUnusableSurface;
    status = NiProcPrepare(procedure, NEED_REFLECT);
    if (!status && !procedure.HasFailed())
        status = NiProcShade(procedure, context, context.results, 1);
    traced = {NiRayEnd::Environment, context.results[0]};
    return status;
}

NiNeeds NiSecondaryRays::Needs(const NiShadeEnv& environment) const
{
    // The scene's root is made when the render begins, which may be later than this is asked.
    const bool isTracing = environment.renderer->options & OPTION_RAY_TRACING;
    return (kr != 0 || kt != 0 ? NEED_POINT | NEED_TRACE | NEED_TRACE_POINT : 0) |
           (kt != 0 && isTracing ? NEED_TRACE_REFRACT | NEED_REFRACT | NEED_NDOTV : 0);
}

NiStatus NiSecondaryRays::AddTo(const NiShadeContext& context, NiColorSample* out, int count) const
{
    NiTraced traced;
    const bool refracts = kt != 0 && context.trace->sceneRoot;
    // Refraction comes first because LayOver multiplies the colour by its alpha, which would dim a
    // reflection already added.
    for (int i = 0; refracts && i < count; ++i) {
        // Written so that a NaN alpha is skipped like an opaque one.
        if (!(out[i].color.a < 1))
            continue;
        if (const NiStatus status = NiTraceRefraction(context, i, (1 - out[i].color.a) * kt, ior, traced))
            return status;
        NiSetRGB(traced.sample.color, traced.sample.color * kt);
        LayOver(*context.trace->renderer, out[i], traced);
    }
    // Reflections need no scene root, since a miss can still ask the environment. They are added
    // on top and leave alpha as it is.
    for (int i = 0; kr != 0 && i < count; ++i) {
        if (const NiStatus status = NiTraceReflection(context, i, kr, traced))
            return status;
        if (traced.HasColor())
            NiSetRGB(out[i].color, out[i].color + traced.sample.color * kr);
    }
    return NI_OK;
}
