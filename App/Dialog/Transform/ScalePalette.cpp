/*
 * Scales the selection by percentages about its centre, uniformly or per axis, along the scene's
 * axes or an object's own. The fields hold percent, while drags and matrices use factors, so
 * values are converted on the way in and out. In uniform mode a change to one field is copied to
 * the others at once, and the command can simply read all three. It is made only if the result is
 * neither too small nor out of range.
 */
#include "App/Dialog/Transform/ScalePalette.h"

#include "App/Commands/Transform/MatrixRange.h"
#include "App/Commands/Transform/TransformCommands.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "Resources/Dialogs/TransformItems.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

#include <algorithm>
#include <cmath>

static constexpr float kUnchanged = 100, kLargest = 10000; // percent

ScalePalette::ScalePalette(Application* owner)
    : TransformPalette(owner, {kTemplateScale,
                               kIndex,
                               kMenuScalePalette,
                               kScaleCopy,
                               kScaleReset,
                               {kScaleFieldX, kScaleFieldY, kScaleFieldZ},
                               kFieldReal,
                               2,
                               kUnchanged})
{
}

void ScalePalette::Show(Application* owner)
{
    Toggle<ScalePalette>(owner);
}

void ScalePalette::SetValues(bool uniform, const Vector3& factors)
{
    auto* const palette = Find<ScalePalette>();
    if (!palette)
        return;
    palette->SetUniform(uniform);
    // Uniform scaling takes the x factor for all axes: a factor of 1.5 shows as 150 in each field.
    palette->ShowFields((uniform ? Vector3(factors.x, factors.x, factors.x) : factors) * kUnchanged);
}

void ScalePalette::LoadFields(const Subject& subject)
{
    for (const int item : {kScaleFieldZ - 1, +kScaleFieldZ, kScaleFieldZ + 1})
        EnableItem(item, !subject.isPlanar);
    ShowChoice(kScaleUniform, kScalePerAxis, subject.hasTarget, uniform);
    ShowChoice(kScaleOwnAxes, kScaleSceneAxes, subject.single, ownAxes);
}

void ScalePalette::SetUniform(bool on)
{
    uniform = on;
    ShowChoice(kScaleUniform, kScalePerAxis, true, on);
}

void ScalePalette::MakeUniform(int field)
{
    // The limited value goes to the other fields only, so the one being typed in is not disturbed.
    // Typing 12000 puts 10000 in the others; CheckField deals with the typed one.
    const float percent = std::clamp(GetItem(field)->GetRawFloat(), 0.f, kLargest);
    ShowFields({percent, percent, percent}, field);
}

void ScalePalette::ChoiceHit(int item)
{
    if (item == kScaleUniform || item == kScalePerAxis)
        SetUniform(item == kScaleUniform);
    if (item == kScaleSceneAxes || item == kScaleOwnAxes)
        ownAxes = item == kScaleOwnAxes;
    // Hits on the fields arrive here too. Switching to uniform spreads the x value, and typing
    // spreads the value of the field in use.
    if (uniform && (item == kScaleUniform || std::ranges::count(form.fields, item) != 0))
        MakeUniform(item == kScaleUniform ? kScaleFieldX : item);
    LoadFields(GetSubject());
}

bool ScalePalette::CheckField(int field)
{
    return KeepWithin(field, 0, kLargest, kRangeScale);
}

Command* ScalePalette::NewCommand(const Subject& subject, bool copies)
{
    constexpr double kLeastVolume = 5e-10; // as a share of the unscaled one
    const Vector3 factors = ReadFields() * (1 / kUnchanged);
    Matrix4 scaling;
    // Flat art keeps its z factor at 1, whatever the disabled field holds.
    scaling.Scale(factors.x, factors.y, subject.isPlanar ? 1 : factors.z);
    const Matrix4 matrix = AboutCenter(subject, scaling, ownAxes);
    // A single object's earlier scaling counts, so that it cannot vanish in steps. At 1 percent on
    // each axis the volume falls to 1e-6, which passes; doing it again gives 1e-12, which is
    // refused, as is 0 percent. Several objects count from 1.
    const double volumeSoFar = subject.single ? subject.single->GetMatrix().Determinant() : 1;
    const bool isTooSmall = std::abs(scaling.Determinant() * volumeSoFar) < kLeastVolume;
    // The range is tested only when the volume is large enough, so just one of the two errors is
    // shown.
    if (isTooSmall || !MatrixKeepsSelectionInRange(subject.window->GetCommandTarget(), matrix)) {
        ErrorAlert(isTooSmall ? kErrorScaleTooSmall : kErrorScaleTooLarge);
        return nullptr;
    }
    return copies ? MakeCopy(subject, matrix)
                  : AlertIfNull(new ScaleCommand(subject.window->GetCommandTarget(), matrix));
}
