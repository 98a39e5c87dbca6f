/*
 * Writes an image as a PostScript header followed by its samples, which the printer reads from the
 * program itself. The image is checked and its matrix inverted first, then one or two versions are
 * written according to its model and the printer's colours. Rows go out straight from the image
 * where their layout suits the operator; otherwise an image server delivers them and they are
 * packed in place.
 */
#include "Graphics/PostScript/PSImage.h"

#include "Graphics/Color/ConvertRows.h"
#include "Graphics/Images/ImageServer.h"
#include "Graphics/Images/SampleSteps.h"
#include "Graphics/Ports/PVXPort.h"

namespace {

// Must be even: a byte adds two digits, and the test for a full line looks for exactly this count.
// A line holds 127 bytes.
constexpr int32_t kDigitsPerLine = 254;
constexpr int32_t kSharedStringSize = 256; // of PVXHeader's str256
constexpr int32_t kSampleBytes = 4;        // of colours from an image server

// The samples of one image, as the output wants them.
class SampleWriter {
public:
    explicit SampleWriter(PSWriter& writer) : writer(writer) {}

    // Without the line's end that closes them.
    static int64_t SizeOf(const PSWriter& writer, int64_t bytes)
    {
        // For 300 bytes there are 600 digits and 600 / 254 = 2 line ends, so 602.
        return writer.output->isBinary ? bytes : 2 * bytes + 2 * bytes / kDigitsPerLine;
    }

    void Add(const uint8_t* bytes, int32_t count)
    {
        if (writer.output->isBinary) {
            writer.Binary(bytes, count);
            return;
        }
        for (; count > 0; --count, ++bytes) {
            line[digits++] = "0123456789abcdef"[*bytes >> 4];
            line[digits++] = "0123456789abcdef"[*bytes & 15];
            if (digits == kDigitsPerLine)
                EndLine();
        }
    }
    void Finish()
    {
        // In binary no digits are ever held, so this writes a lone line end after the samples.
        if (digits > 0 || writer.output->isBinary)
            EndLine();
    }

private:
    void EndLine()
    {
        line[digits] = '\n';
        writer.Text({line, std::exchange(digits, 0) + 1});
    }

    PSWriter& writer;
    char line[kDigitsPerLine + 1];
    size_t digits = 0;
};

// Four decimals are too few for the part of a pixel that one device unit is.
PVXMatrix AsFloats(const PVXMatrix& matrix)
{
    PVXMatrix floats = {};
    floats.real = {float(matrix.A()), float(matrix.B()),  float(matrix.C()),
                   float(matrix.D()), float(matrix.Tx()), float(matrix.Ty())};
    // This makes the writer use six significant digits: 0.012345 stays whole, where four decimals
    // would leave 0.0123.
    floats.isFloat = true;
    return floats;
}

class ImageWriter {
public:
    // The server and the room for one row of its samples stay the caller's.
    ImageWriter(PSWriter& writer, const PVXImageRecord& image, const PVXMatrix& toImage, PVXServer& server,
                uint8_t* row)
        : writer(writer),
          image(image),
          toImage(AsFloats(toImage)),
          server(server),
          row(row),
          model(image.colorSpace & kPVXModelMask),
          width(image.bounds.Width())
    {
    }

    void Write(bool isMask)
    {
        const int32_t level = writer.output->colorLevel;
        if (model == kPVXGray) {
            WriteVersion(isMask ? Version::mask : Version::gray);
        } else if (level == kPVXPSColorUnknown) {
            // "where" finds the operator only on a printer that has it, and leaves a dictionary
            // that "pop" removes. The first condition skips the gray version if it is found, the
            // second skips the coloured one if it is not.
            writer.Text("% This grayscale version of the image shows only on\n"
                        "% printers which do not support color image data\n/colorimage where {pop ");
            WriteSkippable(Version::gray, "if\n");
            writer.Text("% This color version of the image shows only if the\n"
                        "% previous grayscale version of this image did not show\n/colorimage where {pop}{");
            WriteSkippable(Version::color, "ifelse\n");
        } else {
            if (level < kPVXPSColor)
                WriteVersion(Version::gray);
            if (level != kPVXPSGrayOnly)
                WriteVersion(Version::color);
        }
    }

private:
    enum class Version { mask, gray, color };

    // Whether the image's own rows are what the printer reads.
    bool GoesAsItIs(Version version) const
    {
        // Bits of either polarity will do, since the header tells which of them paint.
        if (version == Version::mask)
            return image.bitsPerPixel == 1;
        // A decode array, a colour table or additional bits in the colour space need the server's
        // conversion.
        if (image.decode || image.colorCount > 0 || image.colorSpace != model)
            return false;
        // Gray may have its own depth, which the header states. Colour must have 8 bits per
        // component, as the header says 8 for it.
        return model == kPVXGray || (version == Version::color && image.bitsPerPixel == 8 * ComponentsOf(model));
    }
    int32_t BitsPerPixel(Version version) const
    {
        if (GoesAsItIs(version))
            return image.bitsPerPixel;
        return version == Version::mask ? 1 : version == Version::gray ? 8 : 8 * ComponentsOf(model);
    }
    // Rounds up to whole bytes: 10 pixels of 1 bit take (10 + 7) / 8 = 2.
    int32_t RowLength(Version version) const { return (width * BitsPerPixel(version) + 7) / 8; }

    void WriteReadingProc(int32_t count)
    {
        // Builds the procedure that the image operator calls for data, each call reading the next
        // `count` bytes. Short reads borrow the shared string, longer ones get a string of their
        // own.
        if (count <= kSharedStringSize)
            writer.Text("[currentfile PVXHeader /str256 get 0 ").Integer(count).Text("getinterval ");
        else
            writer.Text("[currentfile ").Integer(count).Text("string ");
        writer.Text(writer.output->isBinary ? "/readstring" : "/readhexstring").Text(" load /pop load] cvx ");
    }

