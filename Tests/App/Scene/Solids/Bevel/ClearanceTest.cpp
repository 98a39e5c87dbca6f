/*
 * Compares CheckOffsetClearance with a plain search over random stars. Each round makes an outline
 * with a hole, takes the smallest room that RoomOf finds for an anchor of the outline, and expects
 * a bevel 1 percent smaller to pass and one 1 percent larger to fail.
 */
#include "App/Scene/Solids/Bevel/Clearance.h"

#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Contour/Path2D.h"

#include <gtest/gtest.h>

#include <numbers>
#include <random>

namespace {

// Clockwise around the origin, or the other way, with its corners anywhere between the two radii.
void MakeStar(Path2D& star, int corners, float inner, float outer, bool clockwise, std::mt19937& random)
{
    for (int i = 0; i < corners; i++) {
        const double angle = (clockwise ? -2 : 2) * std::numbers::pi * i / corners;
        // The radius stays below outer. With at least 5 corners from radius 50 on, the outline's
        // walls keep 50 * cos(36 degrees), about 40, from the origin, so a hole within 35 can't
        // touch them.
        const double radius = inner + (outer - inner) * static_cast<double>(random() % 1000) / 1000;
        const Point2D corner =
            Point2D(static_cast<float>(std::cos(angle)), static_cast<float>(std::sin(angle))) * radius;
        if (i == 0)
            star.start = corner;
        else
            star.AppendNew(new LineSegment2D(corner));
    }
    star.AppendNew(new LineSegment2D(star.start));
}

// The deepest bevel that an anchor has room for, by trying its way against every wall.
double RoomOf(const Point2D& anchor, const AnchorFrame& frame, const std::vector<const Path2D*>& contours)
{
    double nearest = HUGE_VAL, room = HUGE_VAL;
    for (const Path2D* contour : contours) {
        for (int32_t i = 0; i < contour->segments.Count(); i++) {
            const Point2D from = contour->GetAnchor(i), to = contour->GetAnchor(i + 1);
            const double across = Cross(frame.direction, to - from);
            const double distance = Cross(from - anchor, to - from) / across;
            const double along = Cross(from - anchor, frame.direction) / across;
            // A wall parallel to the way makes across 0 and the quotients infinite or not a
            // number; the negated condition rejects both.
            if (from == anchor || to == anchor || !(along >= 0 && along <= 1 && distance > 0 && distance < nearest))
                continue;
            nearest = distance;
            // Per unit of depth the anchor advances by miter and the wall comes toward it by 1 /
            // sine of their angle, at most 20. Head-on, 10 away and with a miter of 1, the room is
            // 10 / (1 + 1) = 5.
            room = distance / (frame.miter + std::min((to - from).Length() / std::fabs(across), 20.0));
        }
    }
    return room;
}

TEST(Clearance, IsWhatTryingEveryWallGives)
{
    // The fixed seed repeats the same stars on every run.
    std::mt19937 random(1);
    for (int round = 0; round < 300; round++) {
        Path2D outline, hole;
        MakeStar(outline, 5 + round % 60, 50, 100, true, random);
        MakeStar(hole, 3 + round % 7, 10, 35, false, random);
        const std::vector<const Path2D*> contours{&outline, &hole};
        const std::vector<AnchorFrame> frames = BuildAnchorTables(outline);
        double room = HUGE_VAL;
        for (int32_t i = 0; i < outline.segments.Count(); i++)
            room = std::min(room, RoomOf(outline.GetAnchor(i), frames[i], contours));
        EXPECT_TRUE(CheckOffsetClearance(contours, frames, static_cast<float>(room * 0.99))) << round;
        EXPECT_FALSE(CheckOffsetClearance(contours, frames, static_cast<float>(room * 1.01))) << round;
    }
}

} // namespace
