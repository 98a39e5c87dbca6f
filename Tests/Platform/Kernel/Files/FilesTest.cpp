#include "Platform/Kernel/Files/Files.h"
#include "Platform/Kernel/LastError.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"

#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>
#include <vector>

static bool CanOpen(const std::string& path, uint32_t access, uint32_t sharing, uint32_t disposition = OPEN_EXISTING)
{
    return CloseHandle(CreateFileA(path.c_str(), access, sharing, disposition, 0));
}

TEST(Files, OpenAsTheirDispositionSays)
{
    const TemporaryFolder folder;
    const struct {
        const char* what;
        const char* name;
        uint32_t disposition;
        bool opens;
        uint32_t error;
        const char* content; // afterwards
    } cases[] = {
        {"existing", "old", OPEN_EXISTING, true, 0, "text"},
        {"missing", "none", OPEN_EXISTING, false, ENOENT, "(none)"},
        {"new over an old one", "old", CREATE_NEW, false, EEXIST, "text"},
        {"new", "new1", CREATE_NEW, true, 0, ""},
        {"always, missing", "new2", OPEN_ALWAYS, true, 0, ""},
        {"always, there", "OLD", OPEN_ALWAYS, true, ERROR_ALREADY_EXISTS, "text"},
        {"emptied", "old", CREATE_ALWAYS, true, ERROR_ALREADY_EXISTS, ""},
        {"a folder", "folder", OPEN_EXISTING, false, EISDIR, "(none)"},
        {"a pipe", "pipe", OPEN_EXISTING, false, EINVAL, "(none)"},
        {"read-only", "locked", OPEN_EXISTING, false, EACCES, "text"},
        {"read-only, emptied", "locked", CREATE_ALWAYS, false, EACCES, "text"},
    };
    std::filesystem::create_directory(folder.Real("folder"));
    mkfifo(folder.Real("pipe").c_str(), 0600);
    folder.Write("locked", "text");
    chmod(folder.Real("locked").c_str(), 0444);
    for (const auto& c : cases) {
        folder.Write("old", "text");
        EXPECT_EQ(CanOpen(folder.Program(c.name), GENERIC_READ | GENERIC_WRITE, 0, c.disposition), c.opens) << c.what;
        EXPECT_EQ(GetLastError(), c.error) << c.what;
        const std::string name = std::strcmp(c.name, "OLD") == 0 ? "old" : c.name;
        EXPECT_EQ(folder.Read(name), c.content) << c.what;
    }
}

TEST(Files, AreReadWrittenCutAndMeasured)
{
    const TemporaryFolder folder;
    const FileHandle file = CreateFileA(folder.Program("a").c_str(), GENERIC_READ | GENERIC_WRITE, 0, CREATE_ALWAYS, 0);
    uint32_t count = 0;
    EXPECT_TRUE(WriteFile(file, "0123456789", 10, &count));
    EXPECT_EQ(SetFilePointer(file, -4, FILE_END), 6u);
    char bytes[10] = "";
    EXPECT_TRUE(ReadFile(file, bytes, 10, &count));
    EXPECT_EQ(std::string(bytes, count), "6789");
    EXPECT_EQ(SetFilePointer(file, 3, FILE_BEGIN), 3u);
    EXPECT_TRUE(SetEndOfFile(file));
    EXPECT_EQ(GetFileSize(file), 3u);
    EXPECT_EQ(SetFilePointer(file, -1, FILE_BEGIN), kNoFilePosition) << "4 GB - 1 has no number";
    EXPECT_EQ(SetFilePointer(file, static_cast<int32_t>(3000000000u), FILE_BEGIN), 3000000000u);
    EXPECT_TRUE(CloseHandle(file));
    EXPECT_FALSE(CloseHandle(nullptr));

    ASSERT_EQ(truncate(folder.Real("a").c_str(), 5000000000), 0);
    const FileHandle large = CreateFileA(folder.Program("a").c_str(), GENERIC_READ, 0, OPEN_EXISTING, 0);
    EXPECT_EQ(GetFileSize(large), kNoFilePosition);
    EXPECT_EQ(GetLastError(), static_cast<uint32_t>(EFBIG));
    CloseHandle(large);
}

TEST(Files, InUseAreKeptFromOthersAndFromDeletingAndMoving)
{
    const TemporaryFolder folder;
    const std::string path = folder.Program("a"), other = folder.Program("b");
    folder.Write("a", "text");
    const FileHandle alone = CreateFileA(path.c_str(), GENERIC_READ, 0, OPEN_EXISTING, 0);
    EXPECT_FALSE(CanOpen(path, GENERIC_READ, FILE_SHARE_READ));
    EXPECT_FALSE(CanOpen(path, GENERIC_WRITE, FILE_SHARE_READ, CREATE_ALWAYS));
    EXPECT_TRUE(CanOpen(path, 0, FILE_SHARE_READ)) << "only asks about it";
    EXPECT_TRUE(NewFileOutputStream(path.c_str(), kTextStream)->fail());
    CloseHandle(alone);
    EXPECT_EQ(folder.Read("a"), "text");

    const auto stream = NewFileInputStream(path.c_str(), kTextStream);
    EXPECT_TRUE(CanOpen(path, GENERIC_READ, FILE_SHARE_READ));
    EXPECT_FALSE(DeleteFileA(path.c_str()));
    EXPECT_FALSE(MoveFileA(path.c_str(), other.c_str()));
    EXPECT_EQ(GetLastError(), static_cast<uint32_t>(EBUSY));
    EXPECT_EQ(folder.Read("a"), "text");
}

