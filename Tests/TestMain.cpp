#include <gtest/gtest.h>
#include <string>
#include <string_view>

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
    testing::InitGoogleTest(&count, arguments);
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
