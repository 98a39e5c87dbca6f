/*
 * Lets the user edit a document's custom colours in a dialog. The changes collect in edit, and
 * Accept turns them into one command for the document. current is the row being edited, negative
 * if there is none, and editorColor holds its inks while the sliders and form buttons work on it;
 * CommitEdit writes them back to edit. Whatever changes the selection ends in FollowSelection,
 * which brings current, editorColor and the items in line with the list.
 */
#include "App/Dialog/Paint/CustomColorsDialog.h"

#include "App/Dialog/Items/Swatches.h"
#include "App/Dialog/Paint/ColorFile.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Controls/OwnerDrawList.h"
#include "App/Framework/Controls/StaticControl.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/Views/Artwork/ObjectWindow.h"
#include "Platform/User/User.h"
#include "Resources/Dialogs/PaintItems.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

#include <algorithm>

// The mark of each form is the item right after its button, which OnCreate and ShowForm reach as
// button + 1.
constexpr struct {
    int button, caption;
} kForms[] = {
    {kCustomWhiteForm, kColorCaptionWhite},
    {kCustomGrayForm, kColorCaptionGray},
    {kCustomProcessForm, kColorCaptionProcess},
};

void CustomColorsDialog::Open(Application* owner, DocumentWindow& document, int32_t index)
{
    // The constructor dereferences the dictionary, so a document without one must not get that
    // far. An index of -1, for no particular colour, opens the dialog at the first row.
    if (document.GetColorDictionary())
        RunDialog(new CustomColorsDialog(owner, document, std::max(index, 0)));
}

CustomColorsDialog::CustomColorsDialog(Application* owner, DocumentWindow& document, int32_t index)
    : ModalDialog(owner, kTemplateCustomColors, kCommandTopicBase + kMenuCustomColors),
      document(document),
      edit(*document.GetColorDictionary()),
      current(index)
{
}

bool CustomColorsDialog::OnCreate()
{
    constexpr InkRows::Place kPlaces[] = {
        {Ink::kCyan, kCustomCyan},   {Ink::kMagenta, kCustomMagenta}, {Ink::kYellow, kCustomYellow},
        {Ink::kBlack, kCustomBlack}, {Ink::kTone, kCustomGray},
    };
    // Has to come before the list and the rows are attached, since they work on what edit holds.
    if (!edit.IsReady())
        return false;
    inkRows.Attach(*this, kPlaces);
    colorList.emplace(ItemAs<OwnerDrawList>(kCustomList), edit.Colors());
    ItemAs<StaticControl>(kCustomSwatch).painter = [this](DeviceContext dc, const PixelRect& area) {
        DrawSwatch(dc, area, editorColor);
    };
    for (const auto& form : kForms)
        ItemAs<StaticControl>(form.button + 1).painter = DrawChoiceMark;
    Select(current);
    return true;
}

// Gives true only for an OK that was accepted and for Cancel. The buttons in the table act only
// after the focused field has passed its check, so that a name still being typed is taken or
// refused first.
bool CustomColorsDialog::ItemHit(int item, int32_t, int32_t, uint16_t)
{
    using Self = CustomColorsDialog;
    static constexpr struct Button {
        int item;
        void (*press)(Self&);
    } kButtons[] = {
        {kCustomNew, [](Self& self) { self.NewColor(); }},
        {kCustomImport, [](Self& self) { self.ImportColors(); }},
        {kCustomDelete, [](Self& self) { self.DeleteSelected(); }},
        {kCustomSelectUnused, [](Self& self) { self.SelectNotUsed(); }},
        {kCustomExport, [](Self& self) { ExportColors(*self.owner, self.edit.Colors()); }},
        {kCustomRestore, [](Self& self) { RestoreUserColorFile(*self.owner); }},
        {kCustomWhiteForm, [](Self& self) { self.ChooseForm(kCustomWhiteForm); }},
        {kCustomGrayForm, [](Self& self) { self.ChooseForm(kCustomGrayForm); }},
        {kCustomProcessForm, [](Self& self) { self.ChooseForm(kCustomProcessForm); }},
    };

    if (item == kOkItem)
        return ValidateFocusedField() && Accept();
    if (const Button* button = std::ranges::find(kButtons, item, &Button::item); button != std::end(kButtons)) {
        if (ValidateFocusedField())
            button->press(*this);
    } else if (item == kCustomList) {
        if (!colorList->TakeDoubleClick())
            colorList->TakeMultipleChoice();
        FollowSelection();
    } else if (item == kCustomName || !IsFocusedField(kCustomName) || AcceptName()) { // a slider takes the focus away
        inkRows.ItemHit(item);
    }
    return item == kCancelItem;
}

