/*
 * Changes the selection from the root down, then takes hidden things out of it, which the
 * inversion does even when its toggle reports failure.
 */
#include "App/Commands/SelectAllCommand.h"

#include "App/Scene/ViewModes.h"

int SelectAllCommand::Do()
{
    target.Root().Select(1, 0);
    target.DeselectHidden();
    return 0;
}

InvertSelectionCommand::InvertSelectionCommand(CommandTarget target)
    : SelectObjectCommand(&target.Root(), kModeSelectGroup, kToggle),
      target(target)
{
}

int InvertSelectionCommand::Do()
{
    const int failure = SelectObjectCommand::Do();
    target.DeselectHidden();
    return failure;
}
