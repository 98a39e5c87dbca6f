/*
 * Paths are built on a page in memory, then filled, stroked, clipped to or merely asked about, and
 * the answers are compared with pixels or bounds worked out by hand. Painting uses the path up,
 * while clipping and asking leave it, which is why many steps start a new path in between. Some
 * tests turn a path into a record of bytes and paint or clip with that record later. The last test
 * draws random rectangles in two ways and compares whole pages.
 */
#include "Tests/Graphics/Ports/Page.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <limits>

namespace {

constexpr uint32_t kWhite = 0xFFFFFF, kRed = 0xFF0000, kBlue = 0x0000FF;

// The record of what a call of the port keeps.
std::vector<uint8_t> RecordOf(const Page& page, uint32_t (*size)(PVXPort*, uint32_t),
                              void (*write)(PVXPort*, uint32_t, PVXCacheRecord*), uint32_t options = 0)
{
    // The size is asked for first and the buffer made to fit. A size of 0 means that there is no
    // record, so nothing is written and the result is empty.
    std::vector<uint8_t> record(size(page, options));
    if (!record.empty())
        write(page, options, reinterpret_cast<PVXCacheRecord*>(record.data()));
    return record;
}

const PVXCacheRecord* AsRecord(const std::vector<uint8_t>& bytes)
{
    // The record is a view of the vector's bytes and is good only as long as the vector lives
    // unchanged.
    return reinterpret_cast<const PVXCacheRecord*>(bytes.data());
}

} // namespace

TEST(RasterPortPath, FillsTheColourIntoEveryKindOfPixel)
{
    // Red turns into each format's own value: 0.299 * 255 is about 76 in grey, and five full bits
    // above ten others make 0x7C00 in 16 bits. The one-bit page is painted in black instead.
    const struct {
        uint32_t colorSpace;
        int bits;
        uint32_t red;
    } formats[] = {
        {kPVXGray, 1, 0}, {kPVXGray, 8, 76}, {kPVXRGB, 16, 0x7C00}, {kPVXRGB, 24, kRed}, {kPVXRGB, 32, kRed}};
    for (const auto& format : formats) {
        const Page page(10, 10, format.colorSpace, format.bits);
        PVXEnableHalftoning(page, 0);
        format.bits == 1 ? page.Color(0) : page.Color(kRed);
        page.Rectangle(2, 3, 8, 5);
        PVXFill(page);
        EXPECT_EQ(page.At(2, 3), format.red) << format.bits;
        EXPECT_EQ(page.Painted({0, 2, 10, 6}), "..........\n"
                                               "..######..\n"
                                               "..######..\n"
                                               "..........\n")
            << format.bits;
        PVXFill(page); // the path has been used
        EXPECT_FALSE(PVXGetError(page));
    }
}

TEST(RasterPortPath, PaintsThroughTheClipUntilTheRestore)
{
    const Page page(10, 4);
    // The path is built anew on each call, because the fill uses it up.
    const auto fillAll = [&] {
        page.Rectangle(0, 0, 10, 4);
        PVXFill(page);
    };
    PVXGSave(page);
    page.Rectangle(1, 1, 7, 3);
    PVXClip(page); // the path stays
    PVXRect16 bounds = {};
    PVXCurrentFillBounds(page, &bounds);
    EXPECT_EQ(bounds, (PVXRect16{1, 1, 7, 3}));
    // The clip has left the path in place. Without this call the next clip would be taken from
    // both rectangles, and columns 1 to 3 would stay open.
    PVXNewPath(page);
    page.Rectangle(4, 0, 10, 4);
    PVXClip(page);
    PVXNewPath(page);
    fillAll();
    // The clips meet in x 4 to 7 and y 1 to 3, which makes three columns in two rows.
    EXPECT_EQ(page.Painted({0, 0, 10, 4}), "..........\n"
                                           "....###...\n"
                                           "....###...\n"
                                           "..........\n");
    PVXInitClip(page);
    // This corner lies outside both clips, so it shows that they are gone before the restore.
    page.Rectangle(0, 3, 2, 4);
    PVXFill(page);
    EXPECT_EQ(page.At(0, 3), 0u);
    PVXGRestore(page);
    fillAll();
    EXPECT_EQ(page.At(9, 0), 0u);
}

