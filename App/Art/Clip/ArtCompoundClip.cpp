/*
 * Clips a compound to a region. ClipToRegion settles the cases that need no cutting with a clone
 * or null, then hands the part of the region near the compound to a CompoundClip. Its Run first
 * tries to clip the compound in one go, which needs a single outline with separate holes and few
 * contours. A null from that attempt sends it to ClipParts, which clips the painted faces one at a
 * time and the strokes by themselves. An empty container, unlike null, is a result and causes no
 * second attempt.
 */
#include "App/Art/Paths/ArtCompound.h"

#include "App/Art/Clip/ClipFaces.h"
#include "App/Art/Clip/ClipProgress.h"
#include "App/Art/Clip/ClipRegion.h"
#include "App/Art/Clip/NearbyRegion.h"
#include "App/Art/Clip/VisibleArt.h"
#include "App/Art/Clip/WholeArt.h"
#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Geometry/Contour/PathCrossing.h"

#include <algorithm>
#include <memory>

namespace {

// With one contour in the region, a compound of 14 can still be combined and one of 15 goes to
// ClipParts.
constexpr int32_t kMostContours = 15; // of the region and the compound together, in one combination

// A compound in the course of being clipped. Lives and clips inside a FailureTrap.
class CompoundClip {
public:
    // Keeps references, so the compound and the region must outlive it.
    CompoundClip(const ArtCompound& compound, const ClipRegion& region, bool asLines);

    Art* Run(int32_t& crossings) const;

private:
    using Container = std::unique_ptr<ArtComplex>;

    bool HasOnlyPaths() const;
    bool IsOutlineWithHoles() const;
    // As one area, or its outlines. Null when the compound is not one outline with holes, or there are too many.
    Container ClipCompoundToRegion(int32_t& crossings) const;
    // The areas face by face, apart from the strokes of the contours.
    Container ClipParts() const;

    // The cast is not checked: HasOnlyPaths must have answered true before.
    const Path2D& Contour(int32_t index) const { return static_cast<const ArtPath*>(contours[index])->path; }
    ArtPath* NewPiece(const Path2D& contour) const;
    Container ClipArea(int32_t& crossings) const;
    Container ClipLines() const;
    void ClipAreas(ArtList& pieces) const;
    void ClipContours(const ArtCompound& whole, ArtList& pieces) const;

