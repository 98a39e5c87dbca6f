#pragma once

#include <cstddef>
#include <functional>
#include <limits>
#include <vector>

// The item of another row that one is paired with.
struct Partner {
    std::ptrdiff_t number = 0;
    float unlikeness = std::numeric_limits<float>::infinity();
};

struct Partners {
    std::vector<Partner> ofFirst, ofOther;
};

// By their numbers: 0 for two that are the same, about 1 for two that have nothing in common.
using Unlikeness = std::function<float(std::ptrdiff_t, std::ptrdiff_t)>;

// Pairs the items of two rows, neither of them empty, in which things follow one another, such as the sides of a solid
// before and after a change. Partners follow one another, too, and are as like as that allows; several may share one.
// Only what is the same as another one, or far more like it, gets that out of order.
Partners PairInOrder(std::ptrdiff_t count, std::ptrdiff_t others, const Unlikeness& compare);
