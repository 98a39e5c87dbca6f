#pragma once

#include <string>
#include <vector>

// Folders of the user's own that hold this program's files, made when they are missing. Empty when there is none.
std::string UserConfigFolder(); // settings
std::string UserCacheFolder();  // what can be made again
// What running instances share: sections and sockets. Nobody else can enter it, and it is gone after the session.
std::string UserRuntimeFolder();
// Those of the last two that there are: for drafts where the file's own folder takes none, and for copies of the file.
std::vector<std::string> FoldersForCopies();
// A file there, of one display: who sits at it sees nothing of what opens on another.
std::string UserSessionFile(const std::string& name);

// Where the desktop looks for the user's own programs, file types and icons. It is shared with others, and need not
// exist.
std::string UserDataFolder();
