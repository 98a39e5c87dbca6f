#include "PlugIns/Common/HostSuites.h"
#include "PlugIns/Interface/KVCoreSuites.h"
#include "PlugIns/Interface/PlugInMain.h"
#include "PlugIns/Mixed/MixedSurfaces.h"

#include <cstring>

static void MixedStartup(const KVMessageHeader& message)
{
    BasicSuite = message.basic;
    // The host keeps a pointer into this code, which a flush must therefore not unload.
    KVAccess* access = nullptr;
    Host<KVAccessSuite>().AcquireAccess(message.self, &access);
    Host<ZVBaseObjectSuite>().raster->RasterSetCurrent(MixedRenderProc);
}

KVErr PlugInMain(const char*, const char* selector, void* message)
{
    if (std::strcmp(selector, kKVStartupSelector) == 0)
        MixedStartup(*static_cast<KVMessageHeader*>(message));
    return kKVNoError;
}
