#include "Platform/Kernel/Files/Drafts.h"

#include "Platform/Kernel/Files/Files.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Kernel/Files/UserFolders.h"
#include "Platform/Kernel/LastError.h"

#include <cerrno>

// The cache is on the disk; the other is there also for those who have no home.
static std::vector<std::string> OwnFolders()
{
    std::vector<std::string> folders;
    for (const std::string& real : {UserCacheFolder(), UserRuntimeFolder()})
        if (!real.empty())
            folders.push_back(ProgramPath(real) + '\\');
    return folders;
}

static constexpr char kBackupMark[] = ".$$$"; // and a number, where there is one already

static std::string BackupPath(const std::string& path, int number)
{
    return path + kBackupMark + (number == 0 ? "" : std::to_string(number));
}

static int BackupCount(const std::string& path)
{
    int count = 0;
    while (GetFileAttributesA(BackupPath(path, count).c_str()) != kNoFileAttributes)
        ++count;
    return count;
}

std::string FreeBackupPath(const std::string& path)
{
    return BackupPath(path, BackupCount(path));
}

std::string LastBackupPath(const std::string& path)
{
    const int count = BackupCount(path);
    return count == 0 ? "" : BackupPath(path, count - 1);
}

std::string KeepCopy(const std::string& path)
{
    for (const std::string& folder : OwnFolders()) {
        // The mark stands for a whole copy: should the program end here, nobody takes half of one for the old file.
        const std::string unfinished = folder + "Copy";
        const std::string copy = FreeBackupPath(folder + NamePart(path));
        RemovePath(unfinished.c_str());
        if (CreateFileLike(unfinished.c_str(), path.c_str()) && CopyContent(path.c_str(), unfinished.c_str()) &&
            MoveFileA(unfinished.c_str(), copy.c_str()))
            return copy;
        RemovePath(unfinished.c_str());
    }
    return {};
}

std::vector<LeftCopy> LeftCopies()
{
    std::vector<LeftCopy> copies;
    for (const std::string& folder : OwnFolders()) {
        FoundFile file;
        const FindHandle search = FindFirstFileA((folder + '*' + kBackupMark + '*').c_str(), &file);
        for (bool isFound = search; isFound; isFound = FindNextFileA(search, &file)) {
            const std::string name = file.name;
            copies.push_back({folder + name, name.substr(0, name.rfind(kBackupMark))});
        }
        FindClose(search);
    }
    return copies;
}

static bool MakeEmpty(const std::string& path)
{
    const FileHandle made = CreateFileA(path.c_str(), GENERIC_WRITE, 0, CREATE_ALWAYS, 0);
    return made && CloseHandle(made);
}

std::string MakeDraft(const std::string& target, const std::string& name)
{
    const std::string beside = FolderPart(target) + name;
    const uint32_t attributes = GetFileAttributesA(target.c_str());
    // A read-only target is no model: it will be refused, and nobody could write over what is left then.
    const bool mayBeWritten = attributes != kNoFileAttributes && !(attributes & FILE_ATTRIBUTE_READONLY);
    if (mayBeWritten) {
        RemovePath(beside.c_str());
        CreateFileLike(beside.c_str(), target.c_str());
    }
    if (MakeEmpty(beside))
        return beside;
    const uint32_t reason = GetLastError();
    if (mayBeWritten)
        for (const std::string& folder : OwnFolders())
            if (MakeEmpty(folder + name))
                return folder + name;
    SetLastError(reason);
    return {};
}

// Nothing new can be made in the folder, or what is there belongs to somebody else who lets others write it.
static bool WriteInPlace(const std::string& draft, const std::string& target)
{
    const std::string kept = KeepCopy(target);
    if (kept.empty())
        return false;
    const bool isWritten = CopyContent(draft.c_str(), target.c_str());
    const uint32_t reason = GetLastError();
    if (isWritten || CopyContent(kept.c_str(), target.c_str()))
        RemovePath(kept.c_str());
    if (isWritten)
        RemovePath(draft.c_str());
    SetLastError(reason);
    return isWritten;
}

bool ReplaceByDraft(const std::string& draft, const std::string& target)
{
    // Renaming asks nothing of the file that it replaces; opening does.
    const bool isThere = CloseHandle(CreateFileA(target.c_str(), GENERIC_WRITE, 0, OPEN_EXISTING, 0));
    if (!isThere && GetLastError() != ENOENT)
        return false;
    if (ReplaceFileA(draft.c_str(), target.c_str()))
        return true;
    const uint32_t reason = GetLastError();
    return isThere && (reason == EXDEV || reason == EACCES || reason == EPERM) && WriteInPlace(draft, target);
}
