#include "App/Art/ArtGroup.h"

#include "App/Art/ArtCompound.h"
#include "App/Art/ArtPath.h"
#include "App/Art/ClipProgress.h"
#include "App/Art/WholeArt.h"
#include "App/Geometry/PathSet.h"

#include <memory>

namespace {

constexpr int32_t kHolesAtOnce = 13; // beside the outline and one contour of art: what a combination takes

// The paths of a mask, the outline first: it is larger than its holes.
void CollectContours(Art& mask, PtrList<Art>& contours)
{
    if (mask.GetType() == kTypeArtPath)
        contours.Append(&mask);
    else if (mask.GetType() == kTypeArtCompound)
        for (Art* child : static_cast<ArtComplex&>(mask).children)
            CollectContours(*child, contours);
    contours.Sort(CompareByBoundsArea);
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

// What a mask lets through: its outline without its holes. Lives and clips inside a FailureTrap.
class ClipMask {
public:
    explicit ClipMask(const PtrList<Art>& contours);

    Art* Clip(Art& art) const; // null when nothing is left

private:
    void AddHole(const Path2D& hole);
    void BeginTurn();
    Art* ClipInTurns(const Art& art) const;

    std::unique_ptr<Path2D> outline;
    OwningList<PathSet> turns; // the outline and some of the holes each
};

ClipMask::ClipMask(const PtrList<Art>& contours) : outline(static_cast<ArtPath*>(contours[0])->path.Clone())
{
    if (outline->flags & kPathRect) // warped pieces carry it too
        outline->flags = (outline->flags & ~kPathRect) | kPathConvex;
    BeginTurn();
    for (int32_t i = 1; i < contours.Count(); i++)
        AddHole(static_cast<ArtPath*>(contours[i])->path);
}

void ClipMask::BeginTurn()
{
    PathSet* const turn = new PathSet;
    turns.Append(turn);
    turn->Add(FlattenPathToContour(*outline, kVertexOfRegion));
}

void ClipMask::AddHole(const Path2D& hole)
{
    outline->flags &= ~kPathConvex; // lying inside it no longer means being seen
    if (turns[turns.Count() - 1]->Count() > kHolesAtOnce)
        BeginTurn();
    turns[turns.Count() - 1]->Add(FlattenPathToContour(hole, kVertexOfRegion));
}

Art* ClipMask::Clip(Art& art) const
{
    return turns.Count() == 1 ? art.ClipToRegion(*outline, turns[0], nullptr, false) : ClipInTurns(art);
}

Art* ClipMask::ClipInTurns(const Art& art) const
{
    std::unique_ptr<Art> rest(new ArtGroup);
    static_cast<ArtGroup&>(*rest).AppendChild(art.Clone());
    SeparateStrokes(static_cast<ArtGroup&>(*rest));
    for (const PathSet* turn : turns)
        if (rest)
            rest.reset(rest->ClipToRegion(*outline, turn, nullptr, false));
    return rest && rest->HasLeaves() ? rest.release() : nullptr;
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
                contour.RebuildByFitting(0);
            return 0;
        },
        kTypeArtPath);
}

// What is seen of the group's children through the mask, which lies among them.
Art* ClipBehind(Art& mask, const ArtGroup& group)
{
    PtrList<Art> contours;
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

void ArtGroup::ApplyClipMask()
{
    if (!(flags & kArtClippingGroup)) {
        children.ExpandGroups();
        return;
    }
    Art* const mask = FindMask(*this);
    const std::unique_ptr<Art> clipped(mask ? MakeWhole([&] { return ClipBehind(*mask, *this); }) : nullptr);
    if (!clipped)
        return;
    children.DeleteAll();
    MoveAllInto(*this, static_cast<ArtGroup&>(*clipped).children);
    if (!(flags & kArtKeepMask))
        ClearFlags(kArtMask);
}
