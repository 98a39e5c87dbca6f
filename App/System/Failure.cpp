#include "App/System/Failure.h"

#include "Platform/Kernel/Debugger.h"

#include <string>
#include <string_view>

// Nothing in the program reads these two; they are there for whoever looks at a stopped program.
static unsigned allocNesting = 1;
static int failureState = 0;

void RaiseFailure(const char*, int, int code)
{
    throw RaisedFailure{code};
}

void DebugAlert(const char* message)
{
    constexpr std::size_t kLongestMessage = 510;
    std::string line = "\n";
    line += std::string_view(message).substr(0, kLongestMessage);
    OutputDebugStringA(line.c_str());
    BreakIntoDebugger();
}

void SetAllocNesting(int flag)
{
    if (flag)
        ++allocNesting;
    else if (allocNesting > 0)
        --allocNesting;
}

void SetFailureState(int value)
{
    failureState = value;
}
