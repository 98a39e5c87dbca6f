#pragma once

#include "App/Scene/Solids/Bevel/OutlineRun.h"

class SolidAssembly;

// One contour of a profile, swept along outlines. Runs inside a FailureTrap.
class BevelSweep {
public:
    BevelSweep(const BevelProfile& profile, Path2D& contour);

    // Adds a surface for each piece of the contour and each run. u follows the outline, v the profile.
    void SweepContour(const std::vector<OutlineRun>& runs, SolidAssembly& solid) const;

    // These fill an empty path with the way of the contour's start, or of its end.
    void TraceFrontCap(const std::vector<OutlineRun>& runs, Path3D& cap) const;
    void TraceBackCap(const std::vector<OutlineRun>& runs, Path3D& cap) const;

private:
    void MakeQuad(const ContourPiece& piece, const OutlineRun& run, SolidAssembly& solid) const;
    void MakeMesh(const ContourPiece& piece, const OutlineRun& run, SolidAssembly& solid) const;
    void TraceCap(const std::vector<OutlineRun>& runs, const ContourPiece& piece, const Point2D& point,
                  Path3D& cap) const;

    const BevelProfile& profile;
    const Path2D& contour;
    std::vector<ContourPiece> pieces;
};
