/*
 * Finds the format of an existing file, sets a table up to read it, and on request copies it into
 * a memory-resident table or reports its shape. NfTableFromFile and NfTableStats both reach
 * NfTableOpen through OpenForReading. NfTableOpen gets the format from NiTableFindFormat and lets
 * OpenAs run the format's own functions. Any nonzero status ends a call at once and is passed up.
 * The same descriptor goes down through all the layers, and each parses its own options from it.
 */
#include "PlugIns/Raster/Tables/TableOpen.h"

#include "PlugIns/Raster/Tables/Context.h"
#include "PlugIns/Raster/Tables/Files/Qarm.h"
#include "PlugIns/Raster/Tables/Options.h"
#include "PlugIns/Raster/Tables/Rows.h"
#include "PlugIns/Raster/Tables/Samplers/Samplers.h"

namespace {

using enum NiOrganisation;
using enum NiDataType;

// Marks an option that wasn't given; ChooseLevel ignores it as it does any negative level.
constexpr int32_t kNoLevel = -1;
// The highest number the "format" option may give beyond the file formats.
constexpr NiOrganisation kLastFormatOption{105};

// A negative level, or a table without levels, changes nothing.
NiStatus ChooseLevel(NiTable* table, int32_t level)
{
    return level >= 0 && NiMipRecordOf(table) ? NfTableSetLevel(table, level) : NI_OK;
}

// Only DepthFile and BumpMipFile limit the data type here; the other formats pass with any.
bool CanBeReadAs(NiOrganisation format, NiDataType dataType)
{
    if (format == DepthFile)
        return dataType == Depth || dataType == RGBA8 || dataType == RGBA8Run;
    return format != BumpMipFile || dataType == Bump;
}

// Each type returned here passes CanBeReadAs for its format, so NfTableStats is never refused for
// the data type.
NiDataType NativeDataType(NiOrganisation format)
{
    return format == BumpMipFile ? Bump : format == ByteRowFile ? Byte : format == DepthFile ? Depth : RGBA8;
}

NiStatus OpenAs(NiOrganisation format, NiTable* table, const char* path, const char* fileName, int32_t mode,
                const char* descriptor)
{
    // NiTableFindFormat also lets through option numbers that aren't file formats. They must stop
    // here, before the number indexes the context's arrays.
    if (!NiIsFileFormat(format))
        return TABLE_ERROR | FORMAT_NOT_SUPPORTED;
    table->organisation = format;
    table->dimsMinus1 = table->context->formatDims[int32_t(format)];
    if (NiStatus status = table->context->formatSetup[int32_t(format)](table))
        return status;
    if (NiStatus status = table->formatOpen(table, path, fileName, mode, descriptor))
        return status;
    return table->formatReadHeader(table);
}

NiStatus OpenForReading(NiTableRef& file, NiContext* context, NiDataType dataType, const char* path,
                        const char* fileName, const char* descriptor)
{
    // File residency is what NfTableOpen checks first.
    if (NiStatus status = NfTableNew(file, context, NiResidency::File))
        return status;
    return NfTableOpen(file.get(), dataType, path, fileName, kNiOpenRead, descriptor);
}

NiOrganisation InMemory(const NiTable* file, bool withLevels)
{
    // With "singlelevel" given, withLevels is false and a file with levels becomes a plain array
    // of that one level.
    if (withLevels && NiMipRecordOf(file))
        return MipMap;
    return file->organisation == DepthFile ? DepthMap : file->dimsMinus1 == 0 ? Array1D : Array2D;
}

} // namespace

NiStatus NiTableFindFormat(const char* path, const char* fileName, NiContext* context, NiOrganisation& format,
                           const char* descriptor)
{
    format = None;
    // The option is written straight into the enum as an int. Without the option, format stays
    // None and the file itself is examined.
    if (NiStatus status = NiParseOption("format", PT_INT, &format, descriptor))
        return status;
    if (NiIsFileFormat(format) || (format >= Array1D && format <= kLastFormatOption))
        return NI_OK;
    if (format != None)
        return TABLE_ERROR | FORMAT_NOT_SUPPORTED;

    // The first test that accepts the file decides, so the order counts where two would accept it.
    for (NiOrganisation candidate : {PIX, GIF, TIFF, TGA, BMP}) {
        if (context->formatTest[int32_t(candidate)](path, fileName)) {
            format = candidate;
            return NI_OK;
        }
    }
    format = QarmTypeToFormat(QarmFileType(path, fileName));
    if (format != None)
        return NI_OK;
    // Opening the file here only serves the error: if that fails, its status says more than an
    // unknown format would.
    return NiFirstFailure(NiTableFile().Open(fileName, kNiOpenRead, path), TABLE_ERROR | CANT_DETERMINE_FORMAT);
}

