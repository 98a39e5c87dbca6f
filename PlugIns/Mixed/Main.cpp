/*
 * Answers the host's startup call by registering two procedures, one that draws a picture on a
 * surface and one that drops a scene's kept pictures; other selectors succeed without doing
 * anything.
 */
#include "PlugIns/Common/HostSuites.h"
#include "PlugIns/Interface/PlugInMain.h"
#include "PlugIns/Mixed/MixedSurfaces.h"

#include <cstring>

static KVErr MixedStartup(const KVMessageHeader& message)
{
    if (const KVErr error = StayWithHost(message))
        return error;
    Objects().raster->RasterSetCurrent(MixedRenderProc);
    Objects().raster->RasterSetForget(MixedForgetProc);
    return kKVNoError;
}

KVErr PlugInMain(const char*, const char* selector, void* message)
{
    const bool isStartup = std::strcmp(selector, kKVStartupSelector) == 0;
    return isStartup ? MixedStartup(*static_cast<KVMessageHeader*>(message)) : kKVNoError;
}
