/*
 * Gives the plug-in core the host's callbacks for memory and failure messages, then starts and
 * stops it. Startup initialises the core, with the plug-in folder if one is found, adds the
 * built-in plug-ins in the order of their table, and only then has the core start what it holds.
 * Shutdown stops the plug-ins before it terminates the core. Blocks and records share one
 * allocator, which keeps the size of a block in a header in front of it, so that reallocation
 * knows how much to copy.
 */
#include "App/PlugIn/KVHost.h"

#include "App/Art/Picture/RasterArt.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/DataFiles.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/PlugIn/Core/KVPlugins.h"
#include "App/PlugIn/Views/BuiltInViews.h"
#include "App/System/Failure.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Kernel/Files/ShortPath.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

#include <cstring>
#include <optional>

// In the order in which they start.
static constexpr KVEntry kBuiltInPlugins[] = {BootstrapPluginMain, BuiltinViewTypeD, BuiltinViewTypeC, BuiltinViewerB,
                                              BuiltinViewerA};

namespace {

// The alignment pads the header to 16 bytes, so the block behind it is as well aligned for 16 as
// the allocation itself.
struct alignas(16) HostBlockHeader {
    int32_t size;
};

// Only for pointers that KVHostAllocate gave out, and not for null.
HostBlockHeader* HeaderOf(void* block)
{
    return static_cast<HostBlockHeader*>(block) - 1;
}

void* KVHostAllocate(int32_t size, void*)
{
    auto* const header = static_cast<HostBlockHeader*>(MemAllocChecked(sizeof(HostBlockHeader) + size));
    if (!header)
        return nullptr;
    header->size = size;
    return std::memset(header + 1, 0, size);
}

void KVHostFree(void* block, void*)
{
    if (block)
        MemFree(HeaderOf(block));
}

// Blocks never shrink.
void* KVHostReallocate(void* block, int32_t newSize, void* hostData)
{
    if (!block)
        return KVHostAllocate(newSize, hostData);
    if (newSize == 0) {
        KVHostFree(block, hostData);
        return nullptr;
    }
    // The recorded size stays that of the allocation: a block of 100 bytes cut to 40 still says
    // 100, and can grow back to 100 in place.
    if (HeaderOf(block)->size >= newSize)
        return block;
    void* const larger = KVHostAllocate(newSize, hostData);
    if (larger) {
        // The old size is the smaller one here, and the rest of the new block is already zero. If
        // no larger block was to be had, the old one stays valid and remains the caller's.
        std::memcpy(larger, block, HeaderOf(block)->size);
        KVHostFree(block, hostData);
    }
    return larger;
}

void KVHostReportFailure(const char* message, void*)
{
    DebugAlert(FillInText("Kivvet failure: %s.", {message}).c_str());
}

// Hands the code back unchanged, so that a call can be wrapped in it; a code of zero shows
// nothing.
KVErr KVHostReportError(const char* operation, KVErr code)
{
    if (code)
        RunAlert(kTemplateMessage, FillInText("Error during %s: %s\n", {operation, KVErrorText(code)}), 1);
    return code;
}

bool FindPluginsFolder(KVFileSpec& folder)
{
    static std::optional<ShortPath> path; // for as long as plug-ins are used
    const std::string name = LoadUIString(kStringsFileNames, kFileNamePlugInFolder);
    path.emplace(ProgramPath(FindPath((ProgramFolder() + name).c_str())), sizeof folder.path);
    // Without a name the path would be that of the program's own folder.
    if (name.empty() || path->Get().empty())
        return false;
    std::strcpy(folder.path, path->Get().c_str());
    return true;
}

void KVAddAppPlugins()
{
    // An entry that fails is reported, and the others are still added.
    for (const KVEntry entry : kBuiltInPlugins) {
        KVPlugin* plugin = nullptr;
        KVHostReportError("KVAddAppPlugins", KVAddHostPlugin(nullptr, entry, application->resourceModule,
                                                             kKVNativeAdapter, nullptr, &plugin));
    }
}

KVHostProcs hostProcs = {
    .allocateBlock = KVHostAllocate,
    .freeBlock = KVHostFree,
    .reallocateBlock = KVHostReallocate,
    .allocateRecord = KVHostAllocate,
    .freeRecord = KVHostFree,
    .reallocateRecord = KVHostReallocate,
    .assertionFailed = KVHostReportFailure,
};

} // namespace

KVErr KVHostStartup()
{
    KVFileSpec folder;
    const KVFileSpec* const given = FindPluginsFolder(folder) ? &folder : nullptr;
    KVErr error = KVHostReportError("KVInit", KVInit(&hostProcs, given, kKVDebugBlocks));
    if (error && given) // a folder that can't be read must not cost the program its own views
        error = KVInit(&hostProcs, nullptr, kKVDebugBlocks);
    if (error)
        return error;
    KVAddAppPlugins();
    return KVHostReportError("KVStartupPlugins", KVStartupPlugins());
}

KVErr KVHostShutdown()
{
    // A shutdown without a start, or a second one, has nothing to undo and counts as success.
    if (kvCore.initCount == 0)
        return kKVNoError;
    RasterMapProc = nullptr; // its plug-in is about to go
    RasterForgetProc = nullptr;
    KVShutdownPlugins();
    hostBasicSuite = nullptr;
    return KVTerminate();
}
