#pragma once

#include "PlugIns/Interface/LMSuites.h"

constexpr int32_t kFixedOne = 1 << 16;
constexpr int32_t kDefaultResolution = 72 * kFixedOne; // a pixel is a point
constexpr uint32_t kLongestPictureSide = 1 << 24;      // the host takes none beyond

// The pixels that the host takes, by their bits. In a bitmap 1 is black.
enum class PixelKind : int16_t { kBitmap = 1, kGray = 8, kRGB = 24, kCMYK = 32 };

struct PictureShape {
    int Channels() const { return (static_cast<int>(kind) + 7) / 8; }
    uint64_t RowBytes() const { return (uint64_t{width} * static_cast<int>(kind) + 7) / 8; }

    uint32_t width = 0, height = 0;
    PixelKind kind = PixelKind::kRGB;
    int32_t horizontalResolution = 0, verticalResolution = 0; // pixels per inch in 16.16, or what can't be meant
};

// A new picture in the host's insertion group, centred on the origin. It is taken out again unless it is kept.
class ImportedPicture {
public:
    explicit ImportedPicture(const PictureShape& shape) : shape(shape) {}
    ImportedPicture(const ImportedPicture&) = delete;
    ImportedPicture& operator=(const ImportedPicture&) = delete;
    ~ImportedPicture();

    KVErr Create();
    KVErr StoreRows(uint32_t first, uint32_t count, uint8_t* rows);
    void Keep() { art = nullptr; }

private:
    PictureShape shape;
    ZVObject* art = nullptr;
};
