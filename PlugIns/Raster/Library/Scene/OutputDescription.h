#pragma once

#include <cstdint>

struct NiPixel {
    uint8_t r, g, b, a;

    bool operator==(const NiPixel&) const = default;
};

enum NiOutputFlag : uint16_t {
    OUTPUT_ODD_FIELD = 0x1,
    OUTPUT_EVEN_FIELD = 0x2,
    OUTPUT_FIT_X = 0x4, // the view angle spans the width
    OUTPUT_FIT_Y = 0x8,
    OUTPUT_CROPPED = 0x10, // only the window is rendered
    OUTPUT_REPORT_EVERY_ROW = 0x20,
};

// The picture that an application asks for. It stays the application's, and must outlive the renderer.
struct RasterOutputDesc {
    int16_t width = 0; // pixels
    int16_t height = 0;
    float aspectX = 1;
    float aspectY = 1;
    float centerX = 0; // how far the camera aims beside the picture's middle, to the right and down: pixels
    float centerY = 0;
    int16_t filterType = 1;    // 1 to 8
    int16_t rayFilterType = 1; // 1 to 3
    int16_t windowX = 0;       // pixels from the top left
    int16_t windowY = 0;
    int16_t windowWidth = 0;
    int16_t windowHeight = 0;
    int16_t windowRows[2] = {}; // the window's least and greatest sample row and column: the library fills them in
    int32_t windowColumns[2] = {};
    uint16_t flags = 0;
    NiPixel** rows = nullptr; // the word that points at the row being written, of `width` pixels
    void* appData = nullptr;
};

// Each answers 0 to go on. The row just finished is the `rowsFinished`th from the top.
using NiOutputProc = int32_t (*)(RasterOutputDesc& output);
using NiOutputRowProc = int32_t (*)(RasterOutputDesc& output, int32_t rowsFinished, int32_t totalRows);
