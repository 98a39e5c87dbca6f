/*
 * Fills the arrays of a shading context from spans, then runs the lights and procedures over the
 * whole batch. NiSampleRun appends samples, provided that Accepts has agreed, and Shade works on
 * what has gathered; the count stays until Clear. The first span decides the surface, needs,
 * extras and lights of the batch. The results are then made ready for compositing by the functions
 * at the end, which work on opacity.
 */
#include "PlugIns/Raster/Library/Scan/SpanShader.h"

#include "PlugIns/Raster/Library/Geometry/Polygon.h"
#include "PlugIns/Raster/Library/Geometry/PrimitiveSurface.h"
#include "PlugIns/Raster/Library/Scene/Renderer.h"

namespace {

constexpr int kDepth = 2;
constexpr NiNeeds kNeedsThePoint = NEED_POINT | NEED_UV | NEED_OBJECT_POINT | NEED_TRACE | NEED_TRACE_POINT;

NiStatus EnsurePrepared(NiProcInstance* procedure, NiNeeds offered)
{
    // A procedure that has failed is not prepared again and raises no error; CanShade turns it
    // down later.
    return !procedure || procedure->IsPrepared() || procedure->HasFailed() ? NI_OK : NiProcPrepare(*procedure, offered);
}

bool CanShade(const NiProcInstance* procedure)
{
    return procedure && procedure->slots.Shade && !procedure->HasFailed();
}

} // namespace

NiSpanShader::NiSpanShader(NiRenderer& renderer)
    : renderer(renderer),
      view(*renderer.environment.viewBox),
      context(&renderer.environment)
{
    context.rays = rays;
    context.hits = hits;
}

bool NiSpanShader::Accepts(const NiSpan& span, int count) const
{
    // An empty batch takes any span, without a look at `count`. Otherwise the masks must agree,
    // since they decide which arrays are filled, and the lights are compared by the address of
    // their list, not by content.
    return Count() == 0 || (Count() + count <= kNiBatch && span.primitive->surface == surface &&
                            span.format.mask == context.needs && NiVarExtraCount(span.format) == context.extraCount &&
                            NiLightsOf(*span.primitive).data() == context.lights.data());
}

void NiSpanShader::NiSampleRun(NiSpan& span, std::span<const NiFixed> places)
{
    const NiNeeds mask = span.format.mask;
    if (Count() == 0) {
        surface = span.primitive->surface;
        context.needs = mask;
        context.extraCount = NiVarExtraCount(span.format);
        context.lights = NiLightsOf(*span.primitive);
    }
    // Needed before any NiSpanAt, which reads the starts and deltas.
    span.NiSetDeltas();
    const int count = int(places.size());
    float pixels[kNiBatch];
    for (int i = 0; i < count; ++i)
        pixels[i] = span.PixelsTo(places[i]);

    // Comes before the interpolation, which needs the depth of each point to finish u, v and
    // object points.
    if ((mask & kNeedsThePoint) || (renderer.options & OPTION_RAY_TRACING))
        NiShadeSetup(span, places, pixels);
    NiInterpRun(span, pixels, count);
    if ((mask & NEED_UV) && (mask & NEED_UV_EXTENT))
        SampleFootprints(span, pixels, count);
    if (mask & NEED_TRACE_REFRACT)
        std::fill_n(context.inside + Count(), count, span.Has(SPAN_BACK_FACING));
    // Raised last, because the steps above all write from Count() on.
    context.sampleCount += count;
}

void NiSpanShader::NiShadeSetup(const NiSpan& span, std::span<const NiFixed> places, const float* pixels)
{
    for (size_t i = 0; i < places.size(); ++i) {
        const int sample = Count() + int(i);
        const NiVector point = context.P[sample] =
            view.Unproject({float(places[i]) / kNiFixedOne, float(row), span.NiSpanAt(kDepth, pixels[i])});
        // In perspective the eye is the origin, so the point itself gives the direction; otherwise
        // all rays run along z.
        if (span.format.mask & NEED_TRACE)
            rays[sample] = {.direction = renderer.environment.perspective ? NiVecUnit(point) : NiVector{0, 0, 1}};
        if (span.format.mask & NEED_TRACE_POINT)
            hits[sample] = {point, span.primitive, renderer.options & OPTION_RAY_CONES ? NiVecLength(point) : 0};
    }
}

void NiSpanShader::NiInterpRun(const NiSpan& span, const float* pixels, int count)
{
    const NiNeeds mask = span.format.mask;
    const int first = Count();
    // Walks through the span's variables. Each array that is filled moves it on by the floats in
    // one element, and one that is not needed takes no room. With only normals and uv, the normal
    // lies at kNiPositionSize + 0 to 2 and u at + 3, so the order of the calls below must be that
    // of the vertex format.
    int variable = kNiPositionSize;
    const auto at = [&](int offset, int i) { return span.NiSpanAt(variable + offset, pixels[i]); };
    const auto vectorAt = [&](int i) { return NiVector{at(0, i), at(1, i), at(2, i)}; };
    // These values were interpolated in a form that is linear on the screen; the factor for the
    // sample's depth brings them back.
    const auto undivided = [&](int i) { return view.AttributeFactor(context.P[first + i].z); };
    const auto fill = [&](NiNeeds need, auto* array, auto valueAt) {
        if (!(mask & need))
            return;
        for (int i = 0; i < count; ++i)
            array[first + i] = valueAt(i);
        variable += sizeof(*array) / sizeof(float);
    };

    fill(NEED_NORMAL, context.N, vectorAt);
    fill(NEED_REFLECT, context.R, vectorAt);
    fill(NEED_NDOTV, context.NdotV, [&](int i) { return at(0, i); });
    fill(NEED_UV, context.uv, [&](int i) { return NiVector2{at(0, i) * undivided(i), at(1, i) * undivided(i)}; });
    fill(NEED_OBJECT_POINT, context.Pobj, [&](int i) { return vectorAt(i) * undivided(i); });
    fill(NEED_TANGENTS, context.dPdu, vectorAt);
    // The same need as above, but the next three floats, as the first call has moved `variable`
    // on.
    fill(NEED_TANGENTS, context.dPdv, vectorAt);
    fill(NEED_VERTEX_COLOR, context.vertexColor, [&](int i) {
        return NiColor{at(0, i), at(1, i), at(2, i), at(3, i)};
    });
    for (int extra = 0; extra < context.extraCount; ++extra)
        for (int i = 0; i < count; ++i)
            context.Extra(extra, first + i) = at(extra, i);
}

