/*
 * Reads and writes what follows the header in the library's own files. Bytes, slopes and depths
 * pass unconverted through GetElements and PutElements when the file holds exactly the table's
 * data type, and are turned where the byte order differs. Colours come through ReadPixels and
 * WritePixels, which choose by the file's type: words are copied, bytes and depths are shown as
 * grey, and runs are decoded or appended. Files of runs are written strictly from front to back,
 * with elementCount and endOfRuns telling where the next run belongs.
 */
#include "PlugIns/Raster/Library/Core/Numbers.h"
#include "PlugIns/Raster/Tables/Files/Qarm.h"
#include "PlugIns/Raster/Tables/Runs.h"

namespace {

constexpr NiStatus kNotSupported = TABLE_ERROR | NOT_SUPPORTED;
constexpr NiRGBA8 kEmptyDepthColor{255, 0, 0, kNiOpaqueAlpha};
constexpr float kWhite = 255;

// Unlike a run in memory, and in either byte order.
struct FileRun {
    // Goes to the file as it lies in memory, six bytes in all. The count is kept as two single
    // bytes, so it needs no turning and adds no padding.
    NiRGBA8 color;
    uint8_t countLow, countHigh;
};

// A byte has no order; this lets ReadAsGrey call Turn for whatever element it is given.
void Turn(uint8_t&)
{
}

void Turn(NiBumpTexel& texel)
{
    NiSwap4(&texel.u);
    NiSwap4(&texel.v);
}

void Turn(NiDepthTexel& texel)
{
    NiSwap4(&texel.depth);
    NiSwap2(&texel.slopeX);
    NiSwap2(&texel.slopeY);
}

template<class Element>
void TurnAll(void* elements, int32_t count)
{
    for (Element& element : std::span(static_cast<Element*>(elements), size_t(count)))
        Turn(element);
}

void TurnElements(QarmType type, void* elements, int32_t count)
{
    if (type == QarmType::BumpMip)
        TurnAll<NiBumpTexel>(elements, count);
    else if (type == QarmType::Depth)
        TurnAll<NiDepthTexel>(elements, count);
}

} // namespace

int64_t QarmFormat::FilePosOf(NiPosition position) const
{
    // The index is within the current level, whose offset counts from the end of the MIP header.
    // Without levels, element 5 of a file of words is at 1024 + 5 * 4 = 1044.
    const int64_t levelStart = table->extra.mip ? kMipHeaderBytes + mip.Current().offset : 0;
    return kHeaderBytes + levelStart + Extent().IndexOf(position) * QarmElementBytes(header.type);
}

bool QarmFormat::HoldsItsDataType() const
{
    return (table->dataType == NiDataType::Byte && header.type == QarmType::ByteRow) ||
           (table->dataType == NiDataType::Bump && header.type == QarmType::BumpMip) ||
           (table->dataType == NiDataType::Depth && header.type == QarmType::Depth);
}

NiStatus QarmFormat::GetElements(NiPosition position, int32_t count, int32_t& done, void* buffer)
{
    if (!HoldsItsDataType())
        return kNotSupported;
    int64_t filePos = FilePosOf(position);
    // The position is counted in the file's element size and the length in the table's, so
    // elemSize must equal QarmElementBytes for the types that HoldsItsDataType lets through.
    if (NiStatus status = file.Read(filePos, buffer, size_t(count) * table->elemSize))
        return status;
    if (header.IsSwapped())
        TurnElements(header.type, buffer, count);
    done = count;
    return NI_OK;
}

NiStatus QarmFormat::PutElements(NiPosition position, int32_t count, int32_t& done, const void* buffer)
{
    if (!HoldsItsDataType())
        return kNotSupported;
    const size_t byteCount = size_t(count) * table->elemSize;
    // The caller's elements are const, so they are turned in a copy, which has to live until the
    // write below.
    NiArray<uint8_t> turned;
    if (header.IsSwapped()) {
        if (!turned.Resize(byteCount))
            return TABLE_ERROR | NO_MEMORY;
        std::copy_n(static_cast<const uint8_t*>(buffer), byteCount, turned.data());
        TurnElements(header.type, turned.data(), count);
        buffer = turned.data();
    }
    int64_t filePos = FilePosOf(position);
    if (NiStatus status = file.Write(filePos, buffer, byteCount))
        return status;
    done = count;
    return NI_OK;
}

