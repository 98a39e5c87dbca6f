/*
 * Lets the user edit a scene's lights on a preview sphere and apply them to the document as one
 * command. Edits go to workingLights, while loadedLights keeps a copy of what was last read or
 * applied. Refresh compares that copy with the document to decide whether pending edits may stay.
 * The edits share a path: change the selected light, update the controls, render the sphere anew
 * and enable Apply and Revert. A drag is held apart in draggedView and reaches the light only when
 * it ends.
 */
#include "App/Dialog/Lighting/LightPalette.h"

#include "App/Commands/Paint/SetLightsCommand.h"
#include "App/Dialog/Items/PercentRow.h"
#include "App/Dialog/Items/Swatches.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Controls/StaticControl.h"
#include "App/Framework/Drawing/DrawingPort.h"
#include "App/Framework/Services/Input.h"
#include "App/Framework/Services/UIStrings.h"
#include "Platform/User/User.h"
#include "Resources/Dialogs/LightingItems.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

#include <algorithm>

// Takes a light just made, which may be null for want of memory.
static bool AppendNew(OwningList<Light>& lights, Light* light)
{
    // Append answers 0 on success. In either case the light is taken over: it goes into the list
    // or is deleted here, so callers must not use it after a failure.
    if (light && lights.Append(light) == 0)
        return true;
    delete light;
    return false;
}

static bool AppendCopies(OwningList<Light>& lights, const PtrList<Light>& others)
{
    // Stops at the first failure and leaves the copies made so far in the list; the caller has to
    // discard them.
    return std::ranges::all_of(others, [&](const Light* light) { return AppendNew(lights, light->Clone()); });
}

// --- The one palette

LightPalette::LightPalette(Application* owner) : DocumentPalette(owner, kTemplateLights, kIndex, kMenuLightPalette)
{
}

void LightPalette::Show(Application* owner)
{
    Toggle<LightPalette>(owner);
}

void LightPalette::Refresh()
{
    LightPalette* const palette = Find<LightPalette>();
    if (!palette)
        return;
    const DocumentWindow* const document = palette->Target();
    // Pending edits survive only if the same window is current and its lights still equal those
    // loaded. After an undo that alters the lights, for example, the comparison fails and the
    // palette loads them again.
    const bool areLoaded = document && document == palette->targetWindow && palette->hasTarget &&
                           AreEqual(*document->scene->lights, palette->loadedLights);
    areLoaded ? palette->FollowView(*document) : palette->Retarget();
}

bool LightPalette::OnCreate()
{
    auto& preview = ItemAs<StaticControl>(kLightsSphere);
    // The sphere is made here to fit the squared item, and the other methods use it without
    // checking that it exists.
    sphere.emplace(MakeSquareWell(preview));
    preview.painter = [this](DeviceContext dc, const PixelRect& area) { DrawPreview(dc, area); };
    GetItem(kLightsIntensity)->flags |= kFieldReal;
    GetItem(kLightsIntensity)->SetPrecision(1);
    return true;
}

bool LightPalette::ItemHit(int item, int32_t x, int32_t y, uint16_t)
{
    switch (item) {
    case kLightsApply:
        Apply();
        break;
    case kLightsRevert:
        if (!LoadLights())
            owner->NoMemoryAlert();
        break;
    case kLightsSphere:
        TrackPress({x, y});
        break;
    case kLightsNew:
        NewLight();
        break;
    case kLightsDelete:
        DeleteLight();
        break;
    case kLightsFlip:
        FlipLight();
        break;
    case kLightsIntensity:
        TakeIntensity();
        break;
    }
    return false;
}

bool LightPalette::ValidateFocusedField()
{
    const bool isNumber = Dialog::ValidateFocusedField();
    // The intensity is taken before the range check, and with the same limits: for 120 the light
    // gets 100 percent, and then the field is corrected to match.
    TakeIntensity();
    return isNumber && CheckPercentField(*this, kLightsIntensity, kErrorIntensityRange);
}

// --- The document

void LightPalette::DocumentChanged()
{
    if (targetWindow == owner->currentWindow)
        DocumentPalette::DocumentChanged();
    else
        Retarget();
}

void LightPalette::Retarget()
{
    targetWindow = owner->currentWindow;
    DocumentPalette::DocumentChanged();
    LoadLights();
}

