/*
 * Plays the host application for a file format plug-in: it offers fake suites, sends messages to
 * the plug-in's entry point and records what comes back. The suites are tables of plain functions
 * that cannot capture anything, so they share state through one file-wide pointer to the current
 * bench. A test sends a message, the plug-in asks kBasic for the suites it needs, and their
 * functions fill in placed, registered or the progress values. Counters of suites, blocks and
 * progress go up and down with the calls and must be back at zero when the bench is destroyed.
 */
#include "Tests/PlugIns/Common/FormatShell/FormatBench.h"

#include "Tests/PlugIns/Common/Mutations.h"

#include <algorithm>
#include <cstring>
#include <gtest/gtest.h>
#include <random>

namespace {

FormatBench* bench;

int32_t Limited(double value)
{
    // Converting a double outside the range of int32_t is undefined, so it is limited first.
    // FixedDivide(INT32_MAX, 1) comes to about 1.4e14 and gives INT32_MAX.
    return static_cast<int32_t>(std::clamp<double>(value, INT32_MIN, INT32_MAX));
}

ZVObject* AnyObject()
{
    // A handle that is merely not null. The fakes ignore the objects passed to them, and it must
    // not be used as a real ZVObject.
    return reinterpret_cast<ZVObject*>(bench);
}

template<class Suite, class Fill>
Suite Filled(Fill fill)
{
    // Starts from zeros, so functions that fill does not set stay null.
    Suite suite{};
    fill(suite);
    return suite;
}

const auto kBlocks = Filled<KVBlocksSuite>([](auto& suite) {
    suite.AllocateBlock = [](int32_t size, const char*, void** block) {
        // Tests lower this limit to see the plug-in run out of memory. A refused block is not
        // counted, so it must not be freed either.
        if (size > bench->largestBlock)
            return KVErrOutOfMemory;
        *block = std::malloc(size);
        ++bench->blocksHeld;
        return kKVNoError;
    };
    suite.FreeBlock = [](void* block) {
        std::free(block);
        --bench->blocksHeld;
        return kKVNoError;
    };
});

const auto kArt = Filled<LMArtSuite>([](auto& suite) {
    suite.GetInsertionGroup = [](void*, ZVObject** group) { return *group = AnyObject(), kKVNoError; };
    suite.NewRasterArt = [](int16_t, int16_t, ZVObject*, ZVObject** art) {
        // Only one piece of art is held: a new one replaces the last, and DisposeArt empties
        // placed. After a message, placed therefore tells whether art was left standing.
        bench->placed = FormatBench::Placed();
        *art = AnyObject();
        return kKVNoError;
    };
    suite.DisposeArt = [](ZVObject*) { return bench->placed.reset(), kKVNoError; };
});

const auto kRaster = Filled<LMRasterSuite>([](auto& suite) {
    suite.SetRasterInfo = [](ZVObject*, const LMRasterRecord* record) {
        bench->placed->record = *record;
        // Multiplied in 64 bits, as a broken file can ask for huge sizes. With a limit of 262144,
        // 1024 bytes by 256 rows pass and 257 rows do not. The record is kept even then.
        return int64_t{record->byteWidth} * record->bottom > bench->largestBlock ? kLMOutOfMemory : kKVNoError;
    };
    suite.SetRasterMatrix = [](ZVObject*, const LMFixedMatrix* matrix) {
        bench->placed->matrix = *matrix;
        return kKVNoError;
    };
    suite.SetRasterTile = [](ZVObject*, const LMSlice* slice, const LMTile* tile, const LMSlice*) {
        FormatBench::Placed& placed = *bench->placed;
        // Bands must follow each other without gap or overlap: after one from 0 to 16 the next has
        // to start at 16.
        EXPECT_EQ(slice->top, placed.bandEnds.empty() ? 0 : placed.bandEnds.back());
        placed.bandEnds.push_back(slice->bottom);
        if (bench->keepsPixels)
            placed.rows.append(reinterpret_cast<char*>(tile->data), (slice->bottom - slice->top) * tile->rowBytes);
        return kKVNoError;
    };
});

const auto kFixedMath = Filled<LMFixedMathSuite>([](auto& suite) {
    // Works on 16.16 numbers in double, so the product cannot overflow on the way: 98304 (1.5)
    // times 131072 (2.0) gives 196608 (3.0).
    suite.FixedMultiply = [](int32_t a, int32_t b) { return Limited(a / 65536.0 * b); };
    suite.FixedDivide = [](int32_t a, int32_t b) { return Limited(a * 65536.0 / b); };
    suite.FloatToFixed = [](float x) { return Limited(x * 65536.0); };
});

const auto kFileFormat = Filled<LMFileFormatSuite>([](auto& suite) {
    suite.AddFileFormat = [](KVPlugin*, const char* name, const LMFormatDescription* format, uint32_t options, void*) {
        bench->registered = std::string(name) + ' ' + format->extension + ' ' + std::to_string(options);
        return kKVNoError;
    };
});

const auto kUtilities = Filled<ZVVDIUtilSuite>([](auto& suite) {
    suite.LoadPluginString = [](KVPlugin*, int32_t list, int32_t index, char* buffer, int32_t size) {
        // Makes the text from the sum of both numbers, so list 100 with index 3 reads "text103".
        return std::snprintf(buffer, size, "text%d", list + index), 0;
    };
});

const auto kProgress = Filled<ZVProgressSuite>([](auto& suite) {
    suite.Begin = suite.BeginBusyCursor = [] { ++bench->progressDepth; };
    suite.End = suite.EndBusyCursor = [] { --bench->progressDepth; };
    suite.SpinBusyCursor = [] {};
    suite.SetStatus = suite.SetText = [](const char*) {};
    suite.LoadString = [](char*, int32_t, int32_t) {};
    suite.SetTotal = [](int32_t) { bench->progressValues.clear(); };
    suite.SetValue = [](int32_t value) { bench->progressValues.push_back(value); };
    // Cancels once the latest value reaches cancelFrom. It reads the last entry, so SetValue has
    // to be called before it, and again after a SetTotal.
    suite.TestCancel = []() -> int32_t { return bench->progressValues.back() >= bench->cancelFrom; };
});

const auto kSourceTable = Filled<ZVRasterTable>([](auto& table) {
    table.RasterGetBounds = [](ZVObject*, ZVBox2D* bounds) {
        *bounds = {0, 0, static_cast<float>(bench->source.width), static_cast<float>(bench->source.height)};
    };
    // Hands out the bench's own memory, which stays valid until the next SetSource.
    table.RasterGetPixels = [](ZVObject*, uint8_t** pixels) {
        *pixels = reinterpret_cast<uint8_t*>(bench->source.pixels.data());
    };
    table.RasterGetRowBytes = [](ZVObject*, int32_t* rowBytes) { *rowBytes = bench->source.width * 4; };
    table.RasterGetResolution = [](ZVObject*, int32_t* resolution) { *resolution = bench->source.resolution; };
});
const auto kObjects = Filled<ZVBaseObjectSuite>([](auto& suite) { suite.raster = &kSourceTable; });
const KVSuitesSuite kSuites{};

template<class... Suite>
const void* FindSuite(std::string_view name, int32_t version, const Suite&... suites)
{
    const void* found = nullptr;
    ((found = name == Suite::kName && version == Suite::kVersion ? &suites : found), ...);
    return found;
}

const auto kBasic = Filled<KVBasicSuite>([](auto& suite) {
    suite.AcquireSuite = [](const char* name, int32_t version, const void** procs) {
        *procs = FindSuite(name, version, kBlocks, kArt, kRaster, kFixedMath, kFileFormat, kUtilities, kProgress,
                           kObjects, kSuites);
        // missingSuite lets a test withhold a suite that exists.
        if (!*procs || bench->missingSuite == name)
            return KVErrSuiteNotFound;
        // Adds 0 for that one version and 1 otherwise. ReleaseSuite always takes off 1, so suites
        // of that version must not be released.
        bench->suitesHeld += version != kZVSuiteVersion; // the interfaces are kept for good
        return kKVNoError;
    };
    suite.ReleaseSuite = [](const char*, int32_t) { return --bench->suitesHeld, kKVNoError; };
});

} // namespace

