/*
 * Projects contours that lie on a plane in space through a camera, either into new art with
 * ProjectFromPlane or as pieces outlined by the owner with OutlineFromPlaneClipped. The fixture's
 * art is the owner in both, and art made from it shares its Sketch, so whatever is outlined ends
 * in one list of pieces. ExpectSeen samples the contour in space and holds that list against what
 * the camera sees. The list has to be emptied between contours: Outline does so itself, while a
 * test that outlines a projected picture must do it by hand.
 */
#include "App/Geometry/Contour/PathOwner.h"
#include "App/Geometry/Curves/Bezier3D.h"
#include "App/Geometry/View/Camera.h"
#include "App/Geometry/View/GfxPort.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Geometry/Contour/TextContour.h"
#include "Tests/App/Geometry/Nearness.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <memory>
#include <random>

namespace {

constexpr float kNear = 250;

// Art that writes down what it is asked to outline.
class SketchArt : public BaseObject, public PathOwner {
public:
    struct Sketch {
        std::vector<Bezier2D> pieces;
        int hitPiece = -1; // the port reports a hit on it
        int arts = 0;
    };

    // Counts the arts that are alive, up here and down in the destructor, so a picture left behind
    // shows as a count above the fixture's one.
    explicit SketchArt(Sketch& sketch) : sketch(sketch) { sketch.arts++; }
    ~SketchArt() override { sketch.arts--; }

    int GetType() const override { return kTypeArtPath; }
    void Changed(int) override {}
    int ChildSelectionChanged(int, BaseObject*) override { return 0; }
    void Select(int, int) override {}
    bool IsSelected() const override { return false; }
    bool IsFullySelected() const override { return false; }

    BaseObject& GetObject() override { return *this; }
    Path2D& GetContour() override { return contour; }
    void GetOwnerBounds(BBox3D&) override {}
    // Passes the same sketch on, so the pieces and the count of a projected picture reach the
    // fixture. The caller owns the new art.
    PathOwner* NewOwner() const override { return new SketchArt(sketch); }
    // Appends behind the pieces of earlier calls. The answer is 200 when the last index in the
    // list equals hitPiece: with hitPiece 2, that is the call that brings the list to three
    // pieces.
    int OutlineContour(GfxPort&) override
    {
        for (int32_t i = 0; i < contour.segments.Count(); i++)
            sketch.pieces.push_back(contour.segments[i]->Curve(contour.GetAnchor(i)));
        return static_cast<int>(sketch.pieces.size()) - 1 == sketch.hitPiece ? 200 : 0;
    }

    Path2D contour;
    Sketch& sketch;
};

// Draws nothing and reports no hits; what a test looks at comes from the art's sketch instead.
class BlindPort : public GfxPort {
public:
    int Fill() override { return 0; }
    int FillPath() override { return 0; }
    int StrokePath() override { return 0; }
    int DrawImage(const RasterData&, const PVXFixedMatrix&, int) override { return 0; }
    int FillAndOutline(const IntRect&, const IntRect&) override { return 0; }
    int FillRect(const IntRect&) override { return 0; }
    int StrokeDiagonal(const IntRect&) override { return 0; }
    void SetMatrix(const Matrix4&) override {}
    void ClipRect(const IntRect&) override {}
    void SetColor(const ColorValue&) override {}
    void SetPattern(const ColorValue&, PaintAttributeTable&) override {}
    void ClosePatternPort() override {}
    void ShowText(const TextFont&, float, float, const Matrix4&, int) override {}
};

Camera NewCamera(bool perspective)
{
    Camera camera;
    camera.SetNearDistance(kNear);
    camera.SetViewSize(1000);
    camera.SetViewportSize(1000, 1000);
    camera.SetLensAngle(90);
    camera.SetPerspective(perspective);
    return camera;
}

// Takes each piece as 50 chords and returns the least distance to one of them. Without pieces the
// result stays at 1e9, so a point that is seen but not drawn fails the tolerance.
double DistanceTo(const std::vector<Bezier2D>& pieces, const Point2D& point)
{
    constexpr int kChords = 50;
    double least = 1e9;
    for (const Bezier2D& piece : pieces)
        for (int i = 0; i < kChords; i++) {
            const Point2D from = piece.PointAt(static_cast<double>(i) / kChords);
            least = std::min(least, DistanceToChord(point, from, piece.PointAt((i + 1.0) / kChords)));
        }
    return least;
}

// Adds up 100 chords, which comes out slightly short for a bent piece; the 2 percent in ExpectSeen
// leave room for that.
double LengthOf(const Bezier2D& piece)
{
    double length = 0;
    for (int i = 0; i < 100; i++)
        length += (piece.PointAt((i + 1) / 100.0) - piece.PointAt(i / 100.0)).Length();
    return length;
}

class Path2DProject : public testing::Test {
protected:
    PathOwner* Project(Path2D& contour, const Camera& camera)
    {
        // ProjectFromPlane answers null for a contour without an owner. What it returns here
        // belongs to the caller.
        contour.owner = &art;
        return contour.ProjectFromPlane(camera, u, v, origin);
    }
    int Outline(Path2D& contour, const Camera& camera)
    {
        sketch.pieces.clear();
        contour.owner = &art;
        return contour.OutlineFromPlaneClipped(camera, port, u, v, origin);
    }
    // Samples a contour in space and compares what the camera sees of it with the pieces.
    void ExpectSeen(const Path2D& contour, const Camera& camera, const std::vector<Bezier2D>& pieces)
    {
        // In perspective four cubics come close to the picture of one; they are not exact.
        const double tolerance = camera.IsPerspective() ? 8 : 0.5;
        // Nearness alone would accept a picture with stray or doubled pieces, so the total lengths
        // are compared as well.
        double seenLength = 0, length = 0;
        for (int32_t i = 0; i < contour.segments.Count(); i++) {
            Point2D last;
            bool lastSeen = false;
            for (int step = 0; step <= 200; step++) {
                const Point2D p = contour.segments[i]->PointAt(contour.GetAnchor(i), static_cast<float>(step) / 200);
                const Vector3 place = origin + u * p.x + v * p.y;
                // The limit is asked of the camera instead of taken from kNear, because a parallel
                // camera also outlines what lies nearer than that.
                const bool seen = place.z >= camera.GetNear();
                const Point2D page = Point2DFromPoint3D(camera.Project(place));
                if (seen) {
                    ASSERT_LT(DistanceTo(pieces, page), tolerance) << ToText(contour) << " at " << p;
                }
                // A step counts when both its ends are seen. The one that crosses the near plane
                // is left out, and its visible part has to fit into the allowance below.
                if (seen && lastSeen)
                    seenLength += (page - last).Length();
                last = page;
                lastSeen = seen;
            }
        }
        for (const Bezier2D& piece : pieces)
            length += LengthOf(piece);
        // Three segments in perspective may differ by 8 * 2 * 3 = 48 and a parallel picture of
        // them by 3, each plus 2 percent of the length.
        const double ends = tolerance * 2 * contour.segments.Count();
        ASSERT_NEAR(length, seenLength, ends + 0.02 * seenLength) << ToText(contour);
    }

