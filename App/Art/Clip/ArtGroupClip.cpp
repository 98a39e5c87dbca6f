#include "App/Art/Groups/ArtGroup.h"

#include "App/Art/Clip/ClipProgress.h"
#include "App/Art/Clip/ClipRegion.h"
#include "App/Art/Clip/NearbyRegion.h"
#include "App/Art/Clip/WholeArt.h"

#include <memory>

namespace {

constexpr int32_t kFewLeaves = 4; // are clipped one by one without a look at where the group lies

bool IsShadingGroup(const Art& art)
{
    return art.GetType() == kTypeArtGroup && (art.flags & kArtShading);
}

int32_t UnitsOf(const Art& art)
{
    return IsShadingGroup(art) ? 1 : art.CountLeaves(0, false);
}

// While art in a counted group is clipped, shading groups count leaf by leaf.
class CountedClipping {
public:
    explicit CountedClipping(const Art& group) : begins(!isRunning && (group.flags & kArtCountedGroup))
    {
        isRunning |= begins;
    }
    ~CountedClipping() { isRunning &= !begins; }
    CountedClipping(const CountedClipping&) = delete;
    CountedClipping& operator=(const CountedClipping&) = delete;

    static bool IsRunning() { return isRunning; }

private:
    static inline bool isRunning = false;

    const bool begins;
};

// While it exists, nothing counts; all of it together is one unit.
class SingleUnit {
public:
    SingleUnit() { ClipProgress.active = false; }
    ~SingleUnit()
    {
        ClipProgress.active = wasActive;
        if (wasActive)
            ClipProgress.Raise(1);
    }
    SingleUnit(const SingleUnit&) = delete;
    SingleUnit& operator=(const SingleUnit&) = delete;

private:
    const bool wasActive = ClipProgress.active;
};

// A group in the course of being clipped. Runs inside a FailureTrap.
class GroupClip {
public:
    GroupClip(const ArtGroup& group, const ClipRegion& region, bool asLines)
        : group(group),
          region(region),
          asLines(asLines)
    {
    }

    Art* Run();

    int32_t crossings = 0;

private:
    Coverage FindCoverage() const;
    Art* ClipChildren();
    Art* ClipChild(Art& child);

    const ArtGroup& group;
    const ClipRegion& region;
    const bool asLines;
};

Art* GroupClip::Run()
{
    const Coverage coverage = FindCoverage();
    if (coverage == kCoversPart)
        return ClipChildren();
    if (!region.IsRect())
        ArtGroup::AddProgress(group);
    return coverage == kCoversAll ? group.Clone() : nullptr;
}

// How much of the group the region covers, as far as the bounds tell it.
Coverage GroupClip::FindCoverage() const
{
    const Rect2D bounds = group.Bounds();
    const Rect2D& outer = region.Bounds();
    if (region.IsRect()) {
        if (group.children.IsEmpty() || LiesWithin(bounds, outer))
            return kCoversAll;
        return LieApart(bounds, outer) ? kCoversNothing : kCoversPart;
    }
    if (region.area.Count() != 1 || (group.flags & kArtShading) || group.CountLeaves(0, false) <= kFewLeaves)
        return kCoversPart;
    if (!outer.Intersects(bounds))
        return kCoversNothing;
    PathSet nearby;
    return FindNearbyRegion(region.area, bounds, nearby) == kCoversAll ? kCoversAll : kCoversPart;
}

// What lies outside leaves an empty group, so that all others stay in their places; but when nothing is
// left of a mask, nothing is left of what it clips.
Art* GroupClip::ClipChildren()
{
    std::unique_ptr<ArtGroup> clipped(new ArtGroup);
    for (int32_t i = 0; i < group.children.Count(); i++) {
        Art& child = *group.children[i];
        const bool isMask = ClipsOthers(child);
        std::unique_ptr<Art> rest;
        if (child.Bounds().Intersects(region.Bounds())) {
            rest.reset(ClipChild(child));
        } else if (!isMask) {
            ClipProgress.AdvancePast(2 * UnitsOf(child));
            rest.reset(NewPlaceholder(child));
        }
        if (isMask && !(rest && rest->HasLeaves()))
            break;
        if (rest)
            clipped->AppendChild(rest.release());
    }
    clipped->flags = group.flags;
    clipped->SyncFlags();
    return clipped->children.IsEmpty() ? nullptr : clipped.release();
}

Art* GroupClip::ClipChild(Art& child)
{
    int32_t found = 0;
    const auto clip = [&] { return child.ClipToRegion(region.outline, &region.area, &found, asLines); };
    Art* clipped;
    if (IsShadingGroup(child) && !CountedClipping::IsRunning()) {
        const SingleUnit unit;
        clipped = clip();
    } else {
        clipped = clip();
    }
    crossings += found;
    return clipped;
}

} // namespace

Art* ArtGroup::ClipToRegion(const Path2D& region, const PathSet* regionSet, int32_t* crossings, bool asLines)
{
    ClipProgress.PollCancel(__FILE__, __LINE__);
    const CountedClipping counted(*this);
    int32_t found = 0;
    Art* const clipped = MakeWhole([&] {
        const ClipRegion place(region, regionSet);
        GroupClip clip(*this, place, asLines);
        Art* const rest = clip.Run();
        found = clip.crossings;
        return rest;
    });
    if (crossings)
        *crossings = found;
    return clipped;
}

int32_t ArtGroup::ProgressUnits(const ArtComplex& container)
{
    int32_t units = 0;
    for (const Art* child : container.children)
        units += UnitsOf(*child);
    return units;
}

void ArtGroup::AddProgress(const ArtComplex& container)
{
    if (ClipProgress.active)
        ClipProgress.Add(ProgressUnits(container));
}
