/*
 * Carries out the stream's operations on a system file and turns each failure into the system's
 * own error code. The handle is null while nothing is open, and Create and Close go by that.
 */
#include "PlugIns/Common/FormatShell/FormatFileStream.h"

#include "Platform/Kernel/LastError.h"

#include <utility>

KVErr SystemErrorUnless(bool succeeded)
{
    // The error must be fetched before another system call can replace it.
    return succeeded ? kKVNoError : static_cast<KVErr>(GetLastError());
}

KVErr FormatFileStream::Create(uint32_t access, uint32_t disposition, uint32_t flags)
{
    if (!file)
        file = CreateFileA(spec.path, access, 0, disposition, flags);
    return SystemErrorUnless(file);
}

KVErr FormatFileStream::Close()
{
    // The handle is cleared even if closing fails, so the destructor doesn't close it again.
    return SystemErrorUnless(!file || CloseHandle(std::exchange(file, nullptr)));
}

KVErr FormatFileStream::GetSize(uint32_t& size)
{
    size = GetFileSize(file);
    return SystemErrorUnless(size != kNoFilePosition);
}

KVErr FormatFileStream::SetPosition(uint32_t position)
{
    return SystemErrorUnless(SetFilePointer(file, static_cast<int32_t>(position), FILE_BEGIN) != kNoFilePosition);
}

KVErr FormatFileStream::Read(uint32_t& count, void* buffer)
{
    // `count` is what is wanted and then what was read. At the end of the file fewer bytes are no
    // error, so callers must compare.
    return SystemErrorUnless(ReadFile(file, buffer, count, &count));
}

KVErr FormatFileStream::Write(std::span<const uint8_t> bytes)
{
    uint32_t written;
    return SystemErrorUnless(WriteFile(file, bytes.data(), static_cast<uint32_t>(bytes.size()), &written));
}
