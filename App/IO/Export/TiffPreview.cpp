/*
 * Adds a TIFF preview to an EPS file and writes the binary DOS header that tells where the
 * PostScript and the TIFF lie. BeginDosEpsFile comes first and keeps room with a provisional
 * header; the PostScript follows, and WriteTiffPreview then appends the preview and returns to the
 * start to complete the header. The TIFF is built in memory, each image as packed rows followed by
 * its directory, and the directories form a chain. Offsets inside it count from its own start,
 * while its alignment follows the file.
 */
#include "App/Art/Picture/ColorCube.h"
#include "App/Art/Picture/RasterData.h"
#include "App/IO/DosEpsHeader.h"
#include "App/IO/Export/EpsPreview.h"
#include "App/IO/Export/PackBits.h"
#include "App/IO/Streams/LittleEndian.h"
#include "App/System/Failure.h"

namespace {

enum TiffTag : uint16_t {
    kNewSubfileType = 254,
    kImageWidth = 256,
    kImageLength = 257,
    kBitsPerSample = 258,
    kCompression = 259,
    kPhotometricInterpretation = 262,
    kStripOffsets = 273,
    kStripByteCounts = 279,
    kColorMap = 320,
};

enum TiffType : uint16_t { kShort = 3, kLong = 4 };
enum Subfile : uint32_t { kPicture = 0, kTransparencyMask = 4 };
enum Photometric : uint32_t { kWhiteIsZero = 0, kPalette = 3, kMask = 4 };

constexpr uint16_t kTiffVersion = 42;
constexpr uint32_t kPackBits = 32773;
constexpr uint16_t kEntriesWithoutColorMap = 8;
constexpr uint32_t kColorMapCount = 3 * kColorCube.size();
constexpr uint32_t kAlignment = 4;
constexpr uint16_t kNoChecksum = 0xFFFF;

// A TIFF, put together in memory. Its parts are aligned as seen from the start of the file that it will lie in.
class Tiff {
public:
    explicit Tiff(uint32_t filePosition) : filePosition(filePosition) { WriteTiffHeader(); }

    void AddImage(const RasterData& image, Subfile subfile)
    {
        const uint32_t strip = WritePackBitsStrips(image);
        // The length is worked out before the call, since the directory and its colour map add
        // bytes of their own.
        WriteTiffIfd(image, subfile, strip, Size() - strip);
    }

    std::string_view Bytes() const { return bytes; }
    uint32_t Size() const { return static_cast<uint32_t>(bytes.size()); }

private:
    // These three answer where what follows, or what they wrote, begins.
    uint32_t PadStreamTo(uint32_t multiple);
    uint32_t WritePackBitsStrips(const RasterData& image);
    uint32_t WriteTiffColorMap();

    void WriteTiffHeader();
    void WriteTiffIfd(const RasterData& image, Subfile subfile, uint32_t strip, uint32_t stripLength);
    void WriteTiffIfdEntry(TiffTag tag, TiffType type, uint32_t count, uint32_t value);
    void WriteOpenLink();
    void LinkTo(uint32_t directory);

