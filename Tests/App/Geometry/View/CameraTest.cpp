/*
 * Checks the camera's way from world to view space to page and back, and the settings that shape
 * it. A point passes the model matrix, then the feedback matrix, then the view, and is projected
 * last, with a depth from 1 to 32767. PlacedCamera supplies cameras that look at the origin from
 * given angles, while the other tests use the default camera with its 640 by 480 page. Further
 * tests cover the standard views, the remembered lens and the copying of a camera with its named
 * views.
 */
#include "App/Geometry/View/Camera.h"
#include "Tests/App/Geometry/Nearness.h"

#include <gtest/gtest.h>

#include <random>

namespace {

// View size and viewport are both 1296, so at the origin one unit is one unit on the page, and the
// origin itself appears at (648, 648). The angles, roll and lens are set before ApplyViewAngles
// places the camera.
Camera PlacedCamera(const ViewAngles& angles, float lens, float roll = 0)
{
    Camera camera;
    camera.SetViewSize(1296);
    camera.SetViewportSize(1296, 1296);
    camera.SetNearDistance(50);
    camera.SetLens(lens);
    camera.SetViewAngles(angles);
    camera.SetRoll(roll);
    camera.ApplyViewAngles();
    return camera;
}

} // namespace

TEST(Camera, DepthRunsFromTheNearToTheFarDistance)
{
    Camera camera;
    for (bool perspective : {true, false}) {
        camera.SetPerspective(perspective);
        // Project takes a point in view space, where z is the distance along the view. The near
        // distance 384 maps to depth 1 and the far distance 48384 to 32767, with and without
        // perspective.
        ExpectNear(camera.Project({0, 0, 384}), {320, 240, 1}, 0.01, "near");
        ExpectNear(camera.Project({0, 0, 48384}), {320, 240, 32767}, 0.01, "far");
    }
}

TEST(Camera, ProjectsWhatIsTooNearButSaysSo)
{
    const Camera camera;
    // A depth of exactly 384 is still too near: the result is -1, yet the point is projected. At
    // depth 0 there is nothing to divide by, and the output becomes the zero vector.
    Vector3 point(10, 0, 384);
    EXPECT_EQ(camera.ProjectChecked(point, point), -1); // in place
    EXPECT_GT(point.x, 320);
    EXPECT_EQ(camera.ProjectChecked({10, 0, 385}, point), 0);
    EXPECT_EQ(camera.ProjectChecked({10, 10, 0}, point), -1);
    EXPECT_EQ(point, Vector3());
}

TEST(Camera, ProjectionLeadsBack)
{
    std::mt19937 random(7);
    std::uniform_real_distribution<float> angle(-180, 180);
    std::uniform_real_distribution<float> coordinate(-600, 600);
    for (float lens : {0.0f, 18.0f, 57.0f, 80.0f}) {
        for (int i = 0; i < 50; i++) {
            const Camera camera = PlacedCamera({angle(random), angle(random) / 2}, lens, angle(random));
            const Vector3 point(coordinate(random), coordinate(random), coordinate(random));
            Vector3 page;
            // The -1 is a warning and not a failure: the page point must lead back to the original
            // either way. It is expected for lens 0 alone, at depths up to the near distance of
            // 50.
            EXPECT_EQ(camera.WorldToScreen(point, page), lens == 0 && camera.ToViewSpace(point).z <= 50 ? -1 : 0);
            ExpectNear(camera.ScreenToWorld(page), point, 0.1, "lens " + std::to_string(lens));
        }
    }
}

TEST(Camera, ShowsTheViewSizeAtTheOriginWithEveryLens)
{
    for (float lens : {0.0f, 18.0f, 35.0f, 80.0f}) {
        Vector3 page;
        // The point is half a view size to the right and a quarter down. With the origin at 648
        // that makes x = 1296 and y = 648 - 324 = 324, so page y grows upwards.
        PlacedCamera({0, 0}, lens).WorldToScreen({648, -324, 0}, page);
        EXPECT_NEAR(page.x, 1296, 0.01) << lens;
        EXPECT_NEAR(page.y, 324, 0.01) << lens;
    }
}

