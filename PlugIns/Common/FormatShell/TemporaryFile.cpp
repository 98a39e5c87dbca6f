#include "PlugIns/Common/FormatShell/TemporaryFile.h"

#include "PlugIns/Common/FormatShell/FormatErrors.h"

#include <cerrno>

TemporaryFile::~TemporaryFile()
{
    if (isIncomplete)
        stream.Delete();
}

KVErr TemporaryFile::Create(std::string_view name)
{
    const std::size_t backslash = std::string_view(target.path).rfind('\\');
    if (backslash == std::string_view::npos)
        return kFormatNoFolder;
    if (backslash + 1 + name.size() >= sizeof target.path)
        return ENAMETOOLONG;
    char* const place = stream.spec.path + backslash + 1;
    place[name.copy(place, name.size())] = '\0';

    const KVErr error = stream.Create(GENERIC_READ | GENERIC_WRITE, CREATE_ALWAYS, FILE_FLAG_RANDOM_ACCESS);
    isIncomplete = !error;
    return error;
}

KVErr TemporaryFile::ReplaceTarget()
{
    if (const KVErr error = stream.Close())
        return error;
    isIncomplete = false;
    // Renaming asks nothing of the file that it replaces; opening does.
    if (const KVErr refusal = FormatFileStream(target).Open(GENERIC_WRITE, 0); refusal && refusal != ENOENT)
        return refusal;
    return SystemErrorUnless(ReplaceFileA(stream.spec.path, target.path));
}
