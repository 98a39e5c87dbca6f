/*
 * Passes the host's calls straight on to MetafileMain and returns its result.
 */
#include "PlugIns/Interface/PlugInMain.h"
#include "PlugIns/Metafile/MetafilePlugIn.h"

KVErr PlugInMain(const char* caller, const char* selector, void* message)
{
    return MetafileMain(caller, selector, message);
}