    BlindPort port;
    // Must stay declared before art, which keeps a reference to it and still counts itself out
    // when it is destroyed.
    SketchArt::Sketch sketch;
    SketchArt art{sketch};
    // A contour point (x, y) lies at origin + u * x + v * y. As set here the whole plane has the
    // depth 500, beyond the near distance of 250.
    Vector3 u{1, 0, 0};
    Vector3 v{0, 1, 0};
    Vector3 origin{0, 0, 500};
};

// Makes a start and three segments, each a line or a curve. Coordinates run from -200 to 199, and
// the tests choose their planes to suit that range.
std::string RandomContour(std::mt19937& random)
{
    const auto point = [&random] {
        const int x = static_cast<int>(random() % 400) - 200;
        return std::to_string(x) + ' ' + std::to_string(static_cast<int>(random() % 400) - 200) + ' ';
    };
    std::string text = point() + "m ";
    for (int i = 0; i < 3; i++)
        text += random() % 2 ? point() + "l " : point() + point() + point() + "c ";
    return text;
}

} // namespace

TEST_F(Path2DProject, PutsThePictureOfTheContourIntoNewArt)
{
    TextContour contour("0 0 m 100 0 L 100 100 200 100 200 0 C z");
    contour.segments[0]->flags |= kSegBuilder;
    contour.segments[1]->flags |= kSegBuilder | kSegNoStroke;
    contour.flags |= kPathConvex | kPathRect;
    // Measuring sets the flags for valid bounds. The picture lies elsewhere and must not take them
    // over, and it doesn't keep kPathRect either.
    contour.GetBounds();

    // The page's middle is (500, 500), and a unit there is as long as on the plane.
    const std::unique_ptr<PathOwner> parallel(Project(contour, NewCamera(false)));
    EXPECT_EQ(ToText(parallel->GetContour()), "500 500 m 600 500 L 600 600 700 600 700 500 C z");
    // kPathHasNoStroke was not set on the contour by hand; the picture gets it from the segment
    // with kSegNoStroke.
    EXPECT_EQ(parallel->GetContour().flags, kPathClosed | kPathConvex | kPathHasNoStroke);

    const std::unique_ptr<PathOwner> upright(Project(contour, NewCamera(true)));
    EXPECT_EQ(upright->GetContour().segments.Count(), 2) << "the picture of a curve at one depth is a curve";
    // Depth now changes along the curve, which is split into four pieces; with the line that makes
    // five. The last piece ends at the contour's own anchor and so carries the curve's flags,
    // corner included, while the three before it keep kSegNoStroke alone.
    u.z = 0.5f;
    const std::unique_ptr<PathOwner> perspective(Project(contour, NewCamera(true)));
    const PtrList<Segment2D>& segments = perspective->GetContour().segments;
    ASSERT_EQ(segments.Count(), 5);
    EXPECT_EQ(segments[0]->flags, contour.segments[0]->flags);
    for (int i = 1; i < 4; i++)
        EXPECT_EQ(segments[i]->flags, kSegNoStroke) << "the joints inside a curve are smooth";
    EXPECT_EQ(segments[4]->flags, contour.segments[1]->flags);

    contour.owner = nullptr;
    EXPECT_EQ(contour.ProjectFromPlane(NewCamera(true), u, v, origin), nullptr);
}

