/*
 * Shades textures, bumps and environment maps over tiny tables whose texels reveal which one was
 * looked up. Mapping options come from the descriptor, coordinates and directions from the bench's
 * batch. Bumps run before a flat surface and leave their result in the batch's N, R and NdotV,
 * while the others are judged by the returned colour.
 */
#include "Tests/PlugIns/Raster/Shaders/ShadingBench.h"

namespace {

constexpr NiColor kGreen = {0, 1, 0, 1}, kBlue = {0, 0, 1, 1}, kFaintWhite = Grey(1, 0.2f), kClearWhite = Grey(1, 0);

} // namespace

TEST(Texture, MapsItsImageAndBlendsIt)
{
    // The quarters are blue and faint white below, red and green above. A coordinate becomes (uv -
    // offset) / scale, then goes through the matrix: (0.25 + 2) / 4 = 0.5625 lies in the right
    // half, hence green. Mode 2 clamps, mode 3 mirrors u and repeats v, and mode 4 does the
    // reverse: -0.75 mirrors to 0.75, where repeating would give 0.25.
    const struct {
        const char* words;
        NiVector2 uv;
        NiColorSample expected;
    } cases[] = {
        {"", {0.25f, 0.75f}, NiSampleOf(kNiRed)},
        {"mappingMode=2 sampletype=2", {0.25f, 3}, NiSampleOf({0.5f, 0.5f, 0, 1})},
        {"", {1.25f, 0.75f}, NiSampleOf(kClearWhite)},
        {"color=0,0,1", {1.25f, 0.75f}, NiSampleOf(kBlue)},
        {"repeat=1", {1.25f, 0.75f}, NiSampleOf(kNiRed)},
        {"repeat=1 mappingMode=2", {1.25f, 0.75f}, NiSampleOf(kGreen)},
        {"mappingMode=3", {1.25f, 1.75f}, NiSampleOf(kGreen)},
        {"mappingMode=4", {1.25f, -0.75f}, NiSampleOf(kNiRed)},
        {"scale=4,1 offset=-2,0", {0.25f, 0.75f}, NiSampleOf(kGreen)},
        {"matrix=0,1,0,1,0,0", {0.75f, 0.25f}, NiSampleOf(kNiRed)},
        {"matrix=0,1,0,1,0,0 scale=2,1", {0.75f, 0.25f}, NiSampleOf(kBlue)},
        {"color=1,0,0", {0.75f, 0.25f}, NiSampleOf({1, 0.2f, 0.2f, 0.2f})},
        {"color=1,0,0 blend=0", {0.75f, 0.25f}, {kFaintWhite, kNiWhite}},
        {"color=1,0,0 blend=2", {0.75f, 0.25f}, NiSampleOf(kFaintWhite)},
        {"blend=2", {2, 2}, {{}, kNiWhite}},
        {"sampletype=3 repeat=1 blend=2", {0.3f, 0.3f}, NiSampleOf(Grey(127.0f / 255, 0.8f))},
    };
    ShadingBench bench;
    const NiTable* const image = bench.AddQuarters("image");
    // The cases share one table, so a texture has to keep its own sampling options to itself and
    // leave the table's flags and sample type alone.
    const uint32_t flags = image->flags;
    bench.batch.uvExtent[0] = {0, 9};
    for (const auto& c : cases) {
        bench.batch.uv[0] = c.uv;
        const std::string descriptor = std::string("texture name=image sampletype=1 ") + c.words;
        EXPECT_TRUE(Near(bench.Shade({descriptor.c_str()}), c.expected)) << c.words;
        EXPECT_EQ(image->flags, flags) << c.words;
        EXPECT_EQ(image->sampleType, NiSampleType::Table) << c.words;
    }
}

TEST(Texture, TellsASamplerOfItsTablesOwnHowFarASampleReaches)
{
    ShadingBench bench;
    NiTable* const image = bench.AddQuarters("image");
    // Returns the extent it was given as a colour from 0 to 255. The extent is divided by the
    // scale like the coordinates, so 0.2 / 0.5 arrives as 0.4.
    const NiSampler showExtent = [](const NiTable*, const float*, const void* extent, void* out) {
        const auto& [s, t] = *static_cast<const NiVector2*>(extent);
        *static_cast<NiColor*>(out) = {255 * s, 255 * t, 0, 255};
        return NI_OK;
    };
    ASSERT_EQ(NfTableSetSample(image, NiSampleType::User, 0, showExtent), NI_OK);
    bench.batch.uvExtent[0] = {0.5f, 0.2f};
    EXPECT_TRUE(bench.Make({"texture name=image sampletype=0"})->needs & NEED_UV_EXTENT);
    EXPECT_TRUE(Near(bench.Shade({"texture name=image sampletype=0 scale=1,0.5"}), NiSampleOf({0.5f, 0.4f, 0, 1})));
}

TEST(Texture, IsOpaqueWhereItsImageIsAndNothingShowsBesideIt)
{
    ShadingBench bench;
    bench.AddQuarters("image")->Set(NiTable::opaque);
    // Beside the image the texture is opaque only if it repeats or has an opaque colour of its
    // own.
    const std::pair<const char*, bool> cases[] = {{"texture name=image repeat=1", true},
                                                  {"texture name=image color=0,0,0,1", true},
                                                  {"texture name=image", false}};
    for (const auto& [descriptor, isOpaque] : cases)
        EXPECT_EQ(!(bench.Make({descriptor})->needs & PROC_TRANSPARENT), isOpaque) << descriptor;
    bench.batch.uv[0] = {0.75f, 0.25f};
    // The texel's alpha of 0.2 doesn't count once the table is marked opaque.
    EXPECT_TRUE(Near(bench.Shade({"texture name=image repeat=1 sampletype=1 blend=7"}), NiSampleOf(kNiWhite)));
}

