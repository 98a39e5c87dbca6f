/*
 * Renders the same scenes in the Vector, Draft and Raster views and checks that they agree in
 * place, color and completeness. Some tests take the Vector view's pixels as the reference and
 * count the pixels of another kind in the other views; others measure red edges in offscreen
 * pictures, or count red lines and pixels in the window. Solids and artwork are built in code, put
 * into the document, and then shown in one view after another. Tolerances leave room for soft
 * edges and different lighting.
 */
#include "App/Art/Lists/PreparedArt.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Commands/Notices.h"
#include "App/Document/Export/ViewPicture.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/Render/ShapePaths.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/Scene/Solids/RevolveParams.h"
#include "Tests/App/Scene/SmallScenes.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"
#include "Tests/App/Shell/Mixed/MappedPictures.h"

// The Vector, Draft and Raster views show one scene.

namespace {

// The Vector view is left out because it serves as the reference; tests read its pixels before
// they first choose one of these.
constexpr int kOtherViews[] = {kViewNameDraft, kViewNameRaster};

class ShadedViews : public MappedPictures {
protected:
    static GObject* SolidOf(Surface3D* face)
    {
        GObject* const solid = new GObject;
        solid->AddSurface(face);
        return solid;
    }

    static GObject* NewTrapezium()
    {
        // The left side leans by 40 and the right one by 60, so the face has no symmetry that
        // could hide a mirrored or evenly stretched picture.
        return SolidOf(NewPolygon({{-60, -100, 0}, {-100, 100, 0}, {140, 100, 0}, {80, -100, 0}}));
    }

    static GObject* NewSlantedOval()
    {
        Region3D* const oval = NewRegion(CircleText(0, 0, 100).c_str());
        oval->GetFrame();
        Matrix4 slant;
        slant.m[4] = 0.5f;
        oval->TransformPoints(slant);
        return SolidOf(oval);
    }

    // The views light differently, so pixels count as paper, gray, red or yellow.
    static int KindOf(uint32_t pixel)
    {
        // White is tested first, since it would otherwise count as gray. The rest depends on
        // ratios, so darker light keeps the kind: 0x808080 is gray as 128 <= 256, 0xFF0000 is red
        // as 255 > 0, and 0xFFFF00 is yellow as 255 is not above 510.
        const int red = pixel >> 16 & 255, green = pixel >> 8 & 255, blue = pixel & 255;
        return (pixel & 0xFFFFFF) == 0xFFFFFF ? 0 : red <= 2 * blue ? 1 : red > 2 * green ? 2 : 3;
    }

    // How many rows of pixels have so many lines, which may be soft.
    int RowsWithRedLines(int count)
    {
        constexpr uint32_t kFaintest = 48;
        const std::vector<uint32_t> pixels = ViewPixels();
        const int width = WindowRectOf(Doc().viewHandle).Width();
        // The margin is added to green instead of being taken from red, because these numbers are
        // unsigned and a difference below zero would wrap.
        const auto isRed = [&](size_t i) { return (pixels[i] >> 16) >= (pixels[i] >> 8 & 255) + kFaintest; };
        int rows = 0;
        for (size_t row = 0; row < pixels.size(); row += width) {
            int lines = 0;
            // A line is counted where it begins, however thick it is: white, red, red, white, red
            // gives 2. The loop starts at the second pixel because each one is compared with its
            // left neighbor.
            for (size_t i = row + 1; i < row + width; ++i)
                lines += isRed(i) && !isRed(i - 1);
            rows += lines >= count;
        }
        return rows;
    }

    // The area grows to whole pixels. Null after a failure.
    std::unique_ptr<RasterArt> PictureOf(Rect2D& area, int32_t resolution)
    {
        const PictureSize size = SizeInWholePixels(area, resolution);
        std::unique_ptr<RasterArt> picture;
        PictureOfArea(Doc(), picture, area, kOffscreenScene, size.width, size.height);
        return picture;
    }

    struct Comparison {
        int covered = 0, unlike = 0; // pixels
    };

