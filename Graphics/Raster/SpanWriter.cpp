/*
 * Writes the header once all rows are in place, from the extremes that the writer gathered, and
 * reduces the array to a bare rectangle where the rows allow it.
 */
#include "Graphics/Raster/SpanWriter.h"

void SpanWriter::Complete(SpanWriter writer)
{
    PVXRunArray* const runs = writer.runs;
    if (writer.most == 0) {
        runs->SetRectangle(kNoPixels);
        return;
    }
    runs->kind = kSpanRuns;
    runs->bounds = {int16_t(writer.left), int16_t(writer.top), int16_t(writer.right), int16_t(writer.bottom)};
    runs->extent = writer.most;
    // Measured to the end of the last row with pixels, which drops the empty rows written behind
    // it.
    runs->size = int32_t(reinterpret_cast<uint8_t*>(writer.end) - reinterpret_cast<uint8_t*>(runs));
    if (writer.most == 1 && writer.EveryRowIs(runs->bounds.x0, runs->bounds.x1))
        runs->SetRectangle(PVXRect16(runs->bounds));
}

bool SpanWriter::EveryRowIs(int16_t x0, int16_t x1) const
{
    for (const int16_t* r = runs->SpanRows(); r < end; r = NextRunRow(r)) {
        if (r[0] != 1 || r[1] != x0 || r[2] != x1)
            return false;
    }
    return true;
}