TEST(RasterPortPath, DrawsWideLinesUnderEveryTurn)
{
    // The line runs from the middle to the right, and the pen is four pixels wide.
    for (const int degrees : {0, 90, 180, 270}) {
        // The line is 16 pixels long from (20, 20), so it stays between 4 and 36 whichever way it
        // turns.
        const Page page(41, 41);
        page.Matrix(Turned(degrees, 2, 20, 20)).Width(2).M(0, 0).L(8, 0);
        PVXStroke(page);
        int painted = 0;
        for (int y = 0; y < 41; ++y)
            for (int x = 0; x < 41; ++x)
                painted += page.At(x, y) != kWhite;
        // Eight units at a scale of 2 make 16 pixels, times the 4 of the pen. The tolerance leaves
        // room for pixels at the edges.
        EXPECT_NEAR(painted, 16 * 4, 8) << degrees;
    }
}

TEST(RasterPortPath, StrokesAsTheStateIsNow)
{
    // The path is stroked once for its bounds; then something changes, and only the paint may show it.
    const Fixed dashes[] = {2 * kFixedOne, 6 * kFixedOne};
    const PVXFixedMatrix twice = MatrixOf(2, 0, 0, 2, 0, 0);
    // The points are already in device space and stay where they are, and only the pen follows the
    // change. At three times the scale a pen of 4 becomes 12, so the line at y 10 reaches from 4
    // to 16. A square cap adds half the width, 2 pixels, at both ends.
    const struct {
        const char* what;
        std::function<void(PVXPort*)> change;
        PVXRect16 bounds;
    } cases[] = {
        {"width", [](PVXPort* port) { PVXSetLineWidth(port, 8 * kFixedOne); }, {10, 6, 20, 14}},
        {"cap", [](PVXPort* port) { PVXSetLineCap(port, 2); }, {8, 8, 22, 12}},
        {"dashes", [&](PVXPort* port) { PVXSetLineDash(port, 0, 2, dashes); }, {10, 8, 20, 12}},
        {"matrix", [&](PVXPort* port) { PVXConcat(port, &twice, false); }, {10, 6, 20, 14}},
        {"scale", [&](PVXPort* port) { PVXScale(port, 3 * kFixedOne, 3 * kFixedOne); }, {10, 4, 20, 16}},
    };
    for (const auto& c : cases) {
        const Page page;
        // Without adjustment the edges stay at the exact coordinates that the bounds below are
        // worked out from.
        PVXSetStrokeAdjust(page, 0);
        page.Width(4).M(10, 10).L(20, 10);
        PVXRect16 bounds = {};
        PVXCurrentStrokeBounds(page, &bounds);
        EXPECT_EQ(bounds, (PVXRect16{10, 8, 20, 12})) << c.what;
        c.change(page);
        PVXCurrentStrokeBounds(page, &bounds);
        EXPECT_EQ(bounds, c.bounds) << c.what;
        PVXStroke(page);
        EXPECT_EQ(page.At(c.bounds.x0, c.bounds.y0), 0u) << c.what;
        // Two units on and six off leave 12 to 18 empty, so the dashed line is white at 15. The
        // string is needed to compare the text and not two addresses.
        EXPECT_EQ(page.At(15, 10), c.what == std::string("dashes") ? kWhite : 0u) << c.what;
    }
}

TEST(RasterPortPath, KnowsThePathBeyondAClipThatIsNoMore)
{
    const Page page;
    page.Rectangle(0, 0, 5, 5);
    PVXClip(page);
    PVXNewPath(page);
    page.Width(4).Rectangle(2, 2, 30, 30);
    PVXRect16 fill = {}, stroke = {};
    PVXCurrentFillBounds(page, &fill);
    PVXCurrentStrokeBounds(page, &stroke);
    // The pen reaches 2 pixels beyond the rectangle, from 0 to 32, and the clip cuts both answers
    // off at 5.
    EXPECT_EQ(fill, (PVXRect16{2, 2, 5, 5}));
    EXPECT_EQ(stroke, (PVXRect16{0, 0, 5, 5}));
    // The path was built while the clip was small, and yet nothing of it may be lost once the clip
    // opens.
    PVXInitClip(page);
    PVXCurrentStrokeBounds(page, &stroke);
    EXPECT_EQ(stroke, (PVXRect16{0, 0, 32, 32}));
    PVXFill(page);
    EXPECT_EQ(page.At(29, 29), 0u);
}

