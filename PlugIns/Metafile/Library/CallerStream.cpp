/*
 * Wraps the caller's stream procedures as one open stream and throws the codes they answer, save
 * in TryRead and Close, which hand the code back. Data moves in bounded steps. The destructor
 * closes the stream unless Close has done so.
 */
#include "PlugIns/Metafile/Library/CallerStream.h"

#include <utility>

constexpr std::size_t kLongestStep = 1 << 20; // bytes for which room is made before they are known to exist

CallerStream::CallerStream(void* user, const MetafileStreamProcs& procs, MetafileEncoding encoding) : procs(procs)
{
    // A failure here leaves no finished object, so the destructor does not run and Close is not
    // called.
    MetafileCheck(procs.Open(encoding, user, &handle));
}

int32_t CallerStream::TryRead(std::span<char> buffer)
{
    return procs.Read(handle, static_cast<uint32_t>(buffer.size()), buffer.data());
}

void CallerStream::Read(std::string& bytes, uint32_t length)
{
    // A length of 4 GB claimed by a short file fails after at most one step of memory beyond its
    // end.
    for (bytes.clear(); bytes.size() < length;) {
        const std::size_t before = bytes.size();
        bytes.resize(std::min<std::size_t>(length, before + kLongestStep));
        MetafileCheck(TryRead(std::span(bytes).subspan(before)));
    }
}

// A stream does not tell its length, so the steps are halved until they fit.
std::string CallerStream::ReadToEnd()
{
    constexpr std::size_t kFirstStep = 1 << 16;
    const uint64_t start = Tell();
    std::string bytes;
    for (std::size_t step = kFirstStep; step > 0;) {
        const std::size_t before = bytes.size();
        bytes.resize(before + step);
        // The failed read may have moved the stream, so it goes back before the shorter try. A
        // last 100 bytes come as 64, 32 and 4.
        if (const int32_t error = TryRead(std::span(bytes).subspan(before))) {
            MetafileRequire(error == kMetafileStreamFailed, error);
            bytes.resize(before);
            Seek(start + before);
            step /= 2;
        }
    }
    return bytes;
}

void CallerStream::Write(std::string_view bytes)
{
    for (std::size_t done = 0; done < bytes.size(); done += kLongestStep) {
        const std::string_view step = bytes.substr(done, kLongestStep);
        MetafileCheck(procs.Write(handle, static_cast<uint32_t>(step.size()), step.data()));
    }
}

uint64_t CallerStream::Tell()
{
    MetafileUns64 position;
    MetafileCheck(procs.Tell(handle, &position));
    return position.Value();
}

void CallerStream::Seek(uint64_t position)
{
    const auto [high, low] = MetafileUns64::Of(position);
    MetafileCheck(procs.Seek(handle, high, low));
}

int32_t CallerStream::Close()
{
    // The flag falls before the call, so the handle is closed once even if that reports an error.
    return std::exchange(isOpen, false) ? procs.Close(handle) : 0;
}
