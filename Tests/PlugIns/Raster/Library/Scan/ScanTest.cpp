/*
 * Tests what the scan itself decides: which surface is nearest, how edges pair up, when deferred
 * objects are asked for, and what happens on errors, stops and odd coordinates. Most tests open a
 * small Stage, add polygons, render, and compare a Sketch of one letter a pixel with the expected
 * rows. A sketch starts with the top row, where y is greatest, and the scan goes the same way,
 * which the tests of deferring and stopping depend on. A smaller z is nearer where no camera is
 * set.
 */
#include "Tests/PlugIns/Raster/Library/Scan/Stage.h"

#include <gtest/gtest.h>
#include <random>

namespace {

using Rows = std::vector<std::string>;

TEST(RasterScan, DrawsTheNearerPolygonAndLeavesHolesOpen)
{
    Stage stage(10, 6);
    ASSERT_EQ(stage.Open(), NI_OK);
    stage.Add(stage.Rectangle(0, 0, 7, 5, 10));
    // The hole lies at the same depth as the red rectangle and opens it there. At y = 1 the blue
    // at depth 20 shows through, and at y = 2 and 3, above the blue, the background does.
    const Stage::Ref hole = stage.Polygon({{1, 1, 10}, {3, 1, 10}, {3, 4, 10}, {1, 4, 10}});
    hole->flags |= PRIM_HOLE;
    stage.Add(hole);
    stage.Add(stage.Rectangle(5, 3, 12, 9, 0, Stage::Green));
    stage.Add(stage.Rectangle(-4, -4, 9, 2, 20, Stage::Blue));
    ASSERT_EQ(stage.Render(), NI_OK);
    EXPECT_EQ(stage.Sketch(),
              (Rows{".....GGGGG", "RRRRRGGGGG", "R..RRGGGGG", "R..RRRR...", "RBBRRRRBB.", "RRRRRRRBB."}));
    EXPECT_EQ(stage.rowsReported, (std::vector{1, 2, 3, 4, 5, 6}));
    EXPECT_TRUE(Stage::reported.empty());
}

TEST(RasterScan, PairsTheEdgesOfAConcavePolygon)
{
    Stage stage(7, 3);
    stage.Open();
    // At y = 1 and 2 a row crosses four edges, at x = 0, 2, 4 and 6. They must pair as 0 to 2 and
    // 4 to 6, which leaves the gap open.
    stage.Add(stage.Polygon({{0, 0, 0}, {0, 3, 0}, {2, 3, 0}, {2, 1, 0}, {4, 1, 0}, {4, 3, 0}, {6, 3, 0}, {6, 0, 0}}));
    stage.Render();
    EXPECT_EQ(stage.Sketch(), (Rows{"RR..RR.", "RR..RR.", "RRRRRR."}));
}

// Triangles that pierce each other, the near plane and the borders, against a ray through every pixel.
TEST(RasterScan, ShowsWhatRaysFindFirst)
{
    constexpr int kSide = 48;
    // The fixed seed gives the same triangles on every run, which the small number of allowed
    // misses relies on.
    std::minstd_rand random(7);
    const auto coordinate = [&] { return std::uniform_real_distribution<float>(-60, 60)(random); };
    int wrong = 0;
    for (int scene = 0; scene < 12; ++scene) {
        Stage stage(kSide, kSide);
        // Corners go from -60 to 60 in z and the eye is at -55, so some triangles reach behind it
        // and have to be cut at the near plane.
        stage.LookAt({0, 0, -55}, {0, 0, 0}, 90);
        stage.Open("flags=16");
        for (int i = 0; i < 12; ++i) {
            std::vector<NiVector> corners(3);
            std::ranges::generate(corners, [&] { return NiVector{coordinate(), coordinate(), coordinate()}; });
            stage.Add(stage.Polygon(corners, i % 3));
        }
        ASSERT_EQ(stage.Render(), NI_OK);
        for (int i = 0; i < kSide * kSide; ++i) {
            const int x = i % kSide, y = i / kSide;
            // The ray passes close to the lower right corner of the pixel, not its middle. At 90
            // degrees the picture spans -1 to 1 at depth 1, so x = 24 gives 24.999 * 2 / 48 - 1,
            // about 0.04. It starts on the near plane, for anything before that is not drawn
            // either.
            const NiVector through = {(x + 0.999f) * 2 / kSide - 1, (y + 0.001f) * 2 / kSide - 1, 1};
            const NiHit hit = stage.Trace(*stage.renderer->environment.sceneRoot,
                                          {through * stage.camera.hither, NiVecUnit(through)});
            constexpr NiPixel kColors[] = {Stage::kRed, Stage::kGreen, Stage::kBlue};
            wrong += stage.At(x, y) != (hit ? kColors[hit->primitive->DataAs<NiPolyData>().attribute] : Stage::kWhite);
        }
        EXPECT_TRUE(Stage::reported.empty());
    }
    EXPECT_LE(wrong, 12); // of 27,648: those within a hair of an edge
}

// The border leaves so little of some that rounding drops it: the last column does not count.
TEST(RasterScan, LeavesNoCracksBetweenSliversWithAnyFilter)
{
    for (int filterType = 1; filterType <= 8; ++filterType) {
        Stage stage(13, 12, filterType);
        stage.Open();
        std::minstd_rand random(3);
        // Each sliver begins exactly where the last one ended, with a width of 0.002 or 0.7, and
        // all lean by the same 7 units. Together they cover the picture, so a pixel that is not
        // fully red betrays a crack.
        for (float x = -20, next; x < 32; x = next) {
            next = x + (random() % 2 ? 0.002f : 0.7f);
            stage.Add(stage.Polygon({{x, -5, 0}, {x + 7, 17, 0}, {next + 7, 17, 0}, {next, -5, 0}}));
        }
        stage.Render();
        for (const std::string& row : stage.Sketch())
            EXPECT_EQ(row.substr(0, 12), std::string(12, 'R')) << filterType;
    }
}

TEST(RasterScan, SuppliesAnObjectOnlyWhenTheScanReachesIt)
{
    Stage stage(4, 8);
    stage.Open();
    size_t rowsBefore = 0;
    // The first box ends at y = 3 although its triangle goes up to 5. The scan asks for the object
    // after the five rows above 3, and the part of the triangle in those rows is lost. The second
    // box is right of the picture, so its failing supplier must never be called.
    const NiBox low = {{0, 1, 0}, {4, 3, 0}}, beside = {{10, 0, 0}, {14, 8, 0}};
    stage.Defer(
        [&] {
            rowsBefore = stage.rowsReported.size();
            stage.Add(stage.Rectangle(0, 6, 4, 8)); // too late
            return stage.Add(stage.Polygon({{0, 1, 0}, {0, 5, 0}, {4, 1, 0}}, Stage::Green));
        },
        &low);
    stage.Defer([]() -> NiStatus { return FAILURE; }, &beside);
    ASSERT_EQ(stage.Render(), NI_OK);
    EXPECT_EQ(rowsBefore, 5u);
    EXPECT_EQ(stage.Sketch(), (Rows{"....", "....", "....", "....", "....", "GGG.", "GGGG", "...."}));
    EXPECT_TRUE(Stage::reported.empty());
}

TEST(RasterScan, DrawsASecondTimeOnlyWhatIsNew)
{
    Stage stage(4, 4);
    stage.Open("flags=16");
    stage.AddBounded(stage.Rectangle(1, 2, 3, 3));
    stage.Render();
    EXPECT_EQ(stage.Sketch(), (Rows{"....", ".RR.", "....", "...."}));
    // The first rectangle was used up by the first frame and does not come back, so only the new
    // one shows, in the lowest row.
    stage.Add(stage.Rectangle(-9, -9, 9, 1, 0, Stage::Green));
    ASSERT_EQ(stage.Render(), NI_OK);
    EXPECT_EQ(stage.Sketch(), (Rows{"....", "....", "....", "GGGG"}));
}

TEST(RasterScan, StopsWhenTheApplicationSaysSo)
{
    Stage stage(4, 4, 5);
    stage.Open();
    // Static because outputEnd takes a lambda without captures, and set to 0 since it outlives the
    // test. It ends at 3, one call for each frame, the two that broke off included.
    static int ends;
    ends = 0;
    stage.renderer->outputEnd = [](RasterOutputDesc&) { return ++ends; };
    stage.Add(stage.Rectangle(0, 0, 4, 4));
    stage.stopAtRow = 2;
    EXPECT_EQ(stage.Render(), TERMINATE | RENDER_ERROR | 1);
    EXPECT_EQ(stage.rowsReported, (std::vector{1, 2}));

    stage.stopAtRow = -1;
    // The second frame returns NI_OK although outputEnd gives back 2, so the value from that
    // procedure does not make a finished frame fail.
    ASSERT_EQ(stage.Render(), NI_OK);
    EXPECT_EQ(stage.Sketch(), Rows(4, "....")) << "nothing of the stopped frame is left";

    stage.Defer([]() -> NiStatus { return FAILURE; });
    EXPECT_EQ(stage.Render(), TERMINATE | RENDER_ERROR);
    EXPECT_EQ(ends, 3);
}

TEST(RasterScan, ReportsWhatItCannotDrawAndGoesOn)
{
    const struct {
        const char* what;
        const char* surface;
        std::vector<NiVector> corners;
        NiStatus reported;
        char drawn;
    } cases[] = {
        {"no area", "flat", {{0, 0, 0}, {1, 1, 0}, {2, 2, 0}}, DEGENERATE_GEOMETRY | RENDER_ERROR, 'B'},
        {"no colours at the vertices", "cinterp", {{-9, -9, 0}, {0, 9, 0}, {9, -9, 0}}, INFO_MISSING | ATTR_ERROR, '.'},
        {"a light as surface", "ambient", {{-9, -9, 0}, {0, 9, 0}, {9, -9, 0}}, RETURN_TYPE_MISMATCH | ATTR_ERROR, '.'},
    };
    // Every case runs twice. When the error procedure stops, the row keeps its blue background.
    // When it goes on, the polygon without area leaves blue as well, while the other two are drawn
    // in the white of the error procedure. Either way there is exactly one report.
    for (const auto& c : cases) {
        for (bool stops : {false, true}) {
            Stage stage(2, 2);
            Stage::stopsAtFailure = stops;
            stage.background = Stage::kBlue; // the error procedure draws white
            stage.Open();
            stage.renderer->SetAttributes({&c.surface, 1});
            stage.Add(stage.Polygon(c.corners));
            EXPECT_EQ(bool(stage.Render() & ERROR_CALLBACK_ABORT), stops) << c.what;
            EXPECT_EQ(Stage::reported, std::vector{c.reported}) << c.what;
            EXPECT_EQ(stage.Sketch()[1][0], stops ? 'B' : c.drawn) << c.what;
        }
    }
}

TEST(RasterScan, CullsTheSideThatIsAskedFor)
{
    const struct {
        uint32_t flag;
        const char* surface;
        const char* row;
    } cases[] = {{0, "flat", "RR"},
                 {PRIM_CULL_BACK, "flat", "R."},
                 {PRIM_CULL_FRONT, "flat", ".R"},
                 {0, "flat twosided=0", "R."}};
    for (const auto& c : cases) {
        Stage stage(2, 1);
        stage.Open();
        stage.renderer->SetAttributes({&c.surface, 1});
        // The second rectangle has its x values swapped, from 2 to 1, so it fills the right pixel
        // but turns the other way round. One row thus shows both sides, and twosided=0 has the
        // same effect as culling the back.
        for (const Stage::Ref& each : {stage.Rectangle(0, 0, 1, 1), stage.Rectangle(2, 0, 1, 1)}) {
            each->flags |= c.flag;
            stage.Add(each);
        }
        stage.Render();
        EXPECT_EQ(stage.Sketch(), Rows{c.row}) << c.flag << c.surface;
    }
}

TEST(RasterScan, DrawsAWireframeAsLines)
{
    Stage stage(8, 7);
    stage.Open();
    stage.renderer->SetAttributes(Stage::Descriptors{"ADS type=0 diffC=1,0,0"});
    // The right side at x = 20 is outside the picture, so only three lines are seen. The heights
    // 1.5 and 5.5 fall into the rows y = 1 and y = 5.
    stage.Add(stage.Rectangle(1, 1.5f, 20, 5.5f));
    stage.Render();
    EXPECT_EQ(stage.Sketch(),
              (Rows{"........", ".RRRRRRR", ".R......", ".R......", ".R......", ".RRRRRRR", "........"}));
}

TEST(RasterScan, SurvivesCoordinatesOfAnySize)
{
    constexpr float kOdd[] = {0, 1e-30f, 3, -3, 1e6f, -1e9f, 3e38f, -3e38f, INFINITY, NAN};
    std::minstd_rand random(1);
    const auto odd = [&] { return kOdd[random() % std::size(kOdd)]; };
    // The low three bits choose the filter and the next three the camera, the option and the false
    // box, so 64 scenes go through every combination once.
    for (int scene = 0; scene < 64; ++scene) {
        Stage stage(9, 9, scene % 8 + 1);
        if (scene & 8)
            stage.LookAt({0, 0, -20}, {0, 0, 0});
        stage.Open(scene & 16 ? "flags=16" : "");
        // This box says nothing true about the polygons it is given with, so the renderer may not
        // rely on it to stay within bounds.
        const NiBox lie = {{1, 1, 1}, {2, 2, 2}};
        for (int i = 0; i < 30; ++i) {
            const Stage::Ref polygon = stage.Polygon({{odd(), odd(), odd()}, {odd(), 5, 1}, {2, odd(), odd()}}, i % 4);
            stage.renderer->AddPrimitive(*polygon, scene & 32 ? &lie : nullptr);
        }
        // Only the status is checked, as there is no sensible picture to expect from infinities
        // and NaN.
        EXPECT_EQ(stage.Render(), NI_OK);
    }
}

} // namespace
