/*
 * Collects the visible pieces of a sample row, has them shaded and passes them to the builder as
 * runs of colour. A piece whose front span hides what lies behind, or has nothing behind it, joins
 * a batch that is shaded in one go; the others are composited from front to back out of results
 * kept in the spans. Both ways end in the builder, which takes its runs from left to right, so the
 * batch is flushed before layers are drawn and before a row ends.
 */
#include "PlugIns/Raster/Library/Scan/RunOutput.h"

#include "PlugIns/Raster/Library/Scene/Renderer.h"

NiRunOutput::NiRunOutput(NiRenderer& renderer, const NiSampleGrid& grid, const RasterOutputDesc& output)
    : grid(grid),
      shader(renderer),
      subSamples(output.rayFilterType),
      builder(grid, output)
{
}

void NiRunOutput::BeginRow(int row)
{
    // A row that failed may have left runs behind, which must not reach this one.
    runCount = 0;
    shader.BeginRow(row);
    builder.BeginRow(grid.FromTop(row));
}

NiStatus NiRunOutput::Segment(NiSpan& first, NiPiece piece)
{
    NiSpan* front = NiSkipOverlays(&first);
    if (!front)
        return NI_OK;
    const bool layered = shader.ShowsWhatIsBehind(*front) && NiSkipOverlays(front->next);
    if (!layered && !(front->format.mask & PROC_ACTIVE)) // one sample serves for any length
        return NiBatchSpan(*front, piece);
    // LayerChunk stays within kNiShadedAhead, since DrawLayers has room for that many pixels.
    return NiRunSplit(piece, layered ? LayerChunk() : subSamples.ChunkSize(),
                      [&](NiPiece chunk) { return layered ? DrawLayers(*front, chunk) : NiBatchSpan(*front, chunk); });
}

NiStatus NiRunOutput::EndRow()
{
    const NiStatus status = NiFlushBatch();
    if (!status)
        builder.NiFillRowEnd();
    return status;
}

NiStatus NiRunOutput::NiBatchSpan(NiSpan& span, NiPiece piece)
{
    NiFixed places[kNiBatch];
    const int count = subSamples.Place(span.format.mask, piece, places);
    // The flush must precede the new mask and seeThrough: they hold for the whole batch, and
    // NiFlushBatch still reads the old ones.
    if (NiStatus status = shader.Accepts(span, count) ? NI_OK : NiFlushBatch())
        return status;
    mask = span.format.mask;
    seeThrough = shader.ShowsWhatIsBehind(span);
    // Count is read before the samples go in, so it is the index of this piece's first one.
    runs[runCount++] = {piece, shader.Count()};
    shader.NiSampleRun(span, {places, size_t(count)});
    return NI_OK;
}

NiStatus NiRunOutput::NiFlushBatch()
{
    if (runCount == 0)
        return NI_OK;
    if (NiStatus status = shader.Shade())
        return status;
    const bool varies = mask & PROC_ACTIVE;
    for (const Run& run : std::span(runs, std::exchange(runCount, 0))) {
        NiColorSample* samples = shader.Results() + run.firstSample;
        subSamples.NiFilterSubSamples(mask, run.piece, samples);
        if (seeThrough)
            NiPremultiply({samples, size_t(varies ? run.piece.PixelCount() : 1)});
        if (varies)
            NiEmitRuns(run.piece, samples);
        else
            builder.Run(samples->color, run.piece.x0, run.piece.x1);
    }
    shader.Clear();
    return NI_OK;
}

// Sees that the span holds the results for the piece's pixels. The edges of many layers cut a row into slivers, so each
// layer is shaded some pixels ahead.
NiStatus NiRunOutput::NiShadeLayer(NiSpan& span, NiPiece piece)
{
    const int first = piece.FirstPixel(), end = first + piece.PixelCount();
    if (span.firstShaded <= first && end <= span.endShaded)
        return NI_OK;
    const auto aheadTo = NiFixed(std::min<int64_t>(span.rightX, int64_t{first + LayerChunk()} * kNiFixedOne));
    // With a chunk of 16, a span from 2.25 to 40 and a piece from 5.5 to 6.25, this shades 5 to
    // 21. A later piece in pixel 12 then finds its colour in the span.
    const NiPiece ahead = {std::min(std::max(span.leftX, first * kNiFixedOne), piece.x0), std::max(aheadTo, piece.x1)};
    span.firstShaded = first;
    span.endShaded = first + ahead.PixelCount();
    NiFixed places[kNiBatch];
    shader.NiSampleRun(span, {places, size_t(subSamples.Place(span.format.mask, ahead, places))});
    const NiStatus status = shader.Shade();
    shader.Clear();
    subSamples.NiFilterSubSamples(span.format.mask, ahead, shader.Results());
    if (span.format.mask & PROC_ACTIVE)
        std::copy_n(shader.Results(), ahead.PixelCount(), span.shaded);
    else
        std::fill_n(span.shaded, kNiShadedAhead, *shader.Results());
    return status;
}

NiStatus NiRunOutput::DrawLayers(NiSpan& front, NiPiece piece)
{
    if (NiStatus status = NiFlushBatch())
        return status;
    if (NiStatus status = NiShadeLayer(front, piece))
        return status;
    NiColorSample room[kNiShadedAhead];
    // Compositing changes the sum, so it works on a copy; the span's own results must stay as
    // shaded for the next piece.
    const std::span<NiColorSample> sum(room, std::copy_n(front.ShadedAt(piece.FirstPixel()), piece.PixelCount(), room));
    bool opaque = NiPremultiply(sum);
    for (NiSpan* span = &front; !opaque && (span = NiSkipOverlays(span->next));) {
        if (NiStatus status = NiShadeLayer(*span, piece))
            return status;
        opaque = shader.NiCompositeLayer(sum, span->ShadedAt(piece.FirstPixel()));
    }
    NiEmitRuns(piece, room);
    return NI_OK;
}

void NiRunOutput::NiEmitRuns(NiPiece piece, const NiColorSample* samples)
{
    // A piece from 2.5 to 5.25 has four samples: a run for 2.5 to 3, whole pixels 3 and 4, and a
    // run for 5 to 5.25.
    int first = 0, end = piece.PixelCount();
    if (piece.Coverage(0) < kNiFixedOne)
        builder.Run(samples[first++].color, piece.x0, piece.Border(1));
    // A piece within a single pixel has been drawn by the first run, so first equals end and it
    // isn't drawn twice.
    const bool endsInPart = first < end && piece.x1 % kNiFixedOne != 0;
    end -= endsInPart;
    if (first < end)
        builder.WholePixels(samples + first, piece.FirstPixel() + first, end - first);
    if (endsInPart)
        builder.Run(samples[end].color, piece.Border(end), piece.x1);
}
