#include "App/IO/Streams/FileStreams.h"

std::unique_ptr<std::istream> OpenFileStream(const FileSpec& file, FileStreamMode mode)
{
    auto stream = NewFileInputStream(file.FileSystemName(), mode);
    if (*stream)
        stream->peek(); // a folder can be opened, but not read
    return stream;
}

std::unique_ptr<std::ostream> OpenOutputStream(const FileSpec& file, FourCharCode type)
{
    const bool isBinary = type == kFileTypeEps || type == kFileType3DMF;
    return NewFileOutputStream(file.FileSystemName(), isBinary ? kBinaryStream : kTextStream);
}

int DeleteFileSpecFile(const FileSpec& file)
{
    return RemovePath(file.FileSystemName());
}

bool FileSpecExists(const FileSpec& file)
{
    return !OpenFileStream(file, kBinaryStream)->fail();
}
