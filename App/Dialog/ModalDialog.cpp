/*
 * Passes a derived dialog's template and help topic on to the framework, and opens that topic when
 * help is asked for.
 */
#include "App/Dialog/ModalDialog.h"

#include "App/Framework/Application/Application.h"

ModalDialog::ModalDialog(Application* owner, uint16_t templateId, int32_t helpTopic)
    : Dialog(owner, false),
      templateId(templateId),
      helpTopic(helpTopic)
{
    modal = true;
    defaultItem = kOkItem;
}

bool ModalDialog::Help()
{
    return owner->ShowHelp(helpTopic, kHelpTopic);
}
