#include "App/System/Allocation.h"

#include <gtest/gtest.h>

#ifdef __SANITIZE_ADDRESS__
// The program copes with a refused request, so the sanitizer need not end it.
extern "C" __attribute__((visibility("default"))) const char* __asan_default_options()
{
    return "allocator_may_return_null=1";
}
#endif

// The main function of the tests of every module below App: as in the program, the pools serve
// requests while it runs.
int main(int argc, char** argv)
{
    PoolsEnabled = 1;
    testing::InitGoogleTest(&argc, argv);
    const int result = RUN_ALL_TESTS();
    PoolsEnabled = 0;
    return result;
}
