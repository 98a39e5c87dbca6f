#pragma once

#include "App/Dialog/Items/ColorList.h"
#include "App/Dialog/Items/InkRows.h"
#include "App/Dialog/ModalDialog.h"
#include "App/Dialog/Paint/CustomColorsEdit.h"

// Makes, names, changes and deletes the custom colours of a document. OK hands all of it over as one command.
class CustomColorsDialog : public ModalDialog, private InkRows::Owner {
public:
    static void Open(Application* owner, DocumentWindow& document, int32_t index); // negative: on the first colour

    bool OnCreate() override;
    bool ItemHit(int item, int32_t x, int32_t y, uint16_t flags) override;
    bool ValidateFocusedField() override;

private:
    CustomColorsDialog(Application* owner, DocumentWindow& document, int32_t index);

    // --- The colour that is selected
    const ColorValue& EditedColor() const override { return editorColor; }
    void SetInk(Ink ink, float strength) override;
    void Select(int32_t index);
    void FollowSelection();
    void UpdateControls();
    int Form() const; // its button
    void ShowForm();
    void ChooseForm(int button);
    void CommitEdit();
    bool AcceptName();

    // --- The buttons
    void NewColor();
    void ImportColors();
    void DeleteSelected();
    void SelectNotUsed();
    bool Accept();

    DocumentWindow& document;
    CustomColorsEdit edit;
    int32_t current;        // the row that is edited; negative unless exactly one is selected
    ColorValue editorColor; // a gray or a process colour, as the form is; the row always has four inks
    InkRows inkRows{*this};
    std::optional<ColorList> colorList;
};
