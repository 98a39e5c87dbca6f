/*
 * Builds small scenes, draws them in the raster view or exports them as pictures, and judges the
 * result by its pixels, by what a click selects and by the type of view that remains. Solids are
 * mostly painted red, so that a lit, shaded or blended pixel can still be told from paper and from
 * plain gray. Scene points reach the pixels in two ways: through the screen for the window, and
 * through view coordinates, scaled from the corner of the exported rectangle, for pictures. Much
 * of the setup alters the scene directly instead of by a command, so a switch of view, a preset or
 * a refresh has to follow before pixels are read. Where a fixed expectation is hard to give, the
 * vector, draft or wireframe view serves as the measure.
 */
#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Paint/Pattern.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/Commands/Notices.h"
#include "App/Document/Export/ViewPicture.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/Geometry/View/GfxPort.h"
#include "App/PlugIn/FileFormatRegistry.h"
#include "App/Render/ShapePaths.h"
#include "App/Scene/Light.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Solids/RevolveParams.h"
#include "App/Scene/Solids/SolidBuilder.h"
#include "App/Scene/Surfaces/Surface3D.h"
#include "App/System/AllocationFault.h"
#include "App/System/ScopedValue.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"
#include "Tests/App/Shell/Mixed/CancelledOperation.h"
#include "Tests/App/Shell/Mixed/MappedPictures.h"
#include "Tests/Setting.h"

#include <random>

namespace {

// White as 0xRRGGBB with a top byte of zero, the form in which PixelOf returns its pixels. Pixels
// from elsewhere that may carry a top byte have to be masked before they are compared with it.
constexpr uint32_t kPaper = 0xFFFFFF;

class RasterView : public MappedPictures {
protected:
    // The scene is set up first and the view switched last, so the raster view starts with the
    // solid already in place. Whatever a test adds or moves afterwards needs a step of its own to
    // be seen.
    void ShowRaster(GObject* solid)
    {
        ShowAlone(solid, kShadeDiffuse);
        ChooseViewType(kViewNameRaster);
    }

    // For changes made behind the document's back, straight in the scene, its paints or its
    // lights. The notice goes through the document like a command, and the wait lets the drawing
    // that follows finish before a test reads pixels.
    void Refresh()
    {
        Doc().DoCommand(new DocumentChangeNotice);
        Wait();
    }

    // Returns the index by which surfaces and art refer to the paint. The table is handed the new
    // attribute, so callers keep the index and never delete the paint. An omitted stroke stays at
    // the default colour, which the tests use as no stroke.
    int32_t AddPaint(const ColorValue& fill, const ColorValue& stroke = {})
    {
        PaintAttribute* const paint = new PaintAttribute;
        paint->fillColor = fill;
        paint->strokeColor = stroke;
        return Doc().scene->attributeTable->AddUnique(paint);
    }

    // Repaints each surface of the solid, without telling the document. The cast is unchecked: the
    // object must be a GObject, not a group or placed art.
    void Paint(Object3D& solid, int32_t paint)
    {
        for (Surface3D* const surface : static_cast<GObject&>(solid).surfaces)
            surface->attrIndex = paint;
    }

    // A disc of the radius 60, or no art at all.
    void AddFlatArt(const Matrix4& place, std::optional<ColorValue> fill)
    {
        // Without a fill the object still enters the scene, but with an empty list of art. The
        // matrix is applied after the disc is in, while the disc itself stays centred on its own
        // origin.
        ArtGObject* const placed = new ArtGObject;
        placed->SetArt(new ArtList);
        if (fill) {
            Art* const disc = MakeEllipsePath({-60, -60, 60, 60});
            disc->SetAttrIndex(Doc().scene->attributeTable.get(), AddPaint(*fill), false);
            placed->GetArt()->Append(disc);
        }
        placed->Transform(place, false);
        Doc().scene->AddNewChild(placed);
    }

    // Takes the rectangle in view coordinates and returns one of the kOffscreen results. The scale
    // holds for both directions, so a rectangle 40 wide at the scale 0.25 gives 10 pixels. The
    // picture may be read only after kOffscreenDone.
    int Export(std::unique_ptr<RasterArt>& picture, const IntRect& rect, float scale,
               OffscreenOption option = kOffscreenScene)
    {
        return OffscreenExport(*Doc().GetViewHandlers(), picture, rect, option, scale, scale);
    }

    // Goes by way of the screen, so it depends on the present camera and zoom. Work the point out
    // again after either has changed.
    IntPoint InView(const Vector3& point)
    {
        const PixelPoint at = OnScreen(point);
        return Doc().ScreenToView({at.x, at.y});
    }

