/*
 * Makes, shapes and destroys tables, whose elements are kept in memory or in a file. NfTableNew
 * gives an unshaped table; NfTableInit then settles data type, organisation and size in that
 * order, since storage, row functions and samplers depend on them. Work on a file goes through the
 * table's format pointers, and a null flush, finish or close pointer means that the step is
 * skipped. NiTableDestroy flushes before it closes and frees the memory last.
 */
#include "PlugIns/Raster/Tables/Table.h"

#include "PlugIns/Raster/Tables/Context.h"
#include "PlugIns/Raster/Tables/Files/Qarm.h"
#include "PlugIns/Raster/Tables/Rows.h"
#include "PlugIns/Raster/Tables/RunTables.h"
#include "PlugIns/Raster/Tables/Samplers/Samplers.h"

#include <cstdio>
#include <cstring>

namespace {

using enum NiOrganisation;

// Numbers below Array1D mean files (or None), those from it on mean memory, and the residency must
// agree. None, Array3D and the unused numbers between end in MEMORG_NOT_SUPPORTED unless an
// earlier test catches them. The codes are bare; NfTableInit adds TABLE_ERROR.
NiStatus CheckOrganisation(const NiTable* table, NiDataType dataType, NiOrganisation organisation)
{
    if (organisation < Array1D && table->residency == NiResidency::Memory)
        return NEEDS_NOT_MEM_RESIDENT;
    if (organisation >= Array1D && table->IsFile())
        return NEEDS_MEM_RESIDENT;
    if (organisation == MipMap && dataType == NiDataType::RGBA8Run)
        return NEEDS_NOT_MEM_RESIDENT;
    if (table->residency == NiResidency::Paged)
        return NOT_SUPPORTED;
    const bool isArray = organisation >= Array1D && organisation <= DepthMap && organisation != Array3D;
    return isArray || NiIsFileFormat(organisation) ? NI_OK : MEMORG_NOT_SUPPORTED;
}

// Formats without a header learn the table's size from the option "resolution".
NiStatus CreateFile(NiTable* table, const char* name, int32_t mode, const char* descriptor)
{
    // The sample text holds the two longest sizes and the space before the descriptor, and sizeof
    // counts the terminator, so nothing is cut off and `length` stays below `room`. A table of 640
    // by 480 gives "resolution=640,480".
    const size_t room = sizeof "resolution=2147483647,2147483647 " + (descriptor ? std::strlen(descriptor) : 0);
    NiArray<char> options;
    if (!options.Resize(room))
        return TABLE_ERROR | NO_MEMORY;
    int length = std::snprintf(options.data(), room, "resolution=%d", table->size[0]);
    if (table->dimsMinus1 > 0)
        length += std::snprintf(options.data() + length, room - length, ",%d", table->size[1]);
    if (descriptor)
        std::snprintf(options.data() + length, room - length, " %s", descriptor);

    // The setup has to come first: nothing in NfTableNew or NfTableInit fills formatOpen, which is
    // called next.
    if (NiStatus status = table->context->formatSetup[int32_t(table->organisation)](table))
        return status;
    return table->formatOpen(table, nullptr, name, mode | kNiOpenCreate | kNiOpenTruncate, options.data());
}

// The level record and the depth record live where those of files do.
NiStatus CreateRecords(NiTable* table, const char* descriptor)
{
    // NiTableDestroy closes only through this pointer, so a table in memory needs it as well. Set
    // first, it is there even if QarmCreate fails.
    table->formatClose = NiFormatClose;
    return QarmCreate(table, nullptr, nullptr, 0, descriptor);
}

NiStatus CreateStorage(NiTable* table, const char* name, int32_t mode, const char* descriptor)
{
    NiStatus status = NI_OK;
    if (NiIsFileFormat(table->organisation))
        status = CreateFile(table, name, mode, descriptor);
    else if (table->organisation == MipMap || table->organisation == DepthMap)
        status = CreateRecords(table, descriptor);
    // Before the allocation, because NiTableAllocData takes the byte size of all levels from this
    // record.
    if (!status && NiMipRecordOf(table))
        status = NiMipStartRecord(table);
    return status ? status : NiTableAllocData(table);
}

} // namespace

// On failure the caller's pointer is null. The context is stored unchecked, but NiTableSetDataType
// reads it, so it must be valid by the time of NfTableInit.
NiStatus NfTableNew(NiTable*& table, NiContext* context, NiResidency residency, int32_t)
{
    table = NiRetain(NiNew<NiTable>());
    if (!table)
        return TABLE_ERROR | NO_MEMORY;
    table->destroy = NiTableDestroy;
    table->context = context;
    table->residency = residency;
    return NI_OK;
}

