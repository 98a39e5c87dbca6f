/*
 * Builds the levels of a mipmapped table from an image, either as colours or as slopes for bump
 * mapping. Both entry points check the image, let NiMipTargetNew settle the number of levels and
 * set up the target, and call Begin to lay the levels out. They then put level 0 where TexelsOf(0)
 * points, and Complete makes each further level from the one before. For a file one buffer holds
 * these levels in turn, so a level has to be stored before the next replaces it.
 */
#include "PlugIns/Raster/Tables/Pyramids.h"

#include "PlugIns/Raster/Library/Core/Array.h"
#include "PlugIns/Raster/Tables/MipRecord.h"
#include "PlugIns/Raster/Tables/Options.h"
#include "PlugIns/Raster/Tables/Rows.h"

#include <bit>
#include <cstring>

namespace {

constexpr float kBrightnessPerUnit = 0.0013071896f; // one over the sum of a white pixel's three bytes

bool IsImage(const NiTable* table)
{
    return table->dimsMinus1 == 1 && (table->dataType == NiDataType::RGBA8 || table->dataType == NiDataType::RGB8);
}

// The mean of four bytes in each of the four lanes at once, every other lane in one sum.
NiRGBA8 Mean(NiRGBA8 a, NiRGBA8 b, NiRGBA8 c, NiRGBA8 d)
{
    // Each sum has 16 bits to itself and four bytes reach at most 1020, so no lane spills into the
    // next. The masks after the division remove the bits that slid down from the lane above.
    // Fractions are dropped: 1, 2, 2 and 2 give 1.
    constexpr uint32_t kEvenLanes = 0x00ff00ff;
    uint32_t even = 0, odd = 0;
    for (const NiRGBA8 texel : {a, b, c, d}) {
        even += std::bit_cast<uint32_t>(texel) & kEvenLanes;
        odd += std::bit_cast<uint32_t>(texel) >> 8 & kEvenLanes;
    }
    return std::bit_cast<NiRGBA8>((even / 4 & kEvenLanes) | (odd / 4 & kEvenLanes) << 8);
}

NiRGB8 Mean(NiRGB8 a, NiRGB8 b, NiRGB8 c, NiRGB8 d)
{
    return {uint8_t((a.r + b.r + c.r + d.r) / 4), uint8_t((a.g + b.g + c.g + d.g) / 4),
            uint8_t((a.b + b.b + c.b + d.b) / 4)};
}

NiBumpTexel Mean(NiBumpTexel a, NiBumpTexel b, NiBumpTexel c, NiBumpTexel d)
{
    return {(a.u + b.u + c.u + d.u) / 4, (a.v + b.v + c.v + d.v) / 4};
}

// `to` may be `from`: a texel is written only when those before it have been read.
template<class Texel>
void Halve(const uint8_t* from, const NiMipLevel& level, uint8_t* to)
{
    const NiMipLevel half = level.Halved();
    // A side of 1 has no neighbour, so its offset is 0 and the same texel counts twice. Of an odd
    // side the last column or row is left out: a width of 5 gives 2 texels, from columns 0 to 3.
    const int32_t right = level.width > 1, below = level.height > 1 ? level.width : 0;
    Texel* out = reinterpret_cast<Texel*>(to);
    for (int32_t y = 0; y < half.height; ++y) {
        const Texel* block = reinterpret_cast<const Texel*>(from) + size_t(2 * y) * level.width;
        for (int32_t x = 0; x < half.width; ++x, block += 2)
            *out++ = Mean(block[0], block[right], block[below], block[below + right]);
    }
}

void AverageAll(const uint8_t* from, const NiMipLevel& level, int32_t channels, uint8_t* to)
{
    for (int32_t channel = 0; channel < channels; ++channel) {
        // In 64 bits, as the bytes of a large level add up to more than 32 bits hold.
        uint64_t sum = 0;
        for (size_t texel = 0; texel < level.TexelCount(); ++texel)
            sum += from[texel * channels + channel];
        // `to` may be `from` here too: this byte belongs to a channel whose sum is done, and the
        // later channels don't read it.
        to[channel] = uint8_t(sum / level.TexelCount());
    }
}

// Where the levels are computed: in a memory table's own storage; for a file, each over the one before in a buffer.
class PyramidBuilder {
public:
    enum class Top { Halved, OneTexel };

    explicit PyramidBuilder(NiTable* target) : target(target), mip(*target->extra.mip) {}

