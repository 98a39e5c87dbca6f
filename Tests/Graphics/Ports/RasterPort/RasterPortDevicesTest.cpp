/*
 * Tests raster ports against the devices below them: the global screen, several images on one
 * port, and device contexts of a made-up platform. ScreenPort and ContextPort set up the library
 * around each test and check afterwards that all blocks are back. The procs that are hooked in
 * write letters or counts, so a test can check the order of calls as well as the pixels. The
 * states, which are kept in chunks, and the smoothing settings are tested on a plain Page.
 */
#include "Graphics/Devices/GlobalScreenDevices.h"
#include "Tests/Graphics/Ports/Page.h"

#include <gtest/gtest.h>

#include <cstring>
#include <deque>

namespace {

constexpr uint32_t kWhite = 0xFFFFFF;

void AddRectangle(PVXPort* port, double x0, double y0, double x1, double y1)
{
    // Three lines for four corners: the last side is left to the fill or the clip, which close a
    // path for themselves.
    const PVXPoint corners[] = {PointAt(x0, y0), PointAt(x1, y0), PointAt(x1, y1), PointAt(x0, y1)};
    PVXMoveTo(port, &corners[0]);
    for (int i = 1; i < 4; ++i)
        PVXLineTo(port, &corners[i]);
}

void FillRectangle(PVXPort* port, double x0, double y0, double x1, double y1)
{
    AddRectangle(port, x0, y0, x1, y1);
    PVXFill(port);
}

// Covers the small images and every screen pixel that the tests look at, but not the whole screen
// of 1024 by 768.
void FillAll(PVXPort* port)
{
    FillRectangle(port, -50, -50, 500, 500);
}

// A screen port that writes down what its procs are told.
class ScreenPort : public testing::Test {
protected:
    void SetUp() override
    {
        ASSERT_TRUE(PVXInit());
        // The screen belongs to the library and exists only after PVXInit. Its pixels are whitened
        // by hand, so that nothing painted earlier can show.
        screen = gScreenDevices->Device(0)->image;
        std::memset(screen->base, 0xFF, size_t(screen->rowBytes) * size_t(screen->bounds.Height()));
        port = PVXNewScreenPort(memory, 0, nullptr);
        ASSERT_NE(port, nullptr);
        // What is attached here comes back to the procs as `self`. They are plain functions and
        // have no other way to the test.
        PVXAttachCallbackData(port, this);
    }
    void TearDown() override
    {
        EXPECT_EQ(PVXDeletePort(port), 0u);
        EXPECT_EQ(memory.blocks, 0);
        // A test may have moved the port about on the screen; the screen's own bounds must be as
        // before.
        EXPECT_EQ(screen->bounds, (PVXRect16{0, 0, 1024, 768}));
        PVXCleanup();
    }

    void ListenToDevices()
    {
        // Codes 0 to 3 are noted as A, R, N and V.
        PVXSetPortDevResourceProc(port, [](uint32_t code, PVXRasterDevice*, void* self) {
            static_cast<ScreenPort*>(self)->calls += "ARNV"[code];
        });
    }
    void ListenToCursor()
    {
        PVXSetPortCursorProc(port, [](uint32_t phase, const PVXRect16* area, void* self) {
            static_cast<ScreenPort*>(self)->calls += phase == 0 ? '(' : ')';
            static_cast<ScreenPort*>(self)->cursorArea = *area;
        });
    }
    void ListenToVisibility()
    {
        PVXSetPortVerifyVisProc(port, [](void* self) {
            static_cast<ScreenPort*>(self)->calls += '?';
            return static_cast<ScreenPort*>(self)->isVisible;
        });
    }
    uint32_t At(int x, int y) const
    {
        // Four bytes a pixel: the first is passed over, then come red, green and blue.
        const uint8_t* pixel = screen->base + size_t(y) * screen->rowBytes + size_t(x) * 4;
        return uint32_t(pixel[1]) << 16 | uint32_t(pixel[2]) << 8 | pixel[3];
    }

    TestMemory memory;
    PVXPort* port = nullptr;
    PVXImageRecord* screen = nullptr;
    std::string calls;
    PVXRect16 cursorArea = {};
    bool isVisible = true;
};

} // namespace

