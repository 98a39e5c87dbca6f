/*
 * Images, transparency groups and client masks are painted onto a page in memory, and the
 * resulting pixels are read back and compared. A page is handed to the PVX calls as their port, so
 * matrix, clip, colour and path live in it from one call to the next. The image tests place small
 * pictures through a matrix, as paint, as a mask or as a soft clip. The group tests draw between
 * the start of a group and the restore that ends it, and look at the page before and after. The
 * mask tests pass callbacks that report and render a tiny bitmap.
 */
#include "Tests/Graphics/Ports/Page.h"

#include <gtest/gtest.h>

namespace {

constexpr uint32_t kWhite = 0xFFFFFF, kRed = 0xFF0000, kGreen = 0x00FF00, kBlue = 0x0000FF;

void Draw(const Page& page, const Pixels& image, const PVXFixedMatrix& matrix, uint32_t flags = 0)
{
    PVXImageAlpha(page, &image.record, &matrix, flags);
}

} // namespace

TEST(RasterPortImage, PlacesEveryPixelThroughBothMatrices)
{
    // Red, green
    // blue, black
    Pixels image(2, 2, kPVXRGB, 24);
    image.Set(0, 0, kRed);
    image.Set(1, 0, kGreen);
    image.Set(0, 1, kBlue);
    image.Set(1, 1, 0);
    // A corner follows the place matrix first and the current one second. In the turned case the
    // image point (u, v) becomes (2u, 2v) and then (18 - 4v, 10 + 4u), so the red pixel at (0, 0)
    // covers x 14 to 18 and y 10 to 14. That is the upper right corner, the second in the list.
    const struct {
        const char* what;
        PVXFixedMatrix current, place;
        uint32_t corners[4]; // of the 8 by 8 pixels from (10, 10) on
    } cases[] = {
        {"scaled", MatrixOf(1, 0, 0, 1, 10, 10), MatrixOf(4, 0, 0, 4, 0, 0), {kRed, kGreen, kBlue, 0}},
        {"turned by a right angle",
         MatrixOf(0, 2, -2, 0, 18, 10),
         MatrixOf(2, 0, 0, 2, 0, 0),
         {kBlue, kRed, 0, kGreen}},
        {"upside down", kIdentityFixedMatrix, MatrixOf(4, 0, 0, -4, 10, 18), {kBlue, 0, kRed, kGreen}},
    };
    for (const auto& c : cases) {
        const Page page;
        // This path is there to be used up by the image. Under the turned matrix it covers x 8 to
        // 18 and y 10 to 20, so if it outlived the image, the fill below would blacken (9, 10).
        page.Matrix(c.current).Rectangle(0, 0, 5, 5);
        Draw(page, image, c.place);
        const uint32_t corners[] = {page.At(10, 10), page.At(17, 10), page.At(10, 17), page.At(17, 17)};
        for (int i = 0; i < 4; ++i)
            EXPECT_EQ(corners[i], c.corners[i]) << c.what << " " << i;
        // The image covers 10 up to but not including 18, so 9 and 18 are the first pixels outside
        // it.
        EXPECT_EQ(page.At(9, 10), kWhite) << c.what;
        EXPECT_EQ(page.At(18, 17), kWhite) << c.what;
        // The path is used up, and the paint is the colour again.
        PVXFill(page);
        EXPECT_EQ(page.At(9, 10), kWhite) << c.what;
        page.Matrix(kIdentityFixedMatrix).Rectangle(0, 0, 1, 1);
        PVXFill(page);
        EXPECT_EQ(page.At(0, 0), 0u) << c.what;
        EXPECT_FALSE(PVXGetError(page));
    }
}

