/*
 * Compares the program's renderer with a plain depth buffer on two partly revolved solids, each
 * seen from 32 directions, eight azimuths by four elevations. Both pictures are made from the same
 * studio, and at most 15 pixels may disagree, not counting those within 2 pixels of an outline.
 */
#include "App/Scene/Solids/RevolveParams.h"
#include "App/Scene/Surfaces/Surface3D.h"
#include "Tests/App/Render/DepthBuffer.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"

#include <gtest/gtest.h>

// Through the gap in a solid that was revolved only in part, one of its faces is seen before another and behind it.
TEST(Cutaways, ShowTheSameFacesAsADepthBuffer)
{
    const struct {
        const char* what;
        const char* profile;
        float angle;
    } cases[] = {
        {"a step", "0 -70 m 85 -54 L 88 -35 L 16 -35 L 16 -5 L 0 13 L", 270},
        {"a goblet", "40 -80 m 40 -75 L 5 -70 L 5 -20 L 40 0 45 30 40 70 C", 350},
    };
    for (const auto& c : cases) {
        for (float azimuth = -170; azimuth < 180; azimuth += 46) {
            for (const float elevation : {-41.0f, -24.0f, 10.0f, 27.0f}) {
                Studio studio(0, azimuth, elevation);
                RevolveParams params;
                params.SetAngle(c.angle);
                GObject& solid = studio.Add(params.RevolveArt(*NewOutline({c.profile})), 0);
                float ink = 0;
                for (Surface3D* surface : solid.surfaces) {
                    // Successive surfaces get different colours, so that one wrongly drawn in
                    // front of another shows up as differing pixels.
                    ink += 0.1f;
                    surface->attrIndex = studio.Paint(ColorValue::Process(ink, 0, 1 - ink, 0));
                }
                ASSERT_TRUE(studio.Render());
                PngImage picture = studio.Picture(115), witness = DrawByDepthBuffer(studio, 115);
                EXPECT_LE(MarkDisagreement(witness, picture, 2), 15) << c.what << ", " << azimuth << ", " << elevation;
            }
        }
    }
}
