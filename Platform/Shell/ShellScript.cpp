/*
 * Holds one program-wide pointer to the script without owning it.
 */
#include "Platform/Shell/ShellScript.h"

static ShellScript* current = nullptr;

void SetShellScript(ShellScript* script)
{
    current = script;
}

ShellScript* CurrentShellScript()
{
    return current;
}
