/*
 * Opens the file behind a FileSpec for reading, and replaces its content through a FileDraft,
 * which takes the file's place only after the writer has succeeded.
 */
#include "App/IO/Streams/FileStreams.h"

#include "App/System/Failure.h"

std::unique_ptr<std::istream> OpenFileStream(const FileSpec& file, FileStreamMode mode)
{
    auto stream = NewFileInputStream(file.FileSystemName(), mode);
    // An empty file gets only its eofbit from this, not a failure, so FileSpecExists still finds
    // it.
    if (*stream)
        stream->peek(); // a folder can be opened, but not read
    return stream;
}

bool FileSpecExists(const FileSpec& file)
{
    return !OpenFileStream(file, kBinaryStream)->fail();
}

FileStreamMode ModeOfType(FourCharCode type)
{
    return type == kFileTypeEps || type == kFileType3DMF ? kBinaryStream : kTextStream;
}

int WriteWholeFile(const FileSpec& file, const std::function<int(FileDraft& draft)>& write, FileState* known)
{
    FileDraft draft(file.FileSystemName());
    if (draft.Failure())
        return kFailNotWritable;
    if (const int failure = write(draft))
        return failure;
    const bool isWritten = draft.TakePlace();
    // After a failure this moves on only if it matched the file before; otherwise somebody else's
    // change would go unnoticed.
    if (known && (isWritten || *known == draft.Before()))
        *known = draft.After();
    return isWritten ? kFailNone : kFailDiskFull;
}
