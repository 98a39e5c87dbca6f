/*
 * Replaces a file by a draft and keeps copies of it, in a folder that is open or closed to new
 * files and with a limit on file size in place of a full disk. The fixture points the cache and
 * runtime variables at a second temporary folder before a test runs, so FileCount can find what
 * was left behind in either.
 */
#include "Platform/Kernel/Files/Drafts.h"

#include "Platform/Kernel/Files/Paths.h"
#include "Tests/Platform/Kernel/ReadOnlyFolder.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"

#include <csignal>
#include <cstdlib>
#include <fstream>
#include <sys/resource.h>

namespace {

class Drafts : public testing::Test {
protected:
    Drafts()
    {
        for (const char* variable : {"XDG_CACHE_HOME", "XDG_RUNTIME_DIR"})
            setenv(variable, own.Real("").c_str(), 1);
        chmod(own.Real("").c_str(), 0777);
    }

    // Of the folder and of the program's own.
    int FileCount() const
    {
        int count = 0;
        for (const TemporaryFolder* each : {&folder, &own})
            for (const auto& file : std::filesystem::recursive_directory_iterator(each->Real("")))
                count += file.is_regular_file();
        return count;
    }

    bool Replace(const std::string& content)
    {
        const std::string target = folder.Program("a"), draft = MakeDraft(target, "Draft");
        // The stream is a temporary: it is flushed and closed at the end of this line, before the
        // draft replaces the target.
        std::ofstream(RealPath(draft.c_str())) << content;
        return ReplaceByDraft(draft, target);
    }

    const TemporaryFolder folder, own;
};

} // namespace

TEST_F(Drafts, ReplaceAFileAlsoWhereItsFolderTakesNoNewOne)
{
    // The lengths go up and down, so a longer content that is not cut off would show behind "new".
    for (const char* content : {"first", "second and longer", "third"}) {
        EXPECT_TRUE(Replace(content));
        EXPECT_EQ(folder.Read("a"), content);
        const ReadOnlyFolder closed(folder.Real(""), 0666);
        EXPECT_TRUE(Replace("new"));
        EXPECT_EQ(folder.Read("a"), "new");
        EXPECT_EQ(FileCount(), 1);
    }
}

TEST_F(Drafts, AFullDiskLeavesTheOldContent)
{
    folder.Write("a", "old");
    const ReadOnlyFolder closed(folder.Real(""), 0666);
    const std::string target = folder.Program("a"), draft = MakeDraft(target, "Draft");
    std::ofstream(RealPath(draft.c_str())) << std::string(1000, 'n');
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    // While the signal is ignored, a write past 100 bytes fails instead of ending the program. The
    // hard limit stays as it was, so the soft one can be raised again afterwards.
    std::signal(SIGXFSZ, SIG_IGN);
    const rlimit small = {100, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
    EXPECT_FALSE(ReplaceByDraft(draft, target));
    setrlimit(RLIMIT_FSIZE, &before);
    EXPECT_EQ(folder.Read("a"), "old");
    EXPECT_EQ(FileCount(), 2) << "the draft is its maker's";
}

TEST_F(Drafts, AProgramThatEndsWhileItCopiesAFileLeavesNothingToBeTakenForIt)
{
    folder.Write("a", std::string(1000, 'o'));
    const auto copyAndEnd = [this] {
        std::signal(SIGXFSZ, SIG_DFL);
        // Of 1000 bytes 100 fit, so the signal ends the child in the middle of the copy. The limit
        // cannot be raised again, but it holds in the child alone.
        const rlimit small = {100, 100};
        setrlimit(RLIMIT_FSIZE, &small);
        KeepCopy(folder.Program("a"));
    };
    EXPECT_EXIT(copyAndEnd(), testing::KilledBySignal(SIGXFSZ), "");
    EXPECT_TRUE(LeftCopies().empty());
    KeepCopy(folder.Program("a"));
    EXPECT_FALSE(LeftCopies().empty());
}
