/*
 * Draws one page of scaled, turned, transparent and masked pictures on devices of six formats, for
 * a person to look at. Scene computes the picture once per page, DrawScene wraps it in a server
 * for a single paint, and DrawPage lays out the content. Page owns the device and, when it is
 * destroyed, reads the pixels back and writes a PNG file. The checks cover only the calls'
 * success, not the look of the page.
 */
#include "Graphics/Images/ImageServer.h"
#include "Tests/Graphics/Devices/DeviceImage.h"
#include "Tests/Graphics/Devices/TurnedMatrix.h"
#include "Tests/Graphics/Raster/Drawing.h"
#include "Tests/Graphics/Raster/PngWriter.h"

#include <cmath>

// A page of images, masks and transparency on each device, written when the environment variable PICTURES names a
// folder.

namespace {

constexpr int kWidth = 360, kHeight = 250;

class ServerPicture : public DeviceTest {};

// A sphere on a chequered floor of 64 by 48 pixels; its alpha fades to the right.
std::vector<uint8_t> Scene()
{
    std::vector<uint8_t> pixels;
    for (int y = 0; y < 48; ++y) {
        for (int x = 0; x < 64; ++x) {
            // The sphere has its centre at (32, 22) and a radius of 18. Here r is the squared
            // distance in radii, so r < 1 is inside and sqrt(1 - r) is the height of the surface
            // there.
            const double dx = (x - 32) / 18.0, dy = (y - 22) / 18.0, r = dx * dx + dy * dy;
            // The light comes from the upper left; the lower limit of 0.1 keeps the dark side from
            // turning black.
            const double light = r < 1 ? std::max(0.1, 0.6 * std::sqrt(1 - r) - 0.4 * dx - 0.4 * dy) : 0;
            const bool isTile = y > 26 && (x / 8 + y / 6) % 2;
            const double red = r < 1 ? 1.2 * light : isTile ? 0.9 : 0.5, green = r < 1 ? 0.5 * light : 0.8;
            const double blue = r < 1 ? 0.3 * light : isTile ? 0.4 : 0.95;
            // Alpha comes first in a pixel. It falls from 255 to 3 at x = 63, so it never wraps.
            pixels.push_back(uint8_t(255 - x * 4));
            for (const double value : {red, green, blue})
                pixels.push_back(uint8_t(255 * std::min(value, 1.0)));
        }
    }
    return pixels;
}

class Page {
public:
    Page(const char* name, uint32_t colorSpace, int bits, const std::vector<uint8_t>& colors)
        : name(name),
          image(colorSpace, bits, kWidth, kHeight, 0xFF, nullptr, colors),
          scene(Scene())
    {
        // The page uses coordinates from 0, and the device only takes the new bounds with the
        // reset that follows.
        image.record.bounds = {0, 0, kWidth, kHeight};
        EXPECT_TRUE(PVXResetRasterDev(image.device, &image.record));
        const PVXColor white = UncalibratedGray(kFixedOne);
        Paint(AllOf(kWholePlane), white);
    }
    ~Page()
    {
        // Runs while the image still exists, as members are destroyed after this body. Without a
        // file name the page has still been painted and checked.
        const std::string file = PictureFile(name);
        if (file.empty())
            return;
        PngImage png(kWidth, kHeight);
        const bool isGray = (image.record.colorSpace & kPVXModelMask) == kPVXGray;
        std::vector<uint8_t> row(kWidth * 4);
        for (int y = 0; y < kHeight; ++y) {
            const uint8_t* pixels = image.record.base + y * image.record.rowBytes;
            // A device without an unpackRowProc stores samples already, and its rows are read in
            // place.
            const uint8_t* samples = image.device->unpackRowProc ? row.data() : pixels;
            if (image.device->unpackRowProc)
                image.device->unpackRowProc(image.device, &image.record, pixels, row.data(), 0, kWidth);
            for (int x = 0; x < kWidth; ++x)
                png.At(x, y) = isGray
                                   ? samples[x] * 0x10101u
                                   : uint32_t(samples[x * 4 + 1] << 16 | samples[x * 4 + 2] << 8 | samples[x * 4 + 3]);
        }
        EXPECT_TRUE(WritePng(file, png, 2));
    }

