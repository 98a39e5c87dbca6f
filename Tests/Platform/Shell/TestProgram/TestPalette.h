#pragma once

#include "Tests/Platform/Shell/TestProgram/TestProgram.h"

// A floating dialog with a field, a list and a button, made from a template in memory.
class TestPalette {
public:
    explicit TestPalette(TestProgram& program);
    ~TestPalette();

    WindowHandle window = nullptr;

private:
    static intptr_t Procedure(WindowHandle dialog, uint32_t message, WPARAM wParam, LPARAM lParam);

    TestProgram& program;
};
