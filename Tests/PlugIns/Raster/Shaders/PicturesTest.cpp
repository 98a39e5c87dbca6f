/*
 * Renders whole scenes and checks them by the colour of a few pixels. The fixture's Render makes a
 * renderer, lets a scene function fill it, and collects the finished rows in pixels. At then
 * projects a point of the world with the same camera and width and reads the pixel there, so it is
 * of use only after a Render and before the camera changes. Save writes the same pixels to a file
 * when pictures are wanted.
 */
#include "PlugIns/Raster/Library/Geometry/Polygon.h"
#include "PlugIns/Raster/Library/Geometry/Sphere.h"
#include "PlugIns/Raster/Shaders/Surfaces/UserProc.h"
#include "Tests/Graphics/Raster/PngWriter.h"
#include "Tests/PlugIns/Raster/Shaders/ShadingBench.h"

#include <functional>

// Whole renders. PICTURES names a folder for them, and makes them large enough to look at.

namespace {

constexpr NiPixel kBackground = {40, 50, 70, 255};
const bool kSavesPictures = !PictureFile("any").empty();

struct Pictures : testing::Test, ShadingBench {
    using Scene = std::function<void(NiRenderer&)>;

    Pictures()
    {
        constexpr int kWidth = 96, kHeight = 48;
        std::vector<NiRGBA8> chart; // a chequerboard, redder to the right and greener to the top
        for (int i = 0; i < kWidth * kHeight; ++i) {
            // dim alternates between 1 and 2 from one square of 8 pixels to the next, so every
            // other square has half the brightness. The channels stay within a byte: red ends at
            // 60 + 2 * 95 = 250 and green at 250 - 4 * 47 = 62.
            const int x = i % kWidth, y = i / kWidth, dim = 1 + (x / 8 + y / 8) % 2;
            chart.push_back({uint8_t((60 + 2 * x) / dim), uint8_t((250 - 4 * y) / dim), uint8_t(160 / dim), 255});
        }
        const uint8_t rings[] = {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 255, 255, 60, 60, 255};
        AddTable("chart", "", NiDataType::RGBA8, kWidth, kHeight, chart.data());
        AddTable("chart", nullptr, NiDataType::RGBA8, kWidth, kHeight, chart.data());
        AddTable("rings", nullptr, NiDataType::Byte, std::size(rings), 0, rings);
        camera.hither = 100;
        camera.yon = 10000;
    }

    // Renders one square picture, side pixels wide. scene runs after the callbacks are set and
    // before NfRender. A failed ASSERT leaves only this method, and as pixels was cleared by then,
    // nothing from an earlier picture can be mistaken for the new one.
    void Render(NiRendererKind kind, int side, const char* options, const Scene& scene)
    {
        // A single row serves as the buffer for the whole picture, with each row copied out as
        // soon as it is reported. It begins as background, because the renderer draws over what it
        // finds there.
        std::vector<NiPixel> row(side, kBackground);
        NiPixel* rowInHand = row.data();
        RasterOutputDesc output = {.width = int16_t(side),
                                   .height = int16_t(side),
                                   .filterType = 2,
                                   .flags = OUTPUT_REPORT_EVERY_ROW,
                                   .rows = &rowInHand,
                                   .appData = this};
        pixels.clear();
        width = side;
        NiRef<NiRenderer> made;
        ASSERT_EQ(NfRenderNew(*context, kind, made, nullptr, &output, &camera, Environment().tableCache, options),
                  NI_OK);
        // The callback captures nothing and finds the fixture through appData. It packs each pixel
        // as 0xRRGGBB and returns 0 to let the render go on.
        NfSetProgressCallbacks(
            *made, nullptr,
            [](RasterOutputDesc& done, int32_t, int32_t) {
                if (!done.rows) // those of a depth map
                    return 0;
                for (NiPixel& pixel : std::span(*done.rows, done.width)) {
                    static_cast<Pictures*>(done.appData)->pixels.push_back(pixel.r << 16 | pixel.g << 8 | pixel.b);
                    // The next row uses the same buffer, so without this the pixels of this row
                    // would show through wherever nothing is drawn.
                    pixel = kBackground;
                }
                return 0;
            },
            nullptr);
        scene(*made);
        EXPECT_EQ(NfRender(*made), NI_OK);
        EXPECT_EQ(reported, std::vector<NiStatus>{});
    }

    void Save(const std::string& name)
    {
        PngImage image(width, width);
        image.pixels = pixels;
        // The first operand is true when no pictures are wanted, and then WritePng is not called.
        EXPECT_TRUE(!kSavesPictures || WritePng(PictureFile(name), image));
    }

