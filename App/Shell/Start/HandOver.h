#pragma once

#include "App/Shell/Start/CommandLine.h"
#include "Platform/Kernel/Parameters.h"

// There is one instance of the program: a second one gives its files to the first and ends.

inline constexpr char kFrameClassName[] = "ZentuVertiscapeClass";
inline constexpr char kHandOverSection[] = "VertiscapeSpecial.ipc"; // paths, each ended by a NUL, and one more NUL

// To the main frame. wParam: 0 when the files are in the shared section, or the address of the receiver's own
// StartupFileList. lParam: their number.
enum AppMessage : uint32_t { kMsgOpenFiles = 2028, kMsgPrintFiles = 2029 };

inline AppMessage MessageFor(const StartupFileList& files)
{
    return files.print ? kMsgPrintFiles : kMsgOpenFiles;
}

bool HandOverToRunningInstance(const StartupFileList& files); // false when there is none

// The file that such a message names; empty unless it names exactly one.
std::string HandedOverPath(WPARAM list, LPARAM count, const StartupFileList& ownFiles);
