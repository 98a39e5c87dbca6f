/*
 * Looks up what may be done about a pixel that touches another, given the pattern of bits around
 * it and the direction of the contact. The table holds a pattern in one of its four quarter turns
 * only. PixelActions therefore turns pattern and contact together, searches, and turns the
 * directions of the moves back. Patterns and directions must go round in the same order, or the
 * two turns would not agree.
 */
#include "Fonts/Type1/Raster/ContactPatterns.h"

#include <algorithm>
#include <bit>
#include <tuple>

namespace {

constexpr PixelAction::Kind kMove = PixelAction::kMove, kRemove = PixelAction::kRemove;
// The rules name these by index, so a change in their order means renumbering kRules.
constexpr PixelAction kActions[] = {{kMove, 40},   {kMove, 32},   {kMove, 36},   {kMove, 14},   {kRemove, 24},
                                    {kRemove, 24}, {kRemove, 20}, {kRemove, 22}, {kRemove, 18}, {kRemove, 10},
                                    {kRemove, 6},  {kRemove, 8},  {kRemove, 4}};

struct Choice {
    // The direction is read for moves only, and belongs to the pattern as it stands in the table.
    uint8_t action; // in kActions
    Direction direction = kUpLeft;
};

// For the contacts in the directions from `first` to `last`.
struct Rule {
    // Rules must ascend by pattern and then by last, for the binary search in PixelActions, and
    // the ranges of one pattern must not overlap.
    ContactPattern pattern;
    Direction first, last;
    // Only so many of the choices are read, in their order.
    uint8_t count;
    Choice choices[3];
};

// Of the four turns of a pattern, only the least is here.
constexpr Rule kRules[] = {
    {0x01, kUpRight, kRight, 2, {{0, kLeft}, {5}}},
    {0x01, kDownRight, kDownRight, 3, {{0, kLeft}, {0, kUp}, {5}}},
    {0x01, kDown, kDownLeft, 2, {{0, kUp}, {5}}},
    {0x02, kRight, kRight, 1, {{9}}},
    {0x02, kDownRight, kDownLeft, 1, {{4}}},
    {0x02, kLeft, kLeft, 1, {{9}}},
    {0x03, kRight, kRight, 1, {{10}}},
    {0x03, kDownRight, kDownLeft, 1, {{6}}},
    {0x05, kDownRight, kDownLeft, 1, {{1, kUp}}},
    {0x06, kDownRight, kDownLeft, 1, {{6}}},
    {0x06, kLeft, kLeft, 1, {{10}}},
    {0x07, kDownRight, kDownLeft, 1, {{8}}},
    {0x09, kDown, kDown, 1, {{3, kUp}}},
    {0x09, kDownLeft, kDownLeft, 1, {{2, kUp}}},
    {0x0A, kDown, kDown, 1, {{11}}},
    {0x0A, kDownLeft, kDownLeft, 1, {{7}}},
    {0x0A, kLeft, kLeft, 1, {{11}}},
    {0x0B, kDown, kDown, 1, {{11}}},
    {0x0B, kDownLeft, kDownLeft, 1, {{7}}},
    {0x0E, kDown, kDown, 1, {{12}}},
    {0x0E, kDownLeft, kDownLeft, 1, {{8}}},
    {0x0E, kLeft, kLeft, 1, {{12}}},
    {0x0F, kDown, kDown, 1, {{12}}},
    {0x0F, kDownLeft, kDownLeft, 1, {{8}}},
    {0x12, kDownLeft, kDownLeft, 1, {{2, kRight}}},
    {0x12, kLeft, kLeft, 1, {{3, kRight}}},
    {0x13, kDownLeft, kDownLeft, 1, {{2, kRight}}},
    {0x17, kDownLeft, kDownLeft, 1, {{2, kRight}}},
    {0x19, kDownLeft, kDownLeft, 1, {{2, kUp}}},
    {0x1A, kDownLeft, kDownLeft, 1, {{7}}},
    {0x1A, kLeft, kLeft, 1, {{11}}},
    {0x1B, kDownLeft, kDownLeft, 1, {{8}}},
    {0x1E, kDownLeft, kDownLeft, 1, {{8}}},
    {0x1E, kLeft, kLeft, 1, {{12}}},
    {0x1F, kDownLeft, kDownLeft, 1, {{8}}},
};

constexpr int kQuarterTurn = 2;

Direction Turned(Direction direction, int turn)
{
    // The mask wraps results below 0 too, so a negative turn goes back: kUp by -2 is kLeft.
    return Direction((direction + turn) & (kDirections - 1));
}

// The clockwise turn that gives the least pattern.
int NormalizingTurn(ContactPattern pattern)
{
    int best = 0;
    for (int turn = kQuarterTurn; turn < kDirections; turn += kQuarterTurn) {
        // Being strict, this keeps the smallest turn for a symmetrical pattern. For 0x04 the turns
        // by 2, 4 and 6 give 0x10, 0x40 and 0x01, so 6 is best.
        if (std::rotl(pattern, turn) < std::rotl(pattern, best))
            best = turn;
    }
    return best;
}

} // namespace

Direction DirectionTo(int columns, int rows)
{
    constexpr Direction kAround[3][3] = {
        {kUpLeft, kUp, kUpRight}, {kLeft, kDirections, kRight}, {kDownLeft, kDown, kDownRight}};
    // Both distances must be from -1 to 1, with rows counted upwards: (1, 1) is kUpRight. No
    // distance at all gives kDirections, which is no direction.
    return kAround[1 - rows][1 + columns];
}

PixelActionList PixelActions(ContactPattern pattern, Direction contact)
{
    const int turn = NormalizingTurn(pattern);
    const std::pair key(std::rotl(pattern, turn), Turned(contact, turn));
    // Finds the first range that does not end before the contact. For 0x08 and kLeft the turn is 6
    // and the key is 0x02 with kDown, which falls in the range from kDownRight to kDownLeft.
    const Rule* const rule =
        std::ranges::lower_bound(kRules, key, {}, [](const Rule& each) { return std::pair(each.pattern, each.last); });
    PixelActionList actions;
    // The range found may belong to another pattern or begin after the contact; then the list is
    // returned untouched.
    if (rule == std::end(kRules) || rule->pattern != key.first || rule->first > key.second)
        return actions;
    for (int i = 0; i < rule->count; ++i) {
        actions[i] = kActions[rule->choices[i].action];
        if (actions[i].kind == kMove)
            actions[i].direction = Turned(rule->choices[i].direction, -turn);
    }
    return actions;
}

bool IsEndOfStroke(ContactPattern pattern)
{
    // A pixel with nothing around it has no bit set, and is not an end.
    return std::has_single_bit(pattern);
}
