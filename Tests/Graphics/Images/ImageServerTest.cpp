/*
 * Checks the server that hands out an image row by row as a matrix places it on the device.
 * ImageOf describes a test's own bytes as an image record, a server is made from that record, and
 * GetRow asks it for a stretch of one device row. The tests compare which pixels came back and
 * what they hold, across matrices, pixel formats, decode arrays and lifetimes. The servers draw on
 * the fixture's `memory`, so a test has to release what it creates before it ends.
 */
#include "Graphics/Images/ImageServer.h"
#include "Tests/Graphics/Devices/DeviceImage.h"

#include <cmath>
#include <random>

namespace {

using Bytes = std::vector<uint8_t>;

struct Row {
    // The first device pixel that the server gave, which may lie to the right of the one asked
    // for.
    int32_t x = 0;
    Bytes samples, alpha;
};

class ImageServer : public DeviceTest {
protected:
    // Runs while `memory` still exists, and turns a server or a copy that was not released into a
    // failure of its test.
    ~ImageServer() override { EXPECT_EQ(memory.blocks, 0); }

    // The record points into `pixels` without copying, so the vector must outlive its use and must
    // not be resized. The bytes are split evenly over the rows, which therefore have to be of
    // equal length.
    static PVXImageRecord ImageOf(Bytes& pixels, int width, int height, uint32_t colorSpace, int bits)
    {
        PVXImageRecord image = {};
        image.bounds = {0, 0, int16_t(width), int16_t(height)};
        image.base = pixels.data();
        image.rowBytes = uint32_t(pixels.size() / height);
        image.colorSpace = uint16_t(colorSpace);
        image.bitsPerPixel = int16_t(bits);
        return image;
    }

    // Asks for `count` pixels from `x` on in row `y`. The server narrows `row.x` and `count` to
    // the part that the image covers, and the samples are cut to that count, so an empty vector
    // means that nothing was covered. Gray takes one byte for each pixel, other models four. The
    // alpha keeps the length asked for.
    static Row GetRow(PVXServer* server, int32_t y, int32_t x, int32_t count, bool withAlpha = false)
    {
        const size_t size = (server->model & kPVXModelMask) == kPVXGray ? 1 : 4;
        Row row = {x, Bytes(count * size), Bytes(withAlpha ? count : 0)};
        uint8_t* samples = row.samples.data();
        uint32_t flags = 0;
        server->GetRow(server->data, y, &row.x, &count, withAlpha ? row.alpha.data() : nullptr, &samples, &flags);
        row.samples.resize(count * size);
        return row;
    }

    TestMemory memory;
};

} // namespace

TEST_F(ImageServer, TakesThePixelUnderEachDevicePixelUnderAnyMatrix)
{
    constexpr int kWidth = 13, kHeight = 11;
    Bytes pixels(kWidth * kHeight);
    // 143 pixels fit into a byte, so each has a value of its own and a wrong pixel cannot pass for
    // the right one.
    for (size_t i = 0; i < pixels.size(); ++i)
        pixels[i] = uint8_t(i);
    const PVXImageRecord image = ImageOf(pixels, kWidth, kHeight, kPVXGray, 8);
    std::mt19937 random(3);
    std::uniform_real_distribution<double> turn(-4, 4), move(-60, 60);
    for (int round = 0; round < 300; ++round) {
        // The first 20 rounds take plain scales whose height factor is 1, 0 or -1, so flat and
        // mirrored images are among them. The others are random.
        const PVXMatrix matrix =
            round < 20 ? MatrixOf(1 + round % 4, 0, 0, 1 - round % 3, round, 0.5 * round)
                       : MatrixOf(turn(random), turn(random), turn(random), turn(random), move(random), move(random));
        PVXServer* server = NewImageServer(memory, image, matrix, nullptr, 0);
        const PVXMatrix current = MatrixOf(1, 0, 0, 1, 7, -3);
        server->Begin(server, &current);
        const double a = matrix.A(), b = matrix.B(), c = matrix.C(), d = matrix.D();
        const double determinant = a * d - b * c;
        for (int32_t y = -70; y < 70; y += 3) {
            const Row row = GetRow(server, y, -80, 160);
            for (int32_t x = -80; x < 80; ++x) {
                const bool isGiven = x >= row.x && x < row.x + int32_t(row.samples.size());
                // Takes the centre of the device pixel back through the move by (7, -3) that Begin
                // was given, then through the inverse of the image's matrix.
                const double dx = x + 0.5 - 7 - matrix.Tx(), dy = y + 0.5 + 3 - matrix.Ty();
                const double u = (d * dx - c * dy) / determinant, v = (a * dy - b * dx) / determinant;
                // Close to the border between two pixels, rounding may decide either way, so such
                // places are skipped. The margin grows with the inverse matrix: it is 0.006 for
                // the identity. A determinant of 0 makes u and v infinite or NaN, the comparisons
                // below are then false, and the pixel is still checked to be outside.
                const double unsure =
                    0.002 * (1 + (std::fabs(a) + std::fabs(b) + std::fabs(c) + std::fabs(d)) / std::fabs(determinant));
                if (std::fabs(u - std::round(u)) < unsure || std::fabs(v - std::round(v)) < unsure)
                    continue;
                const bool isInside = determinant != 0 && u > 0 && u < kWidth && v > 0 && v < kHeight;
                ASSERT_EQ(isGiven, isInside) << "round " << round << ", pixel " << x << ", " << y;
                if (isInside) {
                    ASSERT_EQ(row.samples[x - row.x], int(v) * kWidth + int(u))
                        << "round " << round << ", pixel " << x << ", " << y;
                }
            }
        }
        server->Release(server);
    }
}

