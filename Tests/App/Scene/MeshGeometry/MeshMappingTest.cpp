/*
 * Checks how contours in the parameters u and v of a patch mesh are lifted to space, projected and
 * drawn, and how artwork is laid onto a mesh and taken off again. Expected values come from sheets
 * whose shape is a plain formula, so that lengths on them can be worked out by hand. Mapped sends
 * a single point through a mapping and reads it back, which lets a test check both directions with
 * one pair of points.
 */
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Scene/MeshGeometry/MeshRegions.h"
#include "App/Scene/MeshGeometry/PatchSilhouette.h"
#include "App/Scene/Paths/Path3D.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Geometry/Contour/TextContour.h"
#include "Tests/App/Geometry/View/RecordingPort.h"
#include "Tests/App/Scene/MeshGeometry/SampleMeshes.h"
#include "Tests/App/Scene/SmallScenes.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"

#include <gtest/gtest.h>

namespace {

// A line along u or v becomes one curve for each patch it runs through: v from 0.2 to 2.7 gives 3.
// A slanting line is sampled by its length in the parameters: from 1 1 to 1.3 1.4 it is 0.5 long,
// which at 20 steps to a unit makes 10 points.
TEST(PathsOnMesh, LinesAlongAParameterAreCurvesAndOthersAreSampled)
{
    const struct {
        const char* contour;
        int steps;
        int curves, points;
    } cases[] = {
        {"0.5 0.2 m 0.5 2.7 l", 20, 3, 0}, {"2 0.5 m 0 0.5 l", 20, 2, 0},      {"1 1 m 1.3 1.4 l", 20, 0, 10},
        {"0 0 m 0 1 1 2 2 2 c", 10, 0, 8}, {"0 0 m 0 1 1 2 2 2 c", 20, 0, 16},
    };
    const MeshPointer mesh =
        NewSheet(3, 3, [](float u, float v) { return Vector3(100 * u, 100 * v, 20 * u * u + 30 * v * v); });
    for (const auto& c : cases) {
        const TextContour contour(c.contour);
        Path3D path;
        ASSERT_EQ(mesh->ParamPathTo3D(contour, false, c.steps, path), 0);
        const auto isCornerCurve = [](const PathElem3D* knot) {
            return knot->GetType() == kTypePathCurve3D && (knot->flags & kSegCorner);
        };
        EXPECT_EQ(std::ranges::count_if(path.knots, isCornerCurve), c.curves) << c.contour;
        EXPECT_EQ(path.knots.Count(), c.curves + c.points) << c.contour;
        // The end is compared with the surface and not with the formula, which gives only the
        // control points.
        EXPECT_LT((path.GetEndPoint() - mesh->PointAtParam(contour.GetEndPoint())).Length(), 0.01) << c.contour;
    }
}

// Or the paper would show between two fills that meet there.
TEST(PathsOnMesh, ALineHasTheSamePointsWhicheverWayItRuns)
{
    const MeshPointer sphere = MeshOf(NewSphere());
    Path3D there, back;
    sphere->ParamPathTo3D(TextContour("1 0.5 m 1.33 0.77 l"), false, 20, there);
    sphere->ParamPathTo3D(TextContour("1.33 0.77 m 1 0.5 l"), false, 20, back);
    const int32_t count = there.knots.Count();
    ASSERT_EQ(back.knots.Count(), count);
    // Knots are compared by their ends, so the indices are shifted by one. With 10 knots, there[0]
    // goes with back[8] and there[8] with back[0]; the last knot of each ends at the other's start
    // and is left out.
    for (int32_t i = 1; i < count; i++)
        EXPECT_LT((there.knots[i - 1]->GetEndPoint() - back.knots[count - 1 - i]->GetEndPoint()).Length(), 0.001);
}

TEST(PathsOnMesh, OnlyShortLinesOfShadingAreLeftToTheSmoothing)
{
    const MeshPointer sphere = MeshOf(NewSphere());
    const auto countKnots = [&sphere](const char* line) {
        Path3D path;
        sphere->ParamPathTo3D(TextContour(line), true, 20, path);
        return path.knots.Count();
    };
    EXPECT_EQ(countKnots("1 1 m 1.1 1.1 l"), 1);
    EXPECT_GT(countKnots("1 0.1 m 3 0.2 l"), 30); // around half of the sphere
}

TEST(PathsOnMesh, CollapsedEdgesAreSkipped)
{
    Path2D contour({0, 0});
    // The sheet is flat and this edge of it is 100 units long, so it is the flag on the segment
    // alone that makes it be skipped.
    contour.AppendNew(new LineSegment2D({1, 0}, kSegOnCollapsedEdge));
    Path3D path;
    NewFlatSheet(1, 1)->ParamPathTo3D(contour, false, 20, path);
    EXPECT_TRUE(path.knots.IsEmpty());
}

TEST(PathsOnMesh, ThePictureOfARectangleIsClosedAndNoRectangle)
{
    const std::unique_ptr<ArtPath> square(NewSquare(0.3f, 0.2f, 1.5f));
    // Set on the source to show that the flag isn't handed on: on a sphere the sides of the square
    // are bent, and code that relied on the flag would take the picture for a rectangle.
    square->path.flags |= kPathRect;
    const MeshPointer sphere = MeshOf(NewSphere(), InView(20, 30));
    const std::unique_ptr<Art> picture(sphere->ProjectMappedPath(CameraWithLens(57), false, 20, square->path));
    const Path2D& contour = static_cast<ArtPath&>(*picture).path;
    EXPECT_EQ(contour.GetEndPoint(), contour.start);
    EXPECT_EQ(contour.flags & (kPathRect | kPathClosed), kPathClosed);
}

TEST(PathsOnMesh, ViewsDrawOnlyTheArtThatLiesOnTheMesh)
{
    const MeshPointer mesh = NewFlatSheet(2, 1);
    mesh->TranslatePoints({0, 0, -1000});
    RecordingPort port;
    CameraMapping view = FrontView(&port);
    mesh->DrawInView(view, 0);
    // Drawn without artwork first, to know how many strokes the mesh itself takes.
    const std::size_t wires = port.TakeDrawn().size();

    mesh->AddArtB(NewGroup({NewPath("1.5 0.5 m 9 0.5 l", kArtStroked), NewPath("5 5 m 6 6 l", kArtStroked)}), 0);
    EXPECT_EQ(mesh->DrawInView(view, kDrawMappedArt), 0);
    const std::vector<std::string> drawn = port.TakeDrawn();
    // Of the two lines, only the part of the first from u = 1.5 to the border at u = 2 lies on the
    // mesh. At 100 units to a patch that is x from 150 to 200, the 50 between 406 and 456.
    ASSERT_EQ(drawn.size(), wires + 1);
    EXPECT_TRUE(drawn.back().starts_with("curve 406,206") && drawn.back().ends_with(" 456,206")) << drawn.back();
}

// Columns are 100 and 300 wide; rows are 50, 0 and 20 high.
MeshPointer NewUnevenSheet()
{
    // The shape is linear between whole parameters, so lengths within a patch grow evenly with u
    // and v. At u = 1.5, x is 150 + 100 = 250.
    return NewSheet(2, 3, [](float u, float v) {
        return Vector3(100 * u + 200 * std::max(u - 1, 0.0f), 50 * std::min(v, 1.0f) + 20 * std::max(v - 2, 0.0f),
                       1000);
    });
}

// The point travels as the start of a path without segments, since the mappings work on lists of
// artwork.
Point2D Mapped(const Point2D& point, const std::function<void(ArtList&)>& map)
{
    ArtList art;
    art.AppendNew(new ArtPath(point));
    map(art);
    return static_cast<ArtPath*>(art[0])->path.start;
}

TEST(MeshMapSpace, ArtworkHasTheLengthsOfTheSurface)
{
    // With kMapArcLength, u = 1.5 is the first column and half the second, 100 + 150 = 250, and v
    // = 2.25 is 50 + 0 + 5 = 55. Beyond the border the nearest patch goes on at its own scale, so
    // v = 4 gives 70 + 20 = 90. No case has v between 1 and 2: that row has no height, so v
    // couldn't be found again from the artwork.
    const struct {
        MapMode mode;
        Point2D parameters, artwork, frame;
    } cases[] = {
        {kMapUniform, {1.5f, 2.25f}, {150, 225}, {200, 300}}, {kMapArcLength, {1.5f, 2.25f}, {250, 55}, {400, 70}},
        {kMapArcLength, {-1, 4}, {-100, 90}, {400, 70}},      {kMapArcLength, {2, 0.5f}, {400, 25}, {400, 70}},
        {kMapRowLength, {1.5f, 2.25f}, {150, 55}, {100, 70}},
    };
    const MeshPointer mesh = NewUnevenSheet();
    for (const auto& c : cases) {
        const Point2D artwork = Mapped(c.parameters, [&](ArtList& art) { mesh->MapParamsToArt(art, c.mode, nullptr); });
        const Point2D parameters = Mapped(c.artwork, [&](ArtList& art) { mesh->MapArtToParams(art, c.mode, nullptr); });
        EXPECT_LT((artwork - c.artwork).Length(), 0.05) << artwork;
        EXPECT_LT((parameters - c.parameters).Length(), 0.001) << parameters;
        EXPECT_LT((mesh->GetMapFrameRect({}, c.mode).MaxCorner() - c.frame).Length(), 0.05);
    }
}

TEST(MeshMapSpace, ArtworkIsNotSqueezedWhereACurveSlowsDown)
{
    // In the first row, control points of 100 v^2.
    const MeshPointer mesh = NewSheet(
        1, 2, [](float u, float v) { return Vector3(100 * u, v < 1 ? 150 * v * (v - 1 / 3.0f) : 100 * v, 0); });
    // In the first row v = 0.5 lies only 25 along the surface, not 50. Outside the mesh 100 to a
    // unit is expected, even before v = 0, where the curve starts at rest.
    for (const float v : {-0.5f, 0.05f, 0.2f, 0.5f, 0.9f, 1.25f, 2.5f}) {
        SCOPED_TRACE(v);
        const Point2D parameters(0.5f, v), artwork(50, v > 0 && v < 1 ? 100 * v * v : 100 * v);
        const auto lift = [&](ArtList& art) { mesh->MapParamsToArt(art, kMapArcLength, nullptr); };
        const auto lay = [&](ArtList& art) { mesh->MapArtToParams(art, kMapArcLength, nullptr); };
        EXPECT_LT((Mapped(parameters, lift) - artwork).Length(), 0.2);
        // At v = 0.05 the surface advances by only 10 to a unit of v, so a small error in length
        // is a larger one in the parameters.
        EXPECT_LT((Mapped(artwork, lay) - parameters).Length(), 0.015);
    }
}

// Extra points are needed only where the scale changes along a slanting line. To 390 65 the line
// bends in the parameters at patch borders; to 390 5 it keeps v = 0.1 and stays one segment.
TEST(MeshMapSpace, LinesThatAreShownStayStraightWherePatchesDiffer)
{
    const struct {
        MeshPointer mesh;
        Point2D end;
        bool needsPoints;
    } cases[] = {{NewUnevenSheet(), {390, 65}, true},
                 {NewUnevenSheet(), {390, 5}, false},
                 {NewFlatSheet(2, 2), {190, 65}, false}};
    const Point2D start(10, 5);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.end);
        ArtList art;
        art.AppendNew(new ArtPath(start));
        Path2D& line = static_cast<ArtPath*>(art[0])->path;
        line.AppendNew(new LineSegment2D(c.end));
        c.mesh->MapShownArtToParams(art, kMapArcLength, nullptr);
        EXPECT_EQ(line.segments.Count() > 1, c.needsPoints);
        // A segment is evaluated from the point before it, so the start is carried along from one
        // to the next.
        for (Point2D from = line.start; const Segment2D* segment : line.segments) {
            for (const float t : {0.3f, 0.6f, 1.0f}) {
                const Point2D place = Point2DFromPoint3D(c.mesh->PointAtParam(segment->PointAt(from, t)));
                // Cross with a vector of length 1 gives the distance from the line. On these
                // sheets x and y are the coordinates of the artwork itself, so they can be
                // compared directly.
                EXPECT_LT(std::fabs(Cross(place - start, Normalized(c.end - start))), 0.1);
            }
            from = segment->GetEndPoint();
        }
    }
}

