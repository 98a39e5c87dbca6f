/*
 * Makes memory contexts, saves and restores drawing state, and changes its parts: selected
 * objects, colours, modes, origin and extents. Calls on a context look up its ContextRecord with
 * ContextRecord::Of and answer null, 0 or false when there is none. Plain values go through
 * Exchange, which swaps one member of DrawingState, while SaveDC and RestoreDC move the whole
 * state to and from a stack in the record. The window origin and extent are also added to a
 * context's recording, if it has one, so that PlayMetaFile can repeat them elsewhere.
 */
#include "Platform/Gdi/DeviceContexts.h"

#include "Platform/Gdi/ContextRecord.h"

#include <utility>

namespace {

// Null also when it has none selected yet.
template<class Record>
GdiHandle Select(std::shared_ptr<Record>& place, GdiHandle object)
{
    std::shared_ptr<Record> record = FindObject<Record>(object);
    if (!record)
        return nullptr;
    // After the swap, record holds what was selected before, while the context shares the new
    // object.
    std::swap(place, record);
    return record->handle;
}

GdiHandle SelectBitmap(ContextRecord& context, GdiHandle object)
{
    // The old bitmap is read here because the call on the next line may replace state.bitmap.
    const std::shared_ptr<BitmapRecord> bitmap = FindObject<BitmapRecord>(object), before = context.state.bitmap;
    return bitmap && context.SelectBitmap(bitmap) ? before->handle : nullptr;
}

// An unknown context gives Value(), which is 0 for colours and modes; for a colour that cannot be
// told from black.
template<class Value>
Value Exchange(DeviceContext dc, Value DrawingState::*member, Value value)
{
    ContextRecord* context = ContextRecord::Of(dc);
    return context ? std::exchange(context->state.*member, value) : Value();
}

bool HasExtents(const DrawingState& state)
{
    return state.mapMode == MM_ISOTROPIC || state.mapMode == MM_ANISOTROPIC;
}

bool SetExtent(DeviceContext dc, PixelSize DrawingState::*member, PixelSize extent, PixelSize* before)
{
    ContextRecord* context = ContextRecord::Of(dc);
    if (!context || extent.width == 0 || extent.height == 0)
        return false;
    PixelSize& present = context->state.*member;
    if (before)
        *before = present;
    // Other map modes keep their extents, yet the call still succeeds and the old extent is still
    // answered.
    if (HasExtents(context->state))
        present = extent;
    return true;
}

} // namespace

DeviceContext CreateCompatibleDC(DeviceContext like)
{
    // Null passes, but a handle that finds no context is refused. Nothing is copied from the other
    // context.
    if (like && !ContextRecord::Of(like))
        return nullptr;
    const auto context = std::make_shared<ContextRecord>();
    context->SelectBitmap(EmptyBitmap());
    return AddContext(context);
}

int32_t SaveDC(DeviceContext dc)
{
    ContextRecord* context = ContextRecord::Of(dc);
    if (!context)
        return 0;
    context->saved.push_back(context->state);
    // The number is the depth of the stack after the push, so the first save answers 1.
    return static_cast<int32_t>(context->saved.size());
}

bool RestoreDC(DeviceContext dc, int32_t saved)
{
    ContextRecord* context = ContextRecord::Of(dc);
    if (!context)
        return false;
    const int32_t count = static_cast<int32_t>(context->saved.size());
    // With nothing saved, -1 becomes 0 and fails the range check below.
    if (saved == -1)
        saved = count;
    if (saved < 1 || saved > count)
        return false;
    // The state is moved out before resize destroys its slot. Later saves are dropped too: with
    // three saved, restoring 2 takes saved[1] and leaves one entry.
    DrawingState state = std::move(context->saved[saved - 1]);
    context->saved.resize(saved - 1);
    context->Restore(std::move(state));
    return true;
}

