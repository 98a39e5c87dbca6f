/*
 * Saves a file through FileDraft while calls fail, the program is killed or somebody else saves,
 * and checks that the file is whole afterwards. The central tests repeat one saving and let
 * FailingCall strike its first call, then its second, and so on until none is left to strike. The
 * fixture holds the target's folder and a second one for the program's own files; Write does a
 * whole saving and keeps the state it reports in after. Clear empties both folders between rounds.
 */
#include "Platform/Kernel/Files/FileDraft.h"

#include "Platform/Kernel/Files/KeptCopy.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Tests/Platform/Kernel/FailingCall.h"
#include "Tests/Platform/Kernel/ReadOnlyFolder.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"

#include <algorithm>
#include <cerrno>
#include <csignal>
#include <cstdlib>
#include <fcntl.h>
#include <optional>
#include <sys/wait.h>
#include <sys/xattr.h>

namespace {

// They differ in letter and length, so neither a mixture of both nor a file that was cut short can
// pass for one of them.
const std::string kOld(100'000, 'o'), kNew(150'000, 'n');

class FileDrafts : public testing::Test {
protected:
    FileDrafts()
    {
        for (const char* variable : {"XDG_CACHE_HOME", "XDG_RUNTIME_DIR", "HOME"})
            setenv(variable, own.Real("").c_str(), 1);
        chmod(own.Real("").c_str(), 0777);
    }

    int FileCount() const // of the folder and of the program's own
    {
        int count = 0;
        for (const TemporaryFolder* each : {&folder, &own})
            for (const auto& file : std::filesystem::recursive_directory_iterator(each->Real("")))
                count += file.is_regular_file();
        return count;
    }

    void Clear() const
    {
        for (const TemporaryFolder* each : {&folder, &own})
            for (const auto& entry : std::filesystem::directory_iterator(each->Real("")))
                std::filesystem::remove_all(entry);
    }

    bool Write(const std::string& content, const char* name = "a")
    {
        FileDraft draft(folder.Program(name));
        if (!draft.Failure())
            *draft.Open(kBinaryStream) << content;
        const bool isWritten = draft.TakePlace();
        after = draft.After();
        return isWritten;
    }

    const TemporaryFolder folder, own;
    FileState after; // the last writing
};

// All that fails at one of its calls, and where that leaves the file.
struct Place {
    const char* what;
    bool hasTwoNames, isFolderClosed;
};
constexpr Place kPlaces[] = {{"a file", false, false}, {"two names", true, false}, {"a closed folder", false, true}};
// The beginning of a path, so that calls in the target's folder and in the program's own are
// counted together.
const std::string kAllFolders = "/tmp/vertiscape-test-";

} // namespace

TEST_F(FileDrafts, LeaveTheOldOrTheNewFileWhicheverCallFails)
{
    // There is no upper bound: the round in which Struck() is empty had no failing call, so it has
    // to succeed and ends the loop.
    for (const Place& place : kPlaces)
        for (const auto how : {FailingCall::kFails, FailingCall::kFull})
            for (int number = 1;; ++number) {
                folder.Write("a", kOld);
                if (place.hasTwoNames)
                    link(folder.Real("a").c_str(), folder.Real("b").c_str());
                const int countBefore = FileCount();
                bool isWritten;
                {
                    std::optional<ReadOnlyFolder> closed;
                    if (place.isFolderClosed)
                        closed.emplace(folder.Real(""), 0666);
                    // Made after the folder is closed and gone before it is opened again, so what
                    // closing and opening do to the folder is not counted. The results are looked
                    // at outside the block, when both are over.
                    const FailingCall failing(kAllFolders, number, how);
                    isWritten = Write(kNew);
                }
                const std::string call = FailingCall::Struck();
                SCOPED_TRACE(place.what + (' ' + std::to_string(number)) + ' ' + call);
                EXPECT_TRUE(folder.Read("a") == (isWritten ? kNew : kOld));
                EXPECT_TRUE(after == StateOf(folder.Real("a"))) << "it is known to be ours";
                // A draft whose unlink fails has to stay where it is; after another failure
                // nothing may be left over.
                EXPECT_TRUE(FileCount() == countBefore || call == "unlink");
                Clear();
                if (call.empty()) {
                    EXPECT_TRUE(isWritten);
                    // The last number is one more than the calls that were struck, so at least
                    // four have failed. Without this the test would also pass if the wrappers were
                    // not reached at all.
                    EXPECT_GT(number, 4);
                    break;
                }
            }
}

