#pragma once

#include <string>
#include <vector>

// How a file is replaced without a risk. All paths are the program's (Paths.h); the target is the file behind all
// links.

// A new, empty file for what the target is to hold, with its permissions. It lies beside it, over an older one of that
// name, or where the folder takes no new file, in one of the program's own. Empty when it can't be made, with the last
// error.
std::string MakeDraft(const std::string& target, const std::string& name);
// The draft, which is closed by now, takes its target's place; false, with the last error, leaves both as they are. A
// target that is read-only or open is refused. Where it can't be replaced in one step, it is written in place.
bool ReplaceByDraft(const std::string& draft, const std::string& target);

// A copy of the file, with its permissions, in one of the program's own folders, for as long as the file itself is
// being written. Empty when there is no room for it.
std::string KeepCopy(const std::string& path);
// Those of programs that ended meanwhile.
struct LeftCopy {
    std::string path, nameOfFile;
};
std::vector<LeftCopy> LeftCopies();
// A name that no file has: one that an earlier crash has left may be all that there is of somebody's work.
std::string FreeBackupPath(const std::string& path);
// The newest that is there; empty when there is none.
std::string LastBackupPath(const std::string& path);
