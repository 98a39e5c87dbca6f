/*
 * Fits the stems of one glyph to whole pixels. PlaceStems measures each stem, ties horizontal ones
 * to alignment zones where it can, and then has the remaining ones placed with regard to the
 * counters between them. The results stay in the object, so PlaceStems has to run before Apply,
 * which hands a chosen set of them to the transform as hints. The transform should still have the
 * scales that the stems were measured with.
 */
#include "Fonts/Type1/Hints/StemHinter.h"

#include "Fonts/Type1/Hints/CounterControl.h"

namespace {

constexpr double kSnapsWithin = 0.4;   // pixels: a stem so near to a standard width has that
constexpr double kFarthestEdge = 4096; // pixels; sums of a few edges still fit 16.16

Fixed Pixels(double pixels)
{
    return FixedFromDouble(std::clamp(pixels, -kFarthestEdge, kFarthestEdge));
}

// The font's main width is the first, and so wins.
double SnapWidth(double width, const std::vector<double>& standardWidths, double scale)
{
    // The tolerance is in pixels, so snapping fades as the size grows. For a standard width of 80,
    // a width of 84 is 0.2 pixels off at a scale of 0.05 and becomes 80; at 0.2 it is 0.8 off and
    // stays.
    const auto found = std::ranges::find_if(standardWidths,
                                            [&](double each) { return std::abs(each - width) * scale < kSnapsWithin; });
    return found == standardWidths.end() ? width : *found;
}

// From the first to the last point of the outline that lies on one of its edges.
void MeasureExtent(StemRecord& stem, const GlyphDesign& glyph)
{
    Fixed start = INT32_MAX, end = INT32_MIN;
    for (const PVXPoint& point : glyph.points) {
        const auto [across, along] =
            stem.direction == kHorizontalStem ? std::pair(point.y, point.x) : std::pair(point.x, point.y);
        if (across == stem.lower || across == stem.upper) {
            start = std::min(start, along);
            end = std::max(end, along);
        }
    }
    // With no point on the edges, or all of them at one place, the stem keeps its default extent.
    if (start < end) {
        stem.extentStart = start;
        stem.extentEnd = end;
    }
}

bool HaveCounter(const StemRecord& lower, const StemRecord& upper)
{
    // Strictly below, so stems that touch or overlap have no counter, and two stems make one in
    // one order only.
    return lower.direction == upper.direction && lower.upper < upper.lower && !lower.IsEdge() && !upper.IsEdge();
}

} // namespace

void StemHinter::PlaceStems(const GlyphDesign& glyph, const RasterTransform& transform)
{
    scales = transform.Scales();
    stems.clear();
    aligned.reset();
    for (const StemHint& hint : glyph.stems) {
        StemRecord& stem = stems.emplace_back(MeasureStem(hint));
        // Zones are heights, so vertical stems are never tried.
        aligned[stems.size() - 1] = stem.direction == kHorizontalStem && AlignToZone(stem);
    }
    // From here on the vector must not grow, because counters point at its stems.
    if (font.hasCrowdedStems && glyph.counterGroups.empty())
        PlaceCounterHints(glyph);
    else
        ReadCounterGroups(glyph);
}

// Where two get in each other's way, the one in a zone wins.
void StemHinter::Apply(const StemSet& set, RasterTransform& transform) const
{
    transform.ClearHints();
    // HintMap::Add refuses what conflicts with an earlier stem, hence the aligned ones go first.
    for (const StemSet& part : {set & aligned, set & ~aligned}) {
        for (size_t i = 0; i < stems.size(); ++i) {
            if (part[i] && transform.CanHint(stems[i].direction))
                transform.AddHint(stems[i]);
        }
    }
}

