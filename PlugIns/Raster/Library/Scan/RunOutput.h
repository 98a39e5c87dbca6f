#pragma once

#include "PlugIns/Raster/Library/Scan/OutputDesc.h"
#include "PlugIns/Raster/Library/Scan/RunBuilder.h"
#include "PlugIns/Raster/Library/Scan/SpanShader.h"
#include "PlugIns/Raster/Library/Scan/SubSamples.h"

// The output of the filter types 1 to 5, which shade once for each pixel that a visible span touches.
class NiRunOutput final : public NiOutputDesc {
public:
    // `output` has the row to draw into.
    NiRunOutput(NiRenderer& renderer, const NiSampleGrid& grid, const RasterOutputDesc& output);

    bool Init() { return builder.Init(); }

    void BeginFrame() override { builder.BeginFrame(); }
    void BeginRow(int row) override;
    NiStatus Segment(NiSpan& front, NiPiece piece) override;
    NiStatus EndRow() override;

private:
    struct Run {
        NiPiece piece;
        int firstSample;
    };

    NiStatus NiBatchSpan(NiSpan& span, NiPiece piece);
    NiStatus NiFlushBatch();
    int LayerChunk() const { return std::min(kNiShadedAhead, subSamples.ChunkSize()); }
    NiStatus DrawLayers(NiSpan& front, NiPiece piece);
    NiStatus NiShadeLayer(NiSpan& span, NiPiece piece);
    void NiEmitRuns(NiPiece piece, const NiColorSample* samples);

    const NiSampleGrid& grid;
    NiSpanShader shader;
    NiSubSamples subSamples;
    NiRunBuilder builder;

    // The pieces in the shader's batch, and what they have in common.
    Run runs[kNiBatch] = {};
    int runCount = 0;
    NiNeeds mask = 0;
    bool seeThrough = false;
};
