/*
 * Buffers what a stream writes to a printer or a block of global memory, and what it reads from
 * such a block. Writing fills the put area until overflow or sync hands it to WriteBytes, which
 * passes it on to the target; bytes that were not taken move to the front and wait. Reading goes
 * from underflow through WriteBytes to ReadFromMemory. Open has to come first, then UseMemory or
 * UsePrinter. The destructor writes nothing, so pending bytes must be flushed before it runs.
 */
#include "App/IO/Streams/PrinterStreamBuf.h"

#include "App/System/Scratch.h"
#include "Platform/Gdi/Printing.h"
#include "Platform/Kernel/Modules/Modules.h"

#include <algorithm>
#include <cstring>
#include <string_view>

namespace {

constexpr int32_t kLargestBuffer = 8192;
constexpr int32_t kSmallestBuffer = 1024;
constexpr char kEndMarker = '\xFF';
constexpr uint32_t kFirstPlatformWithPostScriptEscape = 2;

int32_t PassThroughEscape()
{
    SystemVersion version;
    GetVersionExA(&version);
    return version.platformId < kFirstPlatformWithPostScriptEscape ? PASSTHROUGH : POSTSCRIPT_PASSTHROUGH;
}

// Up to the end of the last line, or all when no line ends behind the first byte.
int32_t WholeLines(const char* data, int32_t count)
{
    // In text mode WriteBytes has turned line feeds into carriage returns by now. Of ab, a return
    // and cd, the first 3 bytes go. The answer is above 0 for any count above 0, so a line longer
    // than the buffer gets through as well.
    const std::size_t lastEnd = std::string_view(data, count).rfind('\r');
    return lastEnd == std::string_view::npos || lastEnd == 0 ? count : static_cast<int32_t>(lastEnd + 1);
}

} // namespace

PrinterStreamBuf::~PrinterStreamBuf()
{
    GlobalFree(passThrough);
}

int PrinterStreamBuf::Open()
{
    const ScratchSuspension lasting; // the stream may outlive the operation that opens it
    // Tries 8192, 4096, 2048 and 1024 bytes.
    for (int32_t size = kLargestBuffer; size >= kSmallestBuffer && !buffer; size /= 2) {
        buffer = AllocateArray<char>(size);
        bufferSize = buffer ? size : 0;
    }
    if (buffer && openMode == kWriting)
        StartPutArea(0);
    return buffer ? 0 : 1;
}

void PrinterStreamBuf::UseMemory(GlobalHandle block)
{
    usesMemory = true;
    memoryHandle = block;
    memoryPosition = 0;
}

void PrinterStreamBuf::UsePrinter(DeviceContext printer)
{
    printerDC = printer;
}

// --- The buffer

// The last byte is kept free for the character that overflows.
void PrinterStreamBuf::StartPutArea(int32_t pending)
{
    setp(buffer.get(), buffer.get() + bufferSize - 1);
    // Keeps the bytes that already stand at the front.
    pbump(pending);
}

PrinterStreamBuf::int_type PrinterStreamBuf::overflow(int_type character)
{
    if (!buffer || openMode != kWriting)
        return traits_type::eof();
    auto count = static_cast<int32_t>(pptr() - pbase());
    // Goes into the byte that StartPutArea kept free; eof asks for a mere flush.
    if (!traits_type::eq_int_type(character, traits_type::eof()))
        buffer[count++] = traits_type::to_char_type(character);

    const int32_t taken = WriteBytes(buffer.get(), count, kWriting);
    // What was pending is dropped, and eof tells the stream of the failure.
    if (taken == kNoBytes) {
        StartPutArea(0);
        return traits_type::eof();
    }
    // Of 8192 bytes whose last line ends after 8000, 192 stay. When a rest is left, at least 2
    // bytes were sent, so the new put area has room.
    const int32_t rest = taken == kAllBytes ? 0 : count - taken;
    std::memmove(buffer.get(), buffer.get() + count - rest, rest);
    StartPutArea(rest);
    // A flush passes eof in; handing it back unchanged would look like a failure to sync.
    return traits_type::not_eof(character);
}

int PrinterStreamBuf::sync()
{
    if (!buffer || gptr() < egptr())
        return -1;
    return HasPendingOutput() && traits_type::eq_int_type(overflow(traits_type::eof()), traits_type::eof()) ? -1 : 0;
}

