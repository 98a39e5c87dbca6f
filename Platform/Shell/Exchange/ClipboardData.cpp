/*
 * Copies bytes into and out of global blocks, which are locked only for the copy, and frees
 * clipboard handles in the way their format demands.
 */
#include "Platform/Shell/Exchange/ClipboardData.h"

#include "Platform/Gdi/Metafiles.h"
#include "Platform/Shell/Exchange/Clipboard.h"

#include <cstring>

void FreeClipboardData(uint32_t format, void* data)
{
    if (format == CF_BITMAP) {
        DeleteObject(static_cast<BitmapHandle>(data));
        return;
    }
    const auto block = static_cast<GlobalHandle>(data);
    // The block holds only the handle of the metafile, which has to be deleted before the block
    // that names it. A block too short for the record is freed without being read.
    if (format == CF_METAFILEPICT && GlobalSize(block) >= sizeof(METAFILEPICT)) {
        DeleteMetaFile(static_cast<const METAFILEPICT*>(GlobalLock(block))->metafile);
        GlobalUnlock(block);
    }
    GlobalFree(block);
}

GlobalHandle BlockOf(std::string_view bytes)
{
    const GlobalHandle block = GlobalAlloc(GMEM_MOVEABLE | GMEM_DDESHARE, bytes.size());
    if (void* const to = block ? GlobalLock(block) : nullptr) {
        std::memcpy(to, bytes.data(), bytes.size());
        GlobalUnlock(block);
    }
    return block;
}

std::string BytesOf(GlobalHandle block)
{
    const auto* const from = static_cast<const char*>(block ? GlobalLock(block) : nullptr);
    if (!from)
        return {};
    // The whole block is taken, with any NUL inside it or at its end.
    std::string bytes(from, GlobalSize(block));
    GlobalUnlock(block);
    return bytes;
}
