/*
 * Keeps a slider and a field for each camera angle in step with the current document. The fields
 * carry the values: a slider writes its number into its field, and ApplyToWindow reads the fields,
 * not the sliders. During a drag the view is tracked from the first move until the release, which
 * issues a DocumentMarkCommand and reloads the items from the camera. Refresh does nothing while
 * such a drag lasts.
 */
#include "App/Dialog/Camera/ViewRotatePalette.h"

#include "App/Commands/Notices.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Preferences.h"
#include "App/PlugIn/Views/DocumentViewHandlers.h"
#include "Resources/Dialogs/CameraItems.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"

#include <cmath>
#include <utility>

namespace {

// Each value has a row of items.
enum Column { kCaption = -1, kSlider, kField };
// In the order of CameraValue. The items of a row must be numbered in sequence: for kLens the
// caption is kOrbitLens - 1 and the field kOrbitLens + 1.
constexpr int kSliders[kCameraValueCount] = {kOrbitLens, kOrbitAround, kOrbitAbove, kOrbitRoll};

constexpr int ItemOf(int value, Column column)
{
    return kSliders[value] + column;
}

} // namespace

// --- The one palette

ViewRotatePalette::ViewRotatePalette(Application* owner)
    : DocumentPalette(owner, kTemplateViewRotate, kIndex, kMenuViewRotatePalette)
{
}

void ViewRotatePalette::Show(Application* owner)
{
    Toggle<ViewRotatePalette>(owner);
}

void ViewRotatePalette::Refresh()
{
    // Loading in the middle of a drag would reset the slider that the user is moving.
    if (auto* const palette = Find<ViewRotatePalette>(); palette && !palette->tracking)
        palette->LoadFromCamera();
}

bool ViewRotatePalette::OnCreate()
{
    for (int value = 0; value < kCameraValueCount; ++value) {
        DialogItem &slider = *GetItem(ItemOf(value, kSlider)), &field = *GetItem(ItemOf(value, kField));
        slider.SetMin(static_cast<int32_t>(kLeastCameraValues[value]));
        slider.SetMax(static_cast<int32_t>(kMostCameraValues[value]));
        slider.callback = [this, value](DialogItem&) { SliderMoved(value); };
        field.flags |= kFieldReal;
        field.SetPrecision(1);
    }
    return true;
}

// --- The document

void ViewRotatePalette::DocumentChanged()
{
    LoadFromCamera();
    DocumentPalette::DocumentChanged();
}

void ViewRotatePalette::LoadFromCamera()
{
    if (!Target())
        return;
    for (int value = 0; const float angle : ValuesOf(Target()->GetCamera())) {
        // An angle of 33.7 puts 33.7 in the field and 33 on the slider, which has whole degrees.
        // The index goes up in the second statement, so the order of the two matters.
        GetItem(ItemOf(value, kField))->SetFloatCurrentUnits(angle);
        GetItem(ItemOf(value++, kSlider))->SetValue(static_cast<int32_t>(angle));
    }
}

void ViewRotatePalette::ApplyToWindow()
{
    constexpr float kNarrowestLens = 1;   // up to here it is parallel
    constexpr float kShownAlike = 0.051f; // half of a field's last decimal; a camera may be set finer
    if (!Target())
        return;
    // Starting from the camera keeps decimals that a field can't show: 33.74 is shown as 33.7, the
    // difference of 0.04 is within kShownAlike, and 33.74 stays. An entry of 34 replaces it.
    CameraValues values = ValuesOf(Target()->GetCamera());
    for (int value = 0; value < kCameraValueCount; ++value) {
        const float entered = WithinRange(GetItem(ItemOf(value, kField))->GetRawFloat(), value);
        if (std::abs(entered - values[value]) > kShownAlike)
            values[value] = entered;
    }
    if (values[kLens] <= kNarrowestLens)
        values[kLens] = 0;
    ApplyToDocument(*Target(), values);
}

// --- The user

void ViewRotatePalette::SliderMoved(int value)
{
    // Must come first, because ApplyToWindow reads the field.
    GetItem(ItemOf(value, kField))
        ->SetFloatCurrentUnits(static_cast<float>(GetItem(ItemOf(value, kSlider))->GetValue()));
    if (!Target())
        return;
    ViewHandlerAdapter& view = *Target()->GetViewHandlers();
    // The first move of a drag begins the tracking, before the camera changes.
    if (!std::exchange(tracking, true))
        view.BeginTracking();
    ApplyToWindow();
    DocumentMarkCommand mark;
    view.Track(mark, 1);
}

void ViewRotatePalette::SliderReleased()
{
    // The flag is cleared even when there is no document any more. Without a move before it, a
    // release issues no command.
    if (std::exchange(tracking, false) && Target()) {
        Target()->GetViewHandlers()->EndTracking();
        Target()->DoCommand(Target()->NewCommand<DocumentMarkCommand>());
    }
    // Shows what the camera has now: a lens dragged to 1 comes back as 0.
    LoadFromCamera();
}

bool ViewRotatePalette::ItemHit(int item, int32_t, int32_t, uint16_t)
{
    for (int value = 0; value < kCameraValueCount; ++value) {
        if (item == ItemOf(value, kCaption)) {
            GoToItem(ItemOf(value, kField));
        } else if (item == ItemOf(value, kField)) {
            // Typing moves the slider but not the camera, which waits until the field is
            // validated.
            GetItem(ItemOf(value, kSlider))
                ->SetValue(static_cast<int32_t>(WithinRange(GetItem(item)->GetRawFloat(), value)));
        } else if (item == ItemOf(value, kSlider)) {
            // Moves arrive through the callback; a hit on the slider item ends the drag.
            SliderReleased();
            ReleaseToApplication();
        }
    }
    if (item == kOkItem && ValidateFocusedField()) {
        ApplyToWindow();
        ReleaseToApplication();
    }
    return false;
}

// A field applies as it is left, also with the limit in place of its number.
bool ViewRotatePalette::ValidateFocusedField()
{
    if (!Dialog::ValidateFocusedField())
        return false;
    for (int value = 0; value < kCameraValueCount; ++value) {
        if (IsFocusedField(ItemOf(value, kField))) {
            const bool isInRange = CheckCameraField(*this, ItemOf(value, kField), value);
            ApplyToWindow();
            return isInRange;
        }
    }
    return true;
}
