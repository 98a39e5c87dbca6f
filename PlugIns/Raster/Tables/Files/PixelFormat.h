#pragma once

#include "PlugIns/Raster/Tables/Files/TableFile.h"
#include "PlugIns/Raster/Tables/Table.h"

#include <span>

constexpr NiStatus kNiBadFile = TABLE_ERROR | BAD_FILE;

// The state of a table in any format. A format only moves RGBA8 pixels within one row of its file; what is the same for
// all is done here: cutting a request into rows, taking them in the file's order, converting to the table's data type.
class NiPixelFormat {
public:
    explicit NiPixelFormat(NiTable* table) : table(table) {}
    virtual ~NiPixelFormat() = default;

    // Makes the table's state, which then lives until NiFormatClose.
    template<class Format>
    static Format* Attach(NiTable* table)
    {
        Format* format = NiNew<Format>(table);
        table->formatState = format;
        return format;
    }

    NiStatus Get(NiPosition position, int32_t count, int32_t& done, void* buffer);
    NiStatus Put(NiPosition position, int32_t count, int32_t& done, const void* buffer);

    virtual NiStatus ReadHeader() = 0;
    virtual NiStatus WriteHeader() = 0;

    NiTableFile file;

protected:
    // `at.y` counts the rows as the file has them.
    virtual NiStatus ReadPixels(NiPosition at, std::span<NiRGBA8> pixels) = 0;
    virtual NiStatus WritePixels(NiPosition at, std::span<const NiRGBA8> pixels) = 0;

    NiExtent Extent() const { return NiTableLevelExtent(table); }
    // What a header says of the size, which is the aspect too.
    void SetSize(int32_t width, int32_t height);

    NiTable* const table;

private:
    template<class Transfer>
    NiStatus ForEachRow(NiPosition position, int32_t count, int32_t& done, Transfer transfer);
    NiStatus GetRuns(NiPosition position, int32_t count, int32_t& done, NiRGBA8Run* runs);

    NiArray<NiRGBA8> converted;
};

// Format functions that pass the call on to the table's state.
NiStatus NiFormatGet(NiTable* table, NiPosition position, int32_t count, int32_t& done, void* buffer);
NiStatus NiFormatPut(NiTable* table, NiPosition position, int32_t count, int32_t& done, const void* buffer);
NiStatus NiFormatFlush(NiTable* table);
NiStatus NiFormatReadHeader(NiTable* table);
NiStatus NiFormatFinish(NiTable* table);
NiStatus NiFormatClose(NiTable* table);

// Installs those, and the format's own way to open. NOT_SUPPORTED for a data type that is no colour, unless the
// format has a reader and a writer for it.
NiStatus NiSetFormatFuncs(NiTable* table, NiFormatOpen open, NiRowRead get = nullptr, NiRowWrite put = nullptr);