TEST(RasterPortImage, ShowsThroughWhereItsAlphaSays)
{
    // A channel of its own, in an image with a colour table, which the alpha has no part in.
    Pixels image(2, 1, kPVXRGB, 8, 1);
    const uint8_t colors[] = {0, 0, 0, 0, 0, 255, 0, 0};
    image.record.colorCount = 2;
    image.record.colorTable = colors;
    Pixels alpha(2, 1, kPVXGray, 8);
    alpha.Set(1, 0, 1);
    // The record takes the address of the other image's pixels, so alpha has to live until the
    // last draw.
    image.record.alphaBase = alpha.record.base;
    image.record.alphaRowBytes = alpha.record.rowBytes;
    image.record.alphaBits = 8;

    const Page page;
    const PVXFixedMatrix place = MatrixOf(4, 0, 0, 4, 10, 10);
    Draw(page, image, place);
    EXPECT_EQ(page.At(10, 10), kRed);
    // An alpha of 1 out of 255 takes about one step off green and blue. Compared as one number,
    // the pixel must keep its red at 0xFF and its green at 0xF0 or more.
    EXPECT_GT(page.At(14, 10), 0xFFF0F0u);
    // The same record, its alpha fields still set, now paints full red, since this call does not
    // blend with them.
    PVXImage(page, &image.record, &place, 0);
    EXPECT_EQ(page.At(14, 10), kRed);
    // The image covered x 10 to 18 and y 10 to 14. The pixel at (25, 0) lies outside that, so a
    // clip left over from the alpha would keep it white.
    page.Color(kBlue).Rectangle(0, 0, 30, 5);
    PVXFill(page); // no soft clip has stayed
    EXPECT_EQ(page.At(25, 0), kBlue);
}

TEST(RasterPortImage, AsMaskPaintsTheColourWhereItIsBlack)
{
    // Pixels of 0 are painted and the one set to 1 is left out. At twice the size, the pixel at x
    // 1 becomes the gap in columns 2 and 3.
    Pixels image(4, 1, kPVXGray, 1, 0);
    image.Set(1, 0, 1);
    const Page page;
    page.Color(kGreen);
    Draw(page, image, MatrixOf(2, 0, 0, 2, 0, 0), kPVXImageMask);
    EXPECT_EQ(page.Painted({0, 0, 9, 3}), "##..####.\n"
                                          "##..####.\n"
                                          ".........\n");
    EXPECT_EQ(page.At(0, 0), kGreen);
}

TEST(RasterPortImage, AsSoftClipStaysInItsPlace)
{
    Pixels image(10, 10, kPVXGray, 8, 128);
    const Page page;
    PVXGSave(page);
    const PVXFixedMatrix place = MatrixOf(1, 0, 0, 1, 10, 10);
    PVXClipAlphaImage(page, &image.record, &place, 0);
    // The rectangle now covers x 5 to 40, while the clip has to stay at 10 to 20. Had it moved
    // along, it would begin at 15 and leave (10, 12) white.
    PVXTranslate(page, ToFixed(5), 0);
    page.Rectangle(0, 0, 35, 40);
    PVXFill(page);
    EXPECT_EQ(page.At(9, 12), kWhite);
    // Black through an alpha of 128 leaves 255 - 128 = 127 of the white.
    EXPECT_NEAR(page.At(10, 12) & 0xFF, 127, 3);
    EXPECT_NEAR(page.At(19, 12) & 0xFF, 127, 3);
    EXPECT_EQ(page.At(20, 12), kWhite);
    PVXGRestore(page);
    // This square lies outside the soft clip, so it can turn black only if the restore has taken
    // the clip away.
    page.Rectangle(30, 30, 40, 40);
    PVXFill(page);
    EXPECT_EQ(page.At(35, 35), 0u);
}

TEST(RasterPortImage, ThatCannotBeReadIsAnError)
{
    Pixels image(10, 10, kPVXRGB, 24);
    // Ten pixels of 24 bits need 30 bytes a row.
    image.record.rowBytes = 9; // for three pixels
    const Page page;
    Draw(page, image, kIdentityFixedMatrix);
    EXPECT_TRUE(PVXGetError(page));
    EXPECT_EQ(page.At(0, 0), kWhite);
    const PVXFixedMatrix place = kIdentityFixedMatrix;
    PVXClipAlphaImage(page, &image.record, &place, 0);
    EXPECT_TRUE(PVXGetError(page));
}

// ---- Transparency groups

