/*
 * Checks what device contexts keep, accept and refuse, and where drawing lands when a context
 * shows a window on a shared surface. Much state is read by replacing it, since SelectObject and
 * SetTextColor return what was set before, so the order of such calls matters. Drawing on a
 * surface is cut to the visible part of the window and the clip, and is noted in the surface's
 * changed region. The last test takes the pixels directly with lock and unlock and follows the
 * coordinates between surface, window and shifted origin.
 */
#include "Graphics/Raster/PixelAccess.h"
#include "Tests/Platform/Gdi/Canvas.h"

#include <gtest/gtest.h>

TEST(DeviceContext, RestoresWhatWasSaved)
{
    Canvas canvas(4, 4);
    const PenHandle pen = CreatePen(PS_SOLID, 1, MakeColor(1, 1, 1));
    SetTextColor(canvas.dc, 7);
    EXPECT_EQ(SaveDC(canvas.dc), 1);
    SelectObject(canvas.dc, pen);
    SetTextColor(canvas.dc, 8);
    SetWindowOrgEx(canvas.dc, 2, 2, nullptr);
    const RegionHandle nothing = CreateRectRgn(0, 0, 0, 0);
    // Selecting a region sets the clip and returns no earlier object. This one is empty, so
    // nothing could be drawn until the state is restored.
    EXPECT_EQ(SelectObject(canvas.dc, nothing), nullptr);
    EXPECT_EQ(SaveDC(canvas.dc), 2);
    SetTextColor(canvas.dc, 9);
    // A level of -1 takes back the latest save, so the colour goes from 9 to 8.
    EXPECT_TRUE(RestoreDC(canvas.dc, -1));
    EXPECT_EQ(SetTextColor(canvas.dc, 8), 8u);
    // Returns to the state of the first save and uses it up, so neither 1 nor -1 finds anything to
    // restore afterwards.
    EXPECT_TRUE(RestoreDC(canvas.dc, 1));
    EXPECT_FALSE(RestoreDC(canvas.dc, 1));
    EXPECT_FALSE(RestoreDC(canvas.dc, -1));

    EXPECT_EQ(SetTextColor(canvas.dc, 0), 7u);
    EXPECT_EQ(SelectObject(canvas.dc, pen), GetStockObject(BLACK_PEN));
    SetPixel(canvas.dc, 0, 0, 0);
    EXPECT_EQ(canvas.PixelAt(0, 0), 0u) << "neither clip nor origin are left";
    DeleteObject(pen);
    DeleteObject(nothing);
}

TEST(DeviceContext, KeepsDeletedObjectsWhileItUsesThem)
{
    Canvas canvas(2, 1);
    const BrushHandle brush = CreateSolidBrush(0);
    SelectObject(canvas.dc, brush);
    // Without a pen the rectangle loses its right column and bottom row, so 0, 0, 2, 2 paints one
    // pixel only.
    SelectObject(canvas.dc, GetStockObject(NULL_PEN));
    EXPECT_TRUE(DeleteObject(brush));
    Rectangle(canvas.dc, 0, 0, 2, 2);
    EXPECT_EQ(canvas.Text(), "#.\n");
    // The handle is gone from the first deletion on, although the context still paints with the
    // brush.
    EXPECT_FALSE(DeleteObject(brush));
    EXPECT_EQ(SelectObject(canvas.dc, brush), nullptr);
    EXPECT_TRUE(DeleteObject(GetStockObject(WHITE_BRUSH)));
    EXPECT_TRUE(SelectObject(canvas.dc, GetStockObject(WHITE_BRUSH))) << "always there";
}

TEST(DeviceContext, ABitmapBelongsToOneAtATime)
{
    Canvas first(3, 3), second(3, 3);
    EXPECT_EQ(SelectObject(second.dc, first.bitmap), nullptr);
    const DeviceContext empty = CreateCompatibleDC(first.dc);
    // The inner call puts a new bitmap into the empty context and returns the one it began with,
    // which has no pixels. That goes into the first context and sets its bitmap free for the
    // second.
    const BitmapHandle none = SelectObject(first.dc, SelectObject(empty, CreateBitmap(1, 1, 1, 1, nullptr)));
    EXPECT_EQ(none, first.bitmap) << "the bitmap without pixels fits everywhere";
    EXPECT_EQ(SelectObject(second.dc, first.bitmap), second.bitmap);

    const auto surface = std::make_shared<Surface>(PixelSize{4, 4});
    const DeviceContext window = CreateSurfaceContext({surface, {0, 0}, {4, 4}, PixelRect{0, 0, 4, 4}});
    EXPECT_EQ(SelectObject(window, second.bitmap), nullptr);
    DeleteDC(window);
    DeleteDC(empty);
}

