/*
 * Gathers what is needed to decode a picture from a TIFF directory, and refuses files that can't
 * be handled. Read takes the single values first, then the depths and palette, then checks the
 * combination, and loads the strip tables last. The steps share the members, and later ones rely
 * on what earlier ones have checked. The directory lives only during Read, so whatever is needed
 * later must be copied out of it.
 */
#include "PlugIns/Tiff/TiffImageInfo.h"

#include "PlugIns/Tiff/TiffDirectory.h"

#include <algorithm>

// No real photometric or compression matches it, so a file without these tags is refused. As rows
// per strip it is cut to the height, which makes one strip.
constexpr uint32_t kMissing = UINT32_MAX;
constexpr uint32_t kMostSamples = 256;
constexpr uint32_t kMostDepthsCompared = 16;

// 0 where the file gives none.
static double PixelsPerUnit(const TiffDirectory& directory, TiffTag tag)
{
    const std::optional<TiffEntry> entry = directory.Find(tag);
    uint32_t fraction[2];
    // ReadNumbers returns an error other than 0 when the entry has no full fraction.
    if (!entry || directory.ReadNumbers(*entry, fraction) || fraction[1] == 0)
        return 0;
    return static_cast<double>(fraction[0]) / fraction[1];
}

static void ReadResolution(const TiffDirectory& directory, PictureShape& shape)
{
    constexpr double kCentimetresPerInch = 2.54, kPointsPerInch = 72;
    const double across = PixelsPerUnit(directory, kTagXResolution), down = PixelsPerUnit(directory, kTagYResolution);
    const double most = std::max(across, down);
    const uint32_t unit = directory.Value(kTagResolutionUnit, kTiffInch);
    // 100 pixels per centimetre become 254 per inch.
    double unitsPerInch = unit == kTiffCentimetre ? kCentimetresPerInch : 1;
    if (unit == kTiffNoUnit && most > 0) // they only say how long pixels are for their width
        unitsPerInch = kPointsPerInch / most;
    const auto toFixed = Host<LMFixedMathSuite>().FloatToFixed;
    shape.horizontalResolution = toFixed(static_cast<float>(across * unitsPerInch));
    shape.verticalResolution = toFixed(static_cast<float>(down * unitsPerInch));
}

static KVErr CheckForStrips(const TiffDirectory& directory)
{
    // A single strip may lack its length, since ReadStripTables lets it go on to the end of the
    // file.
    if (const std::optional<TiffEntry> offsets = directory.Find(kTagStripOffsets))
        return offsets->count == 1 || directory.Find(kTagStripByteCounts) ? kKVNoError : kTiffNoStripByteCounts;
    // Both results are errors: tiles aren't read, even when their tables are complete.
    return directory.Find(kTagTileOffsets) && !directory.Find(kTagTileByteCounts) ? kTiffNoTileByteCounts
                                                                                  : kTiffNoStrips;
}

KVErr TiffImageInfo::Read(FormatStream& file)
{
    TiffDirectory directory(file);
    if (const KVErr error = directory.Read())
        return error;
    TakeValues(directory);
    // Each step runs only if those before it succeeded. The order counts: the kind depends on the
    // depth, the compression check on the kind, and the strip tables divide by rowsPerStrip, which
    // CheckSizes has found not to be 0.
    KVErr error = ReadBitsPerSample(directory);
    error = error ? error : ReadPalette(directory);
    error = error ? error : CheckForStrips(directory);
    error = error ? error : ChoosePixelKind();
    error = error ? error : CheckCompression();
    error = error ? error : CheckSizes();
    return error ? error : ReadStripTables(directory);
}

int TiffImageInfo::Planes() const
{
    // Planar CMYK needs no case here, as CheckCompression refuses it.
    return isPlanar && photometric == kTiffRGB ? shape.Channels() : 1;
}

void TiffImageInfo::TakeValues(const TiffDirectory& directory)
{
    shape.width = directory.Value(kTagImageWidth, 0);
    shape.height = directory.Value(kTagImageLength, 0);
    ReadResolution(directory, shape);
    samples = directory.Value(kTagSamplesPerPixel, 1);
    // A compression of 0 is taken as uncompressed.
    compression = std::max<uint32_t>(directory.Value(kTagCompression, kMissing), kTiffUncompressed);
    photometric = directory.Value(kTagPhotometric, kMissing);
    predictor = directory.Value(kTagPredictor, 0);
    fillOrder = directory.Value(kTagFillOrder, kTiffHighBitFirst);
    isPlanar = directory.Value(kTagPlanarConfiguration, kTiffChunky) == kTiffPlanar;
    // More rows than the picture has are cut to its height.
    rowsPerStrip = std::min(directory.Value(kTagRowsPerStrip, kMissing), shape.height);
}

KVErr TiffImageInfo::ReadBitsPerSample(const TiffDirectory& directory)
{
    const std::optional<TiffEntry> entry = directory.Find(kTagBitsPerSample);
    if (!entry)
        return kKVNoError;
    uint32_t room[kMostDepthsCompared];
    // A count of 0 still asks for one number, which ReadNumbers then refuses. Of 20 depths the
    // first 16 are compared.
    const std::span depths(room, std::clamp(entry->count, 1u, kMostDepthsCompared));
    if (const KVErr error = directory.ReadNumbers(*entry, depths))
        return error;
    bitsPerSample = depths[0];
    return std::ranges::count(depths, bitsPerSample) == std::ssize(depths) ? kKVNoError : kTiffUnevenSamples;
}

