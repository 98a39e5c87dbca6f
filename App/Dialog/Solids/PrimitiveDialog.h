#pragma once

#include "App/Dialog/ModalDialog.h"
#include "App/Dialog/Solids/PrimitiveForm.h"

// Asks for the size and the name of a box, sphere, cone or cylinder, and builds it. Each kind remembers its sizes and
// its dialog's place for the rest of the run.
class PrimitiveDialog final : public ModalDialog {
public:
    static void OpenForNew(const PrimitiveForm& form, DocumentWindow& document, const Vector3& centre);
    static void OpenForEdit(ObjectExtension& record, DocumentWindow& document, BaseObject& object);

    PrimitiveDialog(const PrimitiveForm& form, DocumentWindow& document, const Vector3& centre, Object3D* object);

    bool OnCreate() override;
    bool ItemHit(int item, int32_t x, int32_t y, uint16_t flags) override;
    bool ValidateFocusedField() override;
    IntPoint GetSavedPosition() const override { return remembered.position; }
    void OnRectChanged(const IntRect& rect) override { remembered.position = {rect.left, rect.top}; }

private:
    struct Remembered {
        PrimitiveMode mode = kLinkedSizes;
        std::vector<float> values; // of the form's fields
        IntPoint position;
    };

    static Remembered& RememberedFor(const PrimitiveForm& form);

    void UpdateMode();
    int FieldOfLabel(int item) const; // 0 when it is no label
    Vector3 ReadSizes();
    bool Build();

    const PrimitiveForm& form;
    Remembered& remembered;
    DocumentWindow& document;
    const Vector3 centre;
    Object3D* const object; // null for a new one
    std::string name;
};
