/*
 * Checks pictures in artwork: their pixels, how copies share them, and how they are moved, bent,
 * shown on surfaces and painted. Most tests build a picture from one gray level per row, so that
 * the rows read back afterwards tell which source rows went where. The outline and the image
 * matrix both hold the place of a picture and have to move together. Pixels are counted by
 * reference, and several tests compare the numbers of pictures and pixels in use before and after
 * to find any that were lost.
 */
#include "App/Art/Picture/RasterArt.h"

#include "App/Art/ArtSurface.h"
#include "App/Art/Lists/ArtList.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Art/PointMapping.h"
#include "App/Geometry/View/Camera.h"
#include "App/System/AllocationFault.h"
#include "App/System/Failure.h"
#include "Tests/App/Art/RasterPort.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Geometry/Contour/TextContour.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <vector>

namespace {

// A gray picture with one level for each row, as wide as it is high.
RasterData* NewPixels(const std::vector<uint8_t>& rows, int32_t width = 1)
{
    auto* const data = new RasterData;
    data->AllocateRGB(width, static_cast<int32_t>(rows.size()));
    // Each byte of a row gets the same level, so that reading the first byte of a row is enough to
    // know it.
    for (std::size_t row = 0; row < rows.size(); ++row)
        std::fill_n(data->pixels + row * static_cast<std::size_t>(data->rowBytes), data->rowBytes, rows[row]);
    // The caller gets a reference of its own and has to release it.
    return data;
}

std::unique_ptr<RasterArt> NewPicture(const Rect2D& place, const std::vector<uint8_t>& rows = {0})
{
    std::unique_ptr<RasterArt> picture(new RasterArt);
    picture->SetRectangle(place.x0, place.y0, place.x1, place.y1);
    // The matrix stretches a unit image to the size of the place and puts its origin at the upper
    // left corner, since the first row lies on top.
    picture->imageMatrix.Scale(place.x1 - place.x0, place.y1 - place.y0, 1);
    picture->imageMatrix.Translate(place.x0, place.y1, 0);
    RasterData* const pixels = NewPixels(rows);
    picture->RegisterRaster(pixels);
    // The picture holds its own reference by now; keeping this one would leave the pixels in use
    // after the picture is deleted.
    pixels->Release();
    return picture;
}

// Where the image lies, from its matrix alone.
Rect2D ImagePlace(const RasterArt& picture)
{
    // Holds only for an upright image: m[0] and m[5] are its width and height, m[12] and m[13] its
    // upper left corner. For a place of 0 0 10 5 the matrix has 10, 5, 0 and 5, which gives 0 0 10
    // 5 again.
    const float* const m = picture.imageMatrix.m;
    return {m[12], m[13] - m[5], m[12] + m[0], m[13]};
}

std::vector<int> Rows(const RasterArt& picture)
{
    std::vector<int> rows;
    for (int32_t row = 0; row < picture.raster->Height(); ++row)
        rows.push_back(picture.raster->pixels[row * picture.raster->rowBytes]);
    return rows;
}

TEST(RasterData, RefusesSizesThatNoPictureHas)
{
    const struct {
        int32_t width, height;
        // A side of zero or less is refused, and so are 65536 x 65536, whose 2^32 pixels overflow
        // 32 bits, and a single row of 2^25 pixels.
        bool taken;
    } cases[] = {{3, 2, true},       {0, 2, false},         {3, 0, false},
                 {-1, -1, false},    {65536, 65536, false}, {INT32_MAX, INT32_MAX, false},
                 {1 << 25, 1, false}};
    for (const auto& c : cases) {
        RasterData data;
        EXPECT_EQ(data.AllocateRGB(c.width, c.height), c.taken) << c.width << " x " << c.height;
        EXPECT_EQ(data.pixels != nullptr, c.taken);
        // After a refusal the data must be empty, with neither pixels nor a width.
        EXPECT_EQ(data.Width(), c.taken ? c.width : 0);
    }
}

TEST(RasterData, CountsTheWholePixelsOfASize)
{
    const struct {
        double size;
        // Fractions go to the next whole number away from zero, but the tiny excess of 2.0000005
        // does not cost another pixel. Sizes too large stop at the largest integer, and a size
        // that is no number gives 0.
        int32_t pixels;
    } cases[] = {{2.3, 3}, {2.0000005, 2}, {2, 2}, {0, 0}, {-2.3, -3}, {-2, -2}, {1e20, INT32_MAX}, {NAN, 0}};
    for (const auto& c : cases)
        EXPECT_EQ(RoundAwayFromZero(c.size), c.pixels) << c.size;
}

TEST(ArtPath, BecomesARectangleOfFourCorners)
{
    ArtPath path;
    ASSERT_EQ(path.SetRectangle(0, 0, 10, 5), 0);
    EXPECT_EQ(ToText(path.path), "0 0 m 0 5 L 10 5 L 10 0 L 0 0 L z");
    EXPECT_TRUE(path.path.flags & kPathStartCorner);
}

TEST(RasterArt, SharesItsPixelsWithItsCopies)
{
    std::unique_ptr<RasterArt> picture = NewPicture({0, 0, 10, 5});
    picture->SetMapOutline(picture->path);
    // The picture is handed its own outline, which must not be destroyed before it has been
    // copied; the four segments expected below would be missing.
    picture->SetMapOutline(*picture->mapOutline);
    picture->SetMapBounds({1, 2, 3, 4});
    picture->placement[1] = {5, 6};
    picture->resolution = 300;
    picture->imageKind = 1;
    picture->SetName("photo");
    for (const bool runsBack : {false, true}) {
        const std::unique_ptr<Art> made(runsBack ? picture->Duplicate() : picture->Clone());
        ASSERT_EQ(made->GetType(), kTypeRasterArt);
        const auto& copy = static_cast<const RasterArt&>(*made);
        EXPECT_EQ(copy.raster, picture->raster);
        EXPECT_EQ(copy.imageMatrix, picture->imageMatrix);
        EXPECT_EQ(copy.mapBounds, picture->mapBounds);
        EXPECT_EQ(copy.mapOutline->segments.Count(), 4);
        EXPECT_EQ(copy.placement[1], picture->placement[1]);
        EXPECT_EQ(copy.resolution, 300);
        // The kind of the image is the one property here that a copy does not take over.
        EXPECT_EQ(copy.imageKind, 0);
        EXPECT_STREQ(copy.GetName(), "photo");
    }
    const std::unique_ptr<Art> last(picture->Clone());
    // The remaining copy must keep the pixels alive after the picture they came from is gone.
    picture.reset();
    EXPECT_EQ(Rows(static_cast<RasterArt&>(*last)), std::vector<int>{0});
}

TEST(RasterArt, IsNotClonedInPart)
{
    const unsigned artBefore = CountArtObjects();
    const unsigned pixelsBefore = RasterData::Pool().ElementsInUse();
    {
        const std::unique_ptr<RasterArt> picture = NewPicture({0, 0, 10, 5});
        // An outline and a name give the clone more to copy, and so more places at which it can
        // fail.
        picture->SetMapOutline(picture->path);
        picture->SetName("photo");
        for (int successes = 0;; ++successes) {
            AllocationFault fault(successes);
            const std::unique_ptr<Art> copy(picture->Clone());
            // Unlike a copy without its name or outline, which would go unnoticed, a missing copy
            // tells of the failure; so each failed allocation must lead to none at all.
            ASSERT_EQ(copy == nullptr, fault.Struck());
            if (copy)
                break;
        }
    }
    EXPECT_EQ(CountArtObjects(), artBefore);
    EXPECT_EQ(RasterData::Pool().ElementsInUse(), pixelsBefore);
}

TEST(RasterArt, MovesWithItsOutline)
{
    Matrix4 doubled;
    doubled.Scale(2, 2, 1);
    const struct {
        const char* what;
        uint32_t flags;
        // The last argument of Transform and Translate restricts them to what can be selected:
        // with true, locked and hidden pictures stay where they are, while with false a locked one
        // moves along.
        void (*move)(RasterArt&, const Matrix4&);
        Rect2D place;
    } cases[] = {
        {"moved",
         0,
         [](RasterArt& a, const Matrix4&) {
             a.Translate({10, 0}, false);
         },
         {10, 0, 20, 5}},
        {"scaled",
         0,
         [](RasterArt& a, const Matrix4&) {
             a.Scale({2, 3});
         },
         {0, 0, 20, 15}},
        {"transformed", 0, [](RasterArt& a, const Matrix4& m) { a.Transform(m, false); }, {0, 0, 20, 10}},
        {"selected", 0, [](RasterArt& a, const Matrix4& m) { a.Transform(m, true); }, {0, 0, 20, 10}},
        {"locked", kArtLocked, [](RasterArt& a, const Matrix4& m) { a.Transform(m, true); }, {0, 0, 10, 5}},
        {"with all the rest",
         kArtLocked,
         [](RasterArt& a, const Matrix4& m) { a.Transform(m, false); },
         {0, 0, 20, 10}},
        {"hidden",
         kArtHidden,
         [](RasterArt& a, const Matrix4&) {
             a.Translate({10, 0}, true);
         },
         {0, 0, 10, 5}},
    };
    for (const auto& c : cases) {
        const std::unique_ptr<RasterArt> picture = NewPicture({0, 0, 10, 5});
        picture->SetFlags(c.flags);
        picture->path.SetStartSelection(1, 0); // one selected point moves the picture like all of them
        c.move(*picture, doubled);
        EXPECT_EQ(picture->Bounds(), c.place) << c.what;
        // The image has to end up exactly where the outline does, or the picture would be shown
        // beside its own frame.
        EXPECT_EQ(ImagePlace(*picture), c.place) << c.what;
    }
}

// Doubles the width, and takes row r of the result from where `source` says, in rows of height 1.
class RowMapping : public PointMapping {
public:
    // Without a source the mapping does not bend, and MapBack must not be called, because it uses
    // the source unasked.
    explicit RowMapping(double (*source)(double row)) : source(source) {}

