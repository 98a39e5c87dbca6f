#pragma once

#include "App/System/Allocation.h"
#include "Platform/Gdi/GdiObjects.h"
#include "Platform/Kernel/GlobalMemory.h"

#include <streambuf>

// The buffer of the streams that do not go to a file: to a PostScript printer, and to or from a block of global
// memory. It is opened, given one of the two, and then handed to a stream (BufferedStreams.h).
class PrinterStreamBuf : public std::streambuf {
public:
    enum OpenMode { kReading = 1, kWriting = 2 };

    // What WriteBytes answers, unless it is a count.
    static constexpr int32_t kNoBytes = 0;
    static constexpr int32_t kAllBytes = -1;

    explicit PrinterStreamBuf(OpenMode openMode) : openMode(openMode) {}
    PrinterStreamBuf(const PrinterStreamBuf&) = delete;
    PrinterStreamBuf& operator=(const PrinterStreamBuf&) = delete;
    ~PrinterStreamBuf() override;

    int Open();                         // 1 without memory for a buffer
    void UseMemory(GlobalHandle block); // which stays the caller's
    void UsePrinter(DeviceContext printer);

    int32_t BufferSize() const { return bufferSize; }
    bool HasPendingOutput() const { return pptr() != pbase(); }

    // The transfer itself. A printer takes whole lines and answers how many bytes these were. A read that meets the
    // end of the block puts the byte 255 behind the rest, and answers the count of both.
    int32_t WriteBytes(char* data, int32_t count, OpenMode operation);

    bool textMode = true; // line feeds are written as carriage returns

protected:
    int_type overflow(int_type character) override;
    int_type underflow() override;
    int sync() override;
    // Moves within what the buffer holds.
    pos_type seekoff(off_type offset, std::ios_base::seekdir from, std::ios_base::openmode which) override;

private:
    int32_t SendToPrinter(const char* data, int32_t count);
    int32_t AppendToMemory(const char* data, int32_t count);
    int32_t ReadFromMemory(char* data, int32_t count);
    void StartPutArea(int32_t pending);

    const OpenMode openMode;
    BlockArray<char> buffer;
    int32_t bufferSize = 0;

    DeviceContext printerDC = nullptr;
    GlobalHandle passThrough = nullptr; // owned: a count of 16 bits and the bytes for the printer

    bool usesMemory = false;
    GlobalHandle memoryHandle = nullptr;
    std::size_t memoryPosition = 0; // what has been written, or read
};