TEST(RasterPortGroup, IsPaintedOnceWhereItWasDrawn)
{
    const Page page;
    Pixels otherPixels(40, 40);
    PVXRasterDevice* other = PVXNewRasterDev(page.memory, &otherPixels.record, false);
    // None of this may reach the drawing inside the group. A quarter turn about (7, 7) puts one
    // coordinate of the first square at 7 or below, yet the square is expected at (15, 15) and in
    // full black. The bounds are taken in device space too.
    page.Matrix(Turned(90, 3, 7, 7)).Opacity(0.5);
    const Fixed clipAlpha = kFixedOne;
    // A clip alpha of one changes nothing, so the half tone below comes from the opacity alone.
    PVXClipAlpha(page, &clipAlpha);
    const PVXRect bounds = {ToFixed(10), ToFixed(10), ToFixed(30), ToFixed(30)};
    PVXStartTransparencyGroup(page, &bounds);
    EXPECT_TRUE(PVXAppendRasterDevice(page, other)); // belongs to the group
    page.Color(0).Rectangle(0, 0, 20, 20);
    PVXFill(page);
    page.Rectangle(15, 15, 40, 40);
    PVXFill(page);
    // The page stays white until the restore, while the added device already shows the paint.
    EXPECT_EQ(page.At(15, 15), kWhite);
    EXPECT_EQ(otherPixels.At(15, 15), 0u);
    PVXRemoveRasterDevice(page, other);
    PVXGRestore(page);
    EXPECT_EQ(page.At(9, 15), kWhite);
    // The opacity applies once, to the finished group. Applied to each fill, it would take (17,
    // 17) from 255 to 127 and on to about 64.
    EXPECT_NEAR(page.At(12, 12) & 0xFF, 127, 3);
    EXPECT_NEAR(page.At(17, 17) & 0xFF, 127, 3); // painted over twice, and yet only half
    EXPECT_NEAR(page.At(29, 29) & 0xFF, 127, 3);
    // The first square ends at x 20 and the second begins at y 15, so neither covers this point.
    EXPECT_EQ(page.At(29, 12), kWhite);
    EXPECT_EQ(page.At(30, 30), kWhite);
    // Starting a group saves the graphics state, and the single restore above has undone that.
    EXPECT_EQ(PVXCurrentGStateLevel(page), 1);
    // The device was made from the page's memory, so it is given back before the page goes.
    PVXDeleteRasterDev(other);
}

TEST(RasterPortGroup, WorksInsideAndAcrossModalUpdates)
{
    const PVXRect bounds = {0, 0, ToFixed(20), ToFixed(20)};
    // In the first round the group lies wholly inside the update. In the second it begins before
    // the update and ends within it.
    for (const bool beginsFirst : {false, true}) {
        const Page page;
        if (beginsFirst)
            PVXStartTransparencyGroup(page, &bounds);
        PVXSetPortModalUpdate(page, 1);
        if (!beginsFirst)
            PVXStartTransparencyGroup(page, &bounds);
        page.Color(kRed).Rectangle(0, 0, 10, 10);
        PVXFill(page);
        EXPECT_EQ(page.At(5, 5), kWhite);
        // The restore must bring the group to the page although the update is still going on.
        PVXGRestore(page);
        EXPECT_EQ(page.At(5, 5), kRed) << beginsFirst;
        page.Color(kBlue).Rectangle(0, 0, 5, 5);
        PVXFill(page);
        EXPECT_EQ(page.At(2, 2), kBlue) << beginsFirst;
        PVXSetPortModalUpdate(page, 0);
        // This square lies beyond the group's bounds of 20, so a clip left behind by the group
        // would hide it.
        page.Rectangle(30, 30, 40, 40);
        PVXFill(page);
        EXPECT_EQ(page.At(35, 35), kBlue) << beginsFirst;
    }
}

