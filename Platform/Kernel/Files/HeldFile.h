#pragma once

#include <string>
#include <sys/types.h>

// A new file that others shall not see before it is whole: a draft (FileDraft.h) or a copy (KeptCopy.h). A lock on it
// is held from its making to the end, so that everybody knows what programs that were killed have left.
class HeldFile {
public:
    // In a folder, on its way to the place with that real path. What was left there of others for it is cleared away.
    HeldFile(const std::string& folder, const std::string& target, mode_t permission);
    HeldFile(const HeldFile&) = delete;
    HeldFile& operator=(const HeldFile&) = delete;
    ~HeldFile(); // deletes it, unless it was moved

    int Failure() const { return failure; }          // the system's error when there is no such file
    const std::string& Path() const { return path; } // empty once it was moved
    int File() const { return file; }                // open for reading
    int MoveTo(const std::string& place);            // 0 or the system's error
    void Release();                                  // the lock: from here on it is anybody's file

    // For those who may want a file for themselves, or make it anew: the path of another one, which goes with this one
    // and takes its place once it is taken back.
    std::string Lend();
    void TakeBack();

private:
    bool IsHeldInTime() const;

    std::string path;
    int file = -1;
    int failure = 0;
};

// Deletes all that killed programs have left in a folder.
void ClearAwayLeftFiles(const std::string& folder);
// Part of a name that is made from a path, so that the next program finds it.
std::string MarkOf(const std::string& realPath);
