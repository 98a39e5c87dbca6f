/*
 * Samples images at a point, bilinearly, or between two mip levels. Spot first applies the table's
 * address mode to the coordinates and decides whether they hit the table at all; it then turns
 * them into taps for a grid of whatever size it is given. Sample runs the filter on a hit, settles
 * the result and stores it, or stores zero channels on a miss, which is no error. The exported
 * functions only choose texel type, filter and edge rules.
 */
#include "PlugIns/Raster/Tables/Samplers/LevelOfDetail.h"
#include "PlugIns/Raster/Tables/Samplers/Samplers.h"
#include "PlugIns/Raster/Tables/Samplers/Taps.h"

namespace {

// The samplers differ in two details at the edges.
struct EdgeRules {
    float lowestT = 0; // is outside already
    bool zeroIsInOddTile = false;
};
constexpr EdgeRules kPlainEdges;
constexpr EdgeRules kRGBA8TableEdges{.lowestT = kNiFirstT};
constexpr EdgeRules kMipEdges{.zeroIsInOddTile = true};

// A pair of texture coordinates under the address mode of a table.
class Spot {
public:
    Spot(const NiTable& table, const float* st, EdgeRules rules) : table(table), rules(rules), s(st[0]), t(st[1])
    {
        // The finite test has to come first. Wrapping accepts any finite pair as it is, while
        // BringInside may change s and t.
        hitsTable = NiIsFinite(st) && (Wraps() || BringInside());
    }

    bool HitsTable() const { return hitsTable; }
    NiTap Across(int32_t width) const { return Tap(float(width) * s, width, NiTable::mirrorS, s); }
    // Rows are counted against t, so x uses 1 - t, but the tile is judged by t itself.
    NiTap Down(int32_t height) const { return Tap(float(height) * (1 - t), height, NiTable::mirrorT, t); }

    template<class Texels>
    NiChannels BilinearIn(const NiTexelGrid<Texels>& grid) const
    {
        return grid.Bilinear(Across(grid.width), Down(grid.height));
    }

private:
    bool Wraps() const { return table.Has(NiTable::wrap | NiTable::mirrorS | NiTable::mirrorT); }

    bool BringInside()
    {
        if (table.Has(NiTable::clamp)) {
            s = NiClampS(s);
            t = NiClampT(t, rules.lowestT);
            return true;
        }
        if (s < 0 || s >= 1)
            return false;
        // A t of 0 would give x = height, one behind the last row, so it is moved to kNiFirstT.
        // Since that is done after the test, 0 is a hit even where `lowestT` is above it.
        if (t != 0)
            return t > rules.lowestT && t < 1;
        t = kNiFirstT;
        return true;
    }

    bool IsInOddTile(float coordinate) const
    {
        // The cast truncates towards zero, so negative coordinates are moved down by one first:
        // -0.5 becomes -1.5 and then tile -1, which is odd. Without this it would share tile 0
        // with 0.5.
        if (coordinate < 0 || (coordinate == 0 && rules.zeroIsInOddTile))
            coordinate -= 1;
        // The size test guards the cast, which is undefined for values that an int32_t can't hold.
        // The remainder of a negative odd number is -1, hence the comparison with 0.
        return std::fabs(coordinate) < kNiHugeCoordinate && int32_t(coordinate) % 2 != 0;
    }

    NiTap Tap(float x, int32_t size, NiTable::Flag mirror, float coordinate) const
    {
        if (!Wraps())
            return NiEdgeTap(x, size);
        // Each axis is decided by itself: one without its own mirror flag is wrapped, even if the
        // other is mirrored.
        return table.Has(mirror) ? NiMirroredTap(x, size, IsInOddTile(coordinate)) : NiWrappedTap(x, size);
    }

