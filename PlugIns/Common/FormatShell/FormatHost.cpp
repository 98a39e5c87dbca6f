/*
 * Acquires and releases lists of suites, with a suite's `procs` serving as the mark that it is
 * held. FormatHost uses this for its interfaces, which must be there before Text is called;
 * `basic` must be set before either.
 */
#include "PlugIns/Common/FormatShell/FormatHost.h"

KVErr FormatShellAcquireSuites(const KVBasicSuite& basic, FormatSuiteTable suites)
{
    for (FormatSuiteEntry* const suite : suites) {
        if (suite->procs)
            continue;
        const void* procs = nullptr;
        if (const KVErr error = basic.AcquireSuite(suite->name, suite->version, &procs))
            return error;
        // Set only after success, so that after a failure the earlier suites are still marked as
        // held and can be released.
        suite->procs = procs;
    }
    return kKVNoError;
}

KVErr FormatShellReleaseSuites(const KVBasicSuite& basic, FormatSuiteTable suites)
{
    for (FormatSuiteEntry* const suite : suites) {
        if (!suite->procs)
            continue;
        if (const KVErr error = basic.ReleaseSuite(suite->name, suite->version))
            return error;
        suite->procs = nullptr;
    }
    return kKVNoError;
}

KVErr FormatHost::AcquireInterfaces()
{
    FormatSuiteEntry* const interfaces[] = {&utilities, &progress, &objects};
    return FormatShellAcquireSuites(*basic, interfaces);
}

std::string FormatHost::Text(PlugInString string) const
{
    // Starts out empty, so the result is an empty string if nothing is loaded.
    char text[256] = "";
    utilities->LoadPluginString(plugin, string.list, string.index, text, sizeof text);
    return text;
}
