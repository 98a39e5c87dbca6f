#pragma once

#include "App/Dialog/Solids/ProfilePalette.h"

// Gives depth to an outline, with or without a bevel.
class ExtrudePalette final : public ProfilePalette {
public:
    static void Show(Application* owner); // or hides it
    static void ShowForEdit(ObjectExtension& record, DocumentWindow& document, BaseObject& object);
    // Of the selected object. These two leave the palette as visible as it is.
    static void OpenProfileWindow();
    static void OpenBevelWindow();

    static constexpr PaletteNumber kIndex = kExtrudePalette;

    explicit ExtrudePalette(Application* owner);

    bool OnCreate() override;
    bool ItemHit(int item, int32_t x, int32_t y, uint16_t flags) override;

private:
    static const Form kForm;
    static const Choice kBevelChoice;

    void ReadRecord(const ObjectExtension& record) override;
    void LoadItems() override;
    void UpdateEnabling() override;
    void ShowAmount() override;
    bool AcceptAmount() override;
    ObjectWindow* NewProfileWindow() const override;
    Command* NewBuildCommand(ReplaceObjectCommand::Request request) override;

    bool HasStoredBevel() const;
    void ShowBevelWindow();
    static bool CheckBevelArt(ArtList& art);
};
