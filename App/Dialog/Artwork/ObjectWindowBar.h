#pragma once

#include "App/Framework/Dialogs/Dialog.h"

class ObjectWindow;

// The strip along the top of an object's window: its viewers, and the button that applies its changes.
class ObjectWindowBar final : public Dialog {
public:
    ObjectWindowBar(Application* owner, ObjectWindow& window);

    void SetEntryPopup(int drawMode); // that the window is about to have
    void SetApplyEnabled(bool enabled);

    uint16_t GetResourceId() const override;
    bool OnCreate() override;
    bool ItemHit(int item, int32_t x, int32_t y, uint16_t flags) override;
    void Paint(const IntRect& update, PaintRecord& paint) override;
    bool OnSize(int32_t width, int32_t height) override;
    void OnActivate() override;
    void OnDeactivate() override;
    bool TakeFocus() override { return false; }

private:
    void UpdateEnabling();

    ObjectWindow& window; // owns the bar
    int viewersListed = 0;
    bool hasChanges = false;
    bool isActive = true;
};
