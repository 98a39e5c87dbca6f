#include "App/Dialog/Transform/RotatePalette.h"

#include "App/Commands/Transform/TransformCommands.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "Resources/Dialogs/TransformItems.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

RotatePalette::RotatePalette(Application* owner)
    : TransformPalette(owner, {kTemplateRotate,
                               kIndex,
                               kMenuRotatePalette,
                               kRotateCopy,
                               kRotateReset,
                               {kRotateFieldX, kRotateFieldY, kRotateFieldZ},
                               kFieldReal,
                               1,
                               0})
{
}

void RotatePalette::Show(Application* owner)
{
    Toggle<RotatePalette>(owner);
}

void RotatePalette::SetAngles(const Vector3& degrees)
{
    if (auto* const palette = Find<RotatePalette>())
        palette->ShowFields(degrees);
}

void RotatePalette::LoadFields(const Subject& subject)
{
    for (const int item : {kRotateFieldX - 1, +kRotateFieldX, kRotateFieldY - 1, +kRotateFieldY})
        EnableItem(item, !subject.isPlanar);
    if (subject.isPlanar)
        ShowFields({}, kRotateFieldZ);
    ShowChoice(kRotateOwnAxes, kRotateSceneAxes, subject.single, ownAxes);
}

void RotatePalette::ChoiceHit(int item)
{
    if (item != kRotateSceneAxes && item != kRotateOwnAxes)
        return;
    ownAxes = item == kRotateOwnAxes;
    ShowFields({});
    LoadFields(GetSubject());
}

bool RotatePalette::CheckField(int field)
{
    return KeepWithin(field, -360, 360, kRangeAngle);
}

Command* RotatePalette::NewCommand(const Subject& subject, bool copies)
{
    const Vector3 angles = ReadFields();
    Matrix4 turn;
    turn.RotateX(angles.x);
    turn.RotateY(angles.y);
    turn.RotateZ(angles.z);
    const Matrix4 matrix = AboutCenter(subject, turn, ownAxes);
    return copies ? MakeCopy(subject, matrix)
                  : AlertIfNull(new RotateCommand(subject.window->GetCommandTarget(), matrix));
}
