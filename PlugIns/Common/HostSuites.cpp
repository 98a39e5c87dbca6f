/*
 * Acquires and releases suites, with an entry's `procs` as the mark of whether it is held. All of
 * it goes through BasicSuite, so StayWithHost meets the host before it acquires anything.
 */
#include "PlugIns/Common/HostSuites.h"

KVErr FormatShellAcquireSuites(SuiteTable suites)
{
    for (FormatSuiteEntry* const suite : suites) {
        if (suite->procs)
            continue;
        const void* procs = nullptr;
        if (const KVErr error = BasicSuite->AcquireSuite(suite->name, suite->version, &procs))
            return error;
        // Set only after success, so a call repeated after a failure goes on with the suites still
        // lacking.
        suite->procs = procs;
    }
    return kKVNoError;
}

KVErr FormatShellReleaseSuites(SuiteTable suites)
{
    for (FormatSuiteEntry* const suite : suites) {
        if (!suite->procs)
            continue;
        if (const KVErr error = BasicSuite->ReleaseSuite(suite->name, suite->version))
            return error;
        suite->procs = nullptr;
    }
    return kKVNoError;
}

KVErr AcquireCalledSuites()
{
    for (FormatSuiteEntry* suite = calledSuites; suite; suite = suite->nextCalled) {
        if (const KVErr error = FormatShellAcquireSuites({&suite, 1}))
            return error;
    }
    return kKVNoError;
}

KVErr StayWithHost(const KVMessageHeader& startup)
{
    MeetHost(startup);
    if (const KVErr error = AcquireCalledSuites())
        return error;
    KVAccess* access = nullptr;
    // The access is not released here, which is what keeps the code loaded.
    return Host<KVAccessSuite>().AcquireAccess(startup.self, &access);
}
