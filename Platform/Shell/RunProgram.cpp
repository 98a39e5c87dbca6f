#include "Platform/Shell/RunProgram.h"

#include <csignal>
#include <fcntl.h>
#include <poll.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace std::chrono;

static pid_t Start(std::vector<std::string>& arguments, int output)
{
    std::vector<char*> pointers;
    for (std::string& argument : arguments)
        pointers.push_back(argument.data());
    pointers.push_back(nullptr);

    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_addopen(&files, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
    posix_spawn_file_actions_adddup2(&files, output, STDOUT_FILENO);
    posix_spawn_file_actions_addopen(&files, STDERR_FILENO, "/dev/null", O_WRONLY, 0);
    pid_t process = 0;
    const int error = posix_spawnp(&process, pointers[0], &files, nullptr, pointers.data(), environ);
    posix_spawn_file_actions_destroy(&files);
    return error ? 0 : process;
}

// False when the time was up before the program had closed its output.
static bool ReadAll(int from, steady_clock::time_point end, std::string& output)
{
    for (;;) {
        const auto left = duration_cast<milliseconds>(end - steady_clock::now()).count();
        pollfd source = {from, POLLIN, 0};
        if (left <= 0 || poll(&source, 1, static_cast<int>(left)) == 0)
            return false;
        char bytes[4096];
        const ssize_t size = read(from, bytes, sizeof bytes);
        if (size == 0)
            return true;
        if (size > 0)
            output.append(bytes, static_cast<size_t>(size));
    }
}

ProgramResult RunProgram(std::vector<std::string> arguments, milliseconds patience)
{
    ProgramResult result;
    arguments.insert(arguments.begin(), {"env", "LC_ALL=C"});
    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0)
        return result;
    const pid_t process = Start(arguments, ends[1]);
    close(ends[1]);
    if (process) {
        const bool isDone = ReadAll(ends[0], steady_clock::now() + patience, result.output);
        if (!isDone)
            kill(process, SIGKILL);
        int status = 0;
        result.succeeded =
            waitpid(process, &status, 0) == process && isDone && WIFEXITED(status) && WEXITSTATUS(status) == 0;
    }
    close(ends[0]);
    return result;
}
