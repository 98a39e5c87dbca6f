/*
 * Shortens the walls of a bevel at inner corners, where they would run through each other when
 * moved aside by the full width. At the start of each run it moves copies of the nearest walls on
 * both sides and looks for the place where they cross. If that lies clearly nearer than the moved
 * anchor, the walls are made to end there. The result goes back into the runs as new offsets, so
 * each corner works on what the earlier ones left, and the number of curves stays the same.
 */
#include "App/Scene/Solids/Bevel/CornerRoom.h"

#include <algorithm>
#include <optional>

namespace {

constexpr int kChords = 16;           // that stand for a curve
constexpr std::size_t kMostWalls = 6; // on either side of a corner, that may end before the others meet
constexpr double kNoticeable = 0.1;   // of the width

// Walls are counted from the corner, and their parameters run with the outline.
struct Meeting {
    std::size_t before;
    std::size_t after;
    double tBefore;
    double tAfter;
    Point2D point;
};

// Where the second crosses the first to the left for a positive `turn`. Where a gap closes again, it is to the
// other side.
std::optional<Meeting> Meet(const Bezier2D& before, const Bezier2D& after, double turn)
{
    if (!before.GetBounds().Intersects(after.GetBounds()))
        return std::nullopt;
    const auto pointOn = [](const Bezier2D& curve, int chord) {
        return curve.PointAt(static_cast<double>(chord) / kChords);
    };
    // Chords are tried from the corner outward: the last of `before` and the first of `after` lie
    // next to it.
    for (int i = kChords - 1; i >= 0; i--) {
        const Point2D a = pointOn(before, i), ab = pointOn(before, i + 1) - a;
        for (int j = 0; j < kChords; j++) {
            const Point2D c = pointOn(after, j), cd = pointOn(after, j + 1) - c;
            // Parallel chords make `whole` 0 and the quotients useless, but the sign test below
            // turns them down.
            const double whole = Cross(ab, cd), t = Cross(c - a, cd) / whole, u = Cross(c - a, ab) / whole;
            if (whole * turn > 0 && t >= 0 && t <= 1 && u >= 0 && u <= 1)
                return Meeting{0, 0, (i + t) / kChords, (j + u) / kChords, a + ab * t};
        }
    }
    return std::nullopt;
}

// A `way` of 0 gives the outline itself, and the full width the far edge of the bevel.
Point2D Moved(const SweepStation& station, double way)
{
    return station.point + station.offset * way;
}

Bezier2D Moved(const SweepCurve& curve, double way)
{
    return {Moved(curve[0], way), Moved(curve[1], way), Moved(curve[2], way), Moved(curve[3], way)};
}

// All curves of an outline. A corner is known by the one that starts there.
class Walls {
public:
    Walls(std::vector<OutlineRun>& runs, BevelSide side, double width) : side(side), width(width)
    {
        // The walls point into the runs, whose curves must therefore not be added to or removed
        // while this object is in use.
        for (OutlineRun& run : runs)
            for (SweepCurve& curve : run.curves)
                walls.push_back(&curve);
    }

