/*
 * Pairs two rows by a table of sums over their pairs, much like dynamic time warping. PairInOrder
 * cuts off the equal beginning and end, and hands the stretch between them to WayThroughPairs, or
 * to PairByNumber when the table would be too large. The table is filled once, in the constructor;
 * Pair then walks back through the recorded steps and weighs that order against the closest match
 * of each item. The numbers found count from the start of the stretch and are shifted into the
 * full rows at the end.
 */
#include "App/Commands/Solids/PairInOrder.h"

#include <algorithm>
#include <cstdint>

namespace {

constexpr float kSame = 1e-3f;
constexpr float kFarMoreLike = 0.6f;
constexpr std::ptrdiff_t kMostPairs = 1 << 20; // that are compared; longer rows go by their numbers

// Only a smaller unlikeness wins, so of equal offers the first one stays. The infinity a Partner
// starts with gives way to any finite value.
void Offer(Partner& partner, std::ptrdiff_t number, float unlikeness)
{
    if (unlikeness < partner.unlikeness)
        partner = {number, unlikeness};
}

// Keeps to the order unless the closest one is the same, or better by more than 0.6: 0.9 in order
// yields to 0.2, since 0.8 is less, but not to 0.4, which makes 1.0.
std::vector<Partner> Choose(const std::vector<Partner>& inOrder, const std::vector<Partner>& closest)
{
    std::vector<Partner> chosen = inOrder;
    for (std::size_t i = 0; i < chosen.size(); i++)
        if (closest[i].unlikeness < kSame || closest[i].unlikeness + kFarMoreLike < inOrder[i].unlikeness)
            chosen[i] = closest[i];
    return chosen;
}

// The way through the table of all pairs, from the first of both rows to the last of both, on which they are most
// alike.
class WayThroughPairs {
public:
    WayThroughPairs(std::ptrdiff_t count, std::ptrdiff_t others, const Unlikeness& compare)
        : count(count),
          others(others),
          cells(count * others)
    {
        std::vector<float> above(others), row(others); // the least sums that lead to each pair
        for (std::ptrdiff_t i = 0; i < count; i++) {
            for (std::ptrdiff_t j = 0; j < others; j++) {
                Cell& cell = At(i, j);
                cell.unlikeness = compare(i, j);
                row[j] = cell.unlikeness + Arrive(cell, i, j, above, row);
            }
            // The old sums now in row are overwritten from the left before they are read.
            above.swap(row);
        }
    }

    Partners Pair() const
    {
        Partners closest = {std::vector<Partner>(count), std::vector<Partner>(others)}, inOrder = closest;
        const auto offer = [this](Partners& partners, std::ptrdiff_t i, std::ptrdiff_t j) {
            Offer(partners.ofFirst[i], j, At(i, j).unlikeness);
            Offer(partners.ofOther[j], i, At(i, j).unlikeness);
        };
        for (std::ptrdiff_t i = 0; i < count; i++)
            for (std::ptrdiff_t j = 0; j < others; j++)
                offer(closest, i, j);
        // Goes back by one in one row or in both. The edges lead on to the corner, so that no item
        // is left without a partner; one that is met several times keeps the most alike.
        for (std::ptrdiff_t i = count - 1, j = others - 1; i >= 0 && j >= 0;) {
            offer(inOrder, i, j);
            const Step step = At(i, j).step;
            i -= step != kAcross;
            j -= step != kDown;
        }
        return {Choose(inOrder.ofFirst, closest.ofFirst), Choose(inOrder.ofOther, closest.ofOther)};
    }

private:
    enum Step : uint8_t { kBoth, kDown, kAcross };
    struct Cell {
        float unlikeness;
        Step step; // that has led to it
    };

    Cell& At(std::ptrdiff_t i, std::ptrdiff_t j) { return cells[i * others + j]; }
    const Cell& At(std::ptrdiff_t i, std::ptrdiff_t j) const { return cells[i * others + j]; }

    // Along the first line and column there is one way to arrive, and the corner starts at 0.
    // Elsewhere equal sums prefer the diagonal, which moves on in both rows instead of using one
    // item twice.
    static float Arrive(Cell& cell, std::ptrdiff_t i, std::ptrdiff_t j, const std::vector<float>& above,
                        const std::vector<float>& row)
    {
        if (i == 0 || j == 0) {
            cell.step = i > 0 ? kDown : kAcross;
            return i > 0 ? above[j] : j > 0 ? row[j - 1] : 0;
        }
        const float least = std::min({above[j - 1], above[j], row[j - 1]});
        cell.step = least == above[j - 1] ? kBoth : least == above[j] ? kDown : kAcross;
        return least;
    }

    const std::ptrdiff_t count, others;
    std::vector<Cell> cells;
};

// Spreads one row evenly over the other: four items against two get 0, 0, 1, 1, and the two get 0
// and 2. The unlikeness of 0 is set without comparing.
Partners PairByNumber(std::ptrdiff_t count, std::ptrdiff_t others)
{
    Partners partners;
    for (std::ptrdiff_t i = 0; i < count; i++)
        partners.ofFirst.push_back({i * others / count, 0});
    for (std::ptrdiff_t j = 0; j < others; j++)
        partners.ofOther.push_back({j * count / others, 0});
    return partners;
}

} // namespace

// Only what lies between the same beginning and the same end is compared, together with one of either: what has come
// there may go with them.
Partners PairInOrder(std::ptrdiff_t count, std::ptrdiff_t others, const Unlikeness& compare)
{
    // Behind a change, equal items have numbers that differ by the growth. For A B X C D against A
    // B C D it is 1, first stops at 2 and end at 3.
    const std::ptrdiff_t growth = count - others;
    std::ptrdiff_t first = 0, end = count;
    while (first < std::min(count, others) && compare(first, first) < kSame)
        first++;
    while (end > first && end - growth > first && compare(end - 1, end - growth - 1) < kSame)
        end--;
    // Widened by one on either side where there is one, so B X C is compared with B C. This also
    // keeps both stretches from being empty when the rows are equal.
    first = std::max<std::ptrdiff_t>(first - 1, 0);
    end = std::min(end + 1, count);

    const std::ptrdiff_t changed = end - first, changedOthers = changed - growth;
    const Unlikeness compareChanged = [&](std::ptrdiff_t i, std::ptrdiff_t j) { return compare(first + i, first + j); };
    const Partners between = changed * changedOthers > kMostPairs
                                 ? PairByNumber(changed, changedOthers)
                                 : WayThroughPairs(changed, changedOthers, compareChanged).Pair();
    Partners partners = {std::vector<Partner>(count), std::vector<Partner>(others)};
    // Numbers everything as if it had only been shifted, then overwrites the stretch that was
    // compared. In the example D at 4 goes with 4 - 1 = 3, and the other way 3 goes with 3 + 1 =
    // 4.
    const auto fill = [first](std::vector<Partner>& all, const std::vector<Partner>& compared, std::ptrdiff_t surplus) {
        for (std::ptrdiff_t i = 0; i < std::ssize(all); i++)
            all[i] = {i < first ? i : i - surplus, 0};
        for (std::ptrdiff_t i = 0; i < std::ssize(compared); i++)
            all[first + i] = {first + compared[i].number, compared[i].unlikeness};
    };
    fill(partners.ofFirst, between.ofFirst, growth);
    fill(partners.ofOther, between.ofOther, -growth);
    return partners;
}