TEST_F(ScreenPort, PaintsAtItsOffsetAndHidesTheCursorThere)
{
    ListenToCursor();
    ListenToDevices();
    const PVXPoint16 offset = {100, 50};
    PVXSetGlobalDeviceOffset(port, &offset);
    FillRectangle(port, 0, 0, 2, 1);
    EXPECT_EQ(At(100, 50), 0u);
    EXPECT_EQ(At(101, 50), 0u);
    EXPECT_EQ(At(102, 50), kWhite);
    EXPECT_EQ(At(0, 0), kWhite);
    // The devices are taken before the cursor is hidden, and given back before it is shown again.
    EXPECT_EQ(calls, "A(R)");
    // The area is the painted rectangle in the coordinates of the screen: 0 to 2 and 0 to 1, moved
    // by (100, 50).
    EXPECT_EQ(cursorArea, (PVXRect16{100, 50, 102, 51}));
}

TEST_F(ScreenPort, PaintsOnlyWhatIsVisible)
{
    ListenToVisibility();
    PVXRunArray visible;
    visible.SetRectangle({10, 10, 20, 20});
    PVXSetPortVisRun(port, &visible);
    const auto clipToHalf = [&] {
        AddRectangle(port, 0, 0, 15, 300);
        PVXClip(port);
        PVXNewPath(port);
    };
    PVXGSave(port);
    clipToHalf();
    FillAll(port);
    // The clip ends at 15 and the visible part starts at 10, so only columns 10 to 14 may be
    // painted.
    EXPECT_EQ(At(14, 14), 0u);
    EXPECT_EQ(At(15, 14), kWhite);
    EXPECT_EQ(At(9, 14), kWhite);
    PVXGRestore(port);
    FillAll(port);
    // The restore has taken the clip away but not the visible part, which still ends at 20.
    EXPECT_EQ(At(19, 19), 0u);
    EXPECT_EQ(At(20, 19), kWhite);
    clipToHalf();
    // Likewise, PVXInitClip undoes the clip and leaves the visible part alone.
    PVXInitClip(port);
    PVXSetRGBColor(port, 0, kFixedOne, 0);
    FillAll(port);
    EXPECT_EQ(At(19, 19), 0x00FF00u);
    EXPECT_EQ(At(20, 19), kWhite);
}

TEST_F(ScreenPort, HoldsItsDevicesOnceForAModalUpdate)
{
    ListenToDevices();
    // Begun twice, so it takes two ends to finish.
    PVXSetPortModalUpdate(port, 1);
    PVXSetPortModalUpdate(port, 1);
    FillAll(port);
    // The port's list of devices cannot grow while an update holds them.
    EXPECT_FALSE(PVXAppendRasterDevice(port, gScreenDevices->Device(0)));
    PVXDisableGlobalDevices(port);
    AddRectangle(port, 0, 0, 5, 5);
    PVXClip(port);
    PVXNewPath(port);
    PVXSetPortModalUpdate(port, 2);
    PVXSetPortModalUpdate(port, 0);
    // One A for two begins and a fill, and no R yet: the first 0 has closed only the inner update.
    EXPECT_EQ(calls, "AN");
    PVXSetPortModalUpdate(port, 0);
    EXPECT_EQ(calls, "ANR");
    // Neither the clip set during the update nor PVXDisableGlobalDevices has outlasted it: the
    // clip is the whole plane again, and the next fill reaches the screen.
    PVXRect16 clip = {};
    PVXCurrentClipBounds(port, &clip);
    EXPECT_EQ(clip, kWholePlane);
    PVXSetRGBColor(port, kFixedOne, 0, 0);
    FillAll(port);
    EXPECT_EQ(At(300, 300), 0xFF0000u);
    PVXSetPortModalUpdate(port, 0); // one too many
    FillAll(port);
    // The end without a beginning adds no letter and upsets no count: each of the two fills takes
    // and returns the devices for itself, AR and AR.
    EXPECT_EQ(calls, "ANRARAR");

    ListenToVisibility();
    calls.clear();
    isVisible = false;
    EXPECT_FALSE(PVXSetPortModalUpdate(port, 3));
    // The visibility proc is asked after the devices are told V. As it says no, they are told N
    // and the call answers false.
    EXPECT_EQ(calls, "V?N");
    isVisible = true;
    EXPECT_TRUE(PVXSetPortModalUpdate(port, 3));
}