// The nearest is black and the farthest white; where all are equally far, they are black.
NiRGBA8 QarmFormat::ShowDepth(float depth) const
{
    // In a table of runs a depth of 0 gets a colour of its own, which no grey can be mistaken for.
    if (depth == 0 && table->dataType == NiDataType::RGBA8Run)
        return kEmptyDepthColor;
    const NiDepthRecord& record = header.depthRecord;
    const double range = double(record.maxDepth) - record.minDepth;
    // With depths from 1 to 6, a depth of 3 becomes 2 * 255 / 5 = 102. The test for 0 keeps a flat
    // record from dividing by zero.
    const uint8_t grey = range == 0 ? 0 : NiTruncate<uint8_t>((double(depth) - record.minDepth) * kWhite / range);
    return {grey, grey, grey, kNiOpaqueAlpha};
}

template<class Element, class Show>
NiStatus QarmFormat::ReadAsGrey(NiPosition at, std::span<NiRGBA8> pixels, Show show)
{
    // Elements of one or eight bytes can't be read into the four-byte pixels directly, so they are
    // taken singly; each read moves filePos to the next one.
    int64_t filePos = FilePosOf(at);
    for (NiRGBA8& pixel : pixels) {
        Element element;
        if (NiStatus status = file.Read(filePos, &element, sizeof element))
            return status;
        if (header.IsSwapped())
            Turn(element);
        pixel = show(element);
    }
    return NI_OK;
}

NiStatus QarmFormat::DecodeRuns(NiRunCursor& cursor, std::span<NiRGBA8> pixels)
{
    while (!pixels.empty()) {
        // A run may outlast the pixels asked for; its rest stays in the cursor for the next call.
        // A run of length 0 fills nothing, and the loop goes on to the one after it.
        if (cursor.left == 0) {
            FileRun run;
            if (NiStatus status = file.Read(cursor.filePos, &run, sizeof run))
                return status;
            cursor.color = run.color;
            // The low byte comes first whatever the header's byte order: 44 and 1 make 44 + 256 =
            // 300.
            cursor.left = run.countLow | run.countHigh << 8;
        }
        const size_t count = std::min(size_t(cursor.left), pixels.size());
        std::ranges::fill(pixels.first(count), cursor.color);
        pixels = pixels.subspan(count);
        cursor.left -= int32_t(count);
    }
    return NI_OK;
}

NiStatus QarmFormat::ReadPixels(NiPosition at, std::span<NiRGBA8> pixels)
{
    switch (header.type) {
    case QarmType::Runs:
        // Runs can't be found by position, so packedRows decodes up to the wanted pixel, from the
        // nearest row start it can use.
        return packedRows.Read(table->size[0], at, pixels, [this](NiRunCursor& cursor, std::span<NiRGBA8> part) {
            return DecodeRuns(cursor, part);
        });
    case QarmType::ByteRow:
        // The byte serves as alpha too, unlike depths, which are shown opaque.
        return ReadAsGrey<uint8_t>(at, pixels, [](uint8_t byte) { return NiRGBA8{byte, byte, byte, byte}; });
    case QarmType::Depth:
        return ReadAsGrey<NiDepthTexel>(at, pixels, [this](NiDepthTexel texel) { return ShowDepth(texel.depth); });
    case QarmType::BumpMip:
        return kNotSupported;
    default:
        int64_t filePos = FilePosOf(at);
        return file.Read(filePos, pixels.data(), pixels.size_bytes());
    }
}

NiStatus QarmFormat::AppendRuns(NiPosition at, std::span<const NiRGBA8> pixels)
{
    // Runs can only be added at the end. After a first row of 100 pixels the next call must begin
    // at {0, 1}, which is index 100.
    if (Extent().IndexOf(at) != elementCount)
        return TABLE_ERROR | SEQUENTIAL_WRITE_ONLY;
    packedRows.Restart(kHeaderBytes);
    while (!pixels.empty()) {
        // The limit keeps the length within the two bytes of the count.
        const size_t length = NiLengthOfRun(pixels, INT16_MAX);
        const FileRun run{pixels[0], uint8_t(length), uint8_t(length >> 8)};
        if (NiStatus status = file.Write(endOfRuns, &run, sizeof run))
            return status;
        // Counted run by run, so that after a failed write elementCount still covers just the runs
        // that were written.
        elementCount += length;
        pixels = pixels.subspan(length);
    }
    return NI_OK;
}

NiStatus QarmFormat::WritePixels(NiPosition at, std::span<const NiRGBA8> pixels)
{
    if (header.type == QarmType::Runs)
        return AppendRuns(at, pixels);
    // Files of bytes, slopes or depths don't take colours: pixels of four bytes would not fall on
    // their elements.
    if (QarmElementBytes(header.type) != sizeof(NiRGBA8))
        return kNotSupported;
    int64_t filePos = FilePosOf(at);
    return file.Write(filePos, pixels.data(), pixels.size_bytes());
}
