/*
 * Follows text from a show record to glyph maps, painted pages and PostScript. Shown makes one
 * call of RasterShow and gives its lock back only when it is destroyed, so the maps in its entries
 * can be compared until then. CountingFont stands in for a real font to show, by the number of
 * drawings, what GlyphCache still had. Printed gathers what a PostScript device writes, so that
 * paths can be looked up in the text.
 */
#include "Fonts/Server/GlyphCache.h"
#include "Tests/Fonts/Server/ShownText.h"
#include "Tests/Graphics/Ports/Page.h"

#include <gtest/gtest.h>
#include <thread>

namespace {

// One call of RasterShow, whose maps are held as long as it lives.
struct Shown {
    // The room must not exceed 8, the size of entries; a smaller one tells RasterShow of less than
    // there is.
    explicit Shown(const PVXShowRecord& record, int32_t room = 8, uint32_t flags = kPVXRasterShowAdvance)
        : record(record),
          count(room)
    {
        PVXMatrix identity;
        PVXSetPVXMatrix(identity, kIdentityFixedMatrix);
        const PVXRect16 clip = {0, 0, 100, 100};
        result =
            record.fontServer->RasterShow(&lock, &record, &identity, &clip, &count, entries, &position, flags, 1, 0, 0);
    }
    ~Shown() { record.fontServer->ReleaseShowGlyphMaps(lock, &record); }

    const PVXShowRecord record;
    void* lock = nullptr;
    int32_t count, result;
    PVXGlyphEntry entries[8];
    PVXPoint position = PointAt(10, 50);
};

TEST(FontServer, PlacesMapsOfWhatCanBeSeenAndAdvances)
{
    const auto font = OpenFace(kNimbusSans);
    const Shown shown(ShowRecordOf(*font, "I IWWI", 50)); // the clip ends before the second W
    ASSERT_EQ(shown.result, kPVXGlyphs1);
    ASSERT_EQ(shown.count, 3);
    EXPECT_EQ(shown.entries[0].map, shown.entries[1].map);
    EXPECT_EQ(shown.entries[1].x - shown.entries[0].x, 28);
    EXPECT_EQ(shown.entries[0].y + shown.entries[0].map->height, 50);
    // The advance counts all six characters, also those left out by the clip: 10 + 0.05 * 3000 =
    // 160.
    EXPECT_NEAR(FixedToDouble(shown.position.x), 10 + 0.05 * (4 * 278 + 2 * 944), 0.01);
    EXPECT_EQ(Shown(shown.record, 8, 0).position, PointAt(10, 50));
}

TEST(FontServer, AsksForRoomOrForOutlines)
{
    const auto font = OpenFace(kDejaVuSans);
    const Shown crowded(ShowRecordOf(*font, "abc", 12), 2);
    EXPECT_EQ(crowded.result, kPVXGlyphsNeedRoom);
    // The count now tells the room that is needed, not the 2 that were offered.
    EXPECT_EQ(crowded.count, 3);
    EXPECT_EQ(Shown(ShowRecordOf(*font, "a", 300)).result, kPVXGlyphsTooLarge);
    EXPECT_EQ(Shown(ShowRecordOf(*font, "a", 12), 8, kPVXRasterShowAntiAlias).result, kPVXGlyphsTooLarge);
}

TEST(FontServer, TakesCodesOfTwoBytes)
{
    const auto font = OpenFace(kDejaVuSans);
    // The length is given because the text starts with a zero byte. The high byte comes first, so
    // the codes are 0x0061, the plain a, and 0x0161.
    PVXShowRecord record = ShowRecordOf(*font, {"\0a\1a", 4}, 12);
    record.flags |= kPVXShowTwoByteCodes;
    const Shown shown(record), plain(ShowRecordOf(*font, "a", 12));
    ASSERT_EQ(shown.count, 2);
    EXPECT_EQ(shown.entries[0].map, plain.entries[0].map);
    EXPECT_NE(shown.entries[1].map, plain.entries[0].map);
}

TEST(FontServer, MapsAndOutlinesOfLargeTextCoverTheSamePlace)
{
    for (const std::string& path : {kDejaVuSans, kNimbusRoman}) {
        const auto font = OpenFace(path);
        const Page maps(400, 400), outlines(400, 400);
        // The sizes lie just on either side of the one at which maps give way to outlines, so the
        // pictures should differ little more than at the edges.
        for (const auto& [page, size] : {std::pair(&maps, 255.9), std::pair(&outlines, 256.1)}) {
            PVXShowRecord record = ShowRecordOf(*font, "Rg", size, 20, 0);
            record.fontOffset[1] = ToFixed(200);
            page->Matrix(Turned(0, 1, 5, 30));
            PVXShow(*page, &record, kPVXShowFill);
        }
        const std::string one = maps.Painted({0, 0, 400, 400}), other = outlines.Painted({0, 0, 400, 400});
        int differing = 0;
        for (size_t i = 0; i < one.size(); ++i)
            differing += one[i] != other[i];
        EXPECT_LT(differing, std::ranges::count(one, '#') / 10) << path;
    }
}

TEST(FontServer, ServesThreadsOneAtATime)
{
    const auto font = OpenFace(kLiberationSerif);
    // Every turn has a new size, 10 to 12.99 in one thread and 20 to 22.99 in the other, so both
    // keep asking for new glyphs. The jthread is declared after the font and so joins before the
    // font goes.
    const auto show = [&](double size) {
        for (int i = 0; i < 300; ++i)
            EXPECT_EQ(Shown(ShowRecordOf(*font, "abc", size + i / 100.0)).count, 3);
    };
    const std::jthread other(show, 10);
    show(20);
}

struct CountingFont final : SBFont {
    CountingFont() : SBFont(kType1Technology) {}
    uint32_t GlyphOf(uint8_t code, const SBEncoding&) override { return code; }
    Outline ReadOutline(uint32_t) override { return {}; }
    bool DrawGlyph(uint32_t glyph, const FontMatrix&, GlyphImage& image) override
    {
        ++drawn;
        return glyph != 0 && image.Prepare(0, 0, 100, 100);
    }

