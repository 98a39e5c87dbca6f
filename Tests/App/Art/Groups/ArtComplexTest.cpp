/*
 * Tests groups of art as trees: flags, bounds and selection that pass between parents and
 * children, hit testing, copying, and warping through a surface. Trees are built with NewGroup and
 * NewSquare and mostly compared through Describe, whose text shows the nesting and the corner of
 * each path. Copying and warping are repeated with an allocation failing a little later each time,
 * to show that a result is complete or null and that no art objects are left behind. The tests of
 * cancelling share the global ClipProgress and userInterface, which have to be put back
 * afterwards.
 */
#include "App/Art/Groups/ArtComplex.h"

#include "App/Art/ArtSurface.h"
#include "App/Art/Artwork.h"
#include "App/Art/Clip/ClipProgress.h"
#include "App/Art/UserInterface.h"
#include "App/Geometry/View/Camera.h"
#include "App/Geometry/View/ViewMapping.h"
#include "App/System/AllocationFault.h"
#include "App/System/Failure.h"
#include "Tests/App/Art/Shapes.h"

#include <functional>
#include <gtest/gtest.h>

#include <memory>

namespace {

ArtPath* NewFlagged(ArtPath* path, uint32_t flag)
{
    path->SetFlags(flag);
    return path;
}

TEST(ArtComplex, IsLockedOrHiddenWhenAllItsChildrenAre)
{
    for (const uint32_t flag : {kArtLocked, kArtHidden}) {
        ArtGroup* const inner = NewGroup();
        const std::unique_ptr<ArtGroup> outer(NewGroup({inner}));
        // Looks at two levels at once, since a change in the inner group has to travel on to the
        // outer one.
        const auto follows = [&](bool expected, const char* after) {
            EXPECT_EQ((inner->flags & flag) != 0, expected) << after;
            EXPECT_EQ((outer->flags & flag) != 0, expected) << after;
        };
        inner->AppendChild(NewFlagged(NewSquare(0, 0), flag));
        follows(true, "the first child has it");
        inner->AppendChild(NewFlagged(NewSquare(20, 0), flag));
        follows(true, "another one");
        inner->PrependChild(NewSquare(40, 0));
        follows(false, "one without");

        // The unflagged square was prepended, so it is at index 0. Popping hands it to the caller,
        // who has to delete it.
        inner->children.SetCursor(0);
        const std::unique_ptr<Art> popped(inner->PopChildAtCursor());
        follows(true, "it left again");
        // Two children are left, so the cursor is on the last one and the new square lands at
        // index 2, which is where the removal below looks for it.
        inner->children.SetCursor(1);
        inner->InsertChildAfterCursor(NewSquare(60, 0));
        follows(false, "one behind the cursor");
        inner->children.SetCursor(2);
        inner->RemoveCurrentChild(nullptr);
        follows(true, "it was deleted");

        // The flag is now set on the group directly and not derived from a child. A child without
        // it must still clear it on both levels.
        inner->SetFlagsDeep(flag);
        inner->AppendChild(NewSquare(80, 0));
        follows(false, "one without, after the flag was set on all");
    }
}

TEST(ArtComplex, BoundsFollowChangesDeepBelow)
{
    ArtPath* const path = NewSquare(0, 0);
    ArtGroup* const inner = NewGroup({path});
    ArtGroup* const empty = NewGroup();
    // The path lies three levels below the outer group, so its changes have to pass through two
    // groups in between. The empty group must add nothing to the bounds until it gets a child.
    const std::unique_ptr<ArtGroup> outer(NewGroup({NewGroup({inner}), NewSquare(20, 0), empty}));
    const auto lies = [&](const Rect2D& place, const char* after) {
        EXPECT_EQ(outer->Bounds(), place) << after;
        EXPECT_EQ(outer->ExactBounds(), place) << after;
    };
    lies({0, 0, 30, 10}, "the beginning");
    path->Translate({0, 10}, false);
    lies({0, 0, 30, 20}, "a path moved");
    path->path.start.x = -10;
    // Writing to the point directly tells nobody, so the path has to announce the change itself
    // before the groups above can give new bounds.
    path->path.NotifyChanged(kBoundsChanged);
    lies({-10, 0, 30, 20}, "a point moved");
    inner->AppendChild(NewSquare(40, 0));
    lies({-10, 0, 50, 20}, "a new path");
    empty->AppendChild(NewSquare(60, 0));
    lies({-10, 0, 70, 20}, "a path in a group that was empty");
    inner->children.SetCursor(0);
    inner->RemoveCurrentChild(nullptr);
    // The path that reached to x -10 and y 20 is gone. The squares at 20, 40 and 60 remain, which
    // gives 20 to 70 by 0 to 10.
    lies({20, 0, 70, 10}, "a path was deleted");
}

TEST(ArtComplex, HiddenArtIsNotPaintedAnywhere)
{
    ArtPath* const path = NewSquare(40, 0);
    const std::unique_ptr<ArtGroup> outer(NewGroup({NewSquare(0, 0), NewGroup({path, NewSquare(20, 0)})}));
    EXPECT_EQ(outer->ExactBounds(), Rect2D(0, 0, 50, 10));
    // Selecting just this path keeps the flag call below from hiding its neighbour in the same
    // group.
    path->Select(1, 0);
    path->SetFlagsOnSelected(kArtHidden);
    EXPECT_EQ(outer->ExactBounds(), Rect2D(0, 0, 30, 10));
    // The two kinds of bounds part here: ExactBounds leaves hidden art out and ends at 30, while
    // Bounds still counts it and ends at 50.
    EXPECT_EQ(outer->Bounds(), Rect2D(0, 0, 50, 10));
    outer->ClearFlagsAndSelect(kArtHidden);
    EXPECT_EQ(outer->ExactBounds(), Rect2D(0, 0, 50, 10)) << "what is shown again can be hit again";
}

TEST(ArtComplex, AnswersForFlagsOfAllItsParts)
{
    // The answer covers the group and its children together, so a flag is everywhere only if both
    // have it. A group with the flag but no children counts as mixed.
    const struct {
        const char* what;
        bool own;
        std::initializer_list<bool> children;
        FlagState state;
    } cases[] = {
        {"everywhere", true, {true, true}, kFlagsEverywhere},
        {"nowhere", false, {false}, kFlagsNowhere},
        {"only in itself", true, {false}, kFlagsMixed},
        {"only in its children", false, {true}, kFlagsMixed},
        {"in some children", true, {true, false}, kFlagsMixed},
        {"empty with it", true, {}, kFlagsMixed},
        {"empty without", false, {}, kFlagsNowhere},
    };
    for (const auto& c : cases) {
        const std::unique_ptr<ArtGroup> group(NewGroup());
        for (const bool has : c.children)
            group->AppendChild(NewFlagged(NewSquare(0, 0), has ? kArtGuide : 0u));
        // SetFlags reaches the group alone, unlike SetFlagsDeep, which is what makes the case of a
        // flag only in itself possible.
        group->SetFlags(c.own ? kArtGuide : 0u);
        EXPECT_EQ(group->TestFlagsDeep(kArtGuide), c.state) << c.what;
    }
}

TEST(ArtComplex, AMarqueeTakesWholeGroups)
{
    // It touches the corner of the first square and misses the one at 20, yet both are taken
    // because they share a group.
    const Rect2D marquee(-2, -2, 5, 5);
    // Mode 0 changes nothing, and mode 5 toggles: it selects an unselected group and deselects a
    // selected one. In the texts * marks what is selected and + a parent with just a part
    // selected.
    const struct {
        const char* what;
        int mode;
        bool wasSelected;
        const char* expected;
    } cases[] = {
        {"a test", 0, false, "((0,0 20,0) 40,0)"},
        {"selecting", 1, false, "((0,0* 20,0*)* 40,0)+"},
        {"adding", 5, false, "((0,0* 20,0*)* 40,0)+"},
        {"taking away", 5, true, "((0,0 20,0) 40,0)"},
    };
    for (const auto& c : cases) {
        ArtGroup* const group = NewGroup({NewSquare(0, 0), NewSquare(20, 0)});
        Artwork artwork;
        artwork.AppendChild(group);
        artwork.AppendChild(NewSquare(40, 0));
        group->Select(c.wasSelected, 0);
        // The group was selected directly, so the artwork is told of it before the marquee relies
        // on its own selection state.
        artwork.ChildSelectionChanged(0, group);
        artwork.SelectInRect(marquee, c.mode);
        EXPECT_EQ(Describe(artwork), c.expected) << c.what;
    }
}

TEST(ArtComplex, HitsTheTopmostVisiblePath)
{
    ArtPath* const below = NewSquare(0, 0);
    ArtPath* const above = NewSquare(0, 0);
    ArtGroup* const group = NewGroup({above});
    const std::unique_ptr<ArtGroup> page(NewGroup({below, group, NewGroup({NewSquare(300, 0)})}));
    ViewMapping mapping(nullptr);
    mapping.SetPageRect({0, 0}, {512, 512});
    BaseObject* hit = nullptr;
    // The point lies on the edge at y 0 that both squares have in common, so only the stacking
    // order can decide. Later children lie above earlier ones.
    const Point2D onEdge(5, 0);

    EXPECT_NE(page->HitTestTopmost(mapping, onEdge, &hit), 0);
    // Either the path or its segment along that edge is accepted as the hit.
    EXPECT_TRUE(hit == above || hit == above->path.segments[3]);
    group->SetFlagsDeep(kArtHidden);
    EXPECT_NE(page->HitTestTopmost(mapping, onEdge, &hit), 0);
    EXPECT_TRUE(hit == below || hit == below->path.segments[3]);

    // The variable still holds the last hit, so the null below shows that a miss clears it.
    EXPECT_EQ(group->HitTestTopmost(mapping, onEdge, &hit), 0);
    EXPECT_EQ(hit, nullptr);
    // The point is inside the bounds of the page's art, which reach from 0 to 310, but on none of
    // its paths.
    EXPECT_EQ(page->HitTestTopmost(mapping, {200, 0}, &hit), 0);
}

TEST(ArtComplex, CopiesAreWholeOrNotThere)
{
    const std::unique_ptr<ArtGroup> group(NewGroup({NewSquare(0, 0), NewGroup({NewSquare(20, 0)})}));
    group->SetName("pair");
    group->SetFlags(kArtClippingGroup);
    group->Select(1, 0);
    const unsigned objects = CountArtObjects();
    // Each round lets one more allocation succeed before one fails. The loop ends with the first
    // round in which the copy was finished before the fault struck, so every allocation on the way
    // has failed once.
    for (int successes = 0;; successes++) {
        AllocationFault fault(successes);
        const std::unique_ptr<Art> copy(group->Clone());
        if (!fault.Struck()) {
            EXPECT_EQ(Describe(*copy), Describe(*group));
            EXPECT_STREQ(copy->GetName(), "pair");
            EXPECT_EQ(copy->flags, group->flags);
            break;
        }
        EXPECT_EQ(copy, nullptr) << successes;
        // The copy is null, so an equal count means that the parts already cloned were deleted
        // again.
        EXPECT_EQ(CountArtObjects(), objects) << successes;
    }
}

TEST(ArtComplex, ChildrenChangeAllAtOnceOrNotAtAll)
{
    ArtList others;
    others.Append(NewSquare(100, 0));
    others.Append(NewGroup({NewSquare(120, 0)}));
    others.Append(NewSquare(140, 0));
    // The newcomers are selected, so the expected texts also show the group's own selection state
    // being worked out anew.
    others.SelectAll(true);
    const struct {
        const char* what;
        int (*change)(ArtComplex&, const ArtList&);
        const char* after;
    } cases[] = {
        {"appended", [](ArtComplex& group, const ArtList& list) { return group.AppendClonesOf(list); },
         "(0,0L 20,0L 100,0* (120,0*)* 140,0*)+"},
        {"replaced", [](ArtComplex& group, const ArtList& list) { return group.ReplaceChildren(&list); },
         "(100,0* (120,0*)* 140,0*)*"},
    };
    for (const auto& c : cases) {
        for (int successes = 0;; successes++) {
            // A new group for each round keeps a failed attempt from influencing the next. Its
            // children are both locked, so it is locked too, and the lock must go once unlocked
            // clones join them.
            const std::unique_ptr<ArtGroup> group(
                NewGroup({NewFlagged(NewSquare(0, 0), kArtLocked), NewFlagged(NewSquare(20, 0), kArtLocked)}));
            const unsigned objects = CountArtObjects();
            AllocationFault fault(successes);
            const int failure = c.change(*group, others);
            if (!fault.Struck()) {
                EXPECT_EQ(failure, 0) << c.what;
                EXPECT_EQ(Describe(*group), c.after) << c.what;
                break;
            }
            EXPECT_EQ(failure, 1) << c.what << successes;
            // After a failure even the derived lock is as before: no clone may have joined the
            // group, not even for a moment that left a trace in its flags.
            EXPECT_EQ(Describe(*group), "(0,0L 20,0L)L") << c.what << successes;
            EXPECT_EQ(CountArtObjects(), objects) << c.what << successes;
        }
    }
    const std::unique_ptr<ArtGroup> group(NewGroup({NewSquare(0, 0)}));
    group->Select(1, 0);
    // A null list empties the group and counts as success.
    EXPECT_EQ(group->ReplaceChildren(nullptr), 0);
    EXPECT_FALSE(group->IsSelected()) << "nothing is left that could be";
}

TEST(ArtComplex, CopiesWhatOverlapsPartByPart)
{
    const std::unique_ptr<ArtPath> face(NewSquare(0, 0, 30));
    const Rect2D rect = face->Bounds();
    const auto NewPair = [](float x1, float x2, uint32_t flags) {
        return NewGroup({NewFlagged(NewSquare(x1, 0), flags), NewSquare(x2, 0)});
    };
    // The two groups are walked in step: a child of the other group that meets the face decides
    // about the child at the same index here. With the others at 100 and 20 the first misses the
    // face, and just the square at 220 is copied.
    const struct {
        const char* what;
        uint32_t groupFlags, firstFlags;
        float other1, other2; // where the other art's children lie; the face covers 0 to 30
        const char* copy;
    } cases[] = {
        {"both", 0, 0, 0, 20, "(200,0 220,0)"},
        {"one", 0, 0, 100, 20, "(220,0)"},
        {"none", 0, 0, 100, 120, ""},
        {"a mask outside a plain group hides nothing", 0, kArtMask, 100, 20, "(220,0)"},
        {"in a mask it hides the rest", kArtMask, kArtMask, 100, 20, ""},
        {"but not when it is shading", kArtMask, kArtMask | kArtShading, 100, 20, "(220,0)M"},
    };
    for (const auto& c : cases) {
        const std::unique_ptr<ArtGroup> group(NewPair(200, 220, c.firstFlags));
        const std::unique_ptr<ArtGroup> other(NewPair(c.other1, c.other2, 0));
        group->SetFlags(c.groupFlags);
        // The face and the other group lie near 0 and the copied art near 200, so a comparison
        // with the art's own place would find nothing.
        const std::unique_ptr<Art> copy(group->CloneIfOverlaps(other.get(), face->path, rect));
        EXPECT_EQ(copy ? Describe(*copy) : "", c.copy) << c.what;
    }
    const std::unique_ptr<ArtGroup> group(NewPair(200, 220, 0));
    const std::unique_ptr<ArtGroup> empty(NewGroup());
    // Without partners to compare with, whether the other art is null or has no children, nothing
    // is copied.
    EXPECT_EQ(group->CloneIfOverlaps(nullptr, face->path, rect), nullptr);
    EXPECT_EQ(group->CloneIfOverlaps(empty.get(), face->path, rect), nullptr);
}

// Moves art by 100 in place of projecting it, and shows nothing of what lies left of 0.
class ShiftingSurface : public ArtSurface {
public:
    bool IsPatchMesh() const override { return false; }
    Scene3D* GetScene() const override { return nullptr; }
    Point2D GetMapOffset() const override { return {0, 0}; }
    Point2D GetMapScale() const override { return {1, 1}; }
    Art* ProjectMappedPath(const Camera&, bool, int, const Path2D& contour) override
    {
        // Art that begins left of 0 is dropped whole, not trimmed, so a square at -20 gives null.
        if (contour.GetBounds().x0 < 0)
            return nullptr;
        ArtPath* const art = new ArtPath;
        // SetPath returns nonzero on failure. The half-made path is deleted then, as the tests
        // count the objects that are left.
        if (art && art->SetPath(contour)) {
            delete art;
            return nullptr;
        }
        if (art)
            art->Translate({100, 0}, false);
        return art;
    }
    int ProjectMappedPathClipped(GfxPort&, const Camera&, bool, int, const Path2D&) override { return 0; }
    int ShadeMappedArt(Art&, ShadeContext&, PaintAttributeTable*) override { return 0; }
};

TEST(ArtComplex, WarpsItsChildrenOneByOne)
{
    const std::unique_ptr<ArtGroup> group(NewGroup({NewSquare(0, 0), NewGroup({NewSquare(20, 0)})}));
    group->SetFlags(kArtMask);
    ShiftingSurface surface;
    const Camera camera;
    const unsigned objects = CountArtObjects();
    for (int successes = 0;; successes++) {
        AllocationFault fault(successes);
        const std::unique_ptr<Art> warped(group->WarpThroughPatchMesh(surface, camera, nullptr, nullptr));
        if (!fault.Struck()) {
            // The copy keeps the nesting and the group's mask flag, while the squares moved from 0
            // and 20 to 100 and 120.
            EXPECT_EQ(Describe(*warped), "(100,0 (120,0))M");
            break;
        }
        EXPECT_EQ(warped, nullptr) << successes;
        EXPECT_EQ(CountArtObjects(), objects) << successes;
    }
}

TEST(ArtComplex, WarpsWhatTheSurfaceShows)
{
    const auto NewMask = [](float x) { return NewFlagged(NewSquare(x, 0), kArtMask); };
    // Art that is not shown leaves an empty group in its place as long as a neighbour is shown,
    // and a group with nothing to show gives null. A mask that is not shown takes everything
    // behind it along, without empty groups, but what came before it stays.
    const struct {
        const char* what;
        Art* art;
        const char* shown;
    } cases[] = {
        {"some of a group", NewGroup({NewSquare(-20, 0), NewSquare(20, 0), NewGroup({NewSquare(-20, 0)})}),
         "(() 120,0 ())"},
        {"nothing of a group", NewGroup({NewSquare(-20, 0)}), ""},
        {"what a mask lets through", NewGroup({NewMask(0), NewSquare(5, 0)}), "(100,0M 105,0)"},
        {"a mask beside the surface", NewGroup({NewSquare(0, 0), NewMask(-20), NewSquare(5, 0)}), "(100,0)"},
    };
    ShiftingSurface surface;
    for (const auto& c : cases) {
        const std::unique_ptr<Art> art(c.art);
        const std::unique_ptr<Art> warped(art->WarpThroughPatchMesh(surface, Camera(), nullptr, nullptr));
        EXPECT_EQ(warped ? Describe(*warped) : "", c.shown) << c.what;
    }
}

TEST(ArtComplex, WarpedChildrenStayPairedWithTheirSources)
{
    const std::unique_ptr<ArtGroup> group(NewGroup({NewSquare(0, 0), NewSquare(-40, 0), NewSquare(40, 0)}));
    ShiftingSurface surface;
    const std::unique_ptr<Art> warped(group->WarpThroughPatchMesh(surface, Camera(), nullptr, nullptr));
    // The face at 45 meets the source at 40, whose partner is the warped square at 140. The face
    // at -35 meets the source that was not shown. Without the empty group in its place, the square
    // at 140 would move up to that index and be copied wrongly.
    for (const auto& [x, share] : {std::pair(40, "(140,0)"), {-40, ""}}) {
        const std::unique_ptr<ArtPath> face(NewSquare(x + 5, 5));
        const std::unique_ptr<Art> copy(warped->CloneIfOverlaps(group.get(), face->path, face->path.GetBounds()));
        EXPECT_EQ(copy ? Describe(*copy) : "", share);
    }
}

class CancellingUser : public UserInterface {
public:
    CancellingUser() { userInterface = this; }
    ~CancellingUser() override { userInterface = &nobody; }
    // With a patience of 2 the first two polls pass and the third one cancels. At 0 the first poll
    // already does.
    bool ProgressPollCancel() override { return patience-- <= 0; }

