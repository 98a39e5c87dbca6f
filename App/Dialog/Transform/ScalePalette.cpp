#include "App/Dialog/Transform/ScalePalette.h"

#include "App/Art/Artwork.h"
#include "App/Commands/Transform/MatrixRange.h"
#include "App/Commands/Transform/TransformCommands.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "App/Scene/Objects/Scene3D.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

#include <algorithm>
#include <cmath>

namespace {

enum Item {
    kCopy = 2,
    kReset = 3,
    kUniform = 5,
    kPerAxis = 6,
    kSceneAxes = 7,
    kOwnAxes = 8,
    kX = 10,
    kY = 13,
    kZ = 16
};

constexpr float kUnchanged = 100, kLargest = 10000; // percent

bool KeepsSelectionInRange(const CommandTarget& target, const Matrix4& matrix)
{
    if (target.artwork) {
        Rect2D bounds;
        target.artwork->GetBounds(bounds, true, nullptr);
        return MatrixKeepsRectInRange(bounds, matrix);
    }
    BBox3D bounds;
    target.scene->GetBounds(bounds, true);
    return MatrixKeepsBoxInRange(bounds, matrix);
}

} // namespace

ScalePalette::ScalePalette(Application* owner)
    : TransformPalette(
          owner,
          {kTemplateScale, kScalePalette, kMenuScalePalette, kCopy, kReset, {kX, kY, kZ}, kFieldReal, 2, kUnchanged})
{
}

void ScalePalette::Show(Application* owner)
{
    Toggle<ScalePalette>(owner, kScalePalette);
}

void ScalePalette::SetValues(bool uniform, const Vector3& factors)
{
    auto* const palette = static_cast<ScalePalette*>(Find(kScalePalette));
    if (!palette)
        return;
    palette->uniform = uniform;
    palette->ShowValues((uniform ? Vector3(factors.x, factors.x, factors.x) : factors) * kUnchanged);
    palette->ShowChoice(kUniform, kPerAxis, true, uniform);
}

void ScalePalette::Load(const Subject& subject)
{
    for (const int item : {kZ - 1, +kZ, kZ + 1})
        EnableItem(item, !subject.isPlanar);
    ShowChoice(kUniform, kPerAxis, subject.hasTarget, uniform);
    ShowChoice(kOwnAxes, kSceneAxes, subject.single, ownAxes);
}

void ScalePalette::MakeUniform(int field)
{
    const float percent = std::clamp(GetItem(field)->GetRawFloat(), 0.f, kLargest);
    ShowValues({percent, percent, percent}, field);
}

void ScalePalette::ChoiceHit(int item)
{
    if (item == kUniform || item == kPerAxis)
        uniform = item == kUniform;
    if (item == kSceneAxes || item == kOwnAxes)
        ownAxes = item == kOwnAxes;
    if (uniform && (item == kUniform || std::ranges::count(form.fields, item) != 0))
        MakeUniform(item == kUniform ? kX : item);
    Load(GetSubject());
}

bool ScalePalette::CheckField(int field)
{
    return KeepWithin(field, 0, kLargest, kRangeScale);
}

Command* ScalePalette::NewCommand(const Subject& subject, bool copies)
{
    constexpr double kLeastVolume = 5e-10; // as a share of the unscaled one
    const Vector3 factors = Values() * (1 / kUnchanged);
    Matrix4 scaling;
    scaling.Scale(factors.x, factors.y, subject.isPlanar ? 1 : factors.z);
    const Matrix4 matrix = AboutCenter(subject, scaling, ownAxes);
    const double volumeSoFar = subject.single ? subject.single->GetMatrix().Determinant() : 1;
    const bool isTooSmall = std::abs(scaling.Determinant() * volumeSoFar) < kLeastVolume;
    if (isTooSmall || !KeepsSelectionInRange(subject.window->GetCommandTarget(), matrix)) {
        ErrorAlert(isTooSmall ? kErrorScaleTooSmall : kErrorScaleTooLarge);
        return nullptr;
    }
    return copies ? MakeCopy(subject, matrix)
                  : AlertIfNull(new ScaleCommand(subject.window->GetCommandTarget(), matrix));
}