TEST(RasterPortPath, DrawsThinLinesAndDashesThatNobodySeesAsLines)
{
    // The line runs from 10.5 to 20.5 and touches 11 pixels. Dashes of two pixels cover 10.5 to
    // 12.5, 14.5 to 16.5 and 18.5 to 20.5, three pixels each, which makes 9. Square caps lengthen
    // the line of width 3 by 1.5 at both ends, to 13 by 3. With round caps the area is 10 * 16
    // plus a circle of radius 8, about 361, and 353 pixels of it are painted.
    const struct {
        const char* what;
        double width, scale;
        std::vector<double> dashes;
        int cap;
        int painted;
    } cases[] = {
        {"half a pixel wide", 0.5, 1, {}, 0, 11},
        {"dashes below a pixel", 1, 0.5, {1, 1.5}, 0, 11},
        {"dashes of two pixels", 1, 1, {2, 2}, 0, 9},
        {"square caps that fill the gaps", 3, 1, {1, 1}, 2, 13 * 3},
        {"round caps", 16, 1, {}, 1, 353},
        {"round caps that fill small gaps", 16, 1, {1, 1.5}, 1, 353},
    };
    for (const auto& c : cases) {
        const Page page;
        PVXSetLineCap(page, c.cap);
        page.Matrix(MatrixOf(c.scale, 0, 0, c.scale, 10.5, 10.5)).Width(c.width).Dashes(c.dashes);
        page.M(0, 0).L(10 / c.scale, 0);
        PVXStroke(page);
        const std::string painted = page.Painted({0, 0, 40, 40});
        EXPECT_EQ(std::count(painted.begin(), painted.end(), '#'), c.painted) << c.what;
    }
}

TEST(RasterPortPath, ComesThroughEveryMatrix)
{
    // What gets painted is left open here. The calls have to come back, and without an error, for
    // numbers that are not finite, that overflow or that shrink the path to a point.
    constexpr float kNone = std::numeric_limits<float>::quiet_NaN(), kEndless = std::numeric_limits<float>::infinity();
    const PVXFloatMatrix matrices[] = {{kNone, kNone, kNone, kNone, kNone, kNone},
                                       {kEndless, 0, 0, -kEndless, 0, 0},
                                       {1e30f, 1e30f, -1e30f, 1e30f, 0, 0},
                                       {-0.39f, 0, 10000, -0.81f, -32, 33}, // a very long and thin pen
                                       {1e-30f, 0, 0, 1e-30f, 0, 0},
                                       {0, 0, 0, 0, 0, 0}};
    for (const PVXFloatMatrix& matrix : matrices) {
        const Page page;
        PVXSetLineCap(page, 1);
        // The pattern has a gap of length 0, and its lengths go through the same matrices as the
        // path.
        page.Dashes({90, 40, 20, 0, 1, 1});
        PVXSetMatrix(page, &matrix, true);
        page.Star(0, 0, 30000, 5, 2);
        PVXStroke(page);
        page.Ellipse(10, 10, 1000, 10);
        PVXFill(page);
        EXPECT_FALSE(PVXGetError(page)) << matrix.a;
    }
}

