#pragma once

#include "App/Framework/Dialogs/Dialog.h"

// A dialog that the user has to end, with OK as its default button and a topic of its own in the help.
class ModalDialog : public Dialog {
public:
    uint16_t GetResourceId() const final { return templateId; }
    bool Help() final;

protected:
    ModalDialog(Application* owner, uint16_t templateId, int32_t helpTopic);

private:
    const uint16_t templateId;
    const int32_t helpTopic;
};
