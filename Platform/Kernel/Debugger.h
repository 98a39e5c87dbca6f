#pragma once

#include <string>

// Text for whoever debugs the program: it goes to the standard error stream.
void OutputDebugStringA(const char* text);
// Stops the program in the debugger that is attached; without one it does nothing.
void BreakIntoDebugger();

// Tests read what is sent: it goes to `record` instead, until null is given.
void RecordDebuggerText(std::string* record);
