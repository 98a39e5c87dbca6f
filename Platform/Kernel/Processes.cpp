/*
 * Starts other programs and translates between their command lines and ours. WinExec splits a
 * command into program and arguments, turns drive paths into real ones and other text into UTF-8,
 * and passes the list to StartProgram. FindProgram looks a name up in PATH. CommandTail works the
 * other way and builds one command text from the arguments that this program was given.
 */
#include "Platform/Kernel/Processes.h"

#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Kernel/LastError.h"
#include "Platform/Kernel/Modules/Modules.h"
#include "Platform/Kernel/TextCode.h"

#include <cerrno>
#include <cstdlib>
#include <spawn.h>
#include <sstream>
#include <sys/stat.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <vector>

namespace {

bool IsProgram(const std::string& realPath)
{
    struct stat status;
    // Folders usually have the execute permission too, so the check for a regular file is needed.
    return stat(realPath.c_str(), &status) == 0 && S_ISREG(status.st_mode) && access(realPath.c_str(), X_OK) == 0;
}

bool HasFolder(std::string_view path)
{
    return path.find_first_of("\\/:") != std::string_view::npos;
}

// The program that a command begins with, in quotes or not, and how much of the command it is. A path that holds blanks
// may come without quotes: the longest one that is a program is meant.
std::string ProgramOf(const std::string& command, size_t& length)
{
    if (command.starts_with('"')) {
        // Without a closing quote the rest of the command is the program. For `"a b" c` the end is
        // 4, the length 5 and the program `a b`.
        const size_t end = std::min(command.find('"', 1), command.size());
        length = std::min(end + 1, command.size());
        return command.substr(1, end - 1);
    }
    // Tries the whole command and then cuts it at one blank after another from the right. `C:\My
    // Tools\a.exe x` is tried whole first, then as `C:\My Tools\a.exe`. A name without a folder is
    // not checked on disk; it only must hold no blank.
    length = command.size();
    do {
        const std::string program = command.substr(0, length);
        if (HasFolder(program) ? IsProgram(RealPath(program.c_str())) : program.find(' ') == std::string::npos)
            return program;
        length = command.rfind(' ', length - 1);
    } while (length != std::string::npos && length > 0);
    // Nothing matched, so the first word is taken; it is empty if the command begins with a blank.
    length = std::min(command.find(' '), command.size());
    return command.substr(0, length);
}

// Blanks part what is not in quotes.
std::vector<std::string> SplitArguments(std::string_view text)
{
    std::vector<std::string> arguments;
    // Quotes are dropped, but they do open an argument: `""` gives an empty one, and `a"b c"d`
    // gives the single argument `ab cd`.
    bool isQuoted = false, isInside = false;
    for (const char character : text) {
        if (character == ' ' && !isQuoted) {
            isInside = false;
            continue;
        }
        if (!isInside)
            arguments.emplace_back();
        isInside = true;
        if (character == '"')
            isQuoted = !isQuoted;
        else
            arguments.back() += character;
    }
    return arguments;
}

// Other programs know no drives.
std::string ForOtherPrograms(const std::string& argument)
{
    const bool isPath = argument.size() > 2 && argument[1] == ':' && argument[2] == '\\';
    const std::string real = isPath ? RealPath(argument.c_str()) : "";
    // If no real path comes back, the argument is passed on as text.
    return real.empty() ? ToUtf8(argument) : real;
}

} // namespace

uint32_t WinExec(const char* command, int32_t)
{
    constexpr uint32_t kNotFound = 2, kStarted = 33;
    size_t length = 0;
    const std::string program = ProgramOf(command, length);
    // A bare name stays as it is, for posix_spawnp to look up in PATH. A path that cannot be
    // translated becomes empty, which StartProgram refuses.
    std::vector<std::string> arguments = {HasFolder(program) ? RealPath(program.c_str()) : ToUtf8(program)};
    for (const std::string& argument : SplitArguments(std::string_view(command).substr(length)))
        arguments.push_back(ForOtherPrograms(argument));
    return StartProgram(std::move(arguments)) ? kStarted : kNotFound;
}

bool StartProgram(std::vector<std::string> arguments)
{
    if (arguments.empty() || arguments[0].empty())
        return false;
    // The pointers lead into the strings of `arguments`, which must stay unchanged until the spawn
    // is done. The null at the end is how the new program finds the end of the list.
    std::vector<char*> pointers;
    for (std::string& argument : arguments)
        pointers.push_back(argument.data());
    pointers.push_back(nullptr);

    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID); // it stays when our terminal closes
    pid_t process = 0;
    // The error comes back as the result, not in errno.
    const int error = posix_spawnp(&process, pointers[0], nullptr, &attributes, pointers.data(), environ);
    posix_spawnattr_destroy(&attributes);
    if (error) {
        SetLastError(error);
        return false;
    }
    // The process number is captured by value because this function returns long before the thread
    // ends.
    std::thread([process] { waitpid(process, nullptr, 0); }).detach(); // or it would stay in the list when it ends
    return true;
}

std::string FindProgram(const std::string& name)
{
    const char* const folders = std::getenv("PATH");
    // An unset PATH counts as an empty list. Folders that are not absolute are skipped, so the
    // result does not depend on the current folder.
    std::istringstream list(folders ? folders : "");
    for (std::string folder; std::getline(list, folder, ':');)
        if (folder.starts_with('/') && IsProgram(folder + '/' + name))
            return folder + '/' + name;
    return {};
}

static bool IsSwitch(const std::string& argument)
{
    struct stat status;
    const bool isFile = stat(argument.c_str(), &status) == 0 && S_ISREG(status.st_mode);
    // A slash counts only if it is the last one as well as the first: `/p` is a switch, `/home/a`
    // is not. A file that exists is never a switch, even if its name begins with a dash.
    return !isFile && (argument.starts_with('-') || argument.rfind('/') == 0);
}

// Only a drive ends what stands before it: all but the switches is given one, and they come first.
std::string CommandTail(int count, char** arguments)
{
    std::string tail;
    // Two passes, switches first, each keeping the given order: `a.txt /p` becomes `/p` and then
    // the path of a.txt.
    for (const bool takesSwitches : {true, false})
        for (int i = 1; i < count; ++i)
            if (IsSwitch(arguments[i]) == takesSwitches)
                tail +=
                    (tail.empty() ? "" : " ") + (takesSwitches ? FromUtf8(arguments[i]) : ProgramPath(arguments[i]));
    return tail;
}
