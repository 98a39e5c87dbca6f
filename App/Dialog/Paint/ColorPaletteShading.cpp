/*
 * Runs the shading page: the shader model, three percent rows and the number of blend steps.
 * SetUpShadingPage has to come first, as it creates the rows that the other methods use unasked.
 * Each row writes its value straight into edit.material, notes the field as changed and calls
 * MaterialEdited; LoadShadingValues fills the rows from the material. Steps pass through
 * BlendStepsWithinRange both when they are shown and when they are typed, so the two can be
 * compared.
 */
#include "App/Dialog/Paint/ColorPalette.h"

#include "App/Dialog/Paint/ShadeOptionsDialog.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/UIStrings.h"
#include "Resources/Dialogs/PaintItems.h"
#include "Resources/StringIds.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr struct ModelItems {
    Shader model;
    int button, mark;
} kModels[] = {
    {kShadeFlat, kPaintFlat, kPaintFlatMark},
    {kShadeDiffuse, kPaintDiffuse, kPaintDiffuseMark},
    {kShadePhong, kPaintPhong, kPaintPhongMark},
};

int CaptionOf(int32_t model)
{
    return model == kShadePhong     ? kColorCaptionPhong
           : model == kShadeDiffuse ? kColorCaptionDiffuse
                                    : kColorCaptionFlat;
}

// Anything below 1 stands for the setting in the preferences, and anything above kMostBlends is
// cut to it.
int32_t BlendStepsWithinRange(int32_t steps)
{
    return steps < 1 ? preferences.renderSetting : std::min(steps, PaintAttribute::kMostBlends);
}

} // namespace

void ColorPalette::SetUpShadingPage()
{
    // The inner function keeps store and field by value, because it is called long after setUp has
    // returned.
    const auto setUp = [this](std::optional<PercentRow>& row, int slider, MaterialField field, auto store) {
        row.emplace(*this, slider, PercentRow::kWholeNumbers, [=, this](float percent) {
            store(edit.material, percent);
            edit.NoteChanged(field);
            MaterialEdited();
        });
    };
    setUp(ambientRow, kPaintAmbient, kMaterialAmbient,
          [](PaintAttribute& material, float percent) { material.ka = percent / PercentRow::kFull; });
    // One slider sets both parts, which add up to 1: 75 percent gives kd = 0.75 and ks = 0.25.
    setUp(matteRow, kPaintMatte, kMaterialReflection, [](PaintAttribute& material, float percent) {
        material.kd = percent / PercentRow::kFull;
        material.ks = 1 - material.kd;
    });
    setUp(glossRow, kPaintGloss, kMaterialExponent,
          [](PaintAttribute& material, float percent) { material.Sp = static_cast<int32_t>(percent); });
    GetItem(kPaintSteps)->flags |= kFieldInteger;
}

void ColorPalette::LoadShadingValues()
{
    PaintAttribute& material = edit.material;
    // ks leads here and kd is derived from it, in whole percents: ks = 0.25 gives 75 on the slider
    // and kd = 0.75. No field is noted as changed, so loading doesn't count as an edit.
    const float matte = std::round((1 - material.ks) * PercentRow::kFull);
    material.kd = matte / PercentRow::kFull;
    ambientRow->SetPercent(std::round(material.ka * PercentRow::kFull), edit.IsMixed(kMaterialAmbient));
    matteRow->SetPercent(matte, edit.IsMixed(kMaterialReflection));
    glossRow->SetPercent(static_cast<float>(material.Sp), edit.IsMixed(kMaterialExponent));
    LoadBlendSteps();
}

void ColorPalette::LoadBlendSteps()
{
    if (edit.IsMixed(kMaterialBlends))
        GetItem(kPaintSteps)->SetText("");
    else
        GetItem(kPaintSteps)->SetValue(ShownBlendSteps());
}

