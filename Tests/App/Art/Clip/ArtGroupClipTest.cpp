/*
 * Checks what is left of a group when it is clipped to a region, and how that work reports
 * progress, is cancelled and runs out of memory. The tests build groups of small filled squares,
 * pass them through Clip and compare the text of the result, where no result at all reads
 * "nothing". Masks get tests of their own, because losing one also removes the siblings after it.
 * Progress and cancelling go through two globals, userInterface and ClipProgress, which a Progress
 * object sets back when it goes out of scope. The last two tests compare the number of living art
 * objects before and after a failure.
 */
#include "App/Art/Clip/ClipProgress.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/UserInterface.h"
#include "App/System/AllocationFault.h"
#include "App/System/Failure.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Geometry/Contour/TextContour.h"

#include <gtest/gtest.h>

#include <functional>
#include <memory>

namespace {

// A point lies inside when its distances from 50 in x and in y add up to 50 or less, so the
// corners of the bounds are outside the region.
const char* const kDiamond = "50 0 m 0 50 L 50 100 L 100 50 L 50 0 L z";
const char* const kRectangle = "0 0 m 0 100 L 100 100 L 100 0 L 0 0 L z";

ArtPath* NewArea(float x, float y, float size = 10, uint32_t flags = 0)
{
    ArtPath* const area = NewSquare(x, y, size);
    area->SetFlags(kArtFilled | flags);
    return area;
}

std::unique_ptr<ArtGroup> NewAreas(std::initializer_list<Point2D> places)
{
    std::unique_ptr<ArtGroup> group(NewGroup());
    for (const Point2D& place : places)
        group->AppendChild(NewArea(place.x, place.y));
    return group;
}

// The caller owns the result, which is null when nothing is left.
std::unique_ptr<Art> Clip(ArtGroup& group, const char* outline, int32_t* crossings = nullptr)
{
    TextContour region(outline);
    // Compares pointers, not text: the region counts as a rectangle only if the caller passes
    // kRectangle itself.
    region.flags |= outline == kRectangle ? kPathRect : 0u;
    return std::unique_ptr<Art>(group.ClipToRegion(region, nullptr, crossings, false));
}

std::string DescribeOrNothing(const std::unique_ptr<Art>& art)
{
    return art ? Describe(*art) : "nothing";
}

TEST(ArtGroupClip, EveryChildKeepsItsPlace)
{
    // A child that is clipped away leaves an empty group in its place, so the children after it
    // keep their index. If all are gone there is no result, whereas a group that was empty before
    // stays an empty group. The square at 45,-5 sticks out over the top corner of the diamond, so
    // its remainder starts at y = 0.
    const struct {
        const char* what;
        const char* region;
        std::function<std::unique_ptr<ArtGroup>()> makeGroup;
        const char* clipped;
        bool crosses;
    } cases[] = {
        {"inside", kRectangle,
         [] {
             return NewAreas({{10, 10}, {30, 10}});
         },
         "(10,10 30,10)", false},
        {"outside", kRectangle,
         [] {
             return NewAreas({{100, 10}, {110, 10}});
         },
         "nothing", false},
        {"empty", kRectangle, [] { return NewAreas({}); }, "()", false},
        {"one outside", kRectangle,
         [] {
             return NewAreas({{95, 10}, {200, 10}, {30, 10}});
         },
         "(95,10 () 30,10)", true},
        {"many in a diamond", kDiamond,
         [] {
             return NewAreas({{40, 40}, {41, 40}, {42, 40}, {43, 40}, {44, 40}});
         },
         "(40,40 41,40 42,40 43,40 44,40)", false},
        {"many outside it", kDiamond,
         [] {
             return NewAreas({{200, 0}, {200, 1}, {200, 2}, {200, 3}, {200, 4}});
         },
         "nothing", false},
        {"one on its edge", kDiamond,
         [] {
             return NewAreas({{45, -5}, {40, 40}});
         },
         "(45,0 40,40)", true},
    };
    for (const auto& c : cases) {
        const std::unique_ptr<ArtGroup> group = c.makeGroup();
        // An arbitrary flag, set to see that the result takes over the flags of the group.
        group->SetFlags(kArtGuide);
        int32_t crossings = -1;
        const std::unique_ptr<Art> clipped = Clip(*group, c.region, &crossings);
        EXPECT_EQ(DescribeOrNothing(clipped), c.clipped) << c.what;
        EXPECT_EQ(crossings > 0, c.crosses) << c.what;
        EXPECT_TRUE(!clipped || clipped->flags == group->flags) << c.what;
    }
}

TEST(ArtGroupClip, WhatAMaskClippedIsGoneWithTheMask)
{
    // A mask applies to the siblings after it, so the first square stays in each case while the
    // third goes with the mask. In the corner case the mask covers 1 to 11, within the bounds of
    // the diamond but outside its edges. The third square does reach into the diamond there and is
    // missing only because the mask is.
    const struct {
        const char* what;
        float maskX;
        const char* clipped;
    } cases[] = {
        {"partly inside", 95, "(10,10 95,10M 30,10)"},
        {"apart", 200, "(10,10)"},
        {"in a corner that the region leaves out", 1, "(40,40)"},
    };
    for (const auto& c : cases) {
        const bool isDiamond = c.maskX == 1;
        const float x = isDiamond ? 40 : 10;
        const std::unique_ptr<ArtGroup> group(
            NewGroup({NewArea(x, x), NewArea(c.maskX, isDiamond ? 1 : 10, 10, kArtMask), NewArea(30, 10)}));
        EXPECT_EQ(DescribeOrNothing(Clip(*group, isDiamond ? kDiamond : kRectangle)), c.clipped) << c.what;
    }
    // The square at 95 crosses the region, but with the mask in front of it gone nothing is left
    // to return.
    const std::unique_ptr<ArtGroup> group(NewGroup({NewArea(200, 10, 10, kArtMask), NewArea(95, 10)}));
    EXPECT_EQ(Clip(*group, kRectangle), nullptr);
}

TEST(ArtGroupClip, AGroupWithAMaskHidesNothingBehindIt)
{
    // The mask inside is lost, which empties its own group but must not reach the square that
    // follows the group.
    ArtGroup* const masked = NewGroup({NewArea(200, 10, 10, kArtMask), NewArea(200, 10)});
    masked->SetFlags(kArtMask);
    const std::unique_ptr<ArtGroup> group(NewGroup({masked, NewArea(10, 10)}));
    EXPECT_EQ(DescribeOrNothing(Clip(*group, kRectangle)), "(() 10,10)");
}

class Progress : public UserInterface {
public:
    Progress() { userInterface = this; }
    ~Progress() override
    {
        userInterface = &nobody;
        // The counters are global and would otherwise carry over into the next case or test.
        ClipProgress = {};
    }
    // With polls at n, the first n calls return false and the next one cancels. From -1 the count
    // runs away from zero, so nothing is cancelled.
    bool ProgressPollCancel() override { return polls-- == 0; }

