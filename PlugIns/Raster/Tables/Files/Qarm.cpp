/*
 * Opens the library's own files and carries their headers to and from the table. QarmSetup
 * installs the functions, QarmCreate attaches a QarmFormat and opens the file if there is one, and
 * then ReadHeader or WriteHeader brings table and file into agreement. The state lends its MIP or
 * depth record to the table through table->extra, so the rest of the library works on the very
 * record that is read from or written to the file. What a file says is checked against the table's
 * organisation and the file's length before it is taken over.
 */
#include "PlugIns/Raster/Tables/Files/Qarm.h"

#include "PlugIns/Raster/Tables/Options.h"

namespace {

using enum NiOrganisation;

bool HasLevels(NiOrganisation organisation)
{
    return organisation == MipFile || organisation == WordMipFile || organisation == BumpMipFile ||
           organisation == MipMap;
}

// The option "format" may have claimed anything of a file.
bool Suits(QarmType type, NiOrganisation format)
{
    // These types may be opened as either of the two formats. OtherWordMip maps to no format of
    // its own, so the plain comparison would not let it be opened as a pyramid.
    const bool isPyramidOfWords = type == QarmType::Mip || type == QarmType::WordMip || type == QarmType::OtherWordMip;
    return isPyramidOfWords ? format == MipFile || format == WordMipFile : QarmTypeToFormat(type) == format;
}

bool IsSound(const NiMipRecord& mip, const QarmHeader& header)
{
    if (mip.levelCount < 1 || mip.levelCount > NiMipRecord::kMaxLevels)
        return false;
    if (mip.level[0].width != header.width || mip.level[0].height != header.height)
        return false;
    // Later levels need at least one texel each way, and nothing may follow an empty level. An
    // empty base is accepted when it is the sole level.
    for (int index = 1; index < mip.levelCount; ++index) {
        if (mip.level[index - 1].TexelCount() == 0 || mip.level[index].width < 1 || mip.level[index].height < 1)
            return false;
    }
    // The offsets and the total are worked out again from the sizes and must agree with the
    // file's, since FilePosOf adds the offset to find a texel.
    NiMipRecord expected = mip;
    return expected.LayOut(QarmElementBytes(header.type)) && expected.byteSize == mip.byteSize &&
           std::ranges::equal(mip.level, expected.level, {}, &NiMipLevel::offset, &NiMipLevel::offset);
}

NiStatus ReadFirstBytes(NiTableFile& file, QarmHeader& header)
{
    QarmHeader::Bytes bytes;
    int64_t filePos = 0;
    if (NiStatus status = file.Read(filePos, bytes.data(), bytes.size()))
        return status;
    return header.Decode(bytes) ? NI_OK : kNiBadFile;
}

bool FitsHeader(const NiTable* table)
{
    // The header holds the sizes as int16_t: 32767 fits, while 40000 would turn into -25536.
    return table->size[0] <= INT16_MAX && table->size[1] <= INT16_MAX;
}

NiStatus QarmGetElements(NiTable* table, NiPosition position, int32_t count, int32_t& done, void* buffer)
{
    // The cast holds because QarmSetup installs this function together with QarmCreate, which
    // attaches a QarmFormat. Unlike NiFormatGet this doesn't test for a missing state, so
    // QarmCreate must have succeeded.
    return static_cast<QarmFormat*>(table->formatState)->GetElements(position, count, done, buffer);
}

NiStatus QarmPutElements(NiTable* table, NiPosition position, int32_t count, int32_t& done, const void* buffer)
{
    return static_cast<QarmFormat*>(table->formatState)->PutElements(position, count, done, buffer);
}

} // namespace

QarmFormat::QarmFormat(NiTable* table) : NiPixelFormat(table)
{
    const NiOrganisation organisation = table->organisation;
    header.type = QarmFormatToType(organisation);
    table->Set(NiTable::compressed | NiTable::sequentialWrite, organisation == RunFile);
    table->Set(NiTable::mipMapped, HasLevels(organisation));
    // A MIP map in memory has levels too and borrows the record from here. The pointer is good
    // until NiFormatClose, which clears `extra`.
    if (HasLevels(organisation))
        table->extra.mip = &mip;
    if (organisation == DepthFile || organisation == DepthMap)
        table->extra.depth = &header.depthRecord;
    RestartRuns();
}

NiStatus QarmFormat::Open(const char* path, const char* fileName, int32_t mode, const char* descriptor)
{
    if (!FitsHeader(table))
        return TABLE_ERROR | INVALID_ARGUMENT;
    // Kept because the aspect is parsed from it whenever a header is read or written. A missing
    // descriptor becomes an empty text, so null here means that memory ran out.
    options = NiCopyText(descriptor ? descriptor : "");
    return options ? file.Open(fileName, mode, path) : TABLE_ERROR | NO_MEMORY;
}

void QarmFormat::RestartRuns()
{
    packedRows.Restart(kHeaderBytes);
    elementCount = 0;
    endOfRuns = kHeaderBytes;
}

