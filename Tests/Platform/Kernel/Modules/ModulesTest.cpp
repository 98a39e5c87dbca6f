/*
 * Checks how modules are loaded, searched for resources and refused when they are damaged.
 * TestPlugIn.zvp serves as the example: loaded as data it just gives its resources, loaded as code
 * it also sets the variable TEST_PLUG_IN, which betrays that something ran. The helpers turn
 * resources and their names into strings that are easy to compare. The damage test starts from the
 * bytes of the same plug-in and from a packed resource table.
 */
#include "Platform/Kernel/Modules/Modules.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Kernel/GlobalMemory.h"
#include "Platform/Kernel/Modules/ResourceTable.h"
#include "Platform/Kernel/Modules/Resources.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"

#include <cstddef>
#include <cstdlib>
#include <cstring>
#include <elf.h>
#include <fstream>
#include <gtest/gtest.h>
#include <iterator>
#include <random>

// A resource that was not found passes through LoadResource and LockResource as null and ends as
// "(none)", so callers hand over the result of FindResourceA unchecked.
static std::string Bytes(ModuleHandle module, ResourceHandle resource)
{
    const void* const bytes = LockResource(LoadResource(module, resource));
    return bytes ? std::string(static_cast<const char*>(bytes), SizeofResource(module, resource)) : "(none)";
}

static std::string TestPlugInPath()
{
    char path[300] = "";
    // Loaded as data, so that asking for the path runs no code of the plug-in.
    const ModuleHandle module = LoadLibraryExA("TestPlugIn.zvp", LOAD_LIBRARY_AS_DATAFILE);
    GetModuleFileNameA(module, path, sizeof path);
    FreeLibrary(module);
    return path;
}

