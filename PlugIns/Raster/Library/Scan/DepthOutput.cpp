/*
 * Collects the depths of one view and turns the covered part into a depth table. Segment writes a
 * texel for each column of a piece and widens the bounds in the record; NiDepthTableWrite then has
 * NiDepthTableNew cut that rectangle out of the texels, and hands it to the cache or a file.
 * BeginRow has to come before a row's segments, since they take their row from it.
 */
#include "PlugIns/Raster/Library/Scan/DepthOutput.h"

#include "PlugIns/Raster/Library/Geometry/Primitive.h"
#include "PlugIns/Raster/Tables/TableCache.h"

namespace {

constexpr int kDepth = 2;
constexpr float kNothingSeen = -1; // as the greatest depth

NiStatus WriteFile(NiTable& source, const char* name)
{
    NiTableRef file;
    NiStatus status = NfTableNew(file, source.context, NiResidency::File);
    if (!status)
        status = NfTableInit(file.get(), NiDataType::Depth, source.size, NiOrganisation::DepthFile, name,
                             kNiOpenWrite | kNiOpenCreate | kNiOpenTruncate);
    if (!status)
        status = NiTableCopy(&source, file.get());
    // The reference gives up the table here so that the status of finishing it can be returned;
    // after an error the reference still holds it and lets it go.
    return status ? status : NfTableRelease(file.release()); // which finishes the file
}

} // namespace

NiDepthOutput::NiDepthOutput(const NiViewBox& viewBox, const NiCamera& camera) : view(viewBox)
{
    const int32_t width = int32_t(viewBox.range.max.x), height = int32_t(viewBox.range.max.y);
    // The bounds start reversed, so that the first segment replaces them and an untouched map
    // comes out empty.
    record = {.hither = camera.hither,
              .yon = camera.yon,
              .minDepth = camera.yon + 1,
              .maxDepth = kNothingSeen,
              .x0 = 0,
              .y0 = 0,
              .width = width,
              .height = height,
              .firstColumn = width,
              .lastColumn = -1,
              .firstRow = height,
              .lastRow = -1,
              .planeSize = camera.viewSize,
              .eye = {camera.eye.x, camera.eye.y, camera.eye.z}};
}

// In perspective the two neighbours differ unequally; the steeper side counts.
int16_t NiDepthOutput::Slope(float depth, float perSample) const
{
    const float here = view.Distance(depth);
    const float forward = view.Distance(depth + perSample) - here, backward = view.Distance(depth - perSample) - here;
    // Minus backward has the same sense as forward: with distances 7, 10 and 12, forward is 2 and
    // backward is -3, so the slope is 3.
    return NiTruncate<int16_t>(std::abs(forward) <= std::abs(backward) ? -backward : forward);
}

NiStatus NiDepthOutput::Segment(NiSpan& front, NiPiece piece)
{
    float perColumn = 0, perRow = 0;
    // A class without this function leaves both slopes at 0.
    if (const auto getSlopes = front.primitive->primClass->GetDepthSlopes)
        if (NiStatus status = getSlopes(*front.primitive, perColumn, perRow))
            return status;
    const auto depthAt = [](NiSpan& span, NiFixed x) {
        span.NiSetDeltas();
        return span.NiSpanAt(kDepth, span.PixelsTo(x));
    };

    const int first = piece.FirstPixel(), count = piece.PixelCount();
    for (int i = 0; i < count; ++i) {
        const float depth = depthAt(front, piece.SampleX(i));
        float distance = view.Distance(depth);
        // Distances are averaged, not depths: 100 and 110 give 105. With nothing behind, the
        // surface's own distance stays. The slopes are the front surface's in both cases.
        if (front.next)
            distance = (distance + view.Distance(depthAt(*front.next, piece.SampleX(i)))) / 2;
        texels[size_t(row) * record.width + first + i] = {distance, Slope(depth, perColumn), Slope(depth, perRow)};
        record.minDepth = std::min(record.minDepth, distance);
        record.maxDepth = std::max(record.maxDepth, distance);
    }
    record.firstColumn = std::min(record.firstColumn, first);
    record.lastColumn = std::max(record.lastColumn, first + count - 1);
    record.firstRow = std::min(record.firstRow, row);
    record.lastRow = std::max(record.lastRow, row);
    return NI_OK;
}

NiStatus NiDepthOutput::NiDepthTableNew(NiContext& context, NiTableRef& table) const
{
    // Columns 10 to 19 give a width of 10; an untouched map 256 wide gives -1 + 1 - 256, which is
    // raised to 0.
    const int32_t size[] = {std::max(0, record.lastColumn + 1 - record.firstColumn),
                            std::max(0, record.lastRow + 1 - record.firstRow)};
    if (NiStatus status = NfTableNew(table, &context, NiResidency::Memory))
        return status;
    if (NiStatus status = NfTableInit(table.get(), NiDataType::Depth, size, NiOrganisation::DepthMap))
        return status;
    NiDepthRecord& header = *table->extra.depth = record;
    if (table->IsEmpty())
        return NI_OK;
    // Only the corner becomes that of the covered part; width and height remain those of the whole
    // view.
    header.x0 = record.firstColumn;
    header.y0 = record.firstRow;
    auto* out = reinterpret_cast<NiDepthTexel*>(table->data);
    // The rows of texels start record.width apart, but those of the table follow each other
    // without gaps, as copy_n returns where the next one begins.
    for (int y = record.firstRow; y <= record.lastRow; ++y)
        out = std::copy_n(&texels[size_t(y) * record.width + record.firstColumn], size[0], out);
    return NI_OK;
}

NiStatus NiDepthOutput::NiDepthTableWrite(NiContext& context, const char* name, NiTableCache* cache) const
{
    NiTableRef table;
    if (NiStatus status = NiDepthTableNew(context, table))
        return status;
    return cache ? NfTableCacheAdd(cache, name, nullptr, table.get()) : WriteFile(*table, name);
}
