#include "PlugIns/Common/HostSuites.h"
#include "PlugIns/Interface/PlugInMain.h"
#include "PlugIns/Mixed/MixedSurfaces.h"

#include <cstring>

static void MixedStartup(const KVMessageHeader& message)
{
    StayWithHost(message);
    Objects().raster->RasterSetCurrent(MixedRenderProc);
}

KVErr PlugInMain(const char*, const char* selector, void* message)
{
    if (std::strcmp(selector, kKVStartupSelector) == 0)
        MixedStartup(*static_cast<KVMessageHeader*>(message));
    return kKVNoError;
}
