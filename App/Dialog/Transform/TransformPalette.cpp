/*
 * Shows the current window's selection in three number fields and turns those numbers into a
 * command on that window. SelectionChanged takes a new Subject from GetSubject and hands it to the
 * derived palette's LoadFields, then sets the buttons. A hit on an apply button runs from ItemHit
 * to Apply, which validates the focused field, takes another Subject and gives NewCommand's result
 * to the window. A Subject holds bare pointers into window and scene, so it is used at once and
 * not kept.
 */
#include "App/Dialog/Transform/TransformPalette.h"

#include "App/Art/Artwork.h"
#include "App/Art/Groups/ShownBounds.h"
#include "App/Commands/Transform/Motions.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Scene/Objects/MovableSelection.h"
#include "App/Views/Editor/EditorWindow.h"

#include <algorithm>

// --- The one palette

TransformPalette::TransformPalette(Application* owner, const Form& form)
    : FloatingPalette(owner, form.templateId, form.paletteIndex, form.menuCommand),
      form(form)
{
}

void TransformPalette::Open()
{
    Show();
    // SelectionChanged does nothing while the palette is hidden, so Show has to come first, or the
    // fields would keep their old values.
    SelectionChanged(nullptr);
    FocusFirstField();
}

void TransformPalette::Refresh()
{
    for (const int index : {kMovePalette, kScalePalette, kRotatePalette})
        if (Window* const palette = application->FindPalette(index))
            palette->SelectionChanged(nullptr);
}

bool TransformPalette::OnCreate()
{
    // ReadFields and ShowFields choose their accessors by the same form.fieldKind, so flag and
    // accessors must stay in step.
    for (const int field : form.fields) {
        GetItem(field)->flags |= form.fieldKind;
        GetItem(field)->SetPrecision(form.decimals);
    }
    ShowFields({form.neutral, form.neutral, form.neutral});
    return true;
}

// --- The selection

TransformPalette::Subject TransformPalette::GetSubject() const
{
    // A true hasTarget implies a window that isn't null, which Apply relies on. Without a target,
    // worldCenter is not to be used.
    Subject subject;
    subject.window = AsViewWindow(owner->currentWindow);
    if (const Artwork* const artwork = subject.window ? subject.window->GetEditedArtwork() : nullptr) {
        subject.isPlanar = true;
        subject.hasTarget = artwork->IsSelected();
        subject.worldCenter = InSpace(CentreOfMovable(*artwork));
    } else if (Scene3D* const scene = subject.window ? subject.window->GetEditedScene() : nullptr) {
        const MovableSelection selection(*scene);
        subject.hasTarget = !selection.objects.IsEmpty();
        subject.worldCenter = selection.bounds.GetCenter();
        // With two or more objects this is null, and AboutCenter then falls back to the scene's
        // axes.
        subject.single = selection.objects.Count() == 1 ? selection.objects[0] : nullptr;
    }
    return subject;
}

void TransformPalette::SelectionChanged(Window*)
{
    if (!IsVisible())
        return;
    const Subject subject = GetSubject();
    LoadFields(subject);
    EnableButtons(subject.hasTarget);
}

void TransformPalette::CommandDone(Command& command)
{
    // The second test catches commands that keep the selection but alter its objects, and so
    // perhaps its centre.
    if (command.SelectionChanged() || command.TestFlags(kCmdObjectsChanged))
        SelectionChanged(nullptr);
}

// --- The items

Vector3 TransformPalette::ReadFields() const
{
    const auto valueOf = [this](int axis) {
        const DialogItem& field = *GetItem(form.fields[axis]);
        return form.fieldKind == kFieldHasUnit ? field.GetFloat() : field.GetRawFloat();
    };
    return {valueOf(0), valueOf(1), valueOf(2)};
}

void TransformPalette::ShowFields(const Vector3& values, int exceptField)
{
    for (int axis = 0; const int field : form.fields) {
        // The axis advances for the excepted field too: with the second field excepted, the third
        // still gets values[2].
        const float value = values[axis++];
        if (field != exceptField && form.fieldKind == kFieldHasUnit)
            GetItem(field)->SetPointValue(value);
        else if (field != exceptField)
            GetItem(field)->SetFloatCurrentUnits(value);
    }
}