    // Both pictures must come from a window of the same size, since pixels are paired by index.
    // What is paper in the Vector view but colored in the other counts as unlike without being
    // covered, so unlike can exceed covered.
    Comparison CompareWithVector(const std::vector<uint32_t>& vector)
    {
        Comparison found;
        for (size_t i = 0; const uint32_t pixel : ViewPixels()) {
            found.covered += KindOf(vector[i]) != 0;
            found.unlike += KindOf(vector[i++]) != KindOf(pixel);
        }
        return found;
    }
};

// Where something red begins and ends in the middle row or column of a picture, to a fraction of a pixel. It lies
// between these shares of it.
std::pair<double, double> RedPart(const RasterData& picture, bool isInRow, double from = 0, double to = 1)
{
    // Red is read from how far one channel has fallen below white, and is taken as the share of
    // the pixel that is covered. If pixels 5, 6 and 7 have 51, 0 and 204 there, their shares are
    // 0.8, 1 and 0.2: the start is 5 + 1 - 0.8 = 5.2, the length 2, the end 7.2.
    const int32_t count = isInRow ? picture.Width() : picture.Height();
    const int32_t across = (isInRow ? picture.Height() : picture.Width()) / 2;
    double start = -1, length = 0;
    for (auto i = static_cast<int32_t>(count * from); i < static_cast<int32_t>(count * to); ++i) {
        const int32_t x = isInRow ? i : across, y = isInRow ? across : i;
        const double red = 1 - picture.pixels[y * picture.rowBytes + 4 * x + 2] / 255.0;
        // The first reddish pixel is taken to be covered at its far side. For a line that lies
        // within one pixel the start may be off, but the length still holds.
        if (start < 0 && red > 0)
            start = i + 1 - red;
        length += red;
    }
    // If nothing is red both ends are -1, so the length comes out as 0.
    return {start, start + length};
}

constexpr double kMostBeside = 0.55; // pixels; the Draft view has no soft edges

TEST_F(ShadedViews, HaveEverythingInItsPlaceInPicturesOfAnyResolution)
{
    for (const float side : {60.f, 180.f}) {
        // The odd fractions keep the edges off whole pixels, where a shift by rounding would not
        // show.
        ShowAlone(NewBox({20.13f, -33.4f, 0}, {side, side, 1}), kShadeFlat);
        for (Surface3D* const surface : static_cast<GObject&>(Object(0)).surfaces)
            surface->attrIndex = PaintOf(ColorValue::Process(0, 1, 1, 0), kShadeFlat);
        Doc().ApplyPreset(0, StandardViewAngles[0], 0);
        for (const int view : kOtherViews) {
            ChooseViewType(view);
            for (const int resolution : {72, 96, 150, 300, 450}) {
                SCOPED_TRACE(testing::Message() << side << ", " << view << ", " << resolution);
                const Rect2D box = PictureAreaOf(Doc(), *Doc().scene, false);
                // The margin differs between x and y, so a mix-up of the two axes would show.
                // PictureOf then grows this area, so the expected places below are reckoned from
                // its new bounds, not from the margins.
                Rect2D area = {box.x0 - 5.37f, box.y0 - 4.21f, box.x1 + 5.37f, box.y1 + 4.21f};
                const std::unique_ptr<RasterArt> picture = PictureOf(area, resolution);
                ASSERT_TRUE(picture);
                const auto [left, right] = RedPart(*picture->raster, true);
                const auto [top, bottom] = RedPart(*picture->raster, false);
                // A picture at 72 has one pixel to a point; at 300 it has 300 / 72, about 4.17.
                const double perPoint = resolution / 72.0;
                EXPECT_NEAR(left, (box.x0 - area.x0) * perPoint, kMostBeside);
                EXPECT_NEAR(right, (box.x1 - area.x0) * perPoint, kMostBeside);
                // Rows are counted downwards while y grows upwards, so both distances are measured
                // from the upper bound of the area.
                EXPECT_NEAR(top, (area.y1 - box.y1) * perPoint, kMostBeside);
                EXPECT_NEAR(bottom, (area.y1 - box.y0) * perPoint, kMostBeside);
            }
        }
    }
}

TEST_F(ShadedViews, HaveTheThinLineAroundArtworkWholeInPicturesOfAnyResolution)
{
    constexpr float kWidth = 0.5f;
    PaintAttribute* const paint = new PaintAttribute;
    paint->fillColor = {};
    paint->strokeColor = ColorValue::Process(0, 1, 1, 0);
    paint->lineWidth = kWidth;
    PaintAttributeTable& table = *Doc().scene->attributeTable;
    ArtList frame;
    frame.Append(MakeRectanglePath({-200, 70, -160, 100}));
    frame[0]->SetAttrIndex(&table, table.AddUnique(paint), false);
    ArtGObject* const placed = new ArtGObject;
    // After release the list is no longer freed here; the placed object has to look after it.
    placed->SetArt(PrepareArt(frame, table).art.release());
    Doc().scene->AddNewChild(placed);
    Doc().ApplyPreset(0, StandardViewAngles[0], 0);
    for (const int view : kOtherViews) {
        ChooseViewType(view);
        for (const int resolution : {72, 96, 150, 300, 450}) {
            Rect2D area = PictureAreaOf(Doc(), *Doc().scene, false);
            const std::unique_ptr<RasterArt> picture = PictureOf(area, resolution);
            ASSERT_TRUE(picture);
            for (const bool isInRow : {true, false})
                for (const double half : {0, 1}) {
                    // Half 0 covers the first half of the picture and half 1 the second. Each
                    // holds one side of the frame, so the two directions together measure all four
                    // sides.
                    const auto [start, end] = RedPart(*picture->raster, isInRow, half / 2, (half + 1) / 2);
                    const double wanted = kWidth * resolution / 72, drawn = end - start;
                    // Only the thickness is compared, not the place. At 450 the line should be 0.5
                    // * 450 / 72 = 3.125 pixels thick, and anything between 2.575 and 4.125 will
                    // do.
                    EXPECT_TRUE(drawn > wanted - kMostBeside && drawn < wanted + 1)
                        << view << ", " << resolution << ", " << isInRow << half << ": " << drawn;
                }
        }
    }
}

TEST_F(ShadedViews, HaveMappedArtworkInTheSamePlaceOnEachKindOfFace)
{
    const struct {
        const char* name;
        GObject* solid;
    } cases[] = {
        {"box", NewBox({}, {200, 200, 200})},     {"cylinder", NewCylinder({}, 100, 200)},
        {"bevel", NewBevelledLetter('O', false)}, {"trapezium", NewTrapezium()},
        {"slanted-oval", NewSlantedOval()},
    };
    for (const auto& c : cases) {
        KeepScriptRunning();
        ShowAlone(c.solid, kShadeDiffuse);
        MapPaths(kRasterRGB);
        const std::vector<uint32_t> vector = ViewPixels();
        SavePicture(std::string("views-vector-") + c.name);
        for (const int view : kOtherViews) {
            ChooseViewType(view);
            SavePicture((view == kViewNameDraft ? "views-draft-" : "views-raster-") + std::string(c.name));
            const auto [covered, unlike] = CompareWithVector(vector);
            // Two empty views would agree perfectly, so enough must be covered before the next
            // check means something.
            EXPECT_GT(covered, 3000) << c.name;
            // The fixed 500 allows for edges, which weigh more on a small shape: 4000 covered
            // pixels allow 200 + 500 unlike ones.
            EXPECT_LT(unlike, covered / 20 + 500) << c.name << view;
        }
    }
}

TEST_F(ShadedViews, HaveMappedArtworkWholeOnCones)
{
    ShowAlone(NewCone({}, 150, 300), kShadeDiffuse);
    MapChecks(12);
    const std::vector<uint32_t> vector = ViewPixels();
    for (const int view : kOtherViews) {
        ChooseViewType(view);
        const auto [covered, unlike] = CompareWithVector(vector);
        // No separate check for an empty view is needed: with nothing covered the limit is 0, and
        // no count is below that.
        EXPECT_LT(unlike, covered / 15) << view;
    }
}

TEST_F(ShadedViews, HaveSmallPrintWholeOnTheLongestPieceOfAProfile)
{
    // The second curve has its control points on its ends, so it is a straight side 220 long, from
    // y = -160 to 60. The small checks have to stay whole along it.
    const std::unique_ptr<Art> profile =
        NewOutline({"0 -170 m 60 -170 l 66 -170 70 -166 70 -160 c 70 -160 70 60 70 60 c "
                    "70 90 25 110 25 130 c 25 160 l 0 160 l z"});
    ShowAlone(RevolveParams().RevolveArt(*profile), kShadeDiffuse);
    KeepScriptRunning();
    MapChecks(40);
    KeepScriptRunning();
    const std::vector<uint32_t> vector = ViewPixels();
    // The Draft view may differ in a fifth of the covered pixels, the Raster view in a ninth.
    for (const auto& [view, share] : {std::pair{kViewNameRaster, 9}, {kViewNameDraft, 5}}) {
        ChooseViewType(view);
        const auto [covered, unlike] = CompareWithVector(vector);
        EXPECT_LT(unlike, covered / share) << view;
    }
}

TEST_F(ShadedViews, HaveThinLinesWholeOnWhatIsSeenAtASlant)
{
    constexpr int kLines = 5;
    GObject* const box = NewBox({}, {300, 300, 300});
    ShowAlone(box, kShadeFlat);
    const int32_t ink = PaintOf(ColorValue::Process(0, 1, 1, 0), kShadeFlat);
    for (Surface3D* const surface : box->surfaces) {
        const Point2D extent = surface->GetMapExtent();
        for (int i = 1; i <= kLines; ++i) {
            // The five lines divide a face into six equal strips: on one 300 wide they stand at
            // 50, 100, 150, 200 and 250, and each is 300 / 2000 = 0.15 thick, far less than a
            // pixel.
            const float x = extent.x * i / (kLines + 1);
            Art* const line = MakeRectanglePath({x, 0, x + extent.x / 2000, extent.y});
            line->SetAttrIndex(Doc().scene->attributeTable.get(), ink, false);
            surface->AddArtB(line, 0);
        }
    }
    // From each of these angles two upright faces are seen, hence twice kLines in a row. At 5
    // degrees one of them shrinks to about 300 * sin 5° = 26, which leaves little more than 4
    // between its lines.
    for (const float turn : {5.f, 30.f, 60.f, 75.f}) {
        Doc().ApplyPreset(0, {turn, 0}, 0);
        for (const int view : kOtherViews) {
            ChooseViewType(view);
            SavePicture("views-lines-" + std::to_string(int(turn)) + (view == kViewNameDraft ? "-draft" : "-raster"));
            EXPECT_GE(RowsWithRedLines(2 * kLines), 298) << turn << view; // an axis may lie over one
        }
    }
    // The same command comes twice on purpose: each pass zooms out further from where the former
    // ended. The view stays turned by 75 degrees from the loop above.
    for (const int16_t zoom : {kMenuZoomOut, kMenuZoomOut}) {
        Choose(zoom);
        const float scale = Doc().viewMapping->GetMatrix().m[0];
        for (const int view : kOtherViews) {
            ChooseViewType(view);
            SavePicture("views-lines-" + std::to_string(scale) + (view == kViewNameDraft ? "-draft" : "-raster"));
            // The box gets lower with the scale, and so does the number of rows that must hold all
            // lines: at a scale of 0.5 it is 149.
            EXPECT_GE(RowsWithRedLines(2 * kLines), 298 * scale) << scale << view;
        }
    }
}

TEST_F(ShadedViews, HaveArtworkThatIsOneThinLine)
{
    const auto countRed = [this] {
        constexpr uint32_t kClearly = 60;
        const std::vector<uint32_t> pixels = ViewPixels();
        return std::ranges::count_if(pixels,
                                     [](uint32_t pixel) { return (pixel >> 16) >= (pixel >> 8 & 255) + kClearly; });
    };
    for (const Rect2D& line : {Rect2D{-100, 10, 100, 10.25f}, {10, -100, 10.25f, 100}}) {
        Choose(kMenuNew);
        // The window has red pixels of its own. They are counted in the new document before the
        // line is added and subtracted later.
        const auto inPalettes = countRed();
        ArtGObject* const placed = new ArtGObject;
        placed->SetArt(new ArtList);
        Art* const path = MakeRectanglePath(line);
        path->SetAttrIndex(Doc().scene->attributeTable.get(), PaintOf(ColorValue::Process(0, 1, 1, 0), kShadeFlat),
                           false);
        placed->GetArt()->Append(path);
        Doc().scene->AddNewChild(placed);
        // The line is 200 long. Turned by 30 and 20 degrees, the level one shrinks to about 200 *
        // cos 30° = 173 and the upright one to about 200 * cos 20° = 188, so 165 is a limit for
        // both.
        for (const auto& [angles, length] : {std::pair{ViewAngles{0, 0}, 195}, {{30, 20}, 165}}) {
            Doc().ApplyPreset(0, angles, 0);
            for (const int view : kOtherViews) {
                ChooseViewType(view);
                SavePicture(std::string("views-one-line-") + (view == kViewNameDraft ? "draft" : "raster"));
                EXPECT_GE(countRed() - inPalettes, length)
                    << line.x0 << " from " << angles.horizontal << " in " << view;
            }
        }
    }
}

TEST_F(ShadedViews, AreAsBrightWithEveryFinish)
{
    const struct {
        const char* what;
        int32_t shader;
        float ambient, diffuse;
        int tolerance;
    } cases[] = {
        {"without shading", kShadeFlat, 0.2f, 0.8f, 1},
        {"matt", kShadeDiffuse, 0.2f, 0.8f, 45},
        {"glossy with little of it matt", kShadePhong, 0.2f, 0.2f, 45},
    };
    for (const auto& c : cases) {
        ShowAlone(NewBox(), c.shader);
        // This is a copy, so what else belongs to the shader is kept, and the entry in the table
        // stays as it is. The changed copy goes in as another entry to which the surfaces are then
        // pointed.
        PaintAttribute paint = (*Doc().scene->attributeTable)[static_cast<GObject&>(Object(0)).surfaces[0]->attrIndex];
        paint.fillColor = ColorValue::Process(0, 1, 1, 0);
        paint.ka = c.ambient;
        paint.kd = c.diffuse;
        const int32_t index = Doc().scene->attributeTable->AddUnique(paint.Clone());
        for (Surface3D* const surface : static_cast<GObject&>(Object(0)).surfaces)
            surface->attrIndex = index;
        // The surfaces were changed directly and not through a command, so the document is told by
        // this notice before any color is read.
        Doc().DoCommand(new DocumentChangeNotice);
        Wait();
        const auto red = [&] { return static_cast<int>(ColorAt({20, -20, -50}) >> 16 & 255); };
        const int vector = red();
        for (const int view : kOtherViews) {
            ChooseViewType(view);
            EXPECT_NEAR(red(), vector, c.tolerance) << c.what << view;
        }
    }
}

TEST_F(ShadedViews, ShowFlatArtworkInItsOwnColorFromBothSides)
{
    ArtGObject* const placed = new ArtGObject;
    placed->SetArt(new ArtList);
    Art* const disc = MakeEllipsePath({-60, -60, 60, 60});
    disc->SetAttrIndex(Doc().scene->attributeTable.get(), PaintOf(ColorValue::Process(0, 1, 1, 0), kShadeDiffuse),
                       false);
    placed->GetArt()->Append(disc);
    Doc().scene->AddNewChild(placed);
    // Here the Vector view is tested like the others, against a fixed color instead of a
    // reference. The paint has a diffuse shader, yet the red must come out unshaded.
    for (const int view : {kViewNameVector, kViewNameDraft, kViewNameRaster}) {
        ChooseViewType(view);
        for (const int side : {0, 1}) {
            Doc().ApplyPreset(0, StandardViewAngles[side], 0);
            Doc().DoCommand(new DocumentChangeNotice);
            Wait();
            EXPECT_EQ(ColorAt({20, 20, 0}), 0xFF0000u) << view << side;
        }
    }
}

} // namespace
