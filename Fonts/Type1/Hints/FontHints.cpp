/*
 * Takes the hinting settings of a Type 1 font from the text of its private part, leaving the
 * header's default for a setting such as /BlueScale whose key is absent.
 */
#include "Fonts/Type1/Hints/FontHints.h"

#include "Fonts/Type1/FontProgram.h"
#include "Fonts/Type1/Hints/StemRecord.h"

FontHints::FontHints(std::string_view privatePart)
{
    // An absent key is found at npos, so the minimum picks the one that is present, or keeps the
    // whole text.
    const std::string_view text =
        privatePart.substr(0, std::min(privatePart.find("/Subrs"), privatePart.find("/CharStrings")));
    const auto read = [&](std::string_view key, double& setting) {
        if (ProgramText entry(text); entry.SkipPast(key))
            setting = entry.Number();
    };
    read("/BlueScale", blueScale);
    read("/BlueShift", blueShift);
    read("/BlueFuzz", blueFuzz);
    read("/ExpansionFactor", expansionFactor);
    hasCrowdedStems = EntryOf(text, "/LanguageGroup").Number() == 1;

    // Pairs of heights; the first pair is the baseline's, and all the others of /BlueValues are for tops.
    const auto addZones = [&](const std::vector<double>& heights, size_t firstTop) {
        // A bottom zone is written with its overshoot first: -15 0 becomes flat 0, overshoot -15.
        // A last height without a partner is dropped.
        for (size_t i = 0; i + 1 < heights.size(); i += 2)
            zones.push_back(i >= firstTop ? AlignmentZone{heights[i], heights[i + 1], true}
                                          : AlignmentZone{heights[i + 1], heights[i], false});
    };
    addZones(EntryOf(text, "/BlueValues").Numbers(), 2);
    addZones(EntryOf(text, "/OtherBlues").Numbers(), SIZE_MAX);

    // The /Std widths go in before the /StemSnap ones, because SnapWidth takes the first that
    // fits.
    for (const auto& [key, direction] : {std::pair("/StdHW", kHorizontalStem), std::pair("/StemSnapH", kHorizontalStem),
                                         std::pair("/StdVW", kVerticalStem), std::pair("/StemSnapV", kVerticalStem)})
        std::ranges::copy(EntryOf(text, key).Numbers(), std::back_inserter(standardWidths[direction]));
}