FormatBench::FormatBench(const FormatPlugIn& plugIn) : plugIn(plugIn)
{
    // A bench made later takes over all the fakes, so use one at a time.
    bench = this;
}

FormatBench::~FormatBench()
{
    EXPECT_EQ(suitesHeld, 0);
    EXPECT_EQ(blocksHeld, 0);
    EXPECT_EQ(progressDepth, 0);
}

KVErr FormatBench::Send(const char* caller, const char* selector, KVMessageHeader& message)
{
    message.basic = &kBasic;
    return FormatShellMain(plugIn, caller, selector, &message);
}

KVErr FormatBench::SendFile(const char* selector, const std::string& path, uint32_t option)
{
    LMFileFormatMessage message;
    // A path that is too long is cut, leaving the last byte for the terminator.
    path.copy(message.file.path, sizeof message.file.path - 1);
    message.option = option;
    // Forgets the art of an earlier message, so that what is found afterwards belongs to this one.
    placed.reset();
    return Send(kLMFileFormatCaller, selector, message.header);
}

KVErr FormatBench::Check(const std::string& content)
{
    folder.Write("given", content);
    return SendFile(kLMCheckSelector, folder.Program("given"), kLMImport);
}

KVErr FormatBench::Import(const std::string& content)
{
    std::remove(folder.Real("given").c_str()); // some file systems flush a file that is written over
    folder.Write("given", content);
    return ImportFile("given");
}

