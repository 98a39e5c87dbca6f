/*
 * Passes the host's calls to the shared format shell with kTiffPlugIn.
 */
#include "PlugIns/Interface/PlugInMain.h"
#include "PlugIns/Tiff/TiffPlugIn.h"

KVErr PlugInMain(const char* caller, const char* selector, void* message)
{
    return FormatShellMain(kTiffPlugIn, caller, selector, message);
}
