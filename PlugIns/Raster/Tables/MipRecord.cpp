/*
 * Keeps the record of a mipmapped table: where its levels lie, which one is current and how far
 * the level of detail is shifted. NiMipStartRecord describes level 0 and reserves the size, then
 * NiMipInitRecord derives the remaining fields from byteSize and biasFixed, so these must be set
 * before it. LayOut replaces the reserved size once the levels are known.
 */
#include "PlugIns/Raster/Tables/MipRecord.h"

#include "PlugIns/Raster/Library/Core/Numbers.h"
#include "PlugIns/Raster/Tables/Samplers/CubeSamplers.h"

namespace {

constexpr uint64_t kBlockBytes = 16384;
constexpr NiStatus kNotMipped = TABLE_ERROR | TABLE_NOT_MIPPED;

// Down to where the smaller side is 1. A table that is so from the start still gets a second level.
uint64_t TexelsOfFullPyramid(NiMipLevel level)
{
    // For 8 by 4 the levels are 8 by 4, 4 by 2 and 2 by 1, so the answer is 32 + 8 + 2 = 42.
    uint64_t texels = level.TexelCount();
    do {
        level = level.Halved();
        texels += level.TexelCount();
    } while (level.width > 1 && level.height > 1);
    return texels;
}

} // namespace

bool NiMipRecord::LayOut(int32_t elementBytes)
{
    uint64_t offset = 0;
    for (int index = 0; index < levelCount; ++index) {
        // Cut to 32 bits here; the sum in 64 bits tells at the end whether that lost anything.
        // With 4 bytes a texel, levels of 8 by 4, 4 by 2 and 1 by 1 start at 0, 128 and 160.
        level[index].offset = uint32_t(offset);
        offset += level[index].TexelCount() * elementBytes;
    }
    byteSize = uint32_t(offset);
    return offset <= UINT32_MAX;
}

NiMipRecord* NiMipRecordOf(const NiTable* table)
{
    return table->Has(NiTable::mipMapped) ? table->extra.mip : nullptr;
}

NiStatus NfTableGetLevel(const NiTable* table, int32_t& level)
{
    const NiMipRecord* mip = NiMipRecordOf(table);
    if (!mip)
        return kNotMipped;
    level = mip->currentLevel;
    return NI_OK;
}

NiStatus NfTableSetLevel(NiTable* table, int32_t level)
{
    NiMipRecord* mip = NiMipRecordOf(table);
    if (!mip)
        return kNotMipped;
    if (level < 0 || level >= mip->levelCount)
        return TABLE_ERROR | INVALID_ARGUMENT;
    mip->currentLevel = level;
    return NI_OK;
}

NiStatus NfTableSetMipBias(NiTable* table, float bias)
{
    NiMipRecord* mip = NiMipRecordOf(table);
    if (!mip)
        return kNotMipped;
    mip->bias = bias;
    // Both forms have to change together: files hold the fixed one, from which NiMipInitRecord
    // makes the other.
    mip->biasFixed = NiToFixed(bias);
    return NI_OK;
}

int32_t NiMipElementBytes(const NiTable* table)
{
    if (!table->IsFile())
        return table->elemSize;
    return table->organisation == NiOrganisation::BumpMipFile ? sizeof(NiBumpTexel) : sizeof(NiRGBA8);
}

void NiMipInitRecord(NiTable* table)
{
    NiMipRecord& mip = *table->extra.mip;
    // Rounds up, so 16385 bytes take 2 blocks.
    mip.blockCount = uint16_t((mip.byteSize + kBlockBytes - 1) / kBlockBytes);
    mip.faceWidth = int16_t(table->size[0] / kNiCubeFaces);
    mip.elemBytes = uint16_t(NiMipElementBytes(table));
    mip.currentLevel = 0;
    mip.bias = float(mip.biasFixed) / kNiFixedOne;
}

NiStatus NiMipStartRecord(NiTable* table)
{
    // Levels keep their sides in 16 signed bits. A side of 32767 reaches 1 after 14 halvings,
    // which makes just the 15 levels of kMaxLevels.
    if (table->size[0] > INT16_MAX || table->size[1] > INT16_MAX)
        return TABLE_ERROR | INVALID_ARGUMENT;
    NiMipRecord& mip = *table->extra.mip;
    mip.levelCount = 1;
    mip.level[0] = {int16_t(table->size[0]), int16_t(table->size[1])};
    mip.baseSize = std::min(mip.level[0].width, mip.level[0].height);

    const uint64_t texels = table->IsFile() ? mip.level[0].TexelCount() : TexelsOfFullPyramid(mip.level[0]);
    const uint64_t bytes = texels * NiMipElementBytes(table);
    if (bytes > UINT32_MAX)
        return TABLE_ERROR | NO_MEMORY;
    mip.byteSize = uint32_t(bytes);
    NiMipInitRecord(table);
    return NI_OK;
}
