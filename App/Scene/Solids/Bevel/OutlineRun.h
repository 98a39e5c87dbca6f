#pragma once

#include "App/Scene/Solids/Bevel/AnchorFrames.h"
#include "App/Scene/Solids/Bevel/BevelProfile.h"
#include "App/Scene/Solids/ContourPieces.h"

#include <array>

// A control point of an outline, where the profile stands.
struct SweepStation {
    // Where the sweep has that point of the profile.
    Vector3 Place(const Point2D& profilePoint, const BevelProfile& profile) const
    {
        const double distance = static_cast<double>(profile.referenceX) - profilePoint.x;
        return {static_cast<float>(point.x + distance * offset.x), static_cast<float>(point.y + distance * offset.y),
                profilePoint.y};
    }

    Point2D point;
    Point2D offset; // its way when the outline moves by 1 to the side of the bevel
};

using SweepCurve = std::array<SweepStation, 4>;

// A piece of an outline as cubics that are flat enough to be offset by moving their control points.
struct OutlineRun {
    const SweepStation& Start() const { return curves.front().front(); }
    const SweepStation& End() const { return curves.back().back(); }

    ContourPiece piece;
    std::vector<SweepCurve> curves; // one for a straight piece
};

// Runs that meet have exactly the same station there, so that the swept solid has no gaps.
std::vector<OutlineRun> CollectOutlineRuns(Path2D& outline, const std::vector<AnchorFrame>& frames, BevelSide side);
