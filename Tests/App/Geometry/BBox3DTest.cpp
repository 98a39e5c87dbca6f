#include "App/Geometry/BBox3D.h"
#include "App/Geometry/Matrix4.h"
#include "App/Geometry/Plane.h"
#include "App/Geometry/Ray3D.h"
#include "App/Geometry/Rect2D.h"

#include <gtest/gtest.h>

TEST(BBox3D, SpansTwoPoints)
{
    const BBox3D box({1, 2, 3}, {-1, 5, 0});
    EXPECT_EQ(box.min, Vector3(-1, 2, 0));
    EXPECT_EQ(box.max, Vector3(1, 5, 3));
    EXPECT_EQ(box.GetCorners()[0], Vector3(1, 5, 3));
    EXPECT_EQ(box.GetCorners()[5], Vector3(-1, 5, 0));
    EXPECT_EQ(box.GetCenter(), Vector3(0, 3.5f, 1.5f));
    EXPECT_EQ(BBox3D(Rect2D(1, 2, 3, 4)), BBox3D({1, 2, 0}, {3, 4, 0}));
}

TEST(BBox3D, DoesNotGrowWithEveryTurn)
{
    BBox3D box({-0.5f, -0.5f, -0.5f}, {0.5f, 0.5f, 0.5f});
    Matrix4 turn;
    turn.RotateZ(45);
    box.Transform(turn);
    EXPECT_FLOAT_EQ(box.min.x, -0.70710677f);
    EXPECT_FLOAT_EQ(box.max.x, 0.70710677f);
    box.Transform(turn);
    EXPECT_FLOAT_EQ(box.max.x, 0.5f);
    box.Offset({1, 0, 0});
    EXPECT_FLOAT_EQ(box.max.x, 1.5f);
    box.Extend({9, 0, 0});
    EXPECT_EQ(box.GetCorners()[0].x, 9);
}

TEST(BBox3D, OverlapsByMoreThanAHair)
{
    const BBox3D box({0, 0, 0}, {1, 1, 1});
    EXPECT_TRUE(box.Overlaps(BBox3D({0.5f, 0.5f, 0.5f}, {2, 2, 2})));
    EXPECT_FALSE(box.Overlaps(BBox3D({0.9995f, 0, 0}, {2, 1, 1})));
    EXPECT_FALSE(box.Overlaps(BBox3D({0, 0, 1}, {1, 1, 2})));
    EXPECT_TRUE(box.NearlyEqual(BBox3D({0, 0, 0.0001f}, {1, 1, 1})));
    EXPECT_FALSE(box.NearlyEqual(BBox3D({0, 0, 0.0002f}, {1, 1, 1})));
}

TEST(BBox3D, FacesLieOnTheBox)
{
    const BBox3D box({0, 0, 0}, {1, 2, 3});
    Plane planes[6];
    box.GetFacePlanes(planes);
    for (const Plane& plane : planes) {
        int onPlane = 0;
        for (int i = 0; i < 8; i++)
            onPlane += plane.AbsDot(box.GetCorners()[i]) < 1e-6;
        EXPECT_EQ(onPlane, 4);
    }
}

TEST(BBox3D, IsHitByARay)
{
    const BBox3D ahead({-1, -1, 5}, {1, 1, 7});
    const BBox3D aside({3, -1, 5}, {5, 1, 7});
    const struct {
        const char* what;
        const BBox3D& box;
        Ray3D ray;
        bool hit;
    } cases[] = {
        {"along z", ahead, Ray3D({1, 0, 0}, {0, 0, 1}), true},
        {"along z, beside", ahead, Ray3D({1.1f, 0, 0}, {0, 0, 1}), false},
        {"from the eye", ahead, Ray3D({0, 0, 0}, {0.1f, 0.1f, 1}), true},
        {"from the eye, beside", ahead, Ray3D({0, 0, 0}, {0.3f, 0.1f, 1}), false},
        {"through the side", aside, Ray3D({0, 0, 0}, {0.5f, 0, 1}), true},
        {"past the side", aside, Ray3D({0, 0, 0}, {0.3f, 0, 1}), false},
        {"away from it", aside, Ray3D({0, 0, 0}, {-0.5f, 0, 1}), false},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.box.HitByRay(c.ray), c.hit) << c.what;
}
