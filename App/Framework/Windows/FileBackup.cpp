#include "App/Framework/Windows/FileBackup.h"

#include "Platform/Kernel/Files.h"
#include "Platform/Kernel/Paths.h"

// A backup that an earlier crash has left may be all that there is of somebody's work.
static std::string FreeBackupPath(const std::string& path)
{
    std::string name = path + ".$$$";
    for (int number = 1; GetFileAttributesA(name.c_str()) != kNoFileAttributes; ++number)
        name = path + ".$$$" + std::to_string(number);
    return name;
}

FileBackup::FileBackup(const char* filePath) : path(FinalPath(filePath))
{
    const uint32_t attributes = GetFileAttributesA(path.c_str());
    if (attributes == kNoFileAttributes || (attributes & (FILE_ATTRIBUTE_DIRECTORY | FILE_ATTRIBUTE_READONLY)))
        return;
    backupPath = FreeBackupPath(path);
    if (RenamePath(path.c_str(), backupPath.c_str()) != 0)
        backupPath.clear();
    else
        CreateFileLike(path.c_str(), backupPath.c_str()); // should it fail, the writer makes the file or tells why not
}

FileBackup::~FileBackup()
{
    if (!backupPath.empty())
        ReplaceFileA(backupPath.c_str(), path.c_str());
}

bool FileBackup::Commit()
{
    if (backupPath.empty())
        return true;
    if (!FlushPath(path.c_str()))
        return false;
    RemovePath(backupPath.c_str());
    backupPath.clear();
    return true;
}
