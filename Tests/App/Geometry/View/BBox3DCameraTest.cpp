/*
 * Checks how a box lies to the camera's near plane and which bounds its picture has. The second
 * test builds the expected bounds itself, by projecting the eight corners of the part in front of
 * that plane.
 */
#include "App/Geometry/BBox3D.h"
#include "App/Geometry/View/Camera.h"

#include <gtest/gtest.h>

TEST(BBox3DCamera, TellsHowTheNearDepthLies)
{
    Camera camera;
    camera.SetNearDistance(5);
    // The box's z range is compared with the near distance as it stands. Starting at exactly 5 is
    // still visible, while ending at exactly 5 counts as cut, not as behind.
    const struct {
        float from, to;
        CameraDepth depth;
    } cases[] = {{1, 4, kDepthBehindNear}, {5, 9, kDepthVisible}, {4, 6, kDepthCutByNear}, {4, 5, kDepthCutByNear}};
    for (const auto& c : cases)
        EXPECT_EQ(BBox3D({0, 0, c.from}, {1, 1, c.to}).ClassifyCameraDepth(camera), c.depth) << c.from;
}

TEST(BBox3DCamera, ProjectedBoundsHoldTheProjectedBox)
{
    const Camera camera;
    const float eye = camera.GetEye().z;
    const struct {
        const char* what;
        float nearZ;
        bool cut;
    } cases[] = {{"wholly in view", -100, false}, {"reaching behind the eye", eye - 100, true}};
    for (const auto& c : cases) {
        BBox3D box({-100, -200, c.nearZ}, {300, 400, 500});
        BBox3D projected = box;
        EXPECT_EQ(projected.ProjectThroughCamera(camera), c.cut) << c.what;
        // A box that reaches behind the eye is projected from the near plane on, so its front face
        // moves there.
        const float frontZ = c.cut ? eye + camera.GetNear() : c.nearZ;
        BBox3D expected;
        bool first = true;
        for (float z : {frontZ, 500.0f})
            for (float x : {-100.0f, 300.0f})
                for (float y : {-200.0f, 400.0f}) {
                    Vector3 point;
                    camera.WorldToScreen({x, y, z}, point);
                    // The first corner replaces the default box, which would otherwise add its own
                    // extent to the bounds.
                    first ? expected.SetPoint(point) : expected.Extend(point);
                    first = false;
                }
        for (int axis = 0; axis < 3; axis++) {
            EXPECT_NEAR(projected.min[axis], expected.min[axis], 0.05) << c.what;
            EXPECT_NEAR(projected.max[axis], expected.max[axis], 0.05) << c.what;
        }
    }
}
