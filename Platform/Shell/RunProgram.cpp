/*
 * Runs another program, collects its standard output and reports whether it ended with exit code
 * 0. RunProgram makes a pipe, Start launches the program with its output tied to it, and ReadAll
 * gathers the text until the program closes its end, time runs out or a stop is requested. Input
 * and error output go to /dev/null.
 */
#include "Platform/Shell/RunProgram.h"

#include <csignal>
#include <fcntl.h>
#include <poll.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace std::chrono;

// Returns 0 when the program could not be started. `pointers` refers into `arguments`, which must
// not change before the spawn.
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

// False when it had to stop before the program had closed its output.
static bool ReadAll(int from, steady_clock::time_point end, const std::stop_token& stop, std::string& output)
{
    constexpr int kPause = 50; // between looks at the clock and at `stop`, in milliseconds
    for (;;) {
        pollfd source = {from, POLLIN, 0};
        const int ready = poll(&source, 1, kPause);
        // Looked at in every round, so a program that writes without pause cannot outrun the
        // limit.
        if (stop.stop_requested() || steady_clock::now() >= end)
            return false;
        if (ready <= 0)
            continue;
        char bytes[4096];
        const ssize_t size = read(from, bytes, sizeof bytes);
        if (size == 0)
            return true;
        if (size > 0)
            output.append(bytes, static_cast<size_t>(size));
    }
}

ProgramResult RunProgram(std::vector<std::string> arguments, milliseconds patience, const std::stop_token& stop)
{
    ProgramResult result;
    // As `env` is what gets started, a program that does not exist shows as a failing exit code,
    // not as a failed start.
    arguments.insert(arguments.begin(), {"env", "LC_ALL=C"});
    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0)
        return result;
    const pid_t process = Start(arguments, ends[1]);
    // While this copy of the writing end is open, read() would never report the end of the output.
    close(ends[1]);
    if (process) {
        const bool isDone = ReadAll(ends[0], steady_clock::now() + patience, stop, result.output);
        // Must come before waitpid, which would otherwise wait for a program that may still be
        // running. The wait is needed after a kill too, or a zombie process would remain.
        if (!isDone)
            kill(process, SIGKILL);
        int status = 0;
        result.succeeded =
            waitpid(process, &status, 0) == process && isDone && WIFEXITED(status) && WEXITSTATUS(status) == 0;
    }
    close(ends[0]);
    return result;
}
