/*
 * Gives OrderObjects sets of boxes, with flags for those that have lines and for perspective, and
 * compares the groups it returns with the expected ones. A group holds indices into the boxes, the
 * groups run from back to front, and boxes that can't be put in order share one.
 */
#include "App/Render/Objects/ObjectOrder.h"

#include "App/Geometry/Matrix4.h"

#include <gtest/gtest.h>

namespace {

// Mirroring and turning come before the move, so they act about the cube's own centre. A mirrored
// cube fills the same space as a plain one, and only its axes change hands.
BBox3D Cube(const Vector3& center, float turn = 0, float mirror = 1)
{
    BBox3D box({-10, -10, -10}, {10, 10, 10});
    Matrix4 place;
    place.Scale(mirror, 1, 1);
    place.RotateY(turn);
    place.TranslateByVector(center);
    box.Transform(place);
    return box;
}

} // namespace

TEST(ObjectOrder, GoesFromBackToFrontAndKeepsTogetherWhatHasNoOrder)
{
    // In perspective the sides decide. The cube at x 30 reaches 40 / 90 = 0.44 on the page. Its
    // neighbour at 51 starts at 41 / 110 = 0.37 and is partly hidden, while one at 60 starts at 50
    // / 110 = 0.45 and is clear of it.
    const struct {
        const char* what;
        bool perspective;
        std::vector<BBox3D> boxes;
        std::vector<OverlapComponent> order;
        std::vector<bool> outlined = {};
    } cases[] = {
        {"nothing", false, {}, {}},
        {"one behind the other", false, {Cube({0, 0, 100}), Cube({5, 0, 200})}, {{1}, {0}}},
        {"apart on the page", false, {Cube({0, 0, 100}), Cube({50, 0, 200})}, {{0}, {1}}},
        {"side by side in perspective, where one hides a part of the other",
         true,
         {Cube({30, 0, 100}), Cube({51, 0, 100})},
         {{1}, {0}}},
        {"the same, but apart on the page", true, {Cube({30, 0, 100}), Cube({60, 0, 100})}, {{0}, {1}}},
        {"one behind the other, apart only through the lens",
         true,
         {Cube({30, 0, 100}), Cube({30, 0, 300})},
         {{0}, {1}}},
        {"one reaches behind the eye", true, {Cube({0, 0, 5}), Cube({900, 0, 100})}, {{1}, {0}}},
        {"turned, and parted by a face", false, {Cube({0, 0, 100}, 45), Cube({16, 0, 116}, 45)}, {{1}, {0}}},
        {"the same, mirrored", false, {Cube({0, 0, 100}, 45, -1), Cube({16, 0, 116}, 45, -1)}, {{1}, {0}}},
        {"mirrored, and in each other", true, {Cube({0, 0, 100}, 0, -1), Cube({0, 0, 105})}, {{0, 1}}},
        {"a chain through each other, and one behind",
         false,
         {Cube({0, 0, 100}), Cube({0, 0, 300}), Cube({30, 0, 100}), Cube({15, 0, 100})},
         {{1}, {0, 2, 3}}},
        {"touching, and both have lines", false, {Cube({0, 0, 100}), Cube({5, 0, 120})}, {{1}, {0}}, {true, true}},
        {"touching, and one has lines", false, {Cube({0, 0, 100}), Cube({5, 0, 120})}, {{0, 1}}, {true, false}},
        {"one behind the other, and one has lines",
         false,
         {Cube({0, 0, 100}), Cube({0, 5, 200})},
         {{0, 1}},
         {true, false}},
        {"apart, and one has lines", false, {Cube({0, 0, 100}), Cube({5, 5, 125})}, {{1}, {0}}, {true, false}},
    };
    for (const auto& c : cases) {
        std::vector<bool> outlined = c.outlined;
        // Cases that give no flags mean boxes without lines, so the list is filled up with false
        // to one flag for each box.
        outlined.resize(c.boxes.size());
        EXPECT_EQ(OrderObjects(c.boxes, outlined, c.perspective), c.order) << c.what;
    }
}
