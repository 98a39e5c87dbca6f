/*
 * Lets the metafile library read and write through a stream of the host. Opening hands the library
 * that stream and a table of procedures; Open makes the stream the handle, and the other
 * procedures cast it back. The procedures report failure by a returned code, with zero for
 * success, while the two opening functions pass theirs to a check that throws.
 */
#include "PlugIns/Metafile/MetafileStream.h"

#include "PlugIns/Common/HostSuites.h"
#include "PlugIns/Interface/ZVServiceSuites.h"

#include <cstdio>

constexpr MetafileStreamProcs kProcs = {MetafileStream::Open, MetafileStream::Read, MetafileStream::Write,
                                        MetafileStream::Tell, MetafileStream::Seek, MetafileStream::Close};

static const ZVStreamSuite& Streams()
{
    return Host<ZVStreamSuite>();
}

static int32_t FailureUnless(bool isDone)
{
    return isDone ? 0 : int32_t{kMetafileStreamFailed};
}

static int32_t StateOf(ZVStream* stream)
{
    return FailureUnless(Streams().IsGood(stream));
}

static void CheckOpening(int32_t error)
{
    if (error)
        std::printf("Open file failed.\n");
    MetafileCheck(error);
}

MetafileHandle MetafileStream::OpenForReading(ZVStream* input)
{
    MetafileHandle file;
    CheckOpening(MetafileOpenRead(input, kProcs, file));
    return file;
}

MetafileHandle MetafileStream::OpenForWriting(ZVStream* output)
{
    MetafileHandle file;
    CheckOpening(MetafileOpenWrite(MetafileEncodingNative, output, kProcs, file));
    return file;
}

int32_t MetafileStream::Open(MetafileEncoding, void* stream, void** handle)
{
    *handle = stream;
    // Rewinds, wherever the stream stood before; if that fails, so does the opening.
    return Seek(stream, 0, 0);
}

int32_t MetafileStream::Read(void* stream, uint32_t length, void* buffer)
{
    return StateOf(Streams().Read(static_cast<ZVStream*>(stream), buffer, static_cast<int32_t>(length)));
}

int32_t MetafileStream::Write(void* stream, uint32_t length, const void* buffer)
{
    return StateOf(Streams().Write(static_cast<ZVStream*>(stream), buffer, static_cast<int32_t>(length)));
}

int32_t MetafileStream::Tell(void* stream, MetafileUns64* position)
{
    // A negative position means failure, whatever was stored by then.
    const int32_t told = Streams().Tell(static_cast<ZVStream*>(stream));
    *position = {0, static_cast<uint32_t>(told)};
    return FailureUnless(told >= 0);
}

int32_t MetafileStream::Seek(void* stream, uint32_t high, uint32_t low)
{
    // A low word of 2^31 or more turns negative here. It is refused before the host is asked, as
    // is a high word other than zero.
    const auto position = static_cast<int32_t>(low);
    return FailureUnless(high == 0 && position >= 0 &&
                         Streams().Seek(static_cast<ZVStream*>(stream), position) == position);
}

int32_t MetafileStream::Flush(ZVStream* output)
{
    return StateOf(Streams().Flush(output));
}
