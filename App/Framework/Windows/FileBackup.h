#pragma once

#include <string>

// Keeps a file under another name while a new one is written in its place. Unless the new one is committed, the old
// one gets its name back at the end. Where there is no file, or it is read-only or can't be renamed, it does nothing.
// The new file has the old one's permissions, and a link to the old one leads to it.
class FileBackup {
public:
    explicit FileBackup(const char* path);
    FileBackup(const FileBackup&) = delete;
    FileBackup& operator=(const FileBackup&) = delete;
    ~FileBackup();

    bool IsMade() const { return !backupPath.empty(); }
    bool Commit(); // deletes the backup once the new file is on the disk; false when it does not get there

private:
    std::string path;
    std::string backupPath; // empty when there is no backup
};