    const uint32_t filePosition;
    std::string bytes;
    // Each directory ends with a link of 0, which in a TIFF means that no other follows. Adding an
    // image overwrites the link before it, so the last one stays 0.
    uint32_t link = 0; // where the place of the next directory is to stand
};

uint32_t Tiff::PadStreamTo(uint32_t multiple)
{
    // A TIFF that begins at 1030 and has 8 bytes so far would go on at 1038; two zero bytes bring
    // it to 1040, and the answer is 10, the place within the TIFF.
    while ((filePosition + Size()) % multiple != 0)
        bytes += '\0';
    return Size();
}

void Tiff::WriteTiffHeader()
{
    bytes += "II";
    AppendLittleEndian(bytes, kTiffVersion);
    WriteOpenLink();
}

void Tiff::WriteOpenLink()
{
    link = Size();
    AppendLittleEndian(bytes, uint32_t{0});
}

void Tiff::LinkTo(uint32_t directory)
{
    std::string place;
    AppendLittleEndian(place, directory);
    // The same number of bytes is replaced, so nothing behind the link moves and offsets already
    // written stay right.
    bytes.replace(link, place.size(), place);
}

uint32_t Tiff::WritePackBitsStrips(const RasterData& image)
{
    const uint32_t start = PadStreamTo(kAlignment);
    // Rows are rounded up to whole bytes: 10 pixels of one bit take 2. Each row is packed by
    // itself, as TIFF asks of PackBits, so bytes that pad a stored row beyond this length stay
    // out.
    const std::size_t rowLength = (static_cast<std::size_t>(image.Width()) * image.bitsPerPixel + 7) / 8;
    for (int32_t y = 0; y < image.Height(); ++y)
        PackBitsEncode({image.Row(y), rowLength}, bytes);
    return start;
}

uint32_t Tiff::WriteTiffColorMap()
{
    // This spreads eight bits over the full range of sixteen: 255 * 257 = 65535. The map holds all
    // reds, then all greens, then all blues, as TIFF lays it out.
    constexpr int kToSixteenBits = 257;
    const uint32_t start = PadStreamTo(kAlignment);
    for (const auto component : {&CubeColor::red, &CubeColor::green, &CubeColor::blue})
        for (const CubeColor& color : kColorCube)
            AppendLittleEndian(bytes, static_cast<uint16_t>(color.*component * kToSixteenBits));
    return start;
}

void Tiff::WriteTiffIfd(const RasterData& image, Subfile subfile, uint32_t strip, uint32_t stripLength)
{
    const Photometric photometric = subfile == kTransparencyMask      ? kMask
                                    : image.colourMode == kRasterGray ? kWhiteIsZero
                                                                      : kPalette;
    const bool hasColorMap = photometric == kPalette;
    // The map has to be written before the link is set, because the directory must begin exactly
    // where the link points.
    const uint32_t colorMap = hasColorMap ? WriteTiffColorMap() : 0;
    LinkTo(PadStreamTo(kAlignment));
    // The count must match the entries that follow; the flag adds one for the colour map.
    AppendLittleEndian(bytes, static_cast<uint16_t>(kEntriesWithoutColorMap + hasColorMap));
    // TIFF wants entries in ascending order of their tags, so a further one belongs at its place
    // in that order and in kEntriesWithoutColorMap.
    WriteTiffIfdEntry(kNewSubfileType, kShort, 1, subfile);
    WriteTiffIfdEntry(kImageWidth, kShort, 1, image.Width());
    WriteTiffIfdEntry(kImageLength, kShort, 1, image.Height());
    WriteTiffIfdEntry(kBitsPerSample, kShort, 1, image.bitsPerPixel);
    WriteTiffIfdEntry(kCompression, kShort, 1, kPackBits);
    WriteTiffIfdEntry(kPhotometricInterpretation, kShort, 1, photometric);
    WriteTiffIfdEntry(kStripOffsets, kLong, 1, strip);
    WriteTiffIfdEntry(kStripByteCounts, kLong, 1, stripLength);
    if (hasColorMap)
        WriteTiffIfdEntry(kColorMap, kShort, kColorMapCount, colorMap);
    WriteOpenLink();
}

void Tiff::WriteTiffIfdEntry(TiffTag tag, TiffType type, uint32_t count, uint32_t value)
{
    // The types of the arguments set the widths: two bytes each for tag and type, four each for
    // count and value. A short value such as kPackBits thus lies in the first two bytes of its
    // field, where readers look for it.
    AppendLittleEndian(bytes, tag, type, count, value);
}

// Where a part of the file lies.
struct Section {
    uint32_t offset = 0;
    uint32_t length = 0;
};

void WriteDosEpsHeader(std::ostream& stream, const Section& postScript, const Section& tiff)
{
    // No metafile is written, but its section keeps its place between the other two with zeros.
    const Section metafile;
    std::string header(kDosEpsMagic);
    for (const Section& section : {postScript, metafile, tiff})
        AppendLittleEndian(header, section.offset, section.length);
    AppendLittleEndian(header, kNoChecksum);
    (TextOutput(stream) << header).Flush();
}

void FinishDosEpsFile(std::ostream& stream, const Section& tiff)
{
    // Everything between the header and the preview is PostScript. The subtraction can't wrap, as
    // WriteTiffPreview has refused a smaller offset.
    const uint32_t length = tiff.offset - kDosEpsHeaderSize;
    // Afterwards the stream stands behind the header and no longer at the end, so the preview has
    // to be the last part written.
    stream.seekp(0);
    WriteDosEpsHeader(stream, {length > 0 ? kDosEpsHeaderSize : 0, length}, tiff);
}

} // namespace

void BeginDosEpsFile(std::ostream& stream)
{
    WriteDosEpsHeader(stream, {kDosEpsHeaderSize, 0}, {});
}

void WriteTiffPreview(std::ostream& stream, const RasterData& image, const RasterData& mask)
{
    const std::streamoff end = stream.tellp();
    // A stream that has failed answers -1 and is caught here as well.
    if (end < kDosEpsHeaderSize || end > INT32_MAX) // the header could not say where the preview lies
        RaiseFailure(__FILE__, __LINE__, kFailDiskFull);
    const auto position = static_cast<uint32_t>(end);
    Tiff tiff(position);
    tiff.AddImage(image, kPicture);
    tiff.AddImage(mask, kTransparencyMask);
    (TextOutput(stream) << tiff.Bytes()).Flush();
    FinishDosEpsFile(stream, {position, tiff.Size()});
}
