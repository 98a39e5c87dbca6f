/*
 * Checks the Windows-style file calls on real files: opening by disposition, moving and cutting,
 * sharing between openers, and searching by pattern. Files are prepared by their real path, opened
 * by the program's path, and read again through the folder to see what a call left behind.
 * GetLastError is compared with errno codes such as ENOENT as well as with ERROR_ALREADY_EXISTS,
 * and it is read straight after the call it belongs to.
 */
#include "Platform/Kernel/Files/FileDraft.h"
#include "Platform/Kernel/LastError.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"

#include <cerrno>
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>
#include <vector>

static bool CanOpen(const std::string& path, uint32_t access, uint32_t sharing, uint32_t disposition = OPEN_EXISTING)
{
    // CloseHandle turns down the handle of a failed open, so its result tells whether the file
    // opened. It has to leave the last error alone, since the disposition test reads that
    // afterwards.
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
        // Expected after a success too: 0 shows that the error of the row before is gone, and
        // ERROR_ALREADY_EXISTS comes with a file that did open.
        uint32_t error;
        const char* content; // afterwards
    } cases[] = {
        {"existing", "old", OPEN_EXISTING, true, 0, "text"},
        {"missing", "none", OPEN_EXISTING, false, ENOENT, "(none)"},
        {"new over an old one", "old", CREATE_NEW, false, EEXIST, "text"},
        {"new", "new1", CREATE_NEW, true, 0, ""},
        {"always, missing", "new2", OPEN_ALWAYS, true, 0, ""},
        {"always, there", "old", OPEN_ALWAYS, true, ERROR_ALREADY_EXISTS, "text"},
        {"emptied", "old", CREATE_ALWAYS, true, ERROR_ALREADY_EXISTS, ""},
        {"a folder", "folder", OPEN_EXISTING, false, EISDIR, "(none)"},
        {"a pipe", "pipe", OPEN_EXISTING, false, EINVAL, "(none)"},
        {"read-only", "locked", OPEN_EXISTING, false, EACCES, "text"},
        {"read-only, emptied", "locked", CREATE_ALWAYS, false, EACCES, "text"},
    };
    std::filesystem::create_directory(folder.Real("folder"));
    mkfifo(folder.Real("pipe").c_str(), 0600);
    folder.Write("locked", "text");
    // Done after the content is written, as the mode would stop that too. The read-only rows need
    // a user who is bound by permissions, which root is not.
    chmod(folder.Real("locked").c_str(), 0444);
    for (const auto& c : cases) {
        // Written anew for each row, because CREATE_ALWAYS empties it.
        folder.Write("old", "text");
        EXPECT_EQ(CanOpen(folder.Program(c.name), GENERIC_READ | GENERIC_WRITE, 0, c.disposition), c.opens) << c.what;
        EXPECT_EQ(GetLastError(), c.error) << c.what;
        EXPECT_EQ(folder.Read(c.name), c.content) << c.what;
    }
}

TEST(Files, AreReadWrittenCutAndMeasured)
{
    const TemporaryFolder folder;
    const FileHandle file = CreateFileA(folder.Program("a").c_str(), GENERIC_READ | GENERIC_WRITE, 0, CREATE_ALWAYS, 0);
    uint32_t count = 0;
    EXPECT_TRUE(WriteFile(file, "0123456789", 10, &count));
    // Four bytes before the end of ten is position 6. The read below asks for ten bytes, gets the
    // four that are left and still succeeds, so count has to be looked at.
    EXPECT_EQ(SetFilePointer(file, -4, FILE_END), 6u);
    char bytes[10] = "";
    EXPECT_TRUE(ReadFile(file, bytes, 10, &count));
    EXPECT_EQ(std::string(bytes, count), "6789");
    EXPECT_EQ(SetFilePointer(file, 3, FILE_BEGIN), 3u);
    // Cuts at the current position, which the line above set to 3.
    EXPECT_TRUE(SetEndOfFile(file));
    EXPECT_EQ(GetFileSize(file), 3u);
    // From the beginning, the distance counts as unsigned: 3000000000 is passed as -1294967296 and
    // comes back as 3000000000. In the same way -1 means 4294967295, which is refused.
    EXPECT_EQ(SetFilePointer(file, -1, FILE_BEGIN), kNoFilePosition) << "4 GB - 1 has no number";
    EXPECT_EQ(SetFilePointer(file, static_cast<int32_t>(3000000000u), FILE_BEGIN), 3000000000u);
    EXPECT_TRUE(CloseHandle(file));
    EXPECT_FALSE(CloseHandle(nullptr));

    // More than 32 bits can tell, so the size is refused with EFBIG instead of being cut to its
    // low half.
    ASSERT_EQ(truncate(folder.Real("a").c_str(), 5000000000), 0);
    const FileHandle large = CreateFileA(folder.Program("a").c_str(), GENERIC_READ, 0, OPEN_EXISTING, 0);
    EXPECT_EQ(GetFileSize(large), kNoFilePosition);
    EXPECT_EQ(GetLastError(), static_cast<uint32_t>(EFBIG));
    CloseHandle(large);
}

