/*
 * Keeps pixel sets behind region handles, moves them and sets them as clips. Handles are looked up
 * anew in each call.
 */
#include "Platform/Gdi/Regions.h"

#include "Platform/Gdi/ContextRecord.h"

namespace {

PixelRegion UprightRect(int32_t left, int32_t top, int32_t right, int32_t bottom)
{
    return BroughtNear({std::min(left, right), std::min(top, bottom), std::max(left, right), std::max(top, bottom)});
}

} // namespace

RegionHandle CreateRectRgn(int32_t left, int32_t top, int32_t right, int32_t bottom)
{
    return CreateRegion(UprightRect(left, top, right, bottom));
}

RegionHandle CreateRegion(const PixelRegion& set)
{
    return AddObject(std::make_shared<RegionRecord>(set));
}

PixelRegion& RegionOf(RegionHandle region)
{
    static PixelRegion none;
    const auto record = FindObject<RegionRecord>(region);
    if (record)
        return record->set;
    // The caller can write through the reference, so whatever an earlier one left in none is
    // removed first.
    none.Clear();
    return none;
}

bool OffsetRgn(RegionHandle region, int32_t dx, int32_t dy)
{
    const auto record = FindObject<RegionRecord>(region);
    if (record) {
        const PixelRect by = BroughtNear({dx, dy, 0, 0});
        record->set.Move(by.TopLeft());
        // Keeps coordinates from growing with repeated moves. Pixels cut off here are lost and do
        // not return when the region is moved back.
        record->set.Intersect(PixelRect{-kFarAway, -kFarAway, kFarAway, kFarAway});
    }
    return record && !record->set.IsEmpty();
}

bool SelectClipRgn(DeviceContext dc, RegionHandle region)
{
    ContextRecord* context = ContextRecord::Of(dc);
    const auto record = FindObject<RegionRecord>(region);
    // A null handle passes and removes the clip, while an unknown one fails and leaves it.
    if (!context || (region && !record))
        return false;
    context->SetClip(record ? std::optional(record->set) : std::nullopt);
    return true;
}
