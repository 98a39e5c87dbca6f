#pragma once

#include "PlugIns/Raster/Library/Geometry/Clipper.h"
#include "PlugIns/Raster/Library/Scan/EdgeList.h"
#include "PlugIns/Raster/Library/Scan/RowPainter.h"
#include "PlugIns/Raster/Library/Scan/RowsAhead.h"
#include "PlugIns/Raster/Library/Scan/SampleGrid.h"
#include "PlugIns/Raster/Library/Scan/ScanRenderer.h"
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
        Output* made = painter.Init<Output>(VisibilitySettings(), std::forward<Arguments>(arguments)...);
        return made && ySort.Init(grid.height) ? made : nullptr;
    }

    // Draws what has been put into the Y-sort list, and tells the application of each row.
    NiStatus NiScanFrame();

    // Tells the application, if it wants to know, and answers whether it goes on. The row may be negative.
    NiStatus ReportRow(int outputRow) const;

    // Lets go of every primitive.
    void NiSkeletonClean();

    NiScanRenderer& renderer;
    const NiSampleGrid grid;
    bool drawsRows = true;
    NiYSortList ySort{*this};
    NiEdgeList edges{*this};
    NiClipper clipper;
    NiRowPainter painter;
    NiRowsAhead ahead{*this};

private:
    NiVisibilityStage::Settings VisibilitySettings() const;
    NiStatus ScanRow(int row);
    NiStatus NiOutputRow(int row);
};