TEST(DeviceContext, BitmapsAreAsDeepAsWhatItDrawsOn)
{
    const DeviceContext screen = CreateSurfaceContext({nullptr, {}, {800, 600}, {}});
    // A new memory context begins with a bitmap of depth 1, so a bitmap made to match it has depth
    // 1 too, whatever the screen has.
    const DeviceContext memory = CreateCompatibleDC(screen);
    const auto depthOf = [](BitmapHandle bitmap) {
        BitmapDescription description;
        GetObjectA(bitmap, &description);
        DeleteObject(bitmap);
        return description.bitsPerPixel;
    };
    EXPECT_EQ(depthOf(CreateCompatibleBitmap(screen, 5, 5)), 32);
    EXPECT_EQ(depthOf(CreateCompatibleBitmap(memory, 5, 5)), 1);
    EXPECT_EQ(depthOf(CreateBitmap(5, 5, 1, 8, nullptr)), 32);
    EXPECT_EQ(depthOf(CreateCompatibleBitmap(screen, 0, 5)), 1) << "a single pixel";
    EXPECT_EQ(CreateCompatibleBitmap(screen, -1, 5), nullptr);
    // This would be 2 to the 40th pixels of 4 bytes each, which has to be refused rather than
    // overflow.
    EXPECT_EQ(CreateBitmap(1 << 20, 1 << 20, 1, 32, nullptr), nullptr);

    EXPECT_EQ(GetDeviceCaps(screen, BITSPIXEL), 32);
    EXPECT_EQ(GetDeviceCaps(screen, PLANES), 1);
    EXPECT_EQ(GetDeviceCaps(screen, NUMCOLORS), -1);
    EXPECT_EQ(GetDeviceCaps(screen, RASTERCAPS) & RC_PALETTE, 0);
    EXPECT_EQ(GetDeviceCaps(screen, HORZRES), 800);
    DeleteDC(screen);
    DeleteDC(memory);
}

TEST(DeviceContext, WrongHandlesAreRefused)
{
    Canvas canvas(2, 2);
    const DeviceContext gone = CreateCompatibleDC(nullptr);
    EXPECT_TRUE(DeleteDC(gone));
    // Made after the other was deleted: if it got the same handle, the calls below with the
    // deleted one would reach it and succeed.
    const DeviceContext next = CreateCompatibleDC(nullptr);
    const PixelRect rect = {0, 0, 2, 2};
    for (const DeviceContext wrong : {DeviceContext(), gone, reinterpret_cast<DeviceContext>(uintptr_t(12345))}) {
        EXPECT_FALSE(DeleteDC(wrong));
        EXPECT_FALSE(Rectangle(wrong, 0, 0, 2, 2));
        EXPECT_FALSE(BitBlt(canvas.dc, 0, 0, 2, 2, wrong, 0, 0, SRCCOPY));
        EXPECT_FALSE(TextOutA(wrong, 0, 0, "a", 1));
        EXPECT_FALSE(ScrollDC(wrong, 1, 1, nullptr, nullptr));
        EXPECT_EQ(SaveDC(wrong), 0);
        EXPECT_EQ(SelectObject(wrong, GetStockObject(BLACK_PEN)), nullptr);
    }
    EXPECT_FALSE(FillRect(canvas.dc, &rect, GetStockObject(BLACK_PEN))) << "no brush";
    EXPECT_FALSE(FillRect(canvas.dc, nullptr, GetStockObject(BLACK_BRUSH)));
    EXPECT_EQ(canvas.Text(), "..\n..\n");
    DeleteDC(next);
}

TEST(SurfaceContext, DrawsWhereItsWindowIsVisible)
{
    const auto surface = std::make_shared<Surface>(PixelSize{100, 80});
    // The window covers 10 to 60 both ways, but the region ends at 40 across, so 10, 10, 40, 60 is
    // visible. The points below are just inside and just outside of that.
    const DeviceContext dc = CreateSurfaceContext({surface, {10, 10}, {50, 50}, PixelRect{0, 0, 40, 80}});
    const PixelRect much = {-100, -100, 200, 200};
    FillRect(dc, &much, GetStockObject(WHITE_BRUSH));
    const auto isWhite = [&](int32_t x, int32_t y) { return surface->Row(y)[x] == kWhite; };
    EXPECT_TRUE(isWhite(10, 10) && isWhite(39, 59));
    EXPECT_FALSE(isWhite(9, 10) || isWhite(10, 9) || isWhite(40, 10) || isWhite(10, 60));
    EXPECT_TRUE(surface->changed.Covers({10, 10, 40, 60}));

    const RegionHandle clip = CreateRectRgn(0, 0, 1, 1);
    SelectClipRgn(dc, clip);
    // The clip counts from the window's corner, so its single pixel moves to 70, 20 with the
    // window.
    SetSurfaceArea(dc, {surface, {70, 20}, {50, 50}, PixelRect{0, 0, 100, 80}});
    // Cleared so that the checks below see only what the second fill changed.
    surface->changed.Clear();
    FillRect(dc, &much, GetStockObject(WHITE_BRUSH));
    EXPECT_TRUE(isWhite(70, 20)) << "the clip went along";
    EXPECT_FALSE(isWhite(71, 20) || isWhite(70, 21));
    EXPECT_TRUE(surface->changed.Covers({70, 20, 71, 21}));
    EXPECT_FALSE(surface->changed.Meets({0, 0, 40, 80}));
    DeleteObject(clip);
    DeleteDC(dc);
}

