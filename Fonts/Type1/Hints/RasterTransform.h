#pragma once

#include "Fonts/Outline.h"
#include "Fonts/Type1/Hints/StemRecord.h"

// Which of a device vector's components a flex's depth is measured in: the same, the other one, or none.
enum class FlexDirection { unknown, upright, transposed };

// One coordinate from the font's units to pixels, both 16.16: the edges of stems go to their hinted places, and what
// lies between is stretched evenly.
class HintMap {
public:
    void Clear(double newScale);
    void Add(const StemRecord& stem); // unless it would overlap or overtake one that is there

    double ToDevice(double design) const { return Map(design, &Edge::design, &Edge::device, scale); }
    double ToDesign(double device) const { return Map(device, &Edge::device, &Edge::design, 1 / scale); }

private:
    struct Edge {
        double design, device;
    };

    double Map(double value, double Edge::*from, double Edge::*to, double outside) const;

    double scale = 1;
    std::vector<Edge> edges; // ascending
};

// From a glyph's own space to the device, both 16.16 with y upwards. The glyph is scaled and hinted upright, and then
// turned, slanted or mirrored.
class RasterTransform {
public:
    explicit RasterTransform(const FontMatrix& unitsToPixels = {}) { SetMatrix(unitsToPixels); }
    void SetMatrix(const FontMatrix& unitsToPixels); // which is not singular; without hints

    const StemScales& Scales() const { return scales; }
    bool CanHint(StemDirection direction) const { return followsGrid[direction]; }
    FlexDirection DirectionOfFlex() const;

    void ClearHints();
    void AddHint(const StemRecord& stem) { maps[stem.direction].Add(stem); }

    PVXPoint ToDevice(PVXPoint point) const;
    PVXPoint VectorToDevice(PVXPoint vector) const; // without hints
    PVXPoint ToCharacter(PVXPoint point) const;

private:
    StemScales scales;
    std::array<bool, 2> followsGrid; // the stems of that direction run along rows or columns
    std::array<HintMap, 2> maps;
    FontMatrix rest;
};
