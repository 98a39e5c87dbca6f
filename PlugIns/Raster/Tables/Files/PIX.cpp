/*
 * Reads and writes files that are bare RGBA pixels. As such a file does not tell its size, PIXOpen
 * takes it from the options and fails if the table is still empty after them. From then on a
 * pixel's place in the file follows from its index alone, so pixels can be read and written in any
 * order.
 */
#include "PlugIns/Raster/Tables/Files/Formats.h"
#include "PlugIns/Raster/Tables/Files/PixelFormat.h"
#include "PlugIns/Raster/Tables/Options.h"

namespace {

NiStatus PIXCheckSize(const NiTable* table)
{
    return table->IsEmpty() ? TABLE_ERROR | INFO_MISSING : NI_OK;
}

class PIXFormat final : public NiPixelFormat {
public:
    using NiPixelFormat::NiPixelFormat;

    NiStatus ReadHeader() override
    {
        const int64_t pixels = Extent().Area();
        // The first test keeps the product in the second from overflowing. A longer file is
        // accepted.
        return pixels <= INT64_MAX / kPixelBytes && file.IsAtLeast(pixels * kPixelBytes) ? NI_OK : kNiBadFile;
    }

    NiStatus WriteHeader() override { return PIXCheckSize(table); }

private:
    static constexpr int64_t kPixelBytes = sizeof(NiRGBA8);

    NiStatus ReadPixels(NiPosition at, std::span<NiRGBA8> pixels) override
    {
        // Pixel 3 of row 2 in a table 10 wide has index 23 and lies at byte 92.
        int64_t filePos = Extent().IndexOf(at) * kPixelBytes;
        return file.Read(filePos, pixels.data(), pixels.size_bytes());
    }

    NiStatus WritePixels(NiPosition at, std::span<const NiRGBA8> pixels) override
    {
        int64_t filePos = Extent().IndexOf(at) * kPixelBytes;
        return file.Write(filePos, pixels.data(), pixels.size_bytes());
    }
};

NiStatus PIXOpen(NiTable* table, const char* path, const char* fileName, int32_t mode, const char* descriptor)
{
    PIXFormat* format = NiPixelFormat::Attach<PIXFormat>(table);
    if (!format)
        return TABLE_ERROR | NO_MEMORY;
    // The options are written straight into the table, so the size can be checked only after
    // parsing.
    const NiOptionRecord options[] = {{"resolution", table->size, PT_INT2}, {"aspect", table->aspect, PT_INT2}, {}};
    if (NiStatus status = NiParseOptions(options, descriptor))
        return status;
    if (NiStatus status = PIXCheckSize(table))
        return status;
    return format->file.Open(fileName, mode, path);
}

} // namespace

NiStatus PIXSetup(NiTable* table)
{
    return NiSetFormatFuncs(table, PIXOpen);
}
