#pragma once

#include "PlugIns/Raster/Tables/Files/PackedRows.h"
#include "PlugIns/Raster/Tables/Files/PixelFormat.h"
#include "PlugIns/Raster/Tables/Files/QarmHeader.h"

NiStatus QarmSetup(NiTable* table);
// Opens or creates the file. A MIP map or depth map in memory gets the state too, for the sake of its record.
NiStatus QarmCreate(NiTable* table, const char* path, const char* fileName, int32_t mode, const char* descriptor);
// None for a file that can't be read or is of another format.
QarmType QarmFileType(const char* path, const char* fileName);

// The state of a table in the library's own format.
class QarmFormat final : public NiPixelFormat {
public:
    explicit QarmFormat(NiTable* table);

    // Qarm.cpp
    NiStatus Open(const char* path, const char* fileName, int32_t mode, const char* descriptor);
    NiStatus ReadHeader() override;
    NiStatus WriteHeader() override;

    // Bytes, slopes and depths, each from and to its own type of file only (QarmElements.cpp).
    NiStatus GetElements(NiPosition position, int32_t count, int32_t& done, void* buffer);
    NiStatus PutElements(NiPosition position, int32_t count, int32_t& done, const void* buffer);

private:
    static constexpr int64_t kHeaderBytes = sizeof(QarmHeader::Bytes);
    static constexpr int64_t kMipHeaderBytes = sizeof(QarmMipBytes);

    NiStatus CheckHeader() const;
    NiStatus QarmReadMipHeader();
    NiStatus ParseAspect();
    void RestartRuns();

    NiStatus ReadPixels(NiPosition at, std::span<NiRGBA8> pixels) override;
    NiStatus WritePixels(NiPosition at, std::span<const NiRGBA8> pixels) override;
    int64_t FilePosOf(NiPosition position) const;
    bool HoldsItsDataType() const;
    template<class Element, class Show>
    NiStatus ReadAsGrey(NiPosition at, std::span<NiRGBA8> pixels, Show show);
    NiRGBA8 ShowDepth(float depth) const;
    NiStatus DecodeRuns(NiRunCursor& cursor, std::span<NiRGBA8> pixels);
    NiStatus AppendRuns(NiPosition at, std::span<const NiRGBA8> pixels);

    QarmHeader header;
    NiMipRecord mip;
    NiText options;

    // Of a file of runs, which is written from front to back.
    NiPackedRows packedRows;
    int64_t elementCount = 0; // pixels written
    int64_t endOfRuns = kHeaderBytes;
};
