/*
 * Draws small polygons with the TrueType scan converter and compares the pixels with text
 * pictures, with a winding number computed apart, and with a second scan of a band. Coordinates
 * are in 64ths of a pixel, so the centre of pixel n lies at 64n + 32. A shape first lays out its
 * contours, then measures the bitmap they need, and each scan sizes its image from that
 * measurement.
 */
#include "Tests/Fonts/TestFonts.h"
#include "Tests/Fonts/TrueType/ScalerFixture.h"

#include <gtest/gtest.h>
#include <random>

namespace {

Polygon Box(int left, int bottom, int right, int top)
{
    // Clockwise with y upwards. Swapping left and right reverses the direction, which is how
    // Box(128, 64, 64, 128) cuts a hole out of the box around it.
    return {{left, bottom}, {left, top}, {right, top}, {right, bottom}};
}

struct Shape {
    explicit Shape(const std::vector<Polygon>& contours, bool isOnCurve = true)
    {
        for (const Polygon& contour : contours) {
            // First and last index, both inclusive, taken before the points are appended: a second
            // box gets 4 and 7.
            layout.contours.push_back({int(layout.points.size()), int(layout.points.size() + contour.size()) - 1});
            for (const ScalerVector& point : contour)
                layout.points.push_back({point, {}, {}, isOnCurve});
        }
        info = MeasureGlyphBitmap(layout.BindZone());
    }

    GlyphImage Scan(Dropouts dropouts, RowBand band = {})
    {
        band = band.IsEmpty() ? info.Rows() : band;
        GlyphImage image;
        image.Prepare(0, 0, info.RowBytes(), band.Height());
        ScanConverter().ScanConvertGlyph(layout.BindZone(), info, band, dropouts, image.Rows());
        return image;
    }

