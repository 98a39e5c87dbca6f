#pragma once

#include "App/Framework/Windows/FileBackup.h"
#include "App/IO/Streams/FileSpec.h"

// The place of a file that is being written. What was there before stays until the new file is whole and on the disk;
// unless it is committed, the new one goes and the old one is back at the end.
class OutputFile {
public:
    explicit OutputFile(const FileSpec& file);
    ~OutputFile();

    bool IsWritable() const { return isClaimed; } // an empty file is there then; otherwise nothing was touched
    bool Commit();                                // once its streams are closed

private:
    const std::string path;
    FileBackup backup;
    bool isClaimed = false;
};
