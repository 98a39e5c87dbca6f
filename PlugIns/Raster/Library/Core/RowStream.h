#pragma once

#include "PlugIns/Raster/Library/Core/Array.h"
#include "PlugIns/Raster/Library/Core/Object.h"

// The system's open(): negative when it fails.
int NiOpenFile(const char* path, int flags, int mode);

// Writes all of it, or answers false.
bool NiWriteFile(int file, const void* bytes, size_t count);

// Rows of one size, read from a file or written to it through a buffer. The file is not owned.
class NiRowStream : public NiObject {
public:
    NiRowStream(NiArray<uint8_t> buffer, size_t rowSize);

    // Forgets what is in the buffer. A total of 0 or less is no limit.
    void Reset(int file, int64_t totalRows);

    // False when not all of them could be moved.
    bool ReadRows(void* rows, size_t rowCount);
    bool WriteRows(const void* rows, size_t rowCount);
    // Writes the rows filled so far, as far as the total allows.
    bool Flush();

    int File() const { return file; }

    // Gets every run of rows after it was read or before it is written.
    void (*converter)(uint8_t* firstRow, size_t rowCount) = nullptr;

private:
    bool Fill();
    size_t RowsAllowed(size_t wanted) const;

    NiArray<uint8_t> buffer;
    size_t rowSize;
    size_t position = 0;  // bytes into the buffer
    size_t bytesRead = 0; // in the buffer, with the beginning of a row that is not complete yet
    int file = -1;
    int64_t totalRows = 0;
    int64_t rowsTransferred = 0;
};

// Null when a count is below 1 or memory is short.
NiRowStream* NiRowStreamOpen(int rowsPerBuffer, int rowSize);
