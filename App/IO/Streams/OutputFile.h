#pragma once

#include "App/IO/Streams/FileSpec.h"

#include <functional>
#include <string>

// The place of a file that is being written. What was there before is kept under another name until the new file is
// whole and on the disk; unless that is committed, it goes and the old one is back at the end.
//
// The new file has the old one's permissions, and a link to the old one leads to it. Where the folder takes no new
// file, the old one itself is written, and a copy of it is kept in a folder of the program. A file that is read-only or
// can't be kept is not overwritten.
class OutputFile {
public:
    explicit OutputFile(const FileSpec& file);
    OutputFile(const OutputFile&) = delete;
    OutputFile& operator=(const OutputFile&) = delete;
    ~OutputFile();

    bool IsWritable() const { return isClaimed; } // an empty file is there then; otherwise nothing was touched
    bool Commit();                                // once its streams are closed

private:
    bool MakeEmptyFile();
    bool SetOldFileAside();
    bool CopyOldFile();

    const FileSpec file;
    const std::string path; // behind all links
    std::string backupPath; // empty when there was no file
    bool isClaimed = false;
};

// `write` answers a FailureCode, and so does this. The file is whole or as it was by then, so that nothing is at risk
// while the user reads about a failure.
constexpr int kFailNotWritable = -1; // nothing was touched
int WriteWholeFile(const FileSpec& file, const std::function<int()>& write);
