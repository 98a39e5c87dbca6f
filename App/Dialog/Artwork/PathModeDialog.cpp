/*
 * Shows the choices as a group of items with exactly one set, and makes a command from the result.
 * Two things leave the dialog: the choice through `rememberedChoice`, and the confirmation through
 * a reference to a local of RunAndCreateCommand. The command is made only after the dialog has
 * ended with OK.
 */
#include "App/Dialog/Artwork/PathModeDialog.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "Resources/Dialogs/ArtworkItems.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"

static ApplyPathModeCommand::Choice rememberedChoice = ApplyPathModeCommand::kSamePlace;

constexpr int kFirstChoiceItem = kAverageSameY, kLastChoiceItem = kAverageSamePlace; // in the order of the choices

Command* PathModeDialog::RunAndCreateCommand(ViewWindow& window)
{
    bool isConfirmed = false;
    RunDialog(new PathModeDialog(window.owner, isConfirmed));
    if (!isConfirmed)
        return nullptr;
    Command* const command = new ApplyPathModeCommand(*window.GetArtwork(), rememberedChoice);
    if (!command)
        window.owner->NoMemoryAlert();
    return command;
}

PathModeDialog::PathModeDialog(Application* owner, bool& isConfirmed)
    : ModalDialog(owner, kTemplateAveragePoints, kCommandTopicBase + kMenuAveragePoints),
      isConfirmed(isConfirmed)
{
}

bool PathModeDialog::OnCreate()
{
    SetChoice(rememberedChoice);
    FocusItem(kFirstChoiceItem + rememberedChoice, true);
    return true;
}

void PathModeDialog::SetChoice(ApplyPathModeCommand::Choice choice)
{
    // Stored at once, not on OK, so the next dialog opens with it. Choice 0 sets kFirstChoiceItem
    // and clears the others; the items must therefore stay consecutive.
    rememberedChoice = choice;
    for (int item = kFirstChoiceItem; item <= kLastChoiceItem; ++item)
        GetItem(item)->SetValue(item == kFirstChoiceItem + choice);
}

bool PathModeDialog::ItemHit(int item, int32_t, int32_t, uint16_t)
{
    if (item >= kFirstChoiceItem && item <= kLastChoiceItem)
        SetChoice(static_cast<ApplyPathModeCommand::Choice>(item - kFirstChoiceItem));
    isConfirmed = isConfirmed || item == kOkItem;
    return item == kOkItem || item == kCancelItem;
}
