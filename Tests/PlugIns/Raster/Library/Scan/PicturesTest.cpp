/*
 * Draws one still life, and a few smaller scenes, in several ways and compares the pictures.
 * StillLife builds the whole scene anew at each Draw, from table, surfaces and lights to
 * primitives, and then renders it, so one object can draw a depth map first and a picture from it
 * next. GreenAt looks up the pixel of a point in the scene, which lets the tests compare light
 * inside and outside a shadow. The last tests look at memory: blocks given back after failures,
 * and the peak for a large picture.
 */
#include "PlugIns/Raster/Tables/Table.h"
#include "PlugIns/Raster/Tables/TableCache.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"
#include "Tests/PlugIns/Raster/Library/Core/ScarceMemory.h"
#include "Tests/PlugIns/Raster/Library/Scan/Stage.h"

#include <gtest/gtest.h>

namespace {

// Three balls and a pane of glass on a chequered floor.
struct StillLife : Stage {
    explicit StillLife(int filterType, int width = 200) : Stage(width, width * 3 / 4, filterType)
    {
        LookAt({0, 170, -380}, {0, 25, 0});
        camera.yon = 1000;
    }

    NiStatus Draw(const char* options = "", const std::string& lightWords = "",
                  NiRendererKind kind = NiRendererKind::Scanline)
    {
        const std::string sun = "infinite direction=-1,2,-0.7 " + lightWords;
        // The last argument of a primitive is an index into this list, so the order matters: the
        // floor is 0, the balls 2, 3 and 4, and the pane 5. color@1 refers to the texture at index
        // 1.
        const Descriptors surfaces = {"phong color@1 ks=0 kd=0.7 ka=0.3",
                                      "texture name=board mappingMode=2 sampletype=2",
                                      "phong color=0.9,0.2,0.1 kd=0.8 ka=0.2 ks=0.5 sp=30",
                                      "phong color=0.1,0.1,0.2 kr=0.8",
                                      "phong color=0.2,0.8,0.2,0.15,1,1,1,1 kt=0.9 ior=0.85",
                                      "flat color=0.1,0.4,1,0.4,1,1,1,1"};
        // The first failure ends Draw and is its result. This matters for the test with scarce
        // memory, in which calls along the way may fail.
        NiStatus status = Open(options, kind);
        if (status || (status = AddChessboard("board", 64, 8)) || (status = renderer->SetAttributes(surfaces)) ||
            (status = renderer->SetLights(Descriptors{"ambient color=1,1,1", sun.c_str()})))
            return status;

        // The box must hold all corners of the pane, which runs from z = -90 at the left to -110
        // at the right. The pane itself is made only when the renderer asks for it, during the
        // Render at the end of Draw, while the box and the lambda still exist.
        const NiBox aroundThePane = {{-60, 0, -110}, {20, 50, -90}};
        const Ref floor =
            Polygon({-150, 0, -150, 0, 0, -150, 0, 150, 0, 1, 150, 0, 150, 1, 1, 150, 0, -150, 1, 0}, 5, LAYOUT_UV, 0);
        const Ref balls =
            Container(CLASS_GRID, {Sphere({-85, 40, 0}, 40, 2, resolution), Sphere({5, 50, 60}, 50, 3, resolution)});
        for (const Ref& each : {floor, balls, Sphere({85, 40, -40}, 38, 4, resolution)})
            if ((status = AddBounded(each)))
                return status;
        status = Defer(
            [&] {
                return Add(Polygon({{-60, 0, -90}, {-60, 50, -90}, {20, 50, -110}, {20, 0, -110}}, 5));
            },
            &aroundThePane);
        return status ? status : Render();
    }

    // What the pixel that shows this point of the scene has in green.
    int GreenAt(const NiVector& point) const
    {
        // Perspective by hand: half the height over the tangent of half the view angle is the
        // scale at depth 1, and the depth divides it. With 90 degrees and a height of 150 that is
        // 75, so a point 100 to the right at depth 300 lands 25 pixels from the middle. The point
        // must be in front of the eye and inside the picture, as nothing here checks it.
        const NiVector seen = NiXformPoint(renderer->viewMatrix, point);
        const float scale = output.height / 2 / std::tan(camera.viewAngle * float(M_PI) / 360) / seen.z;
        return At(int(output.width / 2 + seen.x * scale), int(output.height / 2 + seen.y * scale)).g;
    }