    const NiTable& table;
    EdgeRules rules;
    float s, t;
    bool hitsTable;
};

template<class Texels, class Filter>
[[gnu::flatten]] NiStatus Sample(const NiTable* table, const float* st, EdgeRules rules, void* out, Filter filter)
{
    const Spot spot(*table, st, rules);
    // The filter reads texels, so it must not run on a miss.
    NiStoreChannels<Texels>(spot.HitsTable() ? Texels::Settle(filter(spot)) : NiChannels{}, out);
    return NI_OK;
}

template<class Texels>
NiStatus SamplePoint(const NiTable* table, const float* st, void* out)
{
    // RowCount rather than size[1], as point sampling is also chosen for tables of one axis. Of
    // each tap only the index is used.
    const NiTexelGrid<Texels> grid{table->data, table->size[0], table->RowCount()};
    return Sample<Texels>(table, st, kPlainEdges, out, [&](const Spot& spot) {
        return grid.At(spot.Across(grid.width).index, spot.Down(grid.height).index);
    });
}

template<class Texels>
NiStatus SampleBilinear(const NiTable* table, const float* st, EdgeRules rules, void* out)
{
    const NiTexelGrid<Texels> grid{table->data, table->size[0], table->size[1]};
    return Sample<Texels>(table, st, rules, out, [&](const Spot& spot) { return spot.BilinearIn(grid); });
}

template<class Texels>
NiStatus SampleTrilinear(const NiTable* table, const float* st, const void* footprint, void* out)
{
    int32_t pair[2];
    float fraction;
    // Needs the table's mip record. The footprint is read as a single float; null means level 0.
    NiMipLevels(table->extra.mip, static_cast<const float*>(footprint), &pair, &fraction, 1);
    const auto gridOf = [table](int32_t index) {
        const NiMipLevel& level = table->extra.mip->level[index];
        return NiTexelGrid<Texels>{table->data + level.offset, level.width, level.height};
    };
    // One Spot serves both levels, because it keeps s and t unscaled: s = 0.25 is x = 16 in a
    // level 64 wide and x = 8 in one 32 wide.
    return Sample<Texels>(table, st, kMipEdges, out, [&](const Spot& spot) {
        const NiChannels finer = spot.BilinearIn(gridOf(pair[0]));
        // At a fraction of 0 the second level would add nothing, so its texels are not read.
        return fraction == 0 ? finer : NiMix(finer, spot.BilinearIn(gridOf(pair[1])), fraction);
    });
}

} // namespace

// The unnamed argument is the footprint, which only the mip samplers use; it is there so that all
// of them fit one function type.
NiStatus NiSamplePointRGBA8(const NiTable* table, const float* st, const void*, void* out)
{
    return SamplePoint<NiRGBA8Texels>(table, st, out);
}

NiStatus NiSamplePointRGB8(const NiTable* table, const float* st, const void*, void* out)
{
    return SamplePoint<NiRGB8Texels>(table, st, out);
}

NiStatus NiSamplePointBump(const NiTable* table, const float* st, const void*, void* out)
{
    return SamplePoint<NiBumpTexels>(table, st, out);
}

NiStatus NiSample2DRGBA8(const NiTable* table, const float* st, const void*, void* out)
{
    // Of the plain bilinear samplers, only this one has a raised `lowestT`: without wrap or clamp,
    // a t above 0 but not above kNiFirstT misses.
    return SampleBilinear<NiRGBA8Texels>(table, st, kRGBA8TableEdges, out);
}

NiStatus NiSample2DRGB8(const NiTable* table, const float* st, const void*, void* out)
{
    return SampleBilinear<NiRGB8Texels>(table, st, kPlainEdges, out);
}

NiStatus NiSample2DBump(const NiTable* table, const float* st, const void*, void* out)
{
    return SampleBilinear<NiBumpTexels>(table, st, kPlainEdges, out);
}

NiStatus NiSampleMipRGBA8(const NiTable* table, const float* st, const void* footprint, void* out)
{
    return SampleTrilinear<NiRGBA8Texels>(table, st, footprint, out);
}

NiStatus NiSampleMipRGB8(const NiTable* table, const float* st, const void* footprint, void* out)
{
    return SampleTrilinear<NiRGB8Texels>(table, st, footprint, out);
}

NiStatus NiSampleMipBump(const NiTable* table, const float* st, const void* footprint, void* out)
{
    return SampleTrilinear<NiBumpTexels>(table, st, footprint, out);
}
