/*
 * Tests faces, each an outline with holes, and lists of them. Faces are built from short path
 * texts, and most results are checked through point containment, hole counts or a textual
 * description. Several tests also let an allocation fail, to see that the operation reports it,
 * that a list being emptied keeps its contours, and that no objects are left behind.
 */
#include "App/PlanarMap/FaceRecordList.h"

#include "Tests/App/PlanarMap/Faces.h"

#include "App/System/AllocationFault.h"

#include <gtest/gtest.h>

#include <memory>

namespace {

// The three squares lie one inside the other around (10, 10), with areas of 400, 144 and 16.
constexpr const char* kLarge = "0 0 m 20 0 l 20 20 l 0 20 l 0 0 l";
constexpr const char* kMiddle = "4 4 m 16 4 l 16 16 l 4 16 l 4 4 l";
constexpr const char* kSmall = "8 8 m 8 12 l 12 12 l 12 8 l 8 8 l"; // runs the other way

} // namespace

TEST(FaceRecord, FindsAPointInTheFace)
{
    // A default point in the table means that the position is not checked. The third case has a
    // hole with a corner at (10, 10), so the obvious middle is no valid answer.
    const struct {
        const char* what;
        std::initializer_list<const char*> contours;
        bool found;
        Point2D point; // when it is known
    } cases[] = {
        {"the middle", {kLarge}, true, {10, 10}},
        {"around a hole", {kLarge, kMiddle}, true, {}},
        {"the middle lies on the border of a hole", {kLarge, "10 10 m 12 10 l 12 12 l 10 12 l 10 10 l"}, true, {}},
        {"no area", {"3 3 m 5 3 l 3 3 l"}, false, {-1, -1}},
        {"a hole of the same size", {kLarge, kLarge}, false, {}},
    };
    for (const auto& c : cases) {
        const std::unique_ptr<FaceRecord> face(NewFace(c.contours));
        Point2D point, again;
        EXPECT_EQ(face->FindInteriorPoint(point), c.found) << c.what;
        EXPECT_EQ(point, c.point == Point2D() ? point : c.point) << c.what;
        if (!c.found)
            continue;
        // The point must lie strictly inside the outline and strictly outside the holes; a place
        // on a border does not count.
        EXPECT_EQ(face->outline->Contains(point), kPointInside) << c.what;
        for (const Path2D* hole : face->holes)
            EXPECT_EQ(hole->Contains(point), kPointOutside) << c.what;
        face->FindInteriorPoint(again);
        EXPECT_EQ(point, again) << c.what;
    }
}

TEST(FaceRecord, FindsAPointAroundTheHolesOfARectangle)
{
    const std::unique_ptr<FaceRecord> face(NewFace({kLarge, kMiddle}));
    // The middle of this rectangle lies in its hole, so the shortcut for rectangles must still
    // take holes into account.
    face->outline->flags |= kPathRect; // whose interior points are not tested
    Point2D point;
    ASSERT_TRUE(face->FindInteriorPoint(point));
    EXPECT_TRUE(Covers(*face, point));
}

TEST(FaceRecordList, CopiesContoursWithoutIds)
{
    // The inner scope destroys the lists and their copies before the count is taken again, so a
    // contour leaked by a failed copy shows up as a difference.
    const unsigned before = CountFaceObjects();
    {
        FaceRecordList faces;
        faces.Append(NewFace({kLarge, kMiddle, kSmall}));
        faces.Append(NewFace({kSmall}));
        faces[0]->AddFaceId(3);
        const std::unique_ptr<FaceRecordList> copy(faces.Clone());
        // The id is removed from the original after copying. The two descriptions agree only if
        // the copy never received it.
        faces[0]->faceIds.Clear();
        const std::string expected = Describe(&faces);
        EXPECT_EQ(Describe(copy.get()), expected);
        copy->DeleteAll();
        EXPECT_EQ(Describe(&faces), expected);

        // Each round lets one more allocation succeed before the failure, so the failure visits
        // each allocation of the copy in turn. The loop ends once a copy is complete before the
        // fault strikes.
        for (int successes = 0;; ++successes) {
            AllocationFault fault(successes);
            const std::unique_ptr<FaceRecordList> copyInNeed(faces.Clone());
            ASSERT_EQ(copyInNeed == nullptr, fault.Struck()) << successes;
            if (!fault.Struck())
                break;
        }
    }
    EXPECT_EQ(CountFaceObjects(), before);
}

TEST(FaceRecordList, MakesHolesOfTheOutlinesInside)
{
    const Point2D points[] = {{10, 10}, {5, 5}, {1, 1}, {30, 1}};
    const float areas[] = {16, 144, 400, 4};
    const std::unique_ptr<FaceRecordList> faces(
        NewFaces({kSmall, kMiddle, kLarge, "30 0 m 32 0 l 32 2 l 30 2 l 30 0 l"}));
    ASSERT_EQ(faces->AddNestedHoles(points, areas), 0);

    // Holes are collected at every depth: the large outline gets both the middle and the small
    // one, not just its direct neighbour.
    const int32_t holes[] = {0, 1, 2, 0};
    for (int i = 0; i < 4; ++i) {
        const FaceRecord& face = *(*faces)[i];
        EXPECT_EQ(face.holes.Count(), holes[i]) << i;
        // The middle and large outlines run the same way, so the middle one has to be turned round
        // to serve as a hole.
        for (const Path2D* hole : face.holes)
            EXPECT_NE(hole->IsClockwise(), face.outline->IsClockwise()) << i;
    }
}

TEST(PtrListOfPath2D, TakesAllContoursOfAnother)
{
    const std::unique_ptr<FaceRecord> face(NewFace({kLarge, kMiddle, kSmall})), other(NewFace({kLarge, kLarge}));
    Path2D* const last = other->holes[0];
    last->flags |= kPathJoiner | kPathClosed;
    {
        // With the very first allocation failing, the list being emptied must keep its hole, which
        // the next call then takes.
        AllocationFault fault(0);
        PtrListOfPath2D empty;
        EXPECT_EQ(empty.TakeAll(other->holes), 1);
    }
    EXPECT_EQ(face->holes.TakeAll(other->holes), 0);
    EXPECT_TRUE(other->holes.IsEmpty());
    ASSERT_EQ(face->holes.Count(), 3);
    // The same object moves over and is not copied, so the source has to be empty afterwards for
    // the contour to have one owner.
    EXPECT_EQ(face->holes[2], last);
    face->holes.ClearFlag40000();
    EXPECT_EQ(last->flags & (kPathJoiner | kPathClosed), uint32_t{kPathClosed});
}
