/*
 * Checks that bitmaps, icons and cursors stored as PNG in a module's resources load and draw with
 * their transparency, and that damaged or absent ones give null. The first test encodes a small
 * picture, packs it into a resource file in a temporary folder, loads that as a module and draws
 * from it. The second asks for the system's own cursors and icons, for which the module is null.
 */
#include "Platform/Kernel/Modules/ResourceTable.h"
#include "Platform/Kernel/Modules/Resources.h"
#include "Tests/Platform/Gdi/Canvas.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"

#include <gtest/gtest.h>
#include <png.h>

namespace {

std::string MakePng(int32_t width, const std::vector<uint32_t>& pixels) // 0xaarrggbb
{
    png_image image = {};
    image.version = PNG_IMAGE_VERSION;
    image.width = width;
    // The height follows from the number of pixels, which has to be a multiple of the width.
    image.height = static_cast<uint32_t>(pixels.size()) / width;
    image.format = PNG_FORMAT_BGRA;
    std::string png(1000, '\0');
    // Goes in as the room available and comes out as the length written. If 1000 bytes were too
    // few, the call would return 0.
    png_alloc_size_t size = png.size();
    EXPECT_NE(png_image_write_to_memory(&image, png.data(), &size, 0, pixels.data(), 0, nullptr), 0);
    return png.substr(0, size);
}

} // namespace

TEST(PictureResources, AreDrawnAsTheyAreStored)
{
    constexpr uint32_t kRed = 0xFFFF0000, kHalfBlack = 0x80000000, kClear = 0;
    const std::string png = MakePng(3, {kRed, kHalfBlack, kClear}), damaged = png.substr(0, png.size() / 2);
    const TemporaryFolder folder;
    // The hot spot comes before the picture as two signed 16-bit numbers, low byte first: 2 and
    // -1. The length is given because the text contains a zero byte.
    const std::string cursor = std::string("\x02\0\xFF\xFF", 4) + png;
    folder.Write("pictures", ResourceTable::Pack({{RT_BITMAP, 1, png},
                                                  {RT_BITMAP, 2, damaged},
                                                  {RT_ICON, 1, png},
                                                  {RT_ICON, 2, damaged},
                                                  {RT_CURSOR, 1, cursor},
                                                  {RT_CURSOR, 2, "ab"}}));
    const ModuleHandle module = LoadLibraryExA(folder.Program("pictures").c_str(), LOAD_LIBRARY_AS_DATAFILE);
    ASSERT_TRUE(module);

    Canvas canvas(3, 1), source(1, 1);
    const BitmapHandle bitmap = LoadBitmapA(module, 1);
    SelectObject(source.dc, bitmap);
    BitBlt(canvas.dc, 0, 0, 3, 1, source.dc, 0, 0, SRCCOPY);
    // A bitmap has no transparency, so it is laid over white: half black leaves 0x7F of 0xFF.
    EXPECT_EQ(canvas.Pixels(), (std::vector<uint32_t>{0xFF0000, 0x7F7F7F, kWhite})) << "what is clear is white";

    const PixelRect all = {0, 0, 3, 1};
    FillRect(canvas.dc, &all, CreateSolidBrush(MakeColor(0, 200, 0)));
    const IconHandle icon = LoadIconA(module, 1);
    EXPECT_TRUE(DrawIcon(canvas.dc, 0, 0, icon));
    // An icon mixes with what is already there. Of the green 200 about half remains under half
    // black, 99 or 0x63, and the clear pixel keeps 0xC8.
    EXPECT_EQ(canvas.Pixels(), (std::vector<uint32_t>{0xFF0000, 0x006300, 0x00C800}));
    // Loading the same icon again gives the same handle.
    EXPECT_EQ(LoadIconA(module, 1), icon);

    const IconPicture& shape = PictureOf(LoadCursorA(module, 1));
    EXPECT_EQ(shape.hotSpot, (PixelPoint{2, -1}));
    EXPECT_EQ(shape.size, (PixelSize{3, 1}));

    EXPECT_EQ(LoadBitmapA(module, 2), nullptr);
    EXPECT_EQ(LoadBitmapA(module, 3), nullptr);
    EXPECT_EQ(LoadIconA(module, 2), nullptr);
    // Two bytes are too short even for the hot spot.
    EXPECT_EQ(LoadCursorA(module, 2), nullptr);
    EXPECT_FALSE(DrawIcon(canvas.dc, 0, 0, nullptr));
    FreeLibrary(module);
    DeleteObject(bitmap);
}

TEST(PictureResources, TheSystemHasItsOwn)
{
    EXPECT_EQ(PictureOf(LoadCursorA(nullptr, IDC_SIZENWSE)).systemCursor, IDC_SIZENWSE);
    EXPECT_EQ(LoadCursorA(nullptr, 5), nullptr);
    EXPECT_EQ(PictureOf(LoadIconA(nullptr, IDI_ASTERISK)).size, (PixelSize{32, 32}));
    EXPECT_EQ(LoadIconA(nullptr, 5), nullptr);
}
