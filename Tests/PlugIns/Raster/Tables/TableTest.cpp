/*
 * Exercises raster tables from creation through transfer, copying and run storage, then option
 * parsing and the table cache. The table tests build what they need through the bench's helpers,
 * write pixels or runs, and compare what is read back or the error that comes. The cache tests
 * share one cache and two tables per test, and they judge ownership by the tables' reference
 * counts, so the order of adding, referring and releasing matters in them.
 */
#include "PlugIns/Raster/Tables/MipRecord.h"
#include "PlugIns/Raster/Tables/Options.h"
#include "PlugIns/Raster/Tables/RunTables.h"
#include "PlugIns/Raster/Tables/Runs.h"
#include "PlugIns/Raster/Tables/TableCache.h"
#include "Tests/PlugIns/Raster/Tables/TableBench.h"

#include <random>

namespace {

using enum NiDataType;
using enum NiOrganisation;
using Table = TableBench;

TEST_F(Table, RefusesShapesThatItCannotHave)
{
    // The rows also fix which check wins. An ImageFile of 4 by 4 lacks its info, but one 40000
    // wide is already refused for its size. An Array2D of 70000 by 70000 is not an invalid
    // argument and fails only for want of memory.
    constexpr NiResidency kMemory = NiResidency::Memory, kFile = NiResidency::File;
    const struct {
        NiResidency residency;
        NiDataType type;
        NiOrganisation organisation;
        int32_t sizes[2];
        NiStatus code;
    } cases[] = {
        {kMemory, NiDataType(12), Array2D, {4, 4}, DATATYPE_NOT_SUPPORTED},
        {kMemory, RGBA8, TGA, {4, 4}, NEEDS_NOT_MEM_RESIDENT},
        {kFile, RGBA8, Array2D, {4, 4}, NEEDS_MEM_RESIDENT},
        {kMemory, RGBA8Run, MipMap, {4, 4}, NEEDS_NOT_MEM_RESIDENT},
        {kMemory, RGBA8, Array3D, {4, 4}, MEMORG_NOT_SUPPORTED},
        {kFile, RGBA8, NiOrganisation(13), {4, 4}, MEMORG_NOT_SUPPORTED},
        {NiResidency::Paged, RGBA8, Array2D, {4, 4}, NOT_SUPPORTED},
        {kFile, RGBA8, TIFF, {4, 4}, NOT_SUPPORTED},
        {kFile, Bump, TGA, {4, 4}, NOT_SUPPORTED},
        {kFile, RGBA8, ImageFile, {4, 4}, INFO_MISSING},
        {kFile, RGBA8, ImageFile, {40000, 4}, INVALID_ARGUMENT},
        {kMemory, RGBA8, MipMap, {40000, 4}, INVALID_ARGUMENT},
        {kMemory, RGBA8, Array2D, {4, -1}, INVALID_ARGUMENT},
        {kMemory, RGBA8, Array2D, {70000, 70000}, NO_MEMORY},
    };
    // The loop variable has to be a reference, since its distance from the start of the array
    // gives the index of the failing row.
    for (const auto& c : cases)
        EXPECT_EQ(NfTableInit(New(c.residency).get(), c.type, c.sizes, c.organisation), TABLE_ERROR | c.code)
            << &c - cases;
}

TEST_F(Table, HasRoomForAWholePyramid)
{
    // RGB8 takes 3 bytes a texel. 4x4 needs 16 + 4 + 1 = 21 texels, but 8x2 gets only 16 + 4 = 20,
    // which leaves no room for levels of 2x1 and 1x1. A single texel still counts as 2.
    for (const auto& [width, height, texels] : {std::array{4, 4, 21}, {8, 2, 20}, {1, 1, 2}, {1, 8, 12}})
        EXPECT_EQ(Make(RGB8, {width, height}, MipMap)->extra.mip->byteSize, 3u * texels) << width << 'x' << height;
}

TEST_F(Table, ThatIsEmptyTransfersNothingAndCannotBeSampled)
{
    const NiTableRef table = Make(RGBA8, {0, 64});
    EXPECT_TRUE(Read<NiRGBA8>(table.get(), {}, 4).empty());
    // The same array serves as input and output of the sampler. The sampler is called without a
    // check, so even an empty table must have one that answers with an error.
    float values[4] = {0.5f, 0.5f};
    EXPECT_EQ(table->sampler(table.get(), values, nullptr, values), TABLE_ERROR | NOT_SUPPORTED);
}

TEST_F(Table, RefusesRowsOutside)
{
    const NiTableRef table = Make(RGBA8, {4, 2});
    // The last position lies inside the 4x2 table, but its second pixel would be beyond the end.
    // Column 4 is refused too, although a row follows it.
    for (const NiPosition position : {NiPosition{-1, 0}, {4, 0}, {0, 2}, {3, 1}})
        EXPECT_EQ(Write(table.get(), position, Pixels(2)), TABLE_ERROR | INVALID_ARGUMENT);
}

TEST_F(Table, IsCopiedOnlyIntoItsOwnKindWhichTakesItsSize)
{
    const Pixels pixels = Pattern({9, 5}, true);
    const NiTableRef source = Image(pixels, {9, 5});
    EXPECT_EQ(NiTableCopy(source.get(), Make(RGB8, {9, 5}).get()), TABLE_ERROR | CANT_CONVERT_DATA);
    EXPECT_EQ(NiTableCopy(source.get(), Make(RGBA8, {9}, Array1D).get()), TABLE_ERROR | TABLES_DIFFERENT_SIZE);
    EXPECT_EQ(NiTableCopy(source.get(), Make(RGBA8, {9, 5}, MipMap).get()), TABLE_ERROR | TABLE_NOT_MIPPED);

    // A target without pixels takes the size of the source, here 9x5. Flags are copied
    // selectively: headerFlag2 arrives and wrap doesn't, while the sampler becomes that of the
    // source.
    const NiTableRef target = Make(RGBA8, {0, 2});
    source->Set(NiTable::headerFlag2 | NiTable::wrap);
    ASSERT_EQ(NiTableCopy(source.get(), target.get()), NI_OK);
    EXPECT_EQ(PixelsOf(target.get()), pixels);
    EXPECT_EQ(target->flags, NiTable::headerFlag2);
    EXPECT_EQ(target->sampler, source->sampler);
}

TEST_F(Table, OfRunsIsWrittenInOrderAndReadAnywhere)
{
    const NiTableRef table = Make(RGBA8Run, {4, 3});
    ASSERT_EQ(Write(table.get(), {}, Runs{{3, kRed}, {1, kBlue}, {4, kGreen}}), NI_OK);
    // Row 0 holds two runs, of 3 and 1 pixels, so row 1 starts at 12, which is 6 for each run. The
    // end counts pixels: 3 + 1 + 4 = 8.
    EXPECT_EQ(table->runIndex->rowStart[1], 12u);
    EXPECT_EQ(table->runIndex->end, 8);
    // Runs are cut to the part asked for. Two pixels from column 1 are the rest of the red run,
    // and three from column 2 go on into the next row.
    EXPECT_EQ(Read<NiRGBA8Run>(table.get(), {1, 0}, 2), (Runs{{2, kRed}}));
    EXPECT_EQ(Read<NiRGBA8Run>(table.get(), {2, 0}, 3), (Runs{{1, kRed}, {1, kBlue}, {1, kGreen}}));

    Read<NiRGBA8Run>(table.get(), {0, 2}, 1, TABLE_ERROR | READ_ERROR);
    // Pixel 9 would leave a gap after the 8 written so far. Column 2 lies within the red run of
    // columns 0 to 2. Column 3 begins a run, but 2 pixels from there would pass the end of the
    // row.
    EXPECT_EQ(Write(table.get(), {1, 2}, Runs{{1, kRed}}), TABLE_ERROR | SEQUENTIAL_WRITE_ONLY);
    EXPECT_EQ(Write(table.get(), {2, 0}, Runs{{1, kRed}}), TABLE_ERROR | PARTIAL_SBRUN);
    EXPECT_EQ(Write(table.get(), {3, 0}, Runs{{2, kRed}}), TABLE_ERROR | INVALID_ARGUMENT);
}

TEST_F(Table, OfRunsKeepsWhatFollowsAPartThatIsWrittenAgain)
{
    Pixels pixels = Pattern({9, 6}, true);
    const NiTableRef table = Image(pixels, {9, 6}, RGBA8Run);
    std::mt19937 random(1);
    for (int round = 0; round < 200; ++round) {
        const int32_t y = random() % 6;
        // The two runs cover 2 to 9 pixels, so they never leave a row of 9. Mostly they end before
        // it does, and the pixels behind them must survive.
        const int16_t first = int16_t(1 + random() % 4), second = int16_t(1 + random() % 5);
        const Runs runs{{first, {uint8_t(round), 0, 0, 0}}, {second, kBlue}};
        ASSERT_EQ(Write(table.get(), {0, y}, runs), NI_OK);
        // The plain pixels get the same change, which makes them the expected contents after each
        // round. The fixed seed repeats the same rounds on every run of the test.
        NiRunsToRGBA8(runs, &pixels[9 * y]);
        ASSERT_EQ(PixelsOf(table.get()), pixels) << round;
    }
}

TEST_F(Table, CutsRunsThatAreTooLongToCount)
{
    const Pixels pixels(40000, kRed);
    const NiTableRef row = Image(pixels, {40000, 0}, RGBA8Run);
    // The length of a run is a signed 16-bit number, so 40000 pixels of one color become 32767 +
    // 7233.
    EXPECT_EQ(Read<NiRGBA8Run>(row.get(), {}, 40000), (Runs{{32767, kRed}, {7233, kRed}}));
}

TEST(TableOptions, AreStoredByTheirExactNames)
{
    int32_t aspect[2] = {}, level = 7;
    float many[kNiBatch] = {};
    const NiOptionRecord options[] = {
        {"aspect", aspect, PT_INT2}, {"level", &level, PT_INT}, {"many", many, PT_FLOAT_ARRAY}, {}};
    // Unknown names are skipped without an error. The level stays 7, because neither spaces around
    // the equals sign nor another case, a shorter or a longer name will store it. A single number
    // fills the array up to its end.
    EXPECT_EQ(NiParseOptions(options, "aspect=2,1 foo=3\tmany=0.5 level = 4 Level=5 lev=6 levels=8"), NI_OK);
    EXPECT_EQ(std::tuple(aspect[0], aspect[1], level, many[0], many[31]), std::tuple(2, 1, 7, 0.5f, 0.5f));
}

// Gives each test a fresh cache and two tables. The destructor's body frees the cache before the
// members go, so the tables outlive the references that the cache holds.
struct TableCache : TableBench {
    TableCache() { NfTableCacheNew(cache); }
    ~TableCache() override { NfTableCacheFree(cache); }

