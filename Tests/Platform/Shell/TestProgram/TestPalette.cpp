/*
 * Shows a modeless dialog made from a template in the program's resources and reports its commands
 * as notes. The dialog holds a pointer to its object from WM_INITDIALOG on; messages before that
 * are left unhandled. Closing it makes the program drop the object, whose destructor destroys the
 * window.
 */
#include "Tests/Platform/Shell/TestProgram/TestPalette.h"

TestPalette::TestPalette(TestProgram& program) : program(program)
{
    const ResourceHandle found = FindResourceA(program.resources, 960, RT_DIALOG);
    if (!found)
        return;
    const ResourceHandle loaded = LoadResource(program.resources, found);
    window = CreateDialogIndirectParamA(LockResource(loaded), program.frame, Procedure, AsParam(this));
    FreeResource(loaded);
    ShowWindow(window, SW_SHOWNA);
}

TestPalette::~TestPalette()
{
    if (IsWindow(window))
        DestroyWindow(window);
}

intptr_t TestPalette::Procedure(WindowHandle dialog, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    if (message == WM_INITDIALOG)
        SetWindowLongA(dialog, DWL_USER, lParam);
    auto* palette = FromParam<TestPalette*>(GetWindowLongA(dialog, DWL_USER));
    if (!palette)
        return false;
    // Taken out of the palette first, since the reset below deletes the palette while this
    // procedure still runs.
    TestProgram& program = palette->program;
    if (message == WM_COMMAND)
        program.Note("palette item " + std::to_string(LowWord(wParam)) + " code " + std::to_string(HighWord(wParam)));
    if (message == WM_CLOSE)
        program.palette.reset();
    return message == WM_COMMAND || message == WM_CLOSE;
}
