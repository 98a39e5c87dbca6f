#include "App/Document/Files/OutputFile.h"

#include "Platform/Kernel/Files.h"

// A file that could not be set aside is not to be overwritten.
OutputFile::OutputFile(const FileSpec& file) : path(file.FileSystemName()), backup(path.c_str())
{
    if (backup.IsMade())
        isClaimed = true;
    else if (const FileHandle made = CreateFileA(path.c_str(), GENERIC_WRITE, 0, CREATE_NEW, 0))
        isClaimed = CloseHandle(made);
}

OutputFile::~OutputFile()
{
    if (isClaimed && !backup.IsMade())
        RemovePath(path.c_str());
}

bool OutputFile::Commit()
{
    if (!isClaimed || !FlushPath(path.c_str()) || !backup.Commit())
        return false;
    isClaimed = false;
    return true;
}