    int polls = -1; // until the user cancels
};

TEST(ArtGroupClip, ShadingGroupsAreSingleUnitsOfProgress)
{
    // The three squares in the shading group add 1 together, but 3 when the group around them has
    // kArtCountedGroup.
    const struct {
        const char* what;
        uint32_t outerFlags;
        int32_t value;
    } cases[] = {{"one unit", 0, 1}, {"three in a counted group", kArtCountedGroup, 3}};
    for (const auto& c : cases) {
        const Progress user;
        ArtGroup* const shading = NewAreas({{95, 10}, {95, 20}, {95, 30}}).release();
        shading->SetFlags(kArtShading);
        const std::unique_ptr<ArtGroup> group(NewGroup({shading}));
        group->SetFlags(c.outerFlags);
        ClipProgress.active = true;
        // The value is not reset between the rounds, so it must grow by the same amount: 1 then 2,
        // or 3 then 6.
        for (int round = 1; round <= 2; round++) {
            Clip(*group, kRectangle);
            EXPECT_EQ(ClipProgress.value, round * c.value) << c.what;
            EXPECT_TRUE(ClipProgress.active);
        }
        EXPECT_EQ(ArtGroup::ProgressUnits(*group), 1);
    }
}

TEST(ArtGroupClip, CanBeCancelledAnywhere)
{
    const std::unique_ptr<ArtGroup> group(NewGroup({NewAreas({{95, 10}, {95, 20}}).release(), NewArea(95, 30)}));
    const unsigned objects = CountArtObjects();
    int codes = 0;
    // Each round lets one more poll pass before it cancels, until the clipping gets through
    // without meeting the cancelling poll.
    for (int polls = 0;; polls++) {
        Progress user;
        user.polls = polls;
        ClipProgress.active = true;
        std::unique_ptr<Art> clipped;
        // Cancelling leaves Clip as a failure, which the trap turns into a code; clipped is then
        // still empty.
        const int code = FailureTrap::Run([&] { clipped = Clip(*group, kRectangle); });
        if (code == kFailNone)
            break;
        codes++;
        ASSERT_EQ(code, kFailUserCancel);
        // Whatever was built before the cancel must have been freed again.
        ASSERT_EQ(CountArtObjects(), objects);
    }
    // Guards against clipping that polls too seldom, which would end the loop early and prove
    // little.
    EXPECT_GE(codes, 5);
}

TEST(ArtGroupClip, IsWholeOrNotThere)
{
    const std::unique_ptr<ArtGroup> group(NewGroup({NewAreas({{5, 5}, {95, 20}}).release(), NewArea(40, 40)}));
    const std::string all = Describe(*Clip(*group, kDiamond));
    // Built before the fault is armed, and so not through Clip, which would make its region under
    // the fault and fail outside the code under test.
    const TextContour region(kDiamond);
    const unsigned objects = CountArtObjects();
    // Lets one more allocation succeed in each round, so that each allocation of the clipping
    // fails once. The loop ends with the first round that needs no more than it is allowed.
    for (int successes = 0;; successes++) {
        AllocationFault fault(successes);
        const std::unique_ptr<Art> clipped(group->ClipToRegion(region, nullptr, nullptr, false));
        if (!fault.Struck()) {
            EXPECT_EQ(Describe(*clipped), all);
            break;
        }
        // Unlike a cancel, a failed allocation comes back as a null result and needs no trap.
        ASSERT_EQ(clipped, nullptr) << successes;
        ASSERT_EQ(CountArtObjects(), objects) << successes;
    }
}

} // namespace
