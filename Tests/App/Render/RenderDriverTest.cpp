/*
 * Renders small scenes into art and checks what comes out, what is reported on the way and what is
 * left after a failure. Onlooker takes the place of the global user interface to count calls and
 * to cancel at a chosen poll, while BusyStudio supplies a scene that keeps much of the renderer at
 * work. The failure tests render once undisturbed, keep that picture, break later renderings at
 * one point after another, and compare object counts and a final picture. The last tests turn
 * lists of art into rasters and look at single pixels.
 */
#include "App/Art/Groups/ArtComplex.h"
#include "App/Art/Paint/Pattern.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Art/UserInterface.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/PlanarMap/FaceRecord.h"
#include "App/Render/ShapePaths.h"
#include "App/System/AllocationFault.h"
#include "App/System/Failure.h"
#include "Tests/App/Art/RasterPort.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Render/Studio.h"
#include "Tests/App/Scene/SmallScenes.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace {

const ColorValue kRed = ColorValue::Process(0, 1, 1, 0);
const ColorValue kBlue = ColorValue::Process(1, 1, 0, 0);

// Takes over the global pointer for its lifetime and then sets it to nobody, not to its
// predecessor, so two of them must not be nested. What it records is read by the tests directly.
struct Onlooker : UserInterface {
    Onlooker() { userInterface = this; }
    ~Onlooker() override { userInterface = &nobody; }

    // Cancels at exactly one poll, counted from 0: with cancelAt = 3 the fourth call says yes. The
    // default -1 matches none. The count runs on from one rendering to the next unless a test
    // resets it.
    bool ProgressPollCancel() override { return polls++ == cancelAt; }
    int32_t ProgressGetValue() override { return value; }
    void ProgressSetValue(int32_t reached) override { value = reached; }
    void ProgressAdd(int32_t steps) override { value += steps; }
    // Either this or the message call below may set the total; the later one counts.
    void ProgressSetTotal(int32_t units) override { total = units; }
    void ProgressSetMessageDirect(int, int32_t units) override { total = units; }
    // Begin and end have to balance, so a rendering that is broken off must still bring this back
    // to 0.
    void BeginBusyCursor() override { ++busy; }
    void EndBusyCursor() override { --busy; }
    void NoMemoryAlert() override { ++alerts; }

    int cancelAt = -1, polls = 0, busy = 0, alerts = 0;
    int32_t value = 0, total = 0;
};

// Every kind of surface, with art, all through each other.
struct BusyStudio : Studio {
    BusyStudio() : Studio(57, 20, 25)
    {
        preferences.blendSteps = 3;
        const int32_t red = Paint(kRed, kShadeDiffuse, kBlue), blue = Paint(kBlue, kShadePhong);
        Add(NewCube("cube"), red).surfaces[0]->AddArtB(Painted(NewSquare(0.2f, 0.2f, 0.5f), blue), 0);
        Add(NewCone({40, 40, -30}, 30, 80), blue).surfaces[0]->AddArtB(Painted(NewSquare(0, 0.2f, 3), red), 0);
        AddRegion("-90 -20 m -90 20 L 90 20 L 90 -20 L -90 -20 L z", blue, Placement({30, 0, 0}, {0, 0, -40}));
        AddPlacedArt(Painted(NewSquare(-80, -80, 90), red), Placement({0, 30, 0}));
        const int32_t stroked = Paint(ColorValue::Gray(1), kShadeFlat, ColorValue::Gray(0));
        // With centres 30 apart and a radius of 30, each ring passes through the middle of the
        // other. The pin at x = -15 - 30 = -45 pierces the first ring's tube and, with radius 4
        // against 6, is thinner than it.
        Add(NewTorus({}, 30, 6), stroked, Placement({}, {-15, 200, 0})); // two links, and a pin through one
        Add(NewTorus({}, 30, 6), stroked, Placement({90, 0, 0}, {15, 200, 0}));
        Add(NewCylinder({-45, 200, 0}, 4, 40), stroked);
    }
};

// Just differences between two such counts mean something, as the studio's own scene and paints
// are included.
unsigned CountObjects()
{
    return CountSceneObjects() + FaceRecord::Pool().ElementsInUse() + PaintAttribute::Pool().ElementsInUse();
}

} // namespace

