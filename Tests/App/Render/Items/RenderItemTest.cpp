/*
 * Checks how a render item turns its outline, holes and mapped art into art for the page. Items
 * are flat ones made from contour text in the plane z = 0, or patch items built on a null pointer.
 * The order matters: outline, holes and flags first, then Project, which fills the faces, then
 * BuildArt, which leaves the finished layers in mappedArt, where Layers spells them as a short
 * string. The later tests leave out BuildArt and compare projection, anchors, depths, splits and
 * crossings with numbers that can be worked out by hand.
 */
#include "App/Art/Groups/ArtComplex.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Geometry/View/Camera.h"
#include "App/Render/Items/PatchRenderItem.h"
#include "App/Render/Items/PlanarRenderItem.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Geometry/Contour/TextContour.h"
#include "Tests/App/Scene/SmallScenes.h"

#include <gtest/gtest.h>

namespace {

// Goes up its left side first, so it runs clockwise with y upwards. The split test relies on its
// area of 90 * 90.
constexpr char kClockwise[] = "0 0 m 0 90 L 90 90 L 90 0 L 0 0 L z";
// Lies within the square above, so that it can serve as its hole.
constexpr char kCounterClockwise[] = "30 30 m 60 30 L 60 60 L 30 60 L 30 30 L z";

// The outline comes back as a bare pointer, which the callers hand straight to SetOutline or
// AddHole.
Path3D* NewOutline(const char* contour)
{
    Path3D* const outline = new Path3D;
    outline->FromPath2D(TextContour(contour));
    return outline;
}

PlanarItem NewFlatItem(const char* contour)
{
    PlanarItem item(new PlanarRenderItem(Plane({0, 0, 1}, {0, 0, 0})));
    item->SetOutline(NewOutline(contour));
    return item;
}

Camera Parallel()
{
    Camera camera;
    camera.SetLens(0);
    camera.SetViewSize(480);
    return camera;
}

// F filled, S stroked, M a mask, a the mapped art; () a group, {} a compound.
std::string Layers(const ArtList& list)
{
    std::string text;
    for (const Art* art : list) {
        if (const ArtComplex* container = AsInnerContainer(art)) {
            const bool isGroup = art->GetType() == kTypeArtGroup;
            text += (isGroup ? "(" : "{") + Layers(container->children) + (isGroup ? ")" : "}");
        } else if (art->GetName()) {
            text += art->GetName();
        } else {
            // Flags of one path are written together, so FS is a single path and F S would be two.
            // Art with a name never gets here, whatever its flags.
            text += std::string(art->flags & kArtMask ? "M" : "") + (art->flags & kArtFilled ? "F" : "") +
                    (art->flags & kArtStroked ? "S" : "");
        }
        // The index is formed only inside the loop, so an empty list gives an empty string and not
        // an index of -1.
        text += art == list[list.Count() - 1] ? "" : " ";
    }
    return text;
}

} // namespace

