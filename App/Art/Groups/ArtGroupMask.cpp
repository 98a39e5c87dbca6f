#include "App/Art/Groups/ArtGroup.h"

#include "App/Art/Clip/ClipFaces.h"
#include "App/Art/Clip/ClipProgress.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Geometry/Sweep/PathSet.h"
#include "App/System/Failure.h"

#include <memory>

namespace {

constexpr float kTolerance = 0.1f;   // of the smoothing, in points
constexpr int32_t kHolesAtOnce = 13; // beside the outline and one contour of art: what a combination takes

void CollectContours(const Art& mask, PtrList<Path2D>& contours)
{
    if (mask.GetType() == kTypeArtPath)
        contours.Append(const_cast<Path2D*>(&static_cast<const ArtPath&>(mask).path));
    else if (mask.GetType() == kTypeArtCompound)
        for (const Art* child : static_cast<const ArtComplex&>(mask).children)
            CollectContours(*child, contours);
}

// Gives every stroke of filled art an object of its own in front of it, which looks the same. What is
// clipped more than once needs that: it no longer knows which of its sides are cuts, to be left unstroked.
void SeparateStrokes(ArtGroup& group)
{
    for (group.children.SetCursor(0); group.children.Remaining(); group.children.StepCursor()) {
        Art& art = *group.children.Current();
        if (art.GetType() == kTypeArtGroup) {
            SeparateStrokes(static_cast<ArtGroup&>(art));
        } else if ((art.GetFlagsDeep() & (kArtPainted | kArtMask)) == kArtPainted) {
            Art* const stroke = art.Clone();
            art.ClearFlagsDeep(kArtStroked);
            stroke->ClearFlagsDeep(kArtFilled);
            group.InsertChildAfterCursor(stroke);
        }
    }
}

// An outline of a mask without its holes. Lives and clips inside a FailureTrap.
class MaskArea {
public:
    explicit MaskArea(const Path2D& contour);
    void AddHole(const Path2D& hole);

    Art* Clip(Art& art) const; // null when nothing is left

private:
    void BeginTurn();
    Art* ClipInTurns(const Art& art) const;

    std::unique_ptr<Path2D> outline;
    OwningList<PathSet> turns; // the outline and some of the holes each
};

MaskArea::MaskArea(const Path2D& contour) : outline(contour.Clone())
{
    if (outline->flags & kPathRect) // warped pieces carry it too
        outline->flags = (outline->flags & ~kPathRect) | kPathConvex;
    BeginTurn();
}

void MaskArea::BeginTurn()
{
    PathSet* const turn = new PathSet;
    turns.Append(turn);
    turn->Add(FlattenPathToContour(*outline, kVertexOfRegion));
}

void MaskArea::AddHole(const Path2D& hole)
{
    outline->flags &= ~kPathConvex; // lying inside it no longer means being seen
    if (turns[turns.Count() - 1]->Count() > kHolesAtOnce)
        BeginTurn();
    turns[turns.Count() - 1]->Add(FlattenPathToContour(hole, kVertexOfRegion));
}

Art* MaskArea::Clip(Art& art) const
{
    return turns.Count() == 1 ? art.ClipToRegion(*outline, turns[0], nullptr, false) : ClipInTurns(art);
}

Art* MaskArea::ClipInTurns(const Art& art) const
{
    std::unique_ptr<Art> rest(new ArtGroup);
    static_cast<ArtGroup&>(*rest).AppendChild(art.Clone());
    SeparateStrokes(static_cast<ArtGroup&>(*rest));
    for (const PathSet* turn : turns)
        if (rest)
            rest.reset(rest->ClipToRegion(*outline, turn, nullptr, false));
    return rest && rest->HasLeaves() ? rest.release() : nullptr;
}

// What a mask lets through.
class ClipMask {
public:
    explicit ClipMask(const PtrList<Path2D>& contours);

    Art* Clip(Art& art) const; // null when nothing is left

private:
    OwningList<MaskArea> areas;
};

ClipMask::ClipMask(const PtrList<Path2D>& contours)
{
    if (contours.Count() == 1 && IsPaintedOutline(*contours[0])) {
        areas.Append(new MaskArea(*contours[0]));
        return;
    }
    const PlanarMapFaces faces = FindPaintedFaces(contours);
    for (const FaceRecord* face : *faces) {
        MaskArea* const area = new MaskArea(*face->outline);
        areas.Append(area);
        for (const Path2D* hole : face->holes)
            area->AddHole(*hole);
    }
}

Art* ClipMask::Clip(Art& art) const
{
    std::unique_ptr<ArtGroup> seen(new ArtGroup);
    for (const MaskArea* area : areas)
        if (Art* const rest = area->Clip(art))
            seen->AppendChild(rest);
    return UnwrapSingleChild(seen.release());
}

Art* FindMask(const ArtGroup& group)
{
    for (Art* child : group.children) {
        const int type = child->GetType();
        const bool hasContour = type == kTypeArtPath || (type == kTypeArtCompound && child->HasLeaves());
        if ((child->flags & kArtMask) && hasContour)
            return child;
    }
    return nullptr;
}

// Clipping has left contours of many short straight pieces.
void SmoothPaths(ArtGroup& group)
{
    group.ForEachOfType(
        [](Art& art) {
            Path2D& contour = static_cast<ArtPath&>(art).path;
            contour.flags |= kPathWarped;
            if (!contour.segments.IsEmpty())
                contour.RebuildByFitting(kTolerance);
            return 0;
        },
        kTypeArtPath);
}

// What is seen of the group's children through the mask, which lies among them.
Art* ClipBehind(Art& mask, const ArtGroup& group)
{
    PtrList<Path2D> contours;
    CollectContours(mask, contours);
    if (contours.IsEmpty())
        return nullptr;
    std::unique_ptr<ArtGroup> clipped(new ArtGroup);
    if (group.flags & kArtKeepMask)
        clipped->AppendChild(mask.Clone());
    const ClipMask clip(contours);
    bool isBehind = false;
    for (Art* child : group.children) {
        ClipProgress.PollCancel(__FILE__, __LINE__);
        if (isBehind)
            if (Art* const rest = clip.Clip(*child))
                clipped->AppendChild(rest);
        isBehind |= child == &mask;
    }
    SmoothPaths(*clipped);
    return clipped.release();
}

} // namespace

int ArtGroup::ApplyClipMask()
{
    if (!(flags & kArtClippingGroup))
        return children.ExpandGroups();
    Art* const mask = FindMask(*this);
    Art* made = nullptr;
    const int failure = mask ? FailureTrap::Run([&] { made = ClipBehind(*mask, *this); }) : kFailNone;
    if (!made)
        return failure;
    const std::unique_ptr<Art> clipped(made);
    ReplaceChildren(nullptr);
    MoveAllFrom(static_cast<ArtGroup&>(*clipped).children);
    if (!(flags & kArtKeepMask))
        ClearFlags(kArtMask);
    return kFailNone;
}