// These matrices put centres exactly on borders, the places that the test above skips. Under a
// move by 0.5, the centre of device pixel 3 falls on 3.0. Either neighbour would do, but the
// choice must not depend on where the request starts, or a row fetched in pieces would not join
// up.
TEST_F(ImageServer, APartOfARowEqualsTheWholeAlsoWhereCentresLieBetweenPixels)
{
    constexpr int kSide = 90;
    Bytes pixels(kSide * kSide);
    std::ranges::generate(pixels, std::minstd_rand());
    const PVXImageRecord image = ImageOf(pixels, kSide, kSide, kPVXGray, 8);
    for (const PVXMatrix& matrix :
         {MatrixOf(1, 0, 0, 1, 0.5, 0.5), MatrixOf(-1, 0, 0, 1, 90.5, 0), MatrixOf(1.5, 0, 0, 1, 0, 0),
          MatrixOf(0.75, 0, 0, 1, 0, 0), MatrixOf(4.0 / 3, 0, 0, 1, 0.5, 0), MatrixOf(0, 1, 3, 0, 0.5, 0.5)}) {
        PVXServer* server = NewImageServer(memory, image, matrix, nullptr, 0);
        const Row whole = GetRow(server, 5, -10, 300);
        for (size_t skipped = 1; skipped < whole.samples.size(); ++skipped) {
            const Bytes rest(whole.samples.begin() + skipped, whole.samples.end());
            EXPECT_TRUE(GetRow(server, 5, whole.x + skipped, 300).samples == rest) << matrix.A() << ", " << skipped;
        }
        server->Release(server);
    }
}

// The border lies at device pixel 1500, which is sample 300 of a row from 1200. The place has to
// be kept more finely than in 16 bits of fraction: a step of 1/1500 rounded to 44/65536 would
// reach the second pixel near 1489 already.
TEST_F(ImageServer, KeepsThePlaceOfPixelsInGreatEnlargements)
{
    Bytes pixels = {10, 20};
    const PVXImageRecord image = ImageOf(pixels, 2, 1, kPVXGray, 8);
    PVXServer* server = NewImageServer(memory, image, MatrixOf(1500, 0, 0, 100, 0, 0), nullptr, 0);
    const Row row = GetRow(server, 5, 1200, 700);
    EXPECT_EQ(row.samples[299], 10);
    EXPECT_EQ(row.samples[300], 20);
    server->Release(server);
}

// One device pixel crosses 2000 image rows, so 30000 rows cover 15 pixels. The centre of pixel 7
// is at 7.5 * 2000 = 15000, whose value is 15, and the next two follow at 17000 and 19000.
TEST_F(ImageServer, CrossesLongImagesInFewSteps)
{
    Bytes pixels(30000);
    for (size_t i = 0; i < pixels.size(); ++i)
        pixels[i] = uint8_t(i / 1000);
    const PVXImageRecord image = ImageOf(pixels, 1, 30000, kPVXGray, 8);
    PVXServer* server = NewImageServer(memory, image, MatrixOf(0, 10, 0.0005, 0, 0, 0), nullptr, 0);
    EXPECT_EQ(GetRow(server, 5, -10, 60).samples.size(), 15u);
    EXPECT_EQ(GetRow(server, 5, 7, 3).samples, (Bytes{15, 17, 19}));
    server->Release(server);
}