// By the view one judges lights that are not applied yet: they stay.
void LightPalette::FollowView(const DocumentWindow& document)
{
    // The new matrix goes in before the controls and the preview are brought up to date. The
    // lights and the edited state are not touched.
    sphere->paletteMatrix = document.lightMatrix;
    ShowLightValues();
    sphere->RenderPreview(workingLights);
}

bool LightPalette::LoadLights()
{
    const DocumentWindow* const document = Target();
    workingLights.DeleteAll();
    loadedLights.DeleteAll();
    // The two lists hold separate copies, so editing one leaves the other fit for comparison. The
    // chain stops at the first failure, and hasTarget is then false, which keeps Refresh from
    // relying on a partly filled loadedLights.
    hasTarget = document && document->scene->lights && AppendCopies(workingLights, *document->scene->lights) &&
                AppendCopies(loadedLights, workingLights);
    if (hasTarget)
        sphere->paletteMatrix = document->lightMatrix;
    else
        workingLights.DeleteAll();
    selected = 0;
    ShowLightValues();
    sphere->RenderPreview(workingLights);
    SetEdited(false);
    // Having no document is not a failure, so Revert raises no memory alert for it.
    return hasTarget || !document;
}

void LightPalette::Apply()
{
    // Validation comes first because it also takes over a number still being typed, which can set
    // the changed flag tested below.
    if (!ValidateFocusedField())
        return;
    if (DocumentWindow* const document = Target(); document && changed) {
        // The command receives copies of its own, so later edits in the palette cannot reach the
        // lights it holds.
        std::unique_ptr<OwningList<Light>> lights(new OwningList<Light>);
        if (!lights || !AppendCopies(*lights, workingLights))
            return owner->NoMemoryAlert();
        Command* const command = document->NewCommand<SetLightsCommand>(*document->scene, std::move(lights));
        if (!command)
            return;
        document->DoCommand(command);
        // Repeats the applied lights as the loaded ones, so that Refresh finds no difference and
        // lets further edits stay.
        loadedLights.DeleteAll();
        AppendCopies(loadedLights, workingLights);
    }
    SetEdited(false);
    ReleaseToApplication();
}

// --- The working lights

Light* LightPalette::Selected() const
{
    // Null for an empty list, where selected is 0 and so is the count. Callers have to expect
    // that.
    return selected < workingLights.Count() ? workingLights[selected] : nullptr;
}

void LightPalette::NewLight()
{
    if (!hasTarget)
        return;
    if (!AppendNew(workingLights, Light::New()))
        return owner->NoMemoryAlert();
    selected = workingLights.Count() - 1;
    ShowLightValues();
    ShowEdit();
}

void LightPalette::DeleteLight()
{
    // The last light cannot be deleted. That is why index 0 is still valid as the new selection
    // after any removal.
    if (workingLights.Count() < 2)
        return;
    // The cursor gets the old index while the selection returns to 0: with three lights and 2
    // selected, the third goes and the first becomes selected.
    workingLights.SetCursor(std::exchange(selected, 0));
    delete workingLights.RemoveAtCursor();
    ShowLightValues();
    ShowEdit();
}

void LightPalette::FlipLight()
{
    Light* const light = Selected();
    if (!light)
        return;
    Vector3 view = sphere->LightToView(*light);
    // Changing the sign of z mirrors the light front to back as seen by the viewer: (0.6, 0, 0.8)
    // becomes (0.6, 0, -0.8).
    view.z = -view.z;
    sphere->ViewToLight(view, *light);
    ShowLightValues();
    ShowEdit();
}

// Whatever colour the light had, it becomes gray.
void LightPalette::TakeIntensity()
{
    Light* const light = Selected();
    const float percent = std::clamp(GetItem(kLightsIntensity)->GetRawFloat(), 0.0f, PercentRow::kFull);
    if (!light)
        return;
    // If the percentage matches the light's, the stored level is kept exactly. Multiplying by 100
    // and dividing again can give a slightly different float, which would count as an edit.
    const bool isNew = percent != light->color.x * PercentRow::kFull;
    const float level = isNew ? percent / PercentRow::kFull : light->color.x;
    const bool differs = level != light->color.x;
    light->color = {level, level, level};
    if (differs)
        ShowEdit();
}

