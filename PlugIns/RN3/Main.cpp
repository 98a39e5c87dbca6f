/*
 * Passes each host call to the shared shell with kRN3PlugIn.
 */
#include "PlugIns/Interface/PlugInMain.h"
#include "PlugIns/RN3/RN3PlugIn.h"

KVErr PlugInMain(const char* caller, const char* selector, void* message)
{
    return FormatShellMain(kRN3PlugIn, caller, selector, message);
}
