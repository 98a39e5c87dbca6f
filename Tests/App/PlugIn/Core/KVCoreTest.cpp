/*
 * Runs the plug-in core against real plug-in files in a temporary folder and against entry
 * functions inside the test program. Init hands the core the host's procs and the folder, then
 * publishes the diary suite; KVStartupPlugins finds and starts the plug-ins, and KVTerminate ends
 * the core. Plug-ins, adapters and failed assertions write to one shared diary, so a single string
 * shows which calls came and in what order. The allocation procs count the blocks, and the fixture
 * expects none to be left when a test is over.
 */
#include "App/PlugIn/Core/KVAccess.h"
#include "App/PlugIn/Core/KVAdapters.h"
#include "App/PlugIn/Core/KVFiles.h"
#include "App/PlugIn/Core/KVProperties.h"
#include "App/PlugIn/Core/KVSendMessage.h"
#include "App/PlugIn/Core/KVStringPool.h"
#include "App/PlugIn/Core/KVSuites.h"
#include "App/System/Failure.h"
#include "Tests/App/PlugIn/Core/Pair/PairSuites.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"

#include <cstring>
#include <filesystem>
#include <gtest/gtest.h>

namespace {

namespace fs = std::filesystem;

std::string diary;
int blocksHeld = 0;
// Holds how many allocations still succeed before one fails; a negative number lets them all
// succeed.
int allocationsLeft = -1; // until one fails

// An entry reads as who, a space, what and a semicolon. Built-in plug-ins use this table directly,
// those in files through the suite that Init publishes.
constexpr DiarySuite kDiary = {
    [](const char* who, const char* what) { diary += std::string(who) + ' ' + what + "; "; }};

void* Allocate(int32_t size, void*)
{
    // The count drops on each call, so only one call fails. Starting at 2, two calls succeed, the
    // third finds 0 and fails, and the -1 it leaves lets later ones through.
    if (allocationsLeft-- == 0)
        return nullptr;
    ++blocksHeld;
    return std::malloc(size);
}

void Free(void* block, void*)
{
    --blocksHeld;
    std::free(block);
}

class KVCore : public testing::Test {
protected:
    // The diary, the counters and procs outlive a single test, so they are set afresh here.
    KVCore()
    {
        diary.clear();
        allocationsLeft = -1;
        procs.allocateBlock = procs.allocateRecord = Allocate;
        procs.freeBlock = procs.freeRecord = Free;
        // A failed assertion becomes a diary entry that begins with an exclamation mark, and the
        // test goes on.
        procs.assertionFailed = [](const char* message, void*) { kDiary.Note("!", message); };
    }

    ~KVCore() override
    {
        // Ending a core that has already ended is itself a failed assertion, hence the look at
        // initCount. The core has to end before the blocks are counted, as it holds some while it
        // runs.
        if (kvCore.initCount > 0)
            KVTerminate();
        EXPECT_EQ(blocksHeld, 0);
    }

    KVErr Init()
    {
        KVFileSpec spec;
        std::strcpy(spec.path, folder.Program("").c_str());
        // Cuts off the separator at the end of the folder's path.
        spec.path[std::strlen(spec.path) - 1] = 0;
        const KVErr error = KVInit(&procs, &spec, kKVDebugBlocks);
        // The suite can be added only once the core runs, and must be there before any plug-in
        // starts and asks for it.
        return error ? error : PublishedSuite(kDiary).Add(nullptr);
    }

    // Copies a plug-in built next to the test program into the scanned folder under a name of the
    // test's choice, creating the subfolders that the name contains.
    void Install(const char* built, const std::string& name) const
    {
        fs::create_directories(fs::path(folder.Real(name)).parent_path());
        fs::copy_file(fs::read_symlink("/proc/self/exe").parent_path() / built, folder.Real(name));
    }

