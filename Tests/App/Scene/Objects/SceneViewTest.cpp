/*
 * Runs one small scene through a parallel front view and checks the lines, marks and rectangles
 * that reach a recording port. The fixture builds the same tree for each test: triangle a, group g
 * with triangles b and c, and placed artwork p. The port keeps only the last rectangle of each
 * kind, and its drawn lines are taken with TakeDrawn, so a test reads both right after the step it
 * checks.
 */
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Geometry/View/RecordingPort.h"
#include "Tests/App/Scene/SmallScenes.h"

#include <gtest/gtest.h>

namespace {

using Lines = std::vector<std::string>;

// A port with buffers, which also notes what is to be redrawn.
class BufferedPort : public RecordingPort {
public:
    // Its own address serves merely as a value that is not null; there is no bitmap behind it.
    OffscreenBitmap* BetaBuffer() override { return reinterpret_cast<OffscreenBitmap*>(this); }
    void CopyBetaToScreen(const IntRect& rect) override { shown = rect; }
    void InvalidateContent(const IntRect& rect) override { invalid = rect; }
    void EraseRect(const IntRect& rect) override { erased = rect; }

    IntRect shown, invalid, erased;
};

GObject* NewTriangle(const char* name, float x)
{
    GObject* const solid = NewSolid(name, {NewPolygon({{0, 0, 0}, {0, 20, 0}, {20, 0, 0}})});
    solid->Translate({x, 0, 0}, false);
    return solid;
}

class SceneView : public testing::Test {
protected:
    BufferedPort port;
    // Keeps the address of port, which must therefore be declared before it.
    CameraMapping view = FrontView(&port);
    const std::unique_ptr<Scene3D> scene =
        NewScene({NewTriangle("a", 0), NewGroup3D("g", {NewTriangle("b", 100), NewTriangle("c", 200)}),
                  NewPlacedArt("p", {NewPath("-100 0 m -60 40 L")})});
};

TEST_F(SceneView, DrawsOnlyWhatMeetsTheArea)
{
    // The origin is at pixel 256,256 and pixels count y downward, so b's corner (100, 20) appears
    // at 356,236. Triangle a ends at x = 276 and c begins at 456, both outside this area.
    const IntRect aroundB{340, 200, 400, 300};
    EXPECT_EQ(scene->DrawArea(view, aroundB, 0), 0);
    EXPECT_EQ(port.erased, aroundB);
    EXPECT_EQ(port.TakeDrawn(), (Lines{"line 356,256 356,236", "line 356,236 376,256", "line 376,256 356,256"}));
    EXPECT_EQ(view.camera.GetModelMatrix(), Matrix4());
}

TEST_F(SceneView, TheFlagsChooseBetweenWhatIsSelectedAndTheRest)
{
    SelectNamed(*scene, "b p");
    FlagNamed(*scene, "c", kObjectHidden);
    // Triangles a and b give 3 lines each and p gives 5, its own and a frame of 4. So b and p make
    // 8, a alone 3, and the hidden c adds none.
    const std::pair<uint32_t, std::size_t> cases[] = {{0, 11}, {kDrawSkipUnselected, 8}, {kDrawSkipFullySelected, 3}};
    for (const auto& [flags, lines] : cases) {
        scene->DrawInView(view, flags);
        EXPECT_EQ(port.TakeDrawn().size(), lines) << flags;
    }
}

TEST_F(SceneView, AHitNamesTheSurfaceOrThePlacedArtwork)
{
    BaseObject* const b = static_cast<GObject*>(scene->FindByName("b"))->surfaces[0];
    BaseObject* const p = scene->FindByName("p");
    const struct {
        const char* what;
        Point2D point;
        BaseObject* hit;
    } cases[] = {
        {"the closing edge", {110, 1}, b},
        {"inside the triangle", {106, 6}, nullptr},
        {"the closing edge of the frame", {-80, 0}, p},
        {"the artwork", {-80, 20}, p},
        {"inside the frame", {-90, 30}, nullptr},
    };
    FlagNamed(*scene, "a", kObjectHidden);
    for (const auto& c : cases) {
        // Starts as something other than null, so that a miss has to clear it.
        BaseObject* hit = scene.get();
        Vector3 at;
        const Point2D point = c.point + Point2D(kFrontViewMiddle, kFrontViewMiddle);
        EXPECT_EQ(scene->HitTest(view, point, &hit, at), c.hit != nullptr) << c.what;
        EXPECT_EQ(hit, c.hit) << c.what;
        EXPECT_TRUE(!hit || std::fabs(at.x - point.x) < 1) << c.what;
    }
}

TEST_F(SceneView, AChangeOfSelectionShowsTheMarksWhereItWasAndIs)
{
    SelectNamed(*scene, "a");
    FlagNamed(*scene, "c", kObjectLocked);
    scene->SelectInRect(view, {450, 250, 460, 260}, kModeToggleObject);
    // Triangles a and c span 256 to 476 by 236 to 256; the marks take 3 pixels more on each side.
    EXPECT_EQ(port.shown, (IntRect{253, 233, 479, 259}));
    const Lines marks = port.TakeDrawn();
    ASSERT_EQ(marks.size(), 6u);
    EXPECT_EQ(marks[3], "anchor 456,256 selected locked");

    port.shown = {};
    scene->DeselectAllAndRedraw(&view);
    EXPECT_EQ(port.shown, (IntRect{253, 233, 479, 259}));
    EXPECT_TRUE(port.TakeDrawn().empty());
}

TEST_F(SceneView, MovingAndRemovingHaveThePlacesRedrawn)
{
    SelectNamed(*scene, "a");
    Matrix4 up;
    up.Translate(0, 100, 0);
    scene->TransformAndRedraw(&view, up, true);
    // Joins both places: y from 236 to 256 before the move, from 136 to 156 after it, and 3 pixels
    // around.
    EXPECT_EQ(port.invalid, (IntRect{253, 133, 279, 259}));

    // FindByName reaches into groups, but b is a child of g and not of the scene, so it is
    // refused. Then g goes, from index 1.
    EXPECT_EQ(scene->RemoveChild(&view, scene->FindByName("b")), -1);
    const std::unique_ptr<Object3D> group(scene->FindByName("g"));
    EXPECT_EQ(scene->RemoveChild(&view, group.get()), 1);
    EXPECT_EQ(port.invalid, (IntRect{353, 233, 479, 259}));
}

} // namespace