TEST(RasterPortGroup, TakesMemoryOnlyForWhatIsSeen)
{
    // The first bounds are 65536 pixels wide and high, and their edges differ by more than an
    // int32_t can hold. The other two leave out the square drawn below, which is no error but
    // paints nothing.
    const struct {
        const char* what;
        PVXRect bounds;
        uint32_t painted;
    } cases[] = {
        {"everything", {INT32_MIN, INT32_MIN, INT32_MAX, INT32_MAX}, 0},
        {"no size", {ToFixed(5), 0, ToFixed(5), ToFixed(9)}, kWhite},
        {"beyond the page", {ToFixed(100), 0, ToFixed(30000), ToFixed(30000)}, kWhite},
    };
    for (const auto& c : cases) {
        const Page page;
        PVXStartTransparencyGroup(page, &c.bounds);
        page.Rectangle(0, 0, 10, 10);
        PVXFill(page);
        PVXGRestore(page);
        EXPECT_FALSE(PVXGetError(page)) << c.what;
        EXPECT_EQ(page.At(5, 5), c.painted) << c.what;
    }
}

TEST(RasterPortGroup, ThatNobodySeesKeepsEverythingFromThePage)
{
    const Page page;
    const PVXRect beyond = {ToFixed(100), 0, ToFixed(200), ToFixed(9)};
    PVXStartTransparencyGroup(page, &beyond);
    // Opening the clip inside the group must not open a way to the page, although the square lies
    // well within the page.
    PVXInitClip(page);
    page.Rectangle(0, 0, 10, 10);
    PVXFill(page);
    PVXGRestore(page);
    EXPECT_EQ(page.At(5, 5), kWhite);
}

// ---- Masks of a client

namespace {

// Two columns of a mask 5 pixels wide and 2 high, at (10, 10).
struct TestMask {
    // The first callback says whether the client draws the mask itself, the second gives its
    // bounds and kind, and the third renders it. Each reaches the test's data through self, which
    // has to be the TestMask that holds the procs.
    PVXMaskProcs procs = {[](PVXMaskProcs*, void* self, uint32_t flags, PVXPort*, const PVXRect16*,
                             const PVXFixedMatrix*, int32_t, int32_t, int32_t) {
                              static_cast<TestMask*>(self)->flags = flags;
                              return static_cast<TestMask*>(self)->drawsItself;
                          },
                          [](PVXMaskProcs*, void* self, uint32_t, const PVXFixedMatrix*, const PVXRect16*,
                             PVXRect16* bounds, uint32_t* kind) {
                              *bounds = static_cast<TestMask*>(self)->bounds;
                              *kind = static_cast<TestMask*>(self)->kind;
                          },
                          [](PVXMaskProcs*, void* self, const PVXFixedMatrix*, uint32_t kind, uint8_t* pixels,
                             const PVXRect16* bounds, int32_t rowBytes, int32_t, int32_t, int32_t) {
                              static_cast<TestMask*>(self)->rowBytes = rowBytes;
                              // Just the set pixels are written, so the buffer has to come in
                              // zeroed. In kind 0 a pixel is one bit, and 0x48 is 01001000, which
                              // sets pixels 1 and 4. In kind 1 a pixel is one byte.
                              for (int y = 0; y < bounds->Height(); ++y, pixels += rowBytes) {
                                  if (kind == 0)
                                      pixels[0] = 0x48;
                                  else
                                      pixels[1] = pixels[4] = 255;
                              }
                          }};
    uint32_t kind = 0;
    PVXRect16 bounds = {10, 10, 15, 12};
    bool drawsItself = false;
    uint32_t flags = 0;
    int32_t rowBytes = 0;
};

} // namespace

