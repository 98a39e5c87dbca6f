/*
 * Closes a revolved solid with flat faces. BuildRevolveCaps decides which are needed: end caps
 * across the ends of an open outline, and side caps where a sweep short of a full turn starts and
 * stops. Side caps are built in one of three ways, for an outline cut at the axis, a closed one or
 * an open one, and all three finish in FinishSideCaps. `paths`, `pieces` and `arcTable` must be
 * filled beforehand.
 */
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Contour/PathCrossing.h"
#include "App/Scene/Solids/CapArt.h"
#include "App/Scene/Solids/Revolution/Revolution.h"
#include "App/Scene/Solids/Revolution/RevolveProfile.h"
#include "Resources/StringIds.h"

#include <algorithm>
#include <array>

namespace {

constexpr double kShortOfAxis = 0.999; // of a cap's radius: there a contour may meet the cap without crossing it

// The area between the axis and open contours, which follow each other around it.
template<class Place>
std::unique_ptr<Region3D> NewFaceAtAxis(const std::vector<const Path2D*>& border, const Place& place)
{
    // Walks a single loop: along a contour, back to the axis at the height of its end, then along
    // the axis to the height where the next contour starts.
    auto face = std::make_unique<Region3D>(Vector3(0, border[0]->start.y, 0));
    Path3D& outline = face->outline;
    for (const Path2D* contour : border) {
        outline.AppendLine({0, contour->start.y, 0});
        AppendPlaced(outline, *contour, place);
        outline.AppendLine({0, contour->GetEndPoint().y, 0});
    }
    outline.AppendLine(outline.start);
    return face;
}

} // namespace

bool Revolution::PassesEndCaps(const Path2D& contour)
{
    // A closed contour has no ends to cap, so there is nothing to ask about.
    if (!params.endCaps || contour.EndsAtStart())
        return true;
    return warning.Passes(kAskOutlineCrossesItself, [&] {
        return std::ranges::any_of(std::array{contour.start, contour.GetEndPoint()}, [&](const Point2D& end) {
            // Sweeping this radius gives the cap, so a contour that crosses it would run through
            // the cap. With the axis at 0 and an end at x = 100, it reaches from 100 to 0.1.
            Path2D radius(end);
            radius.AppendNew(new LineSegment2D(Interpolate(end, {axisX, end.y}, kShortOfAxis)));
            return end.x != axisX && PathsCross(radius, contour);
        });
    });
}

void Revolution::BuildRevolveCaps()
{
    CapArt capArt;
    if (params.sideCaps)
        capArt.TakePicture(*paths[0]);
    if (params.sideCaps || !isCompound)
        capArt.TakePattern(art);
    if (!capArt.IsEmpty())
        params.attrIndex = 0;

    const Path2D& outline = paths[0]->path;
    // AddCap puts each face in front of the earlier ones, so end caps, built first, end up behind
    // the side caps.
    if (params.endCaps && !outline.EndsAtStart())
        BuildEndCaps();
    if (!params.sideCaps)
        return;
    // Asked first because a cut outline may be open or closed, and either way its pieces bound the
    // side caps.
    if (!pieces.IsEmpty())
        BuildCutSideCaps();
    else if (outline.EndsAtStart())
        BuildClosedSideCaps(capArt);
    else
        BuildOpenSideCaps({&outline});
}

// The solid lies above where an oriented contour starts, and below where it ends.
void Revolution::BuildEndCaps()
{
    const Path2D& outline = paths[0]->path;
    if (pieces.IsEmpty()) {
        BuildEndCap(outline.start, false);
        BuildEndCap(outline.GetEndPoint(), true);
        return;
    }
    struct End {
        Point2D point;
        bool facesUp;
    };
    // A piece that was reversed no longer starts where the outline does, which turns its cap over.
    // An outline from (-3, 10) through (0, 5) to (3, 0) has both pieces reversed to run upward:
    // its start at height 10 faces up, its end at height 0 faces down.
    End lower{outline.start, pieces[0]->start != outline.start};
    End upper{outline.GetEndPoint(), pieces[pieces.Count() - 1]->start != outline.GetEndPoint()};
    if (!(lower.point.y < upper.point.y))
        std::swap(lower, upper);
    for (const End& end : {lower, upper})
        BuildEndCap(end.point, end.facesUp);
}

