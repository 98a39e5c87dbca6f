/*
 * Names a file by path and name, compares it with others, and keeps it as four lines of text.
 * SetName and SetFullPath make a spec valid, and two specs match only when both are. RememberState
 * stores the state that IsGone and IsAnothersWork later hold against a fresh one, so their answers
 * are only as good as its last call.
 */
#include "App/IO/Streams/FileSpec.h"

#include "App/IO/Streams/BufferedStreams.h"
#include "Platform/Kernel/Files/Paths.h"

#include <cstdlib>

constexpr char kMarker = 'W';
// Stands for an empty line, which NextLine would skip, so that the four lines stay in step.
constexpr std::string_view kNothing = "~";

FileSpec::FileSpec(const char* path)
{
    SetFullPath(path);
    SetName(NamePart(path));
}

bool FileSpec::Equals(const FileSpec& other) const
{
    return isValid && other.isValid && volume == other.volume && directoryId == other.directoryId &&
           name == other.name && fullPath == other.fullPath;
}

bool FileSpec::IsSameFileAs(const FileSpec& other) const
{
    return isValid && other.isValid && IsSameFile(FileSystemName(), other.FileSystemName());
}

void FileSpec::SetName(const std::string& text)
{
    name = text;
    isValid = true;
}

void FileSpec::SetFullPath(const std::string& text)
{
    fullPath = text;
    isValid = true;
}

static FileState StateOfFile(const FileSpec& file)
{
    return file.isValid ? StateOf(RealPath(file.FileSystemName())) : FileState();
}

void FileSpec::RememberState()
{
    knownState = StateOfFile(*this);
}

bool FileSpec::IsGone() const
{
    return knownState.exists && !StateOfFile(*this).exists;
}

bool FileSpec::IsAnothersWork() const
{
    // A file that is absent now is left to IsGone.
    const FileState state = StateOfFile(*this);
    return state.exists && state != knownState;
}

// --- As text

void FileSpec::WriteText(std::ostream& stream) const
{
    // A directoryId of 4294967295 is written as -1, and the cast in ReadText brings it back. Where
    // long has 32 bits, strtol would cut the unsigned text to 2147483647.
    stream << kMarker << '\n' << kNothing << '\n' << std::to_string(static_cast<int32_t>(directoryId)) << '\n';
    stream << (fullPath.empty() ? kNothing : fullPath) << '\n';
}

// The next line that holds something.
static std::string NextLine(std::istream& stream)
{
    std::string line;
    // At the end of the stream the line stays empty, so missing lines need no test of their own.
    std::getline(stream >> std::ws, line);
    if (line.ends_with('\r'))
        line.pop_back();
    return line;
}

void FileSpec::ReadText(std::istream& stream)
{
    const bool isMarked = NextLine(stream).starts_with(kMarker);
    NextLine(stream);
    directoryId = static_cast<uint32_t>(std::strtol(NextLine(stream).c_str(), nullptr, 10));
    const std::string path = NextLine(stream);
    SetFullPath(path == kNothing ? "" : path);
    SetName(NamePart(fullPath));
    // Comes last, since both setters have just set isValid.
    isValid = isMarked && !fullPath.empty();
}

// --- Streams on memory

template<class Stream>
static std::unique_ptr<Stream> OpenOnMemory(PrinterStreamBuf::OpenMode mode, GlobalHandle block)
{
    auto buffer = std::make_unique<PrinterStreamBuf>(mode);
    if (buffer->Open())
        return nullptr;
    // The stream will own the buffer, but not the block.
    buffer->UseMemory(block);
    return std::make_unique<Stream>(std::move(buffer));
}

std::unique_ptr<std::istream> FileSpec::OpenInputStream(GlobalHandle block)
{
    return OpenOnMemory<BufferedInputStream>(PrinterStreamBuf::kReading, block);
}

std::unique_ptr<std::ostream> FileSpec::OpenOutputStream(GlobalHandle block)
{
    return OpenOnMemory<BufferedOutputStream>(PrinterStreamBuf::kWriting, block);
}
