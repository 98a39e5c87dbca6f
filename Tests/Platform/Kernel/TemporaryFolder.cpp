/*
 * Makes a folder with a unique name under /tmp, reads and writes files in it by their real paths,
 * and removes it with the object.
 */
#include "Tests/Platform/Kernel/TemporaryFolder.h"

#include "Platform/Kernel/Files/Paths.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>

TemporaryFolder::TemporaryFolder()
{
    // mkdtemp writes the final name over the X's, so this has to be an array of its own and not a
    // literal.
    char name[] = "/tmp/vertiscape-test-XXXXXX";
    path = mkdtemp(name);
}

TemporaryFolder::~TemporaryFolder()
{
    // With an error code remove_all reports a failure instead of throwing, which in a destructor
    // would end the tests.
    std::error_code error;
    std::filesystem::remove_all(path, error);
}

std::string TemporaryFolder::Program(const std::string& name) const
{
    return ProgramPath(path) + '\\' + name;
}

void TemporaryFolder::Write(const std::string& name, const std::string& content) const
{
    std::filesystem::remove(Real(name)); // a file system may take its time to empty one
    std::ofstream(Real(name), std::ios::binary) << content;
}

std::string TemporaryFolder::Read(const std::string& name) const
{
    if (!std::filesystem::is_regular_file(Real(name)))
        return "(none)";
    std::ifstream stream(Real(name), std::ios::binary);
    return {std::istreambuf_iterator<char>(stream), std::istreambuf_iterator<char>()};
}
