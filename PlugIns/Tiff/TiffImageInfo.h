#pragma once

#include "PlugIns/Common/FormatShell/FormatBlock.h"
#include "PlugIns/Common/FormatShell/ImportedPicture.h"
#include "PlugIns/Common/FormatShell/PixelRows.h"

class FormatStream;
class TiffDirectory;

// A picture as its file describes it. Once Read has succeeded it can be decoded and its numbers can be believed:
// every strip has an offset, and a byte count that ends within the file.
class TiffImageInfo {
public:
    KVErr Read(FormatStream& file);

    int Planes() const;                                               // that are read
    uint32_t StoredSamples() const { return isPlanar ? 1 : samples; } // of a pixel, in one strip
    uint64_t StoredRowBytes() const { return (uint64_t{shape.width} * StoredSamples() * bitsPerSample + 7) / 8; }

    PictureShape shape; // as the host gets it
    uint32_t bitsPerSample = 1, samples = 1;
    uint32_t compression = 0, photometric = 0, predictor = 0, fillOrder = 0;
    bool isPlanar = false;
    FormatPalette palette;

    uint32_t rowsPerStrip = 0, stripsPerPlane = 0;
    FormatBlock<uint32_t> stripOffsets, stripByteCounts; // plane after plane

private:
    void TakeValues(const TiffDirectory& directory);
    KVErr ReadBitsPerSample(const TiffDirectory& directory);
    KVErr ReadPalette(const TiffDirectory& directory);
    KVErr ChoosePixelKind();
    KVErr CheckCompression() const;
    KVErr CheckSizes() const;
    KVErr ReadStripTables(const TiffDirectory& directory);
};
