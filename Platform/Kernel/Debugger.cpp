/*
 * Writes debugging text to stderr or a given string, and stops only for an attached debugger.
 */
#include "Platform/Kernel/Debugger.h"

#include <csignal>
#include <cstdio>
#include <fstream>

static std::string* textRecord = nullptr;

void OutputDebugStringA(const char* text)
{
    if (textRecord)
        *textRecord += text;
    else
        std::fputs(text, stderr);
}

static bool IsDebuggerAttached()
{
    // Linux gives the tracing process here, 0 for none.
    std::ifstream status("/proc/self/status");
    for (std::string field; status >> field;)
        if (field == "TracerPid:") {
            int tracer = 0;
            status >> tracer;
            return tracer != 0;
        }
    return false;
}

void BreakIntoDebugger()
{
    // Unhandled, SIGTRAP would end the program.
    if (IsDebuggerAttached())
        std::raise(SIGTRAP);
}

// The string must live until another or null replaces it.
void RecordDebuggerText(std::string* record)
{
    textRecord = record;
}
