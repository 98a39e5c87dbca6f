/*
 * Tests how hidden faces are put in order and removed, from the comparison of two faces, the cells
 * of the page, the walk through a graph and the search for overlaps up to the whole list. The
 * fixture builds rectangles whose depth is a linear function of the page, smaller being nearer.
 * ResolveHidden leaves the list from back to front, so that what comes later lies on top, and the
 * tests read the names of the items in that order.
 */
#include "App/Render/Hidden/RCFList.h"

#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Geometry/View/Camera.h"
#include "App/Render/Hidden/DepthFirstWalk.h"
#include "App/Render/Hidden/OcclusionTest.h"
#include "App/Render/Hidden/OverlapIndex.h"
#include "App/Render/Hidden/PageCells.h"
#include "App/Render/Items/PlanarRenderItem.h"
#include "App/Render/ShapePaths.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Scene/SmallScenes.h"

#include <gtest/gtest.h>
#include <random>

namespace {

// Flat faces whose points are already those of the page.
class FacesOnThePage : public testing::Test {
protected:
    // Its depth is depth.x x + depth.y y + depth.z. Faces of one object have the same number.
    RenderItem& Add(const Rect2D& rect, const Vector3& depth, int object = -1)
    {
        const auto at = [&](float x, float y) { return Vector3(x, y, depth.x * x + depth.y * y + depth.z); };
        // The normal is the slope of the depth with -1 for z, so that every point made by at lies
        // in the plane.
        PlanarItem item(new PlanarRenderItem(Plane({depth.x, depth.y, -1}, at(0, 0))));
        Path3D* const outline = new Path3D(at(rect.x0, rect.y0));
        for (const Vector3& corner : {at(rect.x0, rect.y1), at(rect.x1, rect.y1), at(rect.x1, rect.y0), outline->start})
            outline->AppendLine(corner);
        item->SetOutline(outline);
        // The record is made from the outline, so the outline must be set first. The next line in
        // turn needs the record to tell which way it runs. A rectangle with x0 and x1 exchanged
        // comes out the other way round.
        item->faces.Append(item->MakeFaceRecord());
        item->isReversed = !item->faces[0]->outline->IsClockwise();
        item->attrIndex = attributes.AddForColor(ColorValue::Gray(0));

        Polygon3D* const surface = new Polygon3D;
        // The first item is a, the next b, and so on, by the length of the list. Emptying the list
        // starts the names anew.
        surface->SetName(std::string(1, static_cast<char>('a' + list.Count())).c_str());
        // There are only four objects. With four items or more in the list, the number of the
        // object has to be given.
        objects[object < 0 ? list.Count() : object].AddSurface(surface);
        item->source = surface;
        list.Add(std::move(item));
        return *list[list.Count() - 1];
    }

    // Names the items from back to front. One that was removed as covered is missing. The list is
    // emptied, so references from Add are dead afterwards, and the next face is called a again.
    std::string Resolve()
    {
        list.ResolveHidden(camera, attributes);
        std::string order;
        for (const RenderItem* item : list)
            order += item->source->GetName();
        list.DeleteAll();
        return order;
    }

    // Each lies on the next.
    void AddFourPlanks()
    {
        for (const auto& plank : kPlanks)
            Add(plank.rect, plank.depth);
    }

    std::string TopmostWherePlanksCross() const
    {
        std::string names;
        // The crossings of a with d, a with b, b with c, and c with d. The list runs from back to
        // front, so the last face that contains the point gives the name.
        for (const Point2D& point : {Point2D(20, 20), {80, 20}, {80, 80}, {20, 80}}) {
            std::string name;
            for (const RenderItem* item : list)
                for (const FaceRecord* face : item->faces)
                    if (face->outline->Contains(point) == kPointInside)
                        name = item->source->GetName();
            names += name;
        }
        return names;
    }

    // A ring that no order can paint. At (20, 20) the depth of a is 20 and that of d is 80. At
    // (80, 20) b has 20 and a has 80, at (80, 80) c has 20 and b has 80, and at (20, 80) d has 20
    // and c has 80. So a, b, c and d are on top in turn.
    static constexpr struct {
        Rect2D rect;
        Vector3 depth;
    } kPlanks[] = {{{0, 10, 100, 30}, {1, 0, 0}},
                   {{70, 0, 90, 100}, {0, 1, 0}},
                   {{0, 70, 100, 90}, {-1, 0, 100}},
                   {{10, 0, 30, 100}, {0, -1, 100}}};

    // Members are destroyed from the last to the first. The list goes before the objects, so its
    // items never outlive the surfaces they point to.
    Camera camera;
    PaintAttributeTable attributes;
    GObject objects[4];
    RCFList list;
};

} // namespace

