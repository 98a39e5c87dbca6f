/*
 * Runs the scan of a frame, with one status that stops it as soon as it is not NI_OK. Each row
 * first moves the edges on, then takes in the primitives and edges that begin there, and only then
 * has a settled list of active edges to draw from. That list goes either to `ahead`, which may own
 * the row, or straight to the painter, after which the application hears of the row.
 */
#include "PlugIns/Raster/Library/Scan/Skeleton.h"

NiSkeleton::NiSkeleton(NiScanRenderer& renderer, const NiSampleGrid& grid)
    : renderer(renderer),
      grid(grid),
      clipper(renderer.viewBox),
      painter(renderer, grid.width * kNiFixedOne)
{
}

NiVisibilityStage::Settings NiSkeleton::VisibilitySettings() const
{
    return {.left = grid.left,
            .right = grid.right,
            .dropsHiddenSpans = renderer.kind != NiRendererKind::Depth,
            .givesSurfaceIds = grid.supersampled};
}

void NiSkeleton::NiSkeletonClean()
{
    painter.Clear();
    ahead.Clear();
    edges.Clear();
    ySort.Clear();
}

NiStatus NiSkeleton::NiScanFrame()
{
    // An answer other than 0 ends the frame before any row, and outputEnd is not called then.
    if (const int32_t refusal = renderer.outputBegin ? renderer.outputBegin(*renderer.output) : 0)
        return NiStatus(refusal);
    painter.BeginFrame();
    NiStatus status = NI_OK;
    for (int row = grid.height - 1; row >= 0 && !status; --row)
        status = ScanRow(row);
    // Runs after a failed scan too; the scan's own status goes first in the answer.
    const NiStatus painted = ahead.Finish();
    if (renderer.outputEnd)
        renderer.outputEnd(*renderer.output);
    return status ? status : painted;
}

NiStatus NiSkeleton::ScanRow(int row)
{
    edges.NiTrackersAdvance(row);
    NiStatus status = ySort.NiProcessBucket();
    if (!status)
        status = edges.NiTrackersMerge();
    if (status)
        return status;
    const int sampleRow = grid.FromTop(row);
    if (!ahead.HasBegun() && sampleRow % grid.step == 0 && ahead.IsWorthwhile())
        ahead.Begin(sampleRow);
    if (ahead.HasBegun())
        status = ahead.Add(row, edges.Active());
    // A failure or a row that `ahead` owns ends the work on the row, so nothing is painted or
    // reported twice.
    return status || ahead.Owns(sampleRow) ? status : NiOutputRow(row);
}

NiStatus NiSkeleton::NiOutputRow(int row)
{
    const int sampleRow = grid.FromTop(row);
    if (drawsRows && grid.Draws(sampleRow)) {
        if (const NiStatus status = painter.Paint(row, edges.Active()))
            return status;
        ahead.NotePainted(edges.Active(), painter.LayeredPixels());
    }
    return ReportRow(grid.Completes(sampleRow));
}

NiStatus NiSkeleton::ReportRow(int outputRow) const
{
    const bool reported =
        grid.flags & OUTPUT_REPORT_EVERY_ROW ? outputRow >= 0 && grid.InField(outputRow) : grid.Wants(outputRow);
    if (!reported || !renderer.outputRow)
        return NI_OK;
    const int32_t answer = renderer.outputRow(*renderer.output, outputRow + 1, renderer.output->height);
    return answer ? NiStatus(answer) | TERMINATE : NI_OK;
}
