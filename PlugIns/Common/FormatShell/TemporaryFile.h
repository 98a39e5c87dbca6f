#pragma once

#include "PlugIns/Common/FormatShell/FormatFileStream.h"

#include <string_view>

// What an export writes, beside its target. Unless it gets complete it is deleted, and the target stays as it was.
class TemporaryFile {
public:
    explicit TemporaryFile(const KVFileSpec& target) : target(target), stream(target) {}
    ~TemporaryFile();

    KVErr Create(std::string_view name); // over an older one of that name
    FormatStream& Stream() { return stream; }

    // In one step. A target that is read-only or open is refused; the complete file then stays under its own name.
    KVErr ReplaceTarget();

private:
    KVFileSpec target;
    FormatFileStream stream;
    bool isIncomplete = false;
};
