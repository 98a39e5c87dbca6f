/*
 * One long drawing sequence runs first with enough memory, to count its allocations, and then once
 * for each smaller count, so that a failure strikes at every step in turn. After each failed run
 * the port must report an error, and once memory is back it must paint again.
 */
#include "Tests/Graphics/Ports/FakeFont.h"
#include "Tests/Graphics/Ports/Page.h"

#include <gtest/gtest.h>

// Memory may fail anywhere: the port says so, goes on, and gives everything back.

namespace {

void DrawEverything(const Page& page, const FakeFont& font)
{
    page.Ellipse(20, 20, 15, 10);
    PVXFill(page);
    page.Width(5).Dashes({3, 4, 5, 3, 4, 5, 3, 4, 5, 3, 4, 5}).Ellipse(20, 20, 15, 10);
    PVXStroke(page);
    page.Dashes({}).Width(0).Ellipse(20, 20, 15, 10);
    PVXStroke(page);
    // The five levels are left open on purpose, and the restore at the end takes them all back
    // together with the clips.
    for (int i = 0; i < 5; ++i)
        PVXGSave(page);
    page.Ellipse(20, 20, 15, 15);
    PVXClip(page);
    PVXNewPath(page);
    page.Star(20, 20, 18, 9, 4);
    PVXEOClip(page);
    PVXNewPath(page);

    Pixels image(30, 30, kPVXRGB, 24, 100), alpha(30, 30, kPVXGray, 8, 100);
    const PVXFixedMatrix place = Turned(20, 1, 5, 5);
    image.record.alphaBase = alpha.record.base;
    image.record.alphaRowBytes = alpha.record.rowBytes;
    image.record.alphaBits = 8;
    PVXImageAlpha(page, &image.record, &place, 0);
    PVXImageAlpha(page, &alpha.record, &place, kPVXImageMask);
    const PVXRect bounds = {ToFixed(2), ToFixed(2), ToFixed(30), ToFixed(30)};
    PVXStartTransparencyGroup(page, &bounds);
    PVXClipAlphaImage(page, &alpha.record, &place, 0);
    page.Ellipse(20, 20, 15, 10);
    PVXFill(page);
    PVXGRestore(page);

    uint32_t policy = 1;
    PVXSetAntiAliasPolicy(page, &policy, nullptr);
    const std::string text = "TEXT", many(80, 'I');
    const PVXShowRecord record = font.Text(text, 1, 3, 20), large = font.Text(text, 9, 3, 20),
                        longer = font.Text(many, 1, 3, 20);
    PVXShow(page, &record, kPVXShowFill | kPVXShowClip);
    PVXShow(page, &large, kPVXShowFill | kPVXShowStroke | kPVXShowClip);
    PVXShow(page, &longer, kPVXShowFill);
    PVXGRestoreAll(page);
}

} // namespace

TEST(RasterPortMemory, MayFailAtAnyPoint)
{
    const FakeFont font;
    int needed = 0;
    {
        const Page page;
        // What the page itself took is subtracted, so needed counts the drawing alone.
        const int before = page.memory.allocs;
        DrawEverything(page, font);
        needed = page.memory.allocs - before;
        EXPECT_FALSE(PVXGetError(page));
    }
    ASSERT_GT(needed, 20);
    for (int allowed = 0; allowed < needed; ++allowed) {
        Page page;
        // The limit is set after the page is built. With 0 the first request of the drawing fails,
        // with needed - 1 the last.
        page.memory.allowed = allowed;
        DrawEverything(page, font);
        EXPECT_TRUE(PVXGetError(page)) << allowed;
        page.memory.allowed = 1000;
        // The failed run may have left a clip that lets nothing through, so it is opened before
        // the port is tried again.
        PVXInitClip(page);
        page.Color(0xFF).Rectangle(0, 0, 10, 10);
        PVXFill(page);
        EXPECT_EQ(page.At(0, 0), 0xFFu) << allowed;
        // Fonts locked while showing text must be unlocked on the failing ways out as well.
        EXPECT_EQ(font.locks, 0) << allowed;
    } // the page tells when a block is missing
}
