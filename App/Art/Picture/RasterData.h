#pragma once

#include "App/Geometry/Rect2D.h"
#include "App/System/Pooled.h"

#include <array>
#include <cstddef>
#include <cstdint>

constexpr int32_t kMostBytesOfPicture = INT32_MAX;

enum RasterColourMode : int16_t { kRasterGray = 0, kRasterRGB = 1, kRasterCMYK = 2 };

// The pixels of a picture, from its top row down. Pictures share them; each has one reference, and so has
// the creator.
struct RasterData : Pooled<RasterData, 40, 40> {
    RasterData() = default;
    RasterData(const RasterData&) = delete;
    RasterData& operator=(const RasterData&) = delete;
    ~RasterData() { FreeBits(); }

    void AddReference() { ++refCount; }
    void Release();

    // Takes the size and zeroed pixels of 32 bits. False, with nothing changed, without memory and for sizes
    // that no picture has; false without any pixels when the user has cancelled.
    bool AllocateRGB(int32_t width, int32_t height);
    // The same with the colors of another picture, and pixels yet to be written.
    bool AllocateLike(const RasterData& other, int32_t width, int32_t height);
    void FreeBits(); // and forgets their original

    // Pixels that were resampled keep those that they were first made from, so that bending them back loses nothing.
    // The places are yet to be written. False without memory.
    bool KeepOriginal(RasterData& from);

    // Whether the pixels are as many as the form says, in rows of at least that many bytes.
    bool HoldsAllRows(int64_t leastRowBytes) const;

    int32_t Width() const;
    int32_t Height() const;
    int64_t ByteCount() const { return int64_t{rowBytes} * Height(); }
    uint8_t* Row(std::ptrdiff_t y) const { return pixels + y * rowBytes; }
    void Fill(const std::array<uint8_t, 4>& pixel); // with pixels of 32 bits

    Rect2D bounds;             // in pixels
    uint8_t* pixels = nullptr; // owned; from the program's allocator
    int32_t rowBytes = 0;
    int16_t colourMode = kRasterGray;
    int16_t bitsPerPixel = 0;
    bool isRendered = false;         // as a surface shows a picture: nobody misses what a mask hides of it
    RasterData* original = nullptr;  // one reference to it
    float* placesInOriginal[2] = {}; // owned; of all edges of columns from the left, and of rows from the top
    // The last that was made from these pixels, while it is there: pictures that are bent alike share it.
    RasterData* latestResampled = nullptr;

private:
    bool Allocate(int64_t size);

    int32_t refCount = 1;
};

// The size in whole pixels. What is a millionth too large is not.
int32_t RoundAwayFromZero(double value);
