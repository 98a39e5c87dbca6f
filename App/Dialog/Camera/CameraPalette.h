#pragma once

#include "App/Dialog/Camera/CameraValues.h"
#include "App/Dialog/ModalDialog.h"
#include "App/Geometry/View/NamedViewList.h"

// The modal dialog of a document's named views. Choosing one shows it at once; the list changes only by OK, and Cancel
// puts the camera back.
class CameraPalette : public ModalDialog {
public:
    static void Show(Application* owner); // for the current document
    using Dialog::Show;

    bool OnCreate() override;
    bool ItemHit(int item, int32_t x, int32_t y, uint16_t flags) override;
    bool ValidateFocusedField() override;

private:
    CameraPalette(Application* owner, DocumentWindow& document, bool& isConfirmed);

    void ShowFields(const CameraValues& values, const std::string& name);
    bool CheckFields();
    void ShowViews();
    int32_t SelectedIndex() const;
    NamedView* SelectedView() const; // or null
    void ChooseView();
    std::string TypedName() const;
    NamedView* FindView(const std::string& name) const; // or null
    void AddView();
    void DeleteView();

    DocumentWindow& document;
    NamedViewList views;
    bool areViewsChanged = false;
    bool& isConfirmed;
};