// The server must still be created for these. That there is nothing to draw shows later, in rows
// without pixels.
TEST_F(ImageServer, HasNoRowsWhereNothingIsLeft)
{
    Bytes pixels(4);
    const PVXImageRecord image = ImageOf(pixels, 2, 2, kPVXGray, 8);
    PVXImageRecord empty = image;
    empty.bounds.x1 = 0;
    PVXMatrix endless;
    PVXSetPVXMatrixFloat(endless, {NAN, 1e38f, INFINITY, 1e-38f, 1e38f, 0});
    const struct {
        const char* what;
        const PVXImageRecord& image;
        PVXMatrix matrix;
    } cases[] = {
        {"an empty image", empty, kIdentity},
        {"a flat matrix", image, MatrixOf(1, 1, 1, 1, 0, 0)},
        {"a matrix without numbers", image, endless},
    };
    for (const auto& c : cases) {
        PVXServer* server = NewImageServer(memory, c.image, c.matrix, nullptr, 0);
        for (int x = -2; x < 3; ++x)
            EXPECT_TRUE(GetRow(server, 0, x, 4).samples.empty()) << c.what;
        server->Release(server);
    }
}

// Small samples are stretched to the full byte: 2 of 3 becomes 170, 1 of 15 becomes 17, and 1 of
// 31 becomes 8. Table entries hold the alpha first for RGB but last for inks. The index 15 in the
// table of two inks lies behind its end and takes the last entry. A depth that is not supported
// still gives a server, with empty rows.
TEST_F(ImageServer, ReadsEveryFormat)
{
    const Bytes colors = {7, 1, 2, 3, 128, 9, 8, 7}; // the first byte is a pad or the alpha
    const Bytes inks = {1, 2, 3, 4, 50, 6, 7, 8, 9, 60};
    constexpr uint32_t kAlpha = kPVXHasAlpha, kLow = kPVXLittleEndian, kLast = kPVXAlphaLast;
    const struct {
        const char* what;
        uint32_t colorSpace;
        int bits;
        Bytes pixels; // two
        Bytes second; // the sample of the second
        int alpha = -1;
        const Bytes* table = nullptr;
    } cases[] = {
        {"gray 1", kPVXGray, 1, {0x40}, {255}},
        {"gray 2", kPVXGray, 2, {0x20}, {170}},
        {"gray 4", kPVXGray, 4, {0x03}, {51}},
        {"gray 8", kPVXGray, 8, {0, 99}, {99}},
        {"RGB 3", kPVXRGB, 3, {0x14}, {0, 255, 0, 255}},
        {"RGB 6", kPVXRGB, 6, {0x01, 0xB0}, {0, 85, 170, 255}},
        {"RGB 12", kPVXRGB, 12, {0x00, 0x01, 0x23}, {0, 17, 34, 51}},
        {"5-5-5", kPVXRGB, 16, {0, 0, 0x7C, 0x01}, {0, 255, 0, 8}},
        {"5-6-5, low byte first", kPVXRGB | kLow | kPVX565, 16, {0, 0, 0xE1, 0xFF}, {0, 255, 255, 8}},
        {"Lab 24", kPVXLab, 24, {0, 0, 0, 1, 2, 3}, {0, 1, 2, 3}},
        {"RGB 32, blue first", kPVXRGB | kLow, 32, {0, 0, 0, 0, 3, 2, 1, 0}, {0, 1, 2, 3}},
        {"a color table", kPVXRGB, 1, {0x40}, {128, 9, 8, 7}, -1, &colors},
        {"inks 4", kPVXCMYK, 4, {0x05}, {0, 255, 0, 255}},
        {"inks 8", kPVXCMYK, 8, {0, 0x1B}, {0, 85, 170, 255}},
        {"inks 16", kPVXCMYK, 16, {0, 0, 0x01, 0x2F}, {0, 17, 34, 255}},
        {"inks 32", kPVXCMYK, 32, {0, 0, 0, 0, 1, 2, 3, 4}, {1, 2, 3, 4}},
        {"gray behind its alpha", kPVXGray | kAlpha, 16, {0, 0, 50, 99}, {99}, 50},
        {"gray before its alpha", kPVXGray | kAlpha | kLast, 16, {0, 0, 99, 50}, {99}, 50},
        {"A, R, G, B", kPVXRGB | kAlpha, 32, {0, 0, 0, 0, 50, 1, 2, 3}, {0, 1, 2, 3}, 50},
        {"B, G, R, A", kPVXRGB | kAlpha | kLow, 32, {0, 0, 0, 0, 3, 2, 1, 50}, {0, 1, 2, 3}, 50},
        {"R, G, B, A", kPVXRGB | kAlpha | kLast, 32, {0, 0, 0, 0, 1, 2, 3, 50}, {0, 1, 2, 3}, 50},
        {"a color table with alpha", kPVXRGB | kAlpha, 8, {0, 1}, {0, 9, 8, 7}, 128, &colors},
        {"A, C, M, Y, K", kPVXCMYK | kAlpha, 40, {0, 0, 0, 0, 0, 50, 1, 2, 3, 4}, {1, 2, 3, 4}, 50},
        {"K, Y, M, C, A", kPVXCMYK | kAlpha | kLow, 40, {0, 0, 0, 0, 0, 4, 3, 2, 1, 50}, {1, 2, 3, 4}, 50},
        {"C, M, Y, K, A", kPVXCMYK | kAlpha | kLast, 40, {0, 0, 0, 0, 0, 1, 2, 3, 4, 50}, {1, 2, 3, 4}, 50},
        {"a table of inks with alpha", kPVXCMYK | kAlpha, 4, {0x0F}, {6, 7, 8, 9}, 60, &inks},
        {"no such format", kPVXRGB, 5, {0, 0}, {}},
    };
    for (const auto& c : cases) {
        Bytes pixels = c.pixels;
        PVXImageRecord image = ImageOf(pixels, 2, 1, c.colorSpace, c.bits);
        image.colorTable = c.table ? c.table->data() : nullptr;
        image.colorCount = c.table ? 2 : 0;
        PVXServer* server = PVXGetImageServer(memory, &image, &kIdentity, 0);
        ASSERT_TRUE(server) << c.what;
        // Asks for the second pixel alone, so formats below 8 bits must start in the middle of a
        // byte.
        const Row row = GetRow(server, 0, 1, 1, c.alpha >= 0);
        EXPECT_EQ(row.samples, c.second) << c.what;
        EXPECT_EQ(bool(server->flags & kPVXServerHasAlpha), c.alpha >= 0) << c.what;
        if (c.alpha >= 0) {
            EXPECT_EQ(row.alpha[0], c.alpha) << c.what;
        }
        server->Release(server);
    }
}

