#pragma once

#include "PlugIns/Interface/ZVTypes.h"

#include <span>
#include <unordered_map>
#include <vector>

// How finely the curves of a scene are cut. Parts that have a corner in common are cut alike, or gaps would open
// between them, and of two walls in one place now this, now that one would show. Others are not: letters that are cut
// out of a plate need far less than its outline.
class CurveCuts {
public:
    // The density (see ObjectMeasure.h) is 0 for what takes that of its neighbours, as the contour of a flat face.
    void Add(std::span<const ZVPoint3D> corners, float density);
    int32_t DivisionsAt(const ZVPoint3D& corner) const; // of every curve there, and of every side of a patch

private:
    struct Part {
        int32_t joinedTo; // itself, if it is the first of its neighbours
        float density;    // the greatest of them, if it is the first
    };

    int32_t FirstOf(int32_t part) const;

    std::vector<Part> parts;
    std::unordered_map<uint64_t, int32_t> partAt; // by corner
    float greatest = 0;
};

// The same, asked in the solid's own space.
struct SolidCuts {
    int32_t DivisionsAt(const ZVPoint3D& corner) const;

    const CurveCuts& inWorld;
    ZVMatrix transform;
};