TEST_F(FacesOnThePage, CrossingOutlinesTellWhichIsBehind)
{
    // The shifted square crosses the first at (50, 100) and (100, 50). Its reversed twin covers
    // the same area but runs round the other way, which must not change the answer.
    const Rect2D square(0, 0, 100, 100), shifted(50, 50, 150, 150), shiftedAndReversed(150, 50, 50, 150);
    const struct {
        const char* what;
        Rect2D b;
        Vector3 depthOfB;
        bool isOneObject;
        float lens;
        // The first face is at depth 0, so a positive depth puts the second behind. Between
        // different objects 3 is enough by itself, 1.5 needs the probe, which a wide lens rules
        // out, and 0.5 is too little. Within one object 0.02 already decides, but 0.005 does not.
        Occlusion answer;
    } cases[] = {
        {"nested", {20, 20, 40, 40}, {0, 0, 9}, false, 0, kOcclusionNoCrossing},
        {"clearly deeper", shifted, {0, 0, 3}, false, 0, kOcclusionBBehind},
        {"clearly nearer", shifted, {0, 0, -3}, false, 0, kOcclusionABehind},
        {"a little deeper, by the probe", shifted, {0, 0, 1.5f}, false, 0, kOcclusionBBehind},
        {"the same, running the other way", shiftedAndReversed, {0, 0, 1.5f}, false, 0, kOcclusionBBehind},
        {"no probe through a wide lens", shifted, {0, 0, 1.5f}, false, 100, kOcclusionUndecided},
        {"too close", shifted, {0, 0, 0.5f}, false, 0, kOcclusionUndecided},
        {"one object, a hair deeper", shifted, {0, 0, 0.02f}, true, 0, kOcclusionBBehind},
        {"one object, level", shifted, {0, 0, 0.005f}, true, 0, kOcclusionUndecided},
    };
    for (const auto& c : cases) {
        camera.SetLens(c.lens);
        const ItemEdges a(Add(square, {}, 0));
        const ItemEdges b(Add(c.b, c.depthOfB, c.isOneObject ? 0 : 1));
        EXPECT_EQ(RenderItemOcclusionTest(camera, a, b), c.answer) << c.what;
        list.DeleteAll();
    }
}

TEST_F(FacesOnThePage, AreOrderedWhereTheyOverlapNotByTheirNearestPoints)
{
    // By its nearest point, at depth 0, the sloping face would come in front of the one at 50.
    // Where the two overlap, from x = 70 on, it is 70 deep or more, so the other has to be painted
    // last.
    const Vector3 slope(1, 0, 0);
    Add({0, 0, 100, 100}, slope);
    Add({70, 40, 90, 60}, {0, 0, 50});
    EXPECT_EQ(Resolve(), "ab") << "nested";

    Add({0, 0, 100, 100}, slope);
    Add({70, 40, 190, 60}, {0, 0, 50});
    EXPECT_EQ(Resolve(), "ab") << "crossing";
}

TEST_F(FacesOnThePage, FacesThatTouchAtEveryCrossingAreOrderedInsideBoth)
{
    // Both faces have the same slope, so they are 0.005 apart everywhere, too little for a
    // crossing to tell even within one object. The order must follow the sign all the same.
    for (const float offset : {-0.005f, 0.005f}) {
        Add({0, 0, 100, 100}, {0.1f, 0, 0}, 0);
        Add({90, 90, 200, 200}, {0.1f, 0, offset}, 0);
        EXPECT_EQ(Resolve(), offset < 0 ? "ab" : "ba");
    }
}

TEST_F(FacesOnThePage, AnOpaqueFaceWithArtTakesAwayWhatItCovers)
{
    for (const bool hasArt : {false, true}) {
        // Below the small face the cover is 10 to 30 deep, against 50, and so hides it wholly.
        // Without art the hidden face stays and is painted over, with art it is taken out of the
        // list. The reference stays good while a second face is added, as the list holds pointers.
        RenderItem& cover = Add({0, 0, 100, 100}, {1, 0, 0});
        Add({10, 40, 30, 60}, {0, 0, 50});
        if (hasArt)
            cover.AddMappedArt(NewSquare(0, 0));
        EXPECT_EQ(Resolve(), hasArt ? "a" : "ba");
    }
}

TEST_F(FacesOnThePage, HiddenFacesTakeNothingFromLinesAlongTheirEdges)
{
    // The three small faces lie before this one and share its upper and lower edge. If they cut
    // their shapes out of it, its line would be broken.
    RenderItem& outlined = Add({0, 0, 300, 50}, {0, 0, 50});
    outlined.flags |= kItemPainted;
    outlined.attrIndex = attributes.AddFillStroke(ColorValue::Gray(1), ColorValue::Gray(0), 1);
    for (const float x : {0.0f, 20.0f, 40.0f})
        Add({x, 0, x + 10, 50}, {0, 0, 40}, 1).flags |= kItemPainted;
    // At its right end the cover is 0.25 * 190 = 47.5 deep, so it lies before all the others. It
    // hides the three small faces, but the outlined one reaches on to 300 and must remain, in one
    // piece.
    Add({-10, -10, 190, 100}, {0.25f, 0, 0}, 2).AddMappedArt(NewSquare(0, 0));
    list.ResolveHidden(camera, attributes);
    ASSERT_EQ(list.Count(), 2);
    const Rect2D left = list[0]->faces[0]->GetBounds();
    EXPECT_EQ(left.x1 - left.x0, 300);
}

