#pragma once

#include "PlugIns/Common/HostSuites.h"
#include "PlugIns/Interface/ZVServiceSuites.h"

#include <string>

struct PlugInString {
    int32_t list, index;
};

// From the plug-in's own string table; with null for the plug-in, from the host's.
inline std::string TextOf(PlugInString string, KVPlugin* plugIn = ThisPlugIn)
{
    char text[256] = "";
    Host<ZVVDIUtilSuite>().LoadPluginString(plugIn, string.list, string.index, text, sizeof text);
    return text;
}