    const ArtCompound& compound;
    const ClipRegion& region;
    const bool asLines;
    PtrList<Art> contours; // those that may enclose something of the region, the largest first
};

CompoundClip::CompoundClip(const ArtCompound& compound, const ClipRegion& region, bool asLines)
    : compound(compound),
      region(region),
      asLines(asLines)
{
    // A contour whose bounds miss the region can't change what is left in it, and so it doesn't
    // count against kMostContours either.
    for (Art* child : compound.children)
        if (child->Bounds().Intersects(region.Bounds()))
            contours.Append(child);
    // IsOutlineWithHoles takes index 0 for the outline, so the order matters.
    contours.Sort(CompareByBoundsArea);
}

Art* CompoundClip::Run(int32_t& crossings) const
{
    Container clipped = ClipCompoundToRegion(crossings);
    if (!clipped)
        clipped = ClipParts();
    Art* const rest = UnwrapSingleChild(clipped.release());
    if (rest)
        rest->SetFlags(compound.flags & kArtMask);
    return LockOrHideLike(compound, rest);
}

bool LiesIn(const Path2D& inner, const Path2D& outer)
{
    // Contours that cross don't count as one in the other, however much they overlap. The bounds
    // come first because comparing them is cheap.
    return inner.GetBounds().Intersects(outer.GetBounds()) && inner.Overlaps(outer) && !PathsCross(inner, outer);
}

// Whether neither holds anything of the other.
bool LieBeside(const Path2D& a, const Path2D& b)
{
    return !a.GetBounds().Intersects(b.GetBounds()) || !(a.Overlaps(b) || b.Overlaps(a) || PathsCross(a, b));
}

bool CompoundClip::HasOnlyPaths() const
{
    // all_of is true for an empty list, but IsOutlineWithHoles goes on to read Contour(0).
    return !contours.IsEmpty() &&
           std::all_of(contours.begin(), contours.end(), [](const Art* art) { return art->GetType() == kTypeArtPath; });
}

bool CompoundClip::IsOutlineWithHoles() const
{
    if (!HasOnlyPaths() || !IsPaintedOutline(Contour(0)))
        return false;
    const bool direction = Contour(0).IsClockwise();
    for (int32_t i = 1; i < contours.Count(); i++) {
        if (!IsPaintedOutline(Contour(i)))
            return false;
        // A hole has to run against the outline and lie in it. An island within a hole either runs
        // with the outline and fails here, or lies in another hole and fails below.
        if (Contour(i).IsClockwise() == direction || !LiesIn(Contour(i), Contour(0)))
            return false;
        // Each pair of holes is compared once: with holes 1 to 3 that is 2 with 1, 3 with 1 and 3
        // with 2.
        for (int32_t other = 1; other < i; other++)
            if (!LieBeside(Contour(i), Contour(other)))
                return false;
    }
    return true;
}

CompoundClip::Container CompoundClip::ClipCompoundToRegion(int32_t& crossings) const
{
    // The count comes first, as it spares a large compound the comparison of all its holes.
    if (contours.Count() + region.area.Count() > kMostContours || !IsOutlineWithHoles())
        return nullptr;
    ClipProgress.PollCancel(__FILE__, __LINE__);
    ClipProgress.CountStep(contours.Count());
    return (compound.flags & (kArtFilled | kArtMask)) && !asLines ? ClipArea(crossings) : ClipLines();
}

ArtPath* CompoundClip::NewPiece(const Path2D& contour) const
{
    ArtPath* const piece = new ArtPath;
    piece->SetAttrIndexRaw(compound.attrIndex);
    piece->SetPath(contour);
    return piece;
}

// The combination answers outlines that run clockwise around what they enclose and holes that don't.
CompoundClip::Container CompoundClip::ClipArea(int32_t& crossings) const
{
    PathSet area;
    for (int32_t i = 0; i < contours.Count(); i++)
        area.Add(FlattenPathToContour(Contour(i), kVertexOfArt));
    PathSet inside;
    crossings = CombinePathSets(region.area, area, inside);

    std::unique_ptr<ArtCompound> clipped(new ArtCompound);
    clipped->attrIndex = compound.attrIndex;
    clipped->SetFlags(compound.flags & kArtPainted);
    for (const SweepContour* contour : inside) {
        const std::unique_ptr<Path2D> outline(PathFromContour(*contour, compound.GetFlagsDeep() & kArtStroked));
        // If the source's outline ran the other way, every contour is turned, holes too, so that
        // they still run against their outlines.
        if (!Contour(0).IsClockwise())
            outline->Reverse();
        ArtPath* const piece = NewPiece(*outline);
        piece->SetFlags(compound.flags);
        clipped->AppendChild(piece);
    }
    clipped->children.Sort(CompareByBoundsArea);
    return clipped;
}

CompoundClip::Container CompoundClip::ClipLines() const
{
    std::unique_ptr<ArtGroup> clipped(new ArtGroup);
    // Empty and not null, so that Run takes it as the result instead of going on to ClipParts.
    if (!(compound.flags & kArtStroked) && !asLines)
        return clipped;
    for (int32_t i = 0; i < contours.Count(); i++) {
        const std::unique_ptr<SweepContour> outline(FlattenPathToContour(Contour(i), kVertexOfArt));
        OwningList<Path2D> inside;
        int32_t dropped = 0;
        region.area.ClipPolyline(*outline, inside, dropped);
        for (const Path2D* line : inside) {
            ArtPath* const piece = NewPiece(*line);
            piece->SetFlags(kArtStroked | (asLines ? 0u : compound.flags & ~kArtFilled));
            // A contour that the region has cut open must not stay marked as closed.
            if (!line->EndsAtStart())
                piece->path.flags &= ~kPathClosed;
            clipped->AppendChild(piece);
        }
    }
    return clipped;
}

// Of contours that cross, themselves or each other, what is left of each one says nothing of the area that they paint
// together. Its faces are outlines with holes. Clipped apart, both would run along the region's border.
void CompoundClip::ClipAreas(ArtList& pieces) const
{
    const uint32_t areaFlags = compound.GetFlagsDeep() & (kArtFilled | kArtMask);
    if (asLines || !areaFlags || !HasOnlyPaths())
        return ClipContours(compound, pieces);
    PtrList<Path2D> painted;
    for (int32_t i = 0; i < contours.Count(); i++)
        painted.Append(const_cast<Path2D*>(&Contour(i)));
    const auto newContour = [this](const Path2D& outline) {
        ArtPath* const contour = NewPiece(outline);
        contour->path.MarkCorners(); // which the planar map leaves out, and warping would round the blunt ones
        return contour;
    };
    const PlanarMapFaces faces = FindPaintedFaces(painted);
    for (const FaceRecord* face : *faces) {
        ArtCompound whole;
        whole.attrIndex = compound.attrIndex;
        AddFace(whole, *face, newContour);
        // The stroke flag is left out because ClipParts clips the strokes from the compound
        // itself.
        whole.SetFlagsDeep(areaFlags);
        int32_t crossings = 0;
        // Calls ClipCompoundToRegion and not Run, so a face that can't be combined goes to
        // ClipContours and not back into ClipAreas. The crossings of single faces are not passed
        // on.
        if (Container clipped = CompoundClip(whole, region, asLines).ClipCompoundToRegion(crossings))
            pieces.AppendNew(clipped.release());
        else
            ClipContours(whole, pieces);
    }
}

void CompoundClip::ClipContours(const ArtCompound& whole, ArtList& pieces) const
{
    for (Art* child : whole.children) {
        // The children clip themselves, whatever their type. A piece without leaves is freed with
        // its pointer.
        std::unique_ptr<Art> piece(child->ClipToRegion(region.outline, &region.area, nullptr, asLines));
        if (piece && piece->HasLeaves())
            pieces.Append(piece.release());
    }
    pieces.Flatten();
}

// The contours of a compound among the pieces join the others.
void AppendContours(ArtCompound& compound, const Art& piece)
{
    if (piece.GetType() != kTypeArtCompound) {
        compound.AppendChild(piece.Clone());
        return;
    }
    // Taking the contours out of the piece makes them direct children of the one compound.
    for (const Art* contour : static_cast<const ArtCompound&>(piece).children)
        compound.AppendChild(contour->Clone());
}

CompoundClip::Container CompoundClip::ClipParts() const
{
    ArtList areas, pieces;
    ClipAreas(areas);
    if (compound.GetFlagsDeep() & kArtStroked)
        ClipContours(compound, pieces);

    std::unique_ptr<ArtCompound> area(new ArtCompound);
    area->attrIndex = compound.attrIndex;
    for (const Art* piece : areas)
        if (piece->GetFlagsDeep() & (kArtFilled | kArtMask))
            AppendContours(*area, *piece);
    // The strokes follow as separate art, so the area must not paint them a second time.
    area->ClearFlagsDeep(kArtStroked);
    area->SetFlags(compound.flags & kArtFilled);

    std::unique_ptr<ArtGroup> clipped(new ArtGroup);
    // An area without contours is left out, and the group then holds at most strokes.
    if (!area->children.IsEmpty())
        clipped->AppendChild(area.release());
    for (const Art* piece : pieces) {
        if (!(piece->GetFlagsDeep() & kArtStroked))
            continue;
        Art* const strokes = piece->Clone();
        // The counterpart of the area above: these pieces carry the stroke without the fill.
        strokes->ClearFlagsDeep(kArtFilled);
        clipped->AppendChild(strokes);
    }
    return clipped;
}

} // namespace

