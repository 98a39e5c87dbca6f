/*
 * Runs a dialog on a copy of the document's named views, while the document's own camera follows
 * each choice. Show remembers the camera, runs the dialog and puts the camera back unless OK was
 * confirmed. Adding and deleting change the copy and set areViewsChanged; a confirmed OK then
 * copies the list back and marks the document as changed. Rows of the list box and entries of the
 * copy share their index, so a change of the copy is followed by ShowViews.
 */
#include "App/Dialog/Camera/CameraPalette.h"

#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Controls/OwnerDrawList.h"
#include "Platform/User/User.h"
#include "Resources/Dialogs/CameraItems.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"

#include <algorithm>
#include <cmath>

namespace {

// In the order of CameraValue, which serves as the index.
constexpr int kFields[kCameraValueCount] = {kCameraLens, kCameraAround, kCameraAbove, kCameraRoll};

std::string NameOf(const NamedView& view)
{
    char name[NamedView::kNameSize];
    view.GetName(name);
    return name;
}

} // namespace

void CameraPalette::Show(Application* owner)
{
    DocumentWindow* const document = owner->CurrentDocument();
    if (!document)
        return;
    const CameraValues initial = ValuesOf(document->GetCamera());
    // Read after RunDialog, so it lives here and the dialog writes it through a reference.
    bool isConfirmed = false;
    RunDialog(new CameraPalette(owner, *document, isConfirmed));
    if (!isConfirmed)
        ApplyToDocument(*document, initial);
}

CameraPalette::CameraPalette(Application* owner, DocumentWindow& document, bool& isConfirmed)
    : ModalDialog(owner, kTemplateCamera, kCommandTopicBase + kMenuCamera),
      document(document),
      views(document.GetCamera().GetViews()),
      isConfirmed(isConfirmed)
{
}

bool CameraPalette::OnCreate()
{
    GetItem(kCameraName)->SetMaxLength(NamedView::kNameSize - 1);
    for (const int field : kFields) {
        GetItem(field)->flags |= kFieldReal;
        GetItem(field)->SetPrecision(0);
    }
    ShowFields(ValuesOf(document.GetCamera()), "");
    ShowViews();
    return views.Count() == document.GetCamera().GetViews().Count(); // without memory the copy ends early
}

// --- The fields

void CameraPalette::ShowFields(const CameraValues& values, const std::string& name)
{
    // Whole degrees: 34.6 is shown as 35, and AddView stores the rounded number.
    for (int value = 0; value < kCameraValueCount; ++value)
        GetItem(kFields[value])->SetFloatCurrentUnits(std::round(values[value]));
    GetItem(kCameraName)->SetText(name);
}

bool CameraPalette::CheckFields()
{
    // The focused field comes first, and all_of stops at the first failure, so one alert appears
    // and its field keeps the focus.
    return ValidateFocusedField() &&
           std::ranges::all_of(std::array{kLens, kElevation, kAzimuth, kRoll},
                               [this](int value) { return CheckCameraField(*this, kFields[value], value); });
}

bool CameraPalette::ValidateFocusedField()
{
    if (!Dialog::ValidateFocusedField())
        return false;
    for (int value = 0; value < kCameraValueCount; ++value) {
        if (IsFocusedField(kFields[value]))
            return CheckCameraField(*this, kFields[value], value);
    }
    return true;
}

// --- The views

// Afterwards the next name can be typed, and Enter ends the dialog.
void CameraPalette::ShowViews()
{
    auto& list = ItemAs<OwnerDrawList>(kCameraViews);
    SendMessageA(list.window, LB_RESETCONTENT, 0, 0);
    for (const NamedView* const view : views)
        list.AddItem(NameOf(*view));
    FocusItem(kCameraName, true); // before the button goes gray
    EnableItem(kCameraDelete, false);
}

int32_t CameraPalette::SelectedIndex() const
{
    // LB_GETCURSEL answers LB_ERR, which is -1, when no row is selected.
    return static_cast<int32_t>(SendMessageA(GetItem(kCameraViews)->window, LB_GETCURSEL, 0, 0));
}

NamedView* CameraPalette::SelectedView() const
{
    const int32_t index = SelectedIndex();
    return index >= 0 && index < views.Count() ? views[index] : nullptr;
}

void CameraPalette::ChooseView()
{
    const NamedView* const view = SelectedView();
    EnableItem(kCameraDelete, view);
    if (!view)
        return GetItem(kCameraName)->SetText("");
    // The same order in which AddView stores them. The fields round what they show, but the camera
    // gets the values as they are in the view.
    const CameraValues values = {view->GetA(), view->GetB(), view->GetC(), view->GetD()};
    ShowFields(values, NameOf(*view));
    ApplyToDocument(document, values);
}

std::string CameraPalette::TypedName() const
{
    // Cut to the length that NameOf can return, so that FindView can match a long name.
    return GetItem(kCameraName)->GetText().substr(0, NamedView::kNameSize - 1);
}

NamedView* CameraPalette::FindView(const std::string& name) const
{
    const auto found = std::ranges::find(views, name, [](const NamedView* view) { return NameOf(*view); });
    return found != views.end() ? *found : nullptr;
}

// One of the same name takes the new values.
void CameraPalette::AddView()
{
    const std::string name = TypedName();
    if (name.empty() || !CheckFields())
        return;
    NamedView* view = FindView(name);
    if (!view) {
        // Owns the view until the list has taken it; if Append fails, the view is deleted on
        // return.
        std::unique_ptr<NamedView> made(new NamedView);
        if (!made || views.Append(made.get()) != 0)
            return owner->NoMemoryAlert();
        view = made.release();
    }
    const auto degrees = [this](int value) { return std::round(GetItem(kFields[value])->GetRawFloat()); };
    view->SetName(name.c_str());
    view->SetA(degrees(kLens));
    view->SetB(degrees(kAzimuth));
    view->SetC(degrees(kElevation));
    view->SetD(degrees(kRoll));
    // Before ShowViews, which fills the rows in the order of the list.
    views.Sort();
    areViewsChanged = true;
    ShowViews();
}

void CameraPalette::DeleteView()
{
    if (!SelectedView())
        return;
    // Removal works at the list's cursor, so that is set first. The removed view belongs to the
    // caller, who deletes it.
    views.SetCursor(SelectedIndex());
    delete views.RemoveAtCursor();
    GetItem(kCameraName)->SetText(""); // or Enter would bring it back
    areViewsChanged = true;
    ShowViews();
}

bool CameraPalette::ItemHit(int item, int32_t, int32_t, uint16_t)
{
    switch (item) {
    case kOkItem:
        isConfirmed = CheckFields();
        // A new name is added as if by the Add button, and AddView ignores an empty one. For a
        // name that exists, the numbers in the fields are not stored; that takes the Add button.
        if (isConfirmed && !FindView(TypedName())) // typed, and ended with Enter
            AddView();
        if (isConfirmed && areViewsChanged) {
            views.CopyTo(document.GetCamera().GetViews());
            document.SetChanged();
        }
        // False keeps the dialog open, so that the field that failed can be corrected.
        return isConfirmed;
    case kCameraAdd:
        AddView();
        break;
    case kCameraDelete:
        DeleteView();
        break;
    case kCameraViews:
        ChooseView();
        break;
    }
    return item == kCancelItem;
}
