#pragma once

#include "PlugIns/Interface/ZVTypes.h"
#include "PlugIns/Metafile/Library/Metafile.h"

// The library's files on the host's streams. Failures are thrown.
struct MetafileStream {
    static MetafileHandle OpenForReading(ZVStream* input);
    static MetafileHandle OpenForWriting(ZVStream* output);

    // The library's stream procedures; the user's argument and the handle are the host's stream.
    static int32_t Open(MetafileEncoding encoding, void* stream, void** handle);
    static int32_t Read(void* stream, uint32_t length, void* buffer);
    static int32_t Write(void* stream, uint32_t length, const void* buffer);
    static int32_t Tell(void* stream, MetafileUns64* position);
    static int32_t Seek(void* stream, uint32_t high, uint32_t low);
    static int32_t Close(void*) { return 0; } // the host does that

    static int32_t Flush(ZVStream* output);
};