Art* ArtCompound::ClipToRegion(const Path2D& region, const PathSet* regionSet, int32_t* crossings, bool asLines)
{
    // Stays 0 for each return that comes before the cutting.
    if (crossings)
        *crossings = 0;
    // The first child decides how the compound is painted; flags are added here but not taken
    // away.
    if (!children.IsEmpty())
        SetFlags(children[0]->flags & kArtPainted);
    if (flags & kArtUnclipped) {
        ArtGroup::AddProgress(*this);
        return Clone();
    }
    // Only in a rectangle is everything within the bounds also within the region. Other shapes are
    // left to FindNearbyRegion.
    if (region.flags & kPathRect) {
        const Rect2D bounds = Bounds();
        if (LiesInside(bounds, region.GetBounds())) {
            ArtGroup::AddProgress(*this);
            return Clone();
        }
        if (LieApart(bounds, region.GetBounds())) {
            ArtGroup::AddProgress(*this);
            ArtGroup::AddProgress(*this);
            return nullptr;
        }
    }
    // Only ClipArea reports crossings, so clones, lines and results made face by face leave 0.
    int32_t found = 0;
    Art* const clipped = MakeWhole([&]() -> Art* {
        const ClipRegion whole(region, regionSet);
        PathSet nearby;
        switch (FindNearbyRegion(whole.area, Bounds(), nearby)) {
        case kCoversAll:
            return Clone();
        case kCoversNothing:
            return nullptr;
        default:
            // The temporary ClipRegion lives until Run has returned, which is as long as the clip
            // refers to it.
            return CompoundClip(*this, ClipRegion(region, &nearby), asLines).Run(found);
        }
    });
    if (crossings)
        *crossings = found;
    return clipped;
}
