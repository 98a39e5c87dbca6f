#pragma once

#include <cstdint>

// What was met while artwork was read.
enum ReadingStatus : uint32_t {
    kReadSkippedPlacedFiles = 0x1,
    kReadPatterns = 0x2,
    kReadWideStrokes = 0x100,
    kReadNoPostScript = 0x200,
    kReadEpsWithoutPostScript = 0x400,
    kReadGradients = 0x800,    // they became pictures
    kReadDashes = 0x1000,      // longer patterns than a stroke holds
    kReadCutShort = 0x2000,    // the input ended inside a section or an object, or could not be read
    kReadOutOfMemory = 0x4000, // something is missing for that reason; inside a FailureTrap it is raised instead
    kReadForeign = 0x8000,     // the words are another program's, and what looked like art was none
    kReadPartlyForeign = 0x10000,
};
