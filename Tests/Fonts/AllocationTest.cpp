/*
 * Replaces the global operator new to count the heap requests of each thread and to make one
 * chosen request fail. FailAllocation sets the failure relative to the current count, runs the
 * work and tells whether the count got that far. Two tests raise the index until it did not, so
 * that one request after another fails; the first test only compares counts.
 */
#include "Tests/Fonts/Server/ShownText.h"
#include "Tests/Graphics/Ports/Page.h"

#include <gtest/gtest.h>

// The heap of this test program counts, and can run out.

static thread_local int64_t allocations = 0, failingAllocation = -1;

void* operator new(size_t size, const std::nothrow_t&) noexcept
{
    return allocations++ == failingAllocation ? nullptr : std::malloc(size);
}

void* operator new(size_t size)
{
    void* const block = operator new(size, std::nothrow);
    return block ? block : throw std::bad_alloc();
}

[[gnu::noinline]] void operator delete(void* block) noexcept
{
    std::free(block);
}

void operator delete(void* block, size_t) noexcept
{
    operator delete(block);
}

namespace {

// False when the work needs fewer.
template<class Work>
bool FailAllocation(int64_t index, Work work)
{
    failingAllocation = allocations + index;
    work();
    // Index 0 means the next request: with the count at 7 and index 2, the request that finds it
    // at 9 fails, and the result is true once the count is past 9. The exchange also disarms the
    // failure, so that checks after the work can allocate.
    return allocations > std::exchange(failingAllocation, -1);
}

TEST(FontAllocation, NoneIsNeededForGlyphsInTheCache)
{
    for (const std::string& path : {kLiberationSerif, kNimbusRoman}) {
        const auto font = OpenFace(path);
        const Page page;
        const PVXShowRecord record = ShowRecordOf(*font, "W\xE9 \"", 12, 2, 20);
        const auto show = [&] {
            const int64_t before = allocations;
            PVXShow(page, &record, kPVXShowFill);
            return allocations - before;
        };
        EXPECT_GT(show(), 0) << path;
        EXPECT_EQ(show(), 0) << path;
    }
}

TEST(FontAllocation, AFailureStaysInTheLibraryAndTheNextGlyphWorks)
{
    const auto pictureOfG = [](SBFont& font) {
        GlyphImage image;
        return font.DrawGlyph(GlyphOfCode(font, 'g'), SizeOf(12), image) ? PictureOf(image) : "";
    };
    const Page page;
    for (const std::string& path : {kLiberationSerif, kNimbusRoman}) {
        const auto font = OpenFace(path);
        const std::string sound = pictureOfG(*font);
        bool hasFailed = true;
        for (int index = 0; hasFailed; ++index) {
            // A new size for each index, 14, 14.125, 14.25 and so on, keeps the glyphs from lying
            // in the cache already, where showing them would need no request.
            const PVXShowRecord record = ShowRecordOf(*font, "m@", 14 + index / 8.0, 2, 20);
            hasFailed = FailAllocation(index, [&] { PVXShow(page, &record, kPVXShowFill); });
            ASSERT_EQ(pictureOfG(*font), sound) << path << index;
        }
    }
}

TEST(FontAllocation, AFailureAtTheStartIsAnswered)
{
    int refusals = 0;
    const auto start = [&] {
        if (!SBInit(nullptr, false)) {
            ++refusals;
            return;
        }
        SBFontContext* const context = SBCreateFontContext();
        refusals += !context + !SBMakeStringAtom("a name too long to lie in its string");
        EXPECT_EQ(SBGetNumFontGroups(context, "familyname"), 0);
        SBCleanup();
    };
    // Whatever request failed, SBInit must be able to begin anew in the next turn.
    for (int index = 0; FailAllocation(index, start);)
        ++index;
    EXPECT_GE(refusals, 3);
}

} // namespace