KVErr TiffImageInfo::ReadPalette(const TiffDirectory& directory)
{
    const std::optional<TiffEntry> entry = directory.Find(kTagColorMap);
    if (!entry)
        return kKVNoError;
    // The file lists all levels of one channel, then those of the next.
    const uint32_t colors = entry->count / FormatPalette::kChannels;
    if (entry->type != kTiffShort || colors > FormatPalette::kColors)
        return kFormatBadDepth;
    uint32_t room[sizeof palette.levels];
    const std::span levels(room, colors * FormatPalette::kChannels);
    if (const KVErr error = directory.ReadNumbers(*entry, levels))
        return error;

    // Levels have 16 bits, but some programs write them with 8.
    const int shift = std::ranges::any_of(levels, [](uint32_t level) { return level > UINT8_MAX; }) ? 8 : 0;
    // Spreads a shorter palette out to full channels: with 16 colours, index 17 is colour 1 of the
    // second channel and goes to kColors + 1. Without colours the loop doesn't run, so nothing is
    // divided by 0.
    for (uint32_t index = 0; index < levels.size(); ++index)
        palette.levels[index / colors * FormatPalette::kColors + index % colors] = levels[index] >> shift;
    return kKVNoError;
}

KVErr TiffImageInfo::ChoosePixelKind()
{
    if (bitsPerSample != 1 && bitsPerSample != 8)
        return kFormatBadDepth;
    switch (photometric) {
    case kTiffWhiteIsZero:
    case kTiffBlackIsZero:
        // Both senses give the same kind; photometric still tells them apart.
        shape.kind = bitsPerSample == 1 ? PixelKind::kBitmap : PixelKind::kGray;
        break;
    case kTiffRGB:
    case kTiffPalette:
        // A palette picture counts as RGB, though its file has one sample per pixel.
        shape.kind = PixelKind::kRGB;
        break;
    case kTiffCMYK:
        shape.kind = PixelKind::kCMYK;
        break;
    case kTiffMask:
        return kTiffIsMask;
    default:
        return kFormatUnreadable;
    }
    return kKVNoError;
}

KVErr TiffImageInfo::CheckCompression() const
{
    // Returns before the fill order is checked, so low bit first is accepted with this compression
    // alone.
    if (compression == kTiffHuffman)
        return shape.kind == PixelKind::kBitmap ? kKVNoError : kTiffHuffmanNotBilevel;
    if (compression != kTiffUncompressed && compression != kTiffLzw && compression != kTiffPackBits)
        return kTiffUnknownCompression;
    // Planar RGB passes only when uncompressed; planar CMYK is refused in any case, with an error
    // that depends on the compression.
    if (isPlanar && photometric == kTiffRGB && compression != kTiffUncompressed)
        return compression == kTiffLzw ? kTiffPlanarRGBLzw : kTiffPlanarRGBPackBits;
    if (isPlanar && photometric == kTiffCMYK && compression != kTiffUncompressed)
        return compression == kTiffLzw ? kTiffPlanarCMYKLzw : kTiffPlanarCMYKPackBits;
    if (isPlanar && photometric == kTiffCMYK)
        return kTiffPlanarCMYK;
    return fillOrder == kTiffHighBitFirst ? kKVNoError : kTiffBadFillOrder;
}

KVErr TiffImageInfo::CheckSizes() const
{
    // A palette index is one sample, while the kind's channels would ask for more. Samples beyond
    // the channels are allowed.
    const uint32_t leastSamples = photometric == kTiffPalette ? 1 : shape.Channels();
    // rowsPerStrip is also 0 when the height is, so this covers empty pictures.
    if (shape.width == 0 || rowsPerStrip == 0 || samples < leastSamples || samples > kMostSamples)
        return kFormatUnreadable;
    if (bitsPerSample == 1 && samples > 1)
        return kFormatBadDepth;
    return std::max(shape.width, shape.height) > kLongestPictureSide ? kLMOutOfMemory : kKVNoError;
}

KVErr TiffImageInfo::ReadStripTables(const TiffDirectory& directory)
{
    // Rounded up: 100 rows in strips of 30 make 4, the last with 10 rows.
    stripsPerPlane = (shape.height + rowsPerStrip - 1) / rowsPerStrip;
    const uint32_t strips = stripsPerPlane * Planes();
    // More strips than the file has bytes can't be real; refusing them keeps a false height from
    // causing huge allocations.
    if (strips > directory.fileSize)
        return kFormatUnreadable;
    KVErr error = stripOffsets.Allocate(strips, "LMTIFFRef Strip Offsets");
    error = error ? error : stripByteCounts.Allocate(strips, "LMTIFFRef Strip Lengths");
    // Find can't come back empty here, as CheckForStrips has seen the tag.
    error = error ? error : directory.ReadNumbers(*directory.Find(kTagStripOffsets), stripOffsets.All());
    if (error)
        return error;

    // Stands in for lengths the file doesn't give; the loop below cuts it to what is left.
    std::ranges::fill(stripByteCounts.All(), directory.fileSize);
    if (const std::optional<TiffEntry> counts = directory.Find(kTagStripByteCounts))
        error = directory.ReadNumbers(*counts, stripByteCounts.All());
    for (uint32_t strip = 0; strip < strips; ++strip) {
        // An offset behind the end leaves 0 bytes instead of wrapping around.
        const uint32_t left = directory.fileSize - std::min(stripOffsets[strip], directory.fileSize);
        const bool isUntold = stripByteCounts[strip] == 0 && compression == kTiffUncompressed; // as by some scanners
        // In a file of 1000 bytes, a strip at 900 that claims 300 gets 100, so no strip reaches
        // beyond the end.
        stripByteCounts[strip] = isUntold ? left : std::min(stripByteCounts[strip], left);
    }
    return error;
}
