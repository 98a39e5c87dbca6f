/*
 * Cuts polygons and lines to the view box and turns polygon vertices into fixed point. Load copies
 * the vertices to `current`; NiClipSlab writes what remains to `next` and swaps the two, so the
 * result is in `current` again for the next axis. Depth is cut first, then DivideByW takes the
 * vertices to the screen, where y and x are cut. `count` and `format` describe `current`, and the
 * next polygon or line overwrites it.
 */
#include "PlugIns/Raster/Library/Geometry/Clipper.h"

#include <cstring>

namespace {

constexpr int kX = 0, kY = 1, kZ = 2;

template<class T>
bool HasRoom(NiArray<T>& array, size_t size)
{
    // Never shrinks, so `size()` may exceed what is in use; `count` tells how much that is.
    return array.size() >= size || array.Resize(size);
}

// Until one does not fit, or fewer than four are left. Answers how many are done.
size_t ToFixedByFours(const float* values, size_t count, NiFixed* out)
{
    constexpr size_t kLanes = 4;
    constexpr float kBeyond = 2147483648.f;
    using Floats = float __attribute__((vector_size(kLanes * sizeof(float))));
    using Fixeds = NiFixed __attribute__((vector_size(kLanes * sizeof(NiFixed))));
    size_t done = 0;
    for (; done + kLanes <= count; done += kLanes) {
        Floats scaled;
        std::memcpy(&scaled, values + done, sizeof scaled);
        scaled *= float(kNiFixedOne);
        // Converting a float that does not fit is undefined, so all four must lie strictly between
        // -2^31 and 2^31; a NaN fails as well. ToFixed converts the rest singly: of 10 values that
        // fit, 8 are done here and 2 are left.
        const Fixeds fits = (scaled < kBeyond) & (scaled > -kBeyond);
        if (!(fits[0] & fits[1] & fits[2] & fits[3]))
            break;
        const Fixeds fixeds = __builtin_convertvector(scaled, Fixeds);
        std::memcpy(out + done, &fixeds, sizeof fixeds);
    }
    return done;
}

} // namespace

NiStatus NiClipper::Project(const float* vertices, int vertexCount, NiVertexFormat vertexFormat)
{
    if (!Load(vertices, vertexCount, vertexFormat))
        return NO_MEMORY;
    DivideByW();
    return ToFixed();
}

NiStatus NiClipper::NiClipPolygon(const float* vertices, int vertexCount, NiVertexFormat vertexFormat)
{
    const NiStatus status = Clip(vertices, vertexCount, vertexFormat, Shape::Polygon);
    return status ? status : ToFixed();
}

NiStatus NiClipper::NiClipLine(const NiVector& from, const NiVector& to)
{
    const float ends[] = {from.x, from.y, from.z, to.x, to.y, to.z};
    // The default format must be the bare position, three floats for each end.
    return Clip(ends, 2, {}, Shape::Line);
}

NiStatus NiClipper::Clip(const float* vertices, int vertexCount, NiVertexFormat vertexFormat, Shape shape)
{
    // Depth has to be cut before the division, because in perspective a point at or behind the eye
    // has no place on the screen.
    if (!Load(vertices, vertexCount, vertexFormat) || !NiClipSlab(kZ, shape))
        return NO_MEMORY;
    DivideByW();
    return NiClipSlab(kY, shape) && NiClipSlab(kX, shape) ? NI_OK : NO_MEMORY;
}

bool NiClipper::Load(const float* vertices, int vertexCount, NiVertexFormat vertexFormat)
{
    // If there is no room, the clipper is left empty and not with the vertices of the polygon
    // before.
    count = 0;
    if (!HasRoom(current, size_t(vertexCount) * vertexFormat.size))
        return false;
    count = vertexCount;
    format = vertexFormat;
    std::copy_n(vertices, count * format.size, current.data());
    return true;
}

void NiClipper::DivideByW()
{
    for (int i = 0; i < count; ++i)
        NiDivideByW(current.data() + i * format.size, format.mask, viewBox);
}

NiStatus NiClipper::ToFixed()
{
    const size_t size = size_t(count) * format.size;
    if (!HasRoom(fixed, size))
        return NO_MEMORY;
    const size_t done = ToFixedByFours(current.data(), size, fixed.data());
    std::transform(current.data() + done, current.data() + size, fixed.data() + done, NiToFixed);
    return NI_OK;
}

// Cuts against both limits of one axis in a single pass. Each edge gives its start, if that is
// inside, and then its crossings; a start on a limit is inside.
bool NiClipper::NiClipSlab(int axis, Shape shape)
{
    if (!HasRoom(next, 2 * size_t(count) * format.size)) // an edge leaves at most two vertices
        return false;
    const float lower = viewBox.range.min[axis], upper = viewBox.range.max[axis];
    float* out = next.data();
    const auto take = [&] { return std::exchange(out, out + format.size); };

    for (int i = 0; i < count; ++i) {
        const float* from = Vertex(i);
        const float* to = Vertex(i + 1 < count ? i + 1 : 0);
        if (from[axis] >= lower && from[axis] <= upper)
            std::copy_n(from, format.size, take());
        // A line has no edge from its last vertex back to the first.
        if (shape == Shape::Line && i + 1 == count)
            break;
        const auto crossLower = [&] {
            if ((from[axis] < lower) != (to[axis] < lower))
                Interpolate(from, to, axis, lower, take());
        };
        // Crossings must come out in the order in which the edge runs. With limits 0 and 10, an
        // edge from -5 to 15 gives 0 and then 10, and one from 15 to -5 gives 10 and then 0.
        const bool rising = from[axis] < to[axis];
        if (rising)
            crossLower();
        if ((from[axis] > upper) != (to[axis] > upper))
            Interpolate(from, to, axis, upper, take());
        if (!rising)
            crossLower();
    }
    count = int(out - next.data()) / format.size;
    if (count < (shape == Shape::Line ? 2 : 3))
        count = 0;
    current.Swap(next);
    return true;
}

void NiClipper::Interpolate(const float* a, const float* b, int axis, float limit, float* out) const
{
    if (a[axis] > b[axis]) // two polygons that share the edge get the same point
        std::swap(a, b);
    // Never divides by zero: NiClipSlab asks only for edges whose ends lie on different sides of
    // the limit.
    const double t = (double(limit) - a[axis]) / (double(b[axis]) - a[axis]);

    // On the screen only the position and what NiDivideByW has divided are linear.
    double tInSpace = t;
    // Weights each end by its nearness to the eye. Halfway on the screen, with nearness 3 at `a`
    // and 1 at `b`, the point is at 0.5 / (1.5 + 0.5) = 0.25 of the edge in space. Depth is cut
    // before the division, when everything is still linear.
    if (axis != kZ && viewBox.IsPerspective()) {
        const double nearnessOfA = (1 - t) * (a[kZ] - viewBox.offset.z), nearnessOfB = t * (b[kZ] - viewBox.offset.z);
        if (nearnessOfA + nearnessOfB != 0)
            tInSpace = nearnessOfB / (nearnessOfA + nearnessOfB);
    }
    const int firstDivided = NiVarOffset(format.mask, NEED_UV), endDivided = NiVarOffset(format.mask, NEED_TANGENTS);
    for (int i = 0; i < format.size; ++i) {
        const bool linear = i < kNiPositionSize || (i >= firstDivided && i < endDivided);
        out[i] = float(a[i] + (double(b[i]) - a[i]) * (linear ? t : tInSpace));
    }
    // Set exactly, so that rounding cannot leave the point outside the limit.
    out[axis] = limit;
}
