#include "PlugIns/Common/FormatShell/FormatStream.h"

#include "Platform/Kernel/Files/Files.h"
#include "PlugIns/Common/FormatShell/FormatErrors.h"

#include <algorithm>

KVErr FormatStream::ReadUpTo(uint64_t position, std::span<uint8_t> bytes, uint32_t& count)
{
    count = 0;
    if (position >= kNoFilePosition)
        return kKVNoError;
    if (const KVErr error = SetPosition(static_cast<uint32_t>(position)))
        return error;
    count = static_cast<uint32_t>(bytes.size());
    return Read(count, bytes.data());
}

KVErr FormatStream::ReadAt(uint64_t position, std::span<uint8_t> bytes)
{
    uint32_t count;
    if (const KVErr error = ReadUpTo(position, bytes, count))
        return error;
    return count == bytes.size() ? kKVNoError : kFormatUnreadable;
}

KVErr FormatStream::ReadPaddedAt(uint64_t position, std::span<uint8_t> bytes)
{
    uint32_t count;
    const KVErr error = ReadUpTo(position, bytes, count);
    std::ranges::fill(bytes.subspan(count), 0);
    return error;
}