    void KeepCornerBetween(std::size_t corner)
    {
        const SweepStation anchor = After(corner, 0).front();
        const Point2D arriving = EndDirection(Moved(Before(corner, 0), 0));
        const Point2D leaving = StartDirection(Moved(After(corner, 0), 0));
        // The difference points to the inside of the turn. Arriving (1, 0) and leaving (0, 1) give
        // (-1, 1): an offset of (-1, 1) goes on, while (1, -1) gives -2 and returns, since the
        // walls part on that side.
        if (Dot(leaving - arriving, anchor.offset) <= 0)
            return;

        std::vector<Bezier2D> before, after;
        for (std::size_t i = 0; i < std::min(kMostWalls, walls.size()); i++) {
            before.push_back(Moved(Before(corner, i), width));
            after.push_back(Moved(After(corner, i), width));
        }
        // Walls that went straight aside would cross.
        const double toRight = side == BevelSide::kInward ? 1 : -1;
        const auto aside = [&](const Point2D& direction) {
            return anchor.point + RightOf(direction) * (toRight * width);
        };
        before[0].p3 = aside(arriving);
        after[0].p0 = aside(leaving);

        const std::optional<Meeting> meeting = FindMeeting(before, after, -toRight);
        // With an offset of length 1.414 and a width of 10, the meeting must be nearer than 13.14.
        // Two long straight walls at a right angle meet at 14.14, where the anchor goes anyway,
        // and are left alone.
        const double farthest = (anchor.offset.Length() - kNoticeable) * width;
        if (meeting && (meeting->point - anchor.point).Length() < farthest)
            EndAt(*meeting, corner, before, after);
    }

private:
    SweepCurve& Before(std::size_t corner, std::size_t i)
    {
        return *walls[(corner + walls.size() - 1 - i) % walls.size()];
    }
    SweepCurve& After(std::size_t corner, std::size_t i) { return *walls[(corner + i) % walls.size()]; }

    // The nearest walls first.
    std::optional<Meeting> FindMeeting(const std::vector<Bezier2D>& before, const std::vector<Bezier2D>& after,
                                       double turn) const
    {
        // A meeting at this sum involves `sum + 2` walls. The outline must have more than that, or
        // the two sides could reach the same wall.
        for (std::size_t sum = 0; sum + 2 < walls.size() && sum + 1 < 2 * before.size(); sum++) {
            // With 6 walls on each side and a sum of 7, `i` runs from 2 to 5, which keeps `sum -
            // i` inside `after`.
            for (std::size_t i = sum < after.size() ? 0 : sum + 1 - after.size(); i <= sum && i < before.size(); i++) {
                if (std::optional<Meeting> meeting = Meet(before[i], after[sum - i], turn)) {
                    meeting->before = i;
                    meeting->after = sum - i;
                    return meeting;
                }
            }
        }
        return std::nullopt;
    }

    void EndAt(const Meeting& meeting, std::size_t corner, const std::vector<Bezier2D>& before,
               const std::vector<Bezier2D>& after)
    {
        const Point2D& end = meeting.point;
        // Walls between the corner and the meeting shrink to a point at full width, but stay in
        // their runs.
        for (std::size_t i = 0; i < meeting.before; i++)
            MoveTo({end, end, end, end}, Before(corner, i));
        for (std::size_t i = 0; i < meeting.after; i++)
            MoveTo({end, end, end, end}, After(corner, i));

        Bezier2D arriving, leaving, beyond;
        before[meeting.before].SplitAt(meeting.tBefore, arriving, beyond);
        after[meeting.after].SplitAt(meeting.tAfter, beyond, leaving);
        // The meeting was found on chords and the splits lie on the curves, so both ends are set
        // to one point to leave no gap.
        arriving.p3 = leaving.p0 = end;
        MoveTo(arriving, Before(corner, meeting.before));
        MoveTo(leaving, After(corner, meeting.after));
    }

    // What is there already stays exactly as it is, like the end of the wall beside it.
    void MoveTo(const Bezier2D& place, SweepCurve& wall) const
    {
        for (int i = 0; i < 4; i++)
            if (ControlPoint(place, i) != Moved(wall[i], width))
                wall[i].offset = (ControlPoint(place, i) - wall[i].point) * (1 / width);
    }

    std::vector<SweepCurve*> walls;
    const BevelSide side;
    const double width;
};

} // namespace

void KeepCornersBetweenWalls(std::vector<OutlineRun>& runs, bool closed, BevelSide side, double width)
{
    // MoveTo divides by the width.
    if (width <= 0)
        return;
    Walls walls(runs, side, width);
    std::size_t corner = 0;
    for (const OutlineRun& run : runs) {
        // An open outline has no corner at its start.
        if (corner > 0 || closed)
            walls.KeepCornerBetween(corner);
        corner += run.curves.size();
    }
}