bool CustomColorsDialog::ValidateFocusedField()
{
    if (IsFocusedField(kCustomName))
        return AcceptName();
    if (Dialog::ValidateFocusedField())
        return inkRows.CheckPercentField();
    // Relies on the ink fields having item numbers from kCustomCyan up to, but not including,
    // kCustomDelete.
    for (int item = kCustomCyan; item < kCustomDelete; ++item)
        if (IsFocusedField(item))
            inkRows.ItemHit(item); // the number that has come back counts again
    return false;
}

// --- The colour that is selected

void CustomColorsDialog::Select(int32_t index)
{
    colorList->Select(index);
    FollowSelection();
}

void CustomColorsDialog::FollowSelection()
{
    current = colorList->SelectedIndex();
    if (current >= 0) {
        const ColorValue& color = edit[current];
        // Built from the four strengths alone, so editorColor carries no name; the name stays with
        // the entry in edit.
        editorColor = ColorValue::Process(color.c, color.m, color.y, color.k);
    }
    GetItem(kCustomName)->SetText(current >= 0 ? edit[current].NameOrEmpty() : "");
    // Deleting needs some selection, editing a current of 0 or more. A negative value other than
    // kNoneSelected therefore leaves Delete enabled while the name and the inks are off.
    EnableItem(kCustomDelete, current != OwnerDrawList::kNoneSelected);
    EnableItem(kCustomSelectUnused, edit.Count() > 0);
    UpdateControls();
}

void CustomColorsDialog::UpdateControls()
{
    const bool isEditing = current >= 0;
    for (const int item : {kCustomNameLabel, kCustomName})
        EnableItem(item, isEditing);
    for (const int item : {kCustomSwatch, kCustomFormCaption})
        ShowItem(item, isEditing);
    isEditing ? inkRows.Load() : inkRows.Hide();
    ShowForm();
}

int CustomColorsDialog::Form() const
{
    return editorColor.kind != kColorGray ? kCustomProcessForm
           : editorColor.c == 1           ? kCustomWhiteForm
                                          : kCustomGrayForm;
}

void CustomColorsDialog::ShowForm()
{
    for (const auto& form : kForms) {
        ShowItem(form.button, current >= 0);
        ShowItem(form.button + 1, current >= 0 && form.button == Form());
        if (form.button == Form())
            GetItem(kCustomFormCaption)->SetText(LoadUIString(kStringsColorCaptions, form.caption));
    }
    InvalidateItem(kCustomSwatch);
}

void CustomColorsDialog::ChooseForm(int button)
{
    // Pressing the form that is already marked must not wipe its inks.
    if (current < 0 || button == Form())
        return;
    // The comparison turns into the strength: true gives Gray(1), which is white, and false gives
    // Gray(0).
    editorColor =
        button == kCustomProcessForm ? ColorValue::Process(0, 0, 0, 0) : ColorValue::Gray(button == kCustomWhiteForm);
    // CommitEdit doesn't load the rows, as it also serves SetInk, so a new form has to do it here.
    inkRows.Load();
    CommitEdit();
}

