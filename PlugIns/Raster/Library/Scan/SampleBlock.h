#pragma once

#include "PlugIns/Raster/Library/Core/Array.h"
#include "PlugIns/Raster/Library/Scan/Pixels.h"
#include "PlugIns/Raster/Library/Scan/SampleGrid.h"

// The last few sample rows of the filter types 6 to 8, and the kernel that makes pixels of them. Sample column c stands
// for the cell from c to c + 1.
class NiSampleBlock {
public:
    explicit NiSampleBlock(const NiSampleGrid& grid) : grid(grid) {}

    bool Init();
    void BeginFrame() { sampleRow = kNoRow; }
    void BeginRow(int sampleRow); // from the top

    // From left to right: a premultiplied colour for that share of a cell.
    void Add(int column, NiColorLanes color, float share)
    {
        Cell& cell = current->cells[column];
        cell.color += color * share;
        cell.weight += share;
        current->first = std::min(current->first, column);
        current->end = column + 1;
    }

    // Whether the cells above and to the left are all there, and differ by no more than the contrast `tolerance`.
    bool IsCalmAround(int column, float tolerance) const;

    void EndRow();

    // Of the output row that the last sample row completes.
    struct Pixel {
        NiColorLanes color; // premultiplied, where there is any
        float coverage;
    };
    std::pair<int, int> TouchedPixels() const;
    Pixel Filter(int pixel) const;

private:
    static constexpr int kMostTaps = 5;
    static constexpr int kNoRow = -2;

    struct Cell {
        NiColorLanes color = {}; // weighed while its row is the current one
        float weight = 0;
    };

    struct Row {
        NiArray<Cell> cells;
        int first = INT32_MAX, end = 0; // what has been touched
    };

    const NiSampleGrid& grid;
    Row rows[kMostTaps]; // sample row r is in r modulo the taps
    Row* current = nullptr;
    const Row* above = nullptr;        // null unless it was drawn
    const Cell* block[kMostTaps] = {}; // the rows that end with the current one
    int sampleRow = kNoRow;
};

// Lays a pixel over what the row buffer has.
void NiAAToBytes(const NiSampleBlock::Pixel& pixel, NiPixel& destination);
