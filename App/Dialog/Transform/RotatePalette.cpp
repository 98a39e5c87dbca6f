/*
 * Turns the selection by three typed angles about its centre, along the scene's axes or an
 * object's own. The fields are the only store of the angles: a drag writes to them, and the
 * command reads them back. The command gets the matrix that turns the selection and, beside it,
 * the turn as the user meant it, since a matrix cannot tell a long way round from a short one.
 */
#include "App/Dialog/Transform/RotatePalette.h"

#include "App/Commands/Transform/TransformCommands.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "App/Geometry/StretchAndTurn.h"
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
    // The plus makes each item a plain int, so that the elements of the list share one type.
    for (const int item : {kRotateFieldX - 1, +kRotateFieldX, kRotateFieldY - 1, +kRotateFieldY})
        EnableItem(item, !subject.isPlanar);
    // Flat art turns about z only. X and y are set to zero, because NewCommand reads all three
    // fields, even disabled ones; z keeps its value.
    if (subject.isPlanar)
        ShowFields({}, kRotateFieldZ);
    ShowChoice(kRotateOwnAxes, kRotateSceneAxes, subject.single, ownAxes);
}

void RotatePalette::ChoiceHit(int item)
{
    if (item != kRotateSceneAxes && item != kRotateOwnAxes)
        return;
    ownAxes = item == kRotateOwnAxes;
    // Angles entered for one set of axes are not carried over to the other.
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
    // The order is fixed: x, then y, then z. Another order would give another result for the same
    // angles.
    const auto matrixOf = [&](const Vector3& degrees) {
        Matrix4 turn;
        turn.RotateX(degrees.x);
        turn.RotateY(degrees.y);
        turn.RotateZ(degrees.z);
        return AboutCenter(subject, turn, ownAxes);
    };
    if (copies)
        return MakeCopy(subject, matrixOf(angles));
    // A third of a turn about one axis is always less than half a circle, which its matrix tells.
    const bool isAboutOneAxis = (angles.x != 0) + (angles.y != 0) + (angles.z != 0) == 1;
    // For 270 degrees about z the whole matrix would read as -90; a third of it reads as 90, and
    // three times that is 270. With several axes, thirds do not add up to the whole turn, so the
    // full matrix is read.
    const Vector3 way =
        isAboutOneAxis ? StretchAndTurn(matrixOf(angles * (1.0 / 3))).turn * 3 : StretchAndTurn(matrixOf(angles)).turn;
    return AlertIfNull(
        new RotateCommand(subject.window->GetCommandTarget(), matrixOf(angles), UserTurn{way, subject.worldCenter}));
}