TEST(Bumps, TiltOnlyTheirOwnSampleAndTurnItsReflection)
{
    const NiVector left = NiVecUnit({-1, 0, -1}), right = NiVecUnit({1, 0, -1}), up = NiVecUnit({0, 1, -1}),
                   down = NiVecUnit({0, -1, -1});
    const struct {
        const char* bump;
        NiVector2 uv;
        NiVector normal;
    } cases[] = {
        {"grooves", {0.1f, 0.5f}, up},
        {"grooves", {-0.1f, 0.5f}, down},
        {"grooves", {0.5f, 0.1f}, left},
        {"grooves", {0.5f, 0.9f}, right},
        {"grooves D=0.05", {0.5f, 0.9f}, {0, 0, -1}},
        {"bumpmap name=slopes amp=0.5 offset=0.6,0", {0.7f, 0.5f}, up},
        {"bumpmap name=ramp amp=0.5 offset=0.6,0", {0.7f, 0.5f}, down},
    };
    for (const auto& c : cases) {
        ShadingBench bench;
        // A slope of 2 times the amp of 0.5 is 1, which tilts the normal by 45 degrees.
        const NiBumpTexel slope = {2, 0};
        const NiRGB8 darkToLight[] = {{0, 0, 0}, {255, 255, 255}, {0, 0, 0}, {255, 255, 255}};
        bench.AddTable("slopes", "", NiDataType::Bump, 1, 1, &slope);
        bench.AddTable("ramp", "", NiDataType::RGB8, 2, 2, darkToLight);
        // Sample 0 must keep its normal. With offset 0.6 it falls at -0.1, outside the table,
        // while sample 1 falls at 0.1.
        bench.batch.uv[0] = {0.5f, 0.5f};
        bench.batch.uv[1] = c.uv;
        ASSERT_EQ(bench.ShadeBatch(*bench.Make({"flat before@1", c.bump}), 2), NI_OK) << c.bump;
        EXPECT_TRUE(Near(bench.batch.N[0], {0, 0, -1})) << c.bump;
        EXPECT_TRUE(Near(bench.batch.N[1], c.normal)) << c.bump << " at " << c.uv.u;
        // Mirrors the view direction 0,0,1 at the new normal: up, which is 0,0.707,-0.707, gives
        // 0,1,0.
        EXPECT_TRUE(Near(bench.batch.R[1], NiVector{0, 0, 1} - c.normal * (2 * c.normal.z))) << c.bump;
        EXPECT_NEAR(bench.batch.NdotV[1], -c.normal.z, 1e-3) << c.bump;
    }
}

TEST(Environment, LooksUpTheReflectedDirection)
{
    // Red counts the columns in tenths, green the rows.
    std::vector<NiRGB8> texels;
    for (int i = 0; i < 6 * 2; ++i)
        texels.push_back({uint8_t(i % 6 * 25.5), uint8_t(i / 6 * 255), 0});
    // Column and row are those expected in the map; halves are blends of two texels. Without
    // type=1 the six columns are the directions +y, -x, +z, +x, -z and -y, and ties such as 1,1,0
    // go to y or z before x. The slightly overlong y of 1.0001 must not upset the angle. Without a
    // table the colour itself is returned, chosen here to look like column 3, row 1.
    const struct {
        const char* words;
        NiVector R;
        float column, row;
    } cases[] = {
        {"name=map", {0, 0, 1}, 2, 1},
        {"name=map", {1, 1, 0}, 0, 1},
        {"name=map", {-1, 0.5f, 0}, 1, 0.5f},
        {"name=map", {1, 0, 0}, 3, 1},
        {"name=map", {1, 0, -1}, 4, 1},
        {"name=map", {0, -1, 0}, 5, 1},
        {"name=map type=1", {0, 0, -1}, 2.5f, 1},
        {"name=map type=1", {-1, 0, 0}, 4, 1},
        {"name=map type=1 flip=1", {-1, 0, 0}, 1, 1},
        {"name=map type=1 localMap=1", {0, 1.0001f, -0.001f}, 2.5f, 0.5f},
        {"name=row", {1, 0, 0}, 2.5f, 0},
        {"color=0.3,1,0", {1, 0, 0}, 3, 1},
    };
    ShadingBench bench;
    bench.AddTable("map", "", NiDataType::RGB8, 6, 2, texels.data());
    bench.AddTable("row", "", NiDataType::RGB8, 6, 0, texels.data());
    for (const auto& c : cases) {
        bench.batch.R[0] = c.R;
        const std::string descriptor = std::string("environment ") + c.words;
        EXPECT_TRUE(Near(bench.Shade({descriptor.c_str()}), NiSampleOf({c.column / 10, c.row, 0, 1}), 0.01f))
            << c.words << " " << c.R.x << c.R.y << c.R.z;
    }
    EXPECT_EQ(bench.ShadeBatch(*bench.Make({"environment name=map type=3"})), INVALID_PROC_FLAG);

    // The world's z now points the other way: 0,0,1 is looked up as 0,0,-1 in column 4, unless
    // localMap skips the transformation and stays at column 2.
    bench.toWorld[2][2] = -1;
    bench.batch.R[0] = {0, 0, 1};
    EXPECT_NEAR(bench.Shade({"environment name=map"}).color.r, 0.4f, 0.01f);
    EXPECT_NEAR(bench.Shade({"environment name=map localMap=1"}).color.r, 0.2f, 0.01f);
}