TEST(Files, AreDeletedAndMovedOnlyWhereNothingIsLost)
{
    const TemporaryFolder folder;
    folder.Write("a", "first");
    folder.Write("b", "second");
    const std::string a = folder.Program("a"), b = folder.Program("b");
    EXPECT_FALSE(MoveFileA(a.c_str(), b.c_str()));
    EXPECT_EQ(GetLastError(), static_cast<uint32_t>(EEXIST));
    EXPECT_EQ(folder.Read("b"), "second");
    EXPECT_TRUE(MoveFileA(a.c_str(), folder.Program("A").c_str())) << "only the case changes";
    EXPECT_EQ(folder.Read("A"), "first");
    EXPECT_EQ(RenamePath(a.c_str(), folder.Program("c").c_str()), 0);
    EXPECT_EQ(folder.Read("c"), "first");

    chmod(folder.Real("b").c_str(), 0444);
    EXPECT_FALSE(DeleteFileA(b.c_str()));
    EXPECT_EQ(GetFileAttributesA(b.c_str()), FILE_ATTRIBUTE_READONLY);
    chmod(folder.Real("b").c_str(), 0644);
    EXPECT_EQ(RemovePath(b.c_str()), 0);
    EXPECT_EQ(RemovePath(b.c_str()), -1);
    EXPECT_EQ(errno, ENOENT);
    EXPECT_FALSE(DeleteFileA(folder.Program(".").c_str()));

    // Memory files are a volume of their own.
    const std::string elsewhere = "/dev/shm/vertiscape-test-" + std::to_string(getpid());
    const std::string target = "C:\\dev\\shm\\vertiscape-test-" + std::to_string(getpid());
    EXPECT_TRUE(MoveFileA(folder.Program("c").c_str(), target.c_str()));
    EXPECT_EQ(folder.Read("c"), "(none)");
    EXPECT_EQ(std::filesystem::file_size(elsewhere), 5u);
    folder.Write("c", "third");
    EXPECT_FALSE(MoveFileA(folder.Program("c").c_str(), target.c_str()));
    EXPECT_EQ(folder.Read("c"), "third");
    std::filesystem::create_directory(folder.Real("inner"));
    for (const char* unmovable : {"missing", "inner"})
        EXPECT_FALSE(MoveFileA(folder.Program(unmovable).c_str(), target.c_str())) << unmovable;
    EXPECT_TRUE(std::filesystem::remove(elsewhere)) << "what stood there is untouched";
}

TEST(Files, AreListedByNameWithoutRegardToCase)
{
    const TemporaryFolder folder;
    for (const char* name : {"b.zvp", "A.zvp", "c.txt", ".hidden.zvp", "B2.zvp"})
        folder.Write(name, "1234");
    std::filesystem::create_directory(folder.Real("Sub.zvp"));
    std::filesystem::create_symlink("nowhere", folder.Real("broken.zvp"));
    folder.Write(std::string(255, 'x').replace(0, 60, 60, '\xFF') + "", ""); // its name would need 495 characters

    const auto list = [&](const char* pattern) {
        std::string names;
        FoundFile found;
        if (const FindHandle search = FindFirstFileA(folder.Program(pattern).c_str(), &found)) {
            do
                names += found.name + std::string(found.attributes & FILE_ATTRIBUTE_DIRECTORY ? "\\ " : " ");
            while (FindNextFileA(search, &found));
            EXPECT_TRUE(FindClose(search));
        }
        return names;
    };
    EXPECT_EQ(list("*.*"), ".\\ ..\\ .hidden.zvp A.zvp b.zvp B2.zvp c.txt Sub.zvp\\ ");
    EXPECT_EQ(list("b*.ZVP"), "b.zvp B2.zvp ");
    EXPECT_EQ(list("a.zvp"), "A.zvp ");
    EXPECT_EQ(list("none"), "");
    EXPECT_EQ(list("none\\*.*"), "");

    FoundFile found;
    FileTime created;
    FindClose(FindFirstFileA(folder.Program("b.zvp").c_str(), &found));
    EXPECT_EQ(found.sizeLow, 4u);
    const FileHandle file = CreateFileA(folder.Program("b.zvp").c_str(), 0, FILE_SHARE_READ, OPEN_EXISTING, 0);
    EXPECT_TRUE(GetFileTime(file, &created, nullptr, nullptr));
    CloseHandle(file);
    EXPECT_EQ(created.high, found.created.high);
    EXPECT_EQ(created.low, found.created.low);
    const uint64_t seconds = (uint64_t(created.high) << 32 | created.low) / 10000000 - 11644473600;
    EXPECT_NEAR(static_cast<double>(seconds), static_cast<double>(time(nullptr)), 60);
}