NiStatus NfTableOpen(NiTable* table, NiDataType dataType, const char* path, const char* fileName, int32_t mode,
                     const char* descriptor)
{
    if (!table->IsFile())
        return TABLE_ERROR | (table->residency == NiResidency::Memory ? NEEDS_NOT_MEM_RESIDENT : NOT_SUPPORTED);
    // Only existing files are opened here, so a mode with the create bit is refused.
    if (mode & kNiOpenCreate)
        return TABLE_ERROR | INVALID_ARGUMENT;
    int32_t level = kNoLevel;
    if (NiStatus status = NiParseOption("curlevel", PT_INT, &level, descriptor))
        return status;
    if (NiStatus status = NiTableSetDataType(table, dataType))
        return status;

    NiOrganisation format;
    if (NiStatus status = NiTableFindFormat(path, fileName, table->context, format, descriptor))
        return status;
    if (NiStatus status = OpenAs(format, table, path, fileName, mode, descriptor))
        return status;
    // Has to follow OpenAs, because the levels are looked up in the table that the header has
    // shaped.
    if (NiStatus status = ChooseLevel(table, level))
        return status;
    if (!CanBeReadAs(format, dataType))
        return NiFirstFailure(table->formatClose(table), TABLE_ERROR | DATATYPE_NOT_SUPPORTED);

    if (dataType == RGB8)
        table->Set(NiTable::opaque);
    table->sampler = NiNoSampler;
    // Comes last, when organisation, data type, level and flags are settled.
    NiInstallRowFunctions(table);
    return NI_OK;
}

NiStatus NfTableFromFile(NiTable* target, NiDataType dataType, const char* name, const char* path, const char* fileName,
                         const char* descriptor)
{
    if (target->IsFile())
        return TABLE_ERROR | NEEDS_MEM_RESIDENT;
    int32_t singleLevel = kNoLevel, currentLevel = kNoLevel;
    // The empty record ends the list.
    const NiOptionRecord options[] = {{"singlelevel", &singleLevel, PT_INT}, {"curlevel", &currentLevel, PT_INT}, {}};
    if (NiStatus status = NiParseOptions(options, descriptor))
        return status;

    NiTableRef file;
    if (NiStatus status = OpenForReading(file, target->context, dataType, path, fileName, descriptor))
        return status;
    const NiOrganisation organisation = InMemory(file.get(), singleLevel < 0);
    if (organisation == MipMap && dataType == RGBA8Run)
        return TABLE_ERROR | DATATYPE_NOT_SUPPORTED;
    // Also undoes "curlevel", which NfTableOpen has already applied to the file from the same
    // descriptor. Without "singlelevel" the copy must start from level 0.
    if (NiStatus status = ChooseLevel(file.get(), std::max(singleLevel, 0)))
        return status;

    // The sizes are those of the level just chosen: if level 2 is 64 by 64, so is the target.
    int32_t sizes[2] = {};
    NiTableGetLevelDims(file.get(), sizes);
    if (NiStatus status = NfTableInit(target, dataType, sizes, organisation, name, 0, descriptor))
        return status;
    if (NiStatus status = NiTableCopy(file.get(), target, descriptor))
        return status;
    // Here "curlevel" is meant for the target, and does nothing if that has no levels.
    return ChooseLevel(target, currentLevel);
}

NiStatus NfTableStats(const char* path, const char* fileName, NiContext* context, NiTableStats* stats, char* descBuf,
                      int32_t descBufSize, const char* descriptor)
{
    NiOrganisation format;
    // The format is needed before opening, to pick a data type it can be read as; NfTableOpen then
    // finds it again.
    if (NiStatus status = NiTableFindFormat(path, fileName, context, format, descriptor))
        return status;
    NiTableRef file;
    if (NiStatus status = OpenForReading(file, context, NativeDataType(format), path, fileName, descriptor))
        return status;
    // Parsed after the header has been read, so the option overrides an aspect set by then.
    if (NiStatus status = NiParseOption("aspect", PT_INT2, file->aspect, descriptor))
        return status;

    *stats = {file->organisation, file->flags, file->dimsMinus1 + 1};
    NiTableGetDims(file.get(), stats->size);
    NiTableGetAspect(file.get(), stats->aspect);
    if (descBuf)
        NfTableGetDescriptor(file.get(), descBuf, descBufSize);
    // Released by hand so that a failure reaches the caller; file.release() gives up ownership
    // first.
    return NfTableRelease(file.release());
}
