#pragma once

#include "App/Framework/Dialogs/Dialog.h"
#include "App/Geometry/View/StandardViewAngles.h"

class DocumentWindow;

// The strip along the top of a document's window: its view type, the camera's standard view, and the lens.
class DocumentViewBar final : public Dialog {
public:
    DocumentViewBar(Application* owner, DocumentWindow& document) : Dialog(owner, false), document(document) {}

    void SetModePopup();
    void SetViewPopup(const ViewAngles& angles, float roll);
    void SetLensPopup(float lens);

    uint16_t GetResourceId() const override;
    bool OnCreate() override;
    bool ItemHit(int item, int32_t x, int32_t y, uint16_t flags) override;
    void Paint(const IntRect& update, PaintRecord& paint) override;
    void OnActivate() override { EnablePopups(true); }
    void OnDeactivate() override { EnablePopups(false); }
    bool TakeFocus() override { return false; }

private:
    void EnablePopups(bool on);
    void ShowEntry(int item, int indexFromZero);

    DocumentWindow& document; // owns the bar
    int typesListed = 0;
};
