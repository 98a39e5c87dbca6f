/*
 * Checks how device-independent bitmaps are read, written, refused and shared as memory, and how a
 * metafile replays one. The drawing tests hand raw rows and a header to the calls and compare the
 * canvas with pixels as 0xRRGGBB. Most of the rules concern layout: rows are padded to four bytes,
 * a positive height counts from the bottom and a negative one from the top, and the colour table
 * follows the header directly.
 */
#include "Tests/Platform/Gdi/Canvas.h"

#include <cstring>
#include <gtest/gtest.h>

namespace {

// The calls get only the header's address and find the colours right behind it, so the order of
// the two fields matters.
struct Dib {
    BITMAPINFOHEADER header;
    uint32_t colors[4] = {0x112233, 0x445566, 0x778899, 0xAABBCC};
};

Dib MakeDib(int32_t width, int32_t height, uint16_t depth)
{
    Dib dib;
    dib.header = {.width = width, .height = height, .bitsPerPixel = depth};
    // The table ends after four colours, even for a depth that could number more.
    dib.header.colorsUsed = 4;
    return dib;
}

} // namespace

TEST(Dib, IsReadInEveryDepth)
{
    const struct {
        // Pixels are packed from the highest bits down: 0x40 gives the indices 0 and 1, and 0x23
        // gives 2 and 3. Index 9 lies past the table and reads as black. In 16 bits each colour
        // has five, so 0x001F is full blue and 0x7C00 full red. Deeper pixels store blue first,
        // and the fourth byte of 32 bits is ignored.
        uint16_t depth;
        std::vector<uint8_t> row; // two pixels
        uint32_t first, second;
    } cases[] = {
        {1, {0x40, 0, 0, 0}, 0x112233, 0x445566},
        {4, {0x23, 0, 0, 0}, 0x778899, 0xAABBCC},
        {8, {3, 9, 0, 0}, 0xAABBCC, 0x000000},
        {16, {0x1F, 0x00, 0x00, 0x7C}, 0x0000FF, 0xFF0000},
        {24, {1, 2, 3, 4, 5, 6, 0, 0}, 0x030201, 0x060504},
        {32, {1, 2, 3, 99, 4, 5, 6, 99}, 0x030201, 0x060504},
    };
    for (const auto& c : cases) {
        Canvas canvas(2, 1);
        const Dib dib = MakeDib(2, 1, c.depth);
        EXPECT_EQ(StretchDIBits(canvas.dc, 0, 0, 2, 1, 0, 0, 2, 1, c.row.data(), &dib.header, DIB_RGB_COLORS, SRCCOPY),
                  1);
        EXPECT_EQ(canvas.Pixels(), (std::vector<uint32_t>{c.first, c.second})) << c.depth;
    }
}

TEST(Dib, RowsCountFromWhereThePixelsBegin)
{
    const uint32_t rows[] = {1, 2, 3, 4};
    const struct {
        // sourceY counts from the bottom if height is positive, from the top if it is negative.
        int32_t height, sourceY;
        // firstRow is the scan line that the buffer's first row stands for. With 1, the value 1
        // belongs to the second line, and the other target pixel stays white.
        uint32_t firstRow, rows;
        std::vector<uint32_t> picture;
    } cases[] = {
        {4, 0, 0, 4, {2, 1, 0, 0}},           // the lowest two rows
        {-4, 0, 0, 4, {1, 2, 0, 0}},          // the topmost two
        {4, 2, 0, 4, {4, 3, 0, 0}},           // the upper two
        {4, 0, 1, 1, {1, kWhite, 0, 0}},      // only the second scan line is there
        {-4, 0, 1, 1, {kWhite, 1, 0, 0}},     // the same from the top
        {4, 0, 9, 1, {kWhite, kWhite, 0, 0}}, // no such line
    };
    for (const auto& c : cases) {
        Canvas canvas(1, 2);
        const Dib dib = MakeDib(1, c.height, 32);
        SetDIBitsToDevice(canvas.dc, 0, 0, 1, 2, 0, c.sourceY, c.firstRow, c.rows, rows, &dib.header, DIB_RGB_COLORS);
        // The canvas has two pixels, so the last two entries of a picture are filler and are left
        // out.
        EXPECT_EQ(canvas.Pixels(), std::vector<uint32_t>(c.picture.begin(), c.picture.begin() + 2))
            << c.height << " " << c.sourceY << " " << c.firstRow;
    }
}

TEST(Dib, BitmapsComeBackAsTheyWereGiven)
{
    for (uint16_t depth : {1, 24, 32}) {
        // A 1-bit canvas is used for depth 1, as colours would not survive the way there and back.
        Canvas screen(1, 1), canvas(11, 5, depth == 1 ? 1 : 32);
        canvas.Scatter(2);
        struct {
            BITMAPINFOHEADER header;
            // Room for the table of two colours that belongs to a 1-bit picture. CreateDIBitmap
            // reads it again from the same place.
            uint32_t colors[2];
        } info = {{.width = 11, .height = 5, .bitsPerPixel = depth}, {}};
        // 44 bytes are the widest row, 11 pixels of 4 bytes. Rows of 24 bits take 33 bytes padded
        // to 36, and rows of 1 bit take 4.
        std::vector<uint8_t> pixels(5 * 44, 0xEE);
        ASSERT_EQ(GetDIBits(screen.dc, canvas.bitmap, 0, 5, pixels.data(), &info.header, DIB_RGB_COLORS), 5);
        const BitmapHandle copy =
            CreateDIBitmap(screen.dc, &info.header, CBM_INIT, pixels.data(), &info.header, DIB_RGB_COLORS);
        Canvas again(11, 5);
        SelectObject(screen.dc, copy);
        BitBlt(again.dc, 0, 0, 11, 5, screen.dc, 0, 0, SRCCOPY);
        EXPECT_EQ(again.Pixels(), canvas.Pixels()) << depth;
        DeleteObject(copy);
    }
}

