/*
 * Translates the headers of the library's own files between bytes and structs, and knows which
 * format and element size belong to each type. The place of each field is listed once, in
 * functions that take either a reader or a writer, so decoding and encoding share one layout.
 * Decode finds out the byte order and keeps it in the header, from where Encode and the MIP header
 * functions' callers take it.
 */
#include "PlugIns/Raster/Tables/Files/QarmHeader.h"

#include "PlugIns/Raster/Tables/Files/Fields.h"

namespace {

struct TypeFacts {
    QarmType type;
    NiOrganisation format;
    int32_t elementBytes;
};

// A format writes the first type that it has here.
constexpr TypeFacts kTypes[] = {
    {QarmType::None, NiOrganisation::None, 0},           {QarmType::Image, NiOrganisation::ImageFile, 4},
    {QarmType::Runs, NiOrganisation::RunFile, 6},        {QarmType::OtherImage, NiOrganisation::ImageFile, 4},
    {QarmType::Mip, NiOrganisation::MipFile, 4},         {QarmType::WordRow, NiOrganisation::WordRowFile, 4},
    {QarmType::ByteRow, NiOrganisation::ByteRowFile, 1}, {QarmType::OtherWordMip, NiOrganisation::None, 4},
    {QarmType::WordMip, NiOrganisation::WordMipFile, 4}, {QarmType::BumpMip, NiOrganisation::BumpMipFile, 8},
    {QarmType::Depth, NiOrganisation::DepthFile, 8},
};

template<class Key>
const TypeFacts& FactsOf(Key TypeFacts::*member, Key key)
{
    // The first match wins, so ImageFile gives Image and not OtherImage. A key that isn't listed
    // gets the facts of None: MipMap, which has no file, gives the type None, and an unknown type
    // has 0 bytes per element.
    const TypeFacts* facts = std::ranges::find(kTypes, key, member);
    return facts == std::end(kTypes) ? kTypes[0] : *facts;
}

void ListDepthFields(auto fields, size_t offset, auto& depth)
{
    // Places the words back to back, moving the offset on by the size of each. The order of the
    // names below is therefore the layout of the file, as is the type of each member.
    const auto next = [&](auto&... words) { ((fields(offset, words), offset += sizeof words), ...); };
    next(depth.hither, depth.yon, depth.minDepth, depth.maxDepth, depth.x0, depth.y0, depth.width, depth.height);
    next(depth.firstColumn, depth.lastColumn, depth.firstRow, depth.lastRow);
    next(depth.planeSize, depth.eye[0], depth.eye[1], depth.eye[2]);
}

// What lies between them is zero.
void ListHeaderFields(auto fields, auto& header)
{
    fields(0, header.magic);
    fields(4, header.version);
    for (size_t index = 0; index + 1 < sizeof header.text; ++index) // the last stays the terminator
        fields(6 + index, header.text[index]);
    fields(160, header.height);
    fields(162, header.width);
    fields(168, header.type);
    fields(768, header.opaque);
    ListDepthFields(fields, 772, header.depthRecord);
    fields(836, header.flag2);
}

void ListMipFields(auto fields, auto& mip)
{
    fields(0, mip.levelCount);
    fields(2, mip.baseSize);
    fields(4, mip.biasFixed);
    fields(8, mip.byteSize);
    for (size_t index = 0; index < NiMipRecord::kMaxLevels; ++index) {
        // Eight bytes to a level, so level 2 has its width at 28, its height at 30 and its offset
        // at 32.
        fields(12 + 8 * index, mip.level[index].width);
        fields(14 + 8 * index, mip.level[index].height);
        fields(16 + 8 * index, mip.level[index].offset);
    }
}

} // namespace

NiOrganisation QarmTypeToFormat(QarmType type)
{
    return FactsOf(&TypeFacts::type, type).format;
}

QarmType QarmFormatToType(NiOrganisation format)
{
    return FactsOf(&TypeFacts::format, format).type;
}

int32_t QarmElementBytes(QarmType type)
{
    return FactsOf(&TypeFacts::type, type).elementBytes;
}

bool QarmHeader::Decode(const Bytes& bytes)
{
    // The magic number shows which order is right: 59520 written as big-endian reads as 0x80E80000
    // in the little-endian try. Each try overwrites the fields, so after a failure the header
    // holds nothing of use.
    for (const std::endian candidate : {std::endian::little, std::endian::big}) {
        order = candidate;
        ListHeaderFields(NiFieldReader(bytes.data(), order), *this);
        if (magic == kMagic)
            return true;
    }
    return false;
}

QarmHeader::Bytes QarmHeader::Encode() const
{
    // Zeroed first, because the list leaves gaps between the fields.
    Bytes bytes{};
    ListHeaderFields(NiFieldWriter(bytes.data(), order), *this);
    return bytes;
}

NiMipRecord QarmDecodeMipHeader(const QarmMipBytes& bytes, std::endian order)
{
    NiMipRecord mip;
    // Nothing is checked here; the level count and offsets are as the file has them until IsSound
    // has passed them.
    ListMipFields(NiFieldReader(bytes.data(), order), mip);
    return mip;
}

QarmMipBytes QarmEncodeMipHeader(const NiMipRecord& mip, std::endian order)
{
    QarmMipBytes bytes{};
    ListMipFields(NiFieldWriter(bytes.data(), order), mip);
    return bytes;
}