// Every pixel tells how far it is from the upper left corner, in pixels of a picture of 8 by 8: in tens, across in one
// byte and down in another.
std::unique_ptr<RasterArt> NewRamp(const Point2D& size)
{
    std::unique_ptr<RasterArt> picture(new RasterArt);
    picture->SetRectangle(0, 0, size.x, size.y);
    picture->imageMatrix.Scale(size.x, size.y, 1);
    picture->imageMatrix.Translate(0, size.y, 0);
    RasterData* const pixels = new RasterData;
    pixels->AllocateRGB(8, 8);
    // Pixel 19 is in column 3 and row 2, so its bytes are 30 and 20.
    for (int i = 0; i < 64; i++)
        pixels->pixels[4 * i + 1] = 10 * (i % 8), pixels->pixels[4 * i + 2] = 10 * (i / 8);
    picture->RegisterRaster(pixels);
    pixels->Release();
    return picture;
}

TEST(MeshMapSpace, PicturesLieWhereLinesDoWherePatchesDiffer)
{
    // The first patch is 1 unit long and the second 3, as placeOf(1) = 1 and placeOf(2) = 4. With
    // 100 by 50 to a unit the sheet is 400 by 200, the size of the picture.
    const auto placeOf = [](double parameter) { return parameter + 2 * std::max(parameter - 1, 0.0); }; // up to 4
    const MeshPointer mesh =
        NewSheet(2, 2, [&](float u, float v) { return Vector3(100 * placeOf(u), 50 * placeOf(v), 1000); });
    ArtList art;
    RasterArt* const picture = NewRamp({400, 200}).release();
    const RasterData* const drawn = picture->raster;
    art.AppendNew(picture);

    mesh->MapArtToParams(art, kMapArcLength, nullptr);
    const RasterData& bent = *picture->raster;
    for (int32_t y = 0; y < bent.Height(); y++)
        for (int32_t x = 0; x < bent.Width(); x++) {
            // The 8 pixels of the ramp span 4 units, so a unit is worth 20. Halfway across the
            // bent picture the parameter is 1 and the value 20, where an even picture would have
            // 40. Rows count from the top but v from the bottom, hence the mirrored formula; 70 is
            // the value of the last pixel.
            const double across = placeOf(2.0 * x / bent.Width()), down = 4 - placeOf(2 - 2.0 * y / bent.Height());
            EXPECT_NEAR(bent.Row(y)[4 * x + 1], std::min(20 * across, 70.0), 3) << x;
            EXPECT_NEAR(bent.Row(y)[4 * x + 2], std::min(20 * down, 70.0), 3) << y;
        }
    // The way back must restore the very raster it began with, as resampling the bent one would
    // lose detail.
    mesh->MapParamsToArt(art, kMapArcLength, nullptr);
    EXPECT_EQ(picture->raster, drawn);
}

