/*
 * Carries a camera's four angles between documents and dialogs as one array, indexed by
 * CameraValue, and holds them to their limits.
 */
#include "App/Dialog/Camera/CameraValues.h"

#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Dialogs/Dialog.h"
#include "App/Framework/Services/Alerts.h"
#include "Resources/StringIds.h"

#include <algorithm>

CameraValues ValuesOf(const Camera& camera)
{
    const ViewAngles angles = camera.GetViewAngles();
    return {camera.GetPerspectiveAngle(), angles.horizontal, angles.vertical, camera.GetRoll()};
}

void ApplyToDocument(DocumentWindow& document, const CameraValues& values)
{
    // Compared exactly; equal values leave the document alone.
    if (values != ValuesOf(document.GetCamera()))
        document.ApplyPreset(values[kLens], {values[kAzimuth], values[kElevation]}, values[kRoll]);
}

float WithinRange(float angle, int value)
{
    return std::clamp(angle, kLeastCameraValues[value], kMostCameraValues[value]);
}

bool CheckCameraField(Dialog& dialog, int field, int value)
{
    DialogItem& item = *dialog.GetItem(field);
    const float typed = item.GetRawFloat();
    // A lens typed as 170 differs from its clamped 160, so 160 goes into the field before the
    // alert.
    if (typed == WithinRange(typed, value))
        return true;
    item.SetFloatCurrentUnits(WithinRange(typed, value));
    ValueAlert(kRangeAngle, kLeastCameraValues[value], kMostCameraValues[value]);
    dialog.FocusItem(field, true);
    return false;
}