StemRecord StemHinter::MeasureStem(const StemHint& hint) const
{
    const double scale = scales[hint.direction], lower = FixedToDouble(hint.lower), upper = FixedToDouble(hint.upper);
    StemRecord stem = {hint.direction, hint.lower, hint.upper, Pixels(lower * scale), Pixels(upper * scale)};
    // A single edge keeps a width of 0, and so PlaceAt puts both its sides in one place.
    if (!stem.IsEdge()) {
        const double width = SnapWidth(upper - lower, font.standardWidths[hint.direction], scale);
        // Never thinner than a pixel. A width of 80 units at a scale of 0.02 is 1.6 pixels and
        // becomes 2; the half width is then 1.5 / 0.02 / 2 = 37.5 units.
        stem.width = std::max(RoundToWhole(Pixels(width * scale)), kFixedOne);
        stem.nominalHalfWidth = FixedFromDouble(FixedToDouble(stem.width - kFixedHalf) / scale / 2);
    }
    return stem;
}

bool StemHinter::AlignToZone(StemRecord& stem) const
{
    const double scale = scales[kHorizontalStem];
    for (const AlignmentZone& zone : font.zones) {
        // With this sign an overshoot is positive away from the letter, in top and bottom zones
        // alike.
        const int outwards = zone.isTop ? 1 : -1;
        const double overshoot = outwards * (FixedToDouble(zone.isTop ? stem.upper : stem.lower) - zone.flat);
        if (overshoot < -font.blueFuzz || overshoot > outwards * (zone.overshoot - zone.flat) + font.blueFuzz)
            continue;
        // At a scale of 0.05, an upper edge at 708 over a flat 700 overshoots by 0.4 pixels, which
        // rounds to 0; but 8 units reach a blueShift of 7, so it gets a pixel and lies at 35 + 1 =
        // 36.
        const Fixed least = overshoot >= font.blueShift ? kFixedOne : 0;
        const Fixed beyond = scale < font.blueScale ? 0 : std::max(RoundToWhole(Pixels(overshoot * scale)), least);
        const Fixed edge = RoundToWhole(Pixels(zone.flat * scale)) + outwards * beyond;
        // The edge in the zone is fixed, and the width extends from it into the letter.
        stem.PlaceAt(zone.isTop ? edge - stem.width : edge);
        return true;
    }
    return false;
}

// A stem in the middle of a group that is placed already ends one chain and begins the next.
void StemHinter::ReadCounterGroups(const GlyphDesign& glyph)
{
    std::vector<CounterRecord> counters;
    for (const std::vector<size_t>& group : glyph.counterGroups) {
        counters.clear();
        // The stems' chainLink points into this vector, so it must not move while it is filled; a
        // group has fewer counters than stems.
        counters.reserve(group.size());
        for (size_t i = 0; i < group.size(); ++i) {
            StemRecord& stem = stems[group[i]];
            const bool isLinked = i > 0 && HaveCounter(stems[group[i - 1]], stem);
            stem.chainLink = isLinked ? &counters.emplace_back(stems[group[i - 1]], stem) : nullptr;
        }
        // Backwards, so that a chain is entered at its last stem, from which the links lead down.
        // A counter with both stems placed is passed over.
        for (auto counter = counters.rbegin(); counter != counters.rend(); ++counter) {
            if (!counter->upper->isPlaced || !counter->lower->isPlaced)
                SolveCounterChain(*counter->upper, FixedFromDouble(font.expansionFactor));
        }
    }
    AdjustFreeStemWidths(stems, scales);
}

void StemHinter::PlaceCounterHints(const GlyphDesign& glyph)
{
    std::vector<CounterRecord> counters;
    for (StemRecord& lower : stems) {
        // Counters point at the stems, so an extent measured in a later turn is there too when
        // ApplyCounterControl runs.
        MeasureExtent(lower, glyph);
        for (StemRecord& upper : stems) {
            if (HaveCounter(lower, upper))
                counters.emplace_back(lower, upper);
        }
    }
    ApplyCounterControl(stems, std::move(counters), FixedFromDouble(font.expansionFactor), scales);
}