// Neither row has any length along v, so there is nothing to divide by. Artwork at y = 5 lies past
// both and lands at the start of the last row, v = 1.
TEST(MeshMapSpace, WhatHasNoLengthMapsToItsStart)
{
    const MeshPointer line = NewSheet(1, 2, [](float u, float) { return Vector3(100 * u, 0, 0); });
    EXPECT_EQ(Mapped({0, 5}, [&](ArtList& art) { line->MapArtToParams(art, kMapArcLength, nullptr); }), Point2D(0, 1));
}

TEST(MeshMapSpace, ThePreviewShowsTheGridAndWhatFacesTheCamera)
{
    const MeshPointer cylinder = MeshOf(NewCylinder({}, 50, 100));
    Camera camera = CameraWithLens(57);
    const unsigned before = CountArtObjects();
    // Each turn lets one more allocation succeed, until a turn passes without a fault. The ASSERT
    // on the result also keeps a call that fails for another reason from looping for ever.
    for (int successes = 0;; successes++) {
        ArtList list;
        Rect2D frame;
        const AllocationFault fault(successes);
        const int failure = cylinder->AddMapFrameArt(camera, InView(30, 0, 0), list, frame, kMapArcLength);
        // Checked after a failure too: a call that gives up halfway must still put the camera's
        // matrix back.
        EXPECT_EQ(camera.GetModelMatrix(), Matrix4());
        ASSERT_EQ(failure != 0, fault.Struck());
        if (failure) {
            // The list is still alive here, so a failed call may not leave half of its artwork in
            // it.
            ASSERT_EQ(CountArtObjects(), before);
            continue;
        }
        // Unrolled, a cylinder of radius 50 is 2 * pi * 50 = 314.2 wide; about half of that, 157,
        // faces the camera.
        EXPECT_LT((frame.MaxCorner() - Point2D(314.2f, 100)).Length(), 0.5);
        float frontWidth = 0;
        for (const Art* guide : static_cast<ArtGroup*>(list[0])->children)
            if (static_cast<const ArtPath*>(guide)->path.flags & kRegionFront)
                frontWidth += guide->Bounds().x1 - guide->Bounds().x0;
        EXPECT_NEAR(frontWidth, 157, 2);
        break;
    }
}

} // namespace
