#pragma once

#include "Fonts/Type1/GlyphDesign.h"

#include <span>

// Takes down the hints of a charstring. Those that make no sense only cost the glyph its hinting.
class HintRecorder {
public:
    explicit HintRecorder(GlyphDesign& design);

    // Edges count from `origin`, the point of the side bearing.
    void AddStem(StemDirection direction, double edge, double width);
    void AddEvenlySpacedStems(StemDirection direction, std::span<const double, 6> edgesAndWidths);
    void ReplaceHints();
    void AddCounterData(std::span<const double> numbers);
    void EndCounterData();

    PVXPoint origin = {};

private:
    size_t FindStem(StemDirection direction, double edge, double width);
    void ReadCounterGroup(StemDirection direction);
    void AddCounterGroup(std::vector<size_t> group);
    double TakeCounterNumber();

    GlyphDesign& design;
    std::vector<double> counterData; // the first to be read is the last
};
