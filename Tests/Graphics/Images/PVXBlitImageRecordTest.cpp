/*
 * Copies random parts between random images and checks each bit of the destination against a
 * simple model: a pixel is copied if it lies in the part and in the source, and otherwise keeps
 * its value. Has and Bit supply that model, reading from snapshots taken before the copy.
 */
#include "Graphics/PVX.h"

#include <gtest/gtest.h>
#include <random>
#include <vector>

namespace {

struct Image {
    Image(PVXRect16 bounds, int bits, std::mt19937& random)
    {
        record.bounds = bounds;
        record.rowBytes = uint32_t(bounds.Width() * bits + 7) / 8;
        record.bitsPerPixel = int16_t(bits);
        pixels.resize(record.rowBytes * bounds.Height());
        for (uint8_t& byte : pixels)
            byte = uint8_t(random());
        record.base = pixels.data();
    }
    bool Has(int x, int y) const
    {
        const PVXRect16& b = record.bounds;
        return x >= b.x0 && x < b.x1 && y >= b.y0 && y < b.y1;
    }
    // Reads through `pixels` and not through `record.base`, which in a copied Image still points
    // to the original's bytes. The snapshots in the test depend on this.
    int Bit(int x, int y, int i) const
    {
        const size_t bit = (x - record.bounds.x0) * record.bitsPerPixel + i;
        return pixels[(y - record.bounds.y0) * record.rowBytes + bit / 8] >> (7 - bit % 8) & 1;
    }

    std::vector<uint8_t> pixels;
    PVXImageRecord record = {};
};

} // namespace

TEST(PVXBlitImageRecord, CopiesExactlyThePixelsThatBothImagesHave)
{
    std::mt19937 random(5);
    const auto any = [&](int from, int to) { return int16_t(from + int(random() % (to - from))); };
    for (int round = 0; round < 3000; ++round) {
        // Seven depths against every fifth round within one image: 35 rounds meet each
        // combination.
        const int bits = (const int[]){1, 2, 4, 8, 16, 24, 32}[round % 7];
        Image source({-4, 3, any(2, 40), any(5, 9)}, bits, random);
        Image other({any(-5, 5), any(0, 5), any(6, 40), any(6, 12)}, bits, random);
        Image& destination = round % 5 == 0 ? source : other; // also within one image
        const Image from = source, to = destination;
        const PVXRect16 part = {any(-6, 10), any(1, 5), any(10, 42), any(5, 11)};
        const int x = any(-12, 20), y = any(-3, 9);
        ASSERT_TRUE(PVXBlitImageRecord(&source.record, &destination.record, &part, x, y));
        const PVXRect16& b = to.record.bounds;
        for (int py = b.y0; py < b.y1; ++py) {
            for (int px = b.x0; px < b.x1; ++px) {
                // (x, y) is where the corner of the part lands, so going back from a destination
                // pixel takes off x and adds the part's own corner.
                const int sx = px - x + part.x0, sy = py - y + part.y0;
                const bool copied = sx >= part.x0 && sx < part.x1 && sy >= part.y0 && sy < part.y1 && from.Has(sx, sy);
                for (int i = 0; i < bits; ++i)
                    ASSERT_EQ(destination.Bit(px, py, i), copied ? from.Bit(sx, sy, i) : to.Bit(px, py, i))
                        << "round " << round << ", " << bits << " bits, pixel " << px << ", " << py;
            }
        }
    }
}