    Point2D Map(const Point2D& p) override { return {2 * p.x, p.y}; }
    // Heights run upwards from 0 to 4 and rows downwards, so 4 - y turns one into the other,
    // before the source is asked and after.
    Point2D MapBack(const Point2D& p) override { return {p.x / 2, static_cast<float>(4 - source(4.0 - p.y))}; }
    bool BendsAlong(int axis) const override { return axis == 1 && source; }

private:
    double (*source)(double row);
};

TEST(RasterArt, IsResampledWhenAMappingBendsIt)
{
    const struct {
        const char* what;
        int16_t bitsPerPixel;
        double (*source)(double row);
        // Whole numbers stand for the rows themselves. Half a row further down lies between two:
        // (100 + 200) / 2 = 150 and (200 + 127) / 2 = 163.5, shown as 164, while the last row has
        // no neighbour and stays 128. Positions outside take the nearest end. In the case far
        // beyond the picture, row 1 spans all of it and gets the mean, 555 / 4, shown as 139.
        std::vector<int> rows;
    } cases[] = {
        {"straight", 32, nullptr, {100, 200, 127, 128}},
        {"by half a row", 32, [](double row) { return row + 0.5; }, {150, 164, 128, 128}},
        {"upside down", 32, [](double row) { return 3 - row; }, {128, 127, 200, 100}},
        {"from beyond the picture", 32, [](double row) { return 1e9 * (row - 1.5); }, {100, 139, 128, 128}},
        {"from nowhere", 32, [](double) { return std::nan(""); }, {100, 100, 100, 100}},
        {"bytes that are no levels", 8, [](double row) { return 3 - row; }, {100, 200, 127, 128}},
    };
    for (const auto& c : cases) {
        const std::unique_ptr<RasterArt> picture = NewPicture({0, 0, 10, 4}, {100, 200, 127, 128});
        const std::unique_ptr<RasterArt> copy(static_cast<RasterArt*>(picture->Clone()));
        // With 8 bits a pixel the bytes must stay as they are, though the picture is still
        // widened.
        picture->raster->bitsPerPixel = c.bitsPerPixel;
        RowMapping mapping(c.source);
        picture->MapPoints(mapping);
        EXPECT_EQ(Rows(*picture), c.rows) << c.what;
        EXPECT_EQ(ImagePlace(*picture), Rect2D(0, 0, 20, 4)) << c.what;
        // The copy shared the pixels before the bend, so this shows that bending makes new ones
        // instead of writing over them.
        EXPECT_EQ(Rows(*copy), (std::vector<int>{100, 200, 127, 128})) << c.what;
    }
}

TEST(RasterArt, IsResampledAsThePageShowsIt)
{
    const struct {
        const char* what;
        std::vector<uint8_t> levels;
        bool inOneRow;
        // The first two values tell where a row of pixels runs on the page, the other two the
        // direction across the rows. With 0 and -4 first, a row runs down the page.
        float matrix[4]; // without the place
        Point2D firstPixel;
        // The turned pictures have their levels arranged so that the page shows the same as for
        // the upright one, and all must come out as the same upright rows. The slanted picture
        // keeps its pixels.
        std::vector<int> rows;
    } cases[] = {
        {"upright", {100, 200, 127, 128}, false, {10, 0, 0, 4}, {0, 4}, {150, 164, 128, 128}},
        {"on its side", {100, 200, 127, 128}, true, {0, -4, -10, 0}, {0, 4}, {150, 164, 128, 128}},
        {"on its other side", {128, 127, 200, 100}, true, {0, 4, 10, 0}, {10, 0}, {150, 164, 128, 128}},
        {"on its head", {128, 127, 200, 100}, false, {-10, 0, 0, -4}, {10, 0}, {150, 164, 128, 128}},
        {"aslant, which no rows can show", {100, 200, 127, 128}, false, {9, 1, -1, 3}, {0, 3}, {100, 200, 127, 128}},
    };
    for (const auto& c : cases) {
        const std::unique_ptr<RasterArt> picture = NewPicture({0, 0, 10, 4}, c.levels);
        if (c.inOneRow) {
            RasterData* const pixels = new RasterData;
            pixels->AllocateRGB(4, 1);
            // Four pixels of 4 bytes each, so i / 4 is the number of the pixel.
            for (std::size_t i = 0; i < 16; i++)
                pixels->pixels[i] = c.levels[i / 4];
            picture->RegisterRaster(pixels);
            pixels->Release();
        }
        float* const m = picture->imageMatrix.m;
        m[0] = c.matrix[0], m[1] = c.matrix[1], m[4] = c.matrix[2], m[5] = c.matrix[3];
        m[12] = c.firstPixel.x, m[13] = c.firstPixel.y;
        RowMapping mapping([](double row) { return row + 0.5; });
        picture->MapPoints(mapping);
        EXPECT_EQ(Rows(*picture), c.rows) << c.what;
        EXPECT_EQ(picture->Bounds(), Rect2D(0, 0, 20, 4)) << c.what;
        // The slanted picture is excepted, recognized by its unchanged first level of 100, because
        // ImagePlace cannot describe a slanted matrix.
        EXPECT_TRUE(ImagePlace(*picture) == picture->Bounds() || c.rows[0] == 100) << c.what;
    }
}

// Between heights 0 and 4, with one height moved to another.
class Kink : public PointMapping {
public:
    Kink(float from, float to) : from(from), to(to) {}