TEST(RasterPortMask, IsPaintedAndClippedThrough)
{
    for (const uint32_t kind : {0u, 1u}) {
        const Page page;
        TestMask mask;
        mask.kind = kind;
        const auto use = [&](uint32_t flags) { PVXMask(page, &mask.procs, &mask, flags); };
        const char* const columns = "........\n"
                                    ".#..#...\n"
                                    ".#..#...\n"
                                    "........\n";
        const char* const nothing = "........\n"
                                    "........\n"
                                    "........\n"
                                    "........\n";
        // The part begins one pixel above the mask at the same x, so pixels 1 and 4 of the mask
        // show up at x 11 and 14, in rows 10 and 11.
        const PVXRect16 part = {10, 9, 18, 13};
        use(0);
        EXPECT_EQ(page.Painted(part), nothing) << kind;
        PVXGSave(page);
        use(kPVXMaskClip);
        EXPECT_EQ(page.Painted(part), nothing) << kind;
        page.Color(kRed).Rectangle(0, 0, 40, 40);
        PVXFill(page);
        EXPECT_EQ(page.Painted(part), columns) << kind;
        PVXGRestore(page);
        page.Color(kWhite).Rectangle(0, 0, 40, 40);
        PVXFill(page);
        page.Color(kBlue);
        use(kPVXMaskPaint);
        EXPECT_EQ(page.Painted(part), columns) << kind;
        // Rows are rounded up to four bytes: five pixels take one byte as bits, which becomes 4,
        // and five as bytes, which becomes 8.
        EXPECT_EQ(mask.rowBytes, kind == 0 ? 4 : 8);
        EXPECT_TRUE(mask.flags & kPVXMaskRectangleClip);
        EXPECT_FALSE(mask.flags & kPVXMaskDarkPaint);
        page.Color(0);
        // A client that draws itself keeps the port from painting. The colour is black by now, yet
        // the pixel stays blue.
        mask.drawsItself = true;
        use(kPVXMaskPaint);
        EXPECT_TRUE(mask.flags & kPVXMaskDarkPaint);
        EXPECT_EQ(page.At(11, 10), kBlue);

        // The answer comes from the pixels and not from the bounds: gap lies within the bounds but
        // between the two columns. The first rectangle takes in x 11, where a column is.
        const PVXRect16 hit = {10, 11, 12, 30}, gap = {12, 0, 14, 30}, beside = {20, 0, 30, 30};
        EXPECT_TRUE(PVXInMask(page, &hit, &mask.procs, &mask)) << kind;
        EXPECT_FALSE(PVXInMask(page, &gap, &mask.procs, &mask)) << kind;
        EXPECT_FALSE(PVXInMask(page, &beside, &mask.procs, &mask)) << kind;
        EXPECT_FALSE(PVXGetError(page));
    }
}

TEST(RasterPortMask, TakesMemoryOnlyWhenItIsLargeAndRefusesWhatIsTooLarge)
{
    Page page;
    TestMask mask;
    mask.bounds = {0, 0, 30, 20};
    PVXMask(page, &mask.procs, &mask, kPVXMaskPaint);
    // The count is taken after a first paint, so that it measures what a repeat takes. At one bit
    // a pixel the mask needs 4 bytes a row, 80 for its 20 rows.
    const int allocs = page.memory.allocs;
    PVXMask(page, &mask.procs, &mask, kPVXMaskPaint);
    EXPECT_EQ(page.memory.allocs, allocs);
    mask.kind = 1;
    mask.bounds = {30, 30, 5, 5}; // ends before it begins
    PVXMask(page, &mask.procs, &mask, kPVXMaskClip | kPVXMaskPaint);
    EXPECT_FALSE(PVXGetError(page));
    EXPECT_EQ(page.At(10, 10), kWhite);
    // The empty mask was also used as a clip, so the clip is opened again before the next case.
    PVXInitClip(page);
    // In bytes this takes 65536 a row for 65534 rows, more than an int32_t can count.
    mask.bounds = {-32767, -32767, 32767, 32767};
    PVXMask(page, &mask.procs, &mask, kPVXMaskPaint);
    EXPECT_TRUE(PVXGetError(page));

    // A mask cannot be rendered under a matrix that it cannot be given.
    const PVXFloatMatrix large = {1, 0, 0, 1, 1e6f, 0};
    PVXGSave(page);
    // Fixed numbers end below 32768, and the callbacks take a fixed matrix, so a shift of a
    // million does not fit.
    PVXSetMatrix(page, &large, true);
    PVXMask(page, &mask.procs, &mask, kPVXMaskClip);
    EXPECT_TRUE(PVXGetError(page));
    // A mask clip that failed lets nothing through, even under a good matrix, until the restore.
    page.Matrix(kIdentityFixedMatrix).Rectangle(30, 30, 40, 40);
    PVXFill(page);
    EXPECT_EQ(page.At(35, 35), kWhite);
    PVXGRestore(page);
}
