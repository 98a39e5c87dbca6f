/*
 * Leads each call from the host to the part that answers it, by the caller's name and then by the
 * selector. FormatShellMain makes the host's suites reachable first; WithSuites then holds the
 * plug-in's own suites around the interface and file format calls. Start-up registers the format,
 * and later calls check, read or write a file through the functions in FormatPlugIn. Callers and
 * selectors that aren't known get kKVNoError.
 */
#include "PlugIns/Common/FormatShell/FormatShell.h"

#include "PlugIns/Common/FormatShell/FormatErrors.h"
#include "PlugIns/Common/FormatShell/FormatFileStream.h"
#include "PlugIns/Common/FormatShell/FormatProperties.h"

#include <new>
#include <string_view>
#include <utility>

constexpr int32_t kGlobalsSize = 20;
constexpr uint32_t kUnreadOptions = 0x180; // every picture format announces them
constexpr uint32_t kFormatOptions = kLMImport | kLMWrite | kLMPlace | kUnreadOptions;
constexpr SuiteTable kInterfaces = kSuiteTable<ZVVDIUtilSuite, ZVProgressSuite, ZVBaseObjectSuite>; // once held, kept

// --- "KV Interface"

static KVErr StartUp(const FormatPlugIn& plugIn, KVMessageHeader& message)
{
    if (const KVErr error = FormatShellAcquireSuites(kInterfaces))
        return error;
    // The block also marks the plug-in as started: AnswerAccess looks for it on a reload.
    if (const KVErr error = Host<KVBlocksSuite>().AllocateBlock(kGlobalsSize, plugIn.globalsName, &message.globals))
        return error;
    return Host<LMFileFormatSuite>().AddFileFormat(message.self, TextOf(plugIn.name).c_str(), &plugIn.description,
                                                   kFormatOptions, message.globals);
}

static KVErr ShutDown(KVMessageHeader& message)
{
    // Cleared before the block is freed, so that a second shutdown has nothing to free.
    void* const globals = std::exchange(message.globals, nullptr);
    return globals ? Host<KVBlocksSuite>().FreeBlock(globals) : kKVNoError;
}

static KVErr AnswerInterface(const FormatPlugIn& plugIn, std::string_view selector, KVMessageHeader& message)
{
    if (selector == kKVStartupSelector)
        return StartUp(plugIn, message);
    return selector == kKVShutdownSelector ? ShutDown(message) : kKVNoError;
}

// --- "LM File Format"

static KVErr WithOpenFile(const KVFileSpec& spec, KVErr (*read)(FormatStream&))
{
    // Closed by its destructor on each way out, even when `read` throws.
    FormatFileStream file(spec);
    const KVErr error = file.Open(GENERIC_READ, FILE_FLAG_SEQUENTIAL_SCAN);
    return error ? error : read(file);
}

static KVErr Export(const FormatPlugIn& plugIn, const KVFileSpec& draft)
{
    FormatFileStream file(draft);
    KVErr error = file.Create(GENERIC_READ | GENERIC_WRITE, CREATE_ALWAYS, FILE_FLAG_RANDOM_ACCESS);
    if (!error)
        error = plugIn.write(file);
    // Closing can fail too, and then the export has failed. After an error in writing, that first
    // error is kept and the destructor closes the file.
    return error ? error : file.Close();
}

static KVErr AnswerFileFormat(const FormatPlugIn& plugIn, std::string_view selector, const LMFileFormatMessage& message)
{
    // Any error, even one from opening the file, becomes the single answer that this format can't
    // read it.
    if (selector == kLMCheckSelector)
        return WithOpenFile(message.file, plugIn.check) ? kFormatUnreadable : kKVNoError;
    if (selector != kLMGoSelector)
        return kKVNoError;
    // Costs nothing when they are held already. The check above is answered without this step.
    if (const KVErr error = FormatShellAcquireSuites(kInterfaces))
        return error;
    // Every option but writing reads, so importing and placing take the same way.
    return message.option == kLMWrite ? Export(plugIn, message.file) : WithOpenFile(message.file, plugIn.read);
}

// --- The others

static KVErr AnswerAccess(const FormatPlugIn& plugIn, std::string_view selector, const KVMessageHeader& message)
{
    if (!plugIn.holdsSuitesWhileLoaded)
        return kKVNoError;
    // Without globals the plug-in hasn't been started, or has been shut down, and acquires
    // nothing.
    if (selector == kKVReloadSelector && message.globals)
        return FormatShellAcquireSuites(plugIn.suites);
    if (selector == kKVUnloadSelector)
        FormatShellReleaseSuites(plugIn.suites);
    return kKVNoError;
}

static KVErr AnswerProperties(const FormatPlugIn& plugIn, std::string_view selector, KVPropertiesMessage& message)
{
    if (selector == kKVAcquireSelector)
        FormatShellProperties(message, plugIn.suites);
    else if (selector == kKVReleaseSelector)
        FormatShellRelease(message);
    return kKVNoError;
}

// Any other exception is for the host, which tells whose it was.
template<class Answer>
static KVErr WithSuites(const FormatPlugIn& plugIn, Answer answer)
{
    // Exists before the first suite is acquired: if the third of four fails, the two already held
    // are given back. Releasing skips those that aren't held.
    const struct Holder {
        ~Holder() { FormatShellReleaseSuites(suites); }
        SuiteTable suites;
    } holder = {plugIn.suites};
    if (const KVErr error = FormatShellAcquireSuites(holder.suites))
        return error;
    try {
        // The result is computed while the suites are held; the holder releases them afterwards.
        return answer();
    } catch (const std::bad_alloc&) {
        return kLMOutOfMemory;
    }
}

KVErr FormatShellMain(const FormatPlugIn& plugIn, const char* callerText, const char* selector, void* message)
{
    const std::string_view caller = callerText;
    // Must come before the cast below, because this caller's message is of another type and is not
    // read as a KVMessageHeader.
    if (caller == kKVPropertiesCaller)
        return AnswerProperties(plugIn, selector, *static_cast<KVPropertiesMessage*>(message));

    auto& header = *static_cast<KVMessageHeader*>(message);
    // Without the basic suite no other can be acquired.
    if (!header.basic)
        return kKVNoError;
    // Must precede all answers below, as they acquire suites through the host it is given here.
    MeetHost(header);
    if (caller == kKVAccessCaller)
        return AnswerAccess(plugIn, selector, header);
    if (caller == kKVInterfaceCaller)
        return WithSuites(plugIn, [&] { return AnswerInterface(plugIn, selector, header); });
    if (caller == kLMFileFormatCaller) {
        const auto& request = *static_cast<LMFileFormatMessage*>(message);
        return WithSuites(plugIn, [&] { return AnswerFileFormat(plugIn, selector, request); });
    }
    return kKVNoError;
}
