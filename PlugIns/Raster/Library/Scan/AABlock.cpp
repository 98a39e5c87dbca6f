/*
 * Takes several samples per pixel and filters them into the output, repeating an earlier shading
 * where it may. Each row goes through BeginRow, its segments and EndRow. For each layer of a
 * sample NiAADecide picks between the pixel's record and a new shading by NiAAStore, and Segment
 * adds the composited colour to the block. The records last over the sample rows of an output row,
 * until EndRow writes that row and moves on to the next one's records.
 */
#include "PlugIns/Raster/Library/Scan/AABlock.h"

#include "PlugIns/Raster/Library/Geometry/Primitive.h"
#include "PlugIns/Raster/Library/Scene/Procedure.h"
#include "PlugIns/Raster/Library/Scene/Renderer.h"

namespace {

// Indexed by the count of shaded samples: red for none, green for one, white for six or more.
constexpr NiColor kLevelColors[] = {{1, 0, 0, 1}, {0, 1, 0, 1}, {0, 0, 1, 1}, {1, 0, 1, 1},
                                    {1, 1, 0, 1}, {0, 1, 1, 1}, {1, 1, 1, 1}};

} // namespace

NiAABlock::NiAABlock(NiRenderer& renderer, const NiSampleGrid& grid, float contrastTolerance)
    : renderer(renderer),
      grid(grid),
      contrastTolerance(contrastTolerance),
      shader(renderer),
      block(grid)
{
}

bool NiAABlock::Init()
{
    // The extra record takes what a sample on the right border of the last pixel passes on.
    const size_t count = renderer.output->width + 1;
    return block.Init() && records.Resize(count) && recordsBelow.Resize(count);
}

void NiAABlock::BeginFrame()
{
    block.BeginFrame();
    std::ranges::fill(records, PixelRecord());
    std::ranges::fill(recordsBelow, PixelRecord());
}

void NiAABlock::BeginRow(int row)
{
    sampleRow = grid.FromTop(row);
    shader.BeginRow(row);
    block.BeginRow(sampleRow);
}

inline NiStatus NiAABlock::NiAADecide(NiSpan& span, const Place& place, NiColorSample& result)
{
    // Being a reference, it shows the new result once NiAAStore has run.
    const PixelRecord& record = records[place.pixel];
    const bool mayReuse = place.calm || ((renderer.options & kNiOptionAlwaysReuse) &&
                                         !(span.format.mask & (NEED_TRACE | NEED_TRACE_POINT)));
    const bool reuses = mayReuse && record.surface == span.primitive->surface && record.surfaceId == span.surfaceId;
    const NiStatus status = reuses ? NI_OK : NiAAStore(span, place);
    result = record.result;
    return status;
}

// A sample on the border of its pixel serves the neighbours beyond too.
NiStatus NiAABlock::NiAAStore(NiSpan& span, const Place& place)
{
    shader.NiSampleRun(span, {&place.x, 1});
    const NiStatus status = shader.Shade();
    shader.Clear();

    // With a step of 4, pixel 0 has columns 1 to 4, and column 4 also fills the record of pixel 1.
    const int pixels = place.column == (place.pixel + 1) * grid.step ? 2 : 1;
    const auto store = [&](NiArray<PixelRecord>& row) {
        for (PixelRecord& record : std::span(&row[place.pixel], pixels))
            record = {span.primitive->surface, span.surfaceId, record.shadedSamples + 1, *shader.Results()};
    };
    store(records);
    if (sampleRow % grid.step == 0)
        store(recordsBelow);
    return status;
}

inline NiStatus NiAABlock::NiAASample(NiSpan& front, const Place& place, NiColorSample& sum)
{
    // Layers are composited from front to back until an error, an opaque result or the last span.
    // They share their pixel's one record, so two layers of different surfaces displace each other
    // and neither is reused at the next sample.
    NiStatus status = NiAADecide(front, place, sum);
    bool opaque = !front.Has(SPAN_SEE_THROUGH) || !shader.ShowsWhatIsBehind(front) || NiPremultiply({&sum, 1});
    for (NiSpan* span = &front; !status && !opaque && (span = NiSkipOverlays(span->next));) {
        NiColorSample layer;
        status = NiAADecide(*span, place, layer);
        opaque = shader.NiCompositeLayer({&sum, 1}, &layer);
    }
    return status;
}

NiStatus NiAABlock::Segment(NiSpan& first, NiPiece piece)
{
    NiSpan* front = NiSkipOverlays(&first);
    if (!front)
        return NI_OK;
    Place place = {.x = 0, .column = piece.FirstPixel(), .pixel = (piece.FirstPixel() - 1) / grid.step, .calm = false};
    for (int i = 0, count = piece.PixelCount(); i < count; ++i, ++place.column) {
        place.x = piece.SampleX(i);
        // With a step of 4, column 5 lies beyond (0 + 1) * 4 and so moves on from pixel 0 to pixel
        // 1.
        place.pixel += place.column > (place.pixel + 1) * grid.step;
        place.calm = block.IsCalmAround(place.column, contrastTolerance);
        NiColorSample sample;
        if (NiStatus status = NiAASample(*front, place, sample))
            return status;
        block.Add(place.column, NiLanesOf(sample.color), float(piece.Coverage(i)) / kNiFixedOne);
    }
    return NI_OK;
}

NiStatus NiAABlock::EndRow()
{
    block.EndRow();
    // Only a sample row on the border completes an output row: with a step of 4, row 8 does and
    // row 7 does not.
    if (sampleRow % grid.step != 0)
        return NI_OK;
    if (NiPixel* pixels = NiRowBufferOf(*renderer.output); pixels && grid.Wants(grid.Completes(sampleRow)))
        WriteRow(pixels);
    // Has to follow WriteRow, which reads the counts of the finished row. What the border samples
    // left in recordsBelow starts the next row.
    records.Swap(recordsBelow);
    std::ranges::fill(recordsBelow, PixelRecord());
    return NI_OK;
}

void NiAABlock::WriteRow(NiPixel* pixels) const
{
    // Pixels outside this range keep what the buffer held.
    const auto [first, end] = block.TouchedPixels();
    for (int x = first; x < end; ++x) {
        NiSampleBlock::Pixel pixel = block.Filter(x);
        if (renderer.options & kNiOptionLevelColors)
            pixel.color =
                NiLanesOf(kLevelColors[std::min<size_t>(records[x].shadedSamples, std::size(kLevelColors) - 1)]);
        NiAAToBytes(pixel, pixels[x]);
    }
}
