/*
 * Lets tests compare what the built module holds with what the source headers call it. The module
 * is loaded and freed with each fixture, and the lookups by number work on that handle. The enums
 * are read from the headers as text, which gives tests the names to loop over and report.
 */
#include "Tests/App/Shell/Resources/ResourceFixture.h"

#include "Platform/Kernel/Modules/ResourceRecords.h"

#include <filesystem>
#include <fstream>
#include <sstream>

static std::string ReadFile(const std::filesystem::path& path)
{
    std::ifstream stream(path, std::ios::binary);
    // A file that can't be opened is recorded as a failure, and the caller goes on with an empty
    // string.
    EXPECT_TRUE(stream) << path;
    return {std::istreambuf_iterator<char>(stream), {}};
}

ResourceFixture::ResourceFixture() : module(LoadLibraryA("ZVRes.dll"))
{
}

ResourceFixture::~ResourceFixture()
{
    FreeLibrary(module);
}

std::vector<int> ResourceFixture::AllOf(int type) const
{
    std::vector<int> ids;
    const auto add = [](ModuleHandle, NameOrNumber, NameOrNumber name, LPARAM list) {
        FromParam<std::vector<int>*>(list)->push_back(name.Number());
        return true;
    };
    EnumResourceNamesA(module, type, add, AsParam(&ids));
    return ids;
}

std::string ResourceFixture::Text(int group, int index) const
{
    char text[1024] = {};
    // Group 3 with index 7 is string 307, so an index must stay below 100.
    LoadStringA(module, group * 100 + index, text, sizeof text);
    return text;
}

std::set<int> ResourceFixture::ToolsOf(int layout) const
{
    const ResourceHandle resource = FindResourceA(module, layout, RT_RCDATA);
    RecordReader words(LockResource(resource), SizeofResource(module, resource));
    for (int measure = 0; measure < 4; ++measure)
        words.Word();
    std::set<int> tools;
    // After four leading words come pairs, a tool and a word that is skipped; tool 0 ends the
    // list.
    for (; const int tool = words.Word(); words.Word())
        tools.insert(tool);
    return tools;
}

std::string ResourceFixture::ReadSource(const std::string& path)
{
    // Appending an absolute path replaces the folder, so full paths work too.
    return ReadFile(std::filesystem::path(SOURCE_FOLDER) / path);
}

std::string ResourceFixture::ReadBesideProgram(const std::string& path)
{
    return ReadFile(std::filesystem::read_symlink("/proc/self/exe").parent_path() / path);
}

ResourceFixture::Names ResourceFixture::MembersOf(const std::string& enumName)
{
    std::istringstream lines(ReadSource("Resources/MenuCommandId.h") + ReadSource("Resources/ResourceIds.h") +
                             ReadSource("Resources/StringIds.h"));
    std::string line;
    // The line must match exactly; a different brace style or a base type would leave the enum
    // unfound and the result empty.
    while (std::getline(lines, line) && line != "enum " + enumName + " {") {
    }
    Names members;
    while (std::getline(lines, line) && line != "};") {
        std::string name, equals;
        // Takes lines such as "name = 12," where the number ends at the comma. Members without a
        // written number are left out.
        if (int value; std::istringstream(line) >> name >> equals >> value && equals == "=")
            members[name] = value;
    }
    EXPECT_FALSE(members.empty()) << enumName;
    return members;
}
