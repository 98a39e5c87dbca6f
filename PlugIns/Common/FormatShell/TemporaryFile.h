#pragma once

#include "PlugIns/Common/FormatShell/FormatFileStream.h"

#include <string>

// What an export writes, as a draft (Drafts.h). Unless it gets complete it is deleted, and the target stays as it was.
class TemporaryFile {
public:
    explicit TemporaryFile(const KVFileSpec& target);
    ~TemporaryFile();

    KVErr Create(std::string_view name); // over an older one of that name
    FormatStream& Stream() { return stream; }

    // A target that is read-only or open is refused; the complete file then stays under its own name.
    KVErr ReplaceTarget();

private:
    const std::string target; // behind all links
    FormatFileStream stream{KVFileSpec()};
    bool isIncomplete = false;
};
