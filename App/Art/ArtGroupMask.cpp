#include "App/Art/ArtGroup.h"

#include "App/Art/ArtPath.h"
#include "App/Art/ClipProgress.h"
#include "App/Art/WholeArt.h"
#include "App/Geometry/PathSet.h"

#include <memory>

namespace {

constexpr int32_t kHolesAtOnce = 13; // beside the outline and one contour of art: what a combination takes

const Path2D* ContourOf(const Art& art)
{
    return art.GetType() == kTypeArtPath ? &static_cast<const ArtPath&>(art).path : nullptr;
}

// The contours of a mask, the outline first; null where there is none.
const Path2D* FirstContourOf(const Art& mask)
{
    if (mask.GetType() != kTypeArtCompound)
        return ContourOf(mask);
    const ArtList& contours = static_cast<const ArtComplex&>(mask).children;
    return contours.IsEmpty() ? nullptr : ContourOf(*contours[0]);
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
    explicit ClipMask(const Art& mask);

    Art* Clip(Art& art) const; // null when nothing is left

private:
    void AddHole(const Path2D& hole);
    void BeginTurn();
    Art* ClipInTurns(const Art& art) const;

    std::unique_ptr<Path2D> outline;
    OwningList<PathSet> turns; // the outline and some of the holes each
};

ClipMask::ClipMask(const Art& mask) : outline(FirstContourOf(mask)->Clone())
{
    BeginTurn();
    if (mask.GetType() != kTypeArtCompound)
        return;
    const ArtList& contours = static_cast<const ArtComplex&>(mask).children;
    for (int32_t i = 1; i < contours.Count(); i++)
        if (const Path2D* const hole = ContourOf(*contours[i]))
            AddHole(*hole);
}

void ClipMask::BeginTurn()
{
    PathSet* const turn = new PathSet;
    turns.Append(turn);
    turn->Add(FlattenPathToContour(*outline, kVertexOfRegion));
}

void ClipMask::AddHole(const Path2D& hole)
{
    outline->flags &= ~(kPathRect | kPathConvex); // lying inside it no longer means being seen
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

const Art* FindMask(const ArtGroup& group)
{
    for (const Art* child : group.children)
        if ((child->flags & kArtMask) && FirstContourOf(*child))
            return child;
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
Art* ClipBehind(const Art& mask, const ArtGroup& group)
{
    std::unique_ptr<ArtGroup> clipped(new ArtGroup);
    if (group.flags & kArtKeepMask)
        clipped->AppendChild(mask.Clone());
    const ClipMask clip(mask);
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
    const Art* const mask = FindMask(*this);
    const std::unique_ptr<Art> clipped(mask ? MakeWhole([&] { return ClipBehind(*mask, *this); }) : nullptr);
    if (!clipped)
        return;
    children.DeleteAll();
    MoveAllInto(*this, static_cast<ArtGroup&>(*clipped).children);
    if (!(flags & kArtKeepMask))
        ClearFlags(kArtMask);
}
