/*
 * Builds the ready-made solids and compares volume, surfaces, bounds and cap frames with the size
 * asked for, then feeds in sizes that can't make a solid.
 */
#include "App/Scene/Solids/Primitives.h"

#include "App/Scene/Surfaces/FlatSurface.h"
#include "Tests/App/Scene/Solids/BuilderFixture.h"

#include <cmath>
#include <numbers>

namespace {

TEST(Primitives, FillTheirShareOfTheirSize)
{
    using std::numbers::pi;
    // The share is the part of the bounding box that is filled. A cylinder fills pi / 4 of it and
    // a cone a third of that, pi / 12; at 10 by 20 by 40 the cylinder encloses about 6283 of 8000.
    const struct {
        decltype(&BuildBoxObject) build;
        double share;
        const char* kinds;
    } cases[] = {
        {BuildBoxObject, 1, "pppppp"},
        {BuildSphereObject, pi / 6, "m"},
        {BuildConeObject, pi / 12, "Cm"},
        {BuildCylinderObject, pi / 4, "CCm"},
    };
    const Vector3 center(1, 2, 3);
    for (const auto& c : cases) {
        // Half of 0.4 is less than the quarter within which a revolved profile's ends snap to the
        // axis; such a thin solid must still keep its volume.
        for (const Vector3& size : {Vector3(10, 20, 40), Vector3(0.4f, 20, 40)}) {
            const Solid solid(c.build(center, size, 7));
            ASSERT_TRUE(Encloses(solid.get(), c.share * size.x * size.y * size.z, 0.002)) << c.kinds << size.x;
            EXPECT_EQ(SurfaceKinds(*solid), c.kinds);
            EXPECT_TRUE(solid->Bounds().EqualWithin(BBox3D(center - size * 0.5, center + size * 0.5), 2.5));
            EXPECT_EQ(solid->surfaces[0]->GetAttrIndex(), 7);
            EXPECT_EQ(solid->size, size);
        }
    }
}

TEST(Primitives, HaveArtworkOnTheirEndsUpright)
{
    for (const auto build : {BuildConeObject, BuildCylinderObject}) {
        const Solid solid(build({}, {40, 20, 80}, 0));
        const MapFrame frame = static_cast<const FlatSurface&>(*solid->surfaces[0]).GetFrame();
        // The frame spans the whole end, 40 along x and 80 along z. Up may point either way along
        // z.
        EXPECT_LT((frame.Across() - Vector3(40, 0, 0)).Length(), 0.1);
        EXPECT_LT((Vector3(0, 0, std::fabs(frame.Up().z)) - Vector3(0, 0, 80)).Length(), 0.1);
    }
}

using UnusableSizes = BuilderFixture;

TEST_F(UnusableSizes, GiveNoObjectWithoutAWordToTheUser)
{
    for (const auto build : {BuildSphereObject, BuildConeObject, BuildCylinderObject})
        for (const float size : {0.0f, NAN, INFINITY})
            EXPECT_FALSE(Solid(build({}, {size, size, size}, 0))) << size;
    EXPECT_TRUE(told.empty());
}

} // namespace
