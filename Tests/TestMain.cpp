#include <algorithm>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>
#include <string>
#include <string_view>
#include <unistd.h>
#include <utility>
#include <vector>

// The tests of everybody run as those of a new user of a new machine: without files or settings, without a desktop,
// and with no fonts but those that Tools/install-packages brings.
class NewUser {
public:
    NewUser()
    {
        ForgetDesktop();
        mkdtemp(home.data());
        const std::pair<const char*, std::string> variables[] = {
            {"HOME", home},
            {"XDG_RUNTIME_DIR", home},
            {"LANG", "C.UTF-8"},
            {"TZ", "UTC"},
            {"FONTCONFIG_FILE", SOURCE_FOLDER "/Tests/Fonts.conf"},
        };
        for (const auto& [name, value] : variables)
            setenv(name, value.c_str(), 1);
    }

    ~NewUser()
    {
        std::error_code error;
        std::filesystem::remove_all(home, error);
    }

private:
    static void ForgetDesktop()
    {
        const char* const beginnings[] = {"DBUS_",           "DISPLAY",  "LANG",       "LC_", "SDL_",
                                          "SESSION_MANAGER", "WAYLAND_", "XMODIFIERS", "XDG_"};
        std::vector<std::string> names;
        for (char** variable = environ; *variable; ++variable) {
            const std::string_view text = *variable;
            if (std::ranges::any_of(beginnings, [&](const char* beginning) { return text.starts_with(beginning); }))
                names.emplace_back(text.substr(0, text.find('=')));
        }
        for (const std::string& name : names)
            unsetenv(name.c_str());
    }

    std::string home = "/tmp/vertiscape-user-XXXXXX";
};

// What fails fatally in a helper ends its whole test, which could not go on, and no other.
class TestEnder : public testing::EmptyTestEventListener {
    void OnTestPartResult(const testing::TestPartResult& result) override
    {
        if (result.fatally_failed())
            throw testing::AssertionException(result);
    }
};

// A test that crashes is named, as one that fails is.
[[maybe_unused]] static void NameCrash(int signal)
{
    if (const testing::TestInfo* const test = testing::UnitTest::GetInstance()->current_test_info())
        std::fprintf(stderr, "[ CRASHED  ] %s.%s\n", test->test_suite_name(), test->name());
    std::signal(signal, SIG_DFL);
    std::raise(signal);
}

// The names of the tests that stand in the source file, as a filter.
static std::string TestsOf(std::string_view source)
{
    const testing::UnitTest& all = *testing::UnitTest::GetInstance();
    std::string names;
    for (int i = 0; i < all.total_test_suite_count(); ++i) {
        const testing::TestSuite& suite = *all.GetTestSuite(i);
        for (int j = 0; j < suite.total_test_count(); ++j) {
            const testing::TestInfo& test = *suite.GetTestInfo(j);
            if (std::string_view(test.file()).ends_with(source))
                names += std::string(suite.name()) + '.' + test.name() + ':';
        }
    }
    return names;
}

// A module's tests are one program. Given the path of one of its sources it runs only the tests in that, so that the
// files run side by side, each in a process of its own.
int main(int count, char** arguments)
{
    const NewUser user;
    testing::InitGoogleTest(&count, arguments);
    testing::UnitTest::GetInstance()->listeners().Append(new TestEnder);
#ifndef __SANITIZE_ADDRESS__ // which tells more
    std::signal(SIGSEGV, NameCrash);
    std::signal(SIGABRT, NameCrash);
#endif
    if (count > 1) {
        const std::string names = TestsOf(arguments[1]);
        if (names.empty()) {
            std::fprintf(stderr, "No test stands in %s.\n", arguments[1]);
            return 2;
        }
        GTEST_FLAG_SET(filter, names);
    }
    return RUN_ALL_TESTS();
}