// The end marker is not handed out: 255 is a character like any other.
PrinterStreamBuf::int_type PrinterStreamBuf::underflow()
{
    if (!buffer || openMode != kReading)
        return traits_type::eof();
    char* const first = buffer.get() + 1;
    const int32_t wanted = bufferSize - 1;
    const int32_t answer = usesMemory ? WriteBytes(first, wanted, kReading) : kNoBytes;
    // A short read counts the marker too: a block of 10 bytes answers 11, so count is 10. The next
    // call answers 1, which makes 0 and ends the input.
    const int32_t count = answer == kAllBytes ? wanted : answer - 1;
    if (count <= 0)
        return traits_type::eof();
    setg(first, first, first + count);
    return traits_type::to_int_type(*first);
}

PrinterStreamBuf::pos_type PrinterStreamBuf::seekoff(off_type offset, std::ios_base::seekdir from,
                                                     std::ios_base::openmode)
{
    if (HasPendingOutput())
        return sync();
    const bool isWriting = openMode == kWriting;
    const off_type size = isWriting ? epptr() - pbase() : egptr() - eback();
    const off_type here = isWriting ? 0 : gptr() - eback();
    const off_type target = from == std::ios_base::beg   ? offset
                            : from == std::ios_base::cur ? here + offset
                                                         : size - offset;
    // Positions count from the start of the buffer, not of the block: 30 bytes into a get area of
    // 100, moving on by 20 gives 50.
    if (target < 0 || target > size)
        return off_type(-1);
    if (isWriting)
        pbump(static_cast<int>(target));
    else
        setg(eback(), eback() + target, egptr());
    return target;
}

// --- Transfers

int32_t PrinterStreamBuf::WriteBytes(char* data, int32_t count, OpenMode operation)
{
    // Having nothing to do must not answer 0, which is kNoBytes and means failure.
    if (!data || count == 0)
        return kAllBytes;
    // Changes the caller's bytes in place, and has to come before SendToPrinter looks for line
    // ends.
    if (textMode && operation == kWriting)
        std::replace(data, data + count, '\n', '\r');
    if (printerDC)
        return operation == kWriting ? SendToPrinter(data, count) : kNoBytes;
    if (usesMemory)
        return operation == kWriting ? AppendToMemory(data, count) : ReadFromMemory(data, count);
    // Without a target, output counts as written and is dropped.
    return kAllBytes;
}

int32_t PrinterStreamBuf::SendToPrinter(const char* data, int32_t count)
{
    // Fits 16 bits, as bufferSize is at most 8192.
    const auto sent = static_cast<uint16_t>(WholeLines(data, std::min(count, bufferSize)));
    // Made at first use and kept for later calls, hence the room for a full buffer.
    if (!passThrough)
        passThrough = GlobalAlloc(0, sizeof sent + bufferSize);
    char* const block = static_cast<char*>(GlobalLock(passThrough));
    if (!block)
        return kNoBytes;
    std::memcpy(block, &sent, sizeof sent);
    std::memcpy(block + sizeof sent, data, sent);
    const bool isTaken = Escape(printerDC, PassThroughEscape(), sent, block, nullptr) > 0;
    GlobalUnlock(passThrough);
    if (!isTaken)
        return kNoBytes;
    // A bare count tells overflow to keep the rest.
    return sent == count ? kAllBytes : sent;
}

// After a failure the block is forgotten: what followed would stand in the wrong place.
int32_t PrinterStreamBuf::AppendToMemory(const char* data, int32_t count)
{
    // Asks for just what has been written: a first write of 100 bytes cuts a block of 5000 to 100,
    // and a second of 50 makes it 150.
    memoryHandle = GlobalReAlloc(memoryHandle, memoryPosition + count, GMEM_MOVEABLE);
    char* const block = static_cast<char*>(GlobalLock(memoryHandle));
    if (!block)
        return kNoBytes;
    std::memcpy(block + memoryPosition, data, count);
    GlobalUnlock(memoryHandle);
    memoryPosition += count;
    return kAllBytes;
}

int32_t PrinterStreamBuf::ReadFromMemory(char* data, int32_t count)
{
    const char* const block = static_cast<const char*>(GlobalLock(memoryHandle));
    if (!block)
        return kNoBytes;
    const std::size_t size = GlobalSize(memoryHandle);
    // Had the block shrunk since the last read, the unsigned subtraction below would wrap around
    // without this.
    memoryPosition = std::min(memoryPosition, size);
    const auto copied = static_cast<int32_t>(std::min<std::size_t>(count, size - memoryPosition));
    std::memcpy(data, block + memoryPosition, copied);
    GlobalUnlock(memoryHandle);
    memoryPosition += copied;
    if (copied == count)
        return kAllBytes;
    // Fewer bytes than asked for were copied, so the marker still fits.
    data[copied] = kEndMarker;
    return copied + 1;
}