// The number is checked before it indexes the context's sizes; a refused one leaves the old type
// and element size in place.
NiStatus NiTableSetDataType(NiTable* table, NiDataType dataType)
{
    if (int32_t(dataType) < 0 || int32_t(dataType) >= table->context->dataTypeCount)
        return TABLE_ERROR | DATATYPE_NOT_SUPPORTED;
    table->dataType = dataType;
    table->elemSize = table->context->dataTypeSizes[int32_t(dataType)];
    return NI_OK;
}

NiStatus NfTableInit(NiTable* table, NiDataType dataType, const int32_t* sizes, NiOrganisation organisation,
                     const char* name, int32_t mode, const char* descriptor)
{
    if (NiStatus status = NiTableSetDataType(table, dataType))
        return status;
    if (NiStatus status = CheckOrganisation(table, dataType, organisation))
        return TABLE_ERROR | status;

    table->organisation = organisation;
    table->dimsMinus1 =
        NiIsFileFormat(organisation) ? table->context->formatDims[int32_t(organisation)] : organisation != Array1D;
    // With one dimension both tests read sizes[0], so the caller need pass only one value. Zero is
    // let through and makes an empty table.
    if (sizes[0] < 0 || sizes[table->dimsMinus1] < 0)
        return TABLE_ERROR | INVALID_ARGUMENT;
    NiTableSetDims(table, sizes);
    NiTableSetAspect(table, sizes);
    NiInstallRowFunctions(table);
    table->sampler = NiNoSampler;
    if (NiStatus status = CreateStorage(table, name, mode, descriptor))
        return status;

    if (table->IsFile())
        return NI_OK;
    // A table that can't be sampled is still good for reading and writing rows, so this one
    // refusal counts as success and NiNoSampler's slot was filled beforehand. Other failures are
    // passed on.
    const NiStatus status = NfTableSetSample(table, NiSampleType::Automatic);
    return NiStatusCode(status) == SAMPLETYPE_NOT_SUPPORTED ? NI_OK : status;
}

NiStatus NiTableAllocData(NiTable* table)
{
    if (table->IsFile())
        return NI_OK;
    if (table->residency != NiResidency::Memory)
        return TABLE_ERROR | (table->residency == NiResidency::Paged ? NOT_SUPPORTED : MEMORG_NOT_SUPPORTED);

    // The row functions count a whole table's elements in 32 bits.
    const int64_t elements = int64_t(table->size[0]) * table->RowCount();
    // The product is taken in 64 bits so that it can't overflow before the test: 65536 by 32768 is
    // 2147483648, one too many.
    if (elements > INT32_MAX)
        return TABLE_ERROR | NO_MEMORY;
    const NiMipRecord* mip = NiMipRecordOf(table);
    // The old bytes go before new ones are asked for. If that fails, the old contents are lost and
    // `data` is null.
    NiFreeBytes(table->data);
    table->data = static_cast<uint8_t*>(NiAllocBytes(mip ? mip->byteSize : elements * table->elemSize));
    if (!table->data)
        return TABLE_ERROR | NO_MEMORY;
    return table->dataType == NiDataType::RGBA8Run ? NiRunIndexNew(table) : NI_OK;
}

NiStatus NiTableFlush(NiTable* table)
{
    return table->formatFlush && table->Has(NiTable::dirty) ? table->formatFlush(table) : NI_OK;
}

// Elements that wait are written before the header; if that fails, the header is not attempted. A
// null table counts as finished.
NiStatus NiTableFinish(NiTable* table)
{
    if (!table)
        return NI_OK;
    if (NiStatus status = NiTableFlush(table))
        return status;
    return table->formatFinish ? table->formatFinish(table) : NI_OK;
}

NiStatus NfTableRelease(NiTable* table)
{
    return NiRelease(table);
}

NiStatus NiTableDestroy(NiObject& object)
{
    NiTable* table = static_cast<NiTable*>(&object);
    const NiStatus flushed = NiTableFlush(table);
    // The close runs even after a failed flush, and while the table still exists, since it works
    // on it. The first failure of the two is reported.
    const NiStatus closed = table->formatClose ? table->formatClose(table) : NI_OK;
    NiFreeBytes(table->data);
    NiDelete(table->runIndex);
    NiDelete(table);
    return NiFirstFailure(flushed, closed);
}
