/*
 * Checks flat surfaces, mostly by putting one rectangle, built both as a polygon and as a region
 * with a hole, through the same steps. The plates are moved by matrices, and map space, frames and
 * depths are compared with points sent through the same matrix. Other tests draw, select or
 * rasterize and look at the resulting pixels, flags or return values. ViewPicture swaps the global
 * port factory for its lifetime, so it has to exist before a view draws mapped artwork. The last
 * tests deal with the lists of artwork that surfaces hold: their lifetime, bounds and picture.
 */
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Art/RasterPort.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Geometry/View/RecordingPort.h"
#include "Tests/App/Scene/SmallScenes.h"

#include <gtest/gtest.h>

#include <utility>

namespace {

constexpr const char* kPlate = "0 0 m 0 20 L 40 20 L 40 0 L 0 0 L";
constexpr const char* kHole = "10 5 m 30 5 L 30 15 L 10 15 L 10 5 L";

// The same rectangle as each kind of surface.
std::array<std::unique_ptr<FlatSurface>, 2> Plates()
{
    // The hole exists in the region alone, so tests that look at it ask for the type of the plate
    // first.
    return {std::unique_ptr<FlatSurface>(NewPolygon({{0, 0, 0}, {0, 20, 0}, {40, 20, 0}, {40, 0, 0}})),
            std::unique_ptr<FlatSurface>(NewRegion(kPlate, kHole))};
}

Matrix4 Turned(double aboutX, double aboutY)
{
    // Both turns come before the shift, so the plate turns about its corner at the origin and that
    // corner ends at 70, -30, 500.
    Matrix4 matrix;
    matrix.RotateX(aboutX);
    matrix.RotateY(aboutY);
    matrix.Translate(70, -30, 500);
    return matrix;
}

// While it exists, views draw their mapped artwork into this picture.
struct ViewPicture : RasterPorts {
    ViewPicture()
    {
        pixels.AllocateRGB(512, 512);
        std::fill_n(pixels.pixels, 512 * pixels.rowBytes, 255);
        // The factory is a plain function pointer and can capture nothing, so it finds the picture
        // through the static pointer. One ViewPicture at a time can therefore receive the drawing.
        NewGfxPort = [](void*) -> GfxPort* { return new RasterPort(current->pixels); };
        current = this;
    }
    ~ViewPicture() { NewGfxPort = before; }

    bool IsInkedAround(int x, int y) const
    {
        // The origin is in the middle of the picture and y points up, while rows count down. For x
        // 5 and y 10 this reads column 261 in rows 245 to 247; the neighbouring rows allow for
        // rounding.
        const auto isInked = [&](int row) { return pixels.pixels[row * pixels.rowBytes + 4 * (256 + x) + 1] != 255; };
        return isInked(255 - y) || isInked(256 - y) || isInked(257 - y);
    }

