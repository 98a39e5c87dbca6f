#pragma once

#include <cerrno>
#include <string>
#include <vector>

// A copy of a file that is being written in place, in one of the program's own folders. Should the program end
// meanwhile, it tells at the next opening of the file what was in it.
class KeptCopy {
public:
    explicit KeptCopy(const std::string& original); // a real path
    KeptCopy(const KeptCopy&) = delete;
    KeptCopy& operator=(const KeptCopy&) = delete;
    ~KeptCopy(); // it stays there

    int Failure() const { return failure; } // 0 when there is a copy
    int File() const { return file; }       // open for reading
    void Remove();

private:
    bool MakeIn(const std::string& folder, const std::string& original);

    std::string path;
    int file = -1;
    int failure = ENOENT; // without a folder
};

// Moves what programs that ended meanwhile have kept of the file to where its user finds it, and answers these places
// as people write them.
std::vector<std::string> BringOutKeptCopies(const char* path);

// The program's own folders, the lasting one first.
std::vector<std::string> OwnFolders();
// Writes all that the one holds over the other, which is on the disk then. 0 or the system's error.
int CopyContent(int from, int to);
// Names that are made from a path, so that the next program finds them.
std::string MarkOf(const std::string& realPath);