TEST(RenderDriver, AnEmptySceneGivesNoArtAndInOutlinesAnEmptyGroup)
{
    Studio studio;
    // The scene isn't empty, but nothing in it may be drawn.
    studio.Add(NewCube("hidden"), 0).SetFlags(kObjectHidden);
    ASSERT_TRUE(studio.Render());
    EXPECT_TRUE(studio.art->IsEmpty());

    // Kept as a bare pointer to see that the second rendering goes on with the same table instead
    // of making a new one.
    const PaintAttributeTable* const table = studio.attributes.get();
    studio.isShaded = false;
    ASSERT_TRUE(studio.Render());
    EXPECT_EQ(Describe(*studio.art), "()");
    EXPECT_EQ(studio.attributes.get(), table);
}

TEST(RenderDriver, HiddenArtIsNoPartOfThePicture)
{
    Studio studio(0, 30, 30);
    const int32_t red = studio.Paint(kRed), blue = studio.Paint(kBlue);
    const auto hidden = [&](float size) {
        Art* const square = studio.Painted(NewSquare(size / 5, size / 5, size / 2), red);
        square->SetFlags(kArtHidden);
        return square;
    };
    // Hidden art is tried directly on a surface, inside a group on a surface, and beside visible
    // art in a placed group.
    studio.Add(NewCube("cube"), blue).surfaces[0]->AddArtB(hidden(1), 0);
    studio.Add(NewCone({100, 0, 0}, 30, 80), blue).surfaces[0]->AddArtB(NewGroup({hidden(4)}), 0);
    studio.AddPlacedArt(NewGroup({studio.Painted(NewSquare(-99, -99, 9), blue), hidden(-90)}));
    ASSERT_TRUE(studio.Render());
    EXPECT_EQ(studio.art->GetFlagsUnion() & kArtHidden, 0u);
    // No art at all would pass the check for the flag, so something visible must be there too.
    EXPECT_FALSE(studio.art->IsEmpty());
}

TEST(RenderDriver, OneObjectOfArtForEachComponentWithOnePathOfTheSelectionMarked)
{
    Studio studio(0, 30, 30);
    // The first two cubes run into each other and become one object of art, while the third stands
    // 400 away and becomes another.
    studio.Add(NewCube("a"), 0);
    studio.Add(NewCube("b", {20, 20, 20}), 0);
    studio.Add(NewCube("c", {0, 400, 0}), 0);
    SelectNamed(studio.scene, "c");

    ASSERT_TRUE(studio.Render());
    ASSERT_EQ(studio.art->Count(), 2);
    EXPECT_FALSE((*studio.art)[0]->IsSelected());
    EXPECT_EQ(AsInnerContainer((*studio.art)[1])->children.SelectedCount(), 1);

    // With true just the selected cube is drawn, which its place high above the middle confirms.
    ASSERT_TRUE(studio.Render(true));
    ASSERT_EQ(studio.art->Count(), 1);
    EXPECT_GT((*studio.art)[0]->Bounds().y0, Studio::kMiddle + 200);

    studio.isShaded = false;
    ASSERT_TRUE(studio.Render());
    EXPECT_EQ(studio.art->Count(), 1);
    // Outlines aren't split into components: one object holds all 18 leaves, six for each of the
    // three cubes.
    EXPECT_EQ((*studio.art)[0]->CountLeaves(0, false), 18);
}

TEST(RenderDriver, ProgressFillsTheBarWithoutPassingIt)
{
    Studio studio(57, 30, 30);
    studio.Add(NewCube("a"), 0);
    studio.Add(NewCube("b", {20, 20, 20}), 0);
    const Onlooker user;
    ASSERT_TRUE(studio.Render());
    EXPECT_LE(user.value, user.total);
    // Multiplying before dividing loses less to rounding: three quarters of 10 give 7, while 10 /
    // 4 * 3 would give 6.
    EXPECT_GE(user.value, user.total * 3 / 4);
}