    // Needs the sides of level 0 in the record and has to come before TexelsOf and Complete. With
    // OneTexel the last level is 1 by 1 whatever halving gives: 8 by 4, 4 by 2, 1 by 1.
    NiStatus Begin(int32_t levelCount, Top top)
    {
        mip.levelCount = int16_t(levelCount);
        for (int32_t level = 1; level < levelCount; ++level)
            mip.level[level] = mip.level[level - 1].Halved();
        if (top == Top::OneTexel && levelCount > 1)
            mip.level[levelCount - 1] = {1, 1};
        if (!mip.LayOut(NiMipElementBytes(target)))
            return TABLE_ERROR | NO_MEMORY;
        // The buffer holds texels in the target's data type, while LayOut counts them as the
        // storage has them; in a file the two sizes may differ.
        const bool hasRoom = !target->IsFile() || buffer.Resize(mip.level[0].TexelCount() * target->elemSize);
        return hasRoom ? NI_OK : TABLE_ERROR | NO_MEMORY;
    }

    uint8_t* TexelsOf(int32_t level) const
    {
        return target->IsFile() ? buffer.data() : target->data + mip.level[level].offset;
    }

    // With level 0 in its place. `reduce(from, level, to)` makes the level behind `level`.
    template<class Reduce>
    NiStatus Complete(Reduce reduce)
    {
        NiStatus status = Store(0);
        // Ends at the first level that can't be stored, and the caller gets that status.
        for (int32_t level = 1; level < mip.levelCount && !status; ++level) {
            reduce(TexelsOf(level - 1), level - 1, TexelsOf(level));
            status = Store(level);
        }
        // Store moved the current level along; later reads of rows should begin at the base again.
        mip.currentLevel = 0;
        return status ? status : NiTableFinish(target);
    }

private:
    NiStatus Store(int32_t level)
    {
        mip.currentLevel = level;
        return target->IsFile() ? NiWriteLevel(target, buffer.data()) : NI_OK;
    }

    NiTable* target;
    NiMipRecord& mip;
    NiArray<uint8_t> buffer;
};

bool IsOpaque(const uint8_t* texels, size_t count)
{
    return std::ranges::all_of(std::span(reinterpret_cast<const NiRGBA8*>(texels), count),
                               [](NiRGBA8 texel) { return texel.a == kNiOpaqueAlpha; });
}

// The two neighbours whose difference is the slope at a place.
struct Step {
    int32_t from, to;
};

// In a size of 4, index 3 pairs with 0 if the image repeats, else the pair is 2 and 3, so the last
// slope equals the one before. A size of 1 gives the same place twice and thus a slope of 0.
Step StepAt(int32_t index, int32_t size, bool repeat)
{
    if (index + 1 < size)
        return {index, index + 1};
    return repeat ? Step{index, 0} : Step{std::max(index - 1, 0), index};
}

void ComputeSlopes(const uint8_t* pixels, int32_t pixelBytes, NiExtent extent, bool repeat, NiBumpTexel* slopes)
{
    // Takes three bytes of a pixel, so alpha plays no part, and white comes out as about 1.
    const auto brightness = [&](int32_t x, int32_t y) {
        const uint8_t* pixel = pixels + extent.IndexOf({x, y}) * pixelBytes;
        return float(pixel[0] + pixel[1] + pixel[2]) * kBrightnessPerUnit;
    };
    for (int32_t y = 0; y < extent.height; ++y) {
        const Step down = StepAt(y, extent.height, repeat);
        for (int32_t x = 0; x < extent.width; ++x) {
            const Step across = StepAt(x, extent.width, repeat);
            // The signs differ: u is here less right, v is below less here. Times the side, a
            // slope is the change over the whole image: from black to white between neighbours in
            // a width of 4, u is -4.
            const float here = brightness(across.from, down.from);
            *slopes++ = {(here - brightness(across.to, down.from)) * float(extent.width),
                         (brightness(across.from, down.to) - here) * float(extent.height)};
        }
    }
}

NiStatus ReadSlopes(NiTable* image, bool repeat, NiBumpTexel* slopes)
{
    const NiExtent extent = NiTableLevelExtent(image);
    NiArray<uint8_t> copy;
    // An image in memory is read where it lies; one in a file needs a copy, as the slopes look at
    // two rows at once.
    if (image->IsFile()) {
        if (!copy.Resize(extent.Area() * image->elemSize))
            return TABLE_ERROR | NO_MEMORY;
        if (NiStatus status = NiReadLevel(image, copy.data()))
            return status;
    }
    ComputeSlopes(image->IsFile() ? copy.data() : NiTableElemAddr(image, {}), image->elemSize, extent, repeat, slopes);
    return NI_OK;
}

NiStatus CheckImage(const NiTable* image)
{
    if (!IsImage(image))
        return TABLE_ERROR | NOT_SUPPORTED;
    // Has to be refused here: NiMipTargetNew answers NI_OK for an empty image without setting up
    // the target or the plan.
    return image->IsEmpty() ? TABLE_ERROR | INVALID_ARGUMENT : NI_OK;
}

} // namespace