    Point2D Map(const Point2D& p) override
    {
        // Stretches the part below the moved height and the part above it evenly, with 0 and 4
        // staying fixed. From 2 to 3, a height of 1 goes to 1.5 and one of 3 to 3.5. Neither
        // height may be 4, as that would divide by zero here or on the way back.
        return {p.x, p.y < from ? p.y * to / from : 4 - (4 - p.y) * (4 - to) / (4 - from)};
    }
    Point2D MapBack(const Point2D& p) override { return Kink(to, from).Map(p); }
    bool BendsAlong(int axis) const override { return axis == 1; }

private:
    float from, to;
};

TEST(RasterArt, IsAlwaysResampledFromItsFirstPixelsAndGetsThemBack)
{
    const std::vector<uint8_t> stripes = {0, 200, 0, 200, 0, 200, 0, 200};
    const std::unique_ptr<RasterArt> picture = NewPicture({0, 0, 10, 4}, stripes);
    const std::unique_ptr<RasterArt> bentOnce = NewPicture({0, 0, 10, 4}, stripes);
    const RasterData* const first = picture->raster;
    // Moving 2 to 3 and then 3 to 1 amounts to moving 2 to 1, and the last step returns 1 to 2,
    // which undoes everything.
    Kink up(2, 3), down(3, 1), back(1, 2), straightDown(2, 1);
    picture->MapPoints(up);
    picture->MapPoints(down);
    bentOnce->MapPoints(straightDown);
    // Two bends in a row must look like the single one, within a level of rounding. Resampling the
    // result of the first bend would blur the stripes twice.
    EXPECT_TRUE(std::ranges::equal(Rows(*picture), Rows(*bentOnce), [](int a, int b) { return std::abs(a - b) < 2; }));
    picture->MapPoints(back);
    // The very same pixels have to return, not merely equal ones.
    EXPECT_EQ(picture->raster, first);
}

TEST(RasterArt, KeepsAllRowsWhereAMappingSqueezesThemAndGrowsNoFurther)
{
    std::vector<uint8_t> rows = {10, 60, 110, 160};
    // The lower three of four units shrink to one, so three source rows fall into each unit of
    // height there. Keeping them apart takes 4 x 3 = 12 rows for the whole picture.
    Kink squeeze(3, 1), back(1, 2.9f);
    for (const char* const opened : {"new", "opened again and moved"}) {
        const std::unique_ptr<RasterArt> picture = NewPicture({0, 0, 1, 4}, rows);
        // Holds only in the second round, which starts from the 12 rows of the first. Stretching
        // the squeezed part to 2.9 and squeezing it again must not add any more rows.
        if (rows.size() > 4)
            picture->MapPoints(back);
        picture->MapPoints(squeeze);
        const std::vector<int> bent = Rows(*picture);
        EXPECT_EQ(bent.size(), 12u) << opened;
        // Every source level must still be found in some row, close to its old value.
        for (const int level : {10, 60, 110, 160})
            EXPECT_TRUE(std::ranges::any_of(bent, [=](int row) { return std::abs(row - level) < 10; })) << opened;
        rows.assign(bent.begin(), bent.end());
    }
}

TEST(RasterArt, MixesAllRowsThatAMappingSqueezesIntoOne)
{
    std::vector<uint8_t> stripes(1600);
    for (std::size_t row = 0; row < stripes.size(); row += 2)
        stripes[row] = 200;
    const std::unique_ptr<RasterArt> picture = NewPicture({0, 0, 10, 4}, stripes);
    // The lower 3.9 of 4 units hold 1560 stripes, which end up in the lowest 0.1. If the picture
    // stays at 1600 rows, that part has 40 of them with 39 stripes each, and their mean is about
    // 100. The last 39 rows are looked at, which leaves out the one at the kink.
    Kink squeeze(3.9f, 0.1f);
    picture->MapPoints(squeeze);
    const std::vector<int> rows = Rows(*picture);
    for (std::size_t row = rows.size() - 39; row < rows.size(); ++row)
        EXPECT_NEAR(rows[row], 100, 5) << row;
}

TEST(RasterArt, SharesItsPixelsWithCopiesThatAreBentAlike)
{
    const std::unique_ptr<RasterArt> picture = NewPicture({0, 0, 10, 4}, {0, 0, 0, 0});
    const auto newBent = [&picture](Kink bend) {
        std::unique_ptr<RasterArt> copy(static_cast<RasterArt*>(picture->Clone()));
        copy->MapPoints(bend);
        return copy;
    };
    const std::unique_ptr<RasterArt> first = newBent({2, 3});
    // The temporary copy finds the pixels of an equal bend that is still in use, so no second set
    // is made.
    EXPECT_EQ(newBent({2, 3})->raster, first->raster);
    EXPECT_NE(newBent({3, 1})->raster, first->raster);

    const std::unique_ptr<RasterArt> last = newBent({2, 3}); // the one before is gone
    picture->raster->pixels[0] = 100;                        // as plug-ins may
    // The source changed in place after the last bend, so the pixels made from it earlier no
    // longer fit and must not be reused, even for an equal bend.
    EXPECT_NE(newBent({2, 3})->raster, last->raster);
}

TEST(RasterArt, IsNotReadBeyondItsPixels)
{
    const std::unique_ptr<RasterArt> picture = NewPicture({0, 0, 10, 4}, {100, 200});
    // Memory was allocated for two rows only, so going by these bounds would read far past its
    // end.
    picture->raster->bounds.y1 = 2000; // as a damaged file may claim
    RowMapping mapping([](double row) { return 3 - row; });
    picture->MapPoints(mapping);
    EXPECT_EQ(picture->raster->pixels[0], 100);
}

TEST(RasterArt, FlatPicturesKeepTheirScale)
{
    const std::unique_ptr<RasterArt> picture = NewPicture({0, 4, 10, 4});
    // The mapping claims to bend, which leads a picture of height 0 through the resampling, where
    // dividing by its height would give infinite values.
    RowMapping mapping([](double row) { return row; });
    picture->MapPoints(mapping);
    for (const float value : picture->imageMatrix.m)
        EXPECT_TRUE(std::isfinite(value));
}

// --- Operations that fail as a whole

TEST(RasterArt, ThatGotPixelsDuringAFailedOperationIsDeleted)
{
    RasterData* const pixels = NewPixels({7});
    const unsigned pictures = RasterArt::Pool().ElementsInUse();
    // Makes four pictures inside a trap: two that stay in the list, one that goes by its own
    // pointer, and one deleted while a suspension is in force. If the operation then fails, those
    // in the list have to be deleted, but none that is already gone may be deleted again.
    const auto run = [pixels](bool fails) {
        ArtList* kept = nullptr;
        FailureTrap::Run([&] {
            kept = new ArtList;
            kept->Append(new RasterArt);
            static_cast<RasterArt*>((*kept)[0])->RegisterRaster(pixels);
            kept->Append((*kept)[0]->Clone());
            const std::unique_ptr<Art> deletedBefore((*kept)[0]->Clone());
            Art* const deletedBehindItsBack = (*kept)[0]->Clone();
            {
                const ScratchSuspension suspension;
                delete deletedBehindItsBack;
            }
            if (fails)
                RaiseFailure(__FILE__, __LINE__, kFailUserCancel);
        });
        return kept;
    };

    run(true);
    EXPECT_EQ(RasterArt::Pool().ElementsInUse(), pictures);
    const std::unique_ptr<ArtList> kept(run(false));
    // A later failure must leave the pictures of the successful run alone.
    run(true);
    EXPECT_EQ(RasterArt::Pool().ElementsInUse(), pictures + 2) << "those of a successful operation stay";
    for (Art* const art : *kept)
        EXPECT_EQ(Rows(static_cast<RasterArt&>(*art)), std::vector<int>{7});
    pixels->Release();
    kept->DeleteAll();
    // The reference of this test and those of the kept pictures are given back by now, so any
    // pixels still in use would belong to a picture deleted without releasing them.
    EXPECT_EQ(RasterData::Pool().ElementsInUse(), 0u) << "no reference was lost";
}

// --- On surfaces

// Shows artwork ten points to the right; unless it is a patch mesh, only what lies between (0, 0) and (10, 10).
class ShiftingSurface : public ArtSurface {
public:
    explicit ShiftingSurface(bool isPatchMesh) : isPatchMesh(isPatchMesh) {}

