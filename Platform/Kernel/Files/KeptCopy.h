#pragma once

#include "Platform/Kernel/Files/HeldFile.h"

#include <cerrno>
#include <memory>
#include <string>
#include <vector>

// A copy of a file that is being written in place, in one of the program's own folders. Should the program end
// meanwhile, it tells at the next opening of the file what was in it.
class KeptCopy {
public:
    explicit KeptCopy(const std::string& original); // a real path; at the end the copy stays

    int Failure() const { return failure; }   // 0 when there is a copy
    int File() const { return copy->File(); } // open for reading
    void Remove() const;

private:
    bool MakeIn(const std::string& folder, const std::string& original);

    std::string path;
    std::unique_ptr<HeldFile> copy;
    int failure = ENOENT; // without a folder
};

// Moves what programs that ended meanwhile have kept of the file to where its user finds it, and answers these places
// as people write them.
std::vector<std::string> BringOutKeptCopies(const char* path);
