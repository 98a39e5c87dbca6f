/*
 * Names the constants by which the TIFF code reads a file's header, directory entries and picture
 * properties, with the error codes for files it refuses.
 */
#pragma once

#include "PlugIns/Common/FormatShell/FormatErrors.h"

// The numbers of TIFF 6.0 that we read or write, and why a file may be refused.

constexpr uint16_t kTiffLittleEndian = 0x4949, kTiffBigEndian = 0x4D4D; // "II", "MM"
constexpr uint16_t kTiffMagic = 42;
// An entry is a tag and a type of two bytes each, a count of four and the field of four.
constexpr int kTiffHeaderSize = 8, kTiffEntrySize = 12;
constexpr int kTiffFieldSize = 4; // values that fit lie in their entry, others where it points

// TiffDirectory::Find compares these with the first two bytes of an entry.
enum TiffTag : uint16_t {
    kTagNewSubfileType = 254,
    kTagImageWidth = 256,
    kTagImageLength = 257,
    kTagBitsPerSample = 258,
    kTagCompression = 259,
    kTagPhotometric = 262,
    kTagFillOrder = 266,
    kTagStripOffsets = 273,
    kTagSamplesPerPixel = 277,
    kTagRowsPerStrip = 278,
    kTagStripByteCounts = 279,
    kTagXResolution = 282,
    kTagYResolution = 283,
    kTagPlanarConfiguration = 284,
    kTagResolutionUnit = 296,
    kTagPredictor = 317,
    kTagColorMap = 320,
    kTagTileOffsets = 324,
    kTagTileByteCounts = 325,
    kTagImageResources = 34377,
};

// TiffEntry::NumberSize takes a type not named here as having four bytes.
enum TiffType : uint16_t { kTiffByte = 1, kTiffShort = 3, kTiffLong = 4, kTiffRational = 5, kTiffSignedShort = 8 };

enum TiffCompression : uint32_t { kTiffUncompressed = 1, kTiffHuffman = 2, kTiffLzw = 5, kTiffPackBits = 32773 };

// Counts from 0 in the order of the standard, so a new name can't go in between.
enum TiffPhotometric : uint32_t { kTiffWhiteIsZero, kTiffBlackIsZero, kTiffRGB, kTiffPalette, kTiffMask, kTiffCMYK };

// Chunky keeps a pixel's samples together; planar stores each channel by itself.
constexpr uint32_t kTiffChunky = 1, kTiffPlanar = 2;
constexpr uint32_t kTiffHighBitFirst = 1, kTiffLowBitFirst = 2;
// Samples are stored as differences from the pixel to the left.
constexpr uint32_t kTiffHorizontalPredictor = 2;
// Without a unit, the resolutions give only a ratio.
constexpr uint32_t kTiffNoUnit = 1, kTiffInch = 2, kTiffCentimetre = 3;

// Separate codes keep apart cases that are refused alike, such as planar RGB with LZW and with
// PackBits.
enum TiffError : KVErr {
    kTiffUnevenSamples = -16010,
    kTiffNoStripByteCounts = -16011,
    kTiffNoTileByteCounts = -16012,
    kTiffNoStrips = -16014,
    kTiffHuffmanNotBilevel = -16016,
    kTiffUnknownCompression = -16017,
    kTiffPlanarRGBLzw = -16018,
    kTiffPlanarRGBPackBits = -16019,
    kTiffPlanarCMYK = -16020,
    kTiffPlanarCMYKLzw = -16021,
    kTiffPlanarCMYKPackBits = -16022,
    kTiffIsMask = -16023,
    kTiffBadLzw = -16024,
    kTiffBadFillOrder = -16025,
    kTiffBadHuffman = -16026,
};
