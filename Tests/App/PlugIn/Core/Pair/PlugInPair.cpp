/*
 * Two plug-ins share one library here: Exporter offers a Sums suite to the host at startup, and
 * Importer acquires it, adds 2 and 3 through it and notes the "5". Exporter must therefore be
 * started before Importer, which otherwise skips the sum. Both pass their messages through Note,
 * so the test's diary shows who was sent what, and in which order.
 */
#include "PlugIns/Interface/KVCoreSuites.h"
#include "Tests/App/PlugIn/Core/Pair/PairSuites.h"

#include <cstdlib>
#include <exception>
#include <stdexcept>
#include <string>

// Runs while the library is being loaded, before an entry point can be called, so the host meets
// the exception or the end of the process inside its load call.
[[maybe_unused]] static const bool isLoaded = [] {
    if (std::getenv("PLUG_IN_PAIR_THROWS"))
        throw std::runtime_error("no luck");
    if (std::getenv("PLUG_IN_PAIR_ENDS"))
        std::terminate();
    return true;
}();

static const KVMessageHeader& Note(const char* who, const char* what, void* message)
{
    const auto& header = *static_cast<KVMessageHeader*>(message);
    const DiarySuite* diary = nullptr;
    if (header.basic->Acquire(diary) == kKVNoError)
        diary->Note(who, what);
    header.basic->Release(diary);
    return header;
}

extern "C" __attribute__((visibility("default"))) KVErr Exporter(const char*, const char* selector, void* message)
{
    // Static, because the host is given its address, which must hold after this function has
    // returned.
    static constexpr SumsSuite kSums = {[](int a, int b) { return a + b; }};
    const KVMessageHeader& header = Note("exporter", selector, message);
    if (header.basic->IsEqual(selector, kKVStartupSelector)) {
        const KVSuitesSuite* suites = nullptr;
        KVSuite* suite = nullptr;
        header.basic->Acquire(suites);
        suites->AddSuite(nullptr, header.self, kSums.kName, kSums.kVersion, 1, &kSums, &suite);
        header.basic->Release(suites);
    }
    return kKVNoError;
}

extern "C" __attribute__((visibility("default"))) KVErr Importer(const char*, const char* selector, void* message)
{
    // Static, so that the suite acquired at startup is still known when the shutdown message comes
    // in a later call.
    static const SumsSuite* sums = nullptr;
    const KVMessageHeader& header = Note("importer", selector, message);
    if (header.basic->IsEqual(selector, kKVStartupSelector) && header.basic->Acquire(sums) == kKVNoError)
        Note("importer", std::to_string(sums->Add(2, 3)).c_str(), message);
    if (header.basic->IsEqual(selector, kKVShutdownSelector))
        header.basic->Release(sums);
    return kKVNoError;
}
