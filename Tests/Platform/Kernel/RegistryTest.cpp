/*
 * Checks the registry, which is kept in a text file with a section for each key and its value
 * after "@=". The fixture gives each test a file in a folder of its own, and Set and Get open and
 * close their key at each call. The tests then look at both sides: what the calls return and what
 * became of the file, also when it holds foreign lines, cannot be written, or is shared by several
 * processes.
 */
#include "Platform/Kernel/Registry.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"

#include <cerrno>
#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

class Registry : public testing::Test {
protected:
    // The folder is a member, so it exists before this body runs and is removed after the
    // destructor's body has let go of the file.
    Registry() { SetRegistryFile(folder.Real("registry").c_str()); }
    ~Registry() override { SetRegistryFile(nullptr); }

    static int32_t Set(const std::string& name, const std::string& value)
    {
        RegistryKey key = nullptr;
        if (const int32_t error = RegCreateKeyExA(HKEY_CLASSES_ROOT, name.c_str(), &key))
            return error;
        // The size counts the terminating zero, which Get takes off again.
        const int32_t error =
            RegSetValueExA(key, nullptr, REG_SZ, value.c_str(), static_cast<uint32_t>(value.size()) + 1);
        RegCloseKey(key);
        return error;
    }

    // Tells a missing key from a key without a value, which a parent such as shell is.
    static std::string Get(const std::string& name)
    {
        RegistryKey key = nullptr;
        if (RegOpenKeyExA(HKEY_CLASSES_ROOT, name.c_str(), &key) != 0)
            return "(no key)";
        char value[512];
        uint32_t size = sizeof value;
        const int32_t error = RegQueryValueExA(key, nullptr, nullptr, value, &size);
        RegCloseKey(key);
        return error ? "(no value)" : std::string(value, size - 1);
    }

    const TemporaryFolder folder;
};

