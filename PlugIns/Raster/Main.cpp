/*
 * Hands the host's startup message to RasterStartup and returns its result; any other caller or
 * selector gets kKVNoError, its message unread.
 */
#include "PlugIns/Interface/PlugInMain.h"
#include "PlugIns/Raster/Plugin/RasterStartup.h"

#include <cstring>

KVErr PlugInMain(const char* caller, const char* selector, void* message)
{
    const bool isStartup =
        std::strcmp(caller, kKVInterfaceCaller) == 0 && std::strcmp(selector, kKVStartupSelector) == 0;
    return isStartup ? RasterStartup(*static_cast<KVMessageHeader*>(message)) : kKVNoError;
}