void TransformPalette::ShowChoice(int firstButton, int secondButton, bool isEnabled, bool isFirst)
{
    for (const int button : {firstButton, secondButton}) {
        EnableItem(button, isEnabled);
        // With isFirst false, the second button compares false with false and is set. While
        // disabled, both are cleared.
        GetItem(button)->SetValue(isEnabled && isFirst == (button == firstButton));
    }
}

void TransformPalette::EnableButtons(bool on)
{
    EnableItem(kOkItem, on);
    EnableItem(form.copyButton, on);
}

bool TransformPalette::ItemHit(int item, int32_t, int32_t, uint16_t)
{
    if (item == kOkItem || item == form.copyButton) {
        Apply(item == form.copyButton);
        return false;
    }
    // A caption's number is one below its field's, so a hit on item 7 goes to field 8 if that is
    // one of the form's.
    if (std::ranges::count(form.fields, item + 1) != 0)
        GoToItem(item + 1);
    else if (item == form.resetButton)
        ShowFields({form.neutral, form.neutral, form.neutral});
    else
        ChoiceHit(item);
    // Apply leaves the buttons off; another hit turns them on again if something is selected.
    EnableButtons(GetSubject().hasTarget);
    return false;
}

bool TransformPalette::ValidateFocusedField()
{
    const auto focused = std::ranges::find_if(form.fields, [this](int field) { return IsFocusedField(field); });
    const bool isNumber = Dialog::ValidateFocusedField();
    if (focused == form.fields.end())
        return isNumber;
    // CheckField runs only once the base class has accepted the text as a number.
    const bool isValid = isNumber && CheckField(*focused);
    if (!isValid) {
        ChoiceHit(*focused); // it has another value now
        FocusItem(*focused, true);
    }
    return isValid;
}

bool TransformPalette::KeepWithin(int field, float low, float high, int rangeString)
{
    const float value = GetItem(field)->GetRawFloat();
    if (value >= low && value <= high)
        return true;
    // The clamped value stays in the field though the answer is false: with limits 1 and 100, 250
    // becomes 100, and the user has to press again to apply it. std::clamp needs low not above
    // high.
    GetItem(field)->SetFloatCurrentUnits(std::clamp(value, low, high));
    ValueAlert(rangeString, low, high);
    return false;
}

// --- The command

void TransformPalette::Apply(bool copies)
{
    if (!ValidateFocusedField())
        return;
    if (const Subject subject = GetSubject(); subject.hasTarget) {
        Command* const command = NewCommand(subject, copies);
        // NewCommand has told the user already. The buttons stay on, so that another try is
        // possible.
        if (!command)
            return;
        subject.window->DoCommand(command);
    }
    // This comes after DoCommand, because a CommandDone arriving during it would turn the buttons
    // on again.
    EnableButtons(false);
    ReleaseToApplication();
}

// Only the object's rotation counts, so that one that was scaled or mirrored is not deformed. No change stays none, to
// the last digit.
Matrix4 TransformPalette::AboutCenter(const Subject& subject, const Matrix4& change, bool ownAxes)
{
    if (change == Matrix4())
        return change;
    Matrix4 toScene;
    // A result other than 0 means that the matrix could not be taken apart, and the scene's axes
    // serve instead.
    if (Vector3 place, objectAngles, objectScale;
        ownAxes && subject.single && subject.single->GetMatrix().Decompose(place, objectAngles, objectScale) == 0) {
        toScene.RotateX(objectAngles.x);
        toScene.RotateY(objectAngles.y);
        toScene.RotateZ(objectAngles.z);
    }
    toScene.TranslateByVector(subject.worldCenter);
    Matrix4 fromScene = toScene;
    fromScene.Invert();
    // The leftmost factor acts first: to the centre's own space, the change, and back. With the
    // centre at x = 10 and a scale of 2, a point at 12 goes to 2, then 4, then 14.
    return fromScene * change * toScene;
}

Command* TransformPalette::MakeCopy(const Subject& subject, const Matrix4& matrix)
{
    return static_cast<EditorWindow*>(subject.window)->NewTransformCommand(matrix, true, true);
}

Command* TransformPalette::AlertIfNull(Command* command)
{
    if (!command)
        owner->NoMemoryAlert();
    return command;
}
