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

// By their numbers: 0 for two that are the same, about 1 for two that have nothing in common.
using Unlikeness = std::function<float(std::ptrdiff_t, std::ptrdiff_t)>;

// For two rows of things that follow one another, such as the sides of a solid before and after a change. Answers for
// each of the first its partner in the other, which is not empty. Partners follow one another, too, and are as like as
// that allows; several may share one. Only what is far more like another one gets that out of order.
std::vector<Partner> PairInOrder(std::ptrdiff_t count, std::ptrdiff_t others, const Unlikeness& compare);