NiStatus NiMipTargetNew(const NiTable* image, NiTable* target, const char* name, int32_t mode, const char* descriptor,
                        NiDataType dataType, NiOrganisation organisation, NiMipPlan& plan)
{
    float bias = 0;
    const NiOptionRecord options[] = {
        {"bias", &bias, PT_FLOAT}, {"levels", &plan.levelCount, PT_INT}, {"repeat", &plan.repeat, PT_INT}, {}};
    if (NiStatus status = NiParseOptions(options, descriptor); status || image->IsEmpty())
        return status;

    const NiExtent extent = NiTableLevelExtent(image);
    plan.baseSize = std::min(extent.width, extent.height);
    // At least 1, so a side of 1 still gets a second level, for which a memory table has reserved
    // room.
    const int32_t halvings = std::max(int32_t(std::bit_width(uint32_t(plan.baseSize))) - 1, 1);
    // `levels` counts the levels behind the base, and a negative number asks for all of them. For
    // 64 by 16 there are 4 halvings: 3 gives 4 levels, -1 gives 5, and 0 leaves the base alone.
    plan.levelCount = (plan.levelCount < 0 ? halvings : std::min(plan.levelCount, halvings)) + 1;

    const int32_t sizes[] = {extent.width, extent.height};
    if (NiStatus status =
            NfTableInit(target, dataType, sizes, organisation, name, (mode & kNiOpenExclusive) | kNiOpenReadWrite))
        return status;
    // Must follow NfTableInit, since the bias is kept in the mip record.
    if (NiStatus status = NfTableSetMipBias(target, bias))
        return status;
    return NiTableFinish(target);
}

NiStatus NfImageToTexture(NiTable* image, NiTable* target, const char* name, int32_t mode, const char* descriptor)
{
    if (NiStatus status = CheckImage(image))
        return status;
    NiMipPlan plan;
    const NiOrganisation organisation = target->IsFile() ? NiOrganisation::MipFile : NiOrganisation::MipMap;
    if (NiStatus status = NiMipTargetNew(image, target, name, mode, descriptor, image->dataType, organisation, plan))
        return status;
    PyramidBuilder builder(target);
    if (NiStatus status = builder.Begin(plan.levelCount, PyramidBuilder::Top::OneTexel))
        return status;
    if (NiStatus status = NiReadLevel(image, builder.TexelsOf(0)))
        return status;

    const NiMipLevel* levels = target->extra.mip->level;
    const bool hasAlpha = image->dataType == NiDataType::RGBA8;
    // Has to be asked before Complete, which for a file overwrites level 0 in the buffer.
    target->Set(NiTable::opaque, !hasAlpha || IsOpaque(builder.TexelsOf(0), levels[0].TexelCount()));
    return builder.Complete([&](const uint8_t* from, int32_t level, uint8_t* to) {
        // The last level is a single texel, so it takes the mean of the whole level before it.
        // With levels=1 on 64 by 64, that is the base itself.
        if (level + 1 == plan.levelCount - 1)
            AverageAll(from, levels[level], target->elemSize, to);
        else
            (hasAlpha ? Halve<NiRGBA8> : Halve<NiRGB8>)(from, levels[level], to);
    });
}

NiStatus NfImageToBump(NiTable* image, NiTable* target, const char* name, int32_t mode, const char* descriptor)
{
    if (NiStatus status = CheckImage(image))
        return status;
    NiMipPlan plan;
    const NiOrganisation organisation = target->IsFile() ? NiOrganisation::BumpMipFile : NiOrganisation::MipMap;
    if (NiStatus status = NiMipTargetNew(image, target, name, mode, descriptor, NiDataType::Bump, organisation, plan))
        return status;
    // With Halved the last level may stay longer than one texel, such as 2 by 1, so Halve does for
    // all of them.
    PyramidBuilder builder(target);
    if (NiStatus status = builder.Begin(plan.levelCount, PyramidBuilder::Top::Halved))
        return status;
    if (NiStatus status = ReadSlopes(image, plan.repeat != 0, reinterpret_cast<NiBumpTexel*>(builder.TexelsOf(0))))
        return status;

    return builder.Complete([&](const uint8_t* from, int32_t level, uint8_t* to) {
        Halve<NiBumpTexel>(from, target->extra.mip->level[level], to);
    });
}
