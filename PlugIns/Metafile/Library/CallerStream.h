#pragma once

#include "PlugIns/Metafile/Library/MetafileStreamProcs.h"

#include <span>
#include <string_view>

// The caller's stream, open for as long as this exists. What answers no code throws it.
class CallerStream {
public:
    CallerStream(void* user, const MetafileStreamProcs& procs, MetafileEncoding encoding);
    CallerStream(const CallerStream&) = delete;
    CallerStream& operator=(const CallerStream&) = delete;
    ~CallerStream() { Close(); }

    int32_t TryRead(std::span<char> buffer);
    void Read(std::string& bytes, uint32_t length); // the length may be any that a file claims
    std::string ReadToEnd();
    void Write(std::string_view bytes);
    uint64_t Tell();
    void Seek(uint64_t position);
    int32_t Close();

private:
    const MetafileStreamProcs procs;
    void* handle = nullptr;
    bool isOpen = true;
};