    // Read when Draw makes the balls, so a change counts only from the next Draw.
    int resolution = 24;
};

constexpr NiVector kInShadow = {-55, 0, 18}, kInTheOpen = {-130, 0, -55}; // both on white squares

TEST(RasterPictures, AllFiltersShowTheSameScene)
{
    StillLife finest(8);
    ASSERT_EQ(finest.Draw(), NI_OK);
    for (int filterType = 1; filterType <= 8; ++filterType) {
        StillLife picture(filterType);
        ASSERT_EQ(picture.Draw(), NI_OK);
        picture.Save("raster-filter-" + std::to_string(filterType));
        // Filters 1 and 2 may stray further from the finest picture than the rest, a mean of 8
        // against 3.
        EXPECT_LT(picture.MeanDifference(finest), filterType < 3 ? 8 : 3) << filterType;
        EXPECT_TRUE(Stage::reported.empty());
    }
}

TEST(RasterPictures, RaysGiveShadowsMirrorsAndGlass)
{
    StillLife plain(5);
    plain.Draw();
    for (int rayFilterType = 1; rayFilterType <= 3; ++rayFilterType) {
        StillLife traced(rayFilterType == 1 ? 5 : 2);
        traced.output.rayFilterType = int16_t(rayFilterType);
        ASSERT_EQ(traced.Draw("flags=56", "flags=32"), NI_OK);
        traced.Save("raster-rays-" + std::to_string(rayFilterType));
        EXPECT_TRUE(Stage::reported.empty());
        // The shadow must take more than half of the green, while the point in the open must match
        // exactly: rays may darken only what is hidden from the light.
        EXPECT_LT(traced.GreenAt(kInShadow), plain.GreenAt(kInShadow) / 2);
        EXPECT_EQ(traced.GreenAt(kInTheOpen), plain.GreenAt(kInTheOpen));
        EXPECT_GT(traced.MeanDifference(plain), 3);
    }
}

TEST(RasterPictures, TwoPanesInOnePlaneThrowAnEvenShadowFarFromTheEye)
{
    Stage stage(100, 100);
    // The eye sees past the panes: its line to the origin is at x = 127 when it passes their
    // height of about 425, and they end at 50. So the picture shows the floor alone, with the
    // shadow on it.
    stage.LookAt({900, 3000, -700}, {}, 1);
    ASSERT_EQ(stage.Open("flags=24"), NI_OK);
    stage.renderer->SetAttributes(Stage::Descriptors{"diffuse color=1,1,1 kd=1", "flat color=1,1,1,0.2"});
    stage.renderer->SetLights(Stage::Descriptors{"infinite direction=0,1,0 flags=32"});
    stage.AddBounded(stage.Polygon({{-50, 0, -50}, {-50, 0, 50}, {50, 0, 50}, {50, 0, -50}}, 0));
    for (const uint32_t objectId : {1, 2}) {
        // The heights 400, 430, 450 and 420 lie in one plane, since 400 + 450 = 430 + 420. Both
        // panes fill the same place and differ only in objectId.
        const Stage::Ref pane = stage.Polygon({{-50, 400, -50}, {-50, 430, 50}, {50, 450, 50}, {50, 420, -50}}, 1);
        pane->objectId = objectId;
        stage.AddBounded(pane);
    }
    ASSERT_EQ(stage.Render(), NI_OK);
    const auto [darkest, brightest] = std::ranges::minmax(stage.pixels, {}, &NiPixel::g);
    // One pane with opacity 0.2 lets 0.8 of the light through, which is 204. Were both counted,
    // 0.64 would be left, about 163.
    EXPECT_NEAR(brightest.g, 0.8 * 255, 1);
    EXPECT_EQ(darkest.g, brightest.g);
}

TEST(RasterPictures, DepthMapsGiveTheShadowsThatRaysDo)
{
    const TemporaryFolder folder;
    for (const std::string& words : {std::string("flags=10 sMapName=sun"), "flags=2 sMapName=" + folder.Real("sun")}) {
        StillLife plain(5), mapped(5);
        plain.Draw();
        // The depth pass has to come first, as it makes the map that the next pass finds under the
        // same sMapName. In the second round that name is a path in the temporary folder.
        ASSERT_EQ(mapped.Draw("", words, NiRendererKind::Depth), NI_OK);
        ASSERT_EQ(mapped.Draw("flags=1", words), NI_OK);
        mapped.Save("raster-maps");
        EXPECT_TRUE(Stage::reported.empty());
        EXPECT_LT(mapped.GreenAt(kInShadow), plain.GreenAt(kInShadow) / 2);
        EXPECT_EQ(mapped.GreenAt(kInTheOpen), plain.GreenAt(kInTheOpen));
    }
}

TEST(RasterPictures, ADepthMapHoldsTheCoveredPartAndTheMiddleOfTwoSurfaces)
{
    // 16 texels over a plane of 16 units make one texel a unit, with the origin at texel 8.
    const char* light = "infinite direction=0,0,-1 flags=10 sMapName=map xRes=16 yRes=16 camOrigin=0,0,0 "
                        "projPlaneSize=16 hither=1 yon=500";
    for (bool empty : {false, true}) {
        Stage stage(8, 8);
        stage.Open("", NiRendererKind::Depth);
        stage.renderer->SetLights({&light, 1});
        const Stage::Ref ghost = stage.Rectangle(-8, -8, 8, 8, 50);
        ghost->flags |= PRIM_NOT_IN_DEPTH_MAPS;
        stage.AddBounded(ghost);
        if (!empty) {
            stage.AddBounded(stage.Rectangle(-3, -3, 3, 3, 100));
            stage.AddBounded(stage.Rectangle(-1, -1, 1, 1, 200));
        }
        ASSERT_EQ(stage.Render(), NI_OK);
        const NiTable* map = NfTableCacheFind(stage.tables, "map", nullptr);
        ASSERT_TRUE(map);
        const NiDepthRecord& record = *map->extra.depth;
        // The map keeps only the covered part: the square from -3 to 3 begins at texel 8 - 3 = 5
        // and is 6 wide, while record.width stays at the full 16. The ghost covers everything and
        // would show here if its flag were ignored.
        EXPECT_EQ(std::tuple(map->size[0], map->size[1], record.x0, record.y0, record.width),
                  empty ? std::tuple(0, 0, 0, 0, 16) : std::tuple(6, 6, 5, 5, 16));
        EXPECT_NEAR(record.maxDepth, empty ? -1 : 150, 0.01);
        if (!empty) {
            // The first texel sees one surface, at 100. Texel (3, 3) of the part is (8, 8) of the
            // whole, where the small square lies behind the large one, so it holds the middle of
            // 100 and 200.
            EXPECT_NEAR(reinterpret_cast<NiDepthTexel*>(map->data)[0].depth, 100, 0.01);
            EXPECT_NEAR(reinterpret_cast<NiDepthTexel*>(map->data)[3 * 6 + 3].depth, 150, 0.01);
        }
    }
}

TEST(RasterPictures, EveryBlockComesBackWhateverFails)
{
    const struct {
        int filterType;
        const char* options;
        const char* light;
        NiRendererKind kind;
        bool stops;
    } cases[] = {
        {5, "", "", NiRendererKind::Scanline, true},
        {2, "", "", NiRendererKind::Scanline, false},
        {6, "flags=24", "flags=32", NiRendererKind::Scanline, true},
        {1, "flags=24", "flags=32", NiRendererKind::Scanline, false},
        {1, "", "flags=10 sMapName=sun xRes=8 yRes=8", NiRendererKind::Depth, false},
    };
    for (const auto& c : cases) {
        ExpectNoLeakAtAnyFailure([&](const ScarceMemory& memory) {
            StillLife picture(c.filterType, 8);
            picture.resolution = 2;
            // This is static and thus shared by all stages, so each run sets it for its own case.
            Stage::stopsAtFailure = c.stops;
            const NiStatus status = picture.Draw(c.options, c.light, c.kind);
            // A draw may end in an error only if memory has run short. The reverse is not asked,
            // since a draw that met a failure may still return NI_OK.
            EXPECT_TRUE(memory.HasFailed() || status == NI_OK);
        });
    }
}

TEST(RasterPictures, MemoryFollowsTheSceneAndNotThePicture)
{
    // Setting the peak back to the current use makes it count from here. The picture has 1,000,000
    // pixels, so a limit of 400,000 bytes leaves no room for even one byte a pixel.
    const int64_t before = NiMemoryInUse().peak = NiMemoryInUse().current;
    Stage stage(2000, 500, 5);
    stage.Open();
    stage.Add(stage.Sphere({1000, 250, 0}, 200));
    stage.Render();
    EXPECT_LT(NiMemoryInUse().peak - before, 400'000);
}

} // namespace
