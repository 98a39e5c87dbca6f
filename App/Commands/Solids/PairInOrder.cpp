#include "App/Commands/Solids/PairInOrder.h"

#include <algorithm>
#include <cstdint>

namespace {

constexpr float kSame = 1e-3f;
constexpr float kFarMoreLike = 0.6f;
constexpr std::ptrdiff_t kMostPairs = 1 << 20; // that are compared; longer rows go by their numbers

// The way through the table of all pairs, from the first of both rows to the last of both, on which they are most
// alike.
class WayThroughPairs {
public:
    WayThroughPairs(std::ptrdiff_t count, std::ptrdiff_t others, const Unlikeness& compare)
        : partners(count),
          others(others),
          compare(compare),
          steps(count * others)
    {
        std::vector<float> above(others), row(others); // the least sums that lead to each pair
        for (std::ptrdiff_t i = 0; i < count; i++) {
            Partner closest;
            for (std::ptrdiff_t j = 0; j < others; j++) {
                const float unlikeness = compare(i, j);
                if (unlikeness < closest.unlikeness)
                    closest = {j, unlikeness};
                row[j] = unlikeness + TakeStep(i, j, above, row);
            }
            partners[i] = closest;
            above.swap(row);
        }
        GoBack();
    }

    std::vector<Partner> partners;

private:
    enum Step : uint8_t { kBoth, kDown, kAcross };

    float TakeStep(std::ptrdiff_t i, std::ptrdiff_t j, const std::vector<float>& above, const std::vector<float>& row)
    {
        if (i == 0 || j == 0) {
            steps[i * others + j] = i > 0 ? kDown : kAcross;
            return i > 0 ? above[j] : j > 0 ? row[j - 1] : 0;
        }
        const float least = std::min({above[j - 1], above[j], row[j - 1]});
        steps[i * others + j] = least == above[j - 1] ? kBoth : least == above[j] ? kDown : kAcross;
        return least;
    }

    void GoBack()
    {
        std::ptrdiff_t i = std::ssize(partners) - 1, j = others - 1;
        while (i >= 0) {
            Partner onWay{j, compare(i, j)};
            Step step = steps[i * others + j];
            for (; step == kAcross && j > 0; step = steps[i * others + j])
                if (const float unlikeness = compare(i, --j); unlikeness < onWay.unlikeness)
                    onWay = {j, unlikeness};
            if (onWay.unlikeness <= partners[i].unlikeness + kFarMoreLike)
                partners[i] = onWay;
            i--;
            j -= step == kBoth;
        }
    }

    const std::ptrdiff_t others;
    const Unlikeness& compare;
    std::vector<Step> steps; // that have led to each pair
};

} // namespace

std::vector<Partner> PairInOrder(std::ptrdiff_t count, std::ptrdiff_t others, const Unlikeness& compare)
{
    const std::ptrdiff_t growth = count - others;
    std::ptrdiff_t first = 0, end = count;
    while (first < std::min(count, others) && compare(first, first) < kSame)
        first++;
    while (end > first && end - growth > first && compare(end - 1, end - growth - 1) < kSame)
        end--;
    // What has come between two that are the same goes with one of them.
    first = std::max<std::ptrdiff_t>(first - 1, 0);
    end = std::min(end + 1, count);

    const std::ptrdiff_t changed = end - first, former = changed - growth;
    std::vector<Partner> partners(count);
    for (std::ptrdiff_t i = 0; i < count; i++)
        partners[i] = {i < first ? i : i < end ? first + (i - first) * former / changed : i - growth, 0};
    if (changed * former <= kMostPairs) {
        const Unlikeness compareChanged = [&](std::ptrdiff_t i, std::ptrdiff_t j) {
            return compare(first + i, first + j);
        };
        const WayThroughPairs way(changed, former, compareChanged);
        for (std::ptrdiff_t i = 0; i < changed; i++)
            partners[first + i] = {first + way.partners[i].number, way.partners[i].unlikeness};
    }
    return partners;
}
