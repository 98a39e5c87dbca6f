#pragma once

#include "Graphics/Ports/PVXShowRecord.h"
#include "Graphics/Raster/Memory.h"
#include "Graphics/Raster/RunArray.h"

// How the font servers are to draw a text.
struct GlyphRequest {
    PVXMatrix matrix;
    PVXRect16 clip;
    bool smooth;
    bool needsEnd; // where the last record ends
    int32_t level;
    PVXPoint16 ditherOrigin;
};

// The glyph maps of a text, which the font servers hold until they are given back.
class GlyphMaps {
public:
    explicit GlyphMaps(const PVXMemRecord* memory) : memory(memory) {}
    GlyphMaps(const GlyphMaps&) = delete;
    ~GlyphMaps();

    enum class Outcome { done, tooLarge, failed };
    // `position` is where the text starts in device space, and in the end where it ends.
    Outcome Collect(const PVXShowRecord* records, const GlyphRequest& request, PVXPoint& position);

    // Whether there are maps with more than black and white.
    bool AreSmooth() const { return areSmooth; }
    // What they cover, as far as the device range goes; empty for blank text.
    PVXRect16 Bounds() const;
    // Into a mask of bits, or of alpha when they are smooth.
    void MergeInto(PVXRunArray& mask) const;

private:
    static constexpr int32_t kBuiltInGlyphs = 64;

    // Those of one record.
    struct Block {
        Block* next = nullptr;
        const PVXShowRecord* record = nullptr;
        void* lock = nullptr;
        int32_t kind = 0; // a PVXRasterShowResult
        int32_t count = 0;
        PVXGlyphEntry* entries = builtIn;
        PVXGlyphEntry builtIn[kBuiltInGlyphs];
    };

    Block* AddBlock(const PVXShowRecord* record);
    int32_t RasterShow(Block& block, const GlyphRequest& request, PVXPoint& position);
    void AddToBounds(const Block& block);

    const PVXMemRecord* memory;
    Block first;
    Block* last = nullptr;
    bool areSmooth = false;
    int32_t left = INT32_MAX, top = INT32_MAX, right = INT32_MIN, bottom = INT32_MIN;
};
