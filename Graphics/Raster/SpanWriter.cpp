#include "Graphics/Raster/SpanWriter.h"

void SpanWriter::Finish()
{
    if (most == 0) {
        runs.SetRectangle(kNoPixels);
        return;
    }
    runs.kind = kSpanRuns;
    runs.bounds = {int16_t(left), int16_t(top), int16_t(right), int16_t(bottom)};
    runs.extent = most;
    runs.size = int32_t(reinterpret_cast<uint8_t*>(end) - reinterpret_cast<uint8_t*>(&runs));
    if (most == 1 && EveryRowIs(runs.bounds.x0, runs.bounds.x1))
        runs.SetRectangle(runs.bounds);
}

bool SpanWriter::EveryRowIs(int16_t x0, int16_t x1) const
{
    for (const int16_t* r = runs.SpanRows(); r < end; r = NextRunRow(r)) {
        if (r[0] != 1 || r[1] != x0 || r[2] != x1)
            return false;
    }
    return true;
}