    // Full magenta and yellow without cyan or black: red light stays strong while green and blue
    // vanish.
    const ColorValue kRed = ColorValue::Process(0, 1, 1, 0);
};

// Compares channels with one another instead of with a fixed colour, so shading and blending with
// paper do no harm. 0xFF8080 passes, as 255 > 148 and 128 < 148. Yellow 0xFFFF00 fails by its
// green, white because red must exceed blue by more than 20, and a red as dark as 0x140000 for the
// same reason.
bool IsRed(uint32_t pixel)
{
    return (pixel >> 16 & 255) > (pixel & 255) + 20 && (pixel >> 8 & 255) < (pixel & 255) + 20;
}

// Four bytes make a pixel; the first is left out and the others are red, green and blue. Rows are
// found by rowBytes, not by the width. Nothing checks x and y, so they must lie within the
// picture.
uint32_t PixelOf(const RasterArt& picture, int32_t x, int32_t y)
{
    const uint8_t* const bytes = picture.raster->pixels + y * picture.raster->rowBytes + 4 * x;
    return bytes[1] << 16 | bytes[2] << 8 | bytes[3];
}

// The right and bottom sides are the last pixels inside, not one past them: a single point at 5, 7
// turns kNothing into {5, 7, 5, 7}.
void Extend(PixelRect& box, PixelPoint p)
{
    box = {std::min(box.left, p.x), std::min(box.top, p.y), std::max(box.right, p.x), std::max(box.bottom, p.y)};
}

// The side that is furthest off decides, so one misplaced edge can't be hidden by three good ones.
int32_t Distance(const PixelRect& a, const PixelRect& b)
{
    return std::max({std::abs(a.left - b.left), std::abs(a.top - b.top), std::abs(a.right - b.right),
                     std::abs(a.bottom - b.bottom)});
}

// A box turned inside out, which takes the place of the first point given to Extend. Points must
// not be negative, as right and bottom start at 0. If no point comes, it stays far from a real box
// and a comparison by Distance fails, as it should when nothing was drawn.
constexpr PixelRect kNothing = {INT16_MAX, INT16_MAX, 0, 0};

TEST_F(RasterView, CornersLieWhereTheWireframeHasThem)
{
    ShowRaster(NewBox({}, {160, 160, 160}));
    Paint(Object(0), AddPaint(kRed));
    for (const float lens : {0, 20, 50}) {
        Doc().ApplyPreset(lens, StandardViewAngles[6], 10);
        Refresh();
        PixelRect drawn = kNothing, corners = kNothing;
        // The three bits of i choose the signs of x, y and z: 5 is binary 101 and gives 80, -80,
        // 80.
        for (int i = 0; i < 8; ++i)
            Extend(corners, OnScreen({i & 1 ? 80.f : -80, i & 2 ? 80.f : -80, i & 4 ? 80.f : -80}));
        const PixelRect view = WindowRectOf(Doc().viewHandle);
        for (int32_t y = view.top; y < view.bottom; ++y) {
            for (int32_t x = view.left + 100; x < view.right; ++x) { // beside the tools
                if (IsRed(screen->Picture().Row(y)[x]))
                    Extend(drawn, {x, y});
            }
        }
        // Two pixels of tolerance for rounding and for edge pixels too pale to count as red.
        EXPECT_LE(Distance(drawn, corners), 2) << lens;
        EXPECT_EQ(StalePixels(), 0);
    }
}

TEST_F(RasterView, ShowsWhatTheVectorViewShows)
{
    const struct {
        const char* name;
        GObject* solid;
        bool hasArt;
    } cases[] = {
        {"holes", NewBevelledLetter('B'), false},
        {"torus", NewTorus({}, 120, 40), false},
        {"cone", NewCone({}, 120, 240), false},
        {"art-on-box", NewBox({}, {200, 200, 200}), true},
        {"art-on-cylinder", NewCylinder({}, 120, 240), true},
        {"art-on-ball", NewSphere({}, 150), true},
        {"cut-by-near", NewBox({0, 0, -400}, {300, 20, 4000}), true},
    };
    // The two light differently, so pixels count as paper, gray, red or yellow.
    const auto kindOf = [](uint32_t pixel) {
        // The order of the questions matters. Paper comes first, since 255 < 275 would make it
        // gray. Then 0x808080 is gray, as 128 < 148, and what is neither gray nor red, such as
        // 0xFFFF00, is left as yellow.
        const uint32_t red = pixel >> 16 & 255, blue = pixel & 255;
        return (pixel & kPaper) == kPaper ? 0 : red < blue + 20 ? 1 : IsRed(pixel) ? 2 : 3;
    };
    for (const auto& c : cases) {
        KeepScriptRunning();
        ShowAlone(c.solid, kShadeDiffuse);
        if (c.hasArt)
            MapPaths(kRasterRGB);
        // No view is chosen here: the pixels are those of the view that ShowAlone and MapPaths
        // leave. They must be copied now, because the switch below replaces them.
        const std::vector<uint32_t> vector = ViewPixels();
        SavePicture(std::string(c.name) + "-vector");
        ChooseViewType(kViewNameRaster);
        SavePicture(std::string(c.name) + "-raster");
        const std::vector<uint32_t> raster = ViewPixels();
        int covered = 0, unlike = 0;
        for (size_t i = 0; i < raster.size(); ++i) {
            // Covered counts what is not paper in the vector view alone; unlike counts differences
            // either way, so both missing and surplus parts of the raster picture weigh.
            covered += kindOf(vector[i]) != 0;
            unlike += kindOf(vector[i]) != kindOf(raster[i]);
        }
        EXPECT_TRUE(Doc().IsViewType(kViewNameRaster)) << c.name;
        // One in twenty covered pixels may differ, along edges for instance, and 500 more so that
        // small shapes aren't judged too strictly. With 40000 covered the limit is 2500.
        EXPECT_LT(unlike, covered / 20 + 500) << c.name;
    }
}

TEST_F(RasterView, ARoundPlateWithManyHolesIsRound)
{
    // The samples lie 1.3 inside the rim, which limits how coarsely the circle may be cut. A chord
    // sags by 150 * (1 - cos(180 / n)) degrees: 1.28 for 24 equal sides, which passes, but 1.40
    // for 23, which could let paper show in the middle of a side.
    constexpr float kRadius = 150, kJustWithin = kRadius - 1.3f;
    ArtCompound plate;
    plate.AppendNew(NewPath(CircleText(0, 0, kRadius).c_str()));
    // Seven columns and three rows: hole 16 has the remainder 2 and the quotient 2, so it lies at
    // -30, 30. The outermost reach about 103 from the centre, well short of the samples at 148.7,
    // so paper found there can't be a hole.
    for (int hole = 0; hole < 21; ++hole)
        plate.AppendNew(NewPath(CircleText(30.f * (hole % 7) - 90, 30.f * (hole / 7) - 30, 8, false).c_str()));
    ShowRaster(SolidBuilder().BuildExtrusion(plate, 20));
    Doc().ApplyPreset(0, StandardViewAngles[0], 0);
    Wait();
    SavePicture("plate-raster");
    for (int degrees = 0; degrees < 360; degrees += 3) {
        const double angle = degrees * M_PI / 180;
        EXPECT_NE(ColorAt({float(kJustWithin * std::cos(angle)), float(kJustWithin * std::sin(angle)), 0}), kPaper)
            << degrees;
    }
}

TEST_F(RasterView, TheSideTowardsTheLightIsBrighterAlsoWhenMirrored)
{
    // A mirrored ball has the same shape, so the same pixels must be bright. Only the handedness
    // of its matrix changes, which would swap light and shade if the side a surface faces were
    // taken from it unadjusted.
    for (const float mirror : {1, -1}) {
        GObject* const ball = NewSphere({}, 150);
        Matrix4 place;
        place.Scale(mirror, 1, 1);
        ball->SetMatrix(place);
        ShowRaster(ball);
        SavePicture("ball-raster");
        const PixelPoint middle = OnScreen({});
        // Offsets are in screen pixels from the ball's middle, with y downwards, so the bright
        // sample is at the upper right and the dark one at the lower left.
        const auto blueAt = [&](int32_t x, int32_t y) {
            return screen->Picture().Row(middle.y + y)[middle.x + x] & 255;
        };
        EXPECT_GT(blueAt(70, -70), blueAt(-90, 90) + 60) << mirror;
    }
}

TEST_F(RasterView, NineLightsShineAndFurtherOnesAreLeftOut)
{
    AddBox({});
    Paint(Object(0), AddPaint(ColorValue::Gray(1)));
    (*Doc().scene->lights)[0]->color = {};
    ChooseViewType(kViewNameRaster);
    // The count includes the scene's first light, which was just made dark but still takes a
    // place. The added lights sum to 10 * 0.05 = 0.5 at the end, so they don't reach full
    // brightness by themselves and hide a further gain.
    for (int lights = 2; lights <= 11; ++lights) {
        const uint32_t before = ColorAt({-20, -20, -50});
        Light* const light = new Light;
        light->direction = {0, 0, -1};
        light->color = {0.05f, 0.05f, 0.05f};
        Doc().scene->lights->Append(light);
        Refresh();
        // Checks both directions: up to the ninth light the pixel must get brighter, and the tenth
        // and eleventh must not change it upwards. Packed pixels can be compared as numbers
        // because the box and the lights are gray.
        EXPECT_EQ(ColorAt({-20, -20, -50}) > before, lights <= 9) << lights;
    }
}

// Flattened, huge, piercing one another and reaching behind the eye.
TEST_F(RasterView, NoArrangementOfSolidsMakesTheRenderFail)
{
    GObject* (*const makers[])() = {[] { return NewBox(); }, [] { return NewSphere(); }, [] { return NewCone(); },
                                    [] { return NewBottle(); }, [] { return NewBevelledLetter('B', true); }};
    // The 1 stands there three times so that many solids keep their size. A 0 flattens, -1
    // mirrors, and 0.001 and 40 make extremes of size; the axes are picked separately, so these
    // mix within one solid.
    constexpr float kScales[] = {1, 1, 1, 2, -1, 0, 0.001f, 40};
    constexpr float kLenses[] = {0, 10, 50, 120};
    // Stops after the first failing scene. The generator's sequence is fixed by the standard, so
    // the seed in the message is enough to get the scene again.
    for (uint32_t seed = 1; seed <= Setting("RASTER_SCENES", 3) && !HasFailure(); ++seed) {
        std::mt19937 random(seed);
        const auto pick = [&](const auto& choices) { return choices[random() % std::size(choices)]; };
        const auto angle = [&] { return float(random() % 24 * 15); };
        // From -200 to 200 in steps of 50. The conversion to float comes before the subtraction,
        // since the random number is unsigned and would wrap below zero.
        const auto offset = [&] { return float(random() % 9 * 50) - 200; };
        KeepScriptRunning();
        ShowAlone(pick(makers)(), kShadePhong);
        // The scene is arranged in the wireframe, and the raster view meets it only when it is
        // complete.
        ChooseViewType(kViewNameWireframe);
        MapPaths(kRasterRGB);
        // The first addition is a clone of the solid that just had art mapped on it, so copied art
        // is rendered too.
        for (int i = 0; i < 4; ++i)
            Doc().scene->AddNewChild(i == 0 ? Object(0).Clone() : pick(makers)());
        Paint(Object(2), AddPaint(kRed, kRed));
        for (int i = 0; i < ObjectCount(); ++i) {
            // Values in braces are evaluated from left to right, so a seed gives the same scene
            // with any compiler. As arguments of a function they could be drawn in another order.
            const Vector3 scale = {pick(kScales), pick(kScales), pick(kScales)}, shift = {offset(), offset(), offset()};
            Matrix4 place;
            place.Scale(scale.x, scale.y, scale.z);
            place.RotateX(angle());
            place.RotateY(angle());
            place.Translate(shift.x, shift.y, shift.z);
            Object(i).Transform(place, false);
        }
        const ViewAngles angles = {angle(), angle()};
        Doc().ApplyPreset(pick(kLenses), angles, 0);
        ChooseViewType(kViewNameRaster);
        // A render that is given up can leave the view in the wireframe, as the test of cancelling
        // expects, so the type of view tells how this one ended.
        EXPECT_TRUE(Doc().IsViewType(kViewNameRaster)) << seed;
        SavePicture("raster-random-" + std::to_string(seed));
        // Marked as unchanged, the document can be closed without a question about saving, for
        // which no answer is prepared.
        Doc().ClearChanged();
        Choose(kMenuClose);
    }
}

// Which of the brightest inks it is, in whatever light: a bit for each strong channel, and all of them for paper.
// Nothing where it is too dark to tell.
std::optional<int> HueOf(uint32_t pixel)
{
    const int channels[] = {int(pixel >> 16 & 255), int(pixel >> 8 & 255), int(pixel & 255)};
    const auto [weakest, strongest] = std::ranges::minmax(channels);
    // Too little spread between the channels means gray or dark, which has no hue. Near white the
    // spread is small as well, but a weakest channel of 250 or more lets paper through.
    if (strongest - weakest < 60 && weakest < 250)
        return std::nullopt;
    // Red counts 4, green 2 and blue 1, each if it reaches the middle between the extremes. For
    // 200, 180, 40 the middle is 120, which gives binary 110, so 6 for yellow; pure paper gives 7.
    int hue = 0;
    for (const int channel : channels)
        hue = 2 * hue + (channel >= (weakest + strongest) / 2.0);
    return hue;
}

// Places where all of 3 by 3 pixels have other hues. Along edges two views may differ.
int CountOtherHues(const std::vector<uint32_t>& a, const std::vector<uint32_t>& b, int width)
{
    constexpr int kSide = 3;
    // A pixel without a hue in either picture counts as agreeing, so differences in shading alone
    // are not held against a view.
    const auto differs = [&](int place) {
        const std::optional<int> inA = HueOf(a[size_t(place)]), inB = HueOf(b[size_t(place)]);
        return inA && inB && *inA != *inB;
    };
    int places = 0;
    // The bound keeps the lower right pixel of the square, at place + 2 * width + 2, inside the
    // picture. Squares overlap: a differing patch of 5 by 4 pixels counts 3 * 2 = 6 times, while a
    // strip two pixels wide counts not at all.
    for (int place = 0; place + (kSide - 1) * (width + 1) < int(a.size()); ++place) {
        int pixel = 0;
        // Walks the square row by row and stops at the first pixel that agrees; pixel 5 is the
        // last one of the second row.
        while (pixel < kSide * kSide && differs(place + pixel / kSide * width + pixel % kSide))
            ++pixel;
        places += pixel == kSide * kSide;
    }
    return places;
}

// The two find in different ways what is hidden, so where they differ one of them is wrong.
TEST_F(RasterView, SolidsThatPierceOneAnotherHideTheSameAsInTheVectorView)
{
    GObject* (*const makers[])() = {[] { return NewBox(); },
                                    [] { return NewSphere(); },
                                    [] { return NewCone(); },
                                    [] { return NewTorus(); },
                                    [] { return NewBottle(); },
                                    [] { return NewBevelledLetter('B', true); },
                                    [] { return NewExtrudedLetter('O'); }};
    // Red, green, blue and yellow, which HueOf tells apart as 4, 2, 1 and 6. Each solid has its
    // own, so a wrong one in front changes the hue.
    const ColorValue inks[] = {ColorValue::Process(0, 1, 1, 0), ColorValue::Process(1, 0, 1, 0),
                               ColorValue::Process(1, 1, 0, 0), ColorValue::Process(0, 0, 1, 0)};
    constexpr float kLenses[] = {0, 10, 50, 90};
    for (uint32_t seed = 1; seed <= Setting("RASTER_SCENES", 3); ++seed) {
        std::mt19937 random(seed);
        const auto pick = [&](const auto& choices) { return choices[random() % std::size(choices)]; };
        const auto upTo = [&](int most) { return float(random() % unsigned(most + 1)); };
        KeepScriptRunning();
        ShowAlone(pick(makers)(), kShadeDiffuse);
        ChooseViewType(kViewNameWireframe);
        for (int i = 0; i < int(std::size(inks)); ++i) {
            if (i > 0)
                Doc().scene->AddNewChild(pick(makers)());
            // Sizes run from 1 to 4 in hundredths, the same along all axes, and positions from
            // -150 to 150 after the shift below. The solids are thus crowded together and often
            // pierce one another. The drawing order of the numbers is part of what a seed means.
            const float size = 1 + upTo(300) / 100, x = upTo(300), y = upTo(300), z = upTo(300);
            Matrix4 place;
            place.Scale(size, size, size);
            place.RotateX(upTo(360));
            place.RotateY(upTo(360));
            place.Translate(x - 150, y - 150, z - 150);
            Object(i).Transform(place, false);
            Paint(Object(i), AddPaint(inks[i]));
        }
        const ViewAngles angles = {upTo(360), upTo(180) - 90};
        Doc().ApplyPreset(pick(kLenses), angles, 0);

        // Both views show the same unchanged scene and camera; the vector pixels are copied before
        // the second switch.
        ChooseViewType(kViewNameVector);
        SavePicture("hidden-" + std::to_string(seed) + "-vector");
        const std::vector<uint32_t> vector = ViewPixels();
        ChooseViewType(kViewNameRaster);
        SavePicture("hidden-" + std::to_string(seed) + "-raster");
        const PixelRect view = WindowRectOf(Doc().viewHandle);
        // A few squares are forgiven, but a face wrongly shown or hidden over a larger area goes
        // beyond 30 at once.
        EXPECT_LE(CountOtherHues(vector, ViewPixels(), view.right - view.left), 30) << "scene " << seed;
        Doc().ClearChanged();
        Choose(kMenuClose);
    }
}

// The bore of both; the first has a larger outer wall, which is cut more finely.
TEST_F(RasterView, OfTwoWallsInOnePlaceTheLaterSolidShows)
{
    // The profile gives distances from the axis as x. Both profiles start at 50, so the inner
    // walls coincide, while the outer ones lie at 150 and 58.
    const auto newHalfTube = [](const char* profile) {
        RevolveParams half;
        half.SetAngle(180); // behind the axis
        return half.RevolveArt(*NewOutline({profile}));
    };
    ShowRaster(newHalfTube("50 -100 m 50 100 L 150 100 L 150 -100 L 50 -100 L z"));
    GObject* const lining = newHalfTube("50 -100 m 50 100 L 58 100 L 58 -100 L 50 -100 L z");
    Paint(*lining, AddPaint(kRed));
    // Must be added after the wide tube: with equal depth, the order in the scene is what decides.
    Doc().scene->AddNewChild(lining);
    Doc().ApplyPreset(0, StandardViewAngles[0], 0);
    Wait();
    SavePicture("lining-raster");
    for (float x = -45; x <= 30; ++x) // beyond it is dark
        EXPECT_TRUE(IsRed(ColorAt({x, -50, 0}))) << x;
}

// Their fronts lie in one plane, where the later solid shows.
TEST_F(RasterView, BlocksShowInTheGroundSlabTheyStandIn)
{
    constexpr int kScale = 4, kBlocks = 24, kAcross = 6, kPoints = 7; // along a side
    AddBox({}, {600, 420, 12});
    // Six blocks to a row, four rows. Block 8 has the remainder 2 and the quotient 1, so it is
    // centred at -50, -50. All stay within the slab of 600 by 420.
    const auto middleOf = [](int block) {
        return Vector3(95.f * (block % kAcross) - 240, 100.f * (block / kAcross) - 150, 0);
    };
    for (int block = 0; block < kBlocks; ++block) {
        AddBox(middleOf(block), {75, 75, 12});
        Paint(Object(block + 1), AddPaint(kRed));
    }
    ChooseViewType(kViewNameRaster);
    for (const float lens : {0, 10, 50}) {
        Doc().ApplyPreset(lens, StandardViewAngles[6], 0);
        // The rectangle is worked out anew for each lens, since the preset moves the scene in the
        // view. It measures 700 by 600, so the picture has 2800 by 2400 pixels.
        const IntPoint middle = InView({}), corner = {middle.x - 350, middle.y - 300};
        std::unique_ptr<RasterArt> picture;
        ASSERT_EQ(Export(picture, {corner.x, corner.y, middle.x + 350, middle.y + 300}, kScale), kOffscreenDone);
        int hidden = 0;
        // One counter covers blocks and points: i = 100 is block 2, as 100 / 49 = 2, with column 2
        // and row 0, so the offset -10, -30. Points go up to 30 from the middle, 7.5 short of the
        // block's edge, and lie at z = -6, where both fronts are.
        for (int i = 0; i < kBlocks * kPoints * kPoints; ++i) {
            const Vector3 onFront(10.f * (i % kPoints) - 30, 10.f * (i / kPoints % kPoints) - 30, -6);
            const IntPoint at = InView(middleOf(i / (kPoints * kPoints)) + onFront);
            hidden += !IsRed(PixelOf(*picture, (at.x - corner.x) * kScale, (at.y - corner.y) * kScale));
        }
        EXPECT_EQ(hidden, 0) << lens;
    }
}

// The three boxes differ only in paint: filled, filled and stroked, stroked alone. The red board
// behind them has next to no green, so the green that is measured comes from the gray fill.
TEST_F(RasterView, WhatIsStrokedOrUnfilledLetsThroughWhatLiesBehind)
{
    AddBox({0, 0, 200}, {500, 200, 20});
    Paint(Object(0), AddPaint(kRed));
    const int32_t paints[] = {AddPaint(ColorValue::Gray(1)), AddPaint(ColorValue::Gray(1), kRed), AddPaint({}, kRed)};
    for (int i = 0; i < 3; ++i) {
        AddBox({150.f * i - 140, 20, 0});
        Paint(Object(i + 1), paints[i]);
    }
    ChooseViewType(kViewNameRaster);
    SavePicture("see-through-raster");
    const auto greenAt = [&](float x) { return int(ColorAt({x, 20, 0}) >> 8 & 255); };
    EXPECT_GT(greenAt(-140), 150);
    // Each stroked face covers half of what is behind it. Two faces give 1/2 + 1/4 = 3/4 of the
    // gray and leave a quarter to the red board, so a green of 200 becomes about 150.
    EXPECT_NEAR(greenAt(10), greenAt(-140) * 3 / 4, 10) << "through two faces";
    // The second point lies below the box, on the bare board: an unfilled box must not tint what
    // is seen through it.
    EXPECT_EQ(ColorAt({160, 20, 0}), ColorAt({160, -80, 0}));
}

TEST_F(RasterView, FlatArtShowsFromEverySideUnlessItIsHidden)
{
    Matrix4 turned;
    turned.RotateZ(45);
    turned.RotateY(30);
    AddFlatArt({}, std::nullopt); // has no texture, and must not take the next one's
    AddFlatArt(turned, kRed);
    ChooseViewType(kViewNameRaster);
    // Quarter turns, so that the disc is seen from the back as well as from the front.
    for (const float horizontal : {10, 100, 190, 280}) {
        ViewAngles angles = StandardViewAngles[6];
        angles.horizontal = horizontal;
        Doc().ApplyPreset(50, angles, 0);
        Wait();
        EXPECT_TRUE(IsRed(ColorAt({0, -30, 0}))) << horizontal;
    }
    SavePicture("flat-art-raster");
    // Hidden art must vanish from the picture and from what a click can hit, so the same place is
    // tried for both.
    Choose(kMenuSelectAll);
    Choose(kMenuHideSelection);
    EXPECT_FALSE(IsRed(ColorAt({0, -30, 0})));
    Click(OnScreen({0, -30, 0}));
    EXPECT_EQ(Selected(), "");
}

TEST_F(RasterView, ThinLinesOfFlatArtAreOfOneColorAndAsDarkWhereverTheyLie)
{
    ArtGObject* const placed = new ArtGObject;
    placed->SetArt(new ArtList);
    // The lines are half a unit thick and start at different fractions of a unit, so they fall
    // differently on the rows of pixels.
    for (const float y : {-60.0f, -40.25f, -20.5f, 20.75f}) {
        Art* const line = MakeRectanglePath({-100, y, 100, y + 0.5f});
        line->SetAttrIndex(Doc().scene->attributeTable.get(), AddPaint(kRed), false);
        placed->GetArt()->Append(line);
    }
    Doc().scene->AddNewChild(placed);
    ChooseViewType(kViewNameRaster);
    SavePicture("flat-lines-raster");
    for (const float middle : {-60, -40, -20, 21}) {
        int ink = 0;
        for (float y = middle - 3; y <= middle + 3; ++y) {
            const uint32_t pixel = ColorAt({-50, y, 0});
            // Red ink mixed with white paper keeps its red channel full. A lower value would mean
            // that something dark had been mixed in at the edge of the art.
            EXPECT_GE(pixel >> 16, 250u) << std::hex << pixel;
            // Adds up the missing blue across the line, so it doesn't matter how the ink is
            // spread: two rows with a blue of 195 give 60 + 60 = 120, as does one with 135.
            ink += 255 - (pixel & 255);
        }
        EXPECT_GT(ink, 100) << middle;
    }
}

// Nobody tells of these changes.
TEST_F(RasterView, FlatArtIsPaintedAgainWheneverItLooksDifferentAndOnlyThen)
{
    AddFlatArt({}, kRed);
    ChooseViewType(kViewNameRaster);
    PaintAttributeTable& paints = *Doc().scene->attributeTable;
    Art& disc = *(*static_cast<ArtGObject&>(Object(0)).GetArt())[0];
    // Static, because the replacement is a plain function and its lambda can't capture. The former
    // function is kept so that the replacement can count and still hand out a real port.
    static int paintings;
    static const auto newPort = NewGfxPortForRaster;
    const ScopedValue counted(NewGfxPortForRaster, [](RasterData& pixels) {
        paintings += pixels.Width() > 1; // others ask for a colour
        return newPort(pixels);
    });
    Pattern* const pattern = new Pattern("tiles");
    ArtPath* const tile = MakeRectanglePath({0, 0, 10, 10});
    pattern->tileBounds = {0, 0, 10, 10};
    ASSERT_TRUE(pattern->CreateArt());
    tile->SetAttrIndex(&paints, AddPaint(ColorValue::Gray(0.2f)), false);
    pattern->artwork->AppendChild(tile);
    // The cases build on one another and must keep their order. Returning to red, by colour or by
    // showing the art again, expects no painting, since the red picture was painted before and can
    // serve again. The last case edits only the tile's paint, which the disc uses indirectly
    // through its pattern.
    const struct {
        const char* what;
        std::function<void()> change;
        bool isRed, isPainted;
    } cases[] = {
        {"nothing", [] {}, true, false},
        {"other paint", [&] { disc.SetAttrIndex(&paints, AddPaint(ColorValue::Gray(0.5f)), false); }, false, true},
        {"the paint's colour", [&] { paints.Edit(disc.GetAttrIndex()).fillColor = kRed; }, true, false},
        {"hidden", [&] { disc.SetFlags(kArtHidden); }, false, true},
        {"shown again", [&] { disc.ClearFlags(kArtHidden); }, true, false},
        {"a pattern", [&] { paints.Edit(disc.GetAttrIndex()).fillColor.SetPattern(pattern); }, false, true},
        {"nothing but the patterned picture", [] {}, false, false},
        {"the pattern's art", [&] { paints.Edit(tile->GetAttrIndex()).fillColor = kRed; }, true, true},
    };
    for (const auto& c : cases) {
        c.change();
        // Reset after the change and before the refresh, so that only painting done for this
        // drawing is counted.
        paintings = 0;
        Refresh();
        EXPECT_EQ(IsRed(ColorAt({0, -30, 0})), c.isRed) << c.what;
        EXPECT_EQ(paintings > 0, c.isPainted) << c.what;
    }
    // Gives up the reference that came with new, after the last case that needs the pattern.
    pattern->Release();
}

TEST_F(RasterView, APictureOfAnotherPartOfArtworkIsAnother)
{
    AddFlatArt({}, kRed);
    // Both parts have the same size and give 64 by 64 pixels; only their position differs. The
    // unit square has the disc at its middle, the square diagonally beyond it is blank, so a
    // picture kept for the first must not be returned for the second.
    for (const auto& [part, isPainted] : {std::pair{Rect2D{0, 0, 1, 1}, true}, {{1, 1, 2, 2}, false}}) {
        const std::unique_ptr<RasterArt> picture(
            static_cast<ArtGObject&>(Object(0)).RenderPreview(part, 64, 64, *Doc().scene->attributeTable));
        EXPECT_EQ(IsRed(PixelOf(*picture, 32, 32)), isPainted);
    }
}

TEST_F(RasterView, AnEmptySceneOrOneBesideThePageIsAnEmptyPicture)
{
    // The vector view of the empty scene is the measure for an empty raster picture, so it has to
    // be copied before anything is added.
    ChooseViewType(kViewNameVector);
    const std::vector<uint32_t> empty = ViewPixels();
    ChooseViewType(kViewNameRaster);
    AddBox({});
    EXPECT_GT(PixelsUnlike(empty), 9000);
    Choose(kMenuUndo);
    EXPECT_EQ(PixelsUnlike(empty), 0);
    AddBox({3000, 0, 0});
    Refresh();
    EXPECT_EQ(PixelsUnlike(empty), 0);
    EXPECT_TRUE(Doc().IsViewType(kViewNameRaster));
}

TEST_F(RasterView, RevertingShowsTheSavedScene)
{
    ShowRaster(NewBox());
    SaveAs("a.vsc");
    const std::vector<uint32_t> saved = ViewPixels();
    AddSphere({100, 0, 0});
    // The answer has to be ready before the command, which asks while it runs.
    AnswerAlert(kAlertYes);
    Choose(kMenuRevert);
    EXPECT_LT(PixelsUnlike(saved), 100) << "the file rounds its numbers";
}

TEST_F(RasterView, AClickTakesTheNearestThingUnderIt)
{
    AddBox({0, 0, 200}, {400, 400, 20});
    AddSphere({100, 100, 0});
    Doc().scene->AddNewChild(NewExtrudedLetter('O'));
    Matrix4 aside;
    aside.Translate(-100, -100, 0);
    AddFlatArt(aside, kRed);
    ChooseViewType(kViewNameRaster);
    // The names are indices in the scene: 0 is the plate behind, 1 the ball, 2 the letter and 3
    // the disc. The point 145, 145 is 45 from the ball's middle along each axis but 64 in a
    // straight line, so it misses the ball and takes the plate. The point 40, 50 goes through the
    // hole of the letter, and 230 is past the plate's edge at 200.
    const std::pair<Vector3, const char*> cases[] = {
        {{120, 125, 0}, "1"}, {{145, 145, 0}, "0"},  {{6, 50, 0}, "2"},
        {{40, 50, 0}, "0"},   {{-100, -90, 0}, "3"}, {{230, 0, 0}, ""},
    };
    for (const int16_t zoom : {kMenuZoomOut, kMenuZoomIn}) {
        Choose(zoom);
        for (const auto& [point, selected] : cases) {
            // The place is worked out after the zoom, as the same scene point now has another
            // pixel.
            Click(OnScreen(point));
            EXPECT_EQ(Selected(), selected) << point.x << ", " << point.y;
        }
    }
}

TEST_F(RasterView, WithoutALensAClickTakesWhatLiesInFrontOfTheEye)
{
    // Without perspective no distance is too near. Smaller z is nearer to the viewer, so the ball
    // at -30000 must win over the one at -20000.
    Doc().GetCamera().SetLens(0);
    AddSphere({0, 0, -20000});
    AddSphere({0, 0, -30000});
    ChooseViewType(kViewNameRaster);
    Click(OnScreen({10, 10, 0}));
    EXPECT_EQ(Selected(), "1");
}

TEST_F(RasterView, ThroughALensAClickTakesAFloorThatReachesBehindTheEye)
{
    // The floor runs from z = -3000 to 3000 with its top at y = -90. The clicks below try that
    // top, the ball standing before it, and the empty space above.
    AddBox({0, -100, 0}, {1000, 20, 6000});
    AddSphere({});
    Doc().ApplyPreset(35, StandardViewAngles[0], 0);
    ChooseViewType(kViewNameRaster);
    for (const auto& [point, selected] :
         {std::pair{Vector3(0, -90, -300), "0"}, {{10, 10, -45}, "1"}, {{0, 200, 0}, ""}}) {
        Click(OnScreen(point));
        EXPECT_EQ(Selected(), selected) << point.y;
    }
}

TEST_F(RasterView, ADraggedSolidStaysUnderTheHandAtAnyZoom)
{
    ShowRaster(NewBox());
    Doc().ApplyPreset(50, StandardViewAngles[0], 0);
    Choose(kMenuZoomOut);
    // Both ends are on the plane of the box's front, so the hand moves by 200 scene units whatever
    // the zoom and lens make of them in pixels. The checks look at the box's position, then at its
    // new place and its old one.
    HoldAndDrag(OnScreen({10, 10, -50}), OnScreen({210, 10, -50}));
    EXPECT_NEAR(Object(0).Bounds().GetCenter().x, 200, 3);
    EXPECT_NE(ColorAt({210, 10, -50}), kPaper);
    EXPECT_EQ(ColorAt({-20, 20, -50}), kPaper);
}

TEST_F(RasterView, ACancelGivesWayToTheWireframeWithoutAnAlert)
{
    AddSphere({});
    for (const bool hasPolygons : {true, false}) { // without any, it is the rows that ask
        if (!hasPolygons) {
            Choose(kMenuSelectAll);
            Choose(kMenuHideSelection);
        }
        // The view is the wireframe at this point in both rounds: at first because none was chosen
        // yet, then because the cancelled render fell back to it.
        const std::vector<uint32_t> wireframe = ViewPixels();
        ChooseViewType(kViewNameRaster);
        {
            const CancelledOperation operation;
            const ScopedValue showsProgress(plugInProgressSwitch, true);
            std::unique_ptr<RasterArt> picture;
            EXPECT_EQ(Export(picture, Doc().GetContentRect(), 1), kOffscreenCancelled);
            // The notice makes a new drawing due and UpdateWindow has it painted at once, while
            // the cancelling still lasts. Left to the wait below, it would come after the end of
            // the block and run undisturbed.
            Doc().DoCommand(new DocumentChangeNotice);
            UpdateWindow(Doc().viewHandle);
        }
        Wait();
        EXPECT_TRUE(Doc().IsViewType(kViewNameWireframe));
        EXPECT_FALSE(ProgressDialog::Current());
        EXPECT_EQ(PixelsUnlike(wireframe), 0);
    }
}

TEST_F(RasterView, ALargePictureShowsAConeInABoxWithASmoothEdgeAndEvenShading)
{
    constexpr float kScale = 4;
    ShowRaster(NewBox({}, {160, 160, 160}));
    // The cone's axis is 30 behind the front of the box at z = -80, so the cone comes out of that
    // face only where its radius exceeds 30.
    GObject* const cone = NewCone({0, 0, -50}, 60, 140);
    Paint(*cone, AddPaint(kRed));
    Doc().scene->AddNewChild(cone);
    Doc().ApplyPreset(10, StandardViewAngles[0], 0); // from far away
    const IntPoint tip = InView({0, 70, -50}), base = InView({0, -70, -50});
    std::unique_ptr<RasterArt> picture;
    ASSERT_EQ(Export(picture, {tip.x - 60, tip.y, tip.x + 60, base.y}, kScale), kOffscreenDone);

    // The first red pixel of a row, or the picture's width if the row has none.
    const auto leftOf = [&](int32_t y) {
        int32_t x = 0;
        while (x < picture->raster->Width() && !IsRed(PixelOf(*picture, x, y)))
            ++x;
        return x;
    };
    constexpr int kStep = 20;
    // The visible edge is where the cone cuts the flat front of the box, a curve that straightens
    // towards the base. From row 340 on, each edge must lie within 2 pixels of the middle between
    // those 20 rows above and below, which jagged steps would not.
    for (int32_t y = 340; y + 2 * kStep < picture->raster->Height() - 20; ++y) {
        const int32_t x = leftOf(y + kStep);
        EXPECT_NEAR(x, (leftOf(y) + leftOf(y + 2 * kStep)) / 2.0, 2) << y;
    }
    const auto redAt = [&](int32_t x) { return int(PixelOf(*picture, x, 200) >> 16); };
    for (int32_t x = leftOf(200) + 3; x < picture->raster->Width() / 2; ++x)
        EXPECT_NEAR(redAt(x), (redAt(x - 1) + redAt(x + 1)) / 2.0, 1) << x;
}

TEST_F(RasterView, ThePaintsThatPastingHasGatheredLeaveRoomForTheRest)
{
    // The digits of i become the three inks, so all thousand paints differ: 427 gives 0.7, 0.2 and
    // 0.4. The only one in use comes after them and must still be found.
    for (int i = 0; i < 1000; ++i)
        AddPaint(ColorValue::Process(i % 10 / 10.f, i / 10 % 10 / 10.f, i / 100 / 10.f, 0.5f));
    AddBox({});
    Paint(Object(0), AddPaint(kRed));
    ChooseViewType(kViewNameRaster);
    EXPECT_TRUE(IsRed(ColorAt({20, 20, -50})));
}

TEST_F(RasterView, AnExportIsFilledToItsEdgesAndTakesOnlyTheSelectionIfAsked)
{
    AddBox({}, {1400, 1400, 10});
    Paint(Object(0), AddPaint(kRed));
    ChooseViewType(kViewNameRaster);
    const IntRect pasteboard = Doc().GetContentRect();
    for (const float scale : {0.25f, 1.f, 1.5f}) {
        std::unique_ptr<RasterArt> picture;
        // A strip in the upper right corner of the pasteboard, 400 by 40, which the box covers
        // entirely. Its last row and column would stay white if the size were rounded differently
        // from the drawing.
        ASSERT_EQ(
            Export(picture, {pasteboard.right - 400, pasteboard.top, pasteboard.right, pasteboard.top + 40}, scale),
            kOffscreenDone);
        const int32_t right = picture->raster->Width() - 1, bottom = picture->raster->Height() - 1;
        for (const auto& [x, y] : {std::pair{0, 0}, {right, 0}, {0, bottom}, {right, bottom}})
            EXPECT_TRUE(IsRed(PixelOf(*picture, x, y))) << scale << ": " << x << ", " << y;
    }

    std::unique_ptr<RasterArt> picture;
    // Starts 20 to the left of the pasteboard and 10 above it, so pixel 0, 0 is outside, 20, 10 is
    // the pasteboard's own corner and 39, 19 the last pixel.
    ASSERT_EQ(
        Export(picture, {pasteboard.left - 20, pasteboard.top - 10, pasteboard.left + 20, pasteboard.top + 10}, 1),
        kOffscreenDone);
    EXPECT_TRUE(IsRed(PixelOf(*picture, 0, 0))) << "beside the pasteboard";
    EXPECT_TRUE(IsRed(PixelOf(*picture, 20, 10)) && IsRed(PixelOf(*picture, 39, 19)));
    // Nothing is selected, so the export succeeds but shows only paper where the box is.
    ASSERT_EQ(Export(picture, {100, 100, 110, 110}, 1, kOffscreenSelection), kOffscreenDone);
    EXPECT_EQ(PixelOf(*picture, 5, 5), kPaper);
}

// Where the host cannot paint the flat art, the box behind it shows.
TEST_F(RasterView, AnExportThatRunsOutOfMemoryFailsOrShowsTheSolid)
{
    AddBox({0, 0, 200}, {300, 300, 20});
    Paint(Object(0), AddPaint(kRed));
    AddFlatArt({}, ColorValue::Gray(0));
    ChooseViewType(kViewNameRaster);
    // The distance 78 from the middle is outside the disc's radius of 60, though each coordinate
    // is below 60.
    const IntPoint corner = InView({55, 55, 0}); // of the art's rectangle, beside the disc
    const ScopedValue withoutProgress(plugInProgressSwitch, false);
    int failed = 0;
    // Each round lets one more allocation succeed before one fails, starting with the very first.
    // When the fault no longer strikes, the export has run through undisturbed and every point of
    // failure has been tried.
    for (int successes = 0; !HasFailure(); ++successes) {
        KeepScriptRunning();
        std::unique_ptr<RasterArt> picture;
        const AllocationFault fault(successes, 1);
        if (Export(picture, {corner.x, corner.y, corner.x + 8, corner.y + 8}, 0.25f) == kOffscreenDone)
            EXPECT_TRUE(IsRed(PixelOf(*picture, 1, 0))) << successes;
        else
            ++failed;
        if (!fault.Struck())
            break;
    }
    EXPECT_GT(failed, 0);
}

TEST_F(RasterView, SolidsLargerThanThePasteboardArePicturedWholeAsInTheDraftView)
{
    for (const float lens : {0, 50})
        for (const int view : {kViewNameRaster, kViewNameDraft}) {
            SCOPED_TRACE(testing::Message() << lens << ", " << view);
            KeepScriptRunning();
            ShowAlone(NewBox({150, 0, 0}, {2200, 1400, 1}), kShadeFlat);
            Paint(Object(0), AddPaint(kRed));
            Doc().ApplyPreset(lens, StandardViewAngles[0], 0);
            ChooseViewType(view);
            const Rect2D area = PictureAreaOf(Doc(), *Doc().scene, false);
            // The box is 1 thick and seen from the front, so the area must have its proportions.
            // The picture of 440 by 280 has them too, at 5 units to a pixel, and so the box has to
            // fill it up to the corners.
            EXPECT_NEAR((area.x1 - area.x0) / (area.y1 - area.y0), 2200. / 1400, 0.01);
            EXPECT_GT(area.x1 - area.x0, 1500);
            std::unique_ptr<RasterArt> picture;
            ASSERT_EQ(PictureOfArea(Doc(), picture, area, kOffscreenScene, 440, 280), kOffscreenDone);
            for (const auto& [x, y] : {std::pair{1, 1}, {438, 1}, {1, 278}, {438, 278}, {220, 140}})
                EXPECT_TRUE(IsRed(PixelOf(*picture, x, y))) << x << ", " << y;
        }
}

TEST_F(RasterView, WithoutPerspectiveNothingIsTooNearToBeSeenInAnyView)
{
    AddBox({0, 0, 0}, {200, 200, 3000});
    AddBox({100, 0, -5000}, {200, 100, 100});
    // The only solid that isn't red. If the long box were cut open near the viewer, this one would
    // show at x = -50.
    AddBox({0, 0, 0}, {150, 150, 150}); // within the first
    Paint(Object(0), AddPaint(kRed));
    Paint(Object(1), AddPaint(kRed));
    Doc().ApplyPreset(0, StandardViewAngles[0], 0);
    for (const int view : {kViewNameVector, kViewNameRaster, kViewNameDraft}) {
        ChooseViewType(view);
        for (const float x : {-50.f, 50.f, 150.f})
            EXPECT_TRUE(IsRed(ColorAt({x, 20, 0}))) << view << ", " << x;
        if (view == kViewNameVector)
            continue;
        const Rect2D area = PictureAreaOf(Doc(), *Doc().scene, false);
        // From -100, the left side of the long box, to 200, the right side of the one far in
        // front. With 300 pixels across, the columns 50, 150 and 250 are the same places as -50,
        // 50 and 150 above.
        EXPECT_NEAR(area.x1 - area.x0, 300, 1) << view;
        std::unique_ptr<RasterArt> picture;
        ASSERT_EQ(PictureOfArea(Doc(), picture, area, kOffscreenScene, 300, 200), kOffscreenDone);
        for (const int x : {50, 150, 250})
            EXPECT_TRUE(IsRed(PixelOf(*picture, x, 100))) << view << ", " << x;
    }
}

TEST_F(RasterView, ASelectedGroupIsExportedWithAllItsMembersAndNothingElse)
{
    AddBox({-100, 0, 0});
    AddBox({100, 0, 0});
    AddBox({0, 200, 0});
    for (int i = 0; i < 3; ++i)
        Paint(Object(i), AddPaint(kRed));
    ChooseViewType(kViewNameRaster);
    Choose(kMenuSelectAll);
    // Takes the third box out of the selection, so that the group holds the other two. The group
    // stays as one object beside it, hence the count of 2.
    Object(2).ToggleSelection();
    Choose(kMenuGroup);
    ASSERT_EQ(ObjectCount(), 2);
    const auto isExported = [&](const Vector3& point) {
        const IntPoint at = InView(point);
        std::unique_ptr<RasterArt> picture;
        // The result is asked first, since there may be no picture to read after a failure.
        return Export(picture, {at.x, at.y, at.x + 4, at.y + 4}, 1, kOffscreenSelection) == kOffscreenDone &&
               IsRed(PixelOf(*picture, 2, 2));
    };
    EXPECT_TRUE(isExported({-100, 0, 0}) && isExported({100, 0, 0}));
    EXPECT_FALSE(isExported({0, 200, 0}));
}

TEST_F(RasterView, TheExportCommandWritesThePicture)
{
    AddBox({});
    Paint(Object(0), AddPaint(kRed));
    ChooseViewType(kViewNameRaster);
    const ScopedValue<decltype(AskPictureSize)> sizeQuestion(AskPictureSize, [](int32_t, PictureSize& size) {
        size = {200, 200, 72};
        return true;
    });
    const auto& formats = app->fileFormatRegistry->Formats(FileFormatRegistry::kExportable);
    // The dialog counts its formats from 1, so the position in the list is raised by one. Both
    // answers must be in place before the command is chosen.
    AnswerFileDialog("a.bmp", std::ranges::find(formats, kFileTypeBitmap, &FileFormat::GetType) - formats.begin() + 1);
    Choose(kMenuExport);
    const std::string file = folder.Read("a.bmp");
    ASSERT_GE(file.size(), 200u * 200 * 3);
    const Rect2D area = PictureAreaOf(Doc(), *Doc().scene, false);
    // The front of the box measures 100 by 100, and its share of the area is its share of the
    // 40000 pixels: in an area of 200 by 200 it would be 10000. Each red pixel has two bytes of
    // zero, and the tolerance allows for zeros elsewhere in the file and for the edges.
    const double redPixels = 200.0 * 200 * 100 * 100 / (area.x1 - area.x0) / (area.y1 - area.y0);
    EXPECT_NEAR(std::ranges::count(file, 0), 2 * redPixels, 2500) << "red has neither green nor blue";
}

TEST_F(RasterView, AnExportOfFourThousandPixelsHasItsEdgesInPlace)
{
    AddBox({}, {700, 40, 10});
    Paint(Object(0), AddPaint(kRed));
    ChooseViewType(kViewNameRaster);
    const IntPoint middle = InView({});
    std::unique_ptr<RasterArt> picture;
    ASSERT_EQ(Export(picture, {middle.x - 400, middle.y - 30, middle.x + 400, middle.y + 30}, 5), kOffscreenDone);
    ASSERT_EQ(picture->raster->Width(), 4000);
    PixelRect drawn = kNothing;
    for (int32_t y = 0; y < picture->raster->Height(); ++y) {
        for (int32_t x = 0; x < picture->raster->Width(); ++x) {
            if (IsRed(PixelOf(*picture, x, y)))
                Extend(drawn, {x, y});
        }
    }
    // Five pixels to a unit: the box starts 400 - 350 = 50 units from the left, so at 250, and
    // ends before 3750. From top to bottom it goes from (30 - 20) * 5 = 50 to just before 250.
    EXPECT_LE(Distance(drawn, {250, 50, 3749, 249}), 2);
}

} // namespace