TEST(Camera, StandardViewsAreFoundAgain)
{
    for (int view = 0; view < kStandardViewCount; view++) {
        const Camera camera = PlacedCamera(Camera::GetStandardViewAngles(view), 35);
        EXPECT_EQ(Camera::FindStandardView(camera.GetViewAngles()), view);
    }
    // Angles that fit no standard view give the count itself, one past the last index. In the
    // other direction, an index out of range falls back to the angles of view 0.
    EXPECT_EQ(Camera::FindStandardView({-26.5f, 24.09f}), kStandardViewCount);
    for (int none : {-1, kStandardViewCount})
        EXPECT_EQ(Camera::FindStandardView(Camera::GetStandardViewAngles(none)), 0) << none;
}

TEST(Camera, LooksAtTheOriginFromItsAngles)
{
    // The eye stays 1000 from the origin. The axis is 1, 2 or 4 for x, y or z. The code equals the
    // axis when the eye is on the negative side and is eight times as large on the positive side:
    // -90 degrees puts the eye at x = -1000 and gives 1, +90 gives 8.
    const struct {
        ViewAngles angles;
        float roll;
        Vector3 eye, up;
        int32_t axis, code;
    } cases[] = {
        {{0, 0}, 0, {0, 0, -1000}, {0, 1, 0}, 4, 4},   {{180, 0}, 0, {0, 0, 1000}, {0, 1, 0}, 4, 32},
        {{-90, 0}, 0, {-1000, 0, 0}, {0, 1, 0}, 1, 1}, {{90, 0}, 0, {1000, 0, 0}, {0, 1, 0}, 1, 8},
        {{0, 90}, 0, {0, 1000, 0}, {0, 0, 1}, 2, 16},  {{0, -90}, 0, {0, -1000, 0}, {0, 0, -1}, 2, 2},
        {{0, 0}, 90, {0, 0, -1000}, {1, 0, 0}, 4, 4},
    };
    for (const auto& c : cases) {
        const std::string what = std::to_string(c.angles.horizontal) + " " + std::to_string(c.angles.vertical);
        const Camera camera = PlacedCamera(c.angles, 0, c.roll);
        ExpectNear(camera.GetEye(), c.eye, 0.01, what);
        ExpectNear(camera.GetUp(), c.up, 1e-5, what);
        EXPECT_EQ(camera.GetViewAxis(), c.axis) << what;
        EXPECT_EQ(camera.GetViewAxisCode(), c.code) << what;
        Vector3 page;
        // The up vector must point up the page whatever the angles and the roll, so 100 units
        // along it end at 648 + 100 = 748.
        camera.WorldToScreen(c.up * 100, page);
        ExpectNear({page.x, page.y, 0}, {648, 748, 0}, 0.01, what);
    }
}

TEST(Camera, OldFilesStoreTheClosestStandardView)
{
    // Several rows sit on both sides of a limit: horizontally 45 gives 2 and 46 gives 3, 135 gives
    // 2 and 136 gives 1. The match need not be close: (-36, 15) is about 9 degrees off in both
    // angles and still gives 6.
    const struct {
        ViewAngles angles;
        int view;
    } cases[] = {
        {{0, 0}, 0},     {{-90, 0}, 2},     {{45, 0}, 2},       {{46, 0}, 3},    {{135, 0}, 2},      {{136, 0}, 1},
        {{-136, 0}, 1},  {{0, 45}, 5},      {{0, 46}, 4},       {{0, -45}, 5},   {{-26.57f, 24}, 6}, {{153.43f, 24}, 7},
        {{-116, 24}, 8}, {{63.43f, 24}, 9}, {{-45, 35.26f}, 2}, {{-45, 24}, 12}, {{-36, 15}, 6},     {{0, 24}, 0},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Camera::ClassifyViewAngles(c.angles), c.view) << c.angles.horizontal << ' ' << c.angles.vertical;
}

TEST(Camera, RemembersTheLastLensThatIsNoPreset)
{
    // The steps build on each other, so their order matters. A lens of -1 asks for the remembered
    // one, which is 0 until 50 has been set. The values 35, 18, 0 and 80 leave the remembered 50
    // alone.
    const struct {
        float lens, perspectiveAngle, customLens;
    } steps[] = {{-1, 0, 0}, {35, 35, 0}, {50, 50, 50}, {18, 18, 50}, {-1, 50, 50}, {0, 0, 50}, {80, 80, 50}};
    Camera camera;
    for (const auto& step : steps) {
        camera.SetLens(step.lens);
        EXPECT_EQ(camera.GetPerspectiveAngle(), step.perspectiveAngle) << step.lens;
        EXPECT_EQ(camera.GetCustomLens(), step.customLens) << step.lens;
        // An angle of 0 must not lead to a division by zero in the projection.
        EXPECT_TRUE(std::isfinite(camera.Project({1, 1, 1000}).x)) << step.lens;
    }
}