void ColorPalette::UpdateShadingItems()
{
    const int32_t model = edit.material.GetShader();
    const bool isFilled = edit.material.fillColor.kind != kColorNone;
    // Flat shading uses none of the values, diffuse shading the ambient row and the steps, and the
    // remaining model the matte and gloss rows, too. Without a fill everything is disabled.
    const bool isShaded = isFilled && model != kShadeFlat, isGlossy = isShaded && model != kShadeDiffuse;

    for (const ModelItems& items : kModels) {
        ShowItem(items.button, showsShading);
        EnableItem(items.button, isFilled);
        ShowItem(items.mark, showsShading && isFilled && items.model == model);
    }
    for (PercentRow* row : {&*ambientRow, &*matteRow, &*glossRow}) {
        row->Show(showsShading);
        row->Enable(row == &*ambientRow ? isShaded : isGlossy);
    }
    for (const int item : {kPaintStepsLabel, kPaintSteps, kPaintComputeSteps}) {
        ShowItem(item, showsShading);
        EnableItem(item, isShaded);
    }
    if (showsShading)
        GetItem(kPaintKindCaption)->SetText(isFilled ? LoadUIString(kStringsColorCaptions, CaptionOf(model)) : "");
}

// A blank steps field is not read as a number: it falls through to the rows, and the differing
// steps stay as they are.
bool ColorPalette::HitShadingPage(int item)
{
    if (const auto* chosen = std::ranges::find(kModels, item, &ModelItems::button); chosen != std::end(kModels))
        ChooseModel(chosen->model);
    else if (item == kPaintStepsLabel)
        GoToItem(kPaintSteps);
    else if (item == kPaintSteps && !IsShadingFieldBlank())
        SetBlendSteps(BlendStepsWithinRange(GetItem(item)->GetValue()));
    else if (item == kPaintComputeSteps)
        ComputeBlendSteps();
    else
        return ambientRow->ItemHit(item) || matteRow->ItemHit(item) || glossRow->ItemHit(item);
    return true;
}

void ColorPalette::ChooseModel(Shader model)
{
    // With mixed models even the one that is marked can be chosen, which gives it to all.
    if (model == edit.material.GetShader() && !edit.IsMixed(kMaterialShader))
        return;
    edit.material.SetShader(model);
    edit.NoteChanged(kMaterialShader);
    // The rows are enabled for the new model before FocusCurrentField turns to the ambient row.
    UpdateShadingItems();
    MaterialEdited();
    FocusCurrentField();
}

// --- The steps of the blend

int32_t ColorPalette::ShownBlendSteps() const
{
    return BlendStepsWithinRange(edit.material.GetBlends());
}

// Compares with the shown number, not the stored one. If the material holds 0 and the preferences
// give 50, the field shows 50, and confirming it doesn't turn the setting into a fixed number.
void ColorPalette::SetBlendSteps(int32_t steps)
{
    if (steps == ShownBlendSteps() && !edit.IsMixed(kMaterialBlends))
        return;
    edit.material.SetBlends(steps);
    edit.NoteChanged(kMaterialBlends);
    SetChanged();
}

void ColorPalette::ComputeBlendSteps()
{
    const PaintAttribute& material = edit.material;
    // Only the Phong model scales by kd; for the others the factor is 1.
    const float darkening = material.GetShader() == kShadePhong ? material.kd : 1;
    const std::optional<int32_t> steps =
        ShadeOptionsDialog::Run(owner, {material.fillColor, material.shadeColor, material.ka, darkening});
    // Without a result the steps stay as they were, but the field gets the focus in both cases.
    if (steps) {
        GetItem(kPaintSteps)->SetValue(*steps);
        SetBlendSteps(*steps);
    }
    FocusItem(kPaintSteps, true);
}

// --- Checking

bool ColorPalette::IsShadingFieldBlank() const
{
    return ambientRow->IsFocusedAndBlank() || matteRow->IsFocusedAndBlank() || glossRow->IsFocusedAndBlank() ||
           (IsFocusedField(kPaintSteps) && edit.IsMixed(kMaterialBlends) && GetItem(kPaintSteps)->GetText().empty());
}

bool ColorPalette::CheckShadingField()
{
    // With their limits these three are good enough to go on.
    ambientRow->CheckRange(kErrorAmbientRange);
    matteRow->CheckRange(kErrorDiffuseRange);
    glossRow->CheckRange(kErrorHighlightRange);

    // A typed 0 turns into the setting in the preferences, a number that is too high into
    // kMostBlends. The corrected number is in the field and in edit before the alert appears.
    const int32_t typed = GetItem(kPaintSteps)->GetValue(), steps = BlendStepsWithinRange(typed);
    if (!IsFocusedField(kPaintSteps) || steps == typed)
        return true;
    GetItem(kPaintSteps)->SetValue(steps);
    SetBlendSteps(steps);
    ErrorAlert(typed < 1 ? kErrorTooFewBlendSteps : kErrorTooManyBlendSteps);
    FocusItem(kPaintSteps, true);
    return false;
}