    void WriteHeader(Version version)
    {
        writer.Integer(width).Integer(image.bounds.Height());
        // With false the printer paints where a bit is 0, with true where it is 1. Rows packed
        // here have 0 for dark, so only the image's own bits can need true.
        if (version == Version::mask)
            writer.Boolean(GoesAsItIs(version) && image.decode && image.decode[0] != 0);
        else
            writer.Integer(version == Version::gray ? BitsPerPixel(version) : 8);
        writer.Matrix(toImage);
        // Colour is read in pieces of one byte per pixel, several to a row. An RGB row of 100
        // pixels takes three reads of 100, which fit the shared string where 300 bytes would not.
        WriteReadingProc(version == Version::color ? width : RowLength(version));
        if (version == Version::color)
            writer.Boolean(false).Integer(ComponentsOf(model)).Text("colorimage\n");
        else
            writer.Text(version == Version::mask ? "imagemask\n" : "image\n");
    }

    // The samples of the row become the bytes that are written, in their place.
    void PackRow(Version version)
    {
        if (version == Version::mask) {
            // The top bit of each sample decides, so 128 and above count as light. Writing at x /
            // 8 never overtakes reading at x, and the first pixel of each eight replaces the old
            // byte. At x = 9 a sample of 200 sets 0x40 in byte 1.
            for (int32_t x = 0; x < width; ++x) {
                const int bit = (row[x] & 0x80) >> x % 8;
                row[x / 8] = uint8_t(x % 8 ? row[x / 8] | bit : bit);
            }
        } else if (version == Version::gray && model != kPVXGray) {
            const auto toGray = model == kPVXRGB ? ConvertRGBRowToGray : ConvertCMYKRowToGray;
            toGray(nullptr, nullptr, row, row, width); // which no device has a part in without a calibration
        } else if (model == kPVXRGB) {
            // Drops the first byte of each four. Source and target overlap, hence memmove: pixel 1
            // moves from bytes 5 to 7 to bytes 3 to 5. CMYK samples already fill their four bytes
            // and need no packing.
            for (int32_t x = 0; x < width; ++x)
                std::memmove(row + x * 3, row + x * kSampleBytes + 1, 3);
        }
    }

    const uint8_t* RowAt(int32_t y, Version version)
    {
        if (GoesAsItIs(version))
            return image.base + size_t(y - image.bounds.y0) * image.rowBytes;
        // The server gets the addresses of both, so they are set anew for each row.
        int32_t x = image.bounds.x0, count = width;
        uint32_t flags = 0;
        server.GetRow(server.data, y, &x, &count, nullptr, &row, &flags);
        PackRow(version);
        return row;
    }

    void WriteVersion(Version version)
    {
        WriteHeader(version);
        // One writer serves all rows, so that lines of digits run on across row ends, as SizeOf
        // assumes.
        SampleWriter samples(writer);
        for (int32_t y = image.bounds.y0; y < image.bounds.y1; ++y)
            samples.Add(RowAt(y, version), RowLength(version));
        samples.Finish();
    }

    // The last read of a skip must not be one of nothing, at which a printer stops: a blank is put in then.
    void WriteSkippable(Version version, const char* condition)
    {
        // The printer must be told the length before the version follows. The header is measured
        // by a trial run; the samples are calculated, because Binary does not take part in
        // measuring.
        const int64_t size = writer.Measure([&] { WriteHeader(version); }) +
                             SampleWriter::SizeOf(writer, int64_t(image.bounds.Height()) * RowLength(version));
        // A size of 512 is announced as 513 and a blank goes ahead of the header; 600 leaves a
        // last read of 88 and needs none.
        const bool needsBlank = size % kSharedStringSize == 0;
        writer.Integer(size + needsBlank).Text("PVXHeader /skip get exec}").Text(condition);
        if (needsBlank)
            writer.Text(" ");
        WriteVersion(version);
    }

    PSWriter& writer;
    const PVXImageRecord& image;
    const PVXMatrix toImage;
    PVXServer& server;
    uint8_t* row;
    const uint32_t model;
    const int32_t width;
};

} // namespace

void WritePSImage(PSWriter& writer, const PVXImageRecord& image, const PVXMatrix& toDevice, bool isMask)
{
    PVXMatrix toImage = toDevice;
    // The header gives only width and height, so the printer counts samples from 0. With bounds
    // that start at (10, 20), its sample (0, 0) has to stand for that pixel.
    PVXTranslateMatrix(toImage, float(image.bounds.x0), float(image.bounds.y0));
    // These tests come before any writing, so a refused image adds nothing to the program.
    if ((image.colorSpace & kPVXModelMask) > kPVXCMYK || image.bounds.IsEmpty() || !PickImageUnpackProc(image) ||
        !PVXInvertMatrix(toImage))
        return;
    const PVXMemRecord* const memory = writer.port.Memory();
    PVXServer* const server = NewImageServer(memory, image, gIdentityMatrix, nullptr, 0);
    // Four bytes per pixel suffice for every version, as packing only shrinks a row.
    void* const row = PVXNewPtr(memory, size_t(image.bounds.Width()) * kSampleBytes);
    // The procedures are ensured only once both allocations have succeeded. The header's shared
    // string and the skipping depend on them.
    if (server && row)
        ImageWriter(writer.EnsureProcset(), image, toImage, *server, static_cast<uint8_t*>(row)).Write(isMask);
    else
        writer.port.SetError();
    PVXDeletePtr(memory, row);
    if (server)
        server->Release(server);
}
