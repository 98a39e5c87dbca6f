#pragma once

#include "PlugIns/Raster/Library/Core/RowStream.h"

// The flags of the system's open() for a mode of NiOpenMode bits.
int NiTblOpenFlags(int32_t mode);

// A file that is not to be created is looked for under its name, then in the folders of `path`, which may be null.
NiStatus NiTblOpenFile(const char* fileName, int32_t mode, const char* path, int& handle);

// The buffered bytes of a table's file. Each transfer names its position; one that goes on where the last one ended
// costs no seek. Once bytes were lost, every write and flush says so.
class NiTableFile {
public:
    NiTableFile() = default;
    NiTableFile(const NiTableFile&) = delete;
    ~NiTableFile() { Close(); }

    NiStatus Open(const char* fileName, int32_t mode, const char* path);
    NiStatus Close();

    // These two move `at` behind the bytes.
    NiStatus Read(int64_t& at, void* bytes, size_t count);
    NiStatus Write(int64_t& at, const void* bytes, size_t count);
    NiStatus Flush();

    // What a header promises is held against this before any memory is spent on it.
    bool IsAtLeast(int64_t byteCount) const;

private:
    enum class Direction { None, Reading, Writing };

    NiStatus MoveTo(int64_t at, Direction wanted);

    int fileHandle = -1;
    NiRef<NiRowStream> rowStream;
    Direction direction = Direction::None;
    int64_t filePos = 0;
    bool lostBytes = false;
};
