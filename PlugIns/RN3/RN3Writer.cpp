/*
 * Writes a picture as a header, a table with the packed byte count of each row, and then the
 * packed rows, one channel after another. The counts are known only once the rows are packed, so
 * the rows go out first, behind a gap, and the header and finished table are written last, at
 * position 0. One FieldWriter holds both: it starts as the header and gains a count for each row
 * as that row is packed, so the table has the order of the rows.
 */
#include "PlugIns/Common/FormatShell/ExportedPicture.h"
#include "PlugIns/Common/FormatShell/FormatBlock.h"
#include "PlugIns/Common/FormatShell/FormatProgress.h"
#include "PlugIns/Common/FormatShell/FormatStream.h"
#include "PlugIns/RN3/RN3Format.h"
#include "PlugIns/RN3/RN3PackBits.h"
#include "PlugIns/RN3/RN3PlugIn.h"

constexpr uint32_t kChannels = ExportedPicture::kChannels;
constexpr uint32_t kLongestSide = INT16_MAX; // other readers count rows and columns in 16 bits with a sign
// The table holds each count in 16 bits, so even the row that packs worst has to fit.
static_assert(RN3LongestPackedRow(kLongestSide) <= UINT16_MAX);

// All that comes before the table of byte counts.
static std::vector<uint8_t> HeaderOf(const ExportedPicture& picture)
{
    constexpr uint32_t kEmptySection = 0, kEmptyName = 0, kDepth = 8;
    FieldWriter resources, header;
    resources.Long(kRN3ResourceType).Short(kRN3ResolutionId).Short(kEmptyName).Long(kRN3ResolutionSize);
    resources.Append(picture.ResolutionRecord(std::endian::big));

    header.Long(kRN3Signature).Short(kRN3Version);
    header.bytes.resize(header.bytes.size() + kRN3ReservedSize);
    header.Short(kChannels).Long(picture.height).Long(picture.width).Short(kDepth).Short(kRN3RGB);
    header.Long(kEmptySection);
    // The length comes before the resources, so they have to be complete by now.
    header.Long(resources.bytes.size()).Append(resources);
    header.Long(kEmptySection);
    return header.Short(kRN3Packed).bytes;
}

static void GatherPlane(const uint8_t* first, std::span<uint8_t> plane)
{
    for (std::size_t x = 0; x < plane.size(); ++x)
        plane[x] = first[x * ExportedPicture::kPixelBytes];
}

static KVErr RN3WriteChannel(FormatStream& file, const ExportedPicture& picture, uint32_t channel,
                             FieldWriter& byteCounts, FormatProgress& progress)
{
    FormatBlock<> plane, packed;
    if (const KVErr error = plane.Allocate(picture.width, "Temp Pixel Buffer"))
        return error;
    if (const KVErr error = packed.Allocate(RN3LongestPackedRow(picture.width), "Pixel Buffer"))
        return error;

    for (uint32_t row = 0; row < picture.height; ++row) {
        // Progress runs on across the channels: with 100 rows, row 20 of channel 1 is step 120.
        if (row % ExportedPicture::kRowsBetweenPolls == 0 && progress.Reach(channel * picture.height + row))
            return kLMStopped;
        GatherPlane(picture.Red(row) + channel, plane.All());
        const std::size_t size = RN3PackBitsRows(plane.All(), packed.All().data());
        byteCounts.Short(size);
        if (const KVErr error = file.Write(packed.First(size)))
            return error;
    }
    return kKVNoError;
}

// The rows are written first, behind a gap for their byte counts.
KVErr RN3WriteImage(FormatStream& file)
{
    ExportedPicture picture;
    if (const KVErr error = picture.Fetch(kLongestSide))
        return error;
    FieldWriter front;
    front.bytes = HeaderOf(picture);
    // The gap has to match the table exactly, or the last write would run into the first row or
    // leave a hole before it.
    KVErr error = file.SetPosition(front.bytes.size() + kChannels * picture.height * kRN3CountSize);
    FormatProgress progress(kRN3Writing, kChannels * picture.height);
    for (uint32_t channel = 0; channel < kChannels && !error; ++channel)
        error = RN3WriteChannel(file, picture, channel, front, progress);
    error = error ? error : file.SetPosition(0);
    return error ? error : file.Write(front.bytes);
}
