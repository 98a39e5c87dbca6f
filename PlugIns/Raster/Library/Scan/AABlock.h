#pragma once

#include "PlugIns/Raster/Library/Scan/OutputDesc.h"
#include "PlugIns/Raster/Library/Scan/SampleBlock.h"
#include "PlugIns/Raster/Library/Scan/SpanShader.h"

// The scanline renderer's meanings of two of the option flags.
constexpr uint32_t kNiOptionLevelColors = 0x100; // a pixel shows how many of its samples were shaded
constexpr uint32_t kNiOptionAlwaysReuse = 0x200; // no test of contrast, except for what rays colour

// The output of the filter types 6 to 8, which take several samples in both directions but shade only those where the
// colours around differ, or the surface changes; the others repeat what their pixel was last given.
class NiAABlock final : public NiOutputDesc {
public:
    NiAABlock(NiRenderer& renderer, const NiSampleGrid& grid, float contrastTolerance);

    bool Init();

    void BeginFrame() override;
    void BeginRow(int row) override;
    NiStatus Segment(NiSpan& front, NiPiece piece) override;
    NiStatus EndRow() override;

private:
    struct PixelRecord {
        const NiProcInstance* surface = nullptr;
        int32_t surfaceId = 0;
        int32_t shadedSamples = 0;
        NiColorSample result = {};
    };

    // One cell of the current row.
    struct Place {
        NiFixed x;
        int column;
        int pixel;
        bool calm;
    };

    NiStatus NiAASample(NiSpan& front, const Place& place, NiColorSample& sum);
    NiStatus NiAADecide(NiSpan& span, const Place& place, NiColorSample& result);
    NiStatus NiAAStore(NiSpan& span, const Place& place);
    void WriteRow(NiPixel* pixels) const;

    NiRenderer& renderer;
    const NiSampleGrid& grid;
    float contrastTolerance;
    NiSpanShader shader;
    NiSampleBlock block;
    int sampleRow = 0;
    NiArray<PixelRecord> records, recordsBelow; // of this output row and the next
};
