#include "App/Shell/MainApplication.h"
#include "App/Shell/Start/WinMain.h"

#include <csignal>
#include <cstdlib>

int main(int count, char** arguments)
{
    // What it says may go to somebody who no longer listens. Programs that it starts have their own way with that.
    std::signal(SIGPIPE, [](int) {});
    MainApplication program;
    return WinMain(program, CommandTail(count, arguments), SW_SHOW) == ProgramEnd::kFailed ? EXIT_FAILURE
                                                                                           : EXIT_SUCCESS;
}