GdiHandle SelectObject(DeviceContext dc, GdiHandle object)
{
    ContextRecord* context = ContextRecord::Of(dc);
    if (!context)
        return nullptr;
    if (const auto region = FindObject<RegionRecord>(object)) {
        context->SetClip(region->set);
        return nullptr;
    }
    DrawingState& state = context->state;
    // The list makes all three calls, but an object is of one kind only, so at most one of them
    // swaps and answers a handle.
    for (const GdiHandle before :
         {Select(state.pen, object), Select(state.brush, object), Select(state.font, object)}) {
        if (before)
            return before;
    }
    return SelectBitmap(*context, object);
}

GdiColor SetTextColor(DeviceContext dc, GdiColor color)
{
    return Exchange(dc, &DrawingState::textColor, color);
}

GdiColor SetBkColor(DeviceContext dc, GdiColor color)
{
    return Exchange(dc, &DrawingState::backColor, color);
}

int32_t SetBkMode(DeviceContext dc, int32_t mode)
{
    // 0 is neither mode, so it marks a refusal, and the present mode stays.
    return mode == TRANSPARENT || mode == OPAQUE ? Exchange(dc, &DrawingState::backMode, mode) : 0;
}

int32_t SetROP2(DeviceContext dc, int32_t mode)
{
    return mode == R2_COPYPEN || mode == R2_NOTXORPEN ? Exchange(dc, &DrawingState::mixMode, mode) : 0;
}

bool SetWindowOrgEx(DeviceContext dc, int32_t x, int32_t y, PixelPoint* before)
{
    ContextRecord* context = ContextRecord::Of(dc);
    if (!context)
        return false;
    // Only x and y are captured; the caller's pointer may be long gone when the metafile is
    // played.
    if (context->recording)
        context->recording->calls.push_back([=](DeviceContext to) { SetWindowOrgEx(to, x, y, nullptr); });
    const PixelPoint previous = std::exchange(context->state.windowOrigin, {x, y});
    if (before)
        *before = previous;
    return true;
}

int32_t SetMapMode(DeviceContext dc, int32_t mode)
{
    return mode >= MM_TEXT && mode <= MM_ANISOTROPIC ? Exchange(dc, &DrawingState::mapMode, mode) : 0;
}

bool SetWindowExtEx(DeviceContext dc, int32_t width, int32_t height, PixelSize* before)
{
    if (!SetExtent(dc, &DrawingState::windowExtent, {width, height}, before))
        return false;
    // Recorded even when this context's map mode left its extent alone, so that the mode of the
    // context it is played on decides. The lookup cannot fail here, since SetExtent has just found
    // the context.
    if (MetafileRecord* recording = ContextRecord::Of(dc)->recording.get())
        recording->calls.push_back([=](DeviceContext to) { SetWindowExtEx(to, width, height, nullptr); });
    return true;
}

bool SetViewportExtEx(DeviceContext dc, int32_t width, int32_t height, PixelSize* before)
{
    return SetExtent(dc, &DrawingState::viewportExtent, {width, height}, before);
}

int32_t GetDeviceCaps(DeviceContext dc, int32_t item)
{
    const ContextRecord* context = ContextRecord::Of(dc);
    if (!context)
        return 0;
    if (context->printer)
        return context->printer->Capability(item);
    // An area without a surface answers with its own size; otherwise the size is that of the
    // pixels drawn on.
    const PixelSize size = context->area && !context->area->surface ? context->area->size : context->Pixels().size;
    switch (item) {
    case TECHNOLOGY:
        return DT_RASDISPLAY;
    case HORZRES:
        return size.width;
    case VERTRES:
        return size.height;
    case BITSPIXEL:
        return context->Depth();
    case PLANES:
        return 1;
    case NUMCOLORS:
        return context->Depth() == 1 ? 2 : -1;
    case LOGPIXELSX:
    case LOGPIXELSY:
        return 96;
    default:
        return 0;
    }
}

uint32_t GdiSetBatchLimit(uint32_t limit)
{
    static uint32_t current = 20;
    // The limit is one for the whole program and is only remembered. Starting from 20, a call with
    // 5 answers 20, and a following 0 answers 5 and puts 20 back.
    return std::exchange(current, limit == 0 ? 20 : limit);
}
