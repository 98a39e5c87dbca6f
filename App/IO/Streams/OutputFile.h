#pragma once

#include "App/IO/Streams/FileSpec.h"

#include <string>

// The place of a file that is being written. What was there before is kept under another name until the new file is
// whole and on the disk; unless that is committed, it goes and the old one is back at the end.
//
// The new file has the old one's permissions, and a link to the old one leads to it. A file that is read-only or can't
// be set aside is not overwritten.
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

    const FileSpec file;
    const std::string path; // behind all links
    std::string backupPath; // empty when there was no file
    bool isClaimed = false;
};
