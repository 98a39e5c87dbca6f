/*
 * Builds a solid by sweeping a profile along the paths of an item, and closes it with caps where
 * that is possible. A profile that is no compound goes along every path, and its two ends trace
 * the caps. A compound profile goes along the first path only, and is itself the shape of the
 * caps. Checks for crossings run between these steps, and one that does not pass ends the build
 * with null. Sides and caps gather in one assembly, which is finished last.
 */
#include "App/Geometry/Contour/PathCrossing.h"
#include "App/Scene/Solids/Bevel/BevelSweep.h"
#include "App/Scene/Solids/Bevel/Clearance.h"
#include "App/Scene/Solids/Bevel/CornerRoom.h"
#include "App/Scene/Solids/CapArt.h"
#include "App/Scene/Solids/SolidAssembly.h"
#include "App/Scene/Solids/SolidBuilder.h"
#include "Resources/StringIds.h"

#include <algorithm>

namespace {

// One extrusion with a bevel. Its steps answer false when the user has declined to go on.
class BevelledExtrusion {
public:
    BevelledExtrusion(SolidBuilder& builder, const Art& profileArt, Art& item)
        : capEnds(builder.capEnds),
          side(builder.flags & SolidBuilder::BevelInward ? BevelSide::kInward : BevelSide::kOutward),
          warning(builder.flags, SolidBuilder::ConfirmationAsked),
          profile(profileArt, side),
          item(item),
          paths(PathsOf(item)),
          attrIndex(item.GetAttrIndex())
    {
    }

    std::unique_ptr<GObject> Build()
    {
        if (!PassesProfile())
            return nullptr;
        const bool bothCompound = profile.isCompound && item.GetType() == kTypeArtCompound;
        // A compound is not swept along a compound: the assembly is finished with nothing added,
        // as when either side has no paths.
        if (bothCompound || paths.empty() || profile.contours.IsEmpty())
            return solid.Finish(attrIndex);
        if (!PassesClearance() || !(profile.isCompound ? BuildCompoundProfile() : BuildSingleProfile()))
            return nullptr;
        return solid.Finish(attrIndex);
    }

private:
    bool PassesProfile()
    {
        return warning.Passes(kAskSolidCrossesItself, [&] {
            return std::ranges::any_of(profile.contours,
                                       [](const Path2D* contour) { return PathsCross(*contour, *contour); });
        });
    }

    bool PassesClearance()
    {
        // CheckOffsetClearance answers true when there is room, hence the negation. With a width
        // of 10, an anchor of miter 1 that faces a wall square to its way needs (1 + 1) * 10 = 20,
        // since both move.
        return side == BevelSide::kOutward || warning.Passes(kAskSolidCrossesItself, [&] {
            const std::vector<const Path2D*> contours = ContoursOf(paths);
            return !CheckOffsetClearance(contours, BuildAnchorTables(*contours[0]), profile.width);
        });
    }

    std::vector<OutlineRun> RunsOf(Path2D& outline) const
    {
        std::vector<OutlineRun> runs = CollectOutlineRuns(outline, BuildAnchorTables(outline), side);
        // This has to come before any placing, because sides and caps both take their points from
        // these offsets.
        KeepCornersBetweenWalls(runs, outline.EndsAtStart(), side, profile.width);
        return runs;
    }

    // The ends of the profile trace the caps: their outlines along the first contour, their holes along the others.
    bool BuildSingleProfile()
    {
        // Two separate faces need a profile with two ends, and an outline that closes around them.
        solid.closed = capEnds && !profile.contours[0]->EndsAtStart() && paths[0]->path.EndsAtStart();
        const BevelSweep sweep(profile, *profile.contours[0]);
        auto front = std::make_unique<Region3D>();
        Region3D back;
        for (ArtPath* path : paths) {
            const bool isHole = path != paths[0];
            if (!warning.PassesOutline(path->path) ||
                !Sweep(sweep, RunsOf(path->path), isHole ? AddEmptyHole(*front, {}) : front->outline,
                       isHole ? AddEmptyHole(back, {}) : back.outline))
                return false;
        }
        // Without caps the traces are dropped, but they have served the crossing test in Sweep.
        if (!solid.closed)
            return true;
        if (!PassesHoles(*front, back))
            return false;
        AddCaps(std::move(front), back);
        return true;
    }