TEST_F(FileDrafts, LeaveAWholeFileWhereverTheProgramIsKilled)
{
    // A killed child gives a status other than 0. The child that gets through all its calls exits
    // with 0, and the loop ends after that round has been checked too.
    for (const Place& place : kPlaces)
        for (int number = 1, status = 1; status != 0; ++number) {
            folder.Write("a", kOld);
            if (place.hasTwoNames)
                link(folder.Real("a").c_str(), folder.Real("b").c_str());
            const pid_t child = fork();
            if (child == 0) {
                std::optional<ReadOnlyFolder> closed;
                if (place.isFolderClosed)
                    closed.emplace(folder.Real(""), 0666);
                const FailingCall failing(kAllFolders, number, FailingCall::kKills);
                Write(kNew);
                // Leaves without destructors, as the temporary folders belong to the parent.
                _exit(0);
            }
            waitpid(child, &status, 0);
            // The child is gone without opening its folder again, so the parent does it before it
            // reads.
            chmod(folder.Real("").c_str(), 0700);
            SCOPED_TRACE(place.what + (' ' + std::to_string(number)));

            const std::string content = folder.Read("a");
            const std::vector<std::string> kept = BringOutKeptCopies(folder.Program("a").c_str());
            // Half a file is allowed where the old one had to be written over, because it has a
            // second name or its folder takes no new file. Then the old content has to be in
            // exactly one kept copy.
            if (content != kOld && content != kNew) {
                EXPECT_TRUE(place.hasTwoNames || place.isFolderClosed);
                EXPECT_EQ(kept.size(), 1u);
            }
            for (const std::string& copy : kept)
                EXPECT_TRUE(own.Read(copy.substr(copy.rfind('/') + 1)) == kOld) << copy;
            EXPECT_TRUE(BringOutKeptCopies(folder.Program("a").c_str()).empty()) << "it is told once";
            EXPECT_TRUE(Write(kNew));
            // With two names and one kept copy that is 1 + 1 + 1 = 3: the next saving has cleared
            // away the dead child's draft.
            EXPECT_EQ(FileCount(), static_cast<int>(1 + place.hasTwoNames + kept.size())) << "nothing else is left";
            Clear();
        }
}