    NiTableCache* cache;
    NiTableRef older = New(), newer = New();
};

TEST_F(TableCache, TellsNoSubNameFromAnEmptyOne)
{
    NfTableCacheAdd(cache, "a", "", older.get());
    EXPECT_EQ(NfTableCacheFind(cache, "a", ""), older.get());
    EXPECT_EQ(NfTableCacheFind(cache, "a", nullptr), nullptr);
    EXPECT_EQ(NfTableCacheRef(cache, "a", nullptr), TABLE_ERROR | FAILURE);
    // A missing name gives a plain FAILURE, unlike a name that isn't found, which also carries
    // TABLE_ERROR.
    EXPECT_EQ(NfTableCacheRef(cache, nullptr, ""), FAILURE);
    EXPECT_EQ(NfTableCacheAdd(cache, "b", "", nullptr), TABLE_ERROR | FAILURE);
}

TEST_F(TableCache, ReplacesAnEntryEvenByItsOwnTable)
{
    NiTable* table = older.get();
    NfTableCacheAdd(cache, "a", "", table);
    // From here the cache holds the only reference. Adding the same table again must not drop the
    // old reference before the new one is taken, or the count would reach 0 and the table would be
    // gone.
    older.reset();
    NfTableCacheAdd(cache, "a", "", table);
    EXPECT_EQ(table->refCount, 1);
    NfTableCacheAdd(cache, "a", "", newer.get());
    EXPECT_EQ(cache->entries->next, nullptr);
}

TEST_F(TableCache, HidesAnEntryThatIsInUseAlsoFromACopy)
{
    NfTableCacheAdd(cache, "a", "", older.get());
    // This reference puts the entry in use, so the next table of that name is placed in front of
    // it instead of replacing it.
    NfTableCacheRef(cache, "a", "");
    NfTableCacheAdd(cache, "a", "", newer.get());
    NiTableCache* copy;
    NfTableCacheNew(copy);
    EXPECT_EQ(NfTableCacheCopy(cache, copy), NI_OK);
    EXPECT_EQ(NfTableCacheFind(copy, "a", ""), newer.get());
    // The three are the fixture, the cache and its copy.
    EXPECT_EQ(newer->refCount, 3);
    NfTableCacheFree(copy);

    EXPECT_EQ(NfTableCacheRemove(cache, "a", ""), NI_OK);
    EXPECT_EQ(NfTableCacheFind(cache, "a", ""), older.get());
}

TEST_F(TableCache, LetsGoOfEverythingWhenFreedAndMayStillBeReleasedInto)
{
    NfTableCacheAdd(cache, "a", "", older.get());
    NfTableCacheRef(cache, "a", "");
    // This reference keeps the cache object itself alive after it is freed, so the later removal
    // finds an empty cache. The exchange leaves null for the destructor.
    const NiRef<NiTableCache> held = cache;
    EXPECT_EQ(NfTableCacheFree(std::exchange(cache, nullptr)), NI_OK);
    EXPECT_EQ(older->refCount, 1);
    EXPECT_EQ(NfTableCacheRemove(held, "a", ""), TABLE_ERROR | FAILURE);
}

} // namespace