void FormatBench::SetSource(int32_t width, int32_t height, const std::string& rgb)
{
    source.width = width;
    source.height = height;
    // Three bytes a pixel become four, with the first left at 0: 1, 2, 3 turns into 0, 1, 2, 3.
    // The text should hold width * height * 3 bytes, since the fakes report sizes from width and
    // height alone.
    source.pixels.assign(rgb.size() / 3 * 4, '\0');
    for (std::size_t pixel = 0; pixel < rgb.size() / 3; ++pixel)
        std::memcpy(&source.pixels[pixel * 4 + 1], &rgb[pixel * 3], 3);
}

void FormatBench::ImportMutations(const std::vector<std::string>& samples)
{
    const int count = MutationCount(5000);
    // Keeps damaged sizes from claiming much memory, and stays set after this call.
    largestBlock = 1 << 18;
    // Not seeded, so each run repeats the same mutations and a failing index can be found again.
    std::mt19937 random;
    int results = 0;
    for (int index = 0; index < count; ++index) {
        const KVErr error = Import(Mutated(samples[index % samples.size()], random));
        // Success must leave art and failure must leave none, so an import that breaks off has to
        // dispose of what it began.
        ASSERT_EQ(placed.has_value(), !error) << index;
        if (placed) {
            ASSERT_EQ(std::ssize(placed->rows), placed->record.byteWidth * placed->record.bottom) << index;
            ++results;
        }
    }
    // Guards the test itself: with a count of 5000, between 501 and 4499 imports must succeed, so
    // that the mutations reach both good and failing paths. The samples must not be empty.
    EXPECT_GT(results, count / 10);
    EXPECT_LT(results, count - count / 10);
}

std::string MixedBytes(std::size_t count, uint32_t seed)
{
    std::minstd_rand random(seed);
    std::string bytes;
    while (bytes.size() < count) {
        // Alternates a run of one byte with noise. Seven times in eight a stretch is 0 to 4 bytes
        // long, otherwise up to 299, so both short and long runs occur.
        bytes.append(random() % 8 ? random() % 5 : random() % 300, static_cast<char>(random()));
        for (int noise = random() % 8 ? random() % 5 : random() % 300; noise > 0; --noise)
            bytes += static_cast<char>(random());
    }
    // The last stretch may overshoot and is cut to the exact count.
    bytes.resize(count);
    return bytes;
}