    bool IsPatchMesh() const override { return isPatchMesh; }
    Scene3D* GetScene() const override { return scene; }
    Point2D GetMapOffset() const override { return {0, 0}; }
    // One unit of the map is ten points, so a map from 0 to 1 covers the area from (0, 0) to (10,
    // 10).
    Point2D GetMapScale() const override { return {0.1f, 0.1f}; }
    Art* ProjectMappedPath(const Camera&, bool, int, const Path2D& contour) override
    {
        // The contour must belong to an ArtPath, since the new piece is made by its owner. If
        // making or filling the piece fails, the pointer deletes it and the caller gets nothing.
        std::unique_ptr<ArtPath> shown(static_cast<ArtPath*>(contour.owner)->NewPiece());
        if (!shown || shown->SetPath(contour))
            return nullptr;
        shown->Translate({10, 0}, false);
        return shown.release();
    }
    int ProjectMappedPathClipped(GfxPort&, const Camera&, bool, int, const Path2D&) override { return 0; }
    int ShadeMappedArt(Art&, ShadeContext&, PaintAttributeTable*) override { return 0; }

    bool isPatchMesh;
    Scene3D* scene = reinterpret_cast<Scene3D*>(this); // never looked at
};

std::vector<IntPoint> renderedSizes;

// Takes the place of the renderer and checks what it is given: the source picture, and a new one
// with zeroed pixels that start at the lower left corner of its outline and cover all of it.
// Rounding up to whole pixels may carry the image beyond the outline, but it must never fall
// short.
void RecordRendering(RasterArt& art, RasterArt& warped, ArtSurface&, const Camera&, Scene3D&)
{
    EXPECT_TRUE(warped.raster->isRendered); // files leave out what masks hide of it
    EXPECT_EQ(Rows(art), std::vector<int>{9});
    EXPECT_EQ(Rows(warped), std::vector<int>(static_cast<std::size_t>(warped.raster->Height()), 0));
    EXPECT_EQ(ImagePlace(warped).MinCorner(), warped.Bounds().MinCorner());
    EXPECT_GE(ImagePlace(warped).x1, warped.Bounds().x1);
    EXPECT_GE(ImagePlace(warped).y1, warped.Bounds().y1);
    renderedSizes.push_back({warped.raster->Width(), warped.raster->Height()});
}

TEST(RasterArt, IsShownOnASurfaceAsFarAsThatGoes)
{
    RasterMapProc = RecordRendering;
    const struct {
        const char* what;
        const char* outline;
        bool isPatchMesh;
        const char* shown;
        // 144 pixels an inch are two a point, so 6 x 4 points give 12 x 8, and 6.4 x 4.9 points
        // are rounded up to 13 x 10. Large pictures shrink evenly: the strip would have 262144 x
        // 72 pixels and gets a quarter of both, 65536 x 18. Each piece that the edge of the
        // surface cuts off gets pixels of its own.
        std::vector<IntPoint> sizes; // at two pixels a point
    } cases[] = {
        {"inside", "2 2 m 2 6 L 8 6 L 8 2 L 2 2 L z", false, "(12,2M 12,2)M", {{12, 8}}},
        {"over the edge", "5 5 m 5 15 L 20 15 L 20 5 L 5 5 L z", false, "(15,5M 15,5)M", {{10, 10}}},
        {"over the edge of a patch mesh", "5 5 m 5 15 L 20 15 L 20 5 L 5 5 L z", true, "(15,5M 15,5)M", {{30, 20}}},
        {"blown up", "0 0 m 0 16384 L 16384 16384 L 16384 0 L 0 0 L z", true, "(10,0M 10,0)M", {{4096, 4096}}},
        {"a strip", "0 0 m 0 36 L 131072 36 L 131072 0 L 0 0 L z", true, "(10,0M 10,0)M", {{65536, 18}}},
        {"beside it", "20 0 m 20 5 L 30 5 L 30 0 L 20 0 L z", false, nullptr, {}},
        {"with two arms into it",
         "5 1 m 5 3 L 12 3 L 12 7 L 5 7 L 5 9 L 15 9 L 15 1 L 5 1 L z",
         false,
         "((15,1M 15,1)M (15,7M 15,7)M)",
         {{10, 4}, {10, 4}}},
        {"smaller than a pixel", "2 2 m 2 2.1 L 2.1 2.1 L 2 2 L z", false, "(12,2M 12,2)M", {{1, 1}}},
        {"between whole points", "2 2 m 2 6.9 L 8.4 6.9 L 8.4 2 L 2 2 L z", false, "(12,2M 12,2)M", {{13, 10}}},
    };
    for (const auto& c : cases) {
        const std::unique_ptr<ArtPath> outline(NewPath(c.outline));
        const std::unique_ptr<RasterArt> picture = NewPicture({0, 0, 1, 1}, {9});
        picture->SetPath(outline->path);
        picture->resolution = 144;
        ShiftingSurface surface(c.isPatchMesh);
        renderedSizes.clear();
        const std::unique_ptr<Art> shown(picture->WarpThroughPatchMesh(surface, Camera(), nullptr, nullptr));
        EXPECT_EQ(shown ? Describe(*shown) : "nothing", c.shown ? c.shown : "nothing") << c.what;
        EXPECT_EQ(renderedSizes, c.sizes) << c.what;
        // Clipping and shifting work on copies, so the outline of the source must be as before.
        EXPECT_EQ(ToText(picture->path), ToText(outline->path)) << c.what;

        // Without a scene there is nothing to render with, and no picture must come back.
        surface.scene = nullptr;
        EXPECT_EQ(picture->WarpThroughPatchMesh(surface, Camera(), nullptr, nullptr), nullptr) << c.what;
    }
    // The procedure is shared by the whole program, so it must not stay set for the tests that
    // follow.
    RasterMapProc = nullptr;
}

TEST(RasterArt, IsShownOnASurfaceWithAsManyOfItsPixelsAsPrintShows)
{
    RasterMapProc = [](RasterArt&, RasterArt& warped, ArtSurface&, const Camera&, Scene3D&) {
        renderedSizes.push_back({warped.raster->Width(), warped.raster->Height()});
    };
    const struct {
        const char* what;
        const char* outline;
        // 24 points are a third of an inch. The result has at least one pixel a point, so 12
        // become 24, and at most 300 an inch, so 480 become 100. In between, the picture keeps its
        // own 48, even if its outline is a diamond that fills half of the bounds.
        int32_t side, shownSide; // in pixels, of a picture of 24 points
    } cases[] = {
        {"enlarged", "0 0 m 0 24 L 24 24 L 24 0 L 0 0 L z", 12, 24},
        {"scaled down", "0 0 m 0 24 L 24 24 L 24 0 L 0 0 L z", 48, 48},
        {"with more than print shows", "0 0 m 0 24 L 24 24 L 24 0 L 0 0 L z", 480, 100},
        {"half of its bounds", "0 12 m 12 24 L 24 12 L 12 0 L 0 12 L z", 48, 48},
    };
    for (const auto& c : cases) {
        const std::unique_ptr<RasterArt> picture = NewPicture({0, 0, 24, 24});
        RasterData* const pixels = NewPixels(std::vector<uint8_t>(c.side), c.side);
        picture->RegisterRaster(pixels);
        pixels->Release();
        picture->SetPath(std::unique_ptr<ArtPath>(NewPath(c.outline))->path);
        ShiftingSurface surface(true);
        renderedSizes.clear();
        delete picture->WarpThroughPatchMesh(surface, Camera(), nullptr, nullptr);
        EXPECT_EQ(renderedSizes, (std::vector<IntPoint>{{c.shownSide, c.shownSide}})) << c.what;
    }
    RasterMapProc = nullptr;
}

TEST(RasterArt, IsShownOnASurfaceWholeOrNotAtAll)
{
    const unsigned before = CountArtObjects();
    {
        // Lies partly outside the surface, so that failures are also tried where the outline has
        // to be clipped.
        const std::unique_ptr<RasterArt> picture = NewPicture({5, 5, 15, 15}, {9});
        ShiftingSurface surface(false);
        for (int successes = 0;; ++successes) {
            AllocationFault fault(successes);
            const std::unique_ptr<Art> shown(picture->WarpThroughPatchMesh(surface, Camera(), nullptr, nullptr));
            ASSERT_EQ(shown == nullptr, fault.Struck());
            if (shown)
                break;
        }
    }
    EXPECT_EQ(CountArtObjects(), before);
    EXPECT_EQ(RasterData::Pool().ElementsInUse(), 0u);
}

// --- On ports

TEST(RasterArt, IsPaintedWithItsFirstRowOnTop)
{
    const RasterPorts ports;
    PaintAttributeTable attributes;
    RasterData* const page = NewPixels({0, 0, 0, 0}, 4);
    {
        const std::unique_ptr<RasterArt> picture = NewPicture({1, 1, 3, 3}, {50, 200});
        RasterPort port(*page);
        Matrix4 matrix;
        matrix.Scale(1, -1, 1);
        // Turns heights into rows from the top: y becomes 4 - y, so the upper edge of the picture
        // at 3 falls on row 1 of the page. Its rows of 50 and 200 are therefore expected in rows 1
        // and 2.
        matrix.Translate(0, 4, 0);
        port.SetMatrix(matrix);
        DrawMode mode = kDrawPaint;
        picture->DrawToPort(port, attributes, mode, nullptr);
        // Moved one to the left and hidden, the picture would show up in column 0 if it were
        // painted after all.
        picture->Translate({-1, 0}, false);
        picture->SetFlags(kArtHidden);
        picture->DrawToPort(port, attributes, mode, nullptr);
    }
    std::vector<int> column, beside;
    for (int row = 0; row < 4; ++row) {
        column.push_back(page->pixels[row * page->rowBytes + 4 * 1 + 1]);
        beside.push_back(page->pixels[row * page->rowBytes + 1]);
    }
    EXPECT_EQ(column, (std::vector<int>{0, 50, 200, 0}));
    EXPECT_EQ(beside, (std::vector<int>{0, 0, 0, 0}));
    page->Release();
}

TEST(ArtList, IsRenderedIntoAPicture)
{
    PaintAttributeTable attributes;
    ArtList list;
    ArtPath* const square = NewSquare(0, 15, 5);
    square->SetAttrIndex(&attributes, attributes.AddForColor(ColorValue::Gray(1)), false);
    list.Append(square);
    // At 20 points a unit this is the area from 0 to 10 across and 10 to 20 up, at one pixel a
    // point. The square from 0 15 to 5 20 fills the upper left 5 x 5 pixels of it.
    const Rect2D upperLeftQuarter(0, 0.5f, 0.5f, 1); // of a map of 20 by 20 points
    const Point2D scale(0.05f, 0.05f);
    EXPECT_EQ(list.RenderToRaster(upperLeftQuarter, 10, 10, attributes, scale, {0, 0}), nullptr) << "without a port";

    // From here on ports can be opened, and the same call that failed above succeeds.
    const RasterPorts ports;
    EXPECT_EQ(list.RenderToRaster(upperLeftQuarter, 0, 10, attributes, scale, {0, 0}), nullptr);
    const std::unique_ptr<RasterArt> picture(list.RenderToRaster(upperLeftQuarter, 10, 10, attributes, scale, {0, 0}));
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->Bounds(), upperLeftQuarter);
    for (int y = 0; y < 10; ++y)
        for (int x = 0; x < 10; ++x)
            ASSERT_EQ(picture->raster->pixels[y * picture->raster->rowBytes + 4 * x + 1], x < 5 && y < 5 ? 255 : 0)
                << x << ',' << y;
    // With a scale of 2 the area is 0 to 5 by 15 to 20 in points, which is exactly the square.
    const std::unique_ptr<RasterArt> enlarged(list.RenderToRaster({0, 30, 10, 40}, 2, 2, attributes, {2, 2}, {0, 0}));
    ASSERT_TRUE(enlarged);
    EXPECT_EQ(enlarged->raster->pixels[0], 0) << "of art smaller than the unit of its map";
}

} // namespace