    bool Sweep(const BevelSweep& sweep, const std::vector<OutlineRun>& runs, Path3D& front, Path3D& back)
    {
        // Traced before the sides are added, so that a declined crossing stops the build before
        // this contour's surfaces join the solid.
        sweep.TraceFrontCap(runs, front);
        sweep.TraceBackCap(runs, back);
        if (!warning.Passes(kAskSolidCrossesItself,
                            [&] { return CheckPathsCross(front, front) || CheckPathsCross(back, back); }))
            return false;
        sweep.SweepContour(runs, solid);
        return true;
    }

    bool PassesHoles(const Region3D& front, const Region3D& back)
    {
        // Sweep has tested each trace against itself; this tests the outline against its holes,
        // which may run into each other when both move inward.
        return side == BevelSide::kOutward || !paths.back()->path.EndsAtStart() ||
               warning.Passes(kAskSolidCrossesItself, [&] { return CheckFaceHoles(front) || CheckFaceHoles(back); });
    }

    void AddCaps(std::unique_ptr<Region3D> front, Region3D& back)
    {
        CapArt art;
        art.TakePicture(*paths[0]);
        art.TakePattern(item);
        if (!art.IsEmpty())
            attrIndex = 0;
        for (Region3D* cap : {front.get(), &back}) {
            FrameAcrossXY(*cap);
            art.PutOn(*cap);
        }
        solid.AddCap(std::move(front));
        // Both caps were traced the way the outline runs, so one is reversed for the two to face
        // opposite ways.
        solid.AddCap(Reversed(back));
    }

    // A tube along the item, whose ends are closed by the profile itself.
    bool BuildCompoundProfile()
    {
        if (!warning.PassesOutline(paths[0]->path))
            return false;
        solid.closed = capEnds;
        const std::vector<OutlineRun> runs = RunsOf(paths[0]->path);
        for (Path2D* contour : profile.contours) {
            // Used for the crossing test alone, and new for each contour because tracing needs
            // empty paths.
            Path3D front, back;
            if (!Sweep(BevelSweep(profile, *contour), runs, front, back))
                return false;
        }
        if (capEnds && profile.contours[0]->EndsAtStart())
            CapsFromProfileRegion(runs);
        return true;
    }

    void CapsFromProfileRegion(const std::vector<OutlineRun>& runs)
    {
        // At the start, the way of the outline leads into the tube, so this cap is turned to face
        // out of it.
        solid.AddCap(Reversed(*NewProfileRegion(runs.front().Start())));
        solid.AddCap(NewProfileRegion(runs.back().End()));
    }

    // It faces the way that the outline goes.
    std::unique_ptr<Region3D> NewProfileRegion(const SweepStation& station) const
    {
        const auto place = [&](const Point2D& point) { return station.Place(point, profile); };
        std::unique_ptr<Region3D> cap = NewFace({profile.contours.begin(), profile.contours.end()}, place);
        const Rect2D& bounds = profile.contours[0]->GetBounds();
        cap->SetFrame(place(bounds.MinCorner()), place({bounds.x0, bounds.y1}), place({bounds.x1, bounds.y0}));
        return cap;
    }

    const bool capEnds;
    // Stands before `profile`, whose constructor takes it: members are initialized in the order of
    // their declaration.
    const BevelSide side;
    CrossingWarning warning;
    const BevelProfile profile;
    Art& item;
    const std::vector<ArtPath*> paths;
    int32_t attrIndex;
    SolidAssembly solid;
};

} // namespace

GObject* SolidBuilder::Build(const Art& profileArt, Art& itemArt)
{
    // The constructor already copies the profile, so the object is made inside the trap too.
    return BuildInTrap([&] { return BevelledExtrusion(*this, profileArt, itemArt).Build(); });
}
