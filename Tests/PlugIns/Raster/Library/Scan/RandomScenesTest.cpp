/*
 * Makes scenes from random numbers, draws each one twice and asks for the same picture and for
 * every memory block back. RandomScene takes all its choices from one generator that starts at the
 * seed: the constructor picks size, camera and window, and Draw picks options, a light and the
 * things to show. A choice that is added, dropped or moved therefore changes all that follow it,
 * and a seed then stands for another scene.
 */
#include "Tests/PlugIns/Raster/Library/Core/ScarceMemory.h"
#include "Tests/PlugIns/Raster/Library/Scan/Stage.h"
#include "Tests/Setting.h"

#include <gtest/gtest.h>

#include <random>

// RASTER_SCENES tells how many scenes are made, and RASTER_FIRST_SCENE the seed of the first.

namespace {

// The numbers after @ are indices into this list: @6 is the texture and @9 the opacity at the end.
// A new surface in between would shift them.
const Stage::Descriptors kSurfaces = {"phong color=0.9,0.2,0.1 ks=0.5",
                                      "flat color=0,1,0,0.3,1,1,1,1",
                                      "phong color=0.1,0.1,0.2 kr=0.8",
                                      "phong color=0.2,0.8,0.2,0.15,1,1,1,1 kt=0.9 ior=0.85",
                                      "metal color=1,0.7,0.2 kr=0.3",
                                      "phong color@6",
                                      "texture name=board mappingMode=2 sampletype=3",
                                      "marble",
                                      "ADS opacBlend=1 opacValue@9",
                                      "opacity name=board"};

constexpr const char* kLights[] = {"infinite direction=-1,2,-0.7 sMapName=a", "local position=0,50,0",
                                   "spot position=0,200,0 direction=0,-1,0 sMapName=b",
                                   "sphere position=50,50,-50 radius=20 minsamples=1 maxsamples=3"};

// Its things lie on a coarse lattice, so that they share planes, edges and corners, or have no area at all.
class RandomScene {
public:
    explicit RandomScene(uint32_t seed) : random(seed), stage(1 + Below(40), 1 + Below(30), 1 + Below(8))
    {
        // Three scenes in four get a camera of their own. The 1 in x keeps the eye from falling on
        // the target, because no two lattice coordinates differ by exactly 1.
        if (Below(4) > 0)
            stage.LookAt(Point() + NiVector{1, 0, Pick({-1, -300, -300, -20000})}, Point(), Pick({1, 40, 40, 170}));
        stage.camera.hither = Pick({0.01, 10, 200});
        stage.camera.yon = Pick({400, 4000, 100000});
        stage.output.rayFilterType = int16_t(1 + Below(3));
        stage.output.flags = Below(4) == 0 ? OUTPUT_ODD_FIELD : 0;
        // The corner is drawn from the largest possible picture, so small pictures are cropped
        // less often. The size is limited to what is left: with width 20 and x = 15 it is 1 to 5.
        if (const int x = Below(40), y = Below(30); x < stage.output.width && y < stage.output.height)
            stage.Crop(x, y, 1 + Below(stage.output.width - x), 1 + Below(stage.output.height - y));
    }

    std::vector<NiPixel> Draw()
    {
        constexpr int kOptions[] = {0, 1, 4, 16, 24, 28, 56, 88};
        const int options = kOptions[Below(std::size(kOptions))];
        const std::string light = std::string(kLights[Below(std::size(kLights))]) +
                                  (options & OPTION_SHADOW_MAPS ? " flags=10 xRes=16 yRes=16" : " flags=32");
        stage.AddChessboard("board", 8, 4);
        // The depth pass goes first so that the map is there for the picture. Each pass draws its
        // own things from the generator, so the map shows other things than the picture does.
        if (options & OPTION_SHADOW_MAPS)
            Pass(0, light, NiRendererKind::Depth);
        Pass(options, light, NiRendererKind::Scanline);
        return stage.pixels;
    }

private:
    // The limit must be at least 1, since the remainder by 0 is undefined.
    int Below(size_t limit) { return int(random() % limit); }
    float Pick(std::initializer_list<float> choices) { return choices.begin()[Below(choices.size())]; }
    // Mostly a multiple of 25 from -75 to 75. One time in 40 the step is 0.001 or 4000 instead,
    // which gives almost equal points or far ones.
    float Coordinate() { return float(Below(7) - 3) * (Below(40) > 0 ? 25 : Pick({0.001, 4000})); }
    NiVector Point() { return {Coordinate(), Coordinate(), Coordinate()}; }

