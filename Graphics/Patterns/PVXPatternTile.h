#pragma once

#include "Graphics/Images/PVXServer.h"
#include "Graphics/Patterns/CellGrid.h"
#include "Graphics/Raster/Memory.h"

class PVXGState;

// One cell of a pattern as pixels, and the colour server that repeats them. Each cell lands on the whole pixels nearest
// to its place. The tile lives as long as its server has references.
class PVXPatternTile {
public:
    // For the pattern that the state paints with; the caller releases it. Null when the cell is too large, when the
    // cells lie too thick, and without memory.
    static PVXServer* NewServer(const PVXGState& state);

private:
    struct Span {
        int32_t x, y, count;
        uint8_t* alpha; // null for an opaque tile
        uint8_t* colors;
    };

    PVXPatternTile(const PVXMemRecord& memory, const CellGrid& grid, int16_t width, int16_t height);

    bool Draw(const PVXGState& state);
    void DrawCells(const PVXGState& state, PVXPort& port) const;
    void LookAtAlpha();
    void Sample(const Span& span) const;

    static void PatternTileSampler(void* data, int32_t y, int32_t* x, int32_t* count, uint8_t* alphaRow, uint8_t** row,
                                   uint32_t* flags);
    static void Release(PVXServer* server);
    static void FreePatternTile(PVXPatternTile* tile);

    PVXServer server = {};
    PVXMemRecord memory;
    CellGrid grid;
    int32_t period;            // of a device row, or 0
    bool cellsAdjoin;          // each then ends on the pixel where the next one begins
    PVXImageRecord image = {}; // alpha, R, G, B; the pixels follow the tile in its block
};
