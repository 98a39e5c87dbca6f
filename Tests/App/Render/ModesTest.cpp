/*
 * Renders solids made of polygons, regions or patch meshes and judges the pictures mostly by
 * counting pixels of each ink. The fill, the stroke and the mapped art get three different inks,
 * so one picture tells which of them was drawn. One test hands its flags straight to the renderer
 * through RenderWith, while the others go through the studio's usual Render. Comparisons are made
 * between two renders with the same camera, where only a neighbour or a preference differs.
 */
#include "App/Art/Groups/ArtComplex.h"
#include "App/Art/Paint/Pattern.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Render/GScnRndr.h"
#include "App/Render/RenderFlags.h"
#include "App/Render/Shading/ShadeContext.h"
#include "App/Render/ShapePaths.h"
#include "App/Scene/Surfaces/Surface3D.h"
#include "App/System/Failure.h"
#include "Tests/App/Render/Studio.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"

#include <gtest/gtest.h>

namespace {

// Each ink mainly takes away one of blue, green and red, in this order, and CountInk depends on
// that to tell them apart.
const ColorValue kYellow = ColorValue::Process(0, 0, 1, 0);
const ColorValue kMagenta = ColorValue::Process(0, 1, 0, 0);
const ColorValue kCyan = ColorValue::Process(1, 0, 0, 0);
constexpr float kReach = 90;

GObject* NewSolidOf(int type)
{
    // Any type other than these two gives the letter.
    if (type == kTypePolygon3D)
        return NewBox();
    if (type == kTypePatMesh)
        return NewSphere({}, 60);
    GObject* const letter = NewExtrudedLetter('B');
    letter->Translate({-40, -50, 0}, false);
    return letter;
}

// Yellow with a cyan stroke, and magenta dots on the surfaces of that type.
struct DottedSolid : Studio {
    DottedSolid(int type, const ColorValue& fill) : Studio(57, 25, 20)
    {
        const int32_t ink = Paint(kMagenta);
        for (Surface3D* surface : Add(NewSolidOf(type), Paint(fill, kShadeDiffuse, kCyan, 3)).surfaces) {
            // Four dots in a row over the middle half of the height. For a map of 100 by 40 a
            // quarter is 25 by 10, and column 2 covers x 50 to 70 and y 10 to 30.
            const Point2D quarter = surface->GetMapExtent() * 0.25;
            // Without an offset and at scale 1, the dots can be laid out directly in units of the
            // map.
            surface->SetMapOffset({});
            surface->SetMapScale({1, 1});
            for (const float column : {0.0f, 1.0f, 2.0f, 3.0f}) {
                const Rect2D dot(column * quarter.x, quarter.y, (column + 0.8f) * quarter.x, 3 * quarter.y);
                // A solid may have surfaces of other types as well. They stay bare, so that
                // magenta in the picture proves that the type under test shows its art.
                if (surface->GetType() == type)
                    surface->AddArtB(Painted(MakeEllipsePath(dot), ink), 0);
            }
        }
    }

    // The program's own preview uses flags that the driver never chooses.
    bool RenderWith(uint32_t flags)
    {
        // The renderer gets a copy of the scene's table for the art it makes, while the shading
        // reads the original. The art's attribute indices are therefore looked up in this copy.
        attributes.reset(scene.attributeTable->Clone());
        DefaultBlendSteps = preferences.blendSteps;
        // Declared outside the trap, so that the list is still at hand after the call returns.
        ArtList* made = nullptr;
        const int failure = FailureTrap::Run([&] {
            ShadeContext shading;
            shading.SetupLights(*scene.lights, nullptr);
            shading.SetAttrList(scene.attributeTable.get(), false);
            GScnRndr(scene, camera, flags, shading, *(made = new ArtList), *attributes);
            if (preferences.prefKeepCurvesRaw)
                made->ExpandGroups();
        });
        // After a failure there is no art at all, not even a partial list, so callers must check
        // the result before they ask for a picture.
        art.reset(failure ? nullptr : made);
        return !failure;
    }
};

// Of a picture, the pixels that lack one of red, green and blue more than the other two: those of one ink.
int CountInk(const PngImage& picture, int shift)
{
    return static_cast<int>(std::ranges::count_if(picture.pixels, [shift](uint32_t pixel) {
        // The remainder by 24 wraps round the three channels: for shift 16 the other two are at 0
        // and 8.
        const auto level = [pixel](int at) { return pixel >> at % 24 & 0xFF; };
        // Greys never count, as their levels are equal. The pixel 0xF0E010 counts for shift 0,
        // since 16 + 20 is below 224, but not for shift 8, where 224 + 20 is far above 16.
        return level(shift) + 20 < std::min(level(shift + 8), level(shift + 16));
    }));
}

} // namespace

