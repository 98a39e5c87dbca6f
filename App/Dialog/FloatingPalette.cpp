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

bool FloatingPalette::Help()
{
    return owner->ShowHelp(kCommandTopicBase + menuCommand, kHelpTopic);
}