TEST_F(ScreenPort, AModalUpdateMayOutliveTheStateThatItBeganIn)
{
    // Four saves make the fifth state the first of a new chunk, so the restore below gives its
    // memory back and the save after it has to take a chunk again.
    for (int i = 0; i < 4; ++i)
        PVXGSave(port);
    AddRectangle(port, 0, 0, 5, 5);
    PVXClip(port);
    PVXSetPortModalUpdate(port, 1);
    PVXGRestore(port);
    PVXGSave(port); // in other memory
    AddRectangle(port, 0, 0, 10, 10);
    PVXClip(port);
    PVXSetPortModalUpdate(port, 0);
    PVXNewPath(port);
    FillAll(port);
    // The end of the update must not bring the clip of the lost state into this one: column 9 is
    // painted, so the clip is 10 wide and not 5.
    EXPECT_NE(At(9, 9), kWhite);
    EXPECT_EQ(At(10, 9), kWhite);
}

TEST_F(ScreenPort, ComesToItsEndInTheMiddleOfEverything)
{
    const PVXRect group = {0, 0, ToFixed(30), ToFixed(30)};
    // Five saves put states into a second chunk. Then a group and an update are left open; that
    // the port frees it all is checked in TearDown.
    for (int i = 0; i < 5; ++i)
        PVXGSave(port);
    PVXStartTransparencyGroup(port, &group);
    PVXSetPortModalUpdate(port, 1);
    PVXGSave(port);
}

TEST(RasterPortStates, AreKeptInChunksOfFour)
{
    Page page;
    const int blocks = page.memory.blocks;
    // With the state that the port starts with, three saves fill the first chunk and need no
    // block.
    for (int i = 0; i < 3; ++i)
        PVXGSave(page);
    EXPECT_EQ(page.memory.blocks, blocks);
    PVXGSave(page);
    PVXGSave(page);
    EXPECT_EQ(page.memory.blocks, blocks + 1);
    EXPECT_EQ(PVXCurrentGStateLevel(page), 6);
    PVXGRestore(page);
    PVXGRestore(page);
    EXPECT_EQ(page.memory.blocks, blocks);

    // Without memory there is no state until the restore that belongs to the save.
    page.Color(0x00FF00);
    // The level is 4 again and the chunk is full, so the next save needs a block and cannot have
    // it.
    page.memory.allowed = 0;
    PVXGSave(page);
    PVXGSave(page);
    page.memory.allowed = 1000;
    EXPECT_TRUE(PVXGetError(page));
    EXPECT_EQ(PVXCurrentSrcColor(page), nullptr);
    page.Color(0).Rectangle(0, 0, 10, 10);
    PVXFill(page);
    // The second of the failed saves is undone, but the first is not, so this fill still has no
    // state to paint with.
    PVXGRestore(page);
    PVXFill(page);
    EXPECT_EQ(page.At(5, 5), kWhite);
    // Now both are undone, and the state from before them is back with its green; the black set in
    // between was lost.
    PVXGRestore(page);
    page.Rectangle(0, 0, 10, 10);
    PVXFill(page);
    EXPECT_EQ(page.At(5, 5), 0x00FF00u);
    EXPECT_EQ(PVXCurrentGStateLevel(page), 4);
    PVXGRestoreAll(page);
    // One restore too many must leave the first state in place.
    PVXGRestore(page);
    EXPECT_EQ(PVXCurrentGStateLevel(page), 1);
}

