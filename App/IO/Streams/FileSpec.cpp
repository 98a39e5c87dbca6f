#include "App/IO/Streams/FileSpec.h"

#include "App/IO/Streams/BufferedStreams.h"

#include <cstdlib>
#include <cstring>
#include <string>

constexpr char kMarker = 'W';
constexpr std::string_view kNothing = "~";

static const char* LastComponent(const char* path)
{
    const char* const backslash = std::strrchr(path, '\\');
    return backslash ? backslash + 1 : path;
}

FileSpec::FileSpec(const char* path)
{
    if (SetFullPath(path))
        SetName(LastComponent(path));
}

bool FileSpec::Equals(const FileSpec& other) const
{
    return isValid && other.isValid && volume == other.volume && directoryId == other.directoryId &&
           std::strcmp(name, other.name) == 0 && std::strcmp(fullPath, other.fullPath) == 0;
}

int32_t FileSpec::SetName(const char* text)
{
    return Store(name, text);
}

int32_t FileSpec::SetFullPath(const char* text)
{
    return Store(fullPath, text);
}

int32_t FileSpec::Store(char* field, const char* text)
{
    const std::size_t length = std::strlen(text);
    isValid = length <= kLongestPath;
    if (!isValid) {
        *name = *fullPath = '\0';
        return 0;
    }
    std::memmove(field, text, length + 1);
    return static_cast<int32_t>(length + 1);
}

// --- As text

void FileSpec::WriteText(std::ostream& stream) const
{
    stream << kMarker << '\n' << kNothing << '\n' << std::to_string(static_cast<int32_t>(directoryId)) << '\n';
    stream << (*fullPath ? fullPath : kNothing) << '\n';
}

// The next line that holds something.
static std::string NextLine(std::istream& stream)
{
    std::string line;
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
    SetFullPath(path == kNothing ? "" : path.c_str());
    SetName(LastComponent(fullPath));
    isValid = isMarked && *fullPath;
}

// --- Streams on memory

template<class Stream>
static std::unique_ptr<Stream> OpenOnMemory(PrinterStreamBuf::OpenMode mode, GlobalHandle block)
{
    auto buffer = std::make_unique<PrinterStreamBuf>(mode);
    if (buffer->Open())
        return nullptr;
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
