#include "App/Dialog/Transform/MovePalette.h"

#include "App/Commands/Transform/TransformCommands.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

#include <cmath>

namespace {

enum Item { kX = 3, kY = 5, kZ = 7, kToPosition = 8, kByOffsets = 9, kCopy = 10, kReset = 11 };

} // namespace

MovePalette::MovePalette(Application* owner)
    : TransformPalette(
          owner, {kTemplateMove, kMovePalette, kMenuMovePalette, kCopy, kReset, {kX, kY, kZ}, kFieldHasUnit, 2, 0})
{
}

void MovePalette::Show(Application* owner)
{
    Toggle<MovePalette>(owner, kMovePalette);
}

void MovePalette::SetOffsets(const Vector3& center)
{
    auto* const palette = static_cast<MovePalette*>(Find(kMovePalette));
    if (!palette || !palette->IsVisible())
        return;
    if (palette->isByOffsets)
        palette->ShowValues(center - (palette->dropBase ? *palette->dropBase : palette->GetSubject().worldCenter));
    else
        palette->ShowValues(center);
}

void MovePalette::UseDropOffsets()
{
    if (auto* const palette = static_cast<MovePalette*>(Find(kMovePalette)))
        palette->dropBase = palette->GetSubject().worldCenter;
}

void MovePalette::EndDropOffsets()
{
    if (auto* const palette = static_cast<MovePalette*>(Find(kMovePalette)))
        palette->dropBase.reset();
}

void MovePalette::Load(const Subject& subject)
{
    EnableItem(kZ - 1, !subject.isPlanar);
    EnableItem(kZ, !subject.isPlanar);
    ShowChoice(kByOffsets, kToPosition, subject.hasTarget, isByOffsets);
    if (subject.hasTarget && !isByOffsets)
        ShowValues(subject.worldCenter);
}

void MovePalette::ChoiceHit(int item)
{
    if (item != kToPosition && item != kByOffsets)
        return;
    isByOffsets = item == kByOffsets;
    ShowValues({});
    Load(GetSubject());
}

bool MovePalette::CheckField(int field)
{
    constexpr float kFarthest = 10000;
    constexpr float kShareShown[kUnitCount] = {1, 0.99996f, 0.99999f, 0.99999f}; // still inside when it is rounded
    const float value = GetItem(field)->GetFloat();
    if (std::abs(value) > kFarthest)
        GetItem(field)->SetPointValue(std::copysign(kFarthest * kShareShown[preferences.unit], value));
    return !RangeAlert(kRangeDistance, value, -kFarthest, kFarthest, form.decimals);
}

Command* MovePalette::NewCommand(const Subject& subject, bool copies)
{
    Vector3 offset = isByOffsets ? Values() : Values() - subject.worldCenter;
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
