#pragma once

#include <array>
#include <string_view>
#include <vector>

// Heights at which the letters of a font line up, in its units.
struct AlignmentZone {
    double flat, overshoot; // where flat letters end, and where round ones may
    bool isTop;
};

// What the private part of a Type 1 font says for all its glyphs.
struct FontHints {
    explicit FontHints(std::string_view privatePart = {});

    std::vector<AlignmentZone> zones;
    double blueScale = 0.039625; // below so many pixels for each unit, nothing overshoots
    double blueShift = 7;        // from there on, an overshoot of so many units has at least a pixel
    double blueFuzz = 1;
    std::array<std::vector<double>, 2> standardWidths; // by StemDirection
    bool hasCrowdedStems = false;                      // as in ideographs: their counters are found and evened out
    double expansionFactor = 0.06;
};
