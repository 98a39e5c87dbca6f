/*
 * Chains open pieces, end to start, until they are back where they began, and appends the closed
 * contours as new paths. The pieces themselves aren't changed, and those that are closed already
 * are left out. Where several could follow, the smallest left turn wins, which is the one furthest
 * to the right. A used piece isn't taken again, even if its walk came to a dead end.
 */
#include "App/Scene/MeshGeometry/JoinOpenContours.h"

#include <algorithm>
#include <memory>
#include <numbers>
#include <vector>

namespace {

using Place = std::pair<float, float>;

Place PlaceOf(const Point2D& point)
{
    return {point.x, point.y};
}

bool IsOpen(const Path2D& piece)
{
    return (piece.GetEndPoint() - piece.start).Length() > 0; // not with a NaN
}

bool Retraces(const Path2D& next, const Path2D& piece)
{
    return next.GetEndPoint() == piece.start && next.GetEndTangent() == -piece.GetStartTangent() &&
           next.GetStartTangent() == -piece.GetEndTangent();
}

// In radians. Turning back is the last choice.
double LeftTurn(const Point2D& from, const Point2D& to)
{
    const double cross = Cross(from, to), dot = Dot(from, to);
    // With a cross product of negative zero, atan2 would answer -pi, and turning back would become
    // the first choice.
    return cross == 0 && dot < 0 ? std::numbers::pi : std::atan2(cross, dot);
}

class ContourJoiner {
public:
    explicit ContourJoiner(const PtrList<Path2D>& paths);

    void JoinAll(PtrListOfPath2D& contours);

private:
    struct Piece {
        const Path2D* path;
        bool isUsed = false;
    };

    static Place StartOf(const Piece* piece) { return PlaceOf(piece->path->start); }

    Piece* SuccessorOf(const Path2D& path) const;
    std::unique_ptr<Path2D> Follow(Piece& first);

    std::vector<Piece> pieces;
    // Points into `pieces`, which must not grow once this is filled.
    std::vector<Piece*> byStart;
};

ContourJoiner::ContourJoiner(const PtrList<Path2D>& paths)
{
    for (const Path2D* path : paths)
        if (IsOpen(*path))
            pieces.push_back({path});
    for (Piece& piece : pieces)
        byStart.push_back(&piece);
    // Sorting and searching need places without NaN, which IsOpen has kept out. Equal starts stay
    // in input order, and SuccessorOf takes the later one when turns are equal.
    std::ranges::stable_sort(byStart, {}, StartOf);
}

void ContourJoiner::JoinAll(PtrListOfPath2D& contours)
{
    for (Piece& piece : pieces) {
        while (!piece.isUsed) { // a dead end uses up at least one piece
            if (std::unique_ptr<Path2D> contour = Follow(piece))
                contours.Append(contour.release());
        }
    }
}

ContourJoiner::Piece* ContourJoiner::SuccessorOf(const Path2D& path) const
{
    Piece* best = nullptr;
    double bestTurn = std::numbers::pi;
    for (Piece* next : std::ranges::equal_range(byStart, PlaceOf(path.GetEndPoint()), {}, StartOf)) {
        // Without the second test, a piece and its own reverse could close into a contour without
        // area.
        if (next->isUsed || Retraces(*next->path, path))
            continue;
        const double turn = LeftTurn(path.GetEndTangent(), next->path->GetStartTangent());
        if (turn <= bestTurn) {
            best = next;
            bestTurn = turn;
        }
    }
    return best;
}

// Null at a dead end.
std::unique_ptr<Path2D> ContourJoiner::Follow(Piece& first)
{
    std::unique_ptr<Path2D> contour(first.path->Clone());
    contour->flags |= kPathJoinedCopy;
    for (Piece* last = &first; !contour->EndsAtStart();) {
        Piece* const next = SuccessorOf(*last->path);
        if (!next) {
            // Matters when `last` is still `first`: JoinAll would otherwise repeat the same walk
            // forever.
            last->isUsed = true;
            return nullptr;
        }
        contour->AppendPath(next->path);
        next->isUsed = true;
        last = next;
    }
    first.isUsed = true;
    return contour;
}

} // namespace

void JoinOpenContours(const PtrList<Path2D>& pieces, PtrListOfPath2D& contours)
{
    ContourJoiner(pieces).JoinAll(contours);
}