    // Where the camera sees a point of the world.
    NiColor At(const NiVector& point) const
    {
        // Repeats the camera's own steps: view matrix, window for a picture of this size, then
        // projection.
        NiMatrix view;
        NiViewBox window;
        NiCameraViewMatrix(camera, view);
        NiViewPortSetup(window, {.width = int16_t(width), .height = int16_t(width)}, camera);
        const NiVector seen = window.Project(NiXformPoint(view, point));
        // Rows are stored from the top while the projected y grows upwards, hence the subtraction
        // from width. The point must lie within the picture, as an x beyond the right edge would
        // read from the next row.
        const uint32_t pixel = pixels.at(size_t(float(width) - seen.y) * width + size_t(seen.x));
        return NiColor{float(pixel >> 16), float(pixel >> 8 & 255), float(pixel & 255), 255} * kNiPerByte;
    }

    // values holds the corners one after another, and the floats per corner follow from its size:
    // 12 values for 4 corners make 3 each, a bare point. attribute is the place of the surface in
    // the current state's list. Callers pass vectors that are gone by the time NfRender runs, so
    // the polygon cannot lean on them later.
    void AddPolygon(NiRenderer& to, const std::vector<float>& values, size_t corners, uint16_t layout,
                    uint16_t attribute = 0)
    {
        const NiVertexArray vertices = {values.data(), corners, int(values.size() / corners), layout};
        const NiBox bound = vertices.Box();
        NiRef<NiPrimitive> polygon;
        ASSERT_EQ(NiMakePolygon(*context, vertices, attribute, polygon), NI_OK);
        ASSERT_EQ(to.AddPrimitive(*polygon, &bound), NI_OK);
    }

    // Of facets whose vertices carry all that a procedure can ask for.
    void AddFacetedBall(NiRenderer& to, const NiVector& center, float radius, int bands)
    {
        // The values of each corner have to match these flags. There are 28 floats per corner, so
        // a facet of four hands over 112 and AddPolygon divides them back into 28.
        constexpr uint16_t kAll =
            LAYOUT_NORMAL | LAYOUT_UV | LAYOUT_OBJECT_POINT | LAYOUT_TANGENTS | LAYOUT_VERTEX_COLOR;
        for (int facet = 0; facet < bands * bands; ++facet) {
            std::vector<float> values;
            for (const auto& [right, up] : {std::pair{0, 0}, {0, 1}, {1, 1}, {1, 0}}) {
                const float u = float(facet % bands + right) / float(bands),
                            v = float(facet / bands + up) / float(bands);
                // u covers the half turn from -90 to 90 degrees, so there is only the half that
                // faces a camera at negative z. v stops at 89 degrees on either side, which keeps
                // the facets next to a pole from shrinking to triangles.
                const float around = float(NiRadians(180 * u - 90)), above = float(NiRadians(178 * v - 89));
                const NiVector n = {std::sin(around) * std::cos(above), std::sin(above),
                                    -std::cos(around) * std::cos(above)};
                // du points along growing u and dv along growing v; at the middle of the ball they
                // are (1, 0, 0) and (0, 1, 0). The normal, being the unit ball's own point, goes
                // in a second time as the object point, so patterns do not depend on where the
                // ball stands.
                const NiVector p = center + n * radius, du = {std::cos(around), 0, std::sin(around)},
                               dv = NiVecCross(du, n);
                values.insert(values.end(),
                              {p.x,  p.y,  p.z,  n.x, n.y, n.z,   u, v, n.x, n.y,   n.z,  du.x, du.y, du.z,
                               dv.x, dv.y, dv.z, u,   v,   1 - u, 1, v, u,   1 - v, 0.9f, 1,    1,    1});
            }
            AddPolygon(to, values, 4, kAll);
        }
    }

