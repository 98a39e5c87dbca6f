/*
 * Lets an export write into a draft and exchanges it for the target only on request. Create opens
 * the draft, the caller writes through Stream, and ReplaceTarget closes it before the exchange.
 */
#include "PlugIns/Common/FormatShell/TemporaryFile.h"

#include "Platform/Kernel/Files/Drafts.h"
#include "Platform/Kernel/Files/Paths.h"
#include "PlugIns/Common/FormatShell/FormatErrors.h"

#include <cerrno>

TemporaryFile::TemporaryFile(const KVFileSpec& target) : target(FinalPath(target.path))
{
}

TemporaryFile::~TemporaryFile()
{
    if (isIncomplete)
        stream.Delete();
}

KVErr TemporaryFile::Create(std::string_view name)
{
    if (target.find('\\') == std::string::npos)
        return kFormatNoFolder;
    const std::string path = MakeDraft(target, std::string(name));
    if (path.empty())
        return SystemErrorUnless(false);
    if (path.size() >= sizeof stream.spec.path) {
        // Removed here because isIncomplete is still false, so the destructor would leave it.
        RemovePath(path.c_str());
        return ENAMETOOLONG;
    }
    path.copy(stream.spec.path, path.size());
    // Set before Open, so that a draft which can't be opened is deleted too.
    isIncomplete = true;
    return stream.Open(GENERIC_READ | GENERIC_WRITE, FILE_FLAG_RANDOM_ACCESS);
}

KVErr TemporaryFile::ReplaceTarget()
{
    if (const KVErr error = stream.Close())
        return error;
    isIncomplete = false;
    return SystemErrorUnless(ReplaceByDraft(stream.spec.path, target));
}