TEST(RasterPortPath, PaintsItsRecordsWhereTheMatrixHasMovedTo)
{
    const Page page;
    PVXTranslate(page, 10 * kFixedOne, 20 * kFixedOne);
    page.Ellipse(4, 4, 4, 4);
    const std::vector<uint8_t> record = RecordOf(page, PVXCurrentFillCacheSize, PVXCurrentFillCache);
    ASSERT_GT(record.size(), 24u);
    // The circle begins at (0, 0) of the user space, so the record starts at the translation
    // itself.
    EXPECT_EQ(AsRecord(record)->x, 10);
    EXPECT_EQ(AsRecord(record)->y, 20);
    PVXFill(page);
    const std::string drawn = page.Painted({10, 20, 18, 28});
    // The origin moves from (10, 20) to (15, 8), and the recorded shape has to follow it without
    // being rendered again.
    PVXTranslate(page, 5 * kFixedOne, -12 * kFixedOne);
    PVXCacheFill(page, AsRecord(record));
    EXPECT_EQ(page.Painted({15, 8, 23, 16}), drawn);

    // Beyond the device range nothing comes back on the other side.
    page.Matrix(MatrixOf(1, 0, 0, 1, 32760, -32760));
    // The shape is 8 pixels wide, so from 32760 it would end at 32768, one more than an int16_t
    // holds.
    PVXCacheFill(page, AsRecord(record));
    EXPECT_FALSE(PVXGetError(page));

    // That of a rectangle is shorter than others.
    page.Matrix(MatrixOf(1, 0, 0, 1, 0, 0)).Rectangle(30, 0, 40, 5);
    const std::vector<uint8_t> rectangle = RecordOf(page, PVXCurrentFillCacheSize, PVXCurrentFillCache);
    PVXCacheFill(page, AsRecord(rectangle));
    EXPECT_EQ(page.At(39, 4), 0u);

    // A copy is changed, since the good record is needed again for the clip below.
    std::vector<uint8_t> strange = record;
    strange[1] = 1; // kind 256
    page.Matrix(MatrixOf(1, 0, 0, 1, 0, 0));
    PVXCacheFill(page, AsRecord(strange));
    // An unknown kind paints nothing and is no error for a fill. The middle of the circle would be
    // here.
    EXPECT_EQ(page.At(4, 4), kWhite);
    EXPECT_FALSE(PVXGetError(page));
    PVXGSave(page);
    PVXCacheClip(page, AsRecord(record));
    page.Rectangle(0, 0, 8, 8);
    PVXFill(page);
    // A square filled through the clip gives the same picture as filling the shape directly.
    EXPECT_EQ(page.Painted({0, 0, 8, 8}), drawn);
    // For a clip the unknown kind is an error. From here on nothing is painted, not even after the
    // clip has been opened, until the restore.
    PVXCacheClip(page, AsRecord(strange));
    EXPECT_TRUE(PVXGetError(page));
    PVXInitClip(page);
    page.Rectangle(30, 30, 40, 40);
    PVXFill(page); // a broken clip stays broken
    EXPECT_EQ(page.At(35, 35), kWhite);
    PVXGRestore(page);
    page.Rectangle(30, 30, 40, 40);
    PVXFill(page);
    EXPECT_EQ(page.At(35, 35), 0u);
}

TEST(RasterPortPath, GivesRecordsOnlyUnderMatricesOfFixedNumbers)
{
    const Page page;
    page.Rectangle(0, 0, 10, 10);
    // A rectangle takes 24 bytes, the same as the empty path after the fill, while the circle of
    // the test before takes more.
    EXPECT_EQ(PVXCurrentFillCacheSize(page, 0), 24u);
    PVXFill(page);
    EXPECT_EQ(PVXCurrentFillCacheSize(page, 0), 24u); // of no pixels
    page.Rectangle(0, 0, 10, 10);
    // A shift of a million is beyond the fixed range, which ends below 32768. The matrix is kept
    // and read back as floats, but there is no record under it, which the size of 0 says.
    const PVXFloatMatrix large = {1, 0, 0, 1, 1e6f, 0};
    PVXSetMatrix(page, &large, true);
    PVXFloatMatrix current;
    EXPECT_EQ(PVXCurrentMatrix(page, nullptr, &current), 2);
    EXPECT_EQ(current, large);
    EXPECT_EQ(PVXCurrentFillCacheSize(page, 0), 0u);
    EXPECT_EQ(PVXCurrentClipCacheSize(page), 0u);
}

TEST(RasterPortPath, TellsWhatAPaintWouldTouch)
{
    const Page page;
    page.Width(4).Rectangle(10, 10, 30, 30);
    // The pen covers 8 to 32 outside and leaves 12 to 28 free inside. So 15 to 20 meets just the
    // fill and 8 to 9 just the stroke, while a rectangle starting at 32 misses both. One without
    // any size touches nothing.
    const struct {
        PVXRect16 rectangle;
        bool inFill, inStroke;
    } cases[] = {
        {{15, 15, 20, 20}, true, false}, {{8, 8, 9, 9}, false, true},      {{0, 0, 40, 40}, true, true},
        {{32, 0, 40, 40}, false, false}, {{20, 20, 20, 20}, false, false},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(PVXInFill(page, &c.rectangle), c.inFill) << c.rectangle.x0;
        EXPECT_EQ(PVXInEOFill(page, &c.rectangle), c.inFill) << c.rectangle.x0;
        EXPECT_EQ(PVXInStroke(page, &c.rectangle), c.inStroke) << c.rectangle.x0;
    }
    PVXFill(page); // nothing of a question remains in the way
    EXPECT_EQ(page.At(29, 29), 0u);
    // A single point without a line encloses no area, so not even the whole plane meets its fill.
    page.M(5, 5);
    EXPECT_FALSE(PVXInFill(page, &kWholePlane));
}