    // A floor and a wall, a ball above the middle and a pane of green glass beside it.
    void Furnish(NiRenderer& to, const char* light)
    {
        ASSERT_EQ(to.SetLights(Descriptors{"ambient color=0.2,0.2,0.2", light}), NI_OK);
        // The polygons and the ball below name these by their place: 0 for floor and wall, 1 for
        // the ball, 2 for the pane, whose alpha of 0.3 lets light through.
        ASSERT_EQ(to.SetAttributes(Descriptors{"diffuse color=1,1,1 ka=1 kd=0.8",
                                               "phong color=1,0.6,0.2 ka=1 kd=0.8 kr=0.3", "flat color=0.2,1,0.2,0.3"}),
                  NI_OK);
        AddPolygon(to, {-800, 0, -800, -800, 0, 800, 800, 0, 800, 800, 0, -800}, 4, 0);
        AddPolygon(to, {-800, 0, 800, -800, 900, 800, 800, 900, 800, 800, 0, 800}, 4, 0);
        AddPolygon(to, {250, 200, -300, 250, 200, -100, 450, 200, -100, 450, 200, -300}, 4, 0, 2);
        NiRef<NiPrimitive> ball;
        ASSERT_EQ(NiPrimitiveMake(*context, CLASS_SPHERE, ball), NI_OK);
        ball->DataAs<NiSphereData>() = {
            .center = {0, 350, 0}, .radius = 120, .attribute = 1, .layout = LAYOUT_NORMAL, .resolution = 16};
        ball->objectId = 1;
        // The centre plus and minus the radius, so 350 - 120 = 230 to 470 in height. It has to be
        // changed along with the ball.
        const NiBox bound = {{-120, 230, -120}, {120, 470, 120}};
        ASSERT_EQ(to.AddPrimitive(*ball, &bound), NI_OK);
    }

    NiCamera camera;
    std::vector<uint32_t> pixels;
    int width = 0;
};

} // namespace

TEST_F(Pictures, EverySurfaceAndTextureMakesABallOfItsOwn)
{
    constexpr const char* kChart = "texture name=chart mappingMode=2 sampletype=2";
    // Each entry is the whole attribute list of one ball. Its first descriptor is the surface, and
    // the others are there to be called by number.
    const Descriptors balls[] = {
        {"phong ks=0.6"},
        {"metal color=1,0.7,0.2 sp=0.02 ks=0.9"},
        {"ADS ambColor=0,0,0.3 diffColor=0,0.3,0.9"},
        {"diffuse kd=0.7"},
        {"flat color=0,0.6,0"},
        {"cinterp"},
        {"trueGouraudR"},
        {"trueGouraudRT"},
        {"trueFlat"},
        {"errorShader"},
        {"flat userDef@1", "userDef name=stripes"},
        {"ramp slot=1 ramp=40,160"},
        {"bvec xyz=2"},
        {"phong kd=0.7 color@1", "wood"},
        {"phong kd=0.7 color@1", "marble scale=4,4,4"},
        {"phong kd=0.7 color@1", "granite"},
        {"phong before@1", "grooves scale=0.2,0.2 D=0.15"},
        {"phong before@1", "bumpmap name=chart amp=0.05"},
        {"phong kd=0.7 color@1", kChart},
        {"texture name=chart mappingMode=5 scale=0.3,0.3 sampletype=3"},
        {"environment name=chart type=1"},
        {"metal color=1,1,1 ka=0 ks=1 envColor@1", "environment name=chart"},
        {"ADS opacBlend=1 opacValue@1", "opacity name=chart"},
        {"lirp shader0@1 shader1@2 blend@3", "flat color=0,0,1", "flat color=1,1,0", "opacity name=chart"},
        {"select shader0@1 shader1@2 select@3", "wood", "granite", "ramp ramp=100,150"},
        {"overlay background@1 foreground@2", "phong", "texture name=chart scale=0.4,0.4 offset=0.3,0.3"},
        {"inset inside@1 outside@2 minUV=0.35,0.35 maxUV=0.65,0.65 blendRegionSize=0.05 degrees=30 origin=0.5,0.5",
         "marble scale=4,4,4", "phong"},
        {"phong after@1", "fog nearDist=2900 farDist=3000"},
    };
    // Six balls to a row, 220 apart: ball 7 is in column 1 of row 1, at x = 220 - 550 = -330 and y
    // = 440 - 220 = 220.
    const auto centerOf = [](size_t i) { return NiVector{float(i % 6) * 220 - 550, 440 - float(i / 6) * 220, 0}; };
    camera.eye = {0, 0, -3000};
    camera.viewAngle = 25.5f;
    NiUserProc stripes = {.name = "stripes", .flags = USER_COLOR | USER_UV};
    stripes.shade = [](void*, NiUserSample* sample) {
        // Stripes across v: at 0.5 the product is 4.5, cut to 4, which gives 0, and at 0.6 it is
        // 5.4, cut to 5, which gives 1. The mask tells the renderer that only the colour was set.
        sample->color.color.g = float(int(sample->uv.v * 9) % 2);
        sample->mask = USER_COLOR;
        return NI_OK;
    };
    NfSetUserProcs(context.get(), &stripes);
    Render(NiRendererKind::Scanline, kSavesPictures ? 1200 : 180, "", [&](NiRenderer& to) {
        to.SetLights(Descriptors{"ambient", "infinite direction=-1,1,-1.5"});
        for (size_t i = 0; i < std::size(balls); ++i) {
            // Every ball gets a state of its own, so attribute 0 means the first descriptor of its
            // own list, and the pop keeps that list from the next ball.
            to.PushState();
            to.SetAttributes(balls[i]);
            AddFacetedBall(to, centerOf(i), 100, kSavesPictures ? 32 : 8);
            to.PopState();
        }
    });
    Save("surfaces");

    // The point (0, 110, 0) lies in the gap between four balls, 155 from each centre and so
    // outside their radius of 100.
    std::vector<std::array<NiColor, 2>> looks = {{At({0, 110, 0}), At({0, 110, 0})}}; // the background
    for (size_t i = 0; i < std::size(balls); ++i) {
        // Two pixels stand for each ball, one near its middle and one towards its lower right. Two
        // balls may share one of the colours but not both, and a ball that was not drawn would
        // match the background pair and fail.
        const std::array look = {At(centerOf(i) + NiVector{-15, 15, -100}), At(centerOf(i) + NiVector{50, -40, -80})};
        EXPECT_EQ(std::ranges::count(looks, look), 0) << balls[i][0];
        looks.push_back(look);
    }
}

