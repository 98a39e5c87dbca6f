/*
 * Presents the alpha bytes of a mask as a gray image server that hands out pointers into its rows.
 * The server and its bookkeeping share one block, and the data pointer leads the callbacks back to
 * it. The bytes are borrowed from the mask until a copy is taken, at the start or through Detach;
 * the last Release frees what is owned.
 */
#include "Graphics/Ports/RasterPort/MaskAlphaServer.h"

#include "Graphics/Images/PVXImageRecord.h"

#include <algorithm>
#include <cstring>
#include <new>

namespace {

struct MaskAlpha {
    PVXServer server;
    PVXMemRecord memory;
    PVXRect16 bounds;
    uint8_t* alpha; // rows of bounds.Width() bytes
    bool ownsAlpha;

    bool TakeCopy();
};

// Bytes already owned count as the copy, so a second call allocates nothing. On failure the
// borrowed pointer stays in place.
bool MaskAlpha::TakeCopy()
{
    const size_t size = size_t(bounds.Width()) * size_t(bounds.Height());
    void* const copy = ownsAlpha ? alpha : PVXNewPtr(&memory, size);
    if (copy && !ownsAlpha)
        alpha = static_cast<uint8_t*>(std::memcpy(copy, alpha, size));
    return ownsAlpha = copy;
}

MaskAlpha& Self(void* data)
{
    return *static_cast<MaskAlpha*>(data);
}

void GetRow(void* data, int32_t y, int32_t* x, int32_t* count, uint8_t*, uint8_t** row, uint32_t*)
{
    const MaskAlpha& self = Self(data);
    const PVXRect16& bounds = self.bounds;
    // Cut to the mask: with bounds from 10 to 20, a request for 10 pixels at 5 becomes 5 pixels at
    // 10. When nothing is left only the count is written.
    const int32_t first = std::max<int32_t>(*x, bounds.x0), end = std::min<int32_t>(*x + *count, bounds.x1);
    *count = y < bounds.y0 || y >= bounds.y1 ? 0 : std::max(end - first, 0);
    if (*count == 0)
        return;
    *x = first;
    *row = self.alpha + int64_t(y - bounds.y0) * bounds.Width() + (first - bounds.x0);
}

void Detach(void* data)
{
    Self(data).TakeCopy();
}

void AddRef(PVXServer* server)
{
    ++server->refCount;
}

void Release(PVXServer* server)
{
    if (--server->refCount > 0)
        return;
    MaskAlpha& self = Self(server->data);
    // Copied out first, because the record lies in the block that is freed last.
    const PVXMemRecord memory = self.memory;
    if (self.ownsAlpha)
        PVXDeletePtr(&memory, self.alpha);
    PVXDeletePtr(&memory, &self);
}

} // namespace

PVXServer* MakeMaskAlphaServer(const PVXMemRecord* memory, const PVXRunArray& mask, bool takesCopy)
{
    void* const block = PVXNewPtr(memory, sizeof(MaskAlpha));
    if (!block)
        return nullptr;
    auto& self = *new (block) MaskAlpha();
    self.server.GetRow = GetRow;
    self.server.Detach = Detach;
    self.server.AddRef = AddRef;
    self.server.Release = Release;
    self.server.data = &self;
    self.server.model = kPVXGray;
    self.server.refCount = 1;
    self.memory = *memory;
    self.bounds = mask.bounds;
    self.alpha = const_cast<uint8_t*>(mask.Alpha());
    if (!takesCopy || self.TakeCopy())
        return &self.server;
    PVXDeletePtr(memory, block);
    return nullptr;
}