NiStatus QarmFormat::ParseAspect()
{
    return NiParseOption("aspect", PT_INT2, table->aspect, options.get());
}

NiStatus QarmFormat::CheckHeader() const
{
    const int32_t elementBytes = QarmElementBytes(header.type);
    if (elementBytes == 0)
        return TABLE_ERROR | NOT_SUPPORTED;
    // A table of one dimension has 0 as the height in its header, yet takes up one row.
    const int64_t rows = table->dimsMinus1 == 0 ? 1 : header.height;
    if (!Suits(header.type, table->organisation) || header.width < 0 || rows < 0)
        return kNiBadFile;
    // Runs have no fixed length, but a row that isn't empty takes at least one. A file of 100 by
    // 50 needs 1024 + 50 * 6 = 1324 bytes as runs and 1024 + 50 * 100 * 4 = 21024 as an image.
    const int64_t leastInRow = header.type == QarmType::Runs ? header.width > 0 : header.width;
    return file.IsAtLeast(kHeaderBytes + rows * leastInRow * elementBytes) ? NI_OK : kNiBadFile;
}

NiStatus QarmFormat::QarmReadMipHeader()
{
    QarmMipBytes bytes;
    int64_t filePos = kHeaderBytes;
    if (NiStatus status = file.Read(filePos, bytes.data(), bytes.size()))
        return status;
    const NiMipRecord read = QarmDecodeMipHeader(bytes, header.order);
    // filePos has moved past the MIP header by now, to where the levels begin. The record that the
    // table sees is replaced after both checks, so a bad file leaves it as it was.
    if (!IsSound(read, header) || !file.IsAtLeast(filePos + read.byteSize))
        return kNiBadFile;
    mip = read;
    NiMipInitRecord(table);
    return NI_OK;
}

NiStatus QarmFormat::ReadHeader()
{
    RestartRuns();
    if (NiStatus status = ReadFirstBytes(file, header))
        return status;
    if (NiStatus status = CheckHeader())
        return status;

    // This sets the aspect as well, so ParseAspect has to come last for the option to win.
    SetSize(header.width, header.height);
    table->Set(NiTable::swapped, header.IsSwapped());
    table->Set((header.opaque ? NiTable::opaque : 0u) | (header.flag2 ? NiTable::headerFlag2 : 0u));
    if (NiStatus status = header.text[0] ? NfTableSetDescriptor(table, header.text) : NI_OK)
        return status;
    if (NiStatus status = table->extra.mip ? QarmReadMipHeader() : NI_OK)
        return status;
    return ParseAspect();
}

NiStatus QarmFormat::WriteHeader()
{
    if (!FitsHeader(table))
        return TABLE_ERROR | INVALID_ARGUMENT;
    // Writing the header begins the file anew: the next runs are expected from pixel 0 on and go
    // right behind the header.
    RestartRuns();
    if (NiStatus status = ParseAspect())
        return status;

    header.width = int16_t(table->size[0]);
    header.height = int16_t(table->size[1]);
    header.opaque = table->Has(NiTable::opaque);
    header.flag2 = table->Has(NiTable::headerFlag2);
    // Clears what an earlier, longer descriptor may have left behind the new one.
    std::ranges::fill(header.text, '\0');
    NfTableGetDescriptor(table, header.text, sizeof header.text);

    int64_t filePos = 0;
    // The header keeps the byte order it was last read in, or the machine's own for a new file.
    // The write moves filePos on to 1024, where the MIP header follows for a table with levels.
    if (NiStatus status = file.Write(filePos, header.Encode().data(), kHeaderBytes); status || !table->extra.mip)
        return status;
    return file.Write(filePos, QarmEncodeMipHeader(mip, header.order).data(), kMipHeaderBytes);
}

NiStatus QarmCreate(NiTable* table, const char* path, const char* fileName, int32_t mode, const char* descriptor)
{
    QarmFormat* format = NiPixelFormat::Attach<QarmFormat>(table);
    if (!format)
        return TABLE_ERROR | NO_MEMORY;
    // A table in memory needs the state for its record, but has no file to open.
    return table->IsFile() ? format->Open(path, fileName, mode, descriptor) : NI_OK;
}

NiStatus QarmSetup(NiTable* table)
{
    const NiDataType type = table->dataType;
    if (type == NiDataType::Byte || type == NiDataType::Bump || type == NiDataType::Depth)
        return NiSetFormatFuncs(table, QarmCreate, QarmGetElements, QarmPutElements);
    return NiSetFormatFuncs(table, QarmCreate);
}

QarmType QarmFileType(const char* path, const char* fileName)
{
    NiTableFile file;
    QarmHeader header;
    // Either step may fail with a status other than NI_OK, and then header.type isn't looked at.
    return file.Open(fileName, kNiOpenRead, path) || ReadFirstBytes(file, header) ? QarmType::None : header.type;
}