    ZoneLayout layout;
    GlyphBitmapInfo info;
};

bool IsSet(const GlyphImage& image, int x, int y)
{
    // The leftmost pixel is the highest bit of its byte. The shift binds tighter than the &, so x
    // = 10 tests 0x20 of the second byte.
    return image.Rows()[y * image.Map().rowBytes + x / 8] & 0x80 >> x % 8;
}

TEST(ScanConverter, SetsThePixelsWhoseCentresAreCovered)
{
    // Neither thin part covers a centre, as 115 to 141 lies between 96 and 160. A filled dropout
    // takes the pixel whose centre is at 96: column 1 for the stem, row 1 for the bar.
    const Polygon base = Box(0, 0, 256, 64), thinStem = Box(115, 0, 141, 192), thinBar = Box(0, 115, 256, 141);
    const struct {
        const char* what;
        std::vector<Polygon> contours;
        Dropouts dropouts;
        const char* picture;
    } cases[] = {
        {"a square", {Box(0, 0, 128, 128)}, Dropouts::ignored, "##/##"},
        {"a union", {Box(0, 0, 128, 64), Box(64, 0, 192, 64)}, Dropouts::ignored, "###"},
        {"a hole", {Box(0, 0, 192, 192), Box(128, 64, 64, 128)}, Dropouts::ignored, "###/#.#/###"},
        {"edges on centres", {Box(32, 32, 160, 160)}, Dropouts::ignored, "##/##/##"},
        {"tips on centres", {{{32, 96}, {96, 160}, {160, 96}, {96, 32}}}, Dropouts::ignored, ".#/##/.#"},
        {"repeated points", {{{0, 0}, {0, 0}, {0, 64}, {64, 64}, {64, 64}, {64, 0}, {0, 0}}}, Dropouts::filled, "#"},
        {"no row of centres", {Box(0, 40, 192, 60)}, Dropouts::ignored, "###"},
        {"no column of centres", {thinStem}, Dropouts::filled, "#/#/#"},
        {"a thin stem drops out", {base, thinStem}, Dropouts::ignored, "..../..../####"},
        {"or takes the left pixel", {base, thinStem}, Dropouts::filled, ".#../.#../####"},
        {"but not at its tip", {base, thinStem}, Dropouts::filledButStubs, "..../.#../####"},
        {"a thin bar the lower one", {Box(0, 0, 64, 192), thinBar}, Dropouts::filled, "#.../####/#..."},
        {"but not at its tip", {Box(0, 0, 64, 192), thinBar}, Dropouts::filledButStubs, "#../###/#.."},
    };
    for (const auto& c : cases)
        EXPECT_EQ(PictureOf(Shape(c.contours).Scan(c.dropouts)), c.picture) << c.what;
}

TEST(ScanConverter, MeasuresRowsWithABitToSpareAndRefusesWhatIsTooLarge)
{
    EXPECT_EQ(Shape({Box(0, 0, 8 * 64, 64)}).info.RowBytes(), 2);
    EXPECT_EQ(Shape({Box(-32767 * 64, 0, 32767 * 64, 64)}).info.RowBytes(), 8192);
    EXPECT_FALSE(Shape({{{5, 5}}}).info.hasOutline);
    EXPECT_EQ(Trapped([] { Shape({Box(0, 0, 40000 * 64, 64)}); }), kBitmapTooLarge);
    // The width alone would pass, as the 65534 pixels above do, but this asks for 30000 rows of
    // 3751 bytes.
    EXPECT_EQ(Trapped([] { Shape({Box(0, 0, 30000 * 64, 30000 * 64)}); }), kBitmapTooLarge);
}

// Its vertices often lie on centre lines; centres on the outline itself may go either way.
TEST(ScanConverter, AgreesWithTheWindingNumberOfRandomPolygons)
{
    std::mt19937 random(1);
    for (int round = 0; round < 2000; ++round) {
        Polygon polygon(3 + round % 6);
        for (ScalerVector& point : polygon)
            point = {int(random() % 40) * 16, int(random() % 40) * 16};
        Shape shape({polygon});
        const GlyphBitmapInfo& info = shape.info;
        const GlyphImage image = shape.Scan(Dropouts::ignored);
        for (int y = info.yMin; y < info.yMax; ++y) {
            for (int x = info.xMin; x < info.xMax; ++x) {
                int winding = 0;
                bool isOnEdge = false;
                for (size_t i = 0; i < polygon.size(); ++i) {
                    const ScalerVector centre = {64 * x + 32, 64 * y + 32};
                    const ScalerVector a = polygon[i] - centre, b = polygon[(i + 1) % polygon.size()] - centre;
                    const int cross = a.x * b.y - a.y * b.x;
                    isOnEdge |= cross == 0 && a.x * b.x + a.y * b.y <= 0;
                    // Counts the edges that cross the ray to the right of the centre, upward ones
                    // as 1 and downward ones as -1. Zero belongs to the lower side only, so a
                    // corner level with the centre is not counted twice.
                    winding += (a.y <= 0 && b.y > 0 && cross > 0) - (a.y > 0 && b.y <= 0 && cross < 0);
                }
                ASSERT_TRUE(isOnEdge || IsSet(image, x - info.xMin, info.yMax - 1 - y) == (winding != 0)) << round;
            }
        }
    }
}

// Four parabolas enclose five sixths of their square. They take more vectors than the buffer holds.
TEST(ScanConverter, ALargeCurveIsTheSameInBands)
{
    constexpr int kSide = 1200;
    // With no point on the curve, the middles of the sides become the joints. Each corner loses a
    // third of a triangle that is an eighth of the square, together a sixth.
    Shape shape({Box(0, 0, kSide * 64, kSide * 64)}, false);
    const GlyphImage whole = shape.Scan(Dropouts::filled), upper = shape.Scan(Dropouts::ignored, {700, kSide});
    EXPECT_NEAR(std::ranges::count(PictureOf(whole), '#'), kSide * kSide * 5 / 6, 400);
    // Row 0 is the top one, so the band from 700 to 1200 must equal the first 500 rows.
    EXPECT_TRUE(std::equal(upper.Rows(), upper.Rows() + 500 * upper.Map().rowBytes, whole.Rows()));
}

} // namespace
