#pragma once

#include "PlugIns/Interface/KVBasicSuite.h"
#include "PlugIns/Interface/KVCoreSuites.h"
#include "PlugIns/Interface/LMSuites.h"
#include "PlugIns/Interface/ZVObjectSuite.h"
#include "PlugIns/Interface/ZVServiceSuites.h"

#include <span>
#include <string>

// A suite that a plug-in names, with its functions while it is held.
struct FormatSuiteEntry {
    const char* name;
    int32_t version;
    const void* procs = nullptr;
};

template<class Suite>
struct HeldSuite : FormatSuiteEntry {
    constexpr HeldSuite() : FormatSuiteEntry{Suite::kName, Suite::kVersion} {}
    const Suite* operator->() const { return static_cast<const Suite*>(procs); }
};

using FormatSuiteTable = std::span<FormatSuiteEntry* const>;

// Both stop at the first failure. What is held already is not acquired twice, so one release gives all back.
KVErr FormatShellAcquireSuites(const KVBasicSuite& basic, FormatSuiteTable suites);
KVErr FormatShellReleaseSuites(const KVBasicSuite& basic, FormatSuiteTable suites);

struct PlugInString {
    int32_t list, index;
};

// The host as a file-format plug-in sees it during a call.
struct FormatHost {
    KVErr AcquireInterfaces();
    std::string Text(PlugInString string) const;

    // Of the message in hand: the code may have been unloaded since the last one.
    const KVBasicSuite* basic = nullptr;
    KVPlugin* plugin = nullptr;

    // Held around each call, as far as the plug-in's table names them.
    HeldSuite<LMArtSuite> art;
    HeldSuite<KVBlocksSuite> blocks;
    HeldSuite<LMFileFormatSuite> fileFormat;
    HeldSuite<LMFixedMathSuite> fixedMath;
    HeldSuite<LMRasterSuite> raster;
    HeldSuite<KVSuitesSuite> suites;

    // The interfaces: acquired when they are first needed, and kept.
    HeldSuite<ZVVDIUtilSuite> utilities;
    HeldSuite<ZVProgressSuite> progress;
    HeldSuite<ZVBaseObjectSuite> objects;
};

inline constinit FormatHost formatHost;
