/*
 * Feeds broken resource files to the functions that load strings, icons, accelerators, menus and
 * dialogs, to see that they neither crash nor read past the end. One test damages a real module at
 * random and uses whatever still loads, the other builds small modules whose single resource is
 * cut short or nested very deeply. They load as data files, so no code in them is run.
 */
#include "Platform/Gdi/Gdi.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Kernel/Modules/ResourceTable.h"
#include "Platform/User/Dialogs/Dialogs.h"
#include "Platform/User/Menus/Menus.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"
#include "Tests/Platform/User/Windows/WindowFixture.h"

#include <fstream>
#include <random>
#include <sstream>

namespace {

class DamagedResources : public WindowFixture {
protected:
    // As the program uses each kind.
    static void UseAll(ModuleHandle module)
    {
        // The procedures return true even if a resource could not be loaded, since false would end
        // the enumeration and leave the rest untried.
        const auto each = [&](int type, ResourceNameProcedure use) { EnumResourceNamesA(module, type, use, 0); };
        each(RT_STRING, [](ModuleHandle owner, NameOrNumber, NameOrNumber name, LPARAM) {
            char text[50];
            LoadStringA(owner, static_cast<uint32_t>(name.Number()), text, sizeof text);
            return true;
        });
        each(RT_ICON, [](ModuleHandle owner, NameOrNumber, NameOrNumber name, LPARAM) {
            LoadIconA(owner, name);
            return true;
        });
        each(RT_ACCELERATOR, [](ModuleHandle owner, NameOrNumber, NameOrNumber name, LPARAM) {
            LoadAcceleratorsA(owner, name);
            return true;
        });
        each(RT_MENU, [](ModuleHandle owner, NameOrNumber, NameOrNumber name, LPARAM) {
            DestroyMenu(LoadMenuA(owner, name));
            return true;
        });
        each(RT_DIALOG, [](ModuleHandle owner, NameOrNumber type, NameOrNumber name, LPARAM) {
            const void* data = LockResource(LoadResource(owner, FindResourceA(owner, name, type)));
            DestroyWindow(CreateDialogIndirectParamA(data, nullptr, nullptr, 0));
            return true;
        });
    }
};

} // namespace

TEST_F(DamagedResources, AreRefusedOrReadAsFarAsTheyGo)
{
    const TemporaryFolder folder;
    char path[512];
    const ModuleHandle own = LoadLibraryA("TestProgram.dll");
    ASSERT_NE(GetModuleFileNameA(own, path, sizeof path), 0u);
    // The undamaged module goes first, so a failure here does not come from the damage.
    UseAll(own);
    FreeLibrary(own);
    std::ostringstream file;
    file << std::ifstream(RealPath(path)).rdbuf();
    const std::string whole = file.str();

    // A fixed seed gives the same 400 files in each run, so a failure can be repeated.
    std::mt19937 random(1);
    int32_t readable = 0;
    for (int32_t i = 0; i < 400; ++i) {
        std::string damaged = whole;
        // Makes 0 to 19 changes and spares the first 12 bytes. About half of them write 0xFF,
        // which makes lengths and offsets as large as they can be; the others write a random byte.
        for (uint32_t changes = random() % 20; changes > 0; --changes)
            damaged[12 + random() % (damaged.size() - 12)] = static_cast<char>(random() % 2 ? random() : 0xFF);
        // About one file in four is also cut, to a length from nothing up to one byte less than
        // before.
        if (random() % 4 == 0)
            damaged.resize(random() % damaged.size());
        folder.Write("damaged", damaged);
        if (const ModuleHandle module = LoadLibraryExA(folder.Program("damaged").c_str(), LOAD_LIBRARY_AS_DATAFILE)) {
            ++readable;
            UseAll(module);
            FreeLibrary(module);
        }
    }
    // Guards the test itself: if nearly all files were refused on loading, the loaders would
    // hardly have been tried.
    EXPECT_GT(readable, 50);
}

TEST_F(DamagedResources, EndWithTheirFile)
{
    // A dialog whose last text has no end, as the last resource of its module.
    const TemporaryFolder folder;
    std::string dialog(22, '\0');
    dialog[16] = 1; // control
    // Each submenu holds the next, 100000 deep in 500000 bytes, so a reader that calls itself for
    // each level without a limit would run out of stack. The length 5 is given because the text
    // would otherwise end at its first zero.
    const std::string menu = [] {
        std::string nested;
        for (int32_t i = 0; i < 100000; ++i)
            nested += std::string("\x10\0\0\0\0", 5); // a submenu without a text
        return nested;
    }();
    // Both kinds are asked for in each module although it holds just one, so a resource that does
    // not exist has to give null as well.
    for (const ResourceEntry& entry :
         {ResourceEntry{RT_DIALOG, 1, dialog}, ResourceEntry{RT_DIALOG, 1, ""}, ResourceEntry{RT_MENU, 1, menu}}) {
        folder.Write("short", ResourceTable::Pack({entry}));
        const ModuleHandle module = LoadLibraryExA(folder.Program("short").c_str(), LOAD_LIBRARY_AS_DATAFILE);
        ASSERT_TRUE(module);
        const void* data = LockResource(FindResourceA(module, 1, RT_DIALOG));
        EXPECT_EQ(CreateDialogIndirectParamA(data, nullptr, nullptr, 0), nullptr);
        EXPECT_EQ(LoadMenuA(module, 1), nullptr);
        FreeLibrary(module);
    }
}