    static inline ViewPicture* current = nullptr;
    // Members are initialized before the constructor's body runs, so this keeps the factory that
    // was there before the swap.
    GfxPort* (*const before)(void*) = NewGfxPort;
    RasterData pixels;
};

TEST(FlatSurface, MapSpaceIsTheSameWhereverTheFaceStands)
{
    for (const Matrix4& place :
         {Matrix4(), Turned(0, 90), Turned(90, 0), Turned(180, 0), Turned(0, 180), Turned(35, 140)}) {
        for (const auto& plate : Plates()) {
            const Rect2D frame = plate->GetMapFrameRect(place, kMapArcLength);
            EXPECT_NEAR(frame.x1, 40, 1e-3);
            EXPECT_NEAR(frame.y1, 20, 1e-3);
            EXPECT_NEAR(plate->MapAspect(place), 2, 1e-4);
            // The frame and the aspect above take the matrix as an argument, with the points still
            // unmoved. PointToMap takes none, so the plate itself has to be moved before it is
            // asked.
            plate->TransformPoints(place);
            // On a plate of 40 by 20, the point 10, 15 lies at 10/40 = 0.25 and 15/20 = 0.75 of
            // map space.
            const Point2D mapped = plate->PointToMap(TransformPoint3({10, 15, 0}, place));
            EXPECT_NEAR((mapped - Point2D(0.25, 0.75)).Length(), 0, 1e-4);
        }
    }
}

TEST(FlatSurface, AComputedFrameLiesAroundTheOutlineInItsPlane)
{
    for (const Matrix4& place : {Turned(0, 0), Turned(0, 90), Turned(90, 0), Turned(0, 180), Turned(35, 140)}) {
        const std::unique_ptr<Region3D> plate(NewRegion(kPlate));
        // Without this flag GetFrame has to derive the frame from the outline, which by then is
        // moved.
        plate->flags &= ~kSurfaceFrameValid;
        plate->TransformPoints(place);
        const MapFrame frame = plate->GetFrame();
        EXPECT_NEAR(frame.Across().Length(), 40, 1e-2);
        EXPECT_NEAR(frame.Up().Length(), 20, 1e-2);
        // Up and across are the end points of the frame's sides, not directions. They are opposite
        // corners, so halfway between them is the middle of the plate, 20, 10 before it was moved.
        const Vector3 middle = (frame.up + frame.across) * 0.5;
        EXPECT_NEAR((middle - TransformPoint3({20, 10, 0}, place)).Length(), 0, 1e-2);
    }
    // The second outline is a triangle that runs the other way round and starts along the other
    // axis. Both must give the frame of the full 40 by 20 rectangle.
    for (const char* outline : {kPlate, "0 0 m 40 0 L 40 20 L 0 0 L"}) {
        const std::unique_ptr<Region3D> plate(NewRegion(outline));
        plate->TranslatePoints({1, 2, 5});
        plate->ComputeFrame();
        EXPECT_EQ(plate->frame.up, Vector3(1, 22, 5));
        EXPECT_EQ(plate->frame.across, Vector3(41, 2, 5));
    }
}

TEST(FlatSurface, ItsPictureForMappingLiesFlatAndTellsWhichWayItFaces)
{
    Camera camera;
    // Between 60 and 120 degrees the plate turns its other side to the front, which has to change
    // the mark on its outline.
    for (const auto& [angle, mark] : {std::pair(60, kPathSideMark1), std::pair(120, kPathSideMark2)}) {
        for (const auto& plate : Plates()) {
            plate->TransformPoints(Turned(0, angle));
            ArtList list;
            Rect2D frame;
            // Each round lets one more allocation succeed until the artwork is complete. A failed
            // round must leave the list empty, or the loop would end early, and must give the
            // camera its model matrix back.
            for (int successes = 0; list.IsEmpty(); successes++) {
                const AllocationFault fault(successes);
                const int failure = plate->AddMapFrameArt(camera, Turned(0, 0), list, frame, kMapArcLength);
                ASSERT_EQ(failure != 0, fault.Struck());
                ASSERT_EQ(camera.GetModelMatrix(), Matrix4());
            }
            const ArtList& guides = static_cast<ArtGroup*>(list[0])->children;
            const bool isRegion = plate->GetType() == kTypeRegion3D;
            ASSERT_EQ(guides.Count(), isRegion ? 3 : 1);
            // The bool serves as an index: a polygon's outline is child 0, a region's is child 1,
            // with the hole after it as child 2.
            EXPECT_EQ(static_cast<ArtPath*>(guides[isRegion])->path.flags & (kPathSideMark1 | kPathSideMark2), mark);
            EXPECT_NEAR((list[0]->Bounds().MaxCorner() - Point2D(40, 20)).Length(), 0, 1e-2);
            EXPECT_TRUE(!isRegion || (guides[2]->Bounds().MinCorner() - Point2D(10, 5)).Length() < 1e-2);
        }
    }
}

TEST(FlatSurface, ItsPictureForMappingLiesInItsFrameEvenWhereThatIsLarger)
{
    Camera camera;
    ArtList list;
    Rect2D frame;
    const std::unique_ptr<Region3D> plate(NewRegion(kPlate, kHole));
    // This frame is 50 by 30 and starts at -5, -3. Positions count from that corner, so the
    // outline begins at 5, 3 and the hole, at 10, 5 in the plate, at 15, 8.
    plate->SetFrame({-5, -3, 0}, {-5, 27, 0}, {45, -3, 0});
    plate->TransformPoints(Turned(35, 60));
    ASSERT_EQ(plate->AddMapFrameArt(camera, Turned(0, 0), list, frame, kMapArcLength), 0);
    const ArtList& guides = static_cast<ArtGroup*>(list[0])->children;
    EXPECT_LT((guides[1]->Bounds().MinCorner() - Point2D(5, 3)).Length(), 1e-2);
    EXPECT_LT((guides[2]->Bounds().MinCorner() - Point2D(15, 8)).Length(), 1e-2);
}

TEST(FlatSurface, TheDepthUnderAPointIsThatOfItsPlane)
{
    Camera camera;
    Matrix4 throughNearPlane; // the vertex at the origin lies before it
    throughNearPlane.Scale(20, 20, 20);
    throughNearPlane.RotateY(-50);
    throughNearPlane.Translate(-100, 0, -16200);
    for (const Matrix4& place : {Turned(30, 50), throughNearPlane}) {
        for (auto& plate : Plates()) {
            // Taken before release() empties the pointer; the solid owns the surface from then on
            // and keeps the reference valid.
            const FlatSurface& surface = *plate;
            const std::unique_ptr<GObject> solid(NewSolid("", {plate.release()}));
            solid->SetMatrix(place);
            Vector3 expected, found;
            ASSERT_EQ(camera.WorldToScreen(TransformPoint3({35, 5, 0}, place), expected), 0);
            ASSERT_TRUE(surface.DepthUnderPoint(camera, Point2DFromPoint3D(expected), found));
            EXPECT_NEAR(found.z, expected.z, 2);
            // This puts the whole plate before the near plane, where no depth may be found.
            solid->Translate({0, 0, -20000}, false);
            EXPECT_FALSE(surface.DepthUnderPoint(camera, {}, found));
        }
    }
}

TEST(FlatSurface, MappedArtworkIsPlacedByOffsetAndScaleAndClippedToTheFace)
{
    for (const auto& plate : Plates()) {
        ViewPicture picture;
        RecordingPort port;
        CameraMapping view = FrontView(&port);
        plate->AddArtB(NewGroup({NewPath("-50 4 m 50 4 L")}), 0);
        // The offset is added before the scale is applied: y becomes (4 + 1) * 0.1 = 0.5, half of
        // the plate's height of 20, hence ink at 10. In x the line runs from -5 to 5 in map space,
        // far beyond the face on both sides, so that clipping shows.
        plate->SetMapOffset({0, 1});
        plate->SetMapScale({0.1f, 0.1f});
        ASSERT_EQ(plate->DrawInView(view, 0), 0);
        EXPECT_FALSE(picture.IsInkedAround(5, 10));

        ASSERT_EQ(plate->DrawInView(view, kDrawMappedArt), 0);
        EXPECT_TRUE(picture.IsInkedAround(5, 10));
        EXPECT_TRUE(picture.IsInkedAround(35, 10));
        EXPECT_EQ(picture.IsInkedAround(20, 10), plate->GetType() == kTypePolygon3D) << "the hole";
        EXPECT_FALSE(picture.IsInkedAround(-5, 10) || picture.IsInkedAround(45, 10));
    }
}

TEST(FlatSurface, ReversingFlipsTheNormalButNotTheHoles)
{
    for (const auto& plate : Plates()) {
        ASSERT_EQ(plate->GetNormal(), Vector3(0, 0, -1));
        ASSERT_EQ(plate->ReverseOrientation(), 0);
        EXPECT_EQ(plate->GetNormal(), Vector3(0, 0, 1));
    }
    const std::unique_ptr<Region3D> region(NewRegion(kPlate, kHole));
    const std::unique_ptr<Region3D> reversed(region->Reversed());
    region->ReverseOrientation();
    // The hole runs opposite to the plate, so its normal starts at 1. Turning the region in place
    // leaves it there, while Reversed() gives a region whose hole is turned too.
    EXPECT_EQ(region->holes[0]->ComputeNormal().z, 1);
    EXPECT_EQ(reversed->holes[0]->ComputeNormal().z, -1);
}

TEST(FlatSurface, AMarqueeMeetsAHoleButNotThePolygonsClosingEdge)
{
    CameraMapping view = FrontView(nullptr);
    const auto [polygon, region] = Plates();
    // The origin is at 256, 256. The first rectangle lies across y = 0 between x 14 and 24, on the
    // edge from the last vertex back to the first; the second lies around 10, 10 on the left edge
    // of the hole.
    const Rect2D lowerEdge(270, 254, 280, 258), edgeOfHole(264, 264, 268, 268);
    EXPECT_FALSE(polygon->SelectInRect(view, lowerEdge, kModeSelectSurface));
    EXPECT_TRUE(region->SelectInRect(view, edgeOfHole, kModeSelectSurface));
    EXPECT_TRUE(region->IsSelected());
    BaseObject* hit = nullptr;
    Vector3 at;
    EXPECT_TRUE(region->HitTest(view, edgeOfHole.GetCenter(), &hit, at));
    EXPECT_EQ(hit, region.get());
}

TEST(FlatSurface, APolygonOfTooFewVerticesHasNoNormalAndNoFrame)
{
    RecordingPort port;
    CameraMapping view = FrontView(&port);
    const Vector3 points[] = {{1, 2, 3}, {4, 5, 6}};
    for (const int32_t count : {2, 1, 0}) {
        Polygon3D polygon;
        polygon.SetVertices(count, points);
        polygon.AddArtB(NewSquare(0, 0), 0);
        EXPECT_EQ(polygon.GetNormal(), Vector3());
        EXPECT_EQ(polygon.GetMapFrameRect(Turned(10, 10), kMapArcLength), Rect2D());
        EXPECT_EQ(polygon.PointToMap({1, 1, 1}), Point2D());
        EXPECT_EQ(polygon.GetBounds().min, count ? points[0] : Vector3());
        EXPECT_EQ(polygon.DrawInView(view, kDrawMappedArt), 0);
        // One or two vertices still leave something drawn, although there is no frame to map the
        // square into; no vertices draw nothing, and neither case is an error.
        EXPECT_EQ(port.TakeDrawn().empty(), count == 0);
    }
}

TEST(SurfaceArtwork, ListsLastAsLongAsAnySurfaceHoldsThem)
{
    const unsigned before = CountSceneObjects();
    {
        auto [plate, unused] = Plates();
        // A refused piece stays with the caller, so it is held here; the accepted ones below go to
        // the surface.
        const std::unique_ptr<Art> refused(NewSquare(0, 0));
        EXPECT_EQ(plate->AddArtB(refused.get(), 2), kBadSide);
        plate->AddArtB(NewSquare(1, 1), 0);
        plate->PrependArtA(NewSquare(2, 2), 0);
        plate->SetArtC(NewArtList({NewSquare(3, 3)}), 0)->Release();
        // Setting the list that is already there must not free it on the way.
        plate->SetArtB(plate->GetArtB(0), 0);
        const std::unique_ptr<Surface3D> sharing(plate->CloneSharingArt());
        EXPECT_EQ(sharing->GetArtB(0), plate->GetArtB(0));
        plate.reset();
        // The third square, in the list given to SetArtC, is not counted, yet it is the one that
        // takes effect.
        EXPECT_EQ(sharing->CountArt(0), 2);
        EXPECT_EQ((*sharing->GetEffectiveArt(0))[0]->Bounds().x0, 3);
    }
    EXPECT_EQ(CountSceneObjects(), before);
}

TEST(SurfaceArtwork, ItsBoundsAreCutToMapSpace)
{
    const auto [plate, unused] = Plates();
    plate->AddArtB(NewSquare(0, 0, 8), 0);
    plate->SetMapScale({0.125, 0.25});
    plate->SetMapOffset({-4, 2});
    Rect2D covered;
    ASSERT_TRUE(plate->GetArtBounds(covered));
    // In x the square covers (0 - 4) / 8 = -0.5 to (8 - 4) / 8 = 0.5, in y (0 + 2) / 4 = 0.5 to
    // 2.5; cutting to 0..1 leaves this. With an offset of -9 its right edge is at -0.125 and
    // nothing remains.
    EXPECT_EQ(covered, Rect2D(0, 0.5, 0.5, 1));
    plate->SetMapOffset({-9, 2});
    EXPECT_FALSE(plate->GetArtBounds(covered));
}

TEST(SurfaceArtwork, ItsPictureHasTheTopOfTheRectangleInItsFirstRow)
{
    const RasterPorts ports;
    PaintAttributeTable table;
    const auto [plate, unused] = Plates();
    // Offset and scale turn this into 0 to 0.5 across and 0.5 to 1 up, the upper left quarter. In
    // 16 by 16 pixels that holds column 4 of row 4, but neither column 12 nor row 12.
    ArtPath* const upperLeft = NewSquare(-1, 0.25, 0.25);
    upperLeft->SetAttrIndex(&table, table.AddForColor(ColorValue::Gray(1)), false);
    plate->AddArtB(upperLeft, 0);
    plate->SetMapOffset({1, 0});
    plate->SetMapScale({2, 2});

    const Rect2D all(0, 0, 1, 1);
    const std::unique_ptr<RasterArt> picture(plate->RasterizeMappedArt(all, 16, 16, table));
    ASSERT_TRUE(picture);
    const auto red = [&](int x, int y) { return picture->raster->pixels[64 * y + 4 * x + 1]; };
    EXPECT_EQ(red(4, 4), 255);
    EXPECT_EQ(red(12, 4) + red(4, 12), 0);

    // The last width would pass for 16 if it were cut to 16 bits before the check.
    for (const int32_t width : {0, -1, 32768, 65536 + 16})
        EXPECT_EQ(plate->RasterizeMappedArt(all, width, 16, table), nullptr);
    EXPECT_EQ(plate->RasterizeMappedArt({0, 0, 0, 1}, 16, 16, table), nullptr);
}

} // namespace