    int patience = 0; // how often it is asked before it cancels
};

TEST(ArtComplex, WarpingCanBeCancelled)
{
    const std::unique_ptr<ArtGroup> group(NewGroup({NewSquare(0, 0)}));
    ShiftingSurface surface;
    const Camera camera;
    const CancellingUser user;
    // The record is global and polls are ignored while it is inactive. It is cleared again below
    // so that later tests cannot be cancelled, and EXPECT lets the test run on to that line even
    // after a mismatch.
    ClipProgress.active = true;
    const int code = FailureTrap::Run([&] { group->WarpThroughPatchMesh(surface, camera, nullptr, nullptr); });
    const std::unique_ptr<ArtGroup> masked(NewGroup({NewFlagged(NewSquare(0, 0), kArtMask), NewSquare(5, 0)}));
    masked->flags |= kArtClippingGroup;
    // ApplyClipMask hands the cancel back as its return value, while warping raises it as a
    // failure that needs the trap around it.
    EXPECT_EQ(masked->ApplyClipMask(), kFailUserCancel) << "also outside a trap";
    ClipProgress.active = false;
    EXPECT_EQ(code, kFailUserCancel);
    EXPECT_EQ(Describe(*group), "(0,0)");
}

TEST(ArtComplex, CopyingCanBeCancelledFromPathToPath)
{
    const std::unique_ptr<ArtGroup> group(NewGroup({NewSquare(0, 0), NewSquare(5, 0), NewSquare(10, 0)}));
    // Clone gives the caller ownership, so a copy that did get finished is deleted at once by the
    // temporary pointer.
    const auto copyAll = [&group] { std::unique_ptr<Art>(group->Clone()); };
    const auto copyList = [&group] { std::unique_ptr<ArtList>(group->children.Clone()); };
    CancellingUser user;
    for (const std::function<void()>& copy : {std::function<void()>(copyAll), std::function<void()>(copyList)}) {
        // There are three paths and two polls are let through, so the cancel comes in the middle
        // of the copying. It is set anew for each way of copying because the polls use it up.
        user.patience = 2;
        ClipProgress.active = true;
        const int code = FailureTrap::Run(copy);
        ClipProgress.active = false;
        EXPECT_EQ(code, kFailUserCancel);
    }
}

} // namespace
