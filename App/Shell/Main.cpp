#include "App/Shell/MainApplication.h"
#include "App/Shell/Start/WinMain.h"

#include <cstdlib>

int main(int count, char** arguments)
{
    MainApplication program;
    return WinMain(program, CommandTail(count, arguments), SW_SHOW) == ProgramEnd::kFailed ? EXIT_FAILURE
                                                                                           : EXIT_SUCCESS;
}
