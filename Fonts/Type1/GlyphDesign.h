#pragma once

#include "Fonts/Type1/Hints/StemRecord.h"

#include <bitset>
#include <optional>
#include <vector>

constexpr size_t kMostStems = 96;
using StemSet = std::bitset<kMostStems>;

struct StemHint {
    StemDirection direction;
    Fixed lower, upper; // the same for a single edge

    bool operator==(const StemHint&) const = default;
};

// What the charstring of one glyph says, in the font's units as 16.16. Outlines and images are both made from it.
struct GlyphDesign {
    enum Step : uint8_t {
        kMove,
        kLine,
        kCurve,
        kFlex, // the seven points of a FlexRecord, then one whose x is its threshold
        kClose,
        kNextHints,
    };
    static constexpr size_t kPointsOf[] = {1, 1, 3, 8, 0, 0};

    // Two other glyphs, which make this one.
    struct AccentedLetter {
        uint32_t letter, accent;
        PVXPoint accentOrigin;
    };

    // Calls visit(step, its points) for each.
    template<class Visit>
    void ForSteps(Visit visit) const
    {
        const PVXPoint* next = points.data();
        for (const Step step : steps) {
            visit(step, next);
            next += kPointsOf[step];
        }
    }

    std::vector<Step> steps; // every contour begins with a move and is closed
    std::vector<PVXPoint> points;
    Fixed advance = 0;
    std::optional<AccentedLetter> accented;

    std::vector<StemHint> stems;
    std::vector<StemSet> hintSets;                  // the first holds until the first kNextHints
    std::vector<std::vector<size_t>> counterGroups; // of stems, each from the lowest
    bool hasHintingFailed = false;
};
