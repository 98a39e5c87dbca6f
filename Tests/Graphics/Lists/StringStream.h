/*
 * Keeps a stream's bytes in a string and moves one position along with reads and writes; room sets
 * the size at which writing stops.
 */
#pragma once

#include "Graphics/Lists/PVXStream.h"

#include <algorithm>
#include <string>

// A client's stream whose bytes can be looked at, and which can be full.
class StringStream : public PVXStream {
public:
    StringStream() : PVXStream{Proc, nullptr} {}

    std::string bytes;
    size_t room = SIZE_MAX;

private:
    static void Proc(PVXStream* stream, uint32_t operation, void* buffer, int32_t* length)
    {
        StringStream& self = *static_cast<StringStream*>(stream);
        size_t count = 0;
        if (operation == kPVXStreamSeek) {
            self.position = size_t(*length);
        } else if (operation == kPVXStreamTell) {
            *length = int32_t(self.position);
        } else if (operation == kPVXStreamRead) {
            count = self.bytes.copy(static_cast<char*>(buffer), size_t(*length), self.position);
            *length = int32_t(count);
        } else {
            // A full stream takes what still fits and reports the smaller count in length. Room
            // must not lie below the position, or the unsigned difference wraps.
            count = std::min(size_t(*length), self.room - self.position);
            // Overwrites bytes already there and appends what goes beyond the end.
            self.bytes.replace(self.position, count, static_cast<const char*>(buffer), count);
            *length = int32_t(count);
        }
        self.position += count;
    }

    size_t position = 0;
};
