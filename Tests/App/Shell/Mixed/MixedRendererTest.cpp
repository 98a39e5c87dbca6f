/*
 * Checks how raster pictures mapped onto solids are drawn, mostly by counting pixels. A typical
 * test puts a solid into the scene with ShowAlone, maps a picture or paths onto it, keeps the
 * pixels of the view and compares them with those after one thing has changed, such as the shader,
 * the colour mode or the lights. PixelsUnlike compares with what the view shows at that moment, so
 * it must be called before the next mapping. Most limits leave room for a few pixels along edges
 * and axes. The last tests turn to failing memory, to what stays after a document has closed, and
 * to the export.
 */
#include "App/Art/Picture/RasterArt.h"
#include "App/Commands/Notices.h"
#include "App/Commands/Solids/CommitArtGObjectCommand.h"
#include "App/Document/Export/ExportDocument.h"
#include "App/Document/Export/SelectionCopy.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Services/Alerts.h"
#include "App/IO/Streams/FileTypes.h"
#include "App/Scene/Light.h"
#include "App/Scene/Surfaces/Polygon3D.h"
#include "App/System/AllocationFault.h"
#include "App/System/ScopedValue.h"
#include "Tests/App/Document/PaintedPage.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"
#include "Tests/App/Shell/Mixed/MappedPictures.h"
#include "Tests/App/System/MemoryGrowth.h"