TEST(RenderItem, ArtIsLayeredAsFillMappedArtAndStroke)
{
    enum Has { kFill = 1, kStroke = 2, kWidth = 4, kArt = 8, kHole = 16, kOnMesh = 32, kCutAway = 64 };
    // A stroke with a width puts the painted paths into a group with a mask, one of width 0 does
    // not. Mapped art needs a mask too, and lies between fill and stroke, which then part: FS
    // becomes F (M a) S. Where both apply, one mask serves the whole group. A hole turns each path
    // made from the outline into a pair in a compound.
    const struct {
        uint32_t flags;
        int has;
        const char* layers;
    } cases[] = {
        {kItemPainted, kFill | kStroke, "FS"},
        {kItemPainted, kFill | kHole, "{F F}"},
        {kItemPainted, kFill | kStroke | kWidth, "(M FS)"},
        {kItemPainted, kFill | kArt, "F (M a)"},
        {kItemPainted, kFill | kStroke | kArt, "F (M a) S"},
        {kItemPainted, kFill | kStroke | kWidth | kArt | kHole, "({M M} {F F} a {S S})"},
        {kItemPainted, kStroke | kArt, "(M a) S"},
        {kItemPainted, kFill | kArt | kOnMesh, "F (M a)"},
        {kItemStrokeOnly, kFill | kStroke | kWidth | kArt | kOnMesh, "(M a S)"},
        {kItemStrokeOnly, kFill, ""},
        {0, kFill | kStroke | kArt, "(M a)"},
        {kItemNoArt | kItemPainted, kFill, ""},
        {kItemPainted, kFill | kArt | kCutAway, ""},
    };
    const std::unique_ptr<Polygon3D> source(new Polygon3D);
    for (const auto& c : cases) {
        std::unique_ptr<RenderItem> item = NewFlatItem(kClockwise);
        if (c.has & kOnMesh) {
            // The flat item goes, and its outline with it, so the new one needs an outline of its
            // own.
            item.reset(new PatchRenderItem(nullptr));
            item->SetOutline(NewOutline(kClockwise));
        }
        PaintAttributeTable attributes;
        const auto color = [&](Has part) { return c.has & part ? ColorValue::Gray(0) : ColorValue(); };
        item->attrIndex = attributes.AddFillStroke(color(kFill), color(kStroke), c.has & kWidth ? 1 : 0);
        item->flags = c.flags | kItemNoRefit;
        item->source = source.get();
        if (c.has & kHole)
            item->AddHole(NewOutline(kCounterClockwise));
        if (c.has & kArt) {
            item->AddMappedArt(NewSquare(0, 0));
            item->mappedArt[0]->SetName("a");
        }
        item->Project(Parallel());
        // Has to come after Project, which would fill the faces again. BuildArt must then leave
        // nothing, not even the mapped art.
        if (c.has & kCutAway)
            item->faces.DeleteAll();
        item->BuildArt(attributes);

        EXPECT_EQ(Layers(item->mappedArt), c.layers) << c.flags << " " << c.has;
        // A mask may lack the source; other paths must carry it as their hit target.
        const auto lacksSource = [&](Art& path) { return !(path.flags & kArtMask) && path.hitTarget != source.get(); };
        for (Art* art : item->mappedArt)
            art->ForEachOfType(
                [&](Art& path) {
                    EXPECT_FALSE(lacksSource(path)) << c.layers;
                    EXPECT_TRUE(static_cast<ArtPath&>(path).path.IsClosed()) << c.layers;
                    return 0;
                },
                kTypeArtPath);
    }
}

TEST(RenderItem, ProjectedOutlinesRunClockwiseAndHolesAgainstThem)
{
    for (const char* const contour : {kClockwise, kCounterClockwise}) {
        const PlanarItem item = NewFlatItem(contour);
        // Outline and hole run the same way beforehand, so in either pass exactly one of the two
        // has to be turned.
        item->AddHole(NewOutline(contour));
        item->flags = kItemNoRefit;
        item->SetOutlineFlags(kOutlineBack);
        item->Project(Parallel());

        const FaceRecord& face = *item->faces[0];
        EXPECT_EQ(item->isReversed, contour == kCounterClockwise);
        EXPECT_TRUE(face.outline->IsClockwise());
        EXPECT_FALSE(face.holes[0]->IsClockwise());
        EXPECT_TRUE(face.outline->flags & kOutlineBack);
        EXPECT_EQ(face.GetBounds().x1, item->bounds.max.x);
    }
}

TEST(RenderItem, SmoothingKeepsABluntCornerAtTheStartWhicheverWayTheOutlineRuns)
{
    for (const float side : {-1.0f, 1.0f}) {
        PatchRenderItem item(nullptr);
        Path3D* const outline = new Path3D({0, 0, 0});
        // With side 1 the outline reaches (0, 0) along (50, -10) and leaves along (50, 10), a turn
        // of only about 23 degrees. With side -1 it runs the other way round, so one of the passes
        // has it reversed, and the corner marks must still belong to the right points.
        for (const Vector3& corner : {Vector3(50, 10 * side, 0), {0, 60 * side, 0}, {-50, 10 * side, 0}, {0, 0, 0}})
            outline->AppendLine(corner, kSegCorner);
        item.SetOutline(outline);
        item.Project(Parallel());
        EXPECT_TRUE(std::ranges::none_of(item.faces[0]->outline->segments, &Segment2D::IsCurve)) << side;
    }
}

