#pragma once

#include "Platform/Kernel/Files/Files.h"
#include "PlugIns/Common/FormatShell/FormatStream.h"

// A file that nobody else can open while this stream has it.
class FormatFileStream final : public FormatStream {
public:
    explicit FormatFileStream(const KVFileSpec& spec) : spec(spec) {}
    FormatFileStream(const FormatFileStream&) = delete;
    FormatFileStream& operator=(const FormatFileStream&) = delete;
    ~FormatFileStream() override { Close(); }

    // All three do nothing where it is so already.
    KVErr Open(uint32_t access, uint32_t flags) { return Create(access, OPEN_EXISTING, flags); }
    KVErr Create(uint32_t access, uint32_t disposition, uint32_t flags);
    KVErr Close();

    KVErr GetSize(uint32_t& size) override;
    KVErr SetPosition(uint32_t position) override;
    KVErr Read(uint32_t& count, void* buffer) override;
    KVErr Write(std::span<const uint8_t> bytes) override;

    KVFileSpec spec;

private:
    FileHandle file = nullptr;
};

KVErr SystemErrorUnless(bool succeeded);