// What the graphics library is handed.
TEST(PixelAccess, SpeaksInTheContextsCoordinates)
{
    const auto surface = std::make_shared<Surface>(PixelSize{100, 80});
    const DeviceContext dc = CreateSurfaceContext({surface, {10, 20}, {50, 50}, PixelRect{0, 0, 40, 80}});
    // The window's corner is now 1000, -300. The surface begins 10 to the left and 20 above, at
    // 990, -320, and the visible 30 by 50 pixels end at 1030, -250.
    SetWindowOrgEx(dc, 1000, -300, nullptr);
    PixelAccess access;
    ASSERT_TRUE(contextPixelAccess.lock(dc, &access));
    EXPECT_EQ(access.depth, 32);
    EXPECT_EQ(access.bounds, (PVXRect16{990, -320, 1090, -240}));
    EXPECT_EQ(access.base, reinterpret_cast<uint8_t*>(surface->Row(0)));
    ASSERT_TRUE(access.clip->IsRectangle());
    EXPECT_EQ(access.clip->bounds, (PVXRect16{1000, -300, 1030, -250}));
    const PVXRect16 painted = {1000, -300, 1001, -299};
    // The painted rectangle is given in the context's coordinates and noted in the surface's, so
    // 1000, -300 becomes 10, 20.
    contextPixelAccess.unlock(dc, &painted);
    EXPECT_TRUE(surface->changed.Covers({10, 20, 11, 21}));
    EXPECT_FALSE(surface->changed.Meets({70, 0, 100, 80}));

    const RegionHandle cross = CreateRectRgn(0, 5, 30, 8);
    RegionOf(cross).Add(PixelRect{10, 0, 12, 20});
    SelectClipRgn(dc, cross);
    ASSERT_TRUE(contextPixelAccess.lock(dc, &access));
    // The clip is taken away while the pixels are locked, and the locked access still has to show
    // the cross.
    SelectClipRgn(dc, nullptr);
    EXPECT_EQ(access.clip->bounds, (PVXRect16{1000, -300, 1030, -280}));
    // This is row 4 of the window, above the bar that begins at 5, so it has one run, the upright
    // from 10 to 12 moved by 1000. Row 7 below is the last of the bar, which takes in the upright.
    const int16_t* row = FindRunRow(*access.clip, -301 + 5);
    EXPECT_EQ(std::vector<int16_t>(row, row + 3), (std::vector<int16_t>{1, 1010, 1012}));
    row = FindRunRow(*access.clip, -300 + 7);
    EXPECT_EQ(std::vector<int16_t>(row, row + 3), (std::vector<int16_t>{1, 1000, 1030}));
    contextPixelAccess.unlock(dc, nullptr);
    DeleteObject(cross);

    // Beyond the range of the library's coordinates nothing is left, or a part.
    SetWindowOrgEx(dc, 32700, 0, nullptr);
    ASSERT_TRUE(contextPixelAccess.lock(dc, &access));
    // The right edge would be 32690 + 100 = 32790 and is cut to 32767, the largest 16-bit value.
    // With an origin of 40000 the left edge is beyond it already, so the lock fails and no unlock
    // follows.
    EXPECT_EQ(access.bounds, (PVXRect16{32690, -20, 32767, 60}));
    contextPixelAccess.unlock(dc, nullptr);
    SetWindowOrgEx(dc, 40000, 0, nullptr);
    EXPECT_FALSE(contextPixelAccess.lock(dc, &access));
    DeleteDC(dc);
    EXPECT_FALSE(contextPixelAccess.lock(dc, &access));

    Canvas bits(20, 2, 1);
    ASSERT_TRUE(contextPixelAccess.lock(bits.dc, &access));
    EXPECT_EQ(access.depth, 1);
    EXPECT_EQ(access.base[0], 0xFF) << "1 is white";
    contextPixelAccess.unlock(bits.dc, nullptr);
}