TEST(RenderItem, AnAnchorLevelWithACornerLiesInsideTheOutline)
{
    // The corners at (0, 50) and (100, 50) are level with the centre, so a line at y = 50 meets
    // the outline only in corners, where crossings are easily miscounted.
    const PlanarItem diamond = NewFlatItem("0 50 m 50 100 L 100 50 L 50 0 L 0 50 L z");
    EXPECT_EQ(diamond->GetAnchor(), Vector3(50, 50, 0));
    EXPECT_TRUE(diamond->outline->ContainsPoint2D({50, 50}));
}

TEST(RenderItem, TheAnchorOfAMeshFaceWidensItsDepths)
{
    PatchRenderItem item(nullptr);
    item.SetOutline(NewOutline(kClockwise));
    item.SetAnchor({1, 1, -5});
    const std::unique_ptr<RenderItem> copy(item.Clone());
    // The outline lies at z = 0 and the anchor at -5. Asking the copy shows that Clone keeps both.
    EXPECT_EQ(copy->DepthMin(), -5);
    EXPECT_EQ(copy->DepthMax(), 0);
}

TEST(RenderItem, IsSplitOnlyByAPolygonThatReallyPassesThroughIt)
{
    // The first cutter spans only y = 42.5 to 47.5 where it meets the square, yet the cut runs
    // along the whole line x = 30 and leaves 2700 and 5400. The diagonal one leaves 4050 twice.
    const struct {
        const char* what;
        std::initializer_list<Vector3> cutter;
        double firstArea; // 0 when there is no cut
    } cases[] = {
        {"across", {{30, 40, -9}, {30, 50, -9}, {30, 45, 9}}, 30 * 90},
        {"through two corners", {{40, 40, -9}, {50, 50, -9}, {45, 45, 9}}, 45 * 90},
        {"beside it", {{30, 140, -9}, {30, 150, -9}, {30, 145, 9}}, 0},
        {"standing on it", {{30, 40, 0}, {30, 50, 0}, {30, 45, 9}}, 0},
        {"along its edge", {{90, 40, -9}, {90, 50, -9}, {90, 45, 9}}, 0},
        {"in its plane", {{30, 40, 0}, {30, 50, 0}, {40, 45, 0}}, 0},
        {"a line", {{30, 40, -9}, {30, 50, 9}}, 0},
    };
    for (const auto& c : cases) {
        const std::unique_ptr<Polygon3D> cutter(NewPolygon(c.cutter));
        // The item is a temporary that is gone after this statement, so the halves must not point
        // into it.
        const std::optional<ItemHalves> halves = NewFlatItem(kClockwise)->SplitByPolygon(Parallel(), *cutter);
        ASSERT_EQ(halves.has_value(), c.firstArea != 0) << c.what;
        if (!halves)
            continue;
        EXPECT_TRUE(halves->first->outline->IsClosed() && halves->second->outline->IsClosed()) << c.what;
        EXPECT_NEAR(ContourOf(*halves->first->outline)->Area(), c.firstArea, 0.01) << c.what;
        EXPECT_NEAR(ContourOf(*halves->second->outline)->Area(), 90 * 90 - c.firstArea, 0.01) << c.what;
    }
}

TEST(RenderItem, FindsWhereARegionCrossesOneCurveTwice)
{
    // The curve's height is 240t(1 - t), at most 60. It is 45 at t = 0.25 and 0.75, where x is
    // 9.375 and 50.625, hence the 41.25 below.
    const PlanarItem arch = NewFlatItem("0 0 m 0 80 60 80 60 0 c 0 0 L z");
    const std::unique_ptr<Region3D> region(NewRegion(kClockwise));
    Matrix4 upright;
    upright.RotateX(90);
    upright.Translate(0, 45, 0);
    region->TransformPoints(upright);
    // The square now stands upright at y = 45. This centres its depths on the arch's plane, 45 to
    // either side.
    region->TranslatePoints({0, 0, -region->GetBounds().GetCenter().z});

    const std::optional<LineSegment3D> crossing = arch->RegionIntersectionSegment(*region);
    ASSERT_TRUE(crossing);
    EXPECT_NEAR(crossing->from.y, 45, 0.01);
    EXPECT_NEAR(std::fabs(crossing->to.x - crossing->from.x), 41.25, 0.01);

    // Its depths are now 5 to 95, clear of the arch at z = 0.
    region->TranslatePoints({0, 0, 50});
    EXPECT_FALSE(arch->RegionIntersectionSegment(*region)) << "it crosses only the region's plane";
}
