#include "App/Dialog/FloatingPalette.h"

#include "Resources/ResourceIds.h"

FloatingPalette::FloatingPalette(Application* owner, uint16_t templateId, PaletteNumber index, int16_t menuCommand)
    : Dialog(owner, true),
      templateId(templateId),
      index(index),
      menuCommand(menuCommand)
{
    defaultItem = kOkItem;
}

void FloatingPalette::FocusFirstField()
{
    for (int item = 1; item <= ItemCount(); ++item)
        if (GetItem(item)->kind == kItemField && (GetItem(item)->flags & kItemEnabled))
            return FocusItem(item, true);
}

bool FloatingPalette::Help()
{
    return owner->ShowHelp(kCommandTopicBase + menuCommand, kHelpTopic);
}
