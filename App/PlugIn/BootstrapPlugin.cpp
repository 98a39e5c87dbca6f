/*
 * Answers the core's messages to a built-in plug-in that offers the host's suites. One table
 * serves both the exports property, which lists names and versions, and the startup message, which
 * adds the suites, so what is announced and what is added agree.
 */
#include "App/PlugIn/Core/KVSuites.h"
#include "App/PlugIn/Core/PiPL.h"
#include "App/PlugIn/KVHost.h"
#include "App/PlugIn/Suites/HostSuites.h"
#include "App/PlugIn/Views/ViewSuites.h"

#include <cstring>
#include <string>

static const PublishedSuite kHostSuites[] = {
    kZVAttrDict,   kZVAttrDictEntry, kZVBaseObject, kZVBBox2D,     kZVBBox3D,    kZVCamera,    kZVCommand,
    kZVDebug,      kZVDefaultViewer, kZVLnmColor,   kZVLight,      kZVLightList, kZVMatrix4,   kZVMemory,
    kZVPatch,      kZVPath2D,        kZVPath3D,     kZVPreference, kZVProgress,  kZVSelection, kZVSelectionState,
    kZVPixelWorld, kZVStream,        kZVVDIUtil,    kZVViewMgr,    kZVViewType,  kLMArt,       kLMFileFormat,
    kLMFixedMath,  kLMRaster,
};

// Writes the number of suites, then for each a length, the name and the version. The length covers
// the padded name and the version but not itself. The 1 added before padding leaves room for at
// least one closing zero, which resize fills in.
static std::string ExportsData()
{
    std::string data;
    const auto addWord = [&](int32_t word) { data.append(reinterpret_cast<const char*>(&word), sizeof word); };
    addWord(std::size(kHostSuites));
    for (const PublishedSuite& suite : kHostSuites) {
        std::string name = suite.name;
        name.resize(PaddedLength(name.size() + 1));
        addWord(name.size() + sizeof suite.version);
        data += name;
        addWord(suite.version);
    }
    return data;
}

static KVErr BootstrapAcquireExports(KVPropertiesMessage& message)
{
    if (message.vendor != kKVVendor || message.key != kKVExportsProperty)
        return kKVNoError;
    const std::string data = ExportsData();
    void* block = nullptr;
    // Header and data share one block, so the release message can free both with a single
    // FreeBlock.
    if (const KVErr error =
            kKVBlocks.AllocateBlock(sizeof(PIProperty) + data.size(), "a property of Bootstrap", &block))
        return error;
    message.property = new (block) PIProperty{kKVVendor, kKVExportsProperty, 0, static_cast<int32_t>(data.size())};
    message.refCon = 0;
    data.copy(message.property->Data(), data.size());
    return kKVNoError;
}

static KVErr BootstrapAddHostSuites(const KVMessageHeader& header)
{
    // Stops at the first failure; suites added before it stay added.
    for (const PublishedSuite& suite : kHostSuites) {
        if (const KVErr error = suite.Add(header.self))
            return error;
    }
    return header.basic->Acquire(hostBasicSuite);
}

KVErr BootstrapPluginMain(const char* caller, const char* selector, void* message)
{
    // Compares characters, not addresses, so caller and selector need not come from the core's
    // string pool. Other messages fall through to no error.
    const auto is = [&](std::string_view who, std::string_view what) { return who == caller && what == selector; };
    if (is(kKVPropertiesCaller, kKVAcquireSelector))
        return BootstrapAcquireExports(*static_cast<KVPropertiesMessage*>(message));
    if (is(kKVPropertiesCaller, kKVReleaseSelector))
        return kKVBlocks.FreeBlock(static_cast<KVPropertiesMessage*>(message)->property);
    if (is(kKVInterfaceCaller, kKVStartupSelector))
        return BootstrapAddHostSuites(*static_cast<KVMessageHeader*>(message));
    return kKVNoError;
}
