#include "PlugIns/Common/FormatShell/TemporaryFile.h"

#include "Platform/Kernel/Files/Paths.h"
#include "PlugIns/Common/FormatShell/FormatErrors.h"

#include <cerrno>

static KVErr FormatMakeTempFile(FormatFileStream& stream, const std::string& target, std::string_view name)
{
    const std::size_t backslash = target.rfind('\\');
    if (backslash == std::string::npos)
        return kFormatNoFolder;
    const std::string path = target.substr(0, backslash + 1).append(name);
    if (path.size() >= sizeof stream.spec.path)
        return ENAMETOOLONG;
    path.copy(stream.spec.path, path.size());

    // A read-only target is no model: it will be refused, and nobody could write over what is left then.
    const uint32_t attributes = GetFileAttributesA(target.c_str());
    if (attributes != kNoFileAttributes && !(attributes & FILE_ATTRIBUTE_READONLY)) {
        stream.Delete();
        CreateFileLike(path.c_str(), target.c_str());
    }
    return stream.Create(GENERIC_READ | GENERIC_WRITE, CREATE_ALWAYS, FILE_FLAG_RANDOM_ACCESS);
}

// Renaming asks nothing of the file that it replaces; opening does.
static KVErr FormatReplaceFile(const char* temporary, const char* target)
{
    const FileHandle old = CreateFileA(target, GENERIC_WRITE, 0, OPEN_EXISTING, 0);
    if (const KVErr refusal = SystemErrorUnless(old && CloseHandle(old)); refusal && refusal != ENOENT)
        return refusal;
    return SystemErrorUnless(ReplaceFileA(temporary, target));
}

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
    const KVErr error = FormatMakeTempFile(stream, target, name);
    isIncomplete = !error;
    return error;
}

KVErr TemporaryFile::ReplaceTarget()
{
    if (const KVErr error = stream.Close())
        return error;
    isIncomplete = false;
    return FormatReplaceFile(stream.spec.path, target.c_str());
}