TEST_F(FacesOnThePage, CellsTellWhatLiesBehindWhat)
{
    const Rect2D square(0, 0, 100, 100), inside(20, 20, 60, 60), across(60, 20, 140, 60);
    const struct {
        const char* what;
        Rect2D rect;
        Vector3 depth;
        DepthOrder order; // of it and the square
        bool isCovered;
    } cases[] = {
        {"behind", inside, {0, 0, 5}, DepthOrder::kFirstBehind, true},
        {"in front", inside, {0, 0, -5}, DepthOrder::kSecondBehind, false},
        {"partly in front", inside, {1, 0, -40}, DepthOrder::kUnknown, false},
        {"in the same plane", inside, {}, DepthOrder::kUnknown, false},
        {"reaching beyond it", across, {0, 0, 5}, DepthOrder::kFirstBehind, false},
        {"beside it", {120, 0, 140, 50}, {}, DepthOrder::kApart, false},
    };
    for (const auto& c : cases) {
        const RenderItem* const items[] = {&Add(square, {}), &Add(c.rect, c.depth)};
        PageCells cells(items, camera);
        const ItemDepths cover = cells.DepthsOf(*items[0]), item = cells.DepthsOf(*items[1]);
        // The square has to be entered as a cover before the other face is looked up.
        cells.Cover(cover);
        EXPECT_EQ(CompareDepths(item, cover), c.order) << c.what;
        EXPECT_EQ(cells.IsCovered(item), c.isCovered) << c.what;
        list.DeleteAll();
    }
}

TEST_F(FacesOnThePage, ACycleIsCutOpen)
{
    AddFourPlanks();
    list.ResolveHidden(camera, attributes);
    EXPECT_EQ(TopmostWherePlanksCross(), "abcd");
    // One plank was divided, and both pieces stay in its one item.
    EXPECT_EQ(list[3]->faces.Count(), 2);
}

TEST_F(FacesOnThePage, ACycleIsCutOpenUnderArtWithoutAFill)
{
    for (int plank = 0; plank < 4; plank++) {
        AddFourPlanks();
        // The label has the outline of its plank, lies 2 nearer and belongs to the same object. It
        // has no fill of its own, only art that fills it, and must still be ordered with the ring.
        RenderItem& label = Add(kPlanks[plank].rect, kPlanks[plank].depth - Vector3(0, 0, 2), plank);
        label.attrIndex = attributes.AddForColor(ColorValue());
        label.AddMappedArt(MakeRectanglePath(kPlanks[plank].rect));
        label.mappedArt[0]->SetFlags(kArtFilled);
        list.ResolveHidden(camera, attributes);
        std::string expected = "abcd";
        // Plank number n is on top at crossing number n, so there its label must show instead. At
        // its other crossing the label is 78 deep against 20 and stays hidden.
        expected[plank] = 'e';
        EXPECT_EQ(TopmostWherePlanksCross(), expected);
        list.DeleteAll();
    }
}

TEST(DepthFirstWalk, FollowsAChainOfAnyLength)
{
    // A walk that called itself for each step would need half a million nested calls here.
    constexpr int32_t kLength = 500'000;
    Graph ring(kLength);
    for (int32_t node = 0; node < kLength; node++)
        ring[node] = {(node + 1) % kLength};
    int32_t expected = kLength, cycles = 0;
    // A node is reported once all that follows it is done, so the numbers come down from 499999 to
    // 0. The edge from the last node back to 0 is the one cycle. A failed ASSERT_EQ leaves only
    // the lambda, not the test.
    DepthFirstWalk(ring).From(
        0, [&](int32_t node) { ASSERT_EQ(node, --expected); }, [&](int32_t, int32_t) { ++cycles; });
    EXPECT_EQ(expected, 0);
    EXPECT_EQ(cycles, 1);
}

TEST(OverlapIndex, FindsWhatComparingAllFinds)
{
    std::mt19937 random(1);
    // Comparisons with NAN are false, so this rectangle must not disturb the search for the
    // others.
    std::vector<Rect2D> rects = {{NAN, 0, NAN, 50}};
    const auto upTo = [&random](unsigned limit) { return static_cast<float>(random() % limit); };
    while (rects.size() < 400) {
        const Point2D corner{upTo(100), upTo(100)};
        // Whole numbers make shared edges and sides of length 0 frequent, the cases in which an
        // index and a plain comparison would most easily differ.
        rects.emplace_back(corner, corner + Point2D{upTo(20), upTo(20)});
    }
    OverlapIndex index(rects);
    for (int32_t i = 0; i < std::ssize(rects); i++) {
        std::vector<int32_t> expected;
        for (int32_t j = i / 2; j < std::ssize(rects); j++)
            if (ReachIntoEachOther(rects[i], rects[j]))
                expected.push_back(j);
        // The second argument is the first index to be looked at. Half of i lets it vary and still
        // leaves the rectangle itself in the range. The comparison also demands that the finds
        // come in rising order.
        EXPECT_TRUE(std::ranges::equal(index.Find(rects[i], i / 2), expected)) << i;
    }
}
