/*
 * Puts two copies of same-named files aside with KeepCopy and checks that BringOutLeftCopies
 * places them in the home folder beside the user's own file, with a single message.
 */
#include "Platform/Shell/Files/LeftCopies.h"

#include "Platform/Kernel/Files/Drafts.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"
#include "Tests/Platform/User/Windows/WindowFixture.h"

#include <filesystem>

static constexpr auto kPrivate = std::filesystem::perms::owner_read | std::filesystem::perms::owner_write;

class LeftCopiesTest : public WindowFixture {};

TEST_F(LeftCopiesTest, WhatWasKeptOfAFileComesBackAtTheNextStart)
{
    const TemporaryFolder home, others;
    setenv("HOME", home.Real("").c_str(), 1);
    for (const char* variable : {"XDG_CACHE_HOME", "XDG_RUNTIME_DIR"})
        setenv(variable, home.Real("cache").c_str(), 1);
    std::filesystem::create_directory(home.Real("cache"));
    home.Write("a.vsc", "mine");
    // The second pass overwrites the first file, so "first" can come back only from a copy with
    // its own content.
    for (const char* content : {"first", "second"}) {
        others.Write("a.vsc", content);
        std::filesystem::permissions(others.Real("a.vsc"), kPrivate);
        KeepCopy(others.Program("a.vsc")); // and the program ends
    }

    const WindowHandle owner = MakeMain();
    const int32_t beeps = screen.Beeps();
    screen.After(100).Key("Enter");
    BringOutLeftCopies(owner);
    // Nothing is left for this call, and no key is queued for another message.
    BringOutLeftCopies(owner);
    EXPECT_EQ(screen.Beeps(), beeps + 1) << "it is said once";
    // The name a.vsc is taken by "mine", so the copies are numbered from 2 in the order they were
    // kept.
    EXPECT_EQ(home.Read("a.vsc") + ' ' + home.Read("2 a.vsc") + ' ' + home.Read("3 a.vsc"), "mine first second");
    EXPECT_EQ(std::filesystem::status(home.Real("2 a.vsc")).permissions(), kPrivate);
}
