#include "App/Commands/Paint/ApplyMaterialCommand.h"

#include "App/Art/Artwork.h"
#include "App/Commands/Workspace.h"
#include "App/Scene/Objects/Scene3D.h"

#include <unordered_map>

// A part keeps its pattern while the kind of its colour stays.
static int TakeColor(ColorValue& color, const ColorValue& wanted, bool isPerPart)
{
    if (!isPerPart || color.kind != wanted.kind || color.kind == kColorCustom)
        return color.AssignFrom(wanted);
    color.TakeComponents(wanted);
    color.tint = wanted.tint;
    return 0;
}

static void TakeSettings(PaintAttribute& paint, const PaintAttribute& material, uint32_t fields)
{
    if (fields & kMaterialShader)
        paint.SetShader(material.GetShader());
    if (fields & kMaterialAmbient)
        paint.ka = material.ka;
    if (fields & kMaterialReflection) {
        paint.kd = material.kd;
        paint.ks = material.ks;
    }
    if (fields & kMaterialExponent)
        paint.Sp = material.Sp;
    if (fields & kMaterialBlends)
        paint.SetBlends(material.GetBlends());
    if (fields & kMaterialLineWidth)
        paint.lineWidth = material.lineWidth;
}

ApplyMaterialCommand::ApplyMaterialCommand(CommandTarget target, PaintAttributeTable& table,
                                           const PaintAttribute& material, uint32_t fields, int32_t sourceIndex)
    : NamedCommand(kUndoApplyMaterial, kCmdUndoable | kCmdMaterialsChanged),
      target(target),
      material(material),
      fields(fields),
      sourceIndex(sourceIndex),
      appended(table)
{
}

int ApplyMaterialCommand::Do()
{
    oldIndexes.Clear();
    if (target.scene ? target.scene->CollectAttrIndexes(oldIndexes, true)
                     : target.artwork->CollectAttrIndexes(oldIndexes, true))
        return 1;
    if (oldIndexes.IsEmpty())
        return kCommandRefused;

    IntList sources;
    IntList indexes;
    if (NumberSources(sources, indexes))
        return 1;
    if (appended.Count() == 0) // otherwise it is being redone
        for (const int32_t source : sources)
            if (appended.Add(NewAttributeFrom(source)))
                return 1;
    if (appended.Append())
        return 1;

    for (int32_t& index : indexes)
        index = appended.First() + std::min(index, appended.Count() - 1);
    Paint(indexes);
    oldCurrentIndex = appended.table.currentIndex;
    if (sourceIndex != kPerPart)
        appended.table.currentIndex = appended.First();
    return 0;
}

int ApplyMaterialCommand::Undo()
{
    Paint(oldIndexes);
    if (oldCurrentIndex < appended.table.Count())
        appended.table.currentIndex = oldCurrentIndex;
    appended.Withdraw();
    workspace->RefreshPalette(FollowingPalette::kColor);
    return 0;
}

int ApplyMaterialCommand::Redo()
{
    const int failure = Do();
    workspace->RefreshPalette(FollowingPalette::kColor);
    return failure;
}

// Lists the entries of which copies are made, and for each part which of them it gets.
int ApplyMaterialCommand::NumberSources(IntList& sources, IntList& numbers) const
{
    if (numbers.Reserve(oldIndexes.Count()))
        return 1;
    std::unordered_map<int32_t, int32_t> numberOf;
    for (const int32_t old : oldIndexes) {
        const int32_t source = sourceIndex == kPerPart ? old : sourceIndex;
        const auto [entry, isNew] = numberOf.try_emplace(source, sources.Count());
        if (isNew && sources.Append(source))
            return 1;
        numbers.Append(entry->second);
    }
    return 0;
}

PaintAttribute* ApplyMaterialCommand::NewAttributeFrom(int32_t source) const
{
    std::unique_ptr<PaintAttribute> paint(appended.table[source].Clone());
    const bool isPerPart = sourceIndex == kPerPart;
    if (!paint || ((fields & kMaterialFill) && TakeColor(paint->fillColor, material.fillColor, isPerPart)) ||
        ((fields & kMaterialStroke) && TakeColor(paint->strokeColor, material.strokeColor, isPerPart)) ||
        ((fields & kMaterialShade) && TakeColor(paint->shadeColor, material.shadeColor, isPerPart)))
        return nullptr;
    TakeSettings(*paint, material, fields);
    if (isPerPart && (fields & (kMaterialReflection | kMaterialExponent))) // or the change would not show
        paint->SetShader(kShadePhong);
    return paint.release();
}

void ApplyMaterialCommand::Paint(IntList& indexes) const
{
    indexes.SetCursor(0);
    if (target.scene)
        target.scene->TakeAttrIndexes(&appended.table, indexes, true);
    else
        target.artwork->TakeAttrIndexes(&appended.table, indexes, true);
}
