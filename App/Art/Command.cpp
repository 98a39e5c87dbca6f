/*
 * Counts a command's references to the selections before and after it, and compares the two.
 */
#include "App/Art/Command.h"

#include "App/Geometry/CountedSelection.h"

Command::~Command()
{
    SetBefore(nullptr);
    SetAfter(nullptr);
}

void Command::Exchange(CountedSelection*& held, CountedSelection* selection)
{
    // The new reference comes first: setting the selection already held must not release its last
    // one.
    if (selection)
        selection->AddReference();
    if (held)
        held->Release();
    held = selection;
}

bool Command::SelectionChanged() const
{
    if (TestFlags(kCmdSelectionTouched))
        return true;
    if (before == after)
        return false;
    return !before || !after || !before->Equals(*after);
}