TEST(RenderDriver, ACancelAtAnyPointIsSilentAndLeavesNothingBehind)
{
    BusyStudio studio;
    Onlooker user;
    // This undisturbed rendering yields both the picture to compare with and the number of polls
    // to go through.
    ASSERT_TRUE(studio.Render());
    const std::vector<uint32_t> right = studio.Picture(120).pixels;
    // Art and attributes are dropped first, so that the count below is that of the bare scene, to
    // which a cancelled rendering must return.
    studio.art.reset();
    studio.attributes.reset();

    const unsigned before = CountObjects();
    const int polls = user.polls;
    // The first 40 polls are tried one by one, and then the steps widen, by one more for every 40
    // polls, to save time.
    for (user.cancelAt = 0; user.cancelAt < polls; user.cancelAt += 1 + user.cancelAt / 40) {
        user.polls = 0;
        ASSERT_FALSE(studio.Render()) << user.cancelAt;
        ASSERT_EQ(studio.attributes, nullptr);
        ASSERT_EQ(CountObjects(), before) << user.cancelAt;
    }
    // The user asked for the cancel, so no alert may follow it.
    EXPECT_EQ(user.alerts, 0);
    EXPECT_EQ(user.busy, 0);
    // Without a cancel the same studio must still give the same picture, so the broken renderings
    // left its scene intact.
    user.cancelAt = -1;
    ASSERT_TRUE(studio.Render());
    EXPECT_TRUE(studio.Picture(120).pixels == right);
}

TEST(RenderDriver, MemoryMayRunOutAtAnyPoint)
{
    BusyStudio studio;
    Onlooker user;
    ASSERT_TRUE(studio.Render()); // the table of its attributes outlives the failures
    const std::vector<uint32_t> right = studio.Picture(120).pixels;
    studio.art.reset();

    const unsigned before = CountObjects();
    for (int successes = 0;; successes += 1 + successes / 100) {
        // Lets the given number of allocations succeed before one fails. It lives for one round,
        // so each round starts its count anew.
        const AllocationFault fault(successes);
        const bool succeeded = studio.Render();
        // A rendering that ends before the fault strikes needs no more allocations than were
        // granted, so all points have been passed. Its art stays in the studio and is the picture
        // compared at the end.
        if (!fault.Struck())
            break;
        ASSERT_FALSE(succeeded) << successes;
        ASSERT_EQ(CountObjects(), before) << successes;
    }
    // Each failure the studio counted must have been told to the user once.
    EXPECT_EQ(user.alerts, studio.failures);
    EXPECT_EQ(user.busy, 0);
    EXPECT_TRUE(studio.Picture(120).pixels == right);
}

TEST(RenderDriver, InsideAnotherOperationAFailurePassesOnToThat)
{
    BusyStudio studio;
    Onlooker user;
    user.cancelAt = 3;
    // The outer trap gets the code of the cancel, so the studio counts no failure of its own, yet
    // the busy cursor is still put back.
    EXPECT_EQ(FailureTrap::Run([&] { studio.Render(); }), kFailUserCancel);
    EXPECT_EQ(studio.failures, 0);
    EXPECT_EQ(user.busy, 0);
}

TEST(RasterizeArtList, CoversTheAreaOrTheArtAndRefusesWhatCannotBeHeld)
{
    const RasterPorts ports;
    PaintAttributeTable attributes;
    ArtList art;
    art.Append(NewSquare(10, 20));
    art.SetAttrIndex(&attributes, attributes.AddForColor(ColorValue::Gray(0)), false);

    const Rect2D backwards(30, 30, 10, 10), flat(0, 0, 9, 0), huge(0, 0, 32768, 32768);
    const auto rasterize = [&](float scaleX, float scaleY, const Rect2D* area) {
        return std::unique_ptr<RasterArt>(RasterizeArtList(art, attributes, scaleX, scaleY, area));
    };
    // Without an area the raster is sized by the art, here twelve units each way: 12 * 2 = 24 and
    // 12 * 3 = 36.
    EXPECT_EQ(rasterize(2, 3, nullptr)->raster->bounds, Rect2D(0, 0, 24, 36));
    EXPECT_EQ(rasterize(1, 1, &flat)->raster->bounds, flat);
    // At four bytes a pixel this would take 32768 * 32768 * 4 = 2^32 bytes, more than 32 bits can
    // count, and null is returned.
    EXPECT_EQ(rasterize(1, 1, &huge), nullptr);

    // An area with its corners swapped works like the proper one, and pixels are counted from the
    // corner of the raster, not from the origin.
    const std::unique_ptr<RasterArt> picture = rasterize(1, 1, &backwards);
    // A pixel has four bytes with red in the second, and rows are rowBytes apart.
    const auto redAt = [&](int x, int y) { return picture->raster->pixels[y * picture->raster->rowBytes + 4 * x + 1]; };
    EXPECT_EQ(redAt(5, 5), 0);
    EXPECT_EQ(redAt(5, 15), 255);
    EXPECT_EQ(redAt(15, 5), 255);
}