void CustomColorsDialog::SetInk(Ink ink, float strength)
{
    SetStrength(editorColor, ink, strength);
    CommitEdit();
}

void CustomColorsDialog::CommitEdit()
{
    if (current < 0)
        return;
    edit.SetInks(current, editorColor);
    ShowForm();
    colorList->Redraw();
    // Painted at once, so that the swatch and the list keep up with each change.
    for (const int item : {kCustomSwatch, kCustomList})
        UpdateWindow(GetItem(item)->window);
}

// A name that can't be taken gives way to the old one.
bool CustomColorsDialog::AcceptName()
{
    DialogItem& field = *GetItem(kCustomName);
    const std::string name = field.GetText();
    if (current < 0)
        return true;
    // An empty name counts as taken without asking edit. A result of 0 or more is the colour's
    // index from now on, which current and the list have to follow; negative results are failures.
    const int32_t place = name.empty() ? CustomColorsEdit::kNameTaken : edit.Rename(current, name);
    if (place >= 0) {
        colorList->Select(current = place);
        colorList->Redraw();
        return true;
    }
    // After an empty name the old one comes back without an alert. In each case of failure the
    // field keeps the focus, and false stops whatever asked for the check.
    field.SetText(edit[current].NameOrEmpty());
    if (place == CustomColorsEdit::kNoMemory)
        owner->NoMemoryAlert();
    else if (!name.empty())
        ErrorAlert(kErrorColorNameTaken);
    FocusItem(kCustomName, true);
    return false;
}

// --- The buttons

void CustomColorsDialog::NewColor()
{
    const int32_t index = edit.NewColor(LoadUIString(kStringsCaptions, kCaptionNewColorName));
    if (index == CustomColorsEdit::kNoMemory)
        owner->NoMemoryAlert();
    if (index < 0)
        return;
    colorList->Refill();
    // The list needs its new row before that row can be selected.
    Select(index);
    FocusItem(kCustomName, true);
}

void CustomColorsDialog::ImportColors()
{
    FileSpec file;
    FourCharCode type = 0;
    if (!owner->AskOpenFile(file, type, kOpenDocument, nullptr, true))
        return;
    edit.Colors().ReadFromDocument(file, type); // a failure may have brought some
    colorList->Refill();
    Select(0);
}

void CustomColorsDialog::DeleteSelected()
{
    const std::vector<bool>& rows = colorList->SelectedRows();
    // Taken before the rows go, to select what moves up into the gap. With rows 2 and 4 of six
    // deleted, four are left and row 2 is selected; deleting the last of three gives row 1, and
    // deleting all gives -1, no row.
    const auto first = static_cast<int32_t>(std::ranges::find(rows, true) - rows.begin());
    edit.Delete(rows);
    colorList->Refill();
    Select(std::min(first, edit.Count() - 1));
}

// Drawings that are not applied yet use colours, too.
void CustomColorsDialog::SelectNotUsed()
{
    IntList used;
    const auto collectOfDrawing = [&used](ViewWindow& window) {
        return AsObjectWindow(&window)->artwork->CollectAttrIndexes(used, false);
    };
    // Both calls add to the same list and report failure with a result other than zero. A partial
    // list would make colours in use look unused, so nothing is selected then.
    if (document.scene->CollectAllAttrIndexes(used) || owner->ForEachWindow(&document, collectOfDrawing))
        return owner->NoMemoryAlert();
    colorList->SelectRows(edit.FindUnused(*document.scene->attributeTable, used));
    // Selecting rows doesn't update the other items by itself; this enables Delete for what was
    // found.
    FollowSelection();
}

// Without a command the user gets the memory alert and the result is false, so ItemHit doesn't
// report the OK as done.
bool CustomColorsDialog::Accept()
{
    Command* const command = edit.Commit(&document, *document.scene->attributeTable);
    if (command)
        document.DoCommand(command);
    else
        owner->NoMemoryAlert();
    return command;
}