namespace {

// Compares the channels at bits 0, 8 and 16 one by one; the top byte doesn't count. One channel
// that is too far off is enough: 0xFF0000 and 0xBF0000 are 64 apart in red, so they are unlike at
// the default of 50, but alike if far is 64.
bool AreUnlike(uint32_t a, uint32_t b, int far = 50)
{
    return std::ranges::any_of(
        std::array{0, 8, 16}, [=](int shift) { return std::abs(int(a >> shift & 255) - int(b >> shift & 255)) > far; });
}

// Seen from the front.
GObject* NewPolygon(std::initializer_list<Vector3> corners)
{
    Polygon3D* const polygon = new Polygon3D;
    polygon->SetVertices(static_cast<int32_t>(corners.size()), corners.begin());
    GObject* const solid = new GObject;
    solid->AddSurface(polygon);
    return solid;
}

class MixedRenderer : public MappedPictures {
protected:
    // Of those that the solid changes, the share of pixels that are far from what the paths made of them.
    double ShareUnlikePaths(GObject* solid, int32_t shader, const Form& form, const std::string& name)
    {
        // The bare solid is kept first, as only the difference from it tells which pixels the
        // mapping has touched.
        ShowAlone(solid, shader);
        const std::vector<uint32_t> bare = ViewPixels();
        MapPaths(form.mode);
        SavePicture(name + "-paths");
        const std::vector<uint32_t> paths = ViewPixels();
        // Taken while the paths are still in the view; after MapPicture it would count the
        // picture's pixels instead.
        const int changed = PixelsUnlike(bare);
        // Guards the division below: if nothing was mapped, the quotient would say nothing about
        // the picture.
        EXPECT_GT(changed, 10000);
        MapPicture(form);
        SavePicture(name + "-picture");
        const std::vector<uint32_t> picture = ViewPixels();

        int unlike = 0;
        for (size_t i = 0; i < paths.size(); ++i)
            unlike += AreUnlike(paths[i], picture[i]);
        // Divides by the changed pixels and not by the whole view, so that a large background
        // can't dilute an error: 600 unlike ones among 12000 changed give 0.05, just within the
        // 0.06 that the cases allow.
        return static_cast<double>(unlike) / changed;
    }
};

TEST_F(MixedRenderer, APictureLiesAndIsLitAsPathsAre)
{
    // Functions and not solids, since ShowAlone takes over what it is given and several cases
    // share a shape. They capture nothing, which lets them convert to the plain function pointer
    // in the table.
    const auto box = [] { return NewBox({}, {200, 200, 200}); };
    const auto cylinder = [] { return NewCylinder({}, 120, 240); };
    const auto ball = [] { return NewSphere({}, 150); };
    // Thin but 2400 deep about z = 200, so it reaches from z = -1000 to 1400, far beyond the other
    // solids in both directions.
    const auto slab = [] { return NewBox({0, 0, 200}, {300, 20, 2400}); };
    const auto triangle = [] { return NewPolygon({{-150, -150, 0}, {-150, 150, 0}, {150, -150, 0}}); };
    const auto pentagon = [] {
        return NewPolygon({{-150, -150, 0}, {-150, 150, 0}, {50, 100, 0}, {150, -100, 0}, {50, -150, 0}});
    };
    const struct {
        const char* name;
        GObject* (*solid)();
        int32_t shader;
        Form form;
    } cases[] = {
        {"box", box, kShadeFlat, {}},
        {"cylinder", cylinder, kShadeFlat, {}},
        {"gray", cylinder, kShadeFlat, {.mode = kRasterGray}},
        {"triangle", triangle, kShadeFlat, {}},
        {"pentagon", pentagon, kShadeFlat, {}},
        {"fine", box, kShadeFlat, {.resolution = 300}},
        {"margin-behind-the-eye", slab, kShadeFlat, {.side = 256}},
        {"lit-box", box, kShadeDiffuse, {}},
        {"lit-ball", ball, kShadeDiffuse, {}},
        {"lit-inks", cylinder, kShadeDiffuse, {.mode = kRasterCMYK}},
    };
    for (const auto& c : cases)
        EXPECT_LT(ShareUnlikePaths(c.solid(), c.shader, c.form, c.name), 0.06) << c.name;
}

TEST_F(MixedRenderer, APictureInTheSceneByItselfKeepsItsColors)
{
    // Another solid with a lit shader stands behind, at z = 300, so that the scene has shading
    // from which the picture must stay free.
    ShowAlone(NewBox({0, 0, 300}), kShadeDiffuse);
    Matrix4 larger;
    // The picture is one unit wide, so this makes it 200 by 200. The points looked at below lie on
    // both sides of the origin, at 50 units from each axis.
    larger.Scale(200, 200, 1);
    RasterArt* const picture = NewPicture({});
    picture->Transform(larger, false);
    auto art = std::make_unique<ArtList>();
    art->Append(picture);
    Doc().DoCommand(new CommitArtGObjectCommand(*Doc().scene, nullptr, std::move(art), {}, "art"));
    Wait();
    EXPECT_FALSE(AreUnlike(ColorAt({-50, 50, 0}), 0xFF0000));
    EXPECT_FALSE(AreUnlike(ColorAt({50, -50, 0}), 0xFFFF00));
}

TEST_F(MixedRenderer, AHighlightOnlyBrightens)
{
    ShowAlone(NewSphere({}, 150), kShadeDiffuse);
    MapPicture({});
    const std::vector<uint32_t> dull = ViewPixels();
    ShowAlone(NewSphere({}, 150), kShadePhong);
    MapPicture({});
    const std::vector<uint32_t> shiny = ViewPixels();
    int white = 0, darker = 0;
    for (size_t i = 0; i < dull.size(); ++i) {
        // The lowest byte is blue, which the red and yellow quarters lack. A rise from below 160
        // to above 240 there can thus only come from a whitish highlight and not from a stronger
        // red or yellow.
        white += (shiny[i] & 255) > 240 && (dull[i] & 255) < 160;
        darker += (shiny[i] & 255) < (dull[i] & 255);
    }
    EXPECT_GT(white, 200);
    EXPECT_LT(darker, 200); // the axes invert what lies below them
}

TEST_F(MixedRenderer, InksAreLitAsColorsAre)
{
    for (const int32_t shader : {kShadeDiffuse, kShadePhong}) {
        ShowAlone(NewSphere({}, 150), shader);
        MapPicture({});
        const std::vector<uint32_t> colors = ViewPixels();
        // Maps onto the same solid again, so that the colour mode is the only thing that differs
        // between the two views.
        MapPicture({.mode = kRasterCMYK});
        const std::vector<uint32_t> inks = ViewPixels();
        int unlike = 0;
        for (size_t i = 0; i < inks.size(); ++i)
            unlike += AreUnlike(colors[i], inks[i]);
        EXPECT_LT(unlike, 200) << shader;
    }
}

TEST_F(MixedRenderer, APictureKeepsItsColorsWhereArtworkIsNotShaded)
{
    ShowAlone(NewSphere({}, 150), kShadeFlat);
    MapPicture({});
    const std::vector<uint32_t> unlit = ViewPixels();
    // Holds only to the end of the test, when ScopedValue puts the old setting back. The flat view
    // above is taken before it, as the measure for the shaded one.
    const ScopedValue asks(preferences.renderOptionC, 0);
    ShowAlone(NewSphere({}, 150), kShadeDiffuse);
    MapPicture({});
    EXPECT_LT(PixelsUnlike(unlit), 1000); // the solid itself shows at the picture's edges
}

TEST_F(MixedRenderer, MoreLightFromAllAroundFlattensAPictureAsItDoesPaths)
{
    ShowAlone(NewBox({}, {200, 200, 200}), kShadeDiffuse);
    // Two points on the front face at z = -100 and two on the top at y = 100, so that faces turned
    // differently to the light are compared.
    const Vector3 places[] = {{-50, 50, -100}, {50, -50, -100}, {-50, 100, -50}, {50, 100, -50}};
    // Has to be called after each mapping, so that it also reaches attributes which the mapping
    // has added to the table. The notice then has the view drawn anew before the colours are read.
    const auto colors = [&] {
        for (int32_t i = 0; i < Doc().scene->attributeTable->Count(); ++i)
            Doc().scene->attributeTable->Edit(i).ka = 0.65f;
        Doc().DoCommand(new DocumentChangeNotice);
        Wait();
        std::vector<uint32_t> found;
        for (const Vector3& place : places)
            found.push_back(ColorAt(place));
        return found;
    };
    MapPaths(kRasterRGB);
    const std::vector<uint32_t> paths = colors();
    MapPicture({});
    const std::vector<uint32_t> picture = colors();
    // Allows a difference of 5 and not the usual 50, since these points lie well inside the
    // quarters, away from edges.
    for (size_t i = 0; i < paths.size(); ++i)
        EXPECT_FALSE(AreUnlike(paths[i], picture[i], 5)) << std::hex << paths[i] << ' ' << picture[i];
}

TEST_F(MixedRenderer, ThinLinesOfAPictureShownSmallerDarkenItEvenly)
{
    ShowAlone(NewPolygon({{-60, -60, 0}, {-60, 60, 0}, {60, 60, 0}, {60, -60, 0}}), kShadeFlat);
    MapPicture({.side = 2000, .isStriped = true}); // four to each pixel that print shows
    // Three red columns and a black one average to 255 * 3 / 4 = 191, which is 0xBF. With 30
    // allowed, both plain red (64 away) and black (191 away) fail, so a drawing that merely picks
    // single columns is found out.
    for (const float x : {-50.f, -31.f, 13.f, 40.f})
        EXPECT_FALSE(AreUnlike(ColorAt({x, 20, 0}), 0xBF0000, 30)) << x << std::hex << ' ' << ColorAt({x, 20, 0});
}

TEST_F(MixedRenderer, OnlyTheFirstSixteenLightsCount)
{
    ShowAlone(NewSphere({}, 150), kShadeDiffuse);
    PtrList<Light>& lights = *Doc().scene->lights;
    // So dim that the sum can't saturate: sixteen such lights add up to 0.64 and twenty to 0.8.
    // Otherwise one light more might change nothing for the wrong reason.
    lights[0]->color = {0.04f, 0.04f, 0.04f};
    // Only ever adds lights, so the counts must be asked for in rising order.
    const auto pixelsWith = [&](int32_t count) {
        while (lights.Count() < count)
            lights.Append(new Light(*lights[0]));
        MapPicture({});
        return ViewPixels();
    };
    const std::vector<uint32_t> fifteen = pixelsWith(15), sixteen = pixelsWith(16);
    // Must come before the call with 20, while the view still shows sixteen lights.
    const int changedByOne = PixelsUnlike(fifteen);
    pixelsWith(20);
    EXPECT_GT(changedByOne, 10000);
    EXPECT_LT(PixelsUnlike(sixteen), 1000); // the solid itself shows at the picture's edges
}

TEST_F(MixedRenderer, WithoutMemoryTheRenderingFailsAndGivesNoBlackPicture)
{
    ShowAlone(NewSphere({}, 150), kShadeFlat);
    MapPicture({});
    // Static, because the replacement below becomes a plain function pointer and can't capture it.
    // Set by assignment, so that a repeated run takes the current procedure again and not that of
    // the first run.
    static decltype(RasterMapProc) plugIn;
    plugIn = RasterMapProc;
    const ScopedValue<decltype(RasterMapProc)> starved(RasterMapProc, [](auto&... arguments) {
        // Lives only as long as the call, so that memory fails inside the mapping and nowhere else
        // in the test.
        const AllocationFault fault(0);
        plugIn(arguments...);
    });
    EXPECT_TRUE(WindowArt::OfScene(Doc(), *Doc().scene)) << "the picture that was drawn for the view is kept";

    // A new angle makes the kept picture useless, so the scene has to be drawn again and now meets
    // the failing memory.
    Doc().GetCamera().SetViewAngles({10, 20});
    Doc().GetCamera().ApplyViewAngles();
    // Queued before the drawing, since the alert comes up while OfScene is still running.
    AnswerAlert(kAlertYes);
    EXPECT_FALSE(WindowArt::OfScene(Doc(), *Doc().scene));
    EXPECT_EQ(Alerts().size(), 1u);
}

TEST_F(MixedRenderer, WhatWasKeptOfItsPicturesGoesWithADocument)
{
    int32_t resolution = 300;
    std::vector<std::unique_ptr<Scene3D>> copies; // which may stay longer, as that on the clipboard does
    const auto drawAndClose = [&] {
        ShowAlone(NewBox({}, {200, 200, 200}), kShadeFlat);
        // A new resolution in each round, 301, 302 and so on, so that no round can use what an
        // earlier one has left.
        MapPicture({.resolution = ++resolution});
        Choose(kMenuSelectAll);
        copies.push_back(CopySelection(Doc()));
        RenderCopy(Doc(), *copies.back());
        // Otherwise closing would ask whether to save, and an unexpected dialog fails the test.
        Doc().ClearChanged();
        Choose(kMenuClose);
    };
    EXPECT_LT(MemoryGrowth(drawAndClose), 1u << 20); // less than one of them takes
}

TEST_F(MixedRenderer, AnInterpreterPaintsTheExportAsThePreviewShowsIt)
{
    for (GObject* const solid : {NewBox({}, {200, 200, 200}), NewCylinder({}, 120, 240)}) {
        ShowAlone(solid, kShadeDiffuse);
        MapPicture({});
        // Stops here on failure, as there would be no page to read.
        ASSERT_TRUE(ExportArtwork(Doc(), WindowArt(Doc()), FileSpec(folder.Program("a.eps").c_str()), kFileTypeEps,
                                  kWriteLM6, kNoPreview));
        const IntRect& sheet = Doc().printRect;
        const PaintedPage page(folder, "a.eps", WidthOf(sheet), HeightOf(sheet));
        const PixelPoint middle = OnScreen({});
        int unlike = 0;
        // Compares 300 by 300 pixels around the scene's origin, 90000 in all, of which the limit
        // allows one in thirty. The page counts from its top left corner, hence the subtraction of
        // the sheet's, while the screen counts from where the origin is shown.
        for (int32_t y = -150; y < 150; ++y) {
            for (int32_t x = -150; x < 150; ++x)
                unlike +=
                    AreUnlike(page.At(x - sheet.left, y - sheet.top), screen->PixelAt({middle.x + x, middle.y + y}));
        }
        EXPECT_LT(unlike, 3000); // along edges, and the axes
    }
}

} // namespace