    // Registers a function of this program as a plug-in. No file belongs to it, so messages about
    // it carry the program's own path.
    static KVPlugin* AddBuiltIn(KVEntry entry, const char* adapter = kKVNativeAdapter)
    {
        KVPlugin* plugin = nullptr;
        KVAddHostPlugin(nullptr, entry, nullptr, adapter, nullptr, &plugin);
        return plugin;
    }

    static inline KVHostProcs procs;
    const TemporaryFolder folder;
};

TEST_F(KVCore, PlugInsInFilesStartAndStopInOrder)
{
    Install("PlugInPair.zvp", "More/pair.zvp");
    ASSERT_EQ(Init(), 0);
    EXPECT_EQ(KVStartupPlugins(), 0);
    // The exporter comes first because the importer needs its suite. Taking the text out with
    // exchange leaves an empty diary for the next step.
    EXPECT_EQ(std::exchange(diary, ""),
              "exporter Reload; exporter Startup; importer Reload; importer Startup; importer 5; ");
    EXPECT_EQ(kvCore.plugins->count, 4); // with the adapter, and the one whose entry has no end
    EXPECT_TRUE(kvCore.plugins->Find([](const KVPlugin& plugin) { return plugin.isBroken; }));

    int32_t flushed = 0;
    EXPECT_EQ(kKVCaches.FlushCaches(nullptr, &flushed), 0);
    EXPECT_EQ(std::exchange(diary, ""), "importer Unload; "); // the exporter's suite is held

    // The importer was unloaded by the flush, so it is loaded again to hear of its shutdown. It
    // goes before the exporter, whose suite it holds.
    KVShutdownPlugins();
    EXPECT_EQ(KVTerminate(), 0);
    EXPECT_EQ(diary, "importer Reload; importer Shutdown; importer Unload; exporter Shutdown; exporter Unload; ");
}

TEST_F(KVCore, WhyAPlugInIsMissingIsToldWithItsName)
{
    // Asks for a version of Sums that does not exist and returns the error as its own answer to
    // the startup, which gives two lines: one for the missing suite and one for the failed start.
    const KVEntry refuses = [](const char*, const char* selector, void* message) -> KVErr {
        const auto& header = *static_cast<KVMessageHeader*>(message);
        const void* procs = nullptr;
        return header.basic->IsEqual(selector, kKVStartupSelector) ? header.basic->AcquireSuite("Sums", 99, &procs) : 0;
    };
    Install("libScribletVsc.so", "bare.zvp");
    // The first 3000 bytes of a real library still look like one at the start, but the rest is
    // gone.
    folder.Write("cut.zvp", folder.Read("bare.zvp").substr(0, 3000));
    folder.Write("empty.zvp", "");
    folder.Write("notes.txt", "no plug-in, and none that it is called one");
    ASSERT_EQ(Init(), 0);
    AddBuiltIn(refuses);
    testing::internal::CaptureStderr();
    KVStartupPlugins();
    const std::string program = fs::read_symlink("/proc/self/exe").string();
    // notes.txt does not appear: a file that is not named as a plug-in is passed over without a
    // word.
    EXPECT_EQ(testing::internal::GetCapturedStderr(),
              folder.Real("bare.zvp") + " has no PiPL resource\n" + folder.Real("cut.zvp") +
                  " is damaged, or no plug-in\n" + folder.Real("empty.zvp") + " is damaged, or no plug-in\n" + program +
                  " asked for a suite that is not here: Sums 99\n" + program + " did not start: S!Fd\n");
}

TEST_F(KVCore, AnExceptionOfAPlugInIsNamedAndTheOthersGoOn)
{
    Install("PlugInPair.zvp", "pair.zvp"); // both throw as they are loaded
    setenv("PLUG_IN_PAIR_THROWS", "1", true);
    testing::internal::CaptureStderr();
    ASSERT_EQ(Init(), 0);
    AddBuiltIn([](const char*, const char* selector, void*) {
        kDiary.Note("other", selector);
        return kKVNoError;
    });
    AddBuiltIn([](const char*, const char*, void*) -> KVErr { throw std::bad_alloc(); });
    KVStartupPlugins();
    const std::string told = testing::internal::GetCapturedStderr();
    // The environment belongs to the whole process; left set, the variable would make the pair
    // throw in later tests too.
    unsetenv("PLUG_IN_PAIR_THROWS");
    EXPECT_EQ(diary, "other Reload; other Acquire; other Release; other Startup; ");
    EXPECT_NE(told.find(folder.Real("pair.zvp") + " has let out an exception: no luck\n"), std::string::npos) << told;
    EXPECT_NE(told.find(" has let out an exception: std::bad_alloc\n"), std::string::npos) << told;

    // What the program itself has thrown only passes through a plug-in.
    KVPlugin* const caller = AddBuiltIn([](const char*, const char* selector, void*) {
        // This failure is raised by the program's own code inside the entry. It must reach the
        // trap with its code unchanged instead of being reported as the plug-in's exception, and
        // no plug-in may remain the current one afterwards.
        if (selector == std::string("Fail"))
            RaiseFailure(__FILE__, __LINE__, kFailUserCancel);
        return kKVNoError;
    });
    KVErr answer = 0;
    EXPECT_EQ(FailureTrap::Run([&] { KVSendMessage(caller, "Other", "Fail", nullptr, &answer); }), kFailUserCancel);
    EXPECT_EQ(KVCurrentPlugin(), nullptr);
}

TEST_F(KVCore, APlugInThatIsLoadedCannotEndTheProgram)
{
    Install("PlugInPair.zvp", "pair.zvp");
    setenv("PLUG_IN_PAIR_ENDS", "1", true);
    testing::internal::CaptureStderr();
    ASSERT_EQ(Init(), 0);
    KVStartupPlugins();
    unsetenv("PLUG_IN_PAIR_ENDS");
    // The program is still running to compare this text, so the attempt to end it was stopped; the
    // empty diary shows that neither plug-in of the file got as far as its first message.
    EXPECT_EQ(testing::internal::GetCapturedStderr(), folder.Real("pair.zvp") + " wanted to end the program\n");
    EXPECT_EQ(diary, "");
}

TEST_F(KVCore, AnExporterStartsWhenItsSuiteIsAskedFor)
{
    Install("PlugInPair.zvp", "pair.zvp");
    KVHostProcs vetoing = procs;
    // The veto holds back every start that KVStartupPlugins would make. Asking for the suite still
    // starts the exporter.
    vetoing.vetoStart = [](KVPlugin*) { return 1; };
    std::swap(procs, vetoing);
    ASSERT_EQ(Init(), 0);
    KVStartupPlugins();
    EXPECT_EQ(diary, "");

    const void* other = nullptr;
    // A version that nobody offers must not start the exporter either, which the empty diary
    // confirms.
    EXPECT_EQ(kKVBasic.AcquireSuite("Sums", 6, &other), KVErrSuiteNotFound);
    EXPECT_EQ(diary, "");
    const SumsSuite* sums = nullptr;
    ASSERT_EQ(kKVBasic.Acquire(sums), 0);
    EXPECT_EQ(sums->Add(20, 22), 42);
    EXPECT_EQ(kKVBasic.Release(sums), 0);
    // The one hold on the suite has been given back above, so a second release is refused.
    EXPECT_EQ(kKVBasic.ReleaseSuite("Sums", 7), KVErrSuiteReleased);
    KVTerminate();
    // procs is static and the constructor does not touch vetoStart, so the swap back keeps the
    // veto out of later tests.
    std::swap(procs, vetoing);
}

TEST_F(KVCore, TheScanRunsNothingAndPassesOverWhatIsNoPlugIn)
{
    // This library would set TEST_PLUG_IN if its code ran. The variable is cleared below and must
    // still be unset at the end.
    Install("TestPlugIn.zvp", "A/foreign.zvp"); // it names no entry
    // A folder or file is skipped when its whole name, apart from the ending, is in parentheses. A
    // name that merely begins with them, like the text file below, is kept.
    Install("PlugInPair.zvp", "(Old)/pair.zvp");
    Install("PlugInPair.zvp", "(pair).zvp");
    folder.Write("(not) skipped.txt", "text");
    folder.Write("cut.zvp", folder.Read("(pair).zvp").substr(0, 3000));
    // B leads to A a second time, and A/round leads back to the top. Following them would list
    // files twice or go round in circles; the expected text has foreign.zvp once.
    fs::create_directory_symlink(folder.Real("A"), folder.Real("B"));
    fs::create_directory_symlink(folder.Real(""), folder.Real("A/round"));
    unsetenv("TEST_PLUG_IN");
    fs::create_directories(folder.Real("C/" + std::string(200, 'y')));
    folder.Write("C/" + std::string(200, 'y') + '/' + std::string(100, 'z'), "its path is too long");

    ASSERT_EQ(Init(), 0);
    EXPECT_EQ(KVStartupPlugins(), 0);
    std::string found;
    // Cuts the folder from the front of each path, which leaves the part that the test chose.
    for (const KVFile* file = kvCore.files->first; file; file = file->next)
        found += std::string(file->spec.path).substr(folder.Program("").size()) + "; ";
    EXPECT_EQ(found, "(not) skipped.txt; A\\foreign.zvp; cut.zvp; ");
    EXPECT_EQ(diary, "");
    EXPECT_EQ(std::getenv("TEST_PLUG_IN"), nullptr);
}

TEST_F(KVCore, AFailureOfAnyAllocationLeavesNothingBehind)
{
    Install("PlugInPair.zvp", "pair.zvp");
    // Lets the first allocation fail, then the second, and so on. A failure leaves the count
    // negative and the loop goes on; the first run that meets none leaves it at 0 or more and ends
    // the loop. With five allocations in a run, 0 to 4 fail and 5 is the last round.
    for (int successes = 0; allocationsLeft < 0; ++successes) {
        allocationsLeft = successes;
        if (Init() == 0)
            KVStartupPlugins();
        if (kvCore.initCount > 0) {
            // The count is set aside so that no allocation fails while the core ends, then put
            // back because the loop's condition reads it.
            const int left = std::exchange(allocationsLeft, -1);
            KVTerminate();
            allocationsLeft = left;
        }
        ASSERT_EQ(blocksHeld, 0) << successes;
    }
}

TEST_F(KVCore, StartsNestAndEndOnce)
{
    ASSERT_EQ(Init(), 0);
    // A second start adds to the count and needs no arguments. The first KVTerminate takes that
    // back, and the core still has its 13 suites and the diary.
    ASSERT_EQ(KVInit(nullptr, nullptr, 0), 0);
    KVTerminate();
    EXPECT_EQ(kvCore.suites->count, 13 + 1);
    KVTerminate();
    // This call is one too many: it is noted in the diary and does no harm to the next Init.
    KVTerminate();
    EXPECT_EQ(diary, "! Kivvet already terminated; ");
    ASSERT_EQ(Init(), 0);
    EXPECT_NE(kvCore.basic, nullptr);
}

TEST_F(KVCore, OnlyTheCoresOwnCallsKeepAPlugInBusy)
{
    ASSERT_EQ(Init(), 0);
    // The entry sends a message to itself from within two others. During Startup, which comes from
    // the core, the inner one is refused as busy; during Outer, which the test sends, it goes
    // through.
    KVPlugin* const plugin = AddBuiltIn([](const char*, const char* selector, void* message) {
        auto& header = *static_cast<KVMessageHeader*>(message);
        KVErr answer = 0;
        if (selector == std::string("Startup") || selector == std::string("Outer"))
            kDiary.Note(selector,
                        KVSendMessage(header.self, "Other", "Inner", nullptr, &answer) == KVErrBusy ? "busy" : "sent");
        // What Startup stores in globals comes back in the header of later messages; the answer 17
        // to Outer depends on it.
        if (selector == std::string("Startup"))
            header.globals = &diary;
        return header.check == kKVCheckCode && header.globals == &diary ? 17 : 0;
    });
    KVStartupPlugins();
    KVErr answer = 0;
    EXPECT_EQ(KVSendMessage(plugin, "Other", "Outer", nullptr, &answer), 0);
    EXPECT_EQ(answer, 17);
    EXPECT_EQ(diary, "Startup busy; Outer sent; ");
}

TEST_F(KVCore, PlugInsOfAnotherAdapterAreReachedThroughIt)
{
    ASSERT_EQ(Init(), 0);
    // Stands in for an adapter: it notes each message that the core sends to it as one and answers
    // with the diary's table. Messages it gets as an ordinary plug-in are not noted.
    KVPlugin* const handler = AddBuiltIn([](const char* caller, const char* selector, void* message) {
        if (caller == std::string(kKVAdaptersCaller)) {
            kDiary.Note("adapter", selector);
            static_cast<KVAdapterMessage*>(message)->acquired = 1;
            static_cast<KVAdapterMessage*>(message)->procs = &kDiary;
        }
        return kKVNoError;
    });
    KVAdapter* adapter = nullptr;
    ASSERT_EQ(kKVAdapters.AddAdapter(nullptr, handler, "Foreign", 2, &adapter), 0);
    EXPECT_EQ(kKVAdapters.AddAdapter(nullptr, handler, "Foreign", 2, &adapter), KVErrAdapterExists);
    const KVFileSpec spec;
    KVPlugin* foreign = nullptr;
    EXPECT_EQ(kKVPlugins.AddPlugin(nullptr, &spec, nullptr, "Nobody", nullptr, &foreign), KVErrAdapterNotFound);
    ASSERT_EQ(kKVPlugins.AddPlugin(nullptr, &spec, nullptr, "Foreign", nullptr, &foreign), 0);
    KVStartupPlugins();

    KVErr answer = 0;
    // A startup cannot be sent by hand to a plug-in of another adapter; the diary has a single
    // Start up, from KVStartupPlugins. About is passed on to the adapter.
    EXPECT_EQ(KVSendMessage(foreign, kKVInterfaceCaller, kKVStartupSelector, nullptr, &answer), KVErrNotNative);
    EXPECT_EQ(KVSendMessage(foreign, kKVInterfaceCaller, kKVAboutSelector, nullptr, &answer), 0);
    KVSuite* suite = nullptr;
    const void* table = nullptr;
    // The suite is added without a table, so acquiring it makes the core ask the adapter, and the
    // table handed out is the one from its answer.
    kKVSuites.AddSuite(nullptr, foreign, "Theirs", 1, 1, nullptr, &suite);
    EXPECT_EQ(kKVBasic.AcquireSuite("Theirs", 1, &table), 0);
    EXPECT_EQ(table, &kDiary);
    kKVBasic.ReleaseSuite("Theirs", 1);
    KVShutdownPlugins();
    KVTerminate();
    EXPECT_EQ(diary, "adapter Start up; adapter About; adapter Acquire Suite; adapter Release Suite; "
                     "adapter Shut down; adapter Dispose info; ");
}

TEST_F(KVCore, TheHighestInternalVersionIsTheOneAcquired)
{
    ASSERT_EQ(Init(), 0);
    const int tables[3] = {};
    KVSuiteListIterator* iterator = nullptr;
    KVSuite* suite = nullptr;
    // The iterator is made before the suites are added. A refused suite leaves it usable, while a
    // successful addition makes it stale.
    kKVSuites.NewSuiteListIterator(nullptr, &iterator);
    EXPECT_EQ(kKVSuites.AddSuite(nullptr, nullptr, "Tables", 1, 0, tables, &suite), KVErrBadInternalVersion);
    EXPECT_EQ(kKVSuites.NextSuite(iterator, &suite), 0);
    // Version 2 is added before 1, so that the highest version is not also the latest.
    for (const int version : {2, 1})
        kKVSuites.AddSuite(nullptr, nullptr, "Tables", 1, version, &tables[version], &suite);
    EXPECT_EQ(kKVSuites.NextSuite(iterator, &suite), KVErrStaleIterator::suites);
    kKVSuites.DeleteSuiteListIterator(iterator);

    // Asking for internal version 0 means the highest one, here 2; any other number must match
    // exactly.
    for (const auto& [asked, given] : {std::pair(0, 2), {1, 1}, {0, 2}, {2, 2}}) {
        const void* table = nullptr;
        kKVSuites.AcquireSuite(nullptr, "Tables", 1, asked, &table);
        EXPECT_EQ(table, &tables[given]);
    }
}

TEST_F(KVCore, EqualTextsAreOneAcrossManySortBlocks)
{
    ASSERT_EQ(Init(), 0);
    const auto unique = [](int number) {
        const char* copy = nullptr;
        // The text passed in is a temporary that is gone after the call, so the pool has to keep
        // its own copy. 7919 shares no factor with 1000, so the numbers 0 to 999 each come once,
        // in mixed order: 0, 919, 838.
        KVMakeUniqueString(nullptr, (std::to_string(number * 7919 % 1000) + std::string(40, '\xE9')).c_str(), &copy);
        return copy;
    };
    std::vector<const char*> first;
    for (int i = 0; i < 1000; ++i)
        first.push_back(unique(i));
    for (int i = 0; i < 1000; ++i) {
        ASSERT_EQ(unique(i), first[i]);
        ASSERT_EQ(std::atoi(first[i]), i * 7919 % 1000);
    }
    // Starts as a text that is not null, so that the test can see the failed call clear it.
    const char* copy = "";
    EXPECT_EQ(KVMakeUniqueString(nullptr, std::string(30000, 'x').c_str(), &copy), KVErrOutOfMemory);
    EXPECT_EQ(copy, nullptr);
    EXPECT_EQ(diary, "! Pool data too big; ");
}

TEST_F(KVCore, BlocksAreListedAndCheckedWhileDebugging)
{
    ASSERT_EQ(Init(), 0);
    // Debugging cannot be switched while the core is running.
    EXPECT_EQ(kKVBlockDebug.SetDebug(0), KVErrNotNow);
    void *a = nullptr, *b = nullptr, *found = nullptr;
    kKVBlocks.AllocateBlock(10, "a", &a);
    kKVBlocks.AllocateBlock(10, "b", &b);
    EXPECT_EQ(reinterpret_cast<uintptr_t>(a) % 16, 0u);
    std::strcpy(static_cast<char*>(a), "kept");
    // The result goes to found, so a still points to the old block. The failed call must leave
    // that block and its text as they were.
    EXPECT_EQ(kKVBlocks.ReallocateBlock(a, INT32_MAX, "huge", &found), KVErrOutOfMemory);
    ASSERT_EQ(kKVBlocks.ReallocateBlock(a, 5000, "larger", &a), 0);
    EXPECT_STREQ(static_cast<char*>(a), "kept");

    const char* name = nullptr;
    // The reallocated block is listed first, under its new name, and b follows it.
    kKVBlockDebug.GetFirstBlock(&found);
    kKVBlockDebug.GetBlockDebugName(found, &name);
    EXPECT_STREQ(name, "larger");
    kKVBlockDebug.GetNextBlock(found, &found);
    EXPECT_EQ(found, b);

    // The second b is a block already freed: it is noted as bad and not freed again.
    for (void* const block : {a, b, b})
        kKVBlocks.FreeBlock(block);
    EXPECT_NE(kKVBlocks.AllocateBlock(-1, "", &a), 0);
    EXPECT_EQ(diary, "! bad block; ! Block size out of range; ");
}

} // namespace
