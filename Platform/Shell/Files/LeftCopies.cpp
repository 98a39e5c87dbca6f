/*
 * Moves the copies that an interrupted write left behind into the user's home and names their new
 * places in a single message. MoveToHome handles one copy; its empty answer keeps that copy out of
 * the list, and with an empty list no message appears.
 */
#include "Platform/Shell/Files/LeftCopies.h"

#include "Platform/Kernel/Files/Drafts.h"
#include "Platform/Kernel/Files/Files.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Kernel/LastError.h"
#include "Platform/Shell/Files/Folder.h"
#include "Platform/Shell/MessageDialog.h"
#include "Platform/Shell/ShellScript.h"

#include <cerrno>

// Its new path, or nothing when it has to stay.
static std::string MoveToHome(const LeftCopy& copy)
{
    const std::string home = TypedPath("", "~");
    std::string target = JoinPath(home, copy.nameOfFile);
    // A name already taken gets a number in front: "a.vsc", then "2 a.vsc", "3 a.vsc". Other
    // errors end the search, as a new name would not help.
    for (int number = 2; !MoveFileA(copy.path.c_str(), target.c_str()); ++number) {
        if (GetLastError() != EEXIST)
            return {};
        target = JoinPath(home, std::to_string(number) + ' ' + copy.nameOfFile);
    }
    return target;
}

void BringOutLeftCopies(WindowHandle owner)
{
    if (CurrentShellScript())
        return;
    std::string list;
    for (const LeftCopy& copy : LeftCopies())
        if (const std::string path = MoveToHome(copy); !path.empty())
            list += '\n' + ShownPath(path.c_str());
    if (!list.empty())
        ShowMessage(owner, "Vertiscape",
                    "The program ended while it was writing a file. What was in it before is here now:" + list,
                    IDI_EXCLAMATION);
}