TEST(RenderModes, EveryKindOfSurfaceShowsItsFillStrokeAndArt)
{
    constexpr uint32_t kShaded = kRenderShade | kRenderPreview;
    const struct {
        const char* name;
        uint32_t flags;
        bool isCutToFaces;
    } modes[] = {
        {"Shaded", kShaded | kRenderCullBack, false},
        {"ShadedArt", kShaded | kRenderDropListB, false},
        {"Draft", kShaded | kRenderDraftSteps, false},
        {"Expanded", kShaded | kRenderCullBack | kRenderDropListB, true},
        {"Flat", kRenderFlat, false},
        {"Outlines", kRenderOutline | kRenderPatchLines, false},
    };
    for (const int type : {kTypePolygon3D, kTypeRegion3D, kTypePatMesh}) {
        for (const auto& mode : modes) {
            const std::string name = mode.name + std::to_string(type);
            DottedSolid studio(type, kYellow);
            Studio::preferences.prefKeepCurvesRaw = mode.isCutToFaces;
            ASSERT_TRUE(studio.RenderWith(mode.flags));
            studio.Save(name.c_str(), kReach, 1.4f);

            const PngImage picture = studio.Picture(kReach);
            // Outline mode swaps the fill and the stroke for black lines but must still show the
            // art, so the last three checks turn on this one value.
            const bool isPainted = !(mode.flags & kRenderOutline);
            EXPECT_GT(CountInk(picture, 8), 300) << name << ": the art";
            EXPECT_EQ(CountInk(picture, 0) > 300, isPainted) << name << ": the fill";
            EXPECT_EQ(CountInk(picture, 16) > 100, isPainted) << name << ": the stroke";
            EXPECT_EQ(std::ranges::count(picture.pixels, 0u) > 100, !isPainted) << name << ": black outlines";
        }
    }
}

TEST(RenderModes, CutsThatOnlyServeTheOrderAreNotStroked)
{
    for (const int type : {kTypePolygon3D, kTypeRegion3D, kTypePatMesh}) {
        DottedSolid studio(type, kYellow);
        ASSERT_TRUE(studio.Render());
        const int alone = CountInk(studio.Picture(kReach), 16);
        // The square passes through the solid and has an empty fill, so it can add cuts but no
        // yellow, magenta or cyan of its own.
        studio.AddRegion("-90 -90 m -90 90 l 90 90 l 90 -90 l -90 -90 l", studio.Paint({}), Placement({0, 70, 20}));
        ASSERT_TRUE(studio.Render());
        studio.Save(("Cut" + std::to_string(type)).c_str(), kReach, 2);
        // Allows a twentieth either way: with 1000 cyan pixels alone, 950 to 1050 pass. Stroked
        // cuts would push the count above that.
        EXPECT_NEAR(CountInk(studio.Picture(kReach), 16), alone, alone / 20) << type;
    }
}

TEST(RenderModes, SolidsWithoutFillShowAllLinesOfEachOther)
{
    // Camera, placement and paint depend only on the number and the colour mode, never on which
    // other solids are present. That is what allows pictures of one solid and of all three to be
    // compared pixel by pixel.
    const auto draw = [](std::initializer_list<int> numbers, bool inOneColor) {
        Studio studio(57, 20, 30);
        for (const int number : numbers) {
            const int32_t paint = studio.Paint({}, kShadeFlat, ColorValue::Gray(inOneColor ? 0 : 0.3f * number));
            studio.Add(number == 2 ? NewBox({}, {70, 60, 90}) : NewTorus({}, 60, 12), paint,
                       number == 0 ? Placement({}, {-30, 0, 0}) : Placement({90.0f * number, 0, 0}, {30, 0, 0}));
        }
        EXPECT_TRUE(studio.Render());
        return studio.Picture(110);
    };
    for (const bool inOneColor : {true, false}) {
        const PngImage together = draw({0, 1, 2}, inOneColor);
        for (const int number : {0, 1, 2}) {
            const PngImage alone = draw({number}, inOneColor);
            int missing = 0;
            // Only lost pixels count. A pixel that another solid has drawn over in its own colour
            // is no loss.
            for (std::size_t i = 0; i < alone.pixels.size(); i++)
                missing += alone.pixels[i] != kPaper && together.pixels[i] == kPaper;
            EXPECT_EQ(missing, 0) << number << ", " << inOneColor;
        }
    }
}

TEST(RenderModes, ApplyingTheMasksChangesNextToNothing)
{
    for (const int type : {kTypePolygon3D, kTypeRegion3D}) {
        DottedSolid studio(type, kYellow);
        ASSERT_TRUE(studio.Render());
        const PngImage masked = studio.Picture(kReach);
        Studio::preferences.prefKeepCurvesRaw = true;
        // The same scene and camera again, so any difference comes from the preference alone.
        ASSERT_TRUE(studio.Render());
        const PngImage cut = studio.Picture(kReach);
        // The shifts stand for the fill, the art and the stroke. Of 3000 pixels, 100 may change.
        for (const int ink : {0, 8, 16})
            EXPECT_NEAR(CountInk(cut, ink), CountInk(masked, ink), CountInk(masked, ink) / 30) << type << " " << ink;
    }
}

TEST(RenderModes, APatternStaysOnEveryKindOfSurface)
{
    for (const int type : {kTypePolygon3D, kTypeRegion3D, kTypePatMesh}) {
        ColorValue fill = kYellow;
        Pattern* const pattern = new Pattern("Bricks");
        fill.SetPattern(pattern);
        // Gives up the test's own reference. From here on the pointer is only compared with
        // others.
        pattern->Release();
        DottedSolid studio(type, fill);
        ASSERT_TRUE(studio.Render());

        int patterned = 0;
        const auto count = [&](Art& path) {
            // The index belongs to the table of the finished art, so it is looked up there and not
            // in the scene's table.
            patterned +=
                (path.flags & kArtFilled) && (*studio.attributes)[path.GetAttrIndex()].fillColor.pattern == pattern;
            return 0;
        };
        for (Art* art : *studio.art)
            art->ForEachOfType(count, kTypeArtPath);
        EXPECT_GT(patterned, 0) << type;
    }
}