TEST(Files, InUseAreKeptFromOthers)
{
    const TemporaryFolder folder;
    const std::string path = folder.Program("a");
    folder.Write("a", "text");
    const FileHandle alone = CreateFileA(path.c_str(), GENERIC_READ, 0, OPEN_EXISTING, 0);
    EXPECT_FALSE(CanOpen(path, GENERIC_READ, FILE_SHARE_READ));
    // The refusal has to come before CREATE_ALWAYS empties the file; the text is checked once the
    // handle is closed.
    EXPECT_FALSE(CanOpen(path, GENERIC_WRITE, FILE_SHARE_READ, CREATE_ALWAYS));
    EXPECT_TRUE(CanOpen(path, 0, FILE_SHARE_READ)) << "only asks about it";
    EXPECT_EQ(FileDraft(path).Failure(), EBUSY);
    CloseHandle(alone);
    EXPECT_EQ(folder.Read("a"), "text");

    const auto stream = NewFileInputStream(path.c_str(), kTextStream);
    EXPECT_TRUE(CanOpen(path, GENERIC_READ, FILE_SHARE_READ));
    // Sharing is checked both ways: the stream lets others read, but this opener would not put up
    // with the stream.
    EXPECT_FALSE(CanOpen(path, GENERIC_READ, 0));
}

TEST(Files, AreListedByNameWithoutRegardToCase)
{
    const TemporaryFolder folder;
    for (const char* name : {"b.zvp", "A.zvp", "c.txt", ".hidden.zvp", "B2.zvp"})
        folder.Write(name, "1234");
    std::filesystem::create_directory(folder.Real("Sub.zvp"));
    // Leads nowhere and is expected to be missing from the lists below.
    std::filesystem::create_symlink("nowhere", folder.Real("broken.zvp"));
    folder.Write(std::string(255, '\xFF'), ""); // the program writes five characters for each

    std::string longName;
    // Makes 255 * 5 = 1275 characters, which found.name has to hold. The literal is split because
    // the hex escape would otherwise take in the digits after it.
    for (int i = 0; i < 255; ++i)
        longName += "\xA4"
                    "DCFF";
    const auto list = [&](const char* pattern) {
        std::string names;
        FoundFile found;
        // A search without a match gives no handle, so the result stays empty and there is nothing
        // to close.
        if (const FindHandle search = FindFirstFileA(folder.Program(pattern).c_str(), &found)) {
            do
                names += found.name + std::string(found.attributes & FILE_ATTRIBUTE_DIRECTORY ? "\\ " : " ");
            while (FindNextFileA(search, &found));
            EXPECT_TRUE(FindClose(search));
        }
        return names;
    };
    // Sorted without regard to case: b.zvp comes before B2.zvp because the dot is less than 2.
    // Names with a leading dot are listed as well.
    EXPECT_EQ(list("*.*"), ".\\ ..\\ .hidden.zvp A.zvp b.zvp B2.zvp c.txt Sub.zvp\\ " + longName + ' ');
    EXPECT_EQ(list("b*.ZVP"), "b.zvp B2.zvp ");
    EXPECT_EQ(list("A.zvp"), "A.zvp ");
    // Without a wildcard the name must match exactly, unlike the pattern b*.ZVP above.
    EXPECT_EQ(list("a.zvp"), "");
    EXPECT_EQ(list("none"), "");
    EXPECT_EQ(list("none\\*.*"), "");

    FoundFile found;
    FileTime created;
    // The search can be closed at once, as found is already filled in.
    FindClose(FindFirstFileA(folder.Program("b.zvp").c_str(), &found));
    EXPECT_EQ(found.sizeLow, 4u);
    const FileHandle file = CreateFileA(folder.Program("b.zvp").c_str(), 0, FILE_SHARE_READ, OPEN_EXISTING, 0);
    EXPECT_TRUE(GetFileTime(file, &created, nullptr, nullptr));
    CloseHandle(file);
    EXPECT_EQ(created.high, found.created.high);
    EXPECT_EQ(created.low, found.created.low);
    // File times count steps of 100 ns from 1601. Dividing by 10000000 gives seconds, and
    // 11644473600 of them lie before 1970. The high half is widened first, or the shift by 32
    // would not fit its type.
    const uint64_t seconds = (uint64_t(created.high) << 32 | created.low) / 10000000 - 11644473600;
    EXPECT_NEAR(static_cast<double>(seconds), static_cast<double>(time(nullptr)), 60);
}
