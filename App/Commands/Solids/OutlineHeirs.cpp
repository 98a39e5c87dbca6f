#include "App/Commands/Solids/OutlineHeirs.h"

#include <algorithm>
#include <cmath>
#include <compare>
#include <cstdint>
#include <initializer_list>

namespace {

constexpr float kRounding = 0.05f; // points, of a file and of strokes that are outlined again

Point2D SizeOf(const Rect2D& outline)
{
    return outline.MaxCorner() - outline.MinCorner();
}

float HeightOf(const Outlines& row) // of its tallest
{
    float height = kRounding;
    for (const Rect2D& outline : row)
        height = std::max(height, outline.y1 - outline.y0);
    return height;
}

// Fewer of the first kind are less, or else fewer of the next.
struct Changes {
    int outlines = 0; // that come, go or become other ones
    int moves = 0;    // of one by itself, or of several that move on together
    float sizes = 0;  // points, besides the growth of all

    auto operator<=>(const Changes&) const = default;
};

// The way through two rows, from the first of both to the last of both, on which least changes. On each step an outline
// stays, even if it becomes another one, or an old one goes, or a new one comes.
class LeastChange {
public:
    using Comparison = bool (*)(const Outline& old, const Outline& now);

    LeastChange(const Outlines& old, const Outlines& now, Comparison isSame)
        : old(old),
          now(now),
          isSame(isSame),
          growth(HeightOf(now) / HeightOf(old)),
          steps(old.size() * (end - first))
    {
    }

    Heirs Find()
    {
        std::vector<Way> ways(now.size() + 1); // past so many new ones, and all old ones until here
        for (std::size_t i = 1; i < ways.size(); i++)
            ways[i] = Change(ways[i - 1], kComes);
        for (std::ptrdiff_t i = 0; i < std::ssize(old); i++)
            Pass(i, ways);

        Heirs heirs(old.size(), -1);
        for (std::ptrdiff_t i = std::ssize(old) - 1, j = std::ssize(now) - 1; i >= 0 && j >= 0;) {
            const Step step = StepAt(i, j);
            if (step == kStays)
                heirs[i] = j;
            i -= step != kComes;
            j -= step != kGoes;
        }
        return heirs;
    }

private:
    enum Step : uint8_t { kStays, kGoes, kComes };
    struct Way {
        Changes changes;
        Point2D shift; // of the last one that has stayed
        Step last;
    };

    // Takes them past the next old one. Of those that are as good, what comes or goes does so behind the others.
    void Pass(std::ptrdiff_t i, std::vector<Way>& ways)
    {
        const std::ptrdiff_t from = std::max<std::ptrdiff_t>(i + first, 0), to = std::min(i + end, std::ssize(now));
        Way before = ways[from];
        ways[from] = Change(ways[from], kGoes);
        for (std::ptrdiff_t j = from; j < to; j++) {
            const Way stays = Stay(before, i, j), comes = Change(ways[j], kComes), goes = Change(ways[j + 1], kGoes);
            const Way& other = goes.changes < comes.changes ? goes : comes;
            before = ways[j + 1];
            ways[j + 1] = stays.changes < other.changes ? stays : other;
            StepAt(i, j) = ways[j + 1].last;
        }
    }

    static Way Change(Way way, Step step)
    {
        way.changes.outlines++;
        way.last = step;
        return way;
    }

    Way Stay(const Way& way, std::ptrdiff_t i, std::ptrdiff_t j) const
    {
        const Point2D shift = now[j].MinCorner() - old[i].MinCorner();
        const Point2D growing = SizeOf(now[j]) - SizeOf(old[i]) * growth;
        return {{way.changes.outlines + !isSame(old[i], now[j]),
                 way.changes.moves + !Coincide(shift, way.shift, 2 * kRounding),
                 way.changes.sizes + std::abs(growing.x) + std::abs(growing.y)},
                shift,
                kStays};
    }

    Step& StepAt(std::ptrdiff_t i, std::ptrdiff_t j) { return steps[i * (end - first) + j - i - first]; }

    static constexpr std::ptrdiff_t kMostPairs = 1 << 19; // by which the reach in long rows is limited

    const Outlines &old, &now;
    const Comparison isSame;
    const float growth; // of letters that get another size
    // By how much its number in the row may change, besides what the row has grown: from `first` to below `end`.
    const std::ptrdiff_t reach = std::min(1 + kMostPairs / std::ssize(old), std::ssize(old) + std::ssize(now));
    const std::ptrdiff_t first = std::min<std::ptrdiff_t>(std::ssize(now) - std::ssize(old), 0) - reach;
    const std::ptrdiff_t end = std::max<std::ptrdiff_t>(std::ssize(now) - std::ssize(old), 0) + reach;
    std::vector<Step> steps;
};

bool BecameOthers(const Outlines& old, const Outlines& now, const Heirs& heirs)
{
    for (std::size_t i = 0; i < heirs.size(); i++)
        if (heirs[i] >= 0 && !HasSameSize(old[i], now[heirs[i]]))
            return true;
    return false;
}

// Whether more bars stand on their feet than outlines have kept their sizes. One that has moved weighs as much as two
// on their feet, not more: a bar may have come to look as another did.
bool IsChart(const Outlines& old, const Outlines& now, const Heirs& bars, const Heirs& heirs)
{
    int lead = 0;
    for (std::size_t i = 0; i < old.size(); i++) {
        if (bars[i] >= 0 && HasSameFoot(old[i], now[bars[i]]))
            lead++;
        if (heirs[i] >= 0 && HasSameSize(old[i], now[heirs[i]]))
            lead -= HasSameFoot(old[i], now[heirs[i]]) ? 1 : 2;
    }
    return lead > 0;
}

} // namespace