TEST_F(Registry, KeepsDefaultValuesUnderNamesInAnyCase)
{
    const struct {
        // The last row holds the signs that mean something in the file. Its %41 must come back as
        // it is, not as the letter A.
        const char *name, *value;
    } cases[] = {
        {".vsc", "Zentu.Vertiscape"},
        {"Zentu.Vertiscape", "Zentu Vertiscape"},
        {"Zentu.Vertiscape\\shell\\open", ""},
        {"Zentu.Vertiscape\\shell\\open\\command", "C:\\opt\\a b=[\xE9]\\vertiscape %1"},
        {"Odd]=@%41\n", "@%41%%4\r\n"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Set(c.name, c.value), 0);
    // Read in a second loop, so that a later key which spoils an earlier one is noticed.
    for (const auto& c : cases)
        EXPECT_EQ(Get(c.name), c.value);
    EXPECT_EQ(Get("ZENTU.vertiscape\\SHELL\\"), "(no value)") << "a key above others";
    EXPECT_EQ(Get("none"), "(no key)");

    RegistryKey key = nullptr;
    ASSERT_EQ(RegOpenKeyExA(HKEY_CLASSES_ROOT, ".VSC", &key), 0);
    char small[5];
    uint32_t size = sizeof small;
    // The value has 16 characters and its end. A buffer that is too small is an error, but the
    // size needed is still reported.
    EXPECT_NE(RegQueryValueExA(key, nullptr, nullptr, small, &size), 0);
    EXPECT_EQ(size, 17u);
    RegCloseKey(key);

    // Takes the keys below with it, so the second attempt finds nothing.
    EXPECT_EQ(RegDeleteKeyA(HKEY_CLASSES_ROOT, "zentu.vertiscape"), 0);
    EXPECT_NE(RegDeleteKeyA(HKEY_CLASSES_ROOT, "zentu.vertiscape"), 0);
    EXPECT_EQ(Get("Zentu.Vertiscape\\shell\\open\\command"), "(no key)");
    EXPECT_EQ(Get(".vsc"), "Zentu.Vertiscape");
}

TEST_F(Registry, LeavesWhatItDoesNotChange)
{
    const std::string others = "; by hand\n[\u4E2D]\n@=\u6587\nstrange line\n";
    folder.Write("registry", others);
    EXPECT_EQ(Set("a", "1"), 0);
    const std::string content = folder.Read("registry");
    // Looked for piece by piece, because the place of the new section is left open. The foreign
    // section has to stay in one piece with its lines.
    for (const char* line : {"; by hand\n", "[\u4E2D]\n@=\u6587\nstrange line\n", "[a]\n@=1\n"})
        EXPECT_NE(content.find(line), std::string::npos) << content;
}

TEST_F(Registry, IsNotReplacedWhenItCannotBeReadOrWritten)
{
    // Taking the unreadable file for an empty one would lose its content at the next write, so Set
    // has to fail.
    std::filesystem::create_directory(folder.Real("registry")); // reading it fails
    EXPECT_NE(Set("a", "1"), 0);
    std::filesystem::remove(folder.Real("registry"));
    EXPECT_EQ(Set("a", "1"), 0);
    // Stands in the way of the new file that is written first, and the old content must survive
    // that.
    std::filesystem::create_directory(folder.Real("registry.new"));
    EXPECT_NE(Set("a", "2"), 0);
    EXPECT_EQ(Get("a"), "1");
}

TEST_F(Registry, LosesNothingWhenInstancesWriteAtOnce)
{
    constexpr int kInstances = 4, kKeys = 25;
    for (int instance = 0; instance < kInstances; ++instance)
        if (fork() == 0) {
            int failures = 0;
            for (int i = 0; i < kKeys; ++i)
                failures += Set(std::to_string(instance) + '-' + std::to_string(i), "x") != 0;
            // Leaves without running destructors, or the first child to finish would remove the
            // folder under the others. The failures, 25 at most, fit in the exit status.
            _exit(failures);
        }
    // Ends when wait finds no more children. A status of 0 means a normal exit without failures.
    for (int status; wait(&status) > 0;)
        EXPECT_EQ(status, 0);
    // The remainder is the instance and the quotient its key: 99 gives "3-24", the last of 100.
    for (int i = 0; i < kInstances * kKeys; ++i)
        EXPECT_EQ(Get(std::to_string(i % kInstances) + '-' + std::to_string(i / kInstances)), "x");
}

TEST_F(Registry, WritesGatheredChangesTogether)
{
    {
        // While this lives, changes can be read back but are not in the file. The end of the block
        // writes them, so the checks after it depend on the braces.
        const RegistryChanges together;
        EXPECT_EQ(Set(".vsc", "Zentu.Vertiscape"), 0);
        EXPECT_EQ(Set(".zvp", "Vertiscape.PlugIn"), 0);
        EXPECT_EQ(Get(".vsc"), "Zentu.Vertiscape");
        EXPECT_FALSE(std::filesystem::exists(folder.Real("registry")));
    }
    EXPECT_TRUE(std::filesystem::exists(folder.Real("registry")));
    EXPECT_EQ(Get(".zvp"), "Vertiscape.PlugIn");
}

TEST_F(Registry, KnowsWhoOpensPages)
{
    // Copied, since setenv may do away with the string that getenv points to.
    const std::string before = std::getenv("PATH");
    folder.Write("xdg-open", "");
    chmod(folder.Real("xdg-open").c_str(), 0755);
    setenv("PATH", folder.Real("").c_str(), 1);
    // The lookup takes two steps: the value of .htm names a type, and the command stands below
    // that type. Neither was set here; both come from the xdg-open found in PATH.
    const std::string type = Get(".htm");
    EXPECT_EQ(Get(type + "\\shell\\open\\command"), folder.Program("xdg-open") + " %1");
    setenv("PATH", "", 1);
    EXPECT_EQ(Get(".htm"), "(no key)");
    // A stored value counts even when no xdg-open is found.
    Set(".htm", "Mine");
    EXPECT_EQ(Get(".htm"), "Mine");
    setenv("PATH", before.c_str(), 1);
}
