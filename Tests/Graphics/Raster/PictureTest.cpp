/*
 * Draws strokes over a range of joins, caps, dashes and matrices onto pages for the eye to judge.
 * Each test places its drawings in a grid and hands them to a page, which paints the stroke and
 * the bare path and saves itself when the test ends. Without a folder nothing is saved, but the
 * drawings are still made, so the checks inside Drawing run either way.
 */
#include "Tests/Graphics/Raster/Drawing.h"
#include "Tests/Graphics/Raster/RunPixels.h"

#include <gtest/gtest.h>

// Pages to look at, written when the environment variable PICTURES names a folder.

namespace {

constexpr uint32_t kPaint = 0x3060A0;
constexpr uint32_t kLine = 0xFF4000;

// Collects painted drawings and writes them at double size when it is destroyed. An empty file
// name means that no picture is wanted; a failed write fails the test.
class Page {
public:
    Page(const char* name, int width, int height) : image(width, height), file(PictureFile(name)) {}
    ~Page()
    {
        if (!file.empty()) {
            EXPECT_TRUE(WritePng(file, image, 2));
        }
    }

    // The stroke with the path itself as a thin line over it.
    void Stroke(Drawing& drawing)
    {
        // Both calls return the drawing's one run set, so the stroke must be painted before the
        // fill replaces it.
        PaintRuns(image, drawing.Stroke(), kPaint);
        PaintRuns(image, drawing.Fill(kThinLines), kLine);
    }

    PngImage image;

private:
    std::string file;
};

void Zigzag(Drawing& drawing, double x, double y)
{
    // Turns one way at the first corner and the other way at the next two, so that joins show on
    // both sides. It is 78 wide, which leaves room in a grid of 110.
    drawing.M(x, y + 40).L(x + 25, y).L(x + 40, y + 40).L(x + 70, y + 40).L(x + 78, y);
}

} // namespace

TEST(Picture, JoinsAndCaps)
{
    Page page("JoinsAndCaps", 330, 450);
    for (int join = 0; join < 3; ++join) {
        for (int cap = 0; cap < 3; ++cap) {
            Drawing open, closed;
            for (Drawing* drawing : {&open, &closed}) {
                drawing->width = 13;
                drawing->join = join;
                drawing->cap = cap;
            }
            // Joins go down the page and caps across. The open figures fill the upper three rows,
            // the closed ones, which have no ends to cap, the lower three.
            Zigzag(open, 15 + 110 * cap, 15 + 70 * join);
            page.Stroke(open);
            const double x = 15 + 110 * cap, y = 235 + 70 * join;
            closed.M(x, y).L(x + 70, y + 10).L(x + 30, y + 40).Z();
            page.Stroke(closed);
        }
    }
}

TEST(Picture, CurvesAndCusps)
{
    Page page("CurvesAndCusps", 400, 330);
    for (int cap = 0; cap < 3; ++cap) {
        Drawing cusp, loop, tight, wave;
        for (Drawing* drawing : {&cusp, &loop, &tight, &wave}) {
            drawing->width = 14;
            drawing->cap = cap;
            drawing->join = cap;
            drawing->arcsAsCurves = cap == 1;
        }
        const double y = 20 + 110 * cap;
        // Both derivatives of this curve are zero at its middle, which makes a true cusp at (55, y
        // + 15). The next one crosses itself, and the third bends far more sharply than half the
        // pen's width.
        cusp.M(20, y + 60).C(90, y, 20, y, 90, y + 60);
        loop.M(110, y + 60).C(220, y - 10, 90, y - 10, 190, y + 60);
        tight.M(220, y + 60).C(230, y - 20, 234, y - 20, 240, y + 60);
        wave.M(270, y + 40).C(300, y - 30, 320, y + 90, 350, y + 20).C(360, y, 380, y, 380, y + 60).Z();
        for (Drawing* drawing : {&cusp, &loop, &tight, &wave})
            page.Stroke(*drawing);
    }
}

TEST(Picture, Dashes)
{
    Page page("Dashes", 400, 400);
    // These include dashes of length zero, alone and among others, and a pattern with an odd
    // number of entries.
    const std::vector<double> patterns[] = {{20, 10}, {0, 14}, {12, 6, 2}, {30, 4, 0, 8}};
    for (int i = 0; i < 4; ++i) {
        Drawing line, box, curve;
        for (Drawing* drawing : {&line, &box, &curve}) {
            drawing->width = 8;
            drawing->cap = i % 3;
            drawing->join = i % 3;
            drawing->dashes = patterns[i];
            // Shifts each row further into its pattern: the last starts 15 into a dash of 30.
            drawing->phase = 5 * i;
        }
        const double y = 15 + 95 * i;
        line.M(10, y).L(150, y).L(120, y + 60).L(10, y + 20);
        box.M(180, y).L(260, y).L(260, y + 60).L(180, y + 60).Z();
        curve.M(290, y + 60).C(290, y - 30, 390, y - 30, 390, y + 60).C(370, y + 20, 310, y + 20, 290, y + 60).Z();
        for (Drawing* drawing : {&line, &box, &curve})
            page.Stroke(*drawing);
    }
}

TEST(Picture, PointsAndStretchedPens)
{
    Page page("PointsAndStretchedPens", 400, 200);
    for (int cap = 0; cap < 3; ++cap) {
        const double y = 20 + 60 * cap;
        Drawing dots;
        dots.width = 16;
        dots.cap = cap;
        // Four kinds of point: a line of no length, a closed moveto, a bare moveto and a very
        // short line.
        dots.M(20, y).L(20, y).M(50, y).Z().M(80, y).M(110, y).L(110.3, y);
        page.Stroke(dots);
        // Three times as wide as high, turned by 0, 30 and 90 degrees.
        const PVXFixedMatrix turned[] = {
            {0x30000, 0, 0, 0x10000, 0, 0}, {0x2990F, 0x18000, -0x8000, 0xDDB4, 0, 0}, {0, 0x30000, -0x10000, 0, 0, 0}};
        Drawing stretched(turned[cap]);
        stretched.width = 6;
        stretched.cap = stretched.join = cap;
        // Adds only the offset and comes before the first segment, so pen and points share one
        // matrix. The quarter turn maps x to -y, so its figure extends to the left of 370.
        stretched.path.SetMatrix(PVXFixedMatrix{turned[cap].a, turned[cap].b, turned[cap].c, turned[cap].d,
                                                FixedFromDouble(cap == 1   ? 240
                                                                : cap == 2 ? 370
                                                                           : 160),
                                                FixedFromDouble(cap == 0 ? 30 : 40)});
        stretched.M(0, 0).L(20, 10).L(3, 40).C(20, 60, 25, 50, 25, 30);
        page.Stroke(stretched);
    }
}