bool IsInPlace(const Outline& old, const Outline& now)
{
    return Coincide(old.MinCorner(), now.MinCorner(), kRounding) &&
           Coincide(old.MaxCorner(), now.MaxCorner(), kRounding);
}

static bool IsUnchanged(const Outline& old, const Outline& now)
{
    constexpr double kSame = 0.02; // of the bounds
    const Point2D size = SizeOf(old);
    const double apart = std::abs(std::abs(old.area) - std::abs(now.area));
    return IsInPlace(old, now) &&
           (old.area == 0 || now.area == 0 || apart < kSame * size.x * size.y + kRounding * (size.x + size.y));
}

bool HasSameSize(const Outline& old, const Outline& now)
{
    return Coincide(SizeOf(old), SizeOf(now), kRounding);
}

bool HasSameFoot(const Outline& old, const Outline& now)
{
    const auto coincide = [](float a, float b) { return std::abs(a - b) < kRounding; };
    const int sides =
        coincide(old.x0, now.x0) + coincide(old.y0, now.y0) + coincide(old.x1, now.x1) + coincide(old.y1, now.y1);
    return sides >= 3;
}

// Each stands for the next one that is the same, by the first comparison that finds one.
static Heirs FindSame(const Outlines& old, const Outlines& now,
                      std::initializer_list<LeastChange::Comparison> comparisons)
{
    Heirs heirs(old.size(), -1);
    std::vector<bool> isTaken(now.size());
    std::size_t next = 0; // mostly it lies right behind the one before it
    for (const auto isSame : comparisons)
        for (std::size_t i = 0; i < old.size(); i++)
            for (std::size_t tried = 0; heirs[i] < 0 && tried < now.size(); tried++) {
                if (!isTaken[next] && isSame(old[i], now[next])) {
                    heirs[i] = static_cast<std::ptrdiff_t>(next);
                    isTaken[next] = true;
                }
                next = next + 1 < now.size() ? next + 1 : 0;
            }
    return heirs;
}

static int CountRedrawn(const Outlines& old, const Outlines& now, const Heirs& heirs)
{
    int count = 0;
    for (std::size_t i = 0; i < heirs.size(); i++)
        count += heirs[i] >= 0 && !IsUnchanged(old[i], now[heirs[i]]);
    return count;
}

// Whether the one in front has got a hole. Make Compound Path brings it there.
static bool IsFrontDrilled(const Outlines& old, const Outlines& now, const Heirs& heirs)
{
    const auto front = std::ranges::max_element(heirs);
    return now[*front].paths > old[front - heirs.begin()].paths;
}

Heirs FindInPlace(const Outlines& old, const Outlines& now)
{
    const Heirs inOrder = FindSame(old, now, {IsInPlace});
    const int redrawn = CountRedrawn(old, now, inOrder);
    if (redrawn == 0)
        return inOrder;
    const Heirs byLooks = FindSame(old, now, {IsUnchanged, IsInPlace});
    const bool isDrilled = IsFrontDrilled(old, now, byLooks) && !IsFrontDrilled(old, now, inOrder);
    return CountRedrawn(old, now, byLooks) < redrawn + isDrilled ? byLooks : inOrder;
}

// At first only what lies in its place counts as the same. That holds unless others had to become other ones: where one
// of several equal posts is taken away, and another put behind them, they don't all move on. Where some did become
// other ones, it may be a chart with new values, in which one bar has gone and another come.
Heirs FindHeirs(const Outlines& old, const Outlines& now)
{
    const Heirs inPlace = FindInPlace(old, now);
    if (std::ssize(old) - std::ranges::count(inPlace, -1) == std::min(std::ssize(old), std::ssize(now)))
        return inPlace;
    Heirs heirs = LeastChange(old, now, IsUnchanged).Find();
    if (BecameOthers(old, now, heirs))
        heirs = LeastChange(old, now, HasSameSize).Find();
    if (BecameOthers(old, now, heirs))
        if (const Heirs bars = LeastChange(old, now, HasSameFoot).Find(); IsChart(old, now, bars, heirs))
            heirs = bars;
    for (std::size_t i = 0; i < heirs.size(); i++) // what was brought to the front
        if (heirs[i] < 0 && inPlace[i] >= 0 && !std::ranges::count(heirs, inPlace[i]))
            heirs[i] = inPlace[i];
    return heirs;
}
