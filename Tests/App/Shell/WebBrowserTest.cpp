/*
 * Checks that ProgramOfCommand finds the program's full path with or without quotes, even when the
 * closing quote is missing, and gives an empty string for a bare name or blanks.
 */
#include "App/Shell/WebBrowser.h"

#include <gtest/gtest.h>

TEST(WebBrowser, FindsTheProgramInACommand)
{
    const std::pair<const char*, const char*> cases[] = {
        {R"(  "C:\My Programs\web.exe" -open "%1")", R"(C:\My Programs\web.exe)"},
        {R"(C:\My Programs\web.exe  %1)", R"(C:\My Programs\web.exe)"},
        {R"(C:\web.exe)", R"(C:\web.exe)"},
        {R"("C:\unclosed)", R"(C:\unclosed)"},
        {"w %1", ""},
        {"  ", ""},
    };
    for (const auto& [command, program] : cases)
        EXPECT_EQ(ProgramOfCommand(command), program) << command;
}