TEST(RasterPortPath, TellsHowARectangleLiesToTheClip)
{
    const Page page;
    page.Rectangle(10, 10, 30, 30);
    PVXClip(page);
    PVXNewPath(page);
    // The answer is 1 for inside, 0 for across and -1 for beyond. The right edge at 30 no longer
    // belongs to the clip, so a rectangle that begins there is beyond.
    PVXRect16 inside = {12, 12, 20, 20}, across = {5, 12, 20, 20}, beyond = {30, 12, 35, 20};
    EXPECT_EQ(PVXClipClassDev(page, &inside), 1);
    EXPECT_EQ(PVXClipClassDev(page, &across), 0);
    EXPECT_EQ(PVXClipClassDev(page, &beyond), -1);
    page.Matrix(MatrixOf(10, 0, 0, 10, 0, 0));
    // Ten times the size this is 10 to 20, and touching the edge of the clip still counts as
    // inside.
    const PVXRect user = {ToFixed(1), ToFixed(1), ToFixed(2), ToFixed(2)};
    EXPECT_EQ(PVXClipClass(page, &user), 1);

    page.Matrix(kIdentityFixedMatrix).Ellipse(20, 20, 10, 10);
    PVXClip(page);
    // The corners lie 4 pixels from the middle each way, about 5.7 in all, well within the radius
    // of 10. The nearest corner of the last rectangle is 9 away each way, about 12.7, and so
    // outside the circle.
    inside = {16, 16, 24, 24};
    across = {10, 10, 20, 20};
    beyond = {10, 10, 11, 11}; // in a corner of its bounds
    EXPECT_EQ(PVXClipClassDev(page, &inside), 1);
    EXPECT_EQ(PVXClipClassDev(page, &across), 0);
    EXPECT_EQ(PVXClipClassDev(page, &beyond), -1);
}

TEST(RasterPortPath, KeepsThinPartsOfFillsWhileItIsToldTo)
{
    const Page page(10, 6);
    // The walls are 0.3 pixels thick and hold no middle of a pixel: 1.7 to 2 lies between 1.5 and
    // 2.5. The inner part runs the other way round, which leaves the hole in the frame.
    const auto addFrame = [&] { page.Rectangle(1.7, 1.7, 7.3, 4.3).M(7, 2).L(2, 2).L(2, 4).L(7, 4).Z(); };
    const char* const kNothing = "..........\n"
                                 "..........\n"
                                 "..........\n"
                                 "..........\n"
                                 "..........\n"
                                 "..........\n";
    addFrame();
    PVXFill(page);
    EXPECT_EQ(page.Painted({0, 0, 10, 6}), kNothing);

    PVXGSave(page);
    PVXKeepThinParts(page, 1);
    addFrame();
    PVXRect16 bounds;
    // The frame touches columns 1 to 7 and rows 1 to 4, and each of these counts now.
    PVXCurrentFillBounds(page, &bounds); // as it would be painted, and clipped to
    EXPECT_EQ(bounds, (PVXRect16{1, 1, 8, 5}));
    // The extra save keeps the clip to the frame away from the fill that follows.
    PVXGSave(page);
    PVXClip(page);
    PVXCurrentClipBounds(page, &bounds);
    EXPECT_EQ(bounds, (PVXRect16{1, 1, 8, 5}));
    PVXGRestore(page);
    PVXFill(page);
    EXPECT_EQ(page.Painted({0, 0, 10, 6}), "..........\n"
                                           ".#######..\n"
                                           ".#.....#..\n"
                                           ".#.....#..\n"
                                           ".#######..\n"
                                           "..........\n");
    page.Color(kWhite).Rectangle(0, 0, 10, 6);
    PVXFill(page);
    // From 2.6 to 2.9 the bar misses the middles at 2.5 and 3.5, and still has to show in row 2.
    page.Color(kRed).Rectangle(1, 2.6, 9, 2.9); // a bar that is a rectangle of its own
    PVXEOFill(page);
    EXPECT_EQ(page.Painted({0, 2, 10, 3}), ".########.\n");
    // The setting belongs to the saved state, so after the restore the frame disappears as it did
    // at first.
    PVXGRestore(page);

    page.Color(kWhite).Rectangle(0, 0, 10, 6);
    PVXFill(page);
    addFrame();
    PVXFill(page);
    EXPECT_EQ(page.Painted({0, 0, 10, 6}), kNothing);
}

