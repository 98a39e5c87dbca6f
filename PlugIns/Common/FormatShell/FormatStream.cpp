/*
 * Reads a whole record or fails: the 64-bit position is checked before it is cut to SetPosition's
 * 32 bits, and a Read that comes back short becomes kFormatUnreadable.
 */
#include "PlugIns/Common/FormatShell/FormatStream.h"

#include "Platform/Kernel/Files/Files.h"
#include "PlugIns/Common/FormatShell/FormatErrors.h"

KVErr FormatStream::ReadAt(uint64_t position, std::span<uint8_t> bytes)
{
    if (position >= kNoFilePosition)
        return bytes.empty() ? kKVNoError : kFormatUnreadable;
    if (const KVErr error = SetPosition(static_cast<uint32_t>(position)))
        return error;
    auto count = static_cast<uint32_t>(bytes.size());
    if (const KVErr error = Read(count, bytes.data()))
        return error;
    return count == bytes.size() ? kKVNoError : kFormatUnreadable;
}