TEST(RasterPortDevices, AreAllPaintedOn)
{
    const Page page(10, 10);
    // The devices point to the records, so the images must stay where they are. A deque does not
    // move its elements when it grows at the end.
    std::deque<Pixels> images;
    PVXRasterDevice* devices[5];
    for (int i = 0; i < 5; ++i) {
        Pixels& image = images.emplace_back(10, 10, kPVXGray, 8);
        // Each image lies one row lower than the one before, so image i covers the rows i to i +
        // 9.
        image.record.bounds = {0, int16_t(i), 10, int16_t(i + 10)};
        devices[i] = PVXNewRasterDev(page.memory, &image.record, false);
        EXPECT_TRUE(PVXAppendRasterDevice(page, devices[i]));
    }
    EXPECT_TRUE(PVXRemoveRasterDevice(page, devices[2]));
    EXPECT_FALSE(PVXRemoveRasterDevice(page, devices[2]));

    // Row 12 lies below the page's own device, which ends at 10, and within images 3 and 4 only,
    // so the iterator has just these two to give.
    const PVXRect16 lowerRows = {0, 12, 10, 13};
    PVXRasDevIter* iterator = nullptr;
    const PVXRunSet *effective = nullptr, *clip = nullptr;
    ASSERT_TRUE(PVXNewRasDevIter(page, &lowerRows, &iterator, &effective, &clip));
    PVXRasterDevice* found = nullptr;
    bool isGlobal = true;
    EXPECT_TRUE(PVXNextRasDev(iterator, &found, &isGlobal));
    EXPECT_EQ(found, devices[3]);
    EXPECT_FALSE(isGlobal);
    EXPECT_TRUE(PVXNextRasDev(iterator, &found, &isGlobal));
    EXPECT_EQ(found, devices[4]);
    EXPECT_FALSE(PVXNextRasDev(iterator, &found, &isGlobal));
    PVXDeleteRasDevIter(iterator);

    page.Rectangle(0, 5, 10, 6);
    PVXFill(page);
    EXPECT_EQ(page.At(0, 5), 0u);
    for (int i = 0; i < 5; ++i) {
        // At counts rows from the start of the image's memory, so row 5 of the port is row 5 - i
        // here. Image 2 was removed and stays white.
        EXPECT_EQ(images[size_t(i)].At(0, 5 - i), i == 2 ? 255u : 0u) << i;
        PVXDeleteRasterDev(devices[i]);
    }
}

TEST(RasterPortSettings, GiveBackThePreviousSmoothing)
{
    const Page page;
    uint32_t policy = 2, level = 4;
    // Both variables go in with the new values and come out with the old ones.
    PVXSetAntiAliasPolicy(page, &policy, &level);
    EXPECT_EQ(policy, 0u);
    EXPECT_EQ(level, 1u);
    policy = 2;
    PVXSetAntiAliasPolicy(page, &policy, nullptr); // a level of 1 is none
    EXPECT_EQ(policy, 2u);
    policy = 1;
    level = 7;
    PVXSetAntiAliasPolicy(page, &policy, &level);
    // The policy that was set without a level did not stay at 2: it was stored as 0, with a level
    // of 1.
    EXPECT_EQ(policy, 0u);
    EXPECT_EQ(level, 1u);
    policy = 0;
    PVXSetAntiAliasPolicy(page, &policy, &level);
    EXPECT_EQ(policy, 1u);
    // Policy 1 was kept, but the level of 7 given with it was not.
    EXPECT_EQ(level, 1u);
}

// ---- Ports on device contexts

namespace {

// A context as the platform has it: its coordinates start anywhere, and a part of it may be covered.
struct FakeContext {
    explicit FakeContext(int depth) : pixels(20, 10, depth == 1 ? kPVXGray : kPVXRGB, depth) {}

    Pixels pixels;
    // The context's first pixel is at (-3, -2), so the port's (0, 0) is pixel (3, 2) of the image.
    PVXPoint16 origin = {-3, -2};
    PVXRunArray clip = {};
    bool isClipped = false;
    int locks = 0;
    PVXRect16 painted = {};
};

struct FakeWindow {
    FakeContext context{32};
    // Contexts handed out and not yet given back.
    int contextsOut = 0;
};

// In this order: hand out a context's pixels, take them back with the area that was painted, get
// the context of a window, and give it back. The counts go up and down with them, so 0 means that
// the calls came in pairs.
constexpr PixelAccessProcs kFakePlatform = {
    [](void* handle, PixelAccess* access) {
        auto& context = *static_cast<FakeContext*>(handle);
        const PVXImageRecord& image = context.pixels.record;
        const auto [x, y] = context.origin;
        *access = {image.base,
                   image.rowBytes,
                   image.bitsPerPixel,
                   {x, y, int16_t(x + 20), int16_t(y + 10)},
                   context.isClipped ? &context.clip : nullptr};
        ++context.locks;
        return true;
    },
    [](void* handle, const PVXRect16* painted) {
        auto& context = *static_cast<FakeContext*>(handle);
        --context.locks;
        context.painted = *painted;
    },
    [](void* window) -> void* {
        ++static_cast<FakeWindow*>(window)->contextsOut;
        return &static_cast<FakeWindow*>(window)->context;
    },
    [](void* window, void*) { --static_cast<FakeWindow*>(window)->contextsOut; },
};

class ContextPort : public testing::Test {
protected:
    ContextPort()
    {
        PVXInit();
        // Holds for all ports and not just for one, so the destructor takes it out again before
        // PVXCleanup.
        PVXSetPixelAccess(&kFakePlatform);
    }
    ~ContextPort()
    {
        // Runs after the test's body, which must have deleted its ports by then.
        EXPECT_EQ(memory.blocks, 0);
        PVXSetPixelAccess(nullptr);
        PVXCleanup();
    }

