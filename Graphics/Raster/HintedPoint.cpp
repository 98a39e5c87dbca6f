/*
 * Resolves a hinted point by running its terms in order over two points, the result so far and an
 * anchor, which both begin at the base. A term adds to the result or rebuilds it from the anchor,
 * so the order of the terms matters.
 */
#include "Graphics/Raster/HintedPoint.h"

namespace {

enum HintKind : uint32_t {
    kAddOffset = 0,
    kAddOffsetToo = 1,
    kAddMultiple = 2,
    kScaleFromAnchor = 3,
    kBecomesAnchor = 0x80000000,
};

PVXPoint Moved(PVXPoint point, int64_t dx, int64_t dy)
{
    return {SaturateToFixed(point.x + dx), SaturateToFixed(point.y + dy)};
}

PVXPoint ApplyTerm(const PVXHintTerm& term, PVXPoint point, PVXPoint anchor)
{
    switch (term.kind & ~kBecomesAnchor) {
    case kAddOffset:
    case kAddOffsetToo:
        return Moved(point, term.a, term.b);
    case kAddMultiple:
        // A factor of zero or less leaves the point as it is.
        return term.c > 0 ? Moved(point, PVXFixMul(term.a, term.c), PVXFixMul(term.b, term.c)) : point;
    case kScaleFromAnchor:
        // With anchor x 1.0, point x 3.0 and a = 0.5, x becomes 1.0 + 2.0 * 0.5 = 2.0.
        return Moved(anchor, PVXFixMul(SaturateToFixed(int64_t(point.x) - anchor.x), term.a),
                     PVXFixMul(SaturateToFixed(int64_t(point.y) - anchor.y), term.b));
    default:
        return point;
    }
}

Fixed RoundToPixel(Fixed value)
{
    // The mask rounds down, so halves go up: 1.5 becomes 2.0, and -1.5 becomes -1.0.
    return SaturateToFixed((int64_t(value) + kFixedHalf) & ~int64_t(0xFFFF));
}

} // namespace

bool ResolveHintedPoint(const PVXHintedPoint& hinted, PVXPoint& out, const PVXMatrix* matrix)
{
    PVXPoint point = hinted.base;
    PVXPoint anchor = hinted.base;
    for (int32_t i = 0; i < hinted.count; ++i) {
        const PVXHintTerm& term = hinted.Terms()[i];
        point = ApplyTerm(term, point, anchor);
        if (term.kind & kBecomesAnchor)
            anchor = point;
    }
    out = point;
    if (!matrix)
        return true;
    const bool fits = matrix->Map(out);
    out = {RoundToPixel(out.x), RoundToPixel(out.y)};
    return fits;
}