TEST(RasterPortPath, PaintsOverItselfWhenItInverts)
{
    const Page page;
    PVXSetXORMode(page, 1);
    page.Color(kBlue).Rectangle(5, 5, 20, 20);
    PVXFill(page);
    // White turns to black and not to 0xFFFF00, which blue alone would give, so the colour has no
    // part in the inverting.
    EXPECT_EQ(page.At(10, 10), 0u);
    PVXSetXORMode(page, 0);
    // The colour has not been set again, so the fill must not go on inverting just because it is
    // the same.
    page.Rectangle(5, 25, 20, 30);
    PVXFill(page); // of the same colour as the paint before
    EXPECT_EQ(page.At(10, 27), kBlue);
    // Inverting a second time brings the white back.
    PVXSetXORMode(page, 1);
    page.Rectangle(5, 5, 20, 20);
    PVXFill(page);
    EXPECT_EQ(page.At(10, 10), kWhite);
}

TEST(RasterPortPath, HandsOutItsPathInDeviceSpace)
{
    const Page page;
    // The matrix doubles and adds 1, so (1, 1) is handed out as (3, 3). For the curve the text
    // takes x of the first point and y of the last, (3, 1) and (3, 3), which gives 7,7.
    page.Matrix(MatrixOf(2, 0, 0, 2, 1, 1)).M(1, 1).L(2, 1).C(3, 1, 3, 2, 3, 3).Z();
    std::string path;
    const auto add = [](const PVXPoint* point, void* text) {
        *static_cast<std::string*>(text) += std::to_string(point->x >> 16) + "," + std::to_string(point->y >> 16) + " ";
        return true;
    };
    PVXIteratePathSegs(
        page, add, add,
        [](const PVXPoint* p1, const PVXPoint*, const PVXPoint* p3, void* text) {
            *static_cast<std::string*>(text) +=
                "c" + std::to_string(p1->x >> 16) + "," + std::to_string(p3->y >> 16) + " ";
            return true;
        },
        [](void* text) {
            *static_cast<std::string*>(text) += "z";
            return true;
        },
        &path);
    EXPECT_EQ(path, "3,3 5,3 c7,7 z");
    PVXPoint point = PointAt(4, 5);
    EXPECT_TRUE(PVXMapPoint(page, &point));
    // Twice 4 and 5, plus 1 each.
    EXPECT_EQ(point, PointAt(9, 11));
    EXPECT_TRUE(PVXInverseMapPoint(page, &point));
    EXPECT_EQ(point, PointAt(4, 5));
}

TEST(RasterPortRectangles, ArePaintedLikeAnyOtherPath)
{
    // A fixed seed gives the same shapes in each run, so the number of a failing round can be
    // looked up again.
    uint32_t random = 1;
    const auto next = [&](int most) {
        // The product wraps around in 32 bits, and the division drops the low bits. The result
        // goes in eighths: for 50 it runs from 0 to 49.875.
        return (random = random * 1664525 + 1013904223) / 256 % uint32_t(most * 8) / 8.0;
    };
    Page quick, plain;
    for (int i = 0; i < 600; ++i) {
        // The numbers are drawn once for both pages, before the loop over them, so that the two
        // get the same shape. After taking off 10, some corners lie beyond the page.
        const double x0 = next(50) - 10, y0 = next(50) - 10, x1 = next(50) - 10, y1 = next(50) - 10, width = next(12);
        const PVXFixedMatrix matrix = i % 3 == 0   ? kIdentityFixedMatrix
                                      : i % 3 == 1 ? MatrixOf(0.5, 0, 0, -2, 5, 40)
                                                   : MatrixOf(0, 1.5, 1, 0, 0, 0);
        for (Page* page : {&quick, &plain}) {
            std::ranges::fill(page->pixels.bytes, 255);
            // The adjustment changes every round and the matrix goes round in threes, so six
            // rounds meet every pairing. At half opacity, a pixel painted twice would show.
            PVXSetStrokeAdjust(page->Matrix(matrix).Width(width).Opacity(0.5), i % 2);
            for (const auto paint : {PVXStroke, PVXFill}) {
                page->M(x0, y0).L(x1, y0).L(x1, y1);
                // The doubled corner adds a line of no length. The outline stays the same, but the
                // path no longer has just the four corners of a rectangle.
                if (page == &plain)
                    page->L(x1, y1); // a fifth corner
                paint(page->L(x0, y1).Z());
            }
        }
        // Whole pages are compared byte for byte after a stroke with a fill over it, so a single
        // differing pixel ends the test.
        ASSERT_TRUE(quick.pixels.bytes == plain.pixels.bytes) << i;
    }
}
