/*
 * Makes a bottle with the palettes and tools a user has: it draws and revolves a profile, paints
 * the surfaces, maps a label, lengthens the neck and prints. The steps build on each other, as the
 * label needs the finished belly and the new profile has to keep the label. ExpectLabel looks for
 * the label's colours after mapping, after the new profile and on paper.
 */
#include "App/Scene/Surfaces/Surface3D.h"
#include "Resources/Dialogs/SolidsItems.h"
#include "Tests/App/Shell/Works/Workshop.h"

namespace {

constexpr float kRadius = 74, kNeckRadius = 23;
constexpr float kFoot = -290, kShoulder = -10, kNeck = 165;
constexpr float kFront = 116; // in the mapping window, what faces the camera

constexpr uint32_t kLabel = 0xF0E4B4, kLettering = 0x700A28, kSky = 0xF08850;

// Hills before a sunset, as a PPM file.
std::string Sunset(int width, int height)
{
    // Both coordinates run from 0 to 1, y upward. The lowest hill is tried first and so hides
    // those behind it. The factor 1.5 matches a picture of 180 by 120, which makes the sun round.
    const auto colorAt = [](double x, double y) -> Vector3 {
        const struct {
            double height, swing, waves, phase;
            Vector3 color;
        } hills[] = {
            {0.16, 0.05, 5, 0.5, {46, 58, 44}}, {0.27, 0.07, 4, 3, {104, 52, 66}}, {0.40, 0.05, 8, 1, {176, 76, 78}}};
        for (const auto& hill : hills)
            if (y < hill.height + hill.swing * std::sin(hill.waves * x + hill.phase))
                return hill.color;
        const auto up = static_cast<float>(y);
        return std::hypot(1.5 * (x - 0.5), y - 0.48) < 0.21 ? Vector3(255, 244, 196)
                                                            : Vector3(255, 250 - 130 * up, 110 - 20 * up);
    };
    std::string file = "P6 " + std::to_string(width) + ' ' + std::to_string(height) + " 255\n";
    // Starting at 0.5 samples the middle of each pixel. PPM begins with the top row, so y is taken
    // as 1 minus the row's share.
    for (double row = 0.5; row < height; ++row) {
        for (double column = 0.5; column < width; ++column) {
            const Vector3 color = colorAt(column / width, 1 - row / height);
            // The value goes through uint8_t because char may be signed, and converting a float
            // above 127 to it directly would be undefined.
            for (const float channel : {color.x, color.y, color.z})
                file += static_cast<char>(static_cast<uint8_t>(channel));
        }
    }
    return file;
}

bool IsBelly(const Surface3D& surface)
{
    // The belly's straight side runs from kFoot + 18 to kShoulder, -272 to -10, and is 262 high.
    // The shoulder above it, from -10 to 165, is only 175 high.
    return surface.GetBounds().max.y - surface.GetBounds().min.y > 250;
}

class Bottle : public Workshop {
public:
    // A drag from the last point gives it a handle, and a click takes that away.
    void CurveFrom(const Point2D& point, const Point2D& handle)
    {
        ClickAt(point);
        DragOnPage(point, handle);
    }
    void CurveTo(const Point2D& point, const Point2D& onward)
    {
        // The reverse of CurveFrom: the drag sets the point with its handles, and the click
        // removes the one onward, so that the next line starts straight.
        DragOnPage(point, onward);
        ClickAt(point);
    }

    void RevolveProfile()
    {
        InPalette(kMenuRevolvePalette, kRevolvePalette, [this](WindowHandle palette) {
            FillIn(palette, kRevolveName, "Bottle");
            ClickItem(palette, kRevolveProfileButton);
        });
        Use(kPenTool);
        // The profile begins and ends at x = 0, on the axis, which closes the bottle at the foot
        // and at the top.
        ClickAt({0, kFoot});
        CurveFrom({kRadius - 18, kFoot}, {kRadius - 6, kFoot});
        CurveTo({kRadius, kFoot + 18}, {kRadius, kFoot + 30});
        CurveFrom({kRadius, kShoulder}, {kRadius, kShoulder + 85});
        CurveTo({kNeckRadius, kNeck}, {kNeckRadius, kNeck + 90});
        for (const Point2D& corner : {Point2D(kNeckRadius, 214), {28, 220}, {28, 238}, {22, 244}, {0, 244}})
            ClickAt(corner);
        SavePicture("bottle-1-profile");
        ApplyAndClose();
    }

    void PaintGlassAndFoil()
    {
        // Everything becomes gold first. Then the surfaces that end below kNeck + 1 are painted as
        // glass, and only the foil above them stays gold.
        Paint({.fill = "Gold", .shade = "Walnut", .ambient = 20, .gloss = 8, .matte = 60});
        SelectSurfaces([](const Surface3D& surface) { return surface.GetBounds().max.y < kNeck + 1; });
        Paint({.fill = "Teal", .ambient = 25, .gloss = 40, .matte = 75, .blendSteps = 48});
    }

