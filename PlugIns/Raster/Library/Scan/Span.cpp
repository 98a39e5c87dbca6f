/*
 * Turns the fixed-point values at a span's two ends into float starts and slopes, once for each
 * span.
 */
#include "PlugIns/Raster/Library/Scan/Span.h"

void NiSpan::NiSetDeltas()
{
    constexpr NiFixed kFlatWidth = kNiFixedOne / 4; // over less, the edges' rounding would be all the slope there is
    if (Has(SPAN_HAS_DELTAS))
        return;
    flags |= SPAN_HAS_DELTAS;
    const int64_t width = int64_t(rightX) - leftX;
    // Fixed point cancels out, so deltas are per pixel: from 1.0 to 3.0 over 4 pixels gives 0.5.
    const float perUnit = width > kFlatWidth ? 1.0f / width : 0;
    start[2] = float(leftZ) / kNiFixedOne;
    deltas[2] = float(int64_t(rightZ) - leftZ) * perUnit;
    for (int i = kNiPositionSize; i < format.size; ++i) {
        start[i] = float(leftValues[i]) / kNiFixedOne;
        deltas[i] = float(int64_t(rightValues[i]) - leftValues[i]) * perUnit;
    }
}