    TestMemory memory;
};

} // namespace

TEST_F(ContextPort, PaintsIntoThePixelsThatTheContextHasNow)
{
    for (const int depth : {1, 32}) {
        FakeContext context(depth);
        PVXPort* port = PVXNewBitmapPort(memory, &context);
        ASSERT_NE(port, nullptr);
        // Read before anything is painted, because white is 1 at one depth and 0xFFFFFF at the
        // other.
        const uint32_t white = context.pixels.At(0, 0);
        FillRectangle(port, 0, 0, 2, 1);
        EXPECT_EQ(context.pixels.At(3, 2), 0u);
        EXPECT_EQ(context.pixels.At(5, 2), white);
        EXPECT_EQ(context.pixels.At(0, 0), white);
        // The area is given in the context's coordinates, not in pixels of the image, where it
        // would start at (3, 2).
        EXPECT_EQ(context.painted, (PVXRect16{0, 0, 2, 1}));

        // The context changes under a port that already exists. The next fill must follow, so
        // origin and clip have to be read anew at each drawing.
        context.origin = {0, 0};
        context.isClipped = true;
        context.clip.SetRectangle({10, 0, 20, 5});
        FillRectangle(port, 0, 4, 20, 8);
        EXPECT_EQ(context.pixels.At(9, 4), white);
        EXPECT_EQ(context.pixels.At(10, 4), 0u);
        EXPECT_EQ(context.pixels.At(10, 5), white);
        // Rows 4 to 8 across the full width, cut by the clip of 10 to 20 and 0 to 5, leave 10 to
        // 20 in row 4.
        EXPECT_EQ(context.painted, (PVXRect16{10, 4, 20, 5}));
        EXPECT_EQ(context.locks, 0);
        EXPECT_FALSE(PVXGetError(port));
        PVXDeletePort(port);
    }
}

TEST_F(ContextPort, OnAWindowAsksForItsContextAtEveryDrawing)
{
    FakeWindow window;
    FakeContext other(32);
    int data = 0;
    PVXPort* port = PVXNewWindowPort(memory, &window, &data);
    ASSERT_NE(port, nullptr);
    EXPECT_EQ(PVXGetPortCallbackData(port), &data);
    PVXSetRGBColor(port, kFixedOne, 0, 0);
    FillAll(port);
    // The context is not kept between drawings: it was given back when the fill was done.
    EXPECT_EQ(window.contextsOut, 0);
    // At leaves out the first byte, here the blue, so the red in the third byte lands in the
    // middle of the value.
    EXPECT_EQ(window.context.pixels.At(0, 0), 0x00FF00u); // blue, green, red, pad

    // The proc gets the address of `answer`, so setting the variable later changes the context it
    // gives without setting the proc again.
    void* answer = &other;
    PVXSetWinDCProc(
        port,
        [](uint32_t release, void* clientData, void** context) {
            if (!release)
                *context = *static_cast<void**>(clientData);
        },
        &answer);
    FillAll(port);
    EXPECT_EQ(other.pixels.At(19, 9), 0x00FF00u);
    answer = nullptr; // the window has nothing to draw on now
    FillAll(port);
    // Having no context is no error: the fill simply paints nothing.
    EXPECT_FALSE(PVXGetError(port));
    PVXDeletePort(port);
}
