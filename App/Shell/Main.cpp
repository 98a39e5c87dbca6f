#include "App/Shell/MainApplication.h"
#include "App/Shell/Start/WinMain.h"

#include <csignal>
#include <cstdlib>
#include <fcntl.h>
#include <unistd.h>

// Whoever starts the program may have closed some of them. What it says would go into whatever it opens in their place,
// such as the connection to the display.
static void OpenStandardStreams()
{
    int file = 0;
    while (file >= 0 && file <= STDERR_FILENO)
        file = open("/dev/null", O_RDWR);
    close(file);
}

int main(int count, char** arguments)
{
    OpenStandardStreams();
    // Where nobody listens any more, or a file may not grow, writing fails, but the program goes on. Those that it
    // starts have their own way with that.
    std::signal(SIGPIPE, [](int) {});
    std::signal(SIGXFSZ, [](int) {});
    MainApplication program;
    return WinMain(program, CommandTail(count, arguments), SW_SHOW) == ProgramEnd::kFailed ? EXIT_FAILURE
                                                                                           : EXIT_SUCCESS;
}
