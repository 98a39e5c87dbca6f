/*
 * Copies a table's sizes, aspect and descriptor in and out, and turns positions into addresses.
 * Arrays passed in need dimsMinus1 + 1 entries. Extents and addresses follow the current level
 * where the table has a mip record, while NiTableGetDims gives the table's own sizes.
 */
#include "PlugIns/Raster/Tables/MipRecord.h"
#include "PlugIns/Raster/Tables/Table.h"

#include <algorithm>
#include <cstdio>

void NiTableGetDims(const NiTable* table, int32_t* sizes)
{
    std::copy_n(table->size, table->dimsMinus1 + 1, sizes);
}

void NiTableSetDims(NiTable* table, const int32_t* sizes)
{
    std::copy_n(sizes, table->dimsMinus1 + 1, table->size);
}

void NiTableGetAspect(const NiTable* table, int32_t* aspect)
{
    std::copy_n(table->aspect, table->dimsMinus1 + 1, aspect);
}

void NiTableSetAspect(NiTable* table, const int32_t* aspect)
{
    std::copy_n(aspect, table->dimsMinus1 + 1, table->aspect);
}

NiExtent NiTableLevelExtent(const NiTable* table)
{
    if (const NiMipRecord* mip = NiMipRecordOf(table))
        return {mip->Current().width, mip->Current().height};
    return {table->size[0], table->RowCount()};
}

void NiTableGetLevelDims(const NiTable* table, int32_t* sizes)
{
    const NiExtent extent = NiTableLevelExtent(table);
    sizes[0] = extent.width;
    // A one-dimensional table leaves sizes[1] as the caller set it.
    if (table->dimsMinus1 > 0)
        sizes[1] = extent.height;
}

void NfTableGetDescriptor(const NiTable* table, char* buffer, int32_t bufferSize)
{
    // Text that is too long is cut, and still ends with a zero.
    if (bufferSize > 0)
        std::snprintf(buffer, bufferSize, "%s", table->descriptor ? table->descriptor.get() : "");
}

NiStatus NfTableSetDescriptor(NiTable* table, const char* text)
{
    // Copied before the old text is dropped, so a failure leaves the descriptor as it was.
    NiText copy = NiCopyText(text ? text : "");
    if (!copy)
        return TABLE_ERROR | NO_MEMORY;
    table->descriptor = std::move(copy);
    return NI_OK;
}

uint8_t* NiTableElemAddr(const NiTable* table, NiPosition position)
{
    const NiMipRecord* mip = NiMipRecordOf(table);
    // The level's offset is in bytes, the index in elements.
    return table->data + (mip ? mip->Current().offset : 0) +
           NiTableLevelExtent(table).IndexOf(position) * table->elemSize;
}

uint8_t* NiTableElemAddr1D(const NiTable* table, NiPosition position)
{
    return NiTableElemAddr(table, {position.x, 0});
}
