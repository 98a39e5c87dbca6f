#pragma once

#include "App/Shell/Start/CommandLine.h"
#include "Platform/Kernel/Files/Files.h"
#include "Platform/Kernel/Parameters.h"

// There is one instance of the program: a second one gives its files to the first and ends.

inline constexpr char kFrameClassName[] = "ZentuVertiscapeClass";
inline constexpr char kHandOverSection[] = "VertiscapeSpecial.ipc"; // paths, each ended by a NUL, and one more NUL

// To the main frame. wParam: 0 when the files are in the shared section, or the address of the receiver's own
// StartupFileList. lParam: their number. The answer is 0, or kAskAgain while the program may be about to end.
enum AppMessage : uint32_t { kMsgOpenFiles = 2028, kMsgPrintFiles = 2029 };
constexpr intptr_t kAskAgain = 1;

inline AppMessage MessageFor(const StartupFileList& files)
{
    return files.print ? kMsgPrintFiles : kMsgOpenFiles;
}

// Of several starts that come together, one becomes the program: it keeps its turn until its frame can be found.
class StartTurn {
public:
    StartTurn() = default;
    StartTurn(const StartTurn&) = delete;
    StartTurn& operator=(const StartTurn&) = delete;
    ~StartTurn() { End(); }

    void Await();
    void End();

private:
    KernelHandle mutex = nullptr;
};

// False when there is none, or none any more, and this start has the turn to become it.
bool HandOverToRunningInstance(const StartupFileList& files, StartTurn& turn);

// The files that such a message names.
std::vector<std::string> HandedOverPaths(WPARAM list, const StartupFileList& ownFiles);