// How far u and v move to the next sample in the row, plus how far to the next row.
void NiSpanShader::SampleFootprints(const NiSpan& span, const float* pixels, int count)
{
    const NiWorldPolygon& polygon = *span.primitive->WorldAs<NiWorldPolygon>();
    const int u = NiVarOffset(span.format.mask, NEED_UV);
    for (int i = 0; i < count; ++i) {
        const NiVector2 here = context.uv[Count() + i];
        const float atDepth = span.NiSpanAt(kDepth, pixels[i]);
        // Taken before the factor is applied, as the gradients are steps of these values. Each
        // neighbour then gets the factor of its own depth. If u moves by 0.01 along the row and by
        // -0.02 to the next row, the extent is 0.03.
        const NiVector2 at = {span.NiSpanAt(u, pixels[i]), span.NiSpanAt(u + 1, pixels[i])};
        NiVector2 extent = {};
        for (float NiGradient::*step : {&NiGradient::perColumn, &NiGradient::perRow}) {
            const float factor = view.AttributeFactor(view.Distance(atDepth + polygon.depth.*step));
            extent.u += std::abs((at.u + polygon.u.*step) * factor - here.u);
            extent.v += std::abs((at.v + polygon.v.*step) * factor - here.v);
        }
        context.uvExtent[Count() + i] = extent;
    }
}

void NiSpanShader::FinishDirections()
{
    const NiNeeds mask = context.needs;
    // Interpolation between unit vectors shortens them. The normals come first because the
    // mirrored direction below relies on their length.
    if (mask & NEED_NORMAL)
        NiNormalizeArray(context.N, Count());
    if ((mask & NEED_REFLECT) && (mask & NEED_TRACE) && (renderer.options & OPTION_TRACED_ENVIRONMENT)) {
        for (int i = 0; i < Count(); ++i) {
            // A normal that points along the ray gives 0, which leaves the direction as it is. A
            // ray (0, 0, 1) on a normal (0, 0, -1) gives -1, and so the reflection (0, 0, -1).
            const float along = std::min(0.0f, NiVecDot(rays[i].direction, context.N[i]));
            context.R[i] = rays[i].direction - context.N[i] * (2 * along);
        }
    } else if (mask & NEED_REFLECT) {
        NiNormalizeArray(context.R, Count());
    }
    if (mask & NEED_TANGENTS) {
        NiNormalizeArray(context.dPdu, Count());
        NiNormalizeArray(context.dPdv, Count());
    }
}

NiStatus NiSpanShader::Shade()
{
    FinishDirections();
    // Both are prepared before the lights are shaded, and a failure leaves the results untouched.
    for (NiProcInstance* procedure : {surface, renderer.globalProc.get()})
        if (NiStatus status = EnsurePrepared(procedure, context.needs))
            return status;
    if (NiStatus status = context.needs & NEED_LIGHTING ? NiShadeLights(context, 0, Count()) : NI_OK)
        return status;
    return RunProcedures();
}

NiStatus NiSpanShader::RunProcedures()
{
    // The error procedure stands in for a surface that is missing, cannot shade or has failed.
    // Shade has not prepared it, hence the second call below.
    NiProcInstance& shader = CanShade(surface) ? *surface : *renderer.errorProc;
    const int count = Count();
    NiStatus status = EnsurePrepared(&shader, context.needs);
    if (!status)
        status = NiProcShade(shader, context, context.results, count);
    // Works on the surface's results in place. What the error shader drew is left as it is.
    if (!status && CanShade(renderer.globalProc) && !(shader.state & PROC_IS_ERROR_SHADER))
        status = NiProcShade(*renderer.globalProc, context, context.results, count);
    return status;
}

bool NiSpanShader::ShowsWhatIsBehind(const NiSpan& span) const
{
    return span.Has(SPAN_SEE_THROUGH) &&
           !((renderer.options & OPTION_RAY_TRACING) && (span.primitive->surface->needs & NEED_REFRACT));
}

bool NiSpanShader::NiCompositeLayer(std::span<NiColorSample> front, const NiColorSample* layer) const
{
    bool opaque = true;
    for (NiColorSample& sample : front) {
        renderer.combineWeighted(sample, *layer++, sample);
        // Snaps 0.99999 to 1, for instance, so that rounding does not keep a pixel open to layers
        // that could not change it.
        if (sample.color.a > 1 - kNiNothing)
            sample.color.a = 1;
        opaque &= sample.color.a >= 1;
    }
    return opaque;
}

bool NiPremultiply(std::span<NiColorSample> samples)
{
    bool opaque = true;
    for (NiColorSample& sample : samples) {
        NiColor& color = sample.color;
        if (color.a >= 1)
            continue;
        // A colour of (0.8, 0.4, 0) with opacity -0.5 becomes (0.4, 0.2, 0) with opacity 0.
        const float weight = std::abs(color.a);
        color = {color.r * weight, color.g * weight, color.b * weight, std::max(color.a, 0.0f)};
        opaque = false;
    }
    return opaque;
}
