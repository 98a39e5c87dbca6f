#include "PlugIns/Raster/Library/Scan/Skeleton.h"

NiSkeleton::NiSkeleton(NiScanRenderer& renderer, const NiSampleGrid& grid)
    : renderer(renderer),
      grid(grid),
      clipper(renderer.viewBox)
{
}

bool NiSkeleton::InitStages()
{
    visibility.Init(*output, {.left = grid.left,
                              .right = grid.right,
                              .dropsHiddenSpans = renderer.kind != NiRendererKind::Depth,
                              .givesSurfaceIds = grid.supersampled});
    return ySort.Init(grid.height);
}

void NiSkeleton::NiSkeletonClean()
{
    visibility.NiVisBeginRow();
    edges.Clear();
    ySort.Clear();
}

NiStatus NiSkeleton::NiScanFrame()
{
    if (const int32_t refusal = renderer.outputBegin ? renderer.outputBegin(*renderer.output) : 0)
        return NiStatus(refusal);
    output->BeginFrame();
    NiStatus status = NI_OK;
    for (int row = grid.height - 1; row >= 0 && !status; --row)
        status = ScanRow(row);
    if (renderer.outputEnd)
        renderer.outputEnd(*renderer.output);
    return status;
}

NiStatus NiSkeleton::ScanRow(int row)
{
    edges.NiTrackersAdvance(row);
    NiStatus status = ySort.NiProcessBucket();
    if (!status)
        status = edges.NiTrackersMerge();
    if (!status && drawsRows && grid.Draws(grid.FromTop(row)))
        status = NiOutputRow(row);
    return status ? status : ReportRow(grid.Completes(grid.FromTop(row)));
}

NiStatus NiSkeleton::NiOutputRow(int row)
{
    output->BeginRow(row);
    NiStatus status = edges.MakeSpans(visibility);
    if (!status)
        status = visibility.NiVisEndRow();
    return status ? status : output->EndRow();
}

NiStatus NiSkeleton::ReportRow(int outputRow)
{
    const bool reported =
        grid.flags & OUTPUT_REPORT_EVERY_ROW ? outputRow >= 0 && grid.InField(outputRow) : grid.Wants(outputRow);
    if (!reported || !renderer.outputRow)
        return NI_OK;
    const int32_t answer = renderer.outputRow(*renderer.output, outputRow + 1, renderer.output->height);
    return answer ? NiStatus(answer) | TERMINATE : NI_OK;
}