    void Band(float top, float bottom, const char* color)
    {
        Draw(kRectangleTool, {kFront - 105, top}, {kFront + 105, bottom});
        Fill(color);
    }

    void PlaceSunset()
    {
        folder.Write("sunset.ppm", Sunset(180, 120));
        // At 144 pixels per inch the 180 by 120 pixels measure 90 by 60 points, which fits into
        // the label. A failure here leaves only this method.
        ASSERT_EQ(
            RunIn(folder, "pnmtotiff -quiet -truecolor -xresolution 144 -yresolution 144 sunset.ppm > sunset.tif"), 0);
        Import("sunset.tif");
        Use(kSelectionTool);
        // The picture just imported is the last item, and it is dragged by its centre.
        DragOnPage(Items()[Items().Count() - 1]->Bounds().GetCenter(), {kFront, 28});
    }

    void MapLabel()
    {
        SelectSurfaces(IsBelly);
        Choose(kMenuMapArtwork);
        // Each band covers the middle of the one before, so that gold shows 8 high and wine 4 high
        // along the upper and lower edges.
        Band(90, -90, "Gold");
        Band(82, -82, "Wine");
        Band(78, -78, "Cream");
        PlaceSunset();
        TypeText({kFront - 48, -32}, "Vertiscape", "P052", "Bold Italic", 21);
        Fill("Wine");
        TypeText({kFront - 37, -58}, "R E S E R V E", "P052", "Roman", 12);
        Fill("Walnut");
        SavePicture("bottle-2-label");
        ApplyAndClose();
    }

    void LengthenNeck()
    {
        Choose(kMenuSelectAll);
        InPalette(kMenuRevolvePalette, kRevolvePalette, [this](auto p) { ClickItem(p, kRevolveProfileButton); });
        Use(kDirectSelectionTool);
        // The frame takes in the points between y 200 and 260, that is the whole top from 214 to
        // 244. Dragging one of them from 238 to 278 lifts them all by 40, while the foot and the
        // shoulder stay.
        DragOnPage({-20, 260}, {50, 200});
        DragOnPage({28, 238}, {28, 278});
        SavePicture("bottle-3-longer");
        ApplyAndClose();
    }
};

void ExpectLabel(const ReadPicture& picture, const char* where)
{
    EXPECT_GT(picture.ShareNear(kLabel), 0.1) << where;
    EXPECT_GT(picture.ShareNear(kLettering), 0.005) << where;
    EXPECT_GT(picture.ShareNear(kSky), 0.01) << where;
}

TEST_F(Bottle, KeepsItsLabelThroughANewProfileAndIsPrinted)
{
    // A fatal failure ends only the helper it happens in; this macro makes it end the test too.
    ASSERT_NO_FATAL_FAILURE(RevolveProfile());
    ChooseViewType(kViewNameVector);
    LookFrom(25, 0, 12);
    MoveBy({kRadius / 2, 0, 0}); // it is the profile that has been put into the middle
    PaintGlassAndFoil();
    SetLights({{{0.75, 0.05}, 35}, {{-0.4, 0.15}, 100}});
    // The lettering's colour must be missing before the label is mapped, or finding it later would
    // prove nothing.
    EXPECT_LT(Shown().ShareNear(kLettering), 0.001);
    ASSERT_NO_FATAL_FAILURE(MapLabel());
    ExpectLabel(Shown(), "when it is applied");

    const BBox3D before = Object(0).Bounds();
    LengthenNeck();
    // The top rises by exactly the 40 of the drag in LengthenNeck.
    EXPECT_NEAR(Object(0).Bounds().max.y, before.max.y + 40, 0.5);
    EXPECT_NEAR(Object(0).Bounds().min.y, before.min.y, 0.01);
    Choose(kMenuDeselectAll);
    SavePicture("bottle-4-vector");
    const ReadPicture shown = Shown();
    ExpectLabel(shown, "on the new profile");
    KeepAsSample("Bottle.vsc");

    PrintToFile("Bottle.ps");
    const ReadPicture printed = ReadPicture::OfPage(folder, "Bottle.ps", 216);
    KeepPicture("bottle-5-printed", printed);
    ExpectLabel(printed, "on paper");
    // The page is read at 216 pixels per inch, three times the 72 points, so its height is divided
    // by 3 before it is compared with the view.
    EXPECT_NEAR(printed.ColoredRect().Height() / 3, shown.ColoredRect().Height(), 2);
    EXPECT_LT(printed.Mismatch(shown), kAlike);
}

} // namespace