TEST(RasterizeArtList, DrawsAStrokeAsWideAsItIsWhereverItLies)
{
    const RasterPorts ports;
    PaintAttributeTable attributes;
    const int32_t thin = attributes.AddFillStroke(ColorValue(), ColorValue::Gray(0), 1);
    const Rect2D within(0, 0, 20, 20);
    for (const bool isMasked : {false, true}) {
        ArtList art;
        // The line is 1 wide around x = 10, so it covers half of two columns; exactly one must
        // turn black.
        Art* const line = NewPath("10 5 m 10 15 L");
        line->SetAttrIndex(&attributes, thin, false);
        if (isMasked) {
            // The square covers the whole area, so masking by it must not change the width of the
            // line.
            art.Append(NewGroup({NewSquare(0, 0, 20), line}));
            art[0]->SetFlags(kArtMask);
        } else {
            art.Append(line);
        }
        const std::unique_ptr<RasterArt> picture(RasterizeArtList(art, attributes, 1, 1, &within));
        const RasterData& raster = *picture->raster;
        int across = 0;
        for (int32_t x = 0; x < 20; ++x)
            across += raster.pixels[10 * raster.rowBytes + 4 * x + 1] == 0;
        EXPECT_EQ(across, 1) << isMasked;
    }
}

TEST(RasterizeArtList, DrawsAThinPartOfPlacedArtworkAsWideAsItIsWhereverItLies)
{
    for (const float x : {-0.005f, 0.0f, 0.005f}) {
        Studio studio;
        // The edges lie at or just beside half a pixel, such as 0.505 and 1.505. Rounding each by
        // itself could make the band two pixels wide or none.
        studio.AddPlacedArt(studio.Painted(MakeRectanglePath({x + 0.5f, -20, x + 1.5f, 20}), studio.Paint(kBlue)));
        ASSERT_TRUE(studio.Render());
        const PngImage picture = studio.Picture(5);
        // The band reaches past the picture above and below, so one full column of blue is as many
        // pixels as the picture is high.
        EXPECT_EQ(std::ranges::count(picture.pixels, ShownColor(kBlue)), picture.height) << x;
    }
}

TEST(RasterizeArtList, ShowsNothingBetweenFacesOfWhichOneHasACornerOnTheEdgeOfTheOther)
{
    const RasterPorts ports;
    PaintAttributeTable attributes;
    const int32_t black = attributes.AddForColor(ColorValue::Gray(0));
    const Rect2D within(3010, 3005, 3490, 3025);
    int gaps = 0;
    for (int round = 0; round < 10; ++round) {
        const auto step = static_cast<float>(round);
        const Point2D left(3000, 3010 + step / 7), right(3500, 3018 - step / 3);
        const float share = 0.3f + step / 30;
        // The corner is computed on the long edge but rounded to floats, so it can lie a little to
        // either side of it.
        const Point2D corner(left.x + share * (right.x - left.x), left.y + share * (right.y - left.y));
        ArtList art;
        // Spans a face between the given edge and the height side. The last segment returns to the
        // start, as the closed flag alone adds none.
        const auto addFace = [&art](const Point2D& from, const Point2D& to, float side) {
            ArtPath* const face = new ArtPath;
            face->path.start = from;
            for (const Point2D& point : {to, Point2D(to.x, side), Point2D(from.x, side), from})
                face->path.AppendNew(new LineSegment2D(point));
            face->path.flags |= kPathClosed;
            art.Append(face);
        };
        addFace(left, right, 3100);
        addFace(left, corner, 2900);
        addFace(corner, right, 2900);
        art.SetAttrIndex(&attributes, black, false);

        const std::unique_ptr<RasterArt> picture(RasterizeArtList(art, attributes, 8, 8, &within));
        const RasterData& raster = *picture->raster;
        // The faces reach beyond the area on all sides, so every pixel must be black. Starting at
        // 1 and going on by 4 visits the red bytes.
        for (int32_t red = 1; red < raster.Height() * raster.rowBytes; red += 4)
            gaps += raster.pixels[red] != 0;
    }
    EXPECT_EQ(gaps, 0);
}
