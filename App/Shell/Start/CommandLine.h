#pragma once

#include <string>
#include <vector>

// What the command line asks for.
struct StartupFileList {
    std::vector<std::string> paths;   // of files that exist
    std::vector<std::string> missing; // all else but "/p"
    bool print = false;
};

// Paths need no quotes: a blank ends a word only before a drive or a network path. "/p" or "-p" asks to print; what
// is no file is passed over, and a shortcut ends the list.
StartupFileList ParseCommandLine(std::string_view commandTail);
