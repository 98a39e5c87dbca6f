/*
 * Puts the reader and the writer behind calls that return codes instead of throwing. Opening
 * builds a context with a stream and either a reader or a writer, and the handle is filled only
 * when all of that has succeeded. Later calls run through Attempt, which remembers the first
 * failure and from then on answers with it without doing any work. Closing finishes a file that
 * has not failed, then closes the stream in either case.
 */
#include "PlugIns/Metafile/Library/Metafile.h"

#include "PlugIns/Metafile/Library/MetafileReader.h"
#include "PlugIns/Metafile/Library/MetafileWriter.h"

struct MetafileContext {
    MetafileContext(void* user, const MetafileStreamProcs& procs, MetafileEncoding encoding)
        : stream(user, procs, encoding)
    {
    }

    template<class Work>
    int32_t Attempt(const Work& work)
    {
        if (!failure)
            failure = MetafileAttempt(work);
        return failure;
    }

    // Declared before the reader and the writer, which are built on it, so that it is destroyed
    // after them.
    CallerStream stream;
    std::optional<MetafileReader> reader; // or
    std::optional<MetafileWriter> writer;
    // Zero while all is well; once set it is not cleared.
    int32_t failure = 0; // the first
};

void MetafileAbandon::operator()(MetafileContext* context) const
{
    delete context;
}

static MetafileEncoding ProbeEncoding(void* user, const MetafileStreamProcs& procs)
{
    std::string start(4, '\0');
    MetafileCheck(CallerStream(user, procs, MetafileEncodingNative).TryRead(start));
    // The tag 3DMF is a 32-bit number, so its letters stand backwards in a little-endian file.
    // Whatever begins with neither spelling is taken for text.
    return start == "FMD3" ? MetafileEncodingNative : start == "3DMF" ? MetafileEncodingSwapped : MetafileEncodingText;
}

int32_t MetafileOpenRead(void* user, const MetafileStreamProcs& procs, MetafileHandle& file)
{
    file.reset();
    return MetafileAttempt([&] {
        const MetafileEncoding encoding = ProbeEncoding(user, procs);
        // Held by a local handle, so a throw below frees the context and leaves the caller's
        // handle empty.
        MetafileHandle opened(new MetafileContext(user, procs, encoding));
        opened->reader.emplace(opened->stream, encoding);
        file = std::move(opened);
    });
}

int32_t MetafileReadNext(MetafileContext* file, MetafileObject& object)
{
    // Also the answer for a file opened for writing. It is not remembered as a failure, so the
    // file stays usable.
    if (!file || !file->reader)
        return kMetafileNullArgument;
    return file->Attempt([&] { object = file->reader->ReadNext(); });
}

int32_t MetafileOpenWrite(MetafileEncoding encoding, void* user, const MetafileStreamProcs& procs, MetafileHandle& file)
{
    file.reset();
    return MetafileAttempt([&] {
        MetafileRequire(encoding <= MetafileEncodingText, kMetafileBadEncoding);
        MetafileHandle opened(new MetafileContext(user, procs, encoding));
        opened->writer.emplace(opened->stream, encoding);
        file = std::move(opened);
    });
}

int32_t MetafileWriteObject(MetafileContext* file, const MetafileObject& object)
{
    if (!file || !file->writer)
        return kMetafileNullArgument;
    if (const int32_t error = file->Attempt([&] { file->writer->Write(object); }))
        return error;
    // Returned without being stored in failure, since the object has been written and more may
    // follow.
    return file->writer->IsForeign(object) ? int32_t{kMetafileForeignBytes} : 0;
}

int32_t MetafileClose(MetafileHandle file)
{
    if (!file)
        return 0;
    const auto finish = [&] { file->reader ? file->reader->Finish() : file->writer->Finish(); };
    // Skipped after a failure, because the file is then incomplete anyway.
    const int32_t finishing = file->failure ? 0 : MetafileAttempt(finish);
    const int32_t closing = file->stream.Close();
    // An error in finishing hides one in closing. The handle was passed by value, so the context
    // is gone after this call whatever the answer.
    return finishing ? finishing : closing;
}
