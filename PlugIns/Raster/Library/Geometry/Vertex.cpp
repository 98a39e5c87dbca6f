/*
 * Turns the application's vertices into world vertices. NiVertexSize first settles which groups
 * the result holds and how long it is; Preshade then writes one vertex in that format, and
 * ComputeTangents fills in tangents that the input lacks. Reader and writer agree only through the
 * order of kNiVertexGroups, from which the offsets on both sides are summed.
 */
#include "PlugIns/Raster/Library/Geometry/Vertex.h"

#include <optional>
#include <utility>

namespace {

// Preshade writes the reflection and the cosine only when the normal is in the mask too, whereas
// NiVarOffset counts their floats regardless.
constexpr NiNeeds kNeedsMadeFromTheNormal = NEED_REFLECT | NEED_NDOTV | NEED_TANGENTS;

// Tangents can also be derived from UV. A normal can always be served, because the caller of
// Preshade passes one in.
bool CanServe(uint16_t layout, const NiVertexGroup& group)
{
    if (group.need == NEED_TANGENTS)
        return layout & (LAYOUT_TANGENTS | LAYOUT_UV);
    return group.need == NEED_NORMAL || group.layout == 0 || (layout & group.layout);
}

// The change of position per unit of one coordinate, along whichever edge changes it.
std::optional<NiVector> AlongAnEdge(const NiVector& first, float overFirst, const NiVector& second, float overSecond)
{
    // An edge of (4, 0, 0) along which the coordinate grows by 0.5 gives (8, 0, 0). Empty if
    // neither edge changes the coordinate.
    if (overFirst != 0)
        return first * (1 / overFirst);
    if (overSecond != 0)
        return second * (1 / overSecond);
    return std::nullopt;
}

NiVector AnyTangent(const NiVector& normal)
{
    return normal.y >= normal.x ? NiVector{1, 0, 0} - normal * normal.x : NiVector{0, 1, 0} - normal * normal.y;
}

} // namespace

int NiVertexArray::Offset(uint16_t group) const
{
    int offset = kNiPositionSize;
#pragma GCC unroll 8
    for (const NiVertexGroup& each : kNiVertexGroups) {
        // Computed groups have layout 0 as well, so without the first test a call for the extra
        // values would stop at the reflection.
        if (group != 0 && each.layout == group)
            break;
        offset += layout & each.layout ? each.size : 0;
    }
    return offset;
}

NiBox NiVertexArray::Box() const
{
    return NiBoxAround(count, [this](size_t i) { return Position(i); });
}

NiVertexFormat NiVertexSize(const NiVertexArray& input, NiNeeds needs)
{
#pragma GCC unroll 8
    for (const NiVertexGroup& group : kNiVertexGroups)
        if (!CanServe(input.layout, group))
            needs &= ~group.need;
    if (needs & kNeedsMadeFromTheNormal) // rays and facets make them anew
        needs |= NEED_NORMAL;
    // The input's extras are added to the new groups. An input of 10 floats with normal and UV has
    // 2 extras; asked for normal, reflection and UV, the result is 11 + 2 = 13 floats.
    return {needs, NiVarOffset(needs) + input.size - input.Offset()};
}

void NiVertexConversion::Preshade(size_t index, const NiVector& normal, float* out) const
{
    // The writes below must keep the order of kNiVertexGroups, as `out` simply moves on while
    // readers compute their offsets.
    const float* vertex = input[index];
    const auto put = [&](const NiVector& vector) { NiStoreVector(vector, std::exchange(out, out + 3)); };
    const auto copy = [&](uint16_t group, int size) { out = std::copy_n(vertex + input.Offset(group), size, out); };

    const NiVector position = NiXformPoint(transform, NiVectorAt(vertex));
    put(position);
    if (format.mask & NEED_NORMAL) {
        const NiVector n = NiXformNormal(normalMatrix, normal);
        put(n);
        // In perspective the eye is at the origin; otherwise it lies in the same direction from
        // every point.
        const NiVector toEye = perspective ? NiVecUnit(-position) : NiVector{0, 0, -1};
        const float cosine = NiVecDot(n, toEye);
        // The direction to the eye mirrored in the normal. A surface that faces away has no
        // mirrored direction here, so the line of sight goes straight on. The cosine stored next
        // keeps its negative sign.
        if (format.mask & NEED_REFLECT)
            put(cosine > 0 ? n * (2 * cosine) - toEye : -toEye);
        if (format.mask & NEED_NDOTV)
            *out++ = cosine;
    }
    if (format.mask & NEED_UV)
        copy(LAYOUT_UV, 2);
    if (format.mask & NEED_OBJECT_POINT)
        copy(LAYOUT_OBJECT_POINT, 3);
    if (format.mask & NEED_TANGENTS) {
        for (int offset : {0, 3}) {
            const float* given = vertex + input.Offset(LAYOUT_TANGENTS) + offset;
            // Zeros hold the place, so that what follows lands at its proper offset, until
            // ComputeTangents overwrites them.
            put(MustComputeTangents() ? NiVector{} : NiVecUnit(NiXformDir(transform, NiVectorAt(given))));
        }
    }
    if (format.mask & NEED_VERTEX_COLOR)
        copy(LAYOUT_VERTEX_COLOR, 4);
    if (const int extras = NiVarExtraCount(format))
        copy(0, extras);
}

void NiVertexConversion::ComputeTangents(size_t previous, size_t index, size_t next, float* vertex) const
{
    const int uv = input.Offset(LAYOUT_UV);
    const auto edgeTo = [&](size_t other) {
        // The neighbours are transformed from the input again; only `vertex` itself must have been
        // through Preshade.
        return NiXformPoint(transform, input.Position(other)) - NiVectorAt(vertex);
    };
    const auto stepTo = [&](size_t other) {
        return NiVector2{input[other][uv] - input[index][uv], input[other][uv + 1] - input[index][uv + 1]};
    };
    const NiVector e1 = edgeTo(previous), e2 = edgeTo(next);
    const NiVector2 d1 = stepTo(previous), d2 = stepTo(next);
    const NiVector normal = NiVectorAt(vertex + kNiPositionSize);

    std::optional<NiVector> alongU, alongV;
    // Solves e = du * U + dv * V for both edges. With steps (1, 0) and (0, 1) the determinant is
    // 1, and U and V are the edges themselves. At zero the steps lie on one line, and each
    // coordinate is taken from a single edge.
    if (const float determinant = d1.u * d2.v - d2.u * d1.v; determinant != 0) {
        alongU = (e1 * d2.v - e2 * d1.v) * (1 / determinant);
        alongV = (e2 * d1.u - e1 * d2.u) * (1 / determinant);
    } else {
        alongU = AlongAnEdge(e1, d1.u, e2, d2.u);
        alongV = AlongAnEdge(e1, d1.v, e2, d2.v);
    }
    // After this alongU has a value in every case, which the next step relies on.
    if (!alongU)
        alongU = alongV ? NiVecCross(*alongV, normal) : AnyTangent(normal);
    if (!alongV)
        alongV = NiVecCross(normal, *alongU);

    float* tangents = vertex + NiVarOffset(format.mask, NEED_TANGENTS);
    // The cross products make both perpendicular to the normal. With normal (0, 0, 1), U (1, 0, 0)
    // and V (0, 1, 0), the first three floats become (0, 1, 0) and the last three (1, 0, 0).
    NiStoreVector(NiVecUnit(NiVecCross(normal, NiVecUnit(*alongU))), tangents);
    NiStoreVector(NiVecUnit(NiVecCross(NiVecUnit(*alongV), normal)), tangents + 3);
}
