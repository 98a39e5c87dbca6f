#include "App/System/Allocation.h"

#include <gtest/gtest.h>

#ifdef __SANITIZE_ADDRESS__
// The program copes with a refused request, so the sanitizer need not end it.
extern "C" __attribute__((visibility("default"))) const char* __asan_default_options()
{
    return "allocator_may_return_null=1";
}
#endif

namespace {

// For the tests of every module below App: as in the program, the pools serve requests while it runs.
class PoolsWhileTesting : public testing::Environment {
    void SetUp() override { PoolsEnabled = 1; }
    void TearDown() override { PoolsEnabled = 0; }
};

const testing::Environment* const pools = testing::AddGlobalTestEnvironment(new PoolsWhileTesting);

} // namespace