TEST(Dib, WrongOnesAreRefused)
{
    Canvas canvas(2, 2);
    const uint32_t pixels[4] = {};
    const auto draws = [&](const BITMAPINFOHEADER* header) {
        // The call returns the number of scan lines, so 0 means refusal.
        return StretchDIBits(canvas.dc, 0, 0, 2, 2, 0, 0, 2, 2, pixels, header, DIB_RGB_COLORS, SRCCOPY) != 0;
    };
    const BITMAPINFOHEADER good = {.width = 2, .height = 2, .bitsPerPixel = 32};
    EXPECT_TRUE(draws(&good));
    EXPECT_FALSE(draws(nullptr));
    // Spoils one thing in a copy of the good header, so that a refusal can be put down to that
    // change.
    const auto without = [&](auto change) {
        BITMAPINFOHEADER header = good;
        change(header);
        return draws(&header);
    };
    EXPECT_FALSE(without([](auto& h) { h.compression = 1; }));
    EXPECT_FALSE(without([](auto& h) { h.bitsPerPixel = 7; }));
    EXPECT_FALSE(without([](auto& h) { h.width = 0; }));
    EXPECT_FALSE(without([](auto& h) { h.width = -2; }));
    // This height would mean rows from the top, but its positive counterpart does not fit in 32
    // bits.
    EXPECT_FALSE(without([](auto& h) { h.height = INT32_MIN; }));
    // Both values are valid by themselves, but the size in bytes overflows 32 bits by far.
    EXPECT_FALSE(without([](auto& h) { h.width = h.height = INT32_MAX; }));
    EXPECT_FALSE(without([](auto& h) { h.size = 12; }));
}

TEST(DibSection, IsMemoryOfTheProgram)
{
    // The negative height puts the top row first in memory.
    const BITMAPINFOHEADER header = {.width = 3, .height = -2, .bitsPerPixel = 32};
    void* memory = nullptr;
    const BitmapHandle section = CreateDIBSection(nullptr, &header, &memory);
    ASSERT_TRUE(section && memory);
    BitmapDescription description;
    ASSERT_TRUE(GetObjectA(section, &description));
    EXPECT_EQ(description.pixels, memory);
    // Three pixels of four bytes, which needs no padding.
    EXPECT_EQ(description.rowBytes, 12);
    const DeviceContext dc = CreateCompatibleDC(nullptr);
    SelectObject(dc, section);
    SetPixel(dc, 1, 0, MakeColor(1, 2, 3));
    const uint8_t expected[] = {3, 2, 1, 0};
    // Pixel 1 of row 0 begins at byte 4. Drawing through the context must show in the memory
    // itself.
    EXPECT_EQ(std::memcmp(static_cast<uint8_t*>(memory) + 4, expected, 4), 0)
        << "row 0 is the top row; blue, green, red";
    // The context goes first, so that the section is no longer selected when it is deleted.
    DeleteDC(dc);
    DeleteObject(section);
}

TEST(Metafile, PlaysItsPictureAtAnySize)
{
    const uint32_t rows[] = {0x010101, 0x020202, 0x030303, 0x040404}; // from the bottom
    Dib dib = MakeDib(2, 2, 32);
    const DeviceContext recorder = CreateMetaFileA();
    SetWindowOrgEx(recorder, 0, 0, nullptr);
    // The extent is recorded along with the picture. On playing, these 2 by 2 units are spread
    // over whatever viewport the target has.
    SetWindowExtEx(recorder, 2, 2, nullptr);
    EXPECT_EQ(StretchDIBits(recorder, 0, 0, 2, 2, 0, 0, 2, 2, rows, &dib.header, DIB_RGB_COLORS, SRCCOPY), 2);
    // The copy has to outlive the original, which is deleted before anything is played. Closing
    // ends the recorder, so a second closing gives nothing.
    const MetafileHandle original = CloseMetaFile(recorder), metafile = CopyMetaFileA(original);
    EXPECT_FALSE(CloseMetaFile(recorder));
    EXPECT_TRUE(DeleteMetaFile(original));
    EXPECT_FALSE(DeleteMetaFile(original));

    Canvas canvas(4, 2);
    // In this mode the extents of window and viewport decide the scale, separately for each axis.
    // Here 4 by 2 pixels show 2 by 2 units, so each pixel appears twice side by side.
    SetMapMode(canvas.dc, MM_ANISOTROPIC);
    SetViewportExtEx(canvas.dc, 4, 2, nullptr);
    EXPECT_TRUE(PlayMetaFile(canvas.dc, metafile));
    EXPECT_EQ(canvas.Pixels(),
              (std::vector<uint32_t>{0x030303, 0x030303, 0x040404, 0x040404, 0x010101, 0x010101, 0x020202, 0x020202}));
    EXPECT_TRUE(DeleteMetaFile(metafile));
    EXPECT_FALSE(PlayMetaFile(canvas.dc, metafile));

    const DeviceContext other = CreateMetaFileA();
    // A call that cannot be recorded fails at once and also spoils the recording, so that no
    // incomplete metafile is handed out.
    EXPECT_FALSE(Rectangle(other, 0, 0, 5, 5));
    EXPECT_FALSE(CloseMetaFile(other)) << "something is missing in it";
}