void LightPalette::TrackPress(IntPoint inPalette)
{
    const IntRect well = GetItem(kLightsSphere)->GetRect();
    // From palette coordinates to those of the picture inside the well: with the well at (10, 20),
    // a press at (40, 50) becomes (28, 28). A press that hits no light leaves the selection as it
    // is.
    const IntPoint press = {inPalette.x - well.left - kWellBorder, inPalette.y - well.top - kWellBorder};
    const int32_t hit = sphere->LightAt(workingLights, press);
    if (hit < 0)
        return;
    selected = hit;
    ShowLightValues();
    if (IsPrimaryButtonDown() && DragLight(press)) { // the pointer may have moved on after a click
        ShowLightValues();
        ShowEdit();
    }
}

// False when the button goes up where it went down.
bool LightPalette::DragLight(const IntPoint& press)
{
    const WindowHandle preview = GetItem(kLightsSphere)->window;
    DrawingPort port(preview, 0, 0);
    // The port works in coordinates of the preview's window, which include the well's border. It
    // is added back here and taken off each mouse position below.
    port.SetLastMouse(press.x + kWellBorder, press.y + kWellBorder, 0);
    // Paints the new selection at once, before the loop starts waiting for the mouse.
    UpdateWindow(preview);
    for (IntPoint mouse; port.WaitMouseMoved(mouse);) {
        // Each step continues from the previous position, and the first from the light's own.
        // While draggedView has a value, DrawPreview shows it in place of the selection; the light
        // itself is unchanged.
        draggedView = sphere->DraggedTo({mouse.x - kWellBorder, mouse.y - kWellBorder},
                                        draggedView.value_or(sphere->LightToView(*Selected())));
        InvalidateItem(kLightsSphere);
        UpdateWindow(preview);
    }
    if (!draggedView)
        return false;
    // Emptying draggedView as it is stored lets the preview show the selection again, and the next
    // drag start from its own light.
    sphere->ViewToLight(*std::exchange(draggedView, std::nullopt), *Selected());
    return true;
}

// --- What is shown

void LightPalette::SetEdited(bool edited)
{
    changed = edited;
    EnableItem(kLightsApply, edited);
    EnableItem(kLightsRevert, edited);
}

void LightPalette::ShowEdit()
{
    // The picture must be rendered before the item is repainted, because DrawPreview takes its
    // image from the sphere.
    sphere->RenderPreview(workingLights);
    InvalidateItem(kLightsSphere);
    SetEdited(true);
}

void LightPalette::ShowLightValues()
{
    const Light* const light = Selected();
    const Vector3 view = light ? sphere->LightToView(*light) : Vector3();
    const bool frontSide = !LightSphere::IsBehind(view), flipAllowed = !LightSphere::IsOnSilhouette(view);
    // The caption names the side that the light would go to, not the one it is on.
    GetItem(kLightsFlip)
        ->SetText(LoadUIString(kStringsCaptions, frontSide ? kCaptionLightToBack : kCaptionLightToFront));
    EnableItem(kLightsFlip, flipAllowed);
    EnableItem(kLightsNew, hasTarget);
    // The same limit as in DeleteLight, which checks it again for itself.
    EnableItem(kLightsDelete, workingLights.Count() > 1);
    for (const int item : {kLightsIntensityLabel, kLightsIntensity, kLightsIntensityUnit})
        EnableItem(item, light);
    if (light)
        GetItem(kLightsIntensity)->SetFloatCurrentUnits(light->color.x * PercentRow::kFull);
    else
        GetItem(kLightsIntensity)->SetText("");
    InvalidateItem(kLightsSphere);
}

void LightPalette::DrawPreview(DeviceContext dc, const PixelRect& area) const
{
    // The picture starts at the well's inner corner, the same origin that TrackPress and DragLight
    // reach by subtracting the border.
    const PixelPoint corner = DrawWell(dc, area).TopLeft();
    if (draggedView)
        sphere->WithDraggedMarker(*draggedView).Draw(dc, corner);
    else if (const Light* const light = Selected())
        sphere->WithSelection(*light).Draw(dc, corner);
    else
        sphere->Picture().Draw(dc, corner);
}
