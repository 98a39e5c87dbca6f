#pragma once

#include "Platform/Kernel/Modules/Resources.h"

#include <gtest/gtest.h>
#include <map>
#include <set>

// ZVRes as it lies beside the program, and the headers that name what it must hold.
class ResourceFixture : public testing::Test {
protected:
    using Names = std::map<std::string, int>;

    ResourceFixture();
    ~ResourceFixture() override;

    bool Has(int type, int id) const { return FindResourceA(module, id, type) != nullptr; }
    std::vector<int> AllOf(int type) const;
    std::string Text(int group, int index) const;
    std::set<int> ToolsOf(int layout) const; // of a tool palette

    static std::string ReadSource(const std::string& path); // from the root of the sources
    static std::string ReadBesideProgram(const std::string& path);
    static Names MembersOf(const std::string& enumName); // of the headers in Resources/

    ModuleHandle module;
};
