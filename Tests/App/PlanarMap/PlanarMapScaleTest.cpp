/*
 * Checks how many engine units a point gets for inputs of various sizes and places. The
 * ChooseScaleFor functions look at all their inputs together and leave the answer in the globals
 * PlanarMapScale and PlanarMapInverseScale, so each expectation has to follow directly on its
 * call.
 */
#include "App/PlanarMap/PlanarMapScale.h"

#include "Tests/App/PlanarMap/Faces.h"

#include <gtest/gtest.h>

TEST(PlanarMapScale, GetsCoarserWithTheAreaAndTheDistance)
{
    // The results for distances match 2^29 over the farthest coordinate, rounded down: 10000 gives
    // 53687. Those for areas keep area times scale near 429 million, as in 612 * 792 * 886. Small
    // art stops at 65536. Large art stays at 1 up to 2^26 = 67108864, and beyond that gets 2^26
    // over the distance.
    const struct {
        const char* what;
        std::initializer_list<const char*> contours; // of one face
        double scale;
    } cases[] = {
        {"small", {"0 0 m 10 0 l 10 10 l"}, 65536},
        {"a page", {"0 0 m 612 0 l 612 792 l"}, 886},
        {"the page elsewhere", {"-600 8 m 12 8 l 12 800 l"}, 886},
        {"a line has no area", {"0 0 m 8000 0 l"}, 65536},
        {"a long line", {"0 0 m 0 -10000 l"}, 53687},
        {"far from the origin", {"100000 0 m 100001 0 l 100001 1 l"}, 5368},
        {"a curve whose control point lies farther than the curve", {"0 0 m 1 0 l 1 50000 1 0 0 0 c"}, 10737},
        {"a hole with such a curve", {"0 0 m 10 0 l 10 10 l", "1 1 m 2 1 l 2 1 1 -40000 1 1 c"}, 13421},
        {"larger than the engine's units can tell", {"0 0 m 100000 0 l 100000 100000 l"}, 1},
        {"the farthest that is exact", {"0 0 m 67108864 0 l 67108864 67108864 l"}, 1},
        {"farther than anyone can tell points apart", {"0 0 m 1e9 0 l 1e9 1e9 l"}, 0.067108864},
    };
    for (const auto& c : cases) {
        const std::unique_ptr<FaceRecord> face(NewFace(c.contours));
        ChooseScaleForTwoFaces(*face, *face);
        EXPECT_EQ(PlanarMapScale, c.scale) << c.what;
        EXPECT_EQ(PlanarMapInverseScale, static_cast<float>(1.0 / c.scale)) << c.what;
    }
}

TEST(PlanarMapScale, TakesAllInputsTogether)
{
    const std::unique_ptr<FaceRecord> corner(NewFace({"0 0 m 1 0 l 1 1 l"}));
    const std::unique_ptr<FaceRecordList> opposite(NewFaces({"611 791 m 612 791 l 612 792 l"})), none(NewFaces({}));
    PtrListOfPath2D paths;
    paths.Append((*opposite)[0]->outline->Clone());

    // Each is only 1 by 1, but the box around both is a page of 612 by 792.
    ChooseScaleForFaceAndFaces(*corner, *opposite);
    EXPECT_EQ(PlanarMapScale, 886);
    ChooseScaleForTwoFaceLists(*none, *opposite);
    EXPECT_EQ(PlanarMapScale, 65536);
    ChooseScaleForFaceAndPaths(*corner, paths);
    EXPECT_EQ(PlanarMapScale, 886);
    ChooseScaleForPaths(paths);
    EXPECT_EQ(PlanarMapScale, 65536);

    const PlacedArt art(kTypeArtPath, {"611 791 m 612 791 l 612 792 l"}), text(kTypeArtText, {"9e5 0 m 9e5 1 l"});
    FaceRecordList corners;
    ChooseScaleForFacesAndArt(corners, art);
    EXPECT_EQ(PlanarMapScale, 65536);
    corners.Append(corner->CloneContours());
    ChooseScaleForFacesAndArt(corners, art);
    EXPECT_EQ(PlanarMapScale, 886);
    // The box around both is 900000 by 1, and 477 * 900000 is again about 429 million. The
    // distance alone would have given 596.
    ChooseScaleForFacesAndArt(corners, text);
    EXPECT_EQ(PlanarMapScale, 477) << "its bounds count, though it has no contours";
}
