#include "App/Art/Paths/ArtPath.h"
#include "Tests/App/Render/Studio.h"

#include <gtest/gtest.h>

// Meshes are lit by their true normals. Flat faces that were not would show a seam where they run on into one.
TEST(FlatLight, DependsOnHowAFaceIsTurnedAndNotOnTheLensOrItsPlace)
{
    const Vector3 toLight = Normalized(Vector3(0.15f, 0.65f, -0.75f));
    const double facing = Dot(toLight, Normalized(Vector3(0, 1, -1)));
    for (const float lens : {0.0f, 10.0f, 60.0f, 120.0f}) {
        Studio studio(lens);
        const int32_t paint = studio.Paint(ColorValue::Gray(1), kShadeDiffuse);
        studio.AddPolygon({{-150, -90, -20}, {-150, -50, 20}, {-110, -50, 20}}, paint);
        studio.AddRegion("0 0 m 0 40 L 40 40 L 0 0 L z", paint, Placement({45, 0, 0}, {100, 60, 0}));
        ASSERT_TRUE(studio.Render());

        int faces = 0;
        const auto check = [&](Art& face) {
            EXPECT_NEAR((*studio.attributes)[face.GetAttrIndex()].fillColor.c, 0.2 + 0.8 * facing * facing, 1e-3)
                << lens;
            ++faces;
            return 0;
        };
        for (Art* item : *studio.art)
            item->ForEachOfType(check, kTypeArtPath);
        EXPECT_EQ(faces, 2) << lens;
    }
}