TEST_F(Path2DProject, ShowsEveryPointWhereTheCameraSeesIt)
{
    std::mt19937 random(3);
    for (bool perspective : {true, false}) {
        const Camera camera = NewCamera(perspective);
        // Depths stay within 500 - 200 * 0.5 - 200 * 0.3 = 340 and 660, so nothing reaches the
        // near plane at 250 and the whole contour must be seen.
        u = {0.8f, 0.2f, 0.5f};
        v = {-0.1f, 0.9f, 0.3f};
        for (int i = 0; i < 40; i++) {
            TextContour contour(RandomContour(random).c_str());
            const std::unique_ptr<PathOwner> picture(Project(contour, camera));
            picture->OutlineContour(port);
            ExpectSeen(contour, camera, sketch.pieces);
            sketch.pieces.clear();
        }
    }
}

TEST_F(Path2DProject, OutlinesWhatLiesBehindTheNearPlane)
{
    std::mt19937 random(4);
    for (bool perspective : {true, false}) {
        const Camera camera = NewCamera(perspective);
        u = {0.8f, 0.2f, 1};
        v = {-0.1f, 0.9f, 0.5f};
        // The plane meets the near plane at its origin, so points with x + y / 2 below 0 are
        // hidden in perspective and many contours are cut.
        origin = {0, 0, kNear};
        for (int i = 0; i < 40; i++) {
            TextContour contour(RandomContour(random).c_str());
            EXPECT_EQ(Outline(contour, camera), 0);
            ExpectSeen(contour, camera, sketch.pieces);
        }
        // The deepest control point, (200, 100), comes to -400 + 200 + 50 = -150, still before
        // 250. Perspective therefore shows nothing, while the parallel camera outlines it all the
        // same.
        origin = {0, 0, -400};
        TextContour hidden("0 0 m 100 0 l 100 100 200 100 200 0 c");
        EXPECT_EQ(Outline(hidden, camera), 0);
        EXPECT_EQ(sketch.pieces.empty(), perspective);
    }
}

TEST_F(Path2DProject, StopsOutliningAtTheFirstHit)
{
    TextContour contour("0 0 m 100 0 l 100 100 200 100 200 0 c 0 200 l");
    u.z = 0.5f;
    for (bool perspective : {true, false}) {
        // Two lines and a curve make three pieces; in perspective the curve counts as four, which
        // makes six.
        const int pieces = perspective ? 6 : 3;
        // The loop leaves hitPiece at the number of pieces, an index that isn't reached, so the
        // call after it runs through and answers 0.
        for (sketch.hitPiece = 0; sketch.hitPiece < pieces; sketch.hitPiece++) {
            EXPECT_EQ(Outline(contour, NewCamera(perspective)), 200);
            EXPECT_EQ(static_cast<int>(sketch.pieces.size()), sketch.hitPiece + 1);
        }
        EXPECT_EQ(Outline(contour, NewCamera(perspective)), 0);
        EXPECT_EQ(static_cast<int>(sketch.pieces.size()), pieces);
    }
}

TEST_F(Path2DProject, LeavesNothingBehindWithoutMemory)
{
    TextContour contour("0 0 m 100 0 l 100 100 200 100 200 0 c");
    const Camera camera = NewCamera(true);
    const unsigned objects = CountGeometryObjects();
    bool outOfMemory = true;
    // Each round lets one more allocation succeed, until a round ends without a failure. The
    // picture is null exactly in the rounds where the fault struck.
    for (int successes = 0; outOfMemory; successes++) {
        AllocationFault fault(successes);
        const std::unique_ptr<PathOwner> picture(Project(contour, camera));
        outOfMemory = fault.Struck();
        EXPECT_EQ(!picture, outOfMemory);
    }
    outOfMemory = true;
    for (int successes = 0; outOfMemory; successes++) {
        AllocationFault fault(successes);
        const int answer = Outline(contour, camera);
        outOfMemory = fault.Struck();
        EXPECT_EQ(answer, outOfMemory ? 1 : 0);
    }
    // Pictures die with their round, so the segments are back to the first count and the fixture's
    // art is the one left.
    EXPECT_EQ(CountGeometryObjects(), objects);
    EXPECT_EQ(sketch.arts, 1);
}
