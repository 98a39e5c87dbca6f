#pragma once

#include "PlugIns/Raster/Library/Geometry/Clipper.h"
#include "PlugIns/Raster/Library/Scan/EdgeList.h"
#include "PlugIns/Raster/Library/Scan/SampleGrid.h"
#include "PlugIns/Raster/Library/Scan/ScanRenderer.h"
#include "PlugIns/Raster/Library/Scan/Visibility.h"
#include "PlugIns/Raster/Library/Scan/YSortList.h"

// The scan of a frame, from the top row down. Primitives wait in the Y-sort list until it reaches them and become
// edges, which wait likewise; in each row the edges are paired into spans, and what is visible of these goes to the
// output.
struct NiSkeleton {
    NiSkeleton(NiScanRenderer& renderer, const NiSampleGrid& grid);
    ~NiSkeleton() { NiSkeletonClean(); }

    // Gives it an output of that class. Null without memory.
    template<class Output, class... Arguments>
    Output* Init(Arguments&&... arguments)
    {
        Output* made = NiNew<Output>(std::forward<Arguments>(arguments)...);
        output.reset(made);
        return made && made->Init() && InitStages() ? made : nullptr;
    }

    // Draws what has been put into the Y-sort list, and tells the application of each row.
    NiStatus NiScanFrame();

    // Lets go of every primitive.
    void NiSkeletonClean();

    NiScanRenderer& renderer;
    const NiSampleGrid grid;
    bool drawsRows = true;
    NiYSortList ySort{*this};
    NiEdgeList edges{*this};
    NiClipper clipper;
    NiVisibilityStage visibility;
    NiOwned<NiOutputDesc> output;

private:
    bool InitStages();
    NiStatus ScanRow(int row);
    NiStatus NiOutputRow(int row);
    NiStatus ReportRow(int outputRow);
};
