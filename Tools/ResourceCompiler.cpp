/*
 * Compiles one source wholly in memory, writes the result, and then writes a make rule from the
 * files the reader reports. A SourceError while compiling therefore leaves an earlier output
 * untouched.
 */
#include "Resources/Compiler/ResourceCompiler.h"

#include <cstdio>
#include <fstream>

// A rule for the build: what the output was made from.
static void WriteDependencies(const char* path, const char* output, const std::vector<std::string>& files)
{
    std::ofstream rule(path);
    const auto write = [&rule](const std::string& file) {
        for (const char character : file)
            rule << (character == ' ' ? "\\ " : std::string(1, character));
    };
    write(output);
    rule << ':';
    for (const std::string& file : files) {
        // The backslash continues the rule on the next line, one file to each.
        rule << " \\\n ";
        write(file);
    }
    rule << '\n';
}

// ResourceCompiler SOURCE OUTPUT DEPENDENCIES
int main(int count, char** arguments)
{
    if (count != 4) {
        std::fputs("usage: ResourceCompiler SOURCE OUTPUT DEPENDENCIES\n", stderr);
        return 2;
    }
    try {
        SourceReader source(arguments[1]);
        const std::string resources = CompileResources(source);
        std::ofstream output(arguments[2], std::ios::binary);
        output << resources;
        // A failed open or write leaves the stream failed, so this one check after flushing
        // catches both.
        if (!output.flush()) {
            std::fprintf(stderr, "%s: error: cannot be written\n", arguments[2]);
            return 1;
        }
        WriteDependencies(arguments[3], arguments[2], source.Files());
    } catch (const SourceError& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return 0;
}
