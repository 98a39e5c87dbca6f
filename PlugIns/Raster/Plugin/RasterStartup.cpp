/*
 * Makes the plug-in's view type known to the host, once the library has been given the host's
 * memory. The record ties the host's calls to the methods of RasterView.
 */
#include "PlugIns/Raster/Plugin/RasterStartup.h"

#include "PlugIns/Common/HostView.h"
#include "PlugIns/Common/RasterMemory.h"
#include "PlugIns/Raster/Plugin/RasterHost.h"
#include "PlugIns/Raster/Plugin/RasterView.h"

#include <cstring>

static void* RasterLibRealloc(void* block, size_t size)
{
    void* const moved = size > 0 ? RasterMemAlloc(size) : nullptr;
    // The smaller size counts: from 100 bytes to 300 copies 100, from 100 to 40 copies 40.
    if (moved && block)
        std::memcpy(moved, block, std::min<size_t>(size, Host<ZVMemorySuite>().GetSize(block)));
    // Without memory for the new block the old one stays valid, as with realloc; size 0 just
    // frees.
    if (moved || size == 0)
        RasterMemFree(block);
    return moved;
}

KVErr RasterStartup(const KVMessageHeader& message)
{
    if (const KVErr error = StayWithHost(message))
        return error;
    // Set before a view can exist, as its context already allocates through the library.
    NfSetMemoryHooks({RasterMemAlloc, RasterLibRealloc, RasterMemFree, true});

    const auto& manager = Host<ZVViewMgrSuite>();
    ViewTypeRecord record = {};
    manager.InitViewType(nullptr, &record, TextOf(kRasterName).c_str());
    record.Create = RasterView::Create;
    record.Dispose = DisposeView<NiOwned<RasterView>>;
    record.Activate = CallViewType<&RasterView::Activate>;
    record.Deactivate = CallViewType<&RasterView::Deactivate>;
    record.HitTest = CallViewType<&RasterView::HitTest>;
    record.RenderToPixelWorld = CallViewType<&RasterView::RenderToPixelWorld, kRenderNoMemory>;
    return manager.AddViewType(nullptr, &record) ? kKVNoError : kZVViewTypeNotAdded;
}
