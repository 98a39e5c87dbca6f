#pragma once

#include "PlugIns/Raster/Library/Core/Object.h"
#include "PlugIns/Raster/Tables/Elements.h"

class NiPixelFormat;
struct NiContext;
struct NiMipRecord;
struct NiRunIndex;
struct NiTable;

// How the elements are kept: in a file of one of thirteen formats, or in memory.
enum class NiOrganisation : int32_t {
    None = -1,
    RunFile = 0, // the first eight are the library's own format
    ImageFile,
    MipFile,
    WordMipFile,
    BumpMipFile,
    ByteRowFile,
    WordRowFile,
    DepthFile,
    BMP,
    TGA,
    TIFF, // known by number only, like GIF
    GIF,
    PIX,
    Array1D = 100,
    Array2D,
    Array3D, // refused
    MipMap,
    DepthMap,
};
constexpr int32_t kNiFormatCount = 13;

constexpr bool NiIsFileFormat(NiOrganisation organisation)
{
    return organisation >= NiOrganisation::RunFile && organisation <= NiOrganisation::PIX;
}

enum class NiResidency : int32_t { Memory = 0, Paged = 1 /* refused */, File = 2 };

enum class NiSampleType : int32_t { Automatic = -1, User = 0, Point = 1, Table = 2, Mip = 3 };

// How a table's file is opened. It is only read unless one of the two bits says otherwise.
enum NiOpenMode : int32_t {
    kNiOpenRead = 1,
    kNiOpenWrite = 2,
    kNiOpenReadWrite = 4,
    kNiOpenTruncate = 8,
    kNiOpenCreate = 16,
    kNiOpenExclusive = 32,
};

struct NiPosition {
    int32_t x = 0, y = 0; // y counts rows from the top
};

struct NiExtent {
    int64_t Area() const { return int64_t(width) * height; }
    int64_t IndexOf(NiPosition position) const { return int64_t(position.y) * width + position.x; }

    int32_t width = 0, height = 0;
};

// Moves `count` elements from `position` on, which may be several rows. Runs are counted differently: a read asks for
// pixels and `done` tells the runs that hold them; a write hands over runs and `done` tells their pixels.
using NiRowRead = NiStatus (*)(NiTable* table, NiPosition position, int32_t count, int32_t& done, void* buffer);
using NiRowWrite = NiStatus (*)(NiTable* table, NiPosition position, int32_t count, int32_t& done, const void* buffer);

// s runs along a row and t up the table. `argument` points to the footprint (a float; null: level 0) for a MIP
// sampler, to its extents in s and in t for a user's, and to the face (an int32_t) for a cube sampler. `out` takes four
// floats from 0 to 255 for a colour, two floats for slopes, or one byte.
using NiSampler = NiStatus (*)(const NiTable* table, const float* st, const void* argument, void* out);
// Many samples at once; the footprints may be null. A table of bytes takes one float a sample and gives one.
using NiVectorSampler = NiStatus (*)(const NiTable* table, const float* st, const float* footprints, float* out,
                                     int32_t count);

using NiFormatStep = NiStatus (*)(NiTable* table);
using NiFormatOpen = NiStatus (*)(NiTable* table, const char* path, const char* fileName, int32_t mode,
                                  const char* descriptor);

// An image, a bump map, a depth map or a row of values. It owns its descriptor, run index, format state and data.
struct NiTable : NiObject {
    enum Flag : uint32_t {
        compressed = 0x1,
        bottomUp = 0x2, // the file begins with the last row
        sequentialRead = 0x4,
        sequentialWrite = 0x8,
        wrap = 0x100,
        mipMapped = 0x200,
        hasVectorSampler = 0x400,
        clamp = 0x800, // counts only where nothing wraps
        mirrorS = 0x1000,
        mirrorT = 0x2000,
        opaque = 0x10000,
        headerFlag2 = 0x20000,
        contentFlags = 0xff0000, // what a copy takes along
        swapped = 0x1000000,     // the file is in the other byte order
        noFlip = 0x2000000,      // rows are numbered as the file has them
        dirty = 0x4000000,
        cubeEnv = 0x8000000,
    };

