/*
 * Checks the way between the program's paths, which have a drive, backslashes and one byte for an
 * accented letter, and the system's, which have slashes and UTF-8. FindPath looks at the disk to
 * settle upper and lower case, while RealPath goes by the spelling it is given. The current folder
 * belongs to the whole process, so the test that changes it puts it back at its end.
 */
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Kernel/Files/Directory.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"

#include <filesystem>
#include <gtest/gtest.h>

TEST(Paths, NamesAreExactButForWhatTheProgramLooksFor)
{
    const TemporaryFolder folder;
    std::filesystem::create_directories(folder.Real("Work/Inner"));
    for (const char* name : {"Work/A.vsc", "Work/a.vsc", "Work/\u00C9t\u00E9.vsc", "Work/Inner/x"})
        folder.Write(name, "");
    const struct {
        const char *program, *real;
    } cases[] = {
        {"Work\\a.vsc", "Work/a.vsc"},
        {"Work\\A.vsc", "Work/A.vsc"},
        {"work\\a.VSC", "Work/A.vsc"},
        {"WORK\\\xE9T\xC9.vsc", "Work/\u00C9t\u00E9.vsc"},
        {"work\\new.vsc", "Work/new.vsc"},
        {"work/inner\\\\x", "Work/Inner/x"},
        {"work\\.\\inner\\..\\a.vsc", "Work/a.vsc"},
        {"none\\a.vsc", "none/a.vsc"},
    };
    // An exact name wins. Neither file is spelled a.VSC, and A.vsc is the one expected then. A
    // name that is not there keeps its spelling below the folder that was found, as new.vsc does
    // in Work.
    for (const auto& c : cases)
        EXPECT_EQ(FindPath(folder.Program(c.program).c_str()), folder.Real(c.real)) << c.program;
    EXPECT_EQ(RealPath(folder.Program("work\\A.vsc").c_str()), folder.Real("work/A.vsc"));
    std::filesystem::create_directory_symlink("Work/Inner", folder.Real("linked"));
    // The link leads to Work/Inner, so the folder above it is Work. Striking out "linked/.." as
    // text would give a.vsc in the wrong folder.
    EXPECT_EQ(ProgramPath(folder.Real("linked/../a.vsc")), folder.Program("Work\\a.vsc")) << "as the system opens it";
    EXPECT_EQ(ShownPath(folder.Program("Work\\\xC9t\xE9.vsc").c_str()), folder.Real("Work/\xC9t\xE9.vsc"));
}

TEST(Paths, StartAtTheRootADriveOrTheCurrentFolder)
{
    const std::string before = CurrentDirectory();
    SetCurrentDirectory("/usr/share");
    const struct {
        const char *path, *full, *real;
    } cases[] = {
        {"C:\\usr\\lib\\none.vsc", "C:\\usr\\lib\\none.vsc", "/usr/lib/none.vsc"},
        {"c:none.vsc", "C:\\usr\\share\\none.vsc", "/usr/share/none.vsc"},
        {"\\usr", "C:\\usr", "/usr"},
        {"..\\lib\\", "C:\\usr\\lib", "/usr/lib"},
        {"C:\\..\\..", "C:\\", "/"},
        {"D:\\a", "", ""},
        {"\\\\server\\a", "", ""},
        {"", "", ""},
    };
    for (const auto& c : cases) {
        char full[260] = "";
        // Another drive, a server and an empty path give length 0 and leave the buffer empty.
        EXPECT_EQ(GetFullPathNameA(c.path, sizeof full, full, nullptr), std::string(c.full).size()) << c.path;
        EXPECT_STREQ(full, c.full) << c.path;
        EXPECT_EQ(RealPath(c.path), c.real) << c.path;
    }
    char small[10], *name = nullptr;
    EXPECT_EQ(GetFullPathNameA("a", sizeof small, small, &name), 0u);
    char full[260];
    GetFullPathNameA("a.vsc", sizeof full, full, &name);
    EXPECT_STREQ(name, "a.vsc");
    // A colon would read as a drive, so it becomes the byte A4 and its code in four hex digits,
    // 003A.
    EXPECT_EQ(ProgramPath("x:y"), "C:\\usr\\share\\x\xA4"
                                  "003Ay");
    SetCurrentDirectory(before);
}