    void Pass(int options, const std::string& light, NiRendererKind kind)
    {
        if (stage.Open(("rayTreeDepth=2 flags=" + std::to_string(options)).c_str(), kind))
            return;
        stage.renderer->SetAttributes(kSurfaces);
        stage.renderer->SetLights(Stage::Descriptors{"ambient", light.c_str()});
        for (int count = Below(12); count > 0; --count)
            AddSomething(2);
        // A picture has at most 30 rows, so most frames reach their end and only a small number
        // stops the rest.
        stage.stopAtRow = Below(100);
        stage.Render();
    }

    void AddSomething(int levels)
    {
        // With no levels left only the first two cases remain, neither of which calls this method
        // again, and so the nesting ends.
        switch (Below(levels > 0 ? 5 : 2)) {
        case 0:
            stage.Add(Primitive(levels));
            break;
        case 1:
        case 2:
            stage.AddBounded(Primitive(levels));
            break;
        case 3:
            // This runs during Render and takes its numbers from the generator then. The picture
            // can repeat only if the renderer asks for deferred things in the same order each
            // time.
            stage.Defer([this, levels] { return AddSomething(levels - 1), NI_OK; });
            break;
        default:
            stage.renderer->PushState();
            stage.renderer->SetTransform(Transform());
            AddSomething(levels - 1);
            stage.renderer->PopState();
        }
    }

    NiMatrix Transform()
    {
        NiMatrix matrix;
        for (int row = 0; row < 3; ++row) {
            // One entry of each row is replaced, and it may become 0, so a transform can flatten
            // or mirror what it is applied to.
            matrix[row][Below(3)] = Pick({-1, 0, 0.5, 2});
            matrix[3][row] = Coordinate();
        }
        return matrix;
    }

    Stage::Ref Primitive(int levels)
    {
        // One more than the last index is possible, so some things name a surface that is not in
        // the list.
        const auto attribute = uint16_t(Below(kSurfaces.size() + 1));
        const NiVector a = Point(), b = Point();
        // At level 0 there are no containers. From level 2 they can nest twice, which makes up to
        // nine simple things.
        switch (Below(levels > 0 ? 6 : 5)) {
        case 0:
            return stage.Sphere(a, b.x, attribute, Below(6));
        case 1:
            return stage.Mesh(a.x, a.y, b.x, 1 + Below(3), attribute);
        case 2:
            return stage.Rectangle(a.x, a.y, b.x, b.y, Pick({0, 25}), attribute);
        case 3:
        case 4:
            return Polygon(attribute);
        default:
            return stage.Container(Below(2) ? CLASS_GRID : CLASS_LIST,
                                   {Primitive(levels - 1), Primitive(levels - 1), Primitive(levels - 1)});
        }
    }

    Stage::Ref Polygon(uint16_t attribute)
    {
        constexpr int kSize = 8;
        // Three to five vertices of eight floats: position, normal and texture place. With more
        // than three, the corners need not lie in one plane.
        std::vector<float> vertices(kSize * (3 + Below(3)));
        std::ranges::generate(vertices, [this] { return Coordinate(); });
        const Stage::Ref polygon = stage.Polygon(vertices, kSize, LAYOUT_NORMAL | LAYOUT_UV, attribute);
        constexpr uint32_t kFlags[] = {0, 0, 0, 0, PRIM_OVERLAY, PRIM_HOLE, PRIM_CULL_BACK, PRIM_CASTS_NO_SHADOW};
        if (polygon)
            polygon->flags |= kFlags[Below(std::size(kFlags))];
        return polygon;
    }

    // This must stay above stage: members are initialised in the order of their declaration, and
    // the size of the stage is already drawn from it.
    std::mt19937 random;
    Stage stage;
};

TEST(RandomScenes, EndWithEveryBlockBackAndRepeatTheirPictures)
{
    const uint32_t first = Setting("RASTER_FIRST_SCENE", 1), count = Setting("RASTER_SCENES", 300);
    uint32_t shown = 0;
    // Ends at the first seed that fails. The message names it, and RASTER_FIRST_SCENE can start
    // from there.
    for (uint32_t seed = first; seed < first + count && !HasFailure(); ++seed) {
        const ScarceMemory memory;
        const std::vector<NiPixel> picture = RandomScene(seed).Draw();
        EXPECT_EQ(RandomScene(seed).Draw(), picture) << seed;
        EXPECT_EQ(memory.BlocksOut(), 0) << seed;
        // Counts the pictures in which at least one pixel is not white. The check after the loop
        // asks for a quarter, 75 of 300, so that the test cannot pass on blank pictures alone.
        shown += std::ranges::count(picture, Stage::kWhite) < std::ssize(picture);
    }
    EXPECT_GE(shown, count / 4);
}

} // namespace