    bool Has(uint32_t anyOf) const { return (flags & anyOf) != 0; }
    void Set(uint32_t these, bool on = true) { flags = on ? flags | these : flags & ~these; }
    bool IsFile() const { return residency == NiResidency::File; }
    int32_t RowCount() const { return dimsMinus1 == 0 ? 1 : size[1]; }
    bool IsEmpty() const { return size[0] < 1 || RowCount() < 1; }

    uint32_t flags = 0;
    NiOrganisation organisation = NiOrganisation::None;
    NiText descriptor;
    int32_t dimsMinus1 = 0;
    int32_t size[2] = {}; // of level 0; the second is 0 in a table of one dimension
    int32_t aspect[2] = {};
    NiSampleType sampleType = NiSampleType::Automatic;
    struct {
        NiMipRecord* mip = nullptr;
        NiDepthRecord* depth = nullptr;
    } extra; // inside the format state, where the organisation has one
    NiResidency residency = NiResidency::Memory;
    NiRunIndex* runIndex = nullptr;
    NiDataType dataType = NiDataType::RGBA8;
    int32_t elemSize = 0;
    NiPixelFormat* formatState = nullptr;
    uint8_t* data = nullptr; // from NiAllocBytes
    NiContext* context = nullptr;

    NiRowRead rowRead = nullptr;
    NiRowWrite rowWrite = nullptr;
    NiSampler sampler = nullptr;
    NiVectorSampler vectorSampler = nullptr;

    NiRowRead formatGet = nullptr;
    NiRowWrite formatPut = nullptr;
    NiFormatStep formatFlush = nullptr;
    NiFormatOpen formatOpen = nullptr;
    NiFormatStep formatReadHeader = nullptr;
    NiFormatStep formatFinish = nullptr; // writes the header
    NiFormatStep formatClose = nullptr;
};

// Life (Table.cpp). A new table has one reference, the caller's.
NiStatus NfTableNew(NiTable*& table, NiContext* context, NiResidency residency, int32_t ignored = 0);
// Shapes a new table, once: its storage, which is not cleared, or its file, which is made under `name`.
NiStatus NfTableInit(NiTable* table, NiDataType dataType, const int32_t* sizes, NiOrganisation organisation,
                     const char* name = nullptr, int32_t mode = 0, const char* descriptor = nullptr);
NiStatus NfTableRelease(NiTable* table);
// The table goes even when its file could not be completed, which the answer then tells.
NiStatus NiTableDestroy(NiObject& table);
NiStatus NiTableSetDataType(NiTable* table, NiDataType dataType);
NiStatus NiTableAllocData(NiTable* table);
NiStatus NiTableFlush(NiTable* table);
NiStatus NiTableFinish(NiTable* table);

// Holds one reference.
struct NiTableReleaser {
    void operator()(NiTable* table) const { NfTableRelease(table); }
};
using NiTableRef = std::unique_ptr<NiTable, NiTableReleaser>;

inline NiStatus NfTableNew(NiTableRef& table, NiContext* context, NiResidency residency)
{
    NiTable* made = nullptr;
    const NiStatus status = NfTableNew(made, context, residency);
    table.reset(made);
    return status;
}

// Shape (TableShape.cpp): one value for each dimension.
void NiTableGetDims(const NiTable* table, int32_t* sizes);
void NiTableSetDims(NiTable* table, const int32_t* sizes);
void NiTableGetAspect(const NiTable* table, int32_t* aspect);
void NiTableSetAspect(NiTable* table, const int32_t* aspect);
void NiTableGetLevelDims(const NiTable* table, int32_t* sizes);
NiExtent NiTableLevelExtent(const NiTable* table); // a table of one dimension is one row high
void NfTableGetDescriptor(const NiTable* table, char* buffer, int32_t bufferSize);
NiStatus NfTableSetDescriptor(NiTable* table, const char* text);

// In the current level.
uint8_t* NiTableElemAddr(const NiTable* table, NiPosition position);
uint8_t* NiTableElemAddr1D(const NiTable* table, NiPosition position);

// Chooses the samplers (Samplers/SamplerChoice.cpp). `userSampler` goes with the type User, and only with it.
NiStatus NfTableSetSample(NiTable* table, NiSampleType sampleType, int32_t ignored = 0,
                          NiSampler userSampler = nullptr);

// Elements, levels and depth record into a table of the same data type, which takes the size too (TableCopy.cpp).
NiStatus NiTableCopy(NiTable* source, NiTable* target, const char* descriptor = nullptr);
