/*
 * Connects the graphics library with the program. StartGraphicsLibrary initialises it and installs
 * the functions that open ports, and StopGraphicsLibrary takes them away again. Memory goes
 * through graphicsMemory, which counts the requests that fail.
 */
#include "App/Framework/Drawing/GraphicsLibrary.h"

#include "App/Framework/Drawing/HashingPort.h"
#include "App/System/Scratch.h"
#include "Platform/Gdi/Surface.h"

#include <memory>
#include <utility>

namespace {

bool isStarted = false;
uint32_t refusals = 0;

// A window's port and the library's caches outlive an operation that fails, and the library copes with null.
void* AllocateForLibrary(uint32_t size, void*)
{
    const ScratchSuspension lasting;
    void* const block = AllocateBlock(size);
    // The count is never reset, so a caller has to compare the values before and after its work.
    refusals += !block;
    return block;
}

template<class Open>
GfxPort* NewLibraryPort(Open open)
{
    std::unique_ptr<LibraryPort> port(new LibraryPort);
    // If opening fails, the unique_ptr deletes the port, and its destructor closes what was
    // already open.
    return port && open(*port) ? port.release() : nullptr;
}

} // namespace

const PVXMemRecord graphicsMemory = {AllocateForLibrary, [](void* block, void*) { ReleaseBlock(block); }, nullptr};

uint32_t GraphicsMemoryRefusals()
{
    return refusals;
}

void StartGraphicsLibrary()
{
    // A failed PVXInit leaves isStarted false, so a later call tries again.
    if (isStarted || !(isStarted = PVXInit()))
        return;
    PVXSetPixelAccess(&contextPixelAccess);
    NewGfxPort = [](void* window) {
        return NewLibraryPort(
            [=](LibraryPort& port) { return port.OpenWindowPort(static_cast<WindowHandle>(window)); });
    };
    NewGfxPortForBitmap = [](PixelMap& bitmap) {
        return NewLibraryPort([&](LibraryPort& port) { return port.OpenBitmapPort(bitmap); });
    };
    NewGfxPortForRaster = [](RasterData& pixels) {
        return NewLibraryPort([&](LibraryPort& port) { return port.OpenHiResMemoryPort(pixels); });
    };
    NewGfxPortForHash = [](Hasher& hasher) -> GfxPort* {
        std::unique_ptr<HashingPort> port(new HashingPort(hasher));
        return port && port->port ? port.release() : nullptr;
    };
}

void StopGraphicsLibrary()
{
    if (!std::exchange(isStarted, false))
        return;
    // No port can be opened once the library is gone, so the functions go first.
    NewGfxPort = nullptr;
    NewGfxPortForBitmap = nullptr;
    NewGfxPortForRaster = nullptr;
    NewGfxPortForHash = nullptr;
    PVXCleanup();
}
