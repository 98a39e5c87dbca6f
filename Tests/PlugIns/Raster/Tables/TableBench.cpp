/*
 * Builds the tables that the tests work on, moves them to and from files in a temporary folder,
 * and reads them back in a common form. New makes an empty table, Make gives it a type and size,
 * and Image fills it row by row; Pyramid and BumpMap convert such an image. Most helpers check the
 * status themselves, so a test can use the result at once, while TryLoad returns it for loads that
 * may fail. The context and folder are shared by the tables of one test.
 */
#include "Tests/PlugIns/Raster/Tables/TableBench.h"

#include "PlugIns/Raster/Tables/MipRecord.h"
#include "PlugIns/Raster/Tables/Pyramids.h"
#include "PlugIns/Raster/Tables/Runs.h"
#include "PlugIns/Raster/Tables/TableOpen.h"
#include "Tests/Setting.h"

#include <random>

using enum NiDataType;

TableBench::TableBench()
{
    EXPECT_EQ(NfContextNew(context), NI_OK);
}

TableBench::~TableBench()
{
    // The context has to go before the count is compared with bytesBefore, which was taken before
    // the context was made. Tables local to the test body are gone by then.
    NfContextFree(context);
    EXPECT_EQ(NiMemoryInUse().current, bytesBefore);
}

TableBench::Pixels TableBench::Pattern(NiExtent extent, bool withAlpha, int colors)
{
    Pixels pixels;
    for (int step = 0; std::ssize(pixels) < extent.Area(); ++step) {
        const int color = step % colors;
        // Every fifth step adds a run, the others one pixel: step 0 gives 2 pixels, step 5 gives 7
        // and step 10 gives 12. Blue alone keeps up to 256 colours apart. The last run may
        // overshoot the area, so the resize below cuts it.
        pixels.insert(pixels.end(), step % 5 == 0 ? step % 11 + 2 : 1,
                      {uint8_t(color * 7 + 1), uint8_t(color * 31 + 90), uint8_t(250 - color),
                       uint8_t(withAlpha ? color * 13 : 255)});
    }
    pixels.resize(extent.Area());
    return pixels;
}

NiTableRef TableBench::New(NiResidency residency)
{
    NiTable* table;
    EXPECT_EQ(NfTableNew(table, context, residency), NI_OK);
    return NiTableRef(table);
}

NiTableRef TableBench::Make(NiDataType type, NiExtent extent, NiOrganisation organisation, const char* name,
                            const char* options)
{
    // The organisation decides the residency, so callers never choose it themselves.
    NiTableRef table = New(NiIsFileFormat(organisation) ? NiResidency::File : NiResidency::Memory);
    const int32_t sizes[] = {extent.width, extent.height};
    EXPECT_EQ(NfTableInit(table.get(), type, sizes, organisation, folder.Real(name).c_str(), kNiOpenReadWrite, options),
              NI_OK);
    return table;
}

NiTableRef TableBench::Image(const Pixels& pixels, NiExtent extent, NiDataType type)
{
    NiTableRef table = Make(type, extent, extent.height == 0 ? NiOrganisation::Array1D : NiOrganisation::Array2D);
    for (int32_t y = 0; y < table->RowCount(); ++y) {
        // There must be a pixel for each place of the extent, or the span would reach past the
        // end.
        const std::span row = std::span(pixels).subspan(extent.IndexOf({0, y}), extent.width);
        // A row never needs more runs than it has pixels, so this is room enough; the count
        // returned then trims it.
        Runs runs(row.size());
        runs.resize(NiRGBA8ToRuns(row, runs.data()));
        std::vector<uint8_t> bytes;
        // For RGB8 the first three bytes of each pixel are taken, which drops alpha.
        for (const NiRGBA8& pixel : row)
            bytes.insert(bytes.end(), &pixel.r, &pixel.r + (type == RGB8 ? sizeof(NiRGB8) : sizeof pixel));
        int32_t done;
        EXPECT_EQ(type == RGBA8Run ? Write(table.get(), {0, y}, runs)
                                   : table->rowWrite(table.get(), {0, y}, extent.width, done, bytes.data()),
                  NI_OK);
    }
    return table;
}

NiTableRef TableBench::Pyramid(NiTable* image, const char* options)
{
    NiTableRef pyramid = New();
    EXPECT_EQ(NfImageToTexture(image, pyramid.get(), nullptr, 0, options), NI_OK);
    return pyramid;
}

NiTableRef TableBench::BumpMap(NiTable* image, const char* options)
{
    NiTableRef map = New();
    EXPECT_EQ(NfImageToBump(image, map.get(), nullptr, 0, options), NI_OK);
    return map;
}

