#pragma once

#include "PlugIns/Raster/Tables/Files/PackedRows.h"
#include "PlugIns/Raster/Tables/Files/PixelFormat.h"
#include "PlugIns/Raster/Tables/Files/TGAPixels.h"

struct TGAHeader {
    static constexpr int kBytes = 18;
    enum ImageType : uint8_t { kColourMapped = 1, kTrueColour = 2, kGrey = 3, kRunLength = 8 /* added to those */ };
    enum Descriptor : uint8_t { kEightAlphaBits = 8, kRightToLeft = 0x10, kTopDown = 0x20 };

    int Kind() const { return imageType & ~kRunLength; }
    bool IsRunLength() const { return imageType & kRunLength; }
    int PixelBytes() const { return TGAPixelBytes(pixelDepth); }

    uint8_t idLength = 0, colourMapType = 0, imageType = 0;
    uint16_t colourMapFirst = 0, colourMapLength = 0;
    uint8_t colourMapEntryBits = 0;
    uint16_t xOrigin = 0, yOrigin = 0, width = 0, height = 0;
    uint8_t pixelDepth = 32, descriptor = 0;
};

// The state of a table in a TGA file.
class TGAFormat final : public NiPixelFormat {
public:
    using NiPixelFormat::NiPixelFormat;

    // TGA.cpp
    NiStatus Open(const char* path, const char* fileName, int32_t mode, const char* descriptor);
    NiStatus ReadHeader() override;
    NiStatus WriteHeader() override;

private:
    static constexpr int32_t kBandRows = 10;
    static constexpr int32_t kNoBand = -1;
    static constexpr int kLongestPacket = 128;
    static constexpr uint8_t kRunPacket = 0x80; // in the byte that begins a packet; the rest is its length less one

    NiStatus TakeSizeOfTable();
    NiStatus CheckHeader() const;
    NiStatus ReadImageId(int64_t& filePos);
    NiStatus ReadColourMap(int64_t& filePos);
    bool IsOpaque() const;
    void StartData(int64_t filePos);

    // TGARows.cpp
    NiStatus ReadPixels(NiPosition at, std::span<NiRGBA8> pixels) override;
    NiStatus WritePixels(NiPosition at, std::span<const NiRGBA8> pixels) override;
    NiStatus LoadBand(int32_t firstRow);
    NiStatus ReadRow(int32_t row, std::span<NiRGBA8> pixels);
    NiStatus ReadLiterals(int64_t& filePos, std::span<NiRGBA8> pixels);
    NiStatus DecodePackets(NiRunCursor& cursor, std::span<NiRGBA8> pixels);
    uint8_t* EncodeLiterals(std::span<const NiRGBA8> pixels, uint8_t* out) const;
    uint8_t* EncodePackets(std::span<const NiRGBA8> pixels, uint8_t* out) const;

    TGAHeader header;
    int64_t dataOffset = TGAHeader::kBytes;
    NiArray<NiRGBA8> colourMap;
    NiArray<uint8_t> encoded; // pixels as the file has them

    NiArray<NiRGBA8> band; // decoded rows, in the order of the file
    int32_t bandFirst = kNoBand;

    // Of a file of packets, which is written from front to back.
    NiPackedRows packedRows;
    int64_t pixelsWritten = 0;
    int64_t endOfPackets = 0;
};
