#pragma once

#include "Fonts/FontArithmetic.h"

#include <array>

// Stems are hinted upright and unmirrored: "device" here is the size in 16.16 pixels across the stem.

enum StemDirection : uint8_t { kHorizontalStem, kVerticalStem }; // the edges of the first are heights

// Pixels for each unit of the font, across the stems of each direction.
using StemScales = std::array<double, 2>;

struct CounterRecord;

struct StemRecord {
    StemDirection direction = kHorizontalStem;
    Fixed lower = 0, upper = 0; // in the font's units; the same for a single edge
    Fixed deviceLower = 0, deviceUpper = 0;
    Fixed hintedLower = 0, hintedUpper = 0;
    Fixed width = 0;            // hinted: whole pixels
    Fixed nominalHalfWidth = 0; // in the font's units: twice this, cut to whole pixels, is one less than it should have
    Fixed extentStart = 0, extentEnd = 1000 * kFixedOne; // along it

    bool isPlaced = false;
    bool isFree = true;                 // in no group of more than two counters
    CounterRecord* chainLink = nullptr; // the counter below it, in its chain
    int32_t chainDepth = 0;

    bool IsEdge() const { return lower == upper; }
    void PlaceAt(Fixed newLower)
    {
        hintedLower = newLower;
        hintedUpper = newLower + width;
        isPlaced = true;
    }
};

// The space between two stems.
struct CounterRecord {
    CounterRecord(StemRecord& lower, StemRecord& upper)
        : lower(&lower),
          upper(&upper),
          width(upper.deviceLower - lower.deviceUpper)
    {
    }

    StemRecord *lower, *upper;
    Fixed width; // device

    // While its chain is solved: counters of nearly one width form a class, and are made equal.
    Fixed classMinimum = 0, classMaximum = 0, target = 0;
    size_t classIndex = 0;
    bool isMerged = false; // it has been compared with the next
};

// The ordinary place of a stem, on whole pixels as near as can be to where it is. One that is placed stays.
inline void PlaceStem(StemRecord& stem)
{
    if (!stem.isPlaced)
        stem.PlaceAt(RoundToWhole((stem.deviceLower + stem.deviceUpper - stem.width) / 2));
}