// Two people save at once: whoever is told that it worked has lost nothing. Between the last look at the file and the
// step that replaces it there is nothing to wait for.
TEST_F(FileDrafts, DoNotTakeThePlaceOfWhatAnotherSavesMeanwhile)
{
    const std::string others(120'000, 'c');
    // Says whether the other was told that it worked. With locks it saves by a draft as well and
    // may be refused; without them it writes the file directly.
    const auto saveOthers = [&](bool locks) {
        if (locks)
            return Write(others);
        folder.Write("a", others); // another file, as many programs do it
        return true;
    };
    for (const Place& place : kPlaces)
        for (const bool locks : {true, false})
            for (int number = 1; locks || !place.isFolderClosed; ++number) {
                folder.Write("a", kOld);
                if (place.hasTwoNames)
                    link(folder.Real("a").c_str(), folder.Real("b").c_str());
                bool isOthersSaved = false;
                {
                    std::optional<ReadOnlyFolder> closed;
                    if (place.isFolderClosed)
                        closed.emplace(folder.Real(""), 0666);
                    const FailingCall meanwhile(kAllFolders, number, [&] { isOthersSaved = saveOthers(locks); });
                    Write(kNew);
                }
                const std::string call = FailingCall::Struck();
                SCOPED_TRACE(place.what + (' ' + std::to_string(number)) + ' ' + call);
                // A visitor that comes at the rename is past the last look at the file, so here
                // alone its content may be lost. The other two places are not excused.
                const bool isTooLate = call == "rename" && !place.hasTwoNames && !place.isFolderClosed;
                // If the other was refused, or no call was left to visit, the file has to hold
                // kNew.
                EXPECT_TRUE(isTooLate || folder.Read("a") == (isOthersSaved ? others : kNew));
                Clear();
                if (call.empty())
                    break;
            }
}

TEST_F(FileDrafts, AreClearedAwayOnceTheirWriterIsDead)
{
    folder.Write("a", "old");
    const auto drafts = [this] { return FileCount() - 1; };
    const pid_t killed = fork();
    if (killed == 0) {
        const FileDraft draft(folder.Program("a"));
        // No destructor runs, so the draft stays in the folder like that of a program that
        // crashed.
        raise(SIGKILL);
    }
    waitpid(killed, nullptr, 0);
    EXPECT_EQ(drafts(), 1);

    FileDraft slow(folder.Program("a"));
    EXPECT_EQ(drafts(), 1) << "the other is gone";
    *slow.Open(kBinaryStream) << "slow";
    // Makes the draft look very old. The next one made beside it must still leave it alone, since
    // its writer lives: what counts is the writer, not the age.
    const timespec longAgo[] = {{1, 0}, {1, 0}};
    utimensat(AT_FDCWD, RealPath(slow.Path().c_str()).c_str(), longAgo, 0);
    {
        // It goes out of scope without taking the place, and its half must go with it. That leaves
        // no draft at the end, although slow still exists.
        FileDraft cancelled(folder.Program("a"));
        *cancelled.Open(kBinaryStream) << "half";
        EXPECT_TRUE(slow.TakePlace());
        EXPECT_EQ(folder.Read("a"), "slow");
    }
    EXPECT_EQ(drafts(), 0);
}

TEST_F(FileDrafts, ThatNobodyWroteAreNoFiles)
{
    folder.Write("a", "old");
    FileDraft draft(folder.Program("a"));
    // A share mode of 0 asks for the file alone, which works if the lent draft is not held open
    // against it. Nothing is written, and an empty draft must not wipe out the old content.
    const FileHandle file = CreateFileA(draft.Lend().c_str(), GENERIC_WRITE, 0, CREATE_ALWAYS, 0);
    EXPECT_TRUE(CloseHandle(file)) << "it may be had alone";
    EXPECT_FALSE(draft.TakePlace());
    EXPECT_EQ(folder.Read("a"), "old");
}

TEST_F(FileDrafts, ThatAreLentStayTheirWriters)
{
    folder.Write("a", "old");
    FileDraft lent(folder.Program("a"));
    std::ofstream writer(RealPath(lent.Lend().c_str())); // which knows of no locks
    // The flush brings the first half to the file before others clear up. Were the draft removed
    // then, the second half would go to a file without a name.
    writer << "one half" << std::flush;
    FileDraft other(folder.Program("a"));
    *other.Open(kBinaryStream) << "another's half";
    ClearAwayLeftFiles(folder.Real(""));
    writer << " and the other";
    writer.close();
    EXPECT_TRUE(lent.TakePlace());
    EXPECT_EQ(folder.Read("a"), "one half and the other");
    // The file has changed since this draft was made, so its turn is over.
    EXPECT_FALSE(other.TakePlace());
}

TEST_F(FileDrafts, AreNeverOpenToWhomTheFileIsClosed)
{
    constexpr uid_t kNobody = 65534;
    constexpr uint16_t kUser = 1, kNamedUser = 2, kGroup = 4, kMask = 16, kOthers = 32, kReads = 4, kWrites = 2;
    // The bytes of an access list as the kernel takes them: a version, then entries of 8 bytes in
    // this order. Everybody may read but kNobody. The mode bits cannot say that: a draft that had
    // the mode without the list would count kNobody among the others and let it read.
    const struct {
        uint32_t version = 2;
        struct {
            uint16_t who, may;
            uint32_t id = ~0u;
        } entries[5] = {
            {kUser, kReads | kWrites}, {kNamedUser, 0, kNobody}, {kGroup, kReads}, {kMask, kReads}, {kOthers, kReads}};
    } everybodyButOne;
    // Others have to be able to enter the folder, or a file would seem closed to them whatever its
    // list says.
    chmod(folder.Real("").c_str(), 0755);
    for (int number = 1;; ++number) {
        folder.Write("a", kOld);
        // Tries each file in the folder as kNobody. AT_EACCESS is needed because seteuid changes
        // the effective user and not the real one. Without root there is no changing users, and
        // the answer is true.
        const auto isLocked = [&] {
            return getuid() != 0 ||
                   !std::ranges::any_of(std::filesystem::directory_iterator(folder.Real("")), [](const auto& file) {
                       seteuid(kNobody);
                       const bool isReadable = faccessat(AT_FDCWD, file.path().c_str(), R_OK, AT_EACCESS) == 0;
                       seteuid(0);
                       return isReadable;
                   });
        };
        if (setxattr(folder.Real("a").c_str(), "system.posix_acl_access", &everybodyButOne, sizeof everybodyButOne, 0))
            GTEST_SKIP() << "this file system has no access lists";
        // The visitor looks before each call in turn, so a draft that is open for a moment and
        // closed later is found as well.
        const FailingCall meanwhile(kAllFolders, number, [&] { EXPECT_TRUE(isLocked()) << FailingCall::Struck(); });
        EXPECT_TRUE(Write(kNew));
        EXPECT_TRUE(isLocked());
        if (FailingCall::Struck().empty())
            break;
    }
}

TEST_F(FileDrafts, OfTwoProgramsAreTwo)
{
    // Both begin while there is no file. Once the first has taken the place, the second is out of
    // date and gets ESTALE.
    FileDraft one(folder.Program("a")), other(folder.Program("a"));
    *one.Open(kBinaryStream) << "one";
    *other.Open(kBinaryStream) << "other";
    EXPECT_TRUE(one.TakePlace());
    EXPECT_EQ(folder.Read("a"), "one");
    EXPECT_FALSE(other.TakePlace()) << "nobody was asked about what is there now";
    EXPECT_EQ(other.Failure(), ESTALE);
    EXPECT_EQ(folder.Read("a"), "one");
    EXPECT_TRUE(one.After() == StateOf(folder.Real("a")));
    folder.Write("a", "another's");
    EXPECT_FALSE(one.After() == StateOf(folder.Real("a"))) << "as it was written, not as it is";
}

TEST_F(FileDrafts, KeepWhatTheFileIsToOthers)
{
    folder.Write("a", "old");
    const std::string file = folder.Real("a");
    const auto tag = [&](const char* name) {
        char value[20] = "";
        return getxattr(file.c_str(), name, value, sizeof value) < 0 ? "(none)" : std::string(value);
    };
    // Where the file system has no such tags, "(none)" is expected before and after.
    const bool hasTags = setxattr(file.c_str(), "user.colour", "red", 4, 0) == 0;
    chmod(file.c_str(), 0640);
    std::filesystem::create_symlink("a", folder.Real("link"));
    // Points to a file that does not exist yet. Saving through it has to make that file and leave
    // the link a link.
    std::filesystem::create_symlink("new", folder.Real("empty"));
    EXPECT_TRUE(Write("new", "link"));
    EXPECT_TRUE(Write("made", "empty"));
    EXPECT_EQ(folder.Read("a") + folder.Read("new"), "newmade");
    EXPECT_TRUE(std::filesystem::is_symlink(folder.Real("link")));
    struct stat status;
    stat(file.c_str(), &status);
    EXPECT_EQ(status.st_mode & 0777, 0640u);
    EXPECT_EQ(tag("user.colour"), hasTags ? "red" : "(none)");
}

TEST_F(FileDrafts, DoNotReplaceWhatMayOnlyBeRead)
{
    folder.Write("a", "old");
    std::filesystem::create_directory(folder.Real("folder"));
    // The folder still takes new files, so a rename alone would get past this mode. The refusal
    // has to come from looking at the file itself.
    chmod(folder.Real("a").c_str(), 0444);
    EXPECT_FALSE(Write("new"));
    EXPECT_FALSE(Write("new", "folder"));
    EXPECT_FALSE(Write("new", "none\\a"));
    EXPECT_EQ(folder.Read("a"), "old");
    EXPECT_EQ(FileCount(), 1);
}

TEST_F(FileDrafts, PathsToOneFileAreKnown)
{
    std::filesystem::create_directory(folder.Real("Plans"));
    folder.Write("Plans/a", "");
    std::filesystem::create_directory_symlink("Plans", folder.Real("linked"));
    std::filesystem::create_symlink("Plans/a", folder.Real("link"));
    // Links and dots are followed, but case counts. A file that does not exist yet is known by its
    // folder, so Plans\new and linked\new are the same.
    const struct {
        const char *one, *other;
        bool isSame;
    } cases[] = {
        {"Plans\\a", "linked\\a", true},
        {"Plans\\a", "link", true},
        {"Plans\\a", "linked\\..\\Plans\\.\\a", true},
        {"Plans\\a", "Plans\\A", false},
        {"Plans\\new", "linked\\new", true},
        {"Plans\\new", "Plans\\New", false},
    };
    for (const auto& c : cases)
        EXPECT_EQ(IsSameFile(folder.Program(c.one).c_str(), folder.Program(c.other).c_str()), c.isSame) << c.other;
}
