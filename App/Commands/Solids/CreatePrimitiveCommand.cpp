/*
 * Builds a solid from its parameters and adds it to the scene, or puts it in the place of an older
 * one. Do makes the object once, readies it through PrepareNew or TakeOverFromOld, queues it in
 * sceneEdit and ends in Redo. Redo and Undo wrap the base class's tree edit with the paint
 * attribute a new solid may need: it is appended before the edit and withdrawn after the edit is
 * undone, and the table's current index follows.
 */
#include "App/Commands/Solids/CreatePrimitiveCommand.h"

#include "App/Commands/Structure/NewNames.h"
#include "App/Commands/Workspace.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Surfaces/Region3D.h"

constexpr int32_t kRendererChoosesBlends = -1;

// Lays the frame of artwork as the old surface has it: in older documents the ends of round solids have it turned.
static void TakeFrame(Region3D& end, const Region3D& old)
{
    const BBox3D from = old.GetBounds(), to = end.GetBounds();
    const Vector3 size = from.max - from.min, newSize = to.max - to.min;
    // A flat old box would mean a division by zero; the new surface then keeps its own frame.
    if (size.x == 0 || size.z == 0)
        return;
    Matrix4 stretch;
    stretch.TranslateByVector(-from.min);
    // An old width of 10 and a new one of 20 give a factor of 2. Y is moved but not stretched.
    stretch.Scale(newSize.x / size.x, 1, newSize.z / size.z);
    stretch.TranslateByVector(to.min);
    const MapFrame frame = old.GetFrame().Transformed(stretch);
    end.SetFrame(frame.origin, frame.up, frame.across);
}

CreatePrimitiveCommand::CreatePrimitiveCommand(CommandName nameId, Builder build, DocumentWindow* document,
                                               Scene3D& scene, std::unique_ptr<ParamExtension> parameters,
                                               Object3D* oldObject, std::string name)
    : TreeEditCommand(nameId, FlagsToBuild(oldObject), scene),
      build(build),
      document(document),
      parameters(std::move(parameters)),
      oldObject(oldObject),
      name(std::move(name)),
      attribute(*scene.attributeTable)
{
}

int CreatePrimitiveCommand::Do()
{
    // Do hands the parameters to the object it makes, so a second call would stop here; repeating
    // is the task of Redo.
    if (!parameters || (oldObject && SceneEdit::IndexOf(*oldObject) < 0))
        return 1;
    std::unique_ptr<GObject> made(build(parameters->a, parameters->b, attribute.table.currentIndex));
    if (!made)
        return 1;
    newObject = made.get();
    // Must precede PrepareNew, which reads the kind from the extension to find a name.
    newObject->extension = std::move(parameters);
    // The order matters: PrepareNew may fill in the name that GiveName then reads.
    if ((oldObject ? TakeOverFromOld() : PrepareNew()) || GiveName(*newObject, name.c_str()))
        return 1;

    target.scene->Select(0, 0);
    newObject->Select(1, 0);
    if (oldObject)
        sceneEdit.Replace(*oldObject, made.release());
    else
        sceneEdit.Add(*target.scene, made.release());
    return Redo();
}

int CreatePrimitiveCommand::Undo()
{
    if (const int failure = TreeEditCommand::Undo())
        return failure;
    if (attribute.Count() > 0) {
        // The index goes back before the attribute is withdrawn, so that it does not stay on an
        // entry that is about to go.
        if (oldCurrentIndex < attribute.table.Count())
            attribute.table.currentIndex = oldCurrentIndex;
        attribute.Withdraw();
    }
    return 0;
}

int CreatePrimitiveCommand::Redo()
{
    // The attribute must be in the table before the object can refer to it, and goes out again if
    // the tree edit fails.
    if (attribute.Append())
        return 1;
    if (const int failure = TreeEditCommand::Redo()) {
        attribute.Withdraw();
        return failure;
    }
    // Count is zero for a replacement, and for a new solid whose current attribute already leaves
    // the blends to the renderer. The current index then stays.
    if (attribute.Count() > 0) {
        oldCurrentIndex = std::exchange(attribute.table.currentIndex, attribute.First());
        newObject->SetAttrIndex(&attribute.table, attribute.First(), false);
    }
    return 0;
}

void CreatePrimitiveCommand::HandOverWindows(bool isUndone)
{
    if (!oldObject)
        return;
    // On undo the windows go from the new object back to the old one, otherwise the other way.
    Object3D &from = isUndone ? *newObject : *oldObject, &to = isUndone ? *oldObject : *newObject;
    workspace->RetargetObjectWindows(document, from, to);
}

int CreatePrimitiveCommand::PrepareNew()
{
    if (name.empty())
        name = target.scene->AssignUniqueName(nullptr, newObject->extension->kind);
    if (name.empty())
        return 1;
    // With 20 blends in the current attribute, a copy with -1 is added for Redo to append, and the
    // original stays as it is. With -1 already there, no copy is needed.
    const PaintAttribute& current = attribute.table[attribute.table.currentIndex];
    if (current.GetBlends() == kRendererChoosesBlends)
        return 0;
    PaintAttribute* const copy = current.Clone();
    if (copy)
        copy->SetBlends(kRendererChoosesBlends);
    return attribute.Add(copy);
}

// Only one of the two objects is ever in the scene, so they can share their art.
int CreatePrimitiveCommand::TakeOverFromOld()
{
    IntList indexes;
    // Collected before TakePlaceOf changes the new object, and then read from the start again.
    if (oldObject->CollectAttrIndexes(indexes, false))
        return 1;
    indexes.SetCursor(0);
    newObject->TakePlaceOf(*oldObject);
    if (!indexes.IsEmpty())
        newObject->TakeAttrIndexes(&attribute.table, indexes, false);

    // Surfaces are paired by their order. If the old solid has two and the new one three, the
    // third keeps what it was built with.
    oldObject->ResetSurfaceIterator();
    for (Surface3D* surface : newObject->surfaces) {
        const Surface3D* const old = oldObject->NextSurface();
        if (!old)
            break;
        if (old->GetName() && GiveName(*surface, old->GetName()))
            return 1;
        surface->SetArtB(old->artB[0], 0);
        surface->SetArtC(old->artC[0], 0);
        surface->drawnAt = old->drawnAt;
        surface->SetMapOffset(old->GetMapOffset());
        surface->SetMapScale(old->GetMapScale());
        if (surface->GetType() == kTypeRegion3D && old->GetType() == kTypeRegion3D)
            TakeFrame(static_cast<Region3D&>(*surface), static_cast<const Region3D&>(*old));
    }
    // Of the old object's flags, just these two are passed on here.
    newObject->SetFlags(oldObject->flags & (kObjectSharesArt | kObjectLocked));
    return 0;
}
