/*
 * Moves the selection by typed offsets or to a typed position, and shows the same numbers during a
 * drag. One flag decides how the three fields are read, and each path honours it: loading, showing
 * a drag and making the command. A position is always turned into an offset from the selection's
 * centre before anything moves. During a drag a stored base can stand in for that centre.
 */
#include "App/Dialog/Transform/MovePalette.h"

#include "App/Commands/Transform/TransformCommands.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "Resources/Dialogs/TransformItems.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

#include <cmath>

MovePalette::MovePalette(Application* owner)
    : TransformPalette(owner, {kTemplateMove,
                               kIndex,
                               kMenuMovePalette,
                               kMoveCopy,
                               kMoveReset,
                               {kMoveFieldX, kMoveFieldY, kMoveFieldZ},
                               kFieldHasUnit,
                               2,
                               0})
{
}

void MovePalette::Show(Application* owner)
{
    Toggle<MovePalette>(owner);
}

void MovePalette::SetOffsets(const Vector3& center)
{
    auto* const palette = FindShown<MovePalette>();
    if (!palette)
        return;
    // With a base at x = 10 and the centre dragged to x = 25, the field shows 15 by offsets and 25
    // by position.
    if (palette->isByOffsets)
        palette->ShowFields(center - (palette->dropBase ? *palette->dropBase : palette->GetSubject().worldCenter));
    else
        palette->ShowFields(center);
}

void MovePalette::UseDropOffsets()
{
    // The centre is stored even for a hidden palette, so that the offsets are right if it is shown
    // in mid-drag.
    if (auto* const palette = Find<MovePalette>())
        palette->dropBase = palette->GetSubject().worldCenter;
}

void MovePalette::EndDropOffsets()
{
    if (auto* const palette = Find<MovePalette>())
        palette->dropBase.reset();
}

void MovePalette::LoadFields(const Subject& subject)
{
    EnableItem(kMoveFieldZ - 1, !subject.isPlanar);
    EnableItem(kMoveFieldZ, !subject.isPlanar);
    ShowChoice(kMoveByOffsets, kMoveToPosition, subject.hasTarget, isByOffsets);
    // Only positions are loaded from the subject. Offsets are the user's own input and stay as
    // they are.
    if (subject.hasTarget && !isByOffsets)
        ShowFields(subject.worldCenter);
}

void MovePalette::ChoiceHit(int item)
{
    if (item != kMoveToPosition && item != kMoveByOffsets)
        return;
    isByOffsets = item == kMoveByOffsets;
    // Cleared first, since a number means something else in the other mode. LoadFields then fills
    // in the centre for positions; offsets stay at zero, which moves nothing.
    ShowFields({});
    LoadFields(GetSubject());
}

bool MovePalette::CheckField(int field)
{
    constexpr float kFarthest = 10000;
    constexpr float kShareShown[kUnitCount] = {1, 0.99996f, 0.99999f, 0.99999f}; // still inside when it is rounded
    // Read before the field is corrected, so that the alert still judges what was typed. In a unit
    // with the share 0.99999, typing -12000 points' worth leaves -9999.9 in the field and is still
    // refused.
    const float value = GetItem(field)->GetFloat();
    if (std::abs(value) > kFarthest)
        GetItem(field)->SetPointValue(std::copysign(kFarthest * kShareShown[preferences.unit], value));
    return !RangeAlert(kRangeDistance, value, -kFarthest, kFarthest, form.decimals);
}

Command* MovePalette::NewCommand(const Subject& subject, bool copies)
{
    // Moving to x = 50 from a centre at x = 20 gives an offset of 30. Flat art drops z, whatever
    // its disabled field holds.
    Vector3 offset = isByOffsets ? ReadFields() : ReadFields() - subject.worldCenter;
    if (subject.isPlanar)
        offset.z = 0;
    Matrix4 matrix;
    matrix.TranslateByVector(offset);
    if (copies)
        return MakeCopy(subject, matrix);
    if (subject.isPlanar)
        return AlertIfNull(new MoveCommand(*subject.window->GetEditedArtwork(), {offset.x, offset.y}));
    return AlertIfNull(new MoveCommand(*subject.window->GetEditedScene(), offset));
}