void Revolution::BuildClosedSideCaps(const CapArt& capArt)
{
    const std::vector<const Path2D*> contours = ContoursOf(paths);
    const std::unique_ptr<Region3D> startCap =
        NewFace(contours, [this](const Point2D& p) { return arcTable.AtStart(p); });
    std::unique_ptr<Region3D> endCap = NewFace(contours, [this](const Point2D& p) { return arcTable.AtEnd(p); });
    capArt.PutOn(*startCap);
    capArt.PutOn(*endCap);
    if (isCompound)
        endCap->SetArtC(nullptr, 0);

    const Rect2D bounds = art.ExactBounds();
    // With the axis at 0, bounds from 2 to 6 give the near edge 2 and the far edge 6; bounds from
    // -6 to -2 give -2 and -6.
    const bool left = LiesLeftOfAxis(bounds, axisX);
    FinishSideCaps(*startCap, std::move(endCap), left ? bounds.x1 : bounds.x0, left ? bounds.x0 : bounds.x1, bounds);
}

// Every piece has caps of its own, except that bays are cut out of the caps around them.
void Revolution::BuildCutSideCaps()
{
    std::vector<const Path2D*> around;
    for (const Path2D* piece : pieces)
        around.push_back(paths[0]->path.EndsAtStart() ? FindPieceAroundBay(*piece, pieces, axisX) : nullptr);

    for (int32_t i = 0; i < pieces.Count(); i++) {
        if (around[i])
            continue;
        std::vector<const Path2D*> border{pieces[i]};
        for (int32_t j = 0; j < pieces.Count(); j++)
            if (around[j] == pieces[i])
                border.push_back(pieces[j]);
        // The outer piece runs up and its bays run down, so the way back along the axis meets the
        // highest bay first. With an outer piece from 0 to 10 and bays from 8 to 6 and from 4 to
        // 2, the axis is followed from 10 to 8, 6 to 4 and 2 to 0.
        std::sort(border.begin() + 1, border.end(),
                  [](const Path2D* a, const Path2D* b) { return a->start.y > b->start.y; });
        BuildOpenSideCaps(border);
    }
}

void Revolution::BuildOpenSideCaps(const std::vector<const Path2D*>& border)
{
    const Rect2D bounds = border[0]->GetExactBounds();
    const float farX = LiesLeftOfAxis(bounds, axisX) ? bounds.x0 : bounds.x1;
    // A contour that never leaves the axis bounds no area.
    if (farX == axisX)
        return;
    FinishSideCaps(*NewFaceAtAxis(border, [this](const Point2D& p) { return arcTable.AtStart(p); }),
                   NewFaceAtAxis(border, [this](const Point2D& p) { return arcTable.AtEnd(p); }), axisX, farX, bounds);
}

// Each frame begins at the left of whoever looks at the cap from outside.
void Revolution::FinishSideCaps(Region3D& startCap, std::unique_ptr<Region3D> endCap, float nearX, float farX,
                                const Rect2D& bounds)
{
    startCap.SetFrame(arcTable.AtStart({nearX, bounds.y0}), arcTable.AtStart({nearX, bounds.y1}),
                      arcTable.AtStart({farX, bounds.y0}));
    endCap->SetFrame(arcTable.AtEnd({farX, bounds.y0}), arcTable.AtEnd({farX, bounds.y1}),
                     arcTable.AtEnd({nearX, bounds.y0}));
    // Both caps follow the contours in the same direction, so one has to be reversed for them to
    // face opposite ways.
    solid.AddCap(Reversed(startCap));
    solid.AddCap(std::move(endCap));
}
