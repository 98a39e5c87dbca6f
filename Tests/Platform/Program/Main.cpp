/*
 * Runs the test program outside the tests. With an argument it reads that file as a script and
 * puts a scripted screen in place of the desktop before anything else starts; then it loads the
 * resources, runs the program and prints the notes it has gathered.
 */
#include "Platform/User/ScreenAccess.h"
#include "Tests/Platform/Screen/ScriptedScreen.h"
#include "Tests/Platform/Shell/TestProgram/TestProgram.h"

#include <cstdio>
#include <fstream>
#include <sstream>

// The test program by itself: on the desktop, or with the name of a script on a screen without a display.
int main(int count, char** arguments)
{
    ScriptedScreen scripted;
    if (count > 1) {
        std::ostringstream script;
        script << std::ifstream(arguments[1]).rdbuf();
        std::string problem;
        if (!scripted.ReadScript(script.str(), &problem)) {
            std::fprintf(stderr, "%s: %s\n", arguments[1], problem.c_str());
            return 1;
        }
        SetScreen(&scripted);
    }

    const ModuleHandle resources = LoadLibraryA("TestProgram.dll");
    if (!resources) {
        std::fprintf(stderr, "The resource file TestProgram is missing beside the program.\n");
        return 1;
    }
    {
        // The block ends the program before its resources are freed and the screen is taken away.
        TestProgram program(resources);
        if (program.Start())
            program.Run();
        for (const std::string& note : program.notes)
            std::puts(note.c_str());
    }
    FreeLibrary(resources);
    SetScreen(nullptr);
    return 0;
}