TEST(Camera, EverySettingCountsAtOnce)
{
    Matrix4 turned;
    turned.RotateZ(30);
    const struct {
        const char* what;
        std::function<void(Camera&)> set;
    } settings[] = {
        {"eye",
         [](Camera& c) {
             c.SetEye({10, 20, -9000});
         }},
        {"target",
         [](Camera& c) {
             c.SetTarget({100, 0, 0});
         }},
        {"up",
         [](Camera& c) {
             c.SetUp({1, 1, 0});
         }},
        {"projection", [](Camera& c) { c.SetPerspective(false); }},
        {"lens angle", [](Camera& c) { c.SetLensAngle(20); }},
        {"lens", [](Camera& c) { c.SetLens(35); }},
        {"near", [](Camera& c) { c.SetNearDistance(50); }},
        {"far", [](Camera& c) { c.SetFar(20000); }},
        {"viewport", [](Camera& c) { c.SetViewportSize(1000, 500); }},
        {"model matrix", [&](Camera& c) { c.SetModelMatrix(turned); }},
        {"feedback matrix", [&](Camera& c) { c.SetFeedbackMatrix(turned); }},
    };
    const Vector3 point(300, 400, 500);
    Vector3 before;
    Camera().WorldToScreen(point, before);
    for (const auto& setting : settings) {
        // One camera has projected before the setting changes and the other has not. If a setter
        // left an earlier intermediate result in use, the two would differ.
        Camera used, fresh;
        Vector3 after, expected;
        used.WorldToScreen(point, after);
        setting.set(used);
        setting.set(fresh);
        used.WorldToScreen(point, after);
        fresh.WorldToScreen(point, expected);
        EXPECT_EQ(after, expected) << setting.what;
        // Without this a setting that has no effect at all would pass as well.
        EXPECT_NE(after, before) << setting.what;
    }
}

TEST(Camera, AppliesTheModelMatrixBeforeTheFeedback)
{
    Matrix4 model, feedback;
    model.Translate(100, 0, 0);
    feedback.RotateZ(90);
    Camera camera;
    const Vector3 eye = camera.GetEye();
    camera.SetModelMatrix(model).SetFeedbackMatrix(feedback);
    // Moved first, (10, 0, 0) becomes (110, 0, 0), and the turn takes it to (0, 110, 0). The other
    // order would give (100, 10, 0). Subtracting the eye is enough because the default camera
    // looks straight along z.
    ExpectNear(camera.ToViewSpace({10, 0, 0}), Vector3(0, 110, 0) - eye, 0.001, "both");
    camera.ResetFeedbackMatrix();
    ExpectNear(camera.ToViewSpace2D({10, 5}), Vector3(110, 5, 0) - eye, 0.001, "model");
    camera.ResetModelMatrix();
    ExpectNear(camera.ToViewSpace({10, 0, 3}), Vector3(10, 0, 3) - eye, 0.001, "none");
}

TEST(Camera, PickRaysPassThroughWhatIsSeen)
{
    const Camera camera = PlacedCamera({30, 20}, 35);
    const Vector3 inView = camera.ToViewSpace({120, -80, 200});
    // The ray starts at the eye, so it is known up to a factor. Stretched to the depth of the
    // original point it must hit that point.
    const Vector3 ray = camera.ToCentered(Point2DFromPoint3D(camera.Project(inView)));
    ExpectNear(ray * (inView.z / ray.z), inView, 0.01, "ray");
}

TEST(Camera, ACopyHasViewsOfItsOwn)
{
    Camera camera;
    NamedView* view = new NamedView;
    view->SetA(35);
    camera.GetViews().Append(view);
    camera.SetLens(35);

    const Camera copy = camera;
    Camera assigned;
    // Two views are there beforehand, so a count of 1 shows that assignment replaces the list and
    // does not add to it.
    assigned.GetViews().Append(new NamedView);
    assigned.GetViews().Append(new NamedView);
    assigned = camera;
    view->SetA(18);
    camera.SetLens(18);
    // Both addresses must have the same type to share one list, hence as_const for the camera that
    // is not const.
    for (const Camera* other : {&copy, &std::as_const(assigned)}) {
        ASSERT_EQ(other->GetViews().Count(), 1);
        EXPECT_EQ(other->GetViews()[0]->GetA(), 35);
        EXPECT_EQ(other->GetLensAngle(), 35);
    }
}
