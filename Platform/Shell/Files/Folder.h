#pragma once

#include "Platform/Shell/Files/FileTypes.h"

#include <cstdint>

// A folder as the dialogs show it. Paths and names are the program's.
struct FolderEntry {
    std::string name;
    bool isFolder = false;
    std::string size, time; // of files; for people
};

// Folders first, each kind sorted by name; hidden ones are left out, files also when they don't fit. False, and
// nothing in it, when the folder cannot be read.
bool ReadFolder(const std::string& folder, const FileType* type, std::vector<FolderEntry>& entries);

std::string JoinPath(const std::string& folder, const std::string& name);
std::string FolderOf(const std::string& path); // of the root the root itself
bool IsFolder(const std::string& path);
bool IsFile(const std::string& path);

// What a user types: a name in the folder, "sub/name", "/home/ann/name" or "~/name".
std::string TypedPath(const std::string& folder, const std::string& text);

// Where users keep things: home, its usual folders in the names that the desktop gave them, and the root.
struct UserPlace {
    std::string path, shown;
    enum Kind { kHome, kFolder, kDisk } kind = kFolder;
};
std::vector<UserPlace> UsualPlaces();
