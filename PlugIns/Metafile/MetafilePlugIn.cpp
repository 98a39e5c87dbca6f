/*
 * Sorts the host's calls into file format requests, which read or write through the stream in the
 * message, and interface calls, which acquire suites, add the format at startup and release the
 * suites again. MeetHost runs before either path, as both go on to use the host. Calls from other
 * callers, and other options, end without an error.
 */
#include "PlugIns/Metafile/MetafilePlugIn.h"

#include "PlugIns/Interface/LMSuites.h"
#include "PlugIns/Metafile/Library/MetafileErrors.h"

#include <string_view>

// The format is offered for writing alone, though a message to read is answered too.
static KVErr MetafileStartup()
{
    if (const KVErr error = AcquireCalledSuites())
        return error;
    constexpr LMFormatDescription kFormat = {.type = FourCC("3DMF"), .extension = "3dmf"};
    const auto add = [&] {
        MetafileCheck(Host<LMFileFormatSuite>().AddFileFormat(ThisPlugIn, TextOf(kMetafileName).c_str(), &kFormat,
                                                              kLMWrite, nullptr));
    };
    return MetafileAttempt(add, kMetafilePlugInNoMemory);
}

static KVErr AnswerInterface(std::string_view selector)
{
    if (const KVErr error = FormatShellAcquireSuites(kSuiteTable<LMFileFormatSuite>))
        return error;
    const KVErr result = selector == kKVStartupSelector ? MetafileStartup() : kKVNoError;
    const KVErr release = FormatShellReleaseSuites(kSuiteTable<LMFileFormatSuite>);
    // The release takes place even after a failed startup, whose error then outranks that of the
    // release.
    return result ? result : release;
}

static KVErr MetafileGo(const LMFileFormatMessage& message)
{
    auto* const stream = static_cast<ZVStream*>(message.handle);
    if (message.option == kLMReadDocument)
        return MetafileImport(stream);
    return message.option == kLMWrite ? MetafileExport(stream) : kKVNoError;
}

KVErr MetafileMain(const char* callerText, const char* selectorText, void* message)
{
    const std::string_view caller = callerText, selector = selectorText;
    const bool isGo = caller == kLMFileFormatCaller && selector == kLMGoSelector;
    // Leaves before the message is touched, so its type matters just for the two known callers.
    if (!isGo && caller != kKVInterfaceCaller)
        return kKVNoError;
    MeetHost(*static_cast<KVMessageHeader*>(message));
    return isGo ? MetafileGo(*static_cast<LMFileFormatMessage*>(message)) : AnswerInterface(selector);
}