    static PVXRunArray AllOf(const PVXRect16& rect)
    {
        PVXRunArray runs;
        runs.SetRectangle(rect);
        return runs;
    }
    void Paint(const PVXRunArray& shape, const PVXColor& color, PVXServer* colors = nullptr, PVXServer* mask = nullptr,
               Fixed alpha = kFixedOne)
    {
        // A margin of 4 pixels stays as the image was filled, with 0xFF. On the indexed page that
        // is index 255, behind the 216 colours, which reads back as the last one, white.
        const PVXRunArray clip = AllOf({4, 4, kWidth - 4, kHeight - 4});
        const PVXPoint16 origin = {0, 0};
        EXPECT_TRUE(image.device->paintProc(image.device, &shape, &clip, &alpha, nullptr, mask, colors, &origin, &color,
                                            nullptr, kPVXPaintDither, &gIdentityMatrix));
    }
    void DrawScene(const PVXMatrix& matrix, const PVXRunArray& shape, bool withAlpha, Fixed alpha = kFixedOne)
    {
        PVXImageRecord record = {};
        record.bounds = {0, 0, 64, 48};
        record.base = scene.data();
        record.rowBytes = 64 * 4;
        // The bytes are the same either way; without the flag the first byte of each pixel is
        // ignored.
        record.colorSpace = withAlpha ? kPVXRGB | kPVXHasAlpha : kPVXRGB;
        record.bitsPerPixel = 32;
        PVXServer* server = NewImageServer(image.memory, record, matrix, nullptr, 0);
        // The black is only a placeholder, since the colours come from the server.
        Paint(shape, UncalibratedGray(0), server, nullptr, alpha);
        server->Release(server);
    }

private:
    const char* name;
    DeviceImage image;
    std::vector<uint8_t> scene;
};

void DrawPage(Page& page)
{
    const PVXRunArray all = Page::AllOf(kWholePlane);
    page.DrawScene(TurnedMatrix(1, 0, 10, 10), all, false);
    page.DrawScene(TurnedMatrix(2, 0, 84, 10), all, false);
    page.DrawScene(TurnedMatrix(1.7, 25, 270, 10), all, false);
    page.DrawScene(TurnedMatrix(1.5, 0, 10, 120), all, true);
    page.DrawScene(TurnedMatrix(1.5, 0, 10, 175), all, false, kFixedHalf);

    Drawing star;
    for (int i = 0; i < 5; ++i) {
        // Each step of 144 degrees goes to the next corner but one, starting at the top, (165,
        // 135). The lines cross, and the nonzero rule fills the middle, which an even-odd rule
        // would leave empty.
        const double angle = i * 0.8 * M_PI - M_PI / 2, x = 165 + 45 * std::cos(angle), y = 180 + 45 * std::sin(angle);
        i == 0 ? star.M(x, y) : star.L(x, y);
    }
    page.DrawScene(TurnedMatrix(1.5, -10, 110, 150), star.Z().Fill(kNonZero), false);

    // Overlapping discs at one half, and a solid one that a ramp fades out.
    const PVXColor inks[] = {UncalibratedRGB(kFixedOne, 0, 0), UncalibratedRGB(0, 0xA000, 0),
                             UncalibratedRGB(0, 0, kFixedOne)};
    std::vector<uint8_t> ramp(256);
    for (int i = 0; i < 256; ++i)
        ramp[i] = uint8_t(i);
    PVXImageRecord record = {};
    record.bounds = {0, 0, 256, 1};
    record.base = ramp.data();
    record.rowBytes = 256;
    record.bitsPerPixel = 8;
    PVXMatrix matrix;
    // The ramp's 256 pixels shrink to 76.8, from x = 265 to about 342, and its single row is
    // stretched to 300, more than the page's height. The last disc, from 288 to 332, thus fades
    // from about 77 to 223.
    PVXSetPVXMatrixFloat(matrix, {0.3f, 0, 0, 300, 265, 0});
    TestMemory memory;
    PVXServer* fade = NewImageServer(memory, record, matrix, nullptr, 0);
    for (int i = 0; i < 4; ++i) {
        Drawing disc;
        const double x = (const double[]){240, 265, 252, 310}[i], y = (const double[]){160, 160, 182, 205}[i];
        // 0.5523 of the radius is the usual distance of the control points with which four Bézier
        // curves come close to a circle.
        const double r = 22, k = 0.5523 * r;
        disc.M(x + r, y).C(x + r, y + k, x + k, y + r, x, y + r).C(x - k, y + r, x - r, y + k, x - r, y);
        disc.C(x - r, y - k, x - k, y - r, x, y - r).C(x + k, y - r, x + r, y - k, x + r, y).Z();
        const PVXRunArray& shape = disc.Fill(kNonZero);
        if (i < 3)
            page.Paint(shape, inks[i], nullptr, nullptr, kFixedHalf);
        else
            page.Paint(shape, UncalibratedGray(0), nullptr, fade);
    }
    // Released only after the last paint that uses it, and before its memory goes out of scope.
    fade->Release(fade);
}

} // namespace

TEST_F(ServerPicture, ImagesMasksAndTransparency)
{
    // Needed before the first Page, whose constructor already paints with the identity matrix.
    InitIdentityMatrix();
    std::vector<uint8_t> cube;
    // Six levels for each of red, green and blue, 51 apart. Entry 100 is 2, 4, 4 in levels, that
    // is 102, 204, 204, and entry 215 is white.
    for (int i = 0; i < 216; ++i)
        for (const int value : {0, i / 36 * 51, i / 6 % 6 * 51, i % 6 * 51})
            cube.push_back(uint8_t(value));
    const struct {
        const char* name;
        uint32_t colorSpace;
        int bits;
    } pages[] = {
        {"servers-32", kPVXRGB | kPVXLittleEndian, 32},
        {"servers-16", kPVXRGB | kPVX565, 16},
        {"servers-8-indexed", kPVXRGB, 8},
        {"servers-gray-8", kPVXGray, 8},
        {"servers-gray-2", kPVXGray, 2},
        {"servers-gray-1", kPVXGray, 1},
    };
    for (const auto& p : pages) {
        // The page is destroyed at the end of each round, which writes its file before the next
        // begins.
        Page page(p.name, p.colorSpace, p.bits, cube);
        DrawPage(page);
    }
}