static std::string WholeFile(const std::string& path)
{
    std::ifstream file(RealPath(path.c_str()), std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

// Numbers are followed by a space, names are not. The callback has no captures, so the string
// travels through the context parameter, and true asks for the next name.
static std::string Names(ModuleHandle module, NameOrNumber type)
{
    std::string names;
    EnumResourceNamesA(
        module, type,
        [](ModuleHandle, NameOrNumber, NameOrNumber name, LPARAM context) {
            FromParam<std::string*>(context)->append(name.Name() ? name.Name() : std::to_string(name.Number()) + ' ');
            return true;
        },
        AsParam(&names));
    return names;
}

TEST(Modules, ResourcesAreReadWithoutRunningAnyCode)
{
    // Cleared first, since loading the code in this process sets it for good.
    unsetenv("TEST_PLUG_IN");
    const ModuleHandle data = LoadLibraryExA("TestPlugIn.zvp", LOAD_LIBRARY_AS_DATAFILE);
    ASSERT_NE(data, nullptr);
    EXPECT_EQ(Names(data, "PiPL"), "16000 16001 ");
    // Types are found in any case: this one is listed as PiPL above.
    EXPECT_EQ(Bytes(data, FindResourceA(data, 16001, "PIPL")), "\x01\x02");
    EXPECT_EQ(Bytes(data, FindResourceA(data, 16002, "PiPL")), "(none)");
    EXPECT_EQ(GetProcAddress(data, "PlugInMain"), nullptr);
    EXPECT_TRUE(FreeLibrary(data));
    EXPECT_EQ(std::getenv("TEST_PLUG_IN"), nullptr);

    const ModuleHandle code = LoadLibraryA("TestPlugIn.zvp");
    ASSERT_NE(code, nullptr);
    EXPECT_STREQ(std::getenv("TEST_PLUG_IN"), "runs");
    const auto main = reinterpret_cast<int (*)(int)>(GetProcAddress(code, "PlugInMain"));
    ASSERT_NE(main, nullptr);
    // The plug-in adds 1 and the result of its setenv, which is 0 on success: 20 + 1 + 0.
    EXPECT_EQ(main(20), 21);
    EXPECT_EQ(GetProcAddress(code, "Other"), nullptr);
    char text[10];
    // Ten bytes hold nine characters and the end, so the longer text is cut.
    EXPECT_EQ(LoadStringA(code, 5, text, sizeof text), 9);
    EXPECT_STREQ(text, "What the ");
    // The number must not be cut to 16 bits, which would make it 5 again.
    EXPECT_EQ(LoadStringA(code, 5 + 65536, text, sizeof text), 0);
    EXPECT_TRUE(TestPlugInPath().ends_with("\\TestPlugIn.zvp"));
    EXPECT_TRUE(FreeLibrary(code));
}

TEST(Modules, APlugInHandsMemoryToItsHost)
{
    const ModuleHandle code = LoadLibraryA("TestPlugIn.zvp");
    const auto newBlock = reinterpret_cast<GlobalHandle (*)(size_t)>(GetProcAddress(code, "NewBlock"));
    ASSERT_NE(newBlock, nullptr);
    const GlobalHandle block = newBlock(40);
    FreeLibrary(code);
    // Asked after the plug-in is gone: the block belongs to the memory shared with the host, not
    // to the module that allocated it.
    EXPECT_EQ(GlobalSize(block), 40u);
    GlobalFree(block);
}

TEST(Modules, OnlyFilesWithCodeOrResourcesLoad)
{
    const TemporaryFolder folder;
    folder.Write("text.zvp", "Read me.");
    folder.Write("empty.zvp", "");
    // A genuine ELF header that is made to announce no sections. It looks like a module at first
    // sight but has neither code nor resources.
    std::string header = WholeFile(TestPlugInPath()).substr(0, sizeof(Elf64_Ehdr));
    std::memset(&header[offsetof(Elf64_Ehdr, e_shnum)], 0, sizeof(Elf64_Half));
    std::memset(&header[offsetof(Elf64_Ehdr, e_shoff)], 0, sizeof(Elf64_Off));
    folder.Write("bare.zvp", header);
    // A packed table without any code is a module too, even for LoadLibraryA. Its type 6 is what
    // RT_STRING looks for below.
    folder.Write("library.zvp", ResourceTable::Pack({{6, 1, "text"}}));
    EXPECT_EQ(LoadLibraryExA(folder.Program("text.zvp").c_str(), LOAD_LIBRARY_AS_DATAFILE), nullptr);
    EXPECT_EQ(LoadLibraryA(folder.Program("empty.zvp").c_str()), nullptr);
    EXPECT_EQ(LoadLibraryA(folder.Program("bare.zvp").c_str()), nullptr);
    EXPECT_EQ(LoadLibraryA(folder.Program(".").c_str()), nullptr);
    EXPECT_EQ(LoadLibraryA("libc.so.6"), nullptr) << "not beside the program";
    const ModuleHandle library = LoadLibraryA(folder.Program("LIBRARY.zvp").c_str());
    EXPECT_EQ(Bytes(library, FindResourceA(library, 1, RT_STRING)), "text");
    EXPECT_TRUE(FreeLibrary(library));
    // The handle is no longer valid, and that has to be noticed.
    EXPECT_FALSE(FreeLibrary(library));

    char path[8];
    // The path is cut to seven characters and the end.
    EXPECT_EQ(GetModuleFileNameA(nullptr, path, sizeof path), 7u);
    EXPECT_EQ(std::string(path).substr(0, 3), "C:\\");
    EXPECT_EQ(FindResourceA(nullptr, 1, RT_STRING), nullptr);
}

// Every byte that a resource claims to have is looked at.
static size_t CountBytes(ModuleHandle module)
{
    size_t sum = 0;
    for (const char* type : {"PiPL", "OTHER"})
        EnumResourceNamesA(
            module, type,
            [](ModuleHandle module, NameOrNumber type, NameOrNumber name, LPARAM context) {
                // Bytes copies as much as SizeofResource claims, so a size that reaches beyond the
                // file would be read here.
                for (const char byte : Bytes(module, FindResourceA(module, name, type)))
                    *FromParam<size_t*>(context) += static_cast<unsigned char>(byte);
                return true;
            },
            AsParam(&sum));
    return sum;
}

TEST(Modules, DamagedFilesAreRefusedOrReadWithinTheirBounds)
{
    const TemporaryFolder folder;
    const std::string plugIn = WholeFile(TestPlugInPath());
    const std::string table = ResourceTable::Pack({{"PIPL", 1, "first"}, {"PIPL", "TWO", "second"}, {"OTHER", 7, "x"}});
    const std::string path = folder.Program("a");
    std::mt19937 random(3);
    int loaded = 0, refused = 0;
    for (int i = 0; i < 4000; ++i) {
        std::string bytes = i % 2 ? plugIn : table;
        constexpr size_t kHeader = 64, kSectionHeaders = 2500;
        for (int changes = 1 + random() % 3; changes > 0; --changes) {
            // Half of the picks fall in the first 64 bytes, the others mostly near the end, where
            // the plug-in's section headers are looked for. With 5000 bytes, 10 changes byte 10
            // and 100 changes byte 4899. The remainder keeps the index inside a short table.
            const size_t at = random() % (random() % 2 ? kSectionHeaders : kHeader);
            bytes[at < kHeader ? at % bytes.size() : bytes.size() - 1 - at % bytes.size()] =
                static_cast<char>(random());
        }
        // One file in eight is also cut short, perhaps to nothing.
        if (random() % 8 == 0)
            bytes.resize(random() % bytes.size());
        folder.Write("a", bytes);
        if (const ModuleHandle module = LoadLibraryExA(path.c_str(), LOAD_LIBRARY_AS_DATAFILE)) {
            CountBytes(module);
            FreeLibrary(module);
            ++loaded;
        } else
            ++refused;
    }
    // Both outcomes must be frequent, or the loop would have tested one path alone.
    EXPECT_GT(loaded, 100);
    EXPECT_GT(refused, 100);
}
