#pragma once

#include "App/Dialog/Solids/ProfilePalette.h"

// Turns a profile about an axis.
class RevolvePalette final : public ProfilePalette {
public:
    static void Show(Application* owner); // or hides it
    static void ShowForEdit(ObjectExtension& record, DocumentWindow& document, BaseObject& object);
    static void EditProfile(); // of the selected object; the palette stays as visible as it is

    static constexpr PaletteNumber kIndex = kRevolvePalette;

    explicit RevolvePalette(Application* owner);

    bool OnCreate() override;
    bool ItemHit(int item, int32_t x, int32_t y, uint16_t flags) override;

private:
    static const Form kForm;

    void ReadRecord(const ObjectExtension& record) override;
    void ShowAmount() override;
    bool AcceptAmount() override;
    ObjectWindow* NewProfileWindow() const override;
    Command* NewBuildCommand(ReplaceObjectCommand::Request request) override;
};