    int drawn = 0;
};

TEST(GlyphCache, KeepsWhatIsHeldAndThenWhatWasUsedLast)
{
    GlyphCache cache(35000);
    CountingFont font, other;
    cache.Hold();
    // Six drawings for eight calls: the second 1 is found, since nothing is dropped while held,
    // even above the limit, and the failure of 0 is remembered and not tried again.
    for (const uint32_t glyph : {1, 2, 3, 4, 5, 1, 0, 0})
        EXPECT_EQ(cache.Find(font, glyph, {}) != nullptr, glyph != 0);
    EXPECT_EQ(font.drawn, 6);
    cache.Release();
    EXPECT_LE(cache.Bytes(), 35000u);
    // 1 was used again after 5, so the release dropped 2 and 3 as the oldest. Of these four only 3
    // has to be drawn, the seventh drawing.
    for (const uint32_t glyph : {1, 4, 5, 3})
        cache.Find(font, glyph, {});
    EXPECT_EQ(font.drawn, 7);

    // Size and font are both part of what is looked up, so each of these calls adds a drawing.
    cache.Find(font, 1, SizeOf(2));
    cache.Find(other, 1, {});
    EXPECT_EQ(font.drawn + other.drawn, 9);
}

// What a PostScript page gets for the text.
std::string Printed(const PVXShowRecord& record, uint32_t flags)
{
    std::string text;
    PVXStream stream = {[](PVXStream* self, uint32_t, void* bytes, int32_t* length) {
                            static_cast<std::string*>(self->data)->append(static_cast<char*>(bytes), *length);
                        },
                        &text};
    PVXPSOutputRecord output = {&stream, kPVXPSColor, false, nullptr};
    Page page;
    PVXPSDevice* const device = PVXNewPSDevice(page.memory, &output);
    PVXPort* const port = PVXBeginPSPage(device);
    const PVXFixedMatrix upwards = MatrixOf(2, 0, 0, -2, 0, 500);
    PVXConcat(port, &upwards, false);
    PVXShow(port, &record, flags);
    EXPECT_TRUE(PVXEndPSPage(device));
    PVXDeletePSDevice(device);
    return text;
}

TEST(FontServer, PrintsTextAsOutlinesInDeviceSpace)
{
    const auto font = OpenFace(kNimbusSans);
    const PVXShowRecord record = ShowRecordOf(*font, " I", 50, 10, 100);
    const std::string path = "67.2 372.9 moveto\n57.8 372.9 lineto\n57.8 300 lineto\n67.2 300 lineto\n";
    for (const auto& [flags, paint] : {std::pair(kPVXShowFill, "fill"), std::pair(kPVXShowStroke, "stroke")}) {
        const std::string text = Printed(record, flags);
        // The paint must come after the path. If the path is missing, the search starts at npos
        // and finds nothing, so that fails too.
        EXPECT_NE(text.find(paint, text.find(path)), text.npos) << text;
    }
    EXPECT_EQ(Printed(ShowRecordOf(*font, " ", 50), kPVXShowFill).find(" moveto\n"), std::string::npos);
}

} // namespace
