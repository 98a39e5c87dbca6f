#include "App/Art/Paths/ArtPath.h"
#include "App/Render/ShapePaths.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/Scene/Surfaces/Surface3D.h"
#include "Tests/App/Render/Studio.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"

#include <algorithm>
#include <gtest/gtest.h>

// In pictures, lines are whole however thin they are.

namespace {

const ColorValue kYellow = ColorValue::Process(0, 0, 1, 0), kBlack = ColorValue::Gray(0);

// Where paper and fill touch, no line lies between them.
int CountGaps(PngImage picture, uint32_t fill)
{
    int gaps = 0;
    for (int y = 1; y < picture.height; y++)
        for (int x = 1; x < picture.width; x++)
            for (const uint32_t beside : {picture.At(x - 1, y), picture.At(x, y - 1)})
                gaps +=
                    (picture.At(x, y) == fill && beside == kPaper) || (picture.At(x, y) == kPaper && beside == fill);
    return gaps;
}

int CountColumnsWith(bool (*isInk)(uint32_t color), PngImage picture)
{
    int columns = 0;
    for (int x = 0; x < picture.width; x++) {
        bool hasInk = false;
        for (int y = 0; y < picture.height; y++)
            hasInk |= isInk(picture.At(x, y));
        columns += hasInk;
    }
    return columns;
}

bool IsBlack(uint32_t color)
{
    return color == 0;
}

bool IsBluish(uint32_t color)
{
    return (color & 0xFF) > (color >> 16) + 10;
}

} // namespace

TEST(ThinLines, OutlineEverySolidWithoutGaps)
{
    constexpr int kMostGaps = 5; // a pixel now and then, at a sharp corner
    const struct {
        const char* what;
        GObject* (*newSolid)();
    } solids[] = {
        {"box", [] { return NewBox(); }},
        {"ball", [] { return NewSphere(); }},
        {"cone", [] { return NewCone(); }},
        {"cylinder", [] { return NewCylinder(); }},
        {"letter", [] { return NewExtrudedLetter('B'); }},
        {"bevelled letter", [] { return NewBevelledLetter('A'); }},
    };
    for (const auto& solid : solids)
        for (const float lens : {0.0f, 57.0f})
            for (const float width : {0.25f, 1.0f, 2.0f}) {
                Studio studio(lens, lens / 2, lens / 3);
                studio.Add(solid.newSolid(), studio.Paint(kYellow, kShadeFlat, kBlack, width),
                           Placement({}, {0.3f, 0.4f, 0}));
                ASSERT_TRUE(studio.Render());
                for (const float scale : {0.5f, 1.0f, 2.0f})
                    EXPECT_LE(CountGaps(studio.Picture(130, scale), ShownColor(kYellow)), kMostGaps)
                        << solid.what << " through " << lens << ", " << width << " wide at " << scale;
            }
}

TEST(ThinLines, ABallsOutlineIsAsWideOnBothSides)
{
    Studio studio;
    studio.Add(NewSphere({}, 50), studio.Paint(kYellow, kShadeFlat, kBlack, 8));
    ASSERT_TRUE(studio.Render());
    for (const float x : {-46.5f, 46.5f})
        EXPECT_EQ(studio.ColorAt(x, 0), 0u) << x;
}

TEST(ThinLines, OfPlacedArtGoOnWhereASolidPassesThroughIt)
{
    for (const float y : {0.1f, 0.3f, 0.6f, 0.9f}) {
        Studio studio;
        studio.AddPlacedArt(studio.Painted(MakeRectanglePath({-50, y, 50, y + 0.2f}), studio.Paint(kBlack)));
        ASSERT_TRUE(studio.Render());
        EXPECT_NEAR(CountColumnsWith(IsBlack, studio.Picture(60)), 100, 1) << y;

        studio.Add(NewBox({}, {20, 60, 60}), studio.Paint(kYellow), Placement({0, 45, 0}));
        ASSERT_TRUE(studio.Render());
        constexpr int kBehindTheBox = 42;
        EXPECT_NEAR(CountColumnsWith(IsBlack, studio.Picture(60)), 100 - kBehindTheBox, 2) << y;
    }
}

TEST(ThinLines, UnderASolidAreWholeWhereItIsSunkByLess)
{
    const auto countInk = [](bool isFilled, bool isFirst, float lens, float depth) {
        Studio studio(lens, -58, 40);
        const auto addBox = [&] {
            studio.Add(NewBox({0, 30 - depth, 0}, {60, 60, 40}),
                       studio.Paint(isFilled ? kYellow : ColorValue(), kShadeFlat, kBlack, 1));
        };
        if (isFirst)
            addBox();
        studio.Add(NewBox({0, -5, 0}, {160, 10, 60}), studio.Paint(ColorValue::Process(1, 0, 0, 0)));
        if (!isFirst)
            addBox();
        EXPECT_TRUE(studio.Render());
        const PngImage picture = studio.Picture(130);
        return std::ranges::count(picture.pixels, 0u);
    };
    for (const bool isFilled : {false, true})
        for (const bool isFirst : {false, true})
            for (const float lens : {0.0f, 57.0f})
                for (const float depth : {0.1f, 0.25f, 0.4f})
                    EXPECT_NEAR(countInk(isFilled, isFirst, lens, depth), countInk(isFilled, isFirst, lens, 0), 6)
                        << depth << " through " << lens << (isFilled ? ", filled" : "") << (isFirst ? ", first" : "");
}

TEST(ThinLines, OfLabelsAreWholeOnWhatIsLit)
{
    for (const int32_t shader : {kShadeFlat, kShadeDiffuse}) {
        Studio studio;
        GObject& can = studio.Add(NewCylinder({}, 50, 100), studio.Paint(ColorValue::Gray(1), shader));
        Surface3D& side = **std::ranges::max_element(can.surfaces, {}, [](const Surface3D* surface) {
            return surface->GetBounds().max.y - surface->GetBounds().min.y;
        });
        const Point2D extent = side.GetMapExtent();
        const float middle = extent.y / 2;
        side.AddArtB(studio.Painted(MakeRectanglePath({0, middle, extent.x, middle + extent.y / 400}),
                                    studio.Paint(ColorValue::Process(1, 1, 0, 0))),
                     0);
        ASSERT_TRUE(studio.Render());
        EXPECT_GE(CountColumnsWith(IsBluish, studio.Picture(60)), 98) << shader;
    }
}