TEST_F(Pictures, EveryLightFallsIntoARoomAndThrowsItsShadows)
{
    // These pieces are joined to other parameters, so the spaces at their ends are needed to keep
    // the words apart.
    const std::string above = " position=0,850,0 direction=0,-1,0 ";
    const std::string faces = " sMapName0=a sMapName1=b sMapName2=c sMapName3=d sMapName4=e sMapName5=f";
    enum Shadows { kNone, kByRays, kByMaps };
    const struct {
        const char* name;
        std::string light;
        Shadows shadows;
    } rooms[] = {
        {"infinite-rays", "infinite direction=0,1,-0.1", kByRays},
        {"infinite-map", "infinite direction=0,1,-0.1 sMapName=sun", kByMaps},
        {"local-rays", "local falloff=0.5,0.0006,0" + above, kByRays},
        {"local-maps", "local" + above + faces, kByMaps},
        {"spot-rays", "spot inner=60 outer=90" + above, kByRays},
        {"spot-map", "spot inner=60 outer=90 sMapName=spot" + above, kByMaps},
        {"sphere", "sphere minsamples=8" + above, kByRays},
        {"directed", "directed tableName=rings" + above, kNone},
        {"slide", "slide name=chart up=0,0,1 dist=50" + above, kNone},
    };
    camera.eye = {-900, 1200, -2300};
    // aim is a direction, not a point, which is why the eye is subtracted from the target.
    camera.aim = NiVector{0, 200, 0} - camera.eye;
    camera.viewAngle = 45;
    for (const auto& room : rooms) {
        SCOPED_TRACE(room.name);
        const std::string light = room.light + (room.shadows == kByMaps ? " flags=10" : " flags=32");
        const Scene scene = [&](NiRenderer& to) { Furnish(to, light.c_str()); };
        // The maps have to exist before the scanline render looks them up by the names in the
        // light, so the same scene goes through the depth renderer first. That pass adds no
        // pixels, and the next Render sets width anew, so At reads the scanline picture.
        if (room.shadows == kByMaps)
            Render(NiRendererKind::Depth, 80, "", scene);
        Render(NiRendererKind::Scanline, kSavesPictures ? 400 : 80, room.shadows == kByMaps ? "flags=1" : "flags=24",
               scene);
        Save(std::string("room-") + room.name);

        // The first point is straight below the ball, the second has nothing above it. Light from
        // above reaches the third through the pane: from (0, 850, 0) the ray crosses the height
        // 200 at about x = 306, z = -176. The camera's line to that point passes beside the pane,
        // at x = 183, so the pixel shows the floor and not the glass.
        const NiColor underBall = At({0, 0, 0}), inTheOpen = At({-300, 0, -200}), underGlass = At({400, 0, -230});
        EXPECT_GT(inTheOpen.g, 0.25f);
        // In full shadow only the ambient light of 0.2 is left on the white floor. Rooms without
        // shadows must be brighter there, so Near has to fail for them.
        EXPECT_EQ(bool(Near(underBall, Grey(0.2f), 0.01f)), room.shadows != kNone);
        // The tint of the glass is asked for only where shadows come from rays.
        EXPECT_TRUE(room.shadows != kByRays || underGlass.g > underGlass.r + 0.1f);
    }
}
