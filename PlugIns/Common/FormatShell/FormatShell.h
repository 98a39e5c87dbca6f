#pragma once

#include "PlugIns/Common/PlugInStrings.h"
#include "PlugIns/Interface/LMSuites.h"

class FormatStream;

// What tells one plug-in for picture files from another. The shell does the rest: it answers the core's messages,
// holds the suites and opens the file. An export is given a draft, which the host puts into its place once it is whole.
struct FormatPlugIn {
    SuiteTable suites;
    bool holdsSuitesWhileLoaded; // from "Reload" to the end of the next call, or to "Unload"
    const char* globalsName;     // the block's name for debugging

    PlugInString name;
    LMFormatDescription description;

    KVErr (*check)(FormatStream& file); // 0 for a file of the format
    KVErr (*read)(FormatStream& file);
    KVErr (*write)(FormatStream& emptyFile);
};

// The plug-in's entry.
KVErr FormatShellMain(const FormatPlugIn& plugIn, const char* caller, const char* selector, void* message);