void TableBench::Save(NiTable* source, NiOrganisation format, const char* name, const char* options)
{
    NiTableRef file = Make(source->dataType, {source->size[0], source->size[1]}, format, name, options);
    EXPECT_EQ(NiTableCopy(source, file.get()), NI_OK);
    // Releasing by hand lets the status of closing the file be checked. The reference gives up the
    // pointer first, so the table is not released twice.
    EXPECT_EQ(NfTableRelease(file.release()), NI_OK);
}

NiStatus TableBench::TryLoad(NiTableRef& table, NiDataType type, const char* name, const char* options)
{
    // The caller gets a fresh table even when the load fails.
    table = New();
    return NfTableFromFile(table.get(), type, name, nullptr, folder.Real(name).c_str(), options);
}

NiTableRef TableBench::Load(NiDataType type, const char* name, const char* options)
{
    NiTableRef table;
    EXPECT_EQ(TryLoad(table, type, name, options), NI_OK) << name;
    return table;
}

NiTableRef TableBench::Open(NiDataType type, const char* name, const char* options, int32_t mode)
{
    NiTableRef table = New(NiResidency::File);
    EXPECT_EQ(NfTableOpen(table.get(), type, nullptr, folder.Real(name).c_str(), mode, options), NI_OK) << name;
    return table;
}

void TableBench::LoadMutants(NiDataType type, const char* name, const char* options)
{
    constexpr size_t kHeaderFields[] = {0, 16, 156, 1024, 1040};
    constexpr const char* kOptions[] = {"format",     "curlevel",   "singlelevel", "aspect",
                                        "pixeldepth", "compressed", "resolution"};
    const std::string original = folder.Read(name), mutantName = std::string("mutant ") + name;
    // Seeding with the file's size makes the damage repeat for a file of the same length. The file
    // must not be empty, as its size is also a divisor below.
    std::mt19937 random(original.size());
    for (uint32_t round = Setting("MUTATED_FILES", 60); round > 0; --round) {
        // About one round in eight cuts the file short, but keeps at least one byte.
        std::string bytes = original.substr(0, random() % 8 ? original.size() : 1 + random() % original.size());
        for (int count = random() % 4; count > 0; --count) {
            // Half of the changes fall within 16 bytes of a listed offset and the rest anywhere.
            // The remainder by the size brings both back inside a shortened file.
            const size_t place = random() % 2 ? random() : kHeaderFields[random() % 5] + random() % 16;
            // Half of the new bytes are small: -1, 0, 1 or 2.
            bytes[place % bytes.size()] = char(random() % 2 ? random() : random() % 4 - 1);
        }
        std::ostringstream text;
        text << options << ' ';
        // One round in four adds an option with two numbers, the first between -15 and 15, the
        // second of any size.
        if (random() % 4 == 0)
            text << kOptions[random() % 7] << '=' << int32_t(random()) / (1 << random() % 31) % 16 << ','
                 << int32_t(random());
        folder.Write(mutantName, bytes);

        NiTableRef table;
        if (const NiStatus status = TryLoad(table, type, mutantName.c_str(), text.str().c_str())) {
            // Taking the code off the status leaves its class, which must be that of tables.
            EXPECT_EQ(status - NiStatusCode(status), TABLE_ERROR);
            continue;
        }
        float out[4];
        // What still loads is sampled near its edges and inside. The colours are ignored; the
        // calls only have to come through.
        for (const float st : {0.0001f, 0.05f, 0.9999f})
            table->sampler(table.get(), std::array{st, 1 - st}.data(), &st, out);
    }
}

TableBench::Pixels TableBench::PixelsOf(NiTable* table)
{
    // A table that cannot be read yields no pixels instead of a failure.
    if (!table->rowRead)
        return {};
    const int32_t count = int32_t(NiTableLevelExtent(table).Area());
    if (table->dataType == RGBA8)
        return Read<NiRGBA8>(table, {}, count);
    Pixels pixels;
    if (table->dataType == RGB8) {
        for (const NiRGB8 pixel : Read<NiRGB8>(table, {}, count))
            pixels.push_back({pixel.r, pixel.g, pixel.b, kNiOpaqueAlpha});
    } else {
        // Any type other than RGBA8 and RGB8 is read as runs. There are at most as many runs as
        // pixels, so count is enough, and Read shortens the result to what arrived.
        for (const NiRGBA8Run run : Read<NiRGBA8Run>(table, {}, count))
            pixels.insert(pixels.end(), run.count, run.color);
    }
    return pixels;
}

std::string TableBench::BytesOf(const NiTable* table)
{
    const NiMipRecord* mip = NiMipRecordOf(table);
    // The mip record's size covers the levels together; without a record the one level is the
    // whole table. The table's data must be in memory.
    return {table->data, table->data + (mip ? mip->byteSize : NiTableLevelExtent(table).Area() * table->elemSize)};
}
