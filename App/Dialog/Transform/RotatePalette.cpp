#include "App/Dialog/Transform/RotatePalette.h"

#include "App/Commands/Transform/TransformCommands.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

namespace {

enum Item { kX = 3, kY = 5, kZ = 7, kSceneAxes = 11, kOwnAxes = 12, kCopy = 13, kReset = 14 };

} // namespace

RotatePalette::RotatePalette(Application* owner)
    : TransformPalette(
          owner, {kTemplateRotate, kRotatePalette, kMenuRotatePalette, kCopy, kReset, {kX, kY, kZ}, kFieldReal, 1, 0})
{
}

void RotatePalette::Show(Application* owner)
{
    Toggle<RotatePalette>(owner, kRotatePalette);
}

void RotatePalette::SetAngles(const Vector3& degrees)
{
    if (auto* const palette = static_cast<RotatePalette*>(Find(kRotatePalette)))
        palette->ShowValues(degrees);
}

void RotatePalette::Load(const Subject& subject)
{
    for (const int item : {kX - 1, +kX, kY - 1, +kY})
        EnableItem(item, !subject.isPlanar);
    if (subject.isPlanar)
        ShowValues({}, kZ);
    ShowChoice(kOwnAxes, kSceneAxes, subject.single, ownAxes);
}

void RotatePalette::ChoiceHit(int item)
{
    if (item != kSceneAxes && item != kOwnAxes)
        return;
    ownAxes = item == kOwnAxes;
    ShowValues({});
    Load(GetSubject());
}

bool RotatePalette::CheckField(int field)
{
    return KeepWithin(field, -360, 360, kRangeAngle);
}

Command* RotatePalette::NewCommand(const Subject& subject, bool copies)
{
    const Vector3 angles = Values();
    Matrix4 turn;
    turn.RotateX(angles.x);
    turn.RotateY(angles.y);
    turn.RotateZ(angles.z);
    const Matrix4 matrix = AboutCenter(subject, turn, ownAxes);
    return copies ? MakeCopy(subject, matrix)
                  : AlertIfNull(new RotateCommand(subject.window->GetCommandTarget(), matrix));
}
