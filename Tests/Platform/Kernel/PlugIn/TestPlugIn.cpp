#include "Platform/Kernel/GlobalMemory.h"

#include <cstdlib>

// Runs as soon as the code is loaded.
static const int note = setenv("TEST_PLUG_IN", "runs", 1);

extern "C" __attribute__((visibility("default"))) int PlugInMain(int value)
{
    return value + 1 + note;
}

extern "C" __attribute__((visibility("default"))) GlobalHandle NewBlock(size_t size)
{
    return GlobalAlloc(GMEM_MOVEABLE, size);
}
