#include "Tests/Graphics/Raster/Drawing.h"
#include "Tests/Graphics/Raster/RunPixels.h"

#include <gtest/gtest.h>

#include <random>

namespace {

// The winding number around a pixel's centre, counted along the row to its left; exact for 16.16 corners.
int WindingAtCentre(const std::vector<PVXPoint>& corners, int x, int y)
{
    const int64_t cx = int64_t(x) * kFixedOne + kFixedHalf, cy = int64_t(y) * kFixedOne + kFixedHalf;
    int winding = 0;
    for (size_t i = 0; i < corners.size(); ++i) {
        PVXPoint a = corners[i], b = corners[(i + 1) % corners.size()];
        const int direction = a.y < b.y ? 1 : -1;
        if (a.y > b.y)
            std::swap(a, b);
        if (cy < a.y || cy >= b.y)
            continue;
        // The edge lies at or to the left of the centre: (cx - ax) dy >= dx (cy - ay)
        if (__int128(cx - a.x) * (int64_t(b.y) - a.y) >= __int128(int64_t(b.x) - a.x) * (cy - a.y))
            winding += direction;
    }
    return winding;
}

} // namespace

TEST(ScanConvert, CoversThePixelsWhoseCentreLiesInsideRandomPolygons)
{
    std::mt19937 random(1);
    const struct {
        const char* what;
        int corners;
        int size;
        int grid;
    } cases[] = {
        {"triangles anywhere", 3, 20, 1},
        {"corners on half pixels, so that centres lie on edges", 5, 12, 0x8000},
        {"corners on whole pixels", 6, 10, 0x10000},
        {"corners on quarter pixels", 9, 16, 0x4000},
        {"many corners in little room", 40, 9, 1},
        {"many corners", 60, 60, 1},
    };
    for (const auto& c : cases) {
        for (int round = 0; round < 400; ++round) {
            std::vector<PVXPoint> corners;
            for (int i = 0; i < c.corners; ++i) {
                const auto coordinate = [&] {
                    return Fixed(random() % unsigned(c.size * kFixedOne) / c.grid * c.grid);
                };
                corners.push_back({coordinate() - 3 * kFixedOne, coordinate() - 2 * kFixedOne});
            }
            Drawing drawing;
            drawing.Polygon(corners);
            const PVXRect16 bounds =
                round % 2 ? kWholePlane : PVXRect16{1, 2, int16_t(c.size - 6), int16_t(c.size - 5)};
            for (const PVXFillRule rule : {kEvenOdd, kNonZero}) {
                const PVXRunArray& runs = drawing.Fill(rule, bounds);
                for (int y = -4; y < c.size; ++y) {
                    for (int x = -5; x < c.size; ++x) {
                        const int winding = WindingAtCentre(corners, x, y);
                        const bool inside = rule == kEvenOdd ? winding % 2 != 0 : winding != 0;
                        const bool bounded = x >= bounds.x0 && x < bounds.x1 && y >= bounds.y0 && y < bounds.y1;
                        ASSERT_EQ(HasPixel(runs, x, y), inside && bounded)
                            << c.what << ", round " << round << ", rule " << rule << " at " << x << ", " << y;
                    }
                }
            }
        }
    }
}