// The pairs of a decode array follow the order of the components in memory and not that of the
// samples: with blue first, the third pair is the one that inverts red. A mask adds an inversion
// of its own, which an inverted array cancels. The light end of the narrow range is expected as
// 203 although four fifths of 255 are 204, so a change in rounding shows here.
TEST_F(ImageServer, AppliesTheDecodeArray)
{
    constexpr Fixed kOne = kFixedOne, kFifth = kFixedOne / 5;
    const Fixed narrow[] = {kFifth, 4 * kFifth}, inverted[] = {kOne, 0}, plain[] = {0, kOne};
    const Fixed redOnly[] = {kOne, 0, 0, kOne, 0, kOne}, blueFirst[] = {0, kOne, 0, kOne, kOne, 0};
    const Fixed alphaFirst[] = {kOne, 0, 0, kOne};
    const struct {
        const char* what;
        uint32_t colorSpace;
        int bits;
        Bytes pixel;
        const Fixed* decode;
        uint32_t flags;
        Bytes sample;
        int alpha = -1;
    } cases[] = {
        {"the dark end of a narrow range", kPVXGray, 8, {0}, narrow, 0, {51}},
        {"the light end of a narrow range", kPVXGray, 8, {255}, narrow, 0, {203}},
        {"inverted", kPVXGray, 8, {100}, inverted, 0, {155}},
        {"a mask is inverted", kPVXGray, 8, {100}, nullptr, kPVXImageMask, {155}},
        {"an inverted mask is not", kPVXGray, 8, {100}, inverted, kPVXImageMask, {100}},
        {"the whole range", kPVXGray, 8, {100}, plain, 0, {100}},
        {"red alone", kPVXRGB, 24, {100, 100, 100}, redOnly, 0, {0, 155, 100, 100}},
        {"pairs of blue, green and red",
         kPVXRGB | kPVXLittleEndian,
         24,
         {100, 100, 100},
         blueFirst,
         0,
         {0, 155, 100, 100}},
        {"alpha before the gray", kPVXGray | kPVXHasAlpha, 16, {100, 100}, alphaFirst, 0, {100}, 155},
        {"alpha behind the gray", kPVXGray | kPVXHasAlpha | kPVXAlphaLast, 16, {100, 100}, alphaFirst, 0, {155}, 100},
    };
    for (const auto& c : cases) {
        Bytes pixels = c.pixel;
        PVXImageRecord image = ImageOf(pixels, 1, 1, c.colorSpace, c.bits);
        image.decode = c.decode;
        PVXServer* server = NewImageServer(memory, image, kIdentity, nullptr, c.flags);
        const Row row = GetRow(server, 0, 0, 1, c.alpha >= 0);
        EXPECT_EQ(row.samples, c.sample) << c.what;
        if (c.alpha >= 0) {
            EXPECT_EQ(row.alpha[0], c.alpha) << c.what;
        }
        server->Release(server);
    }
}

