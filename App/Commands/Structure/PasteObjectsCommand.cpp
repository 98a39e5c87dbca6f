/*
 * Clones the objects of a source scene and its paint attributes into the target scene. Do plans
 * the copies, gathers the paint and calls Redo, which appends the attributes before the copies
 * enter and then corrects the copies' indexes into the table. Naming, merging colours and moving
 * into view follow only once that has worked. Undo takes the copies out first and the attributes
 * after them.
 */
#include "App/Commands/Structure/PasteObjectsCommand.h"

#include "App/Commands/State/WithoutFlags.h"
#include "App/Commands/Transform/Motions.h"
#include "App/Geometry/View/CameraMapping.h"

PasteObjectsCommand::PasteObjectsCommand(Scene3D& scene, Scene3D& source, const Where& where)
    : TreeEditCommand(kUndoPaste, kCmdEdits | kCmdDeselectFirst, scene),
      source(source),
      where(where),
      attributes(*scene.attributeTable),
      colors(attributes)
{
    // Balanced by the Release in the destructor.
    source.AddReference();
}

int PasteObjectsCommand::Do()
{
    OwningList<ColorValue> customColors;
    if (const int failure = PlanCopies())
        return failure;
    if (CopyPaint(customColors))
        return 1;
    // The copies were selected while they were planned; clearing the scene before they enter
    // leaves just them selected.
    target.scene->Select(0, 0);
    if (const int failure = Redo())
        return failure;
    target.scene->AssignNames(sceneEdit.Added()); // not the group that they have come into
    colors.Merge(customColors);
    MoveIntoView();
    return 0;
}

int PasteObjectsCommand::Undo()
{
    if (const int failure = TreeEditCommand::Undo())
        return failure;
    // Only after the copies that refer to them have left.
    attributes.Withdraw();
    return 0;
}

int PasteObjectsCommand::Redo()
{
    if (attributes.Append())
        return 1;
    if (const int failure = TreeEditCommand::Redo()) {
        attributes.Withdraw();
        return failure;
    }
    // Copies start with the source's numbering, from 0. If the attributes land at 5, index 2
    // becomes 7; if a later Redo lands them at 8, the shift is 3 and it becomes 10.
    if (const int32_t shift = attributes.First() - firstAttribute; shift != 0 && attributes.Count() > 0) {
        for (Object3D* copy : sceneEdit.Added())
            copy->ShiftAttrIndexes(shift, false);
        for (Art* tile : tiles)
            tile->ShiftAttrIndexes(shift, false);
    }
    firstAttribute = attributes.First();
    colors.Follow();
    return 0;
}

int PasteObjectsCommand::PlanCopies()
{
    GGroup* group = target.scene;
    int32_t index = SceneEdit::kAtEnd;
    if (Object3D* const reference = where.reference; reference && reference != target.scene) {
        const bool isInto = where.placement == kPlaceInto;
        group = isInto ? AsGroup(reference) : reference->parent;
        if (!group)
            return kCommandRefused;
        // A reference at index 2 gives 2 for before and 3 for after.
        if (!isInto)
            index = SceneEdit::IndexOf(*reference) + (where.placement != kPlaceBefore);
    }
    for (const Object3D* object : source.children) {
        Object3D* const copy = object->Clone();
        if (copy) {
            copy->Select(1, 0);
            copy->ForgetMotion();
        }
        // A null copy marks the plan incomplete, and Redo then fails.
        sceneEdit.Add(*group, copy, index);
    }
    return 0;
}

// Also makes room for the colours, so that merging them cannot fail.
int PasteObjectsCommand::CopyPaint(OwningList<ColorValue>& customColors)
{
    // GiveOwnPatterns is called on the clone, not on the source's own table.
    const std::unique_ptr<PaintAttributeTable> table(source.attributeTable ? source.attributeTable->Clone() : nullptr);
    if (source.attributeTable && (!table || !table->GiveOwnPatterns()))
        return 1;
    for (int32_t i = 0; table && i < table->Count(); i++) {
        const PaintAttribute& paint = (*table)[i];
        // The source's order is kept, because a single shift has to fit all the indexes of the
        // copies.
        if (attributes.Add(paint.Clone()))
            return 1;
        for (const ColorValue* color : {&paint.fillColor, &paint.strokeColor, &paint.shadeColor}) {
            if (color->kind != kColorCustom || !color->GetName())
                continue;
            std::unique_ptr<ColorValue> copy(color->Clone());
            if (!copy || customColors.Append(copy.get()))
                return 1;
            copy.release();
        }
    }
    if (attributes.CollectTiles(tiles))
        return 1;
    return colors.Reserve(customColors.Count());
}

void PasteObjectsCommand::MoveIntoView()
{
    if (!where.view)
        return;
    BBox3D box;
    target.scene->GetBounds(box, true);
    const Vector3 offset =
        where.dropPoint ? where.view->PointOffset(box, *where.dropPoint) : where.view->CentreOffset(box);
    WithoutFlags free(kObjectHiddenOrLocked); // these keep their places among the others that come in with them
    for (Object3D* object : sceneEdit.Added())
        free.TakeFrom(*object);
    target.scene->TransformAndRedraw(where.view, Translation(offset), true);
}
