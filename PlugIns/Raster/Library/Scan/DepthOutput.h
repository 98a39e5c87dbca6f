#pragma once

#include "PlugIns/Raster/Library/Core/Array.h"
#include "PlugIns/Raster/Library/Geometry/ViewBox.h"
#include "PlugIns/Raster/Library/Scan/OutputDesc.h"
#include "PlugIns/Raster/Tables/Table.h"

struct NiTableCache;

// The output of the depth renderer. A texel holds the depth midway between the two nearest surfaces, so that the nearer
// one does not shadow itself.
class NiDepthOutput final : public NiOutputDesc {
public:
    NiDepthOutput(const NiViewBox& viewBox, const NiCamera& camera);

    bool Init() { return texels.Resize(size_t(record.width) * record.height); }

    void BeginRow(int frameRow) override { row = frameRow; }
    NiStatus Segment(NiSpan& front, NiPiece piece) override;

    // The part that was covered goes into the cache, or without one into the file of that name.
    NiStatus NiDepthTableWrite(NiContext& context, const char* name, NiTableCache* cache) const;

private:
    int16_t Slope(float depth, float perSample) const;
    NiStatus NiDepthTableNew(NiContext& context, NiTableRef& table) const;

    NiClipInfo view;
    NiDepthRecord record;
    NiArray<NiDepthTexel> texels; // the bottom row first
    int row = 0;
};
