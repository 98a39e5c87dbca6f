/*
 * Writes a file with a way back. The constructor claims the path, Commit makes the new content
 * final, and the destructor undoes whatever is still claimed. A claim with an empty backupPath
 * means that there was no file before.
 */
#include "App/IO/Streams/OutputFile.h"

#include "App/IO/Streams/FileStreams.h"
#include "App/System/Failure.h"
#include "Platform/Kernel/Files/Drafts.h"
#include "Platform/Kernel/Files/Paths.h"

OutputFile::OutputFile(const FileSpec& file) : file(file), path(FinalPath(file.FileSystemName()))
{
    const uint32_t attributes = GetFileAttributesA(path.c_str());
    // Attributes can be unreadable for other reasons too; CREATE_NEW then still refuses to touch
    // an existing file.
    if (attributes == kNoFileAttributes)
        isClaimed = MakeEmptyFile();
    else if (!(attributes & (FILE_ATTRIBUTE_DIRECTORY | FILE_ATTRIBUTE_READONLY)))
        isClaimed = SetOldFileAside();
}

OutputFile::~OutputFile()
{
    // The backup is removed here only once the copy has succeeded, so it remains when both ways
    // fail.
    if (isClaimed && backupPath.empty())
        DeleteFileSpecFile(file);
    else if (isClaimed && !ReplaceFileA(backupPath.c_str(), path.c_str()) &&
             CopyContent(backupPath.c_str(), path.c_str()))
        RemovePath(backupPath.c_str());
}

bool OutputFile::MakeEmptyFile()
{
    const FileHandle made = CreateFileA(path.c_str(), GENERIC_WRITE, 0, CREATE_NEW, 0);
    // Closed at once, since the share mode 0 would keep the writer out.
    return made && CloseHandle(made);
}

bool OutputFile::SetOldFileAside()
{
    backupPath = FreeBackupPath(path);
    if (RenamePath(path.c_str(), backupPath.c_str()) != 0)
        return CopyOldFile();
    CreateFileLike(path.c_str(), backupPath.c_str()); // should it fail, the writer makes the file or tells why not
    return true;
}

bool OutputFile::CopyOldFile()
{
    const FileHandle old = CreateFileA(path.c_str(), GENERIC_WRITE, 0, OPEN_EXISTING, 0); // nobody else has it open
    // Replaces the name that the rename could not use. When it ends up empty, nothing is claimed
    // and the destructor leaves the file alone.
    backupPath = CloseHandle(old) ? KeepCopy(path) : "";
    return !backupPath.empty();
}

bool OutputFile::Commit()
{
    // The new content has to be on the disk before the backup goes. If that fails, the claim stays
    // and the destructor rolls back.
    if (!isClaimed || !FlushPath(path.c_str()))
        return false;
    if (!backupPath.empty())
        RemovePath(backupPath.c_str());
    isClaimed = false;
    return true;
}

int WriteWholeFile(const FileSpec& file, const std::function<int()>& write)
{
    OutputFile output(file);
    if (!output.IsWritable())
        return kFailNotWritable;
    const int failure = write();
    // A failed write skips Commit, and the old file is back before the caller gets the answer.
    return failure != kFailNone || output.Commit() ? failure : static_cast<int>(kFailDiskFull);
}