// The array maps the second component to 0 to 100, so its byte 0 means 0, the middle of a
// calibrated range from -100 to 100, which is 128. The other two already span their range and keep
// their bytes.
TEST_F(ImageServer, ReadsLabInTheRangeOfItsCalibration)
{
    PVXLabCalibration calibration;
    MakeLabCalibration(nullptr, &calibration);
    const Fixed halfRange[] = {0, 100 * kFixedOne, 0, 100 * kFixedOne, -100 * kFixedOne, 100 * kFixedOne};
    Bytes pixels = {80, 0, 90};
    PVXImageRecord image = ImageOf(pixels, 1, 1, kPVXLab, 24);
    image.decode = halfRange;
    PVXServer* server = NewImageServer(memory, image, kIdentity, &calibration, 0);
    EXPECT_EQ(GetRow(server, 0, 0, 1).samples, (Bytes{0, 80, 128, 90}));
    server->Release(server);
}

// Detaching copies the pixels and the color table, or neither. With two blocks allowed, one is
// left for a copy, and it must be given back when the other copy fails; the server then goes on
// reading the client's memory. The second Detach must not copy again.
TEST_F(ImageServer, OutlivesTheClientsPixelsOnceDetached)
{
    Bytes pixels = {0, 1, 99, 1, 0}; // the last row ends with its pixels
    Bytes colors = {0, 1, 1, 1, 0, 2, 2, 2};
    PVXImageRecord image = ImageOf(pixels, 2, 1, kPVXRGB, 8);
    image.bounds.y1 = 2;
    image.rowBytes = 3;
    image.colorCount = 2;
    image.colorTable = colors.data();
    // The round with 3 has to come last, since it clears the client's pixels and colors, which the
    // rounds without copies still read.
    for (const int allowed : {1, 2, 3}) {
        memory.allowed = allowed;
        PVXServer* server = NewImageServer(memory, image, kIdentity, nullptr, 0);
        server->AddRef(server);
        server->Detach(server->data);
        server->Detach(server->data);
        EXPECT_EQ(memory.blocks, allowed == 3 ? 3 : 1);
        if (allowed == 3) {
            pixels.assign(pixels.size(), 0);
            colors.assign(colors.size(), 0);
        }
        EXPECT_EQ(GetRow(server, 1, 0, 2).samples, (Bytes{0, 2, 2, 2, 0, 1, 1, 1})) << allowed;
        server->Release(server);
        EXPECT_GT(memory.blocks, 0);
        server->Release(server);
        EXPECT_EQ(memory.blocks, 0);
    }
    memory.allowed = 0;
    EXPECT_EQ(NewImageServer(memory, image, kIdentity, nullptr, 0), nullptr);
}

// Two pixels of 32 bits need 8 bytes, so a row of 7 is refused. The second image is one byte short
// as well, and its width of 65534 would turn negative in 16 bits and slip through such a check.
TEST_F(ImageServer, RefusesRowsThatDoNotHoldTheirPixels)
{
    Bytes pixels(8);
    PVXImageRecord image = ImageOf(pixels, 2, 1, kPVXRGB, 32);
    image.rowBytes = 7;
    EXPECT_EQ(NewImageServer(memory, image, kIdentity, nullptr, 0), nullptr);
    image.bounds = {-32767, 0, 32767, 1}; // 32 bits for each of 65534 pixels
    image.rowBytes = 65534 * 4 - 1;
    EXPECT_EQ(NewImageServer(memory, image, kIdentity, nullptr, 0), nullptr);
}

// Without the anchor, the matrix given to Begin would move the image to 10 * 5 + 5 = 55, beyond
// the 20 pixels asked for.
TEST_F(ImageServer, StaysWhereItWasAnchored)
{
    Bytes pixels = {1, 2, 3};
    const PVXImageRecord image = ImageOf(pixels, 3, 1, kPVXGray, 8);
    PVXServer* server = NewImageServer(memory, image, MatrixOf(1, 0, 0, 1, 10, 0), nullptr, 0);
    AnchorImageServer(server);
    const PVXMatrix current = MatrixOf(5, 0, 0, 5, 5, 5);
    server->Begin(server, &current);
    EXPECT_EQ(GetRow(server, 0, 0, 20).x, 10);
    server->Release(server);
}
