/*
 * Turns hint commands into a list of distinct stems, and into sets and groups that name stems by
 * their index in it. Stems are added to the last hint set until ReplaceHints opens another.
 * Counter data is first gathered over any number of calls, then read from its end by
 * EndCounterData. Whatever exceeds a limit or runs short sets hasHintingFailed and lets the
 * recording go on.
 */
#include "Fonts/Type1/HintRecorder.h"

namespace {

constexpr double kTopEdge = -20, kBottomEdge = -21; // as widths: the stem has only that edge
constexpr size_t kMostCounterGroups = 63;

} // namespace

HintRecorder::HintRecorder(GlyphDesign& design) : design(design)
{
    design.stems.clear();
    // One empty set is there from the start, so that back() is valid before any ReplaceHints.
    design.hintSets.assign(1, {});
    design.counterGroups.clear();
    design.hasHintingFailed = false;
}

// One that comes again is the same stem, so it lies on the same pixels throughout the glyph.
size_t HintRecorder::FindStem(StemDirection direction, double edge, double width)
{
    const Fixed base = direction == kHorizontalStem ? origin.y : origin.x;
    // Both edges become equal for a single edge: 21 with the width -21 gives 0 twice, and 700 with
    // -20 gives 700 twice.
    const Fixed one = base + FixedFromDouble(width == kBottomEdge ? edge + width : edge);
    const Fixed other = base + FixedFromDouble(width == kTopEdge ? edge : edge + width);
    const StemHint stem = {direction, std::min(one, other), std::max(one, other)};
    const size_t index = std::ranges::find(design.stems, stem) - design.stems.begin();
    // The list is full and has no such stem. Index 0 then exists, and fits in a StemSet.
    if (index == kMostStems) {
        design.hasHintingFailed = true;
        return 0;
    }
    if (index == design.stems.size())
        design.stems.push_back(stem);
    return index;
}

void HintRecorder::AddStem(StemDirection direction, double edge, double width)
{
    design.hintSets.back().set(FindStem(direction, edge, width));
}

void HintRecorder::AddEvenlySpacedStems(StemDirection direction, std::span<const double, 6> edgesAndWidths)
{
    std::vector<size_t> group;
    for (size_t i = 0; i < edgesAndWidths.size(); i += 2) {
        group.push_back(FindStem(direction, edgesAndWidths[i], edgesAndWidths[i + 1]));
        design.hintSets.back().set(group.back());
    }
    AddCounterGroup(std::move(group));
}

void HintRecorder::ReplaceHints()
{
    // Step and set are added together, so the n-th kNextHints belongs to hintSets[n].
    design.steps.push_back(GlyphDesign::kNextHints);
    design.hintSets.emplace_back();
}

void HintRecorder::AddCounterData(std::span<const double> numbers)
{
    counterData.insert(counterData.end(), numbers.begin(), numbers.end());
}

// For each direction the number of its groups, and these.
void HintRecorder::EndCounterData()
{
    for (const StemDirection direction : {kHorizontalStem, kVerticalStem}) {
        // A count that is too large ends when the data runs out, as that sets the failure.
        for (double groups = TakeCounterNumber(); groups > 0 && !design.hasHintingFailed; --groups)
            ReadCounterGroup(direction);
    }
    counterData.clear();
}

// Each edge counts from the one before. The last stem is given from its upper edge, with a negative width.
void HintRecorder::ReadCounterGroup(StemDirection direction)
{
    std::vector<size_t> group;
    // The numbers 100 50 60 50 110 -50, as they are taken, give stems at 100 to 150, 210 to 260
    // and 320 to 370.
    for (double edge = 0, width = 0; width >= 0 && !design.hasHintingFailed; edge += width) {
        edge += TakeCounterNumber();
        width = TakeCounterNumber();
        group.push_back(FindStem(direction, std::min(edge, edge + width), std::abs(width)));
    }
    AddCounterGroup(std::move(group));
}

void HintRecorder::AddCounterGroup(std::vector<size_t> group)
{
    // Equal indices become neighbours, which std::unique needs, and equal groups compare equal
    // below whatever their first order.
    std::ranges::sort(group, {}, [&](size_t stem) { return std::pair(design.stems[stem].lower, stem); });
    group.erase(std::unique(group.begin(), group.end()), group.end());
    if (std::ranges::find(design.counterGroups, group) != design.counterGroups.end())
        return;
    if (design.counterGroups.size() < kMostCounterGroups)
        design.counterGroups.push_back(std::move(group));
    else
        design.hasHintingFailed = true;
}

double HintRecorder::TakeCounterNumber()
{
    if (counterData.empty()) {
        design.hasHintingFailed = true;
        return 0;
    }
    const double number = counterData.back();
    counterData.pop_back();
    return number;
}
