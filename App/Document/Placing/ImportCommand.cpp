/*
 * Places art from an ImportSource as a command that can be undone. Do reads the art against a
 * working copy of the paint table, gives it to the tree edit, takes over the new paint entries and
 * then runs Redo. Redo appends those entries to the real table, moves the art's indexes to where
 * they now lie and lets the tree edit put the art in. Undo takes the art out and then withdraws
 * the entries. Both halves share firstAttribute, the index at which the art believes the first new
 * entry to be.
 */
#include "App/Document/Placing/ImportCommand.h"

#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Groups/ShownBounds.h"
#include "App/Art/Lists/PreparedArt.h"
#include "App/Art/ObjectNames.h"
#include "App/Art/Paint/CCDict.h"
#include "App/Art/Paint/Pattern.h"
#include "App/Commands/Structure/NewNames.h"
#include "App/Document/Clipboard/Clipboard.h"
#include "App/Document/Placing/ArtReaders.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Application.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/System/Failure.h"
#include "Resources/StringIds.h"

namespace {

PaintAttributeTable& PaintOf(ViewWindow& window)
{
    Scene3D* const scene = window.GetEditedScene();
    return scene ? *scene->attributeTable : *window.GetArtworkAttributes();
}

uint32_t FlagsFor(ViewWindow& window, const ImportSource& source)
{
    // The two cases are opposite: in a scene it is pasted art that deselects first, in an artwork
    // a placed file. Art copied from the same document does so in neither.
    const bool deselects = window.GetEditedScene() ? source.IsPasted() : source.IsFile();
    return kCmdEdits | (deselects ? kCmdDeselectFirst : 0u);
}

bool ContainsGuide(Art& art)
{
    const ArtComplex* const container = AsInnerContainer(&art);
    // Calls itself for the children of containers, so a guide is found at whatever depth it lies.
    return (art.flags & kArtGuide) || (container && container->children.FirstAnswer(ContainsGuide));
}

// Also from groups, which go when nothing else is in them. `place` becomes the area in which they all lay.
void DeleteGuides(ArtList& art, std::optional<Rect2D>& place)
{
    // Goes from the end, since deleting an item shifts those behind it; the ones still to be
    // visited keep their indexes.
    for (int32_t index = art.Count() - 1; index >= 0; --index) {
        Art& item = *art[index];
        if (!ContainsGuide(item))
            continue;
        // A group that is not a guide itself loses just the guides in it. Other items that hold a
        // guide are deleted whole.
        if (item.GetType() == kTypeArtGroup && !(item.flags & kArtGuide)) {
            ArtComplex& group = *AsInnerContainer(&item);
            DeleteGuides(group.children, place);
            group.SyncFlags();
            group.DropBounds();
            // An emptied group goes on to the deletion below. Its area is not added, because the
            // calls for its children have already added that of the guides.
            if (!group.children.IsEmpty())
                continue;
        } else {
            Rect2D bounds;
            item.GetBounds(bounds, false, nullptr);
            // `place` has no value until the first guide is met. Starting with an empty rectangle
            // instead would draw the origin into the area.
            if (place)
                bounds.Union(*place);
            place = bounds;
        }
        art.SetCursor(index);
        art.DeleteAtCursor(nullptr);
    }
}

// What a mask hides may lie anywhere, and the rest is what the user looks for.
Rect2D AreaToPlace(const ArtList& art, const PaintAttributeTable& paint)
{
    Rect2D area = ShownBoundsOf(art, paint);
    if (area == Rect2D()) // nothing shows, as of guides
        art.GetBounds(area, false, nullptr);
    return area;
}

Point2D ToPoint2D(const IntPoint& pixel)
{
    return {static_cast<float>(pixel.x), static_cast<float>(pixel.y)};
}

Point2D OffsetOnPage(const ViewMapping& view, const Rect2D& bounds, const ImportPlace& place)
{
    if (place.dropPoint)
        return view.OffsetToDevicePoint(bounds, ToPoint2D(*place.dropPoint));
    return place.centreInView ? view.OffsetToViewCentre(bounds) : Point2D();
}

// Null without memory. The art as it came is kept beside the prepared art where they differ.
std::unique_ptr<ArtGObject> NewObjectOf(std::unique_ptr<ArtList> art, PaintAttributeTable& paint, bool tellsChanges)
{
    // Brings the middle of the area to the origin: a centre at (30, 40) gives an offset of (-30,
    // -40).
    art->TranslateSelected(Point2D() - AreaToPlace(*art, paint).GetCenter(), false);
    std::unique_ptr<ArtGObject> object(new ArtGObject);
    PreparedArt prepared;
    const auto prepare = [&] {
        const BusyCursorGuard busy; // a fine pattern becomes a million paths
        prepared = PrepareArt(*art, paint);
    };
    if (!object || FailureTrap::Run(prepare))
        return nullptr;
    if (tellsChanges && prepared.hadStrokes)
        userInterface->ErrorAlert(kErrorStrokesOutlined);
    if (tellsChanges && prepared.hadPatterns)
        userInterface->ErrorAlert(kErrorArtExpanded);
    // Must come before SetArt, because Replace works on the list that `art` gives up there.
    object->SetReplacementArt(prepared.Replace(art).release());
    object->SetArt(art.release());
    object->Changed(kBoundsChanged);
    object->center = object->Bounds().GetCenter();
    return object;
}

} // namespace

// The base class is initialised before the members, so it can still ask `source`, which is moved
// from afterwards. Initialisers of later members must not use the parameter.
ImportCommand::ImportCommand(ViewWindow& window, ImportSource source, const ImportPlace& place)
    : TreeEditCommand(source.IsPasted() ? kUndoPaste : kUndoPlace, FlagsFor(window, source), window.GetCommandTarget()),
      window(window),
      source(std::move(source)),
      place(place),
      newAttributes(PaintOf(window)),
      colors(newAttributes)
{
}

int ImportCommand::Do()
{
    const std::unique_ptr<PaintAttributeTable> paint = WorkingCopyOf(newAttributes.table);
    if (!paint)
        return kImportNoMemory;
    // In a table of 12 entries the first new one gets index 12. The working copy starts out like
    // the real table, so entries below this index are the old ones.
    firstAttribute = paint->Count();
    std::unique_ptr<ArtList> art;
    if (const ImportResult failure = source.Read(*paint, art))
        return failure;
    if (!art || art->IsEmpty())
        return kImportRefused;

    if (const int failure = target.scene ? PlaceObjectInScene(std::move(art), *paint) : PlaceArtInWindow(*art, *paint))
        return failure;
    // Has to precede Redo, which appends what is collected here.
    if (TakeNewAttributes(*paint))
        return kImportNoMemory;
    // The old selection goes first, since NameSelectedArt below names whatever is selected and is
    // meant for the placed art.
    target.Root().Select(0, 0);
    if (const int failure = Redo())
        return failure;

    // Does nothing for a scene, where the new object is in sceneEdit and artEdit stays empty.
    for (Art* placed : artEdit.Added())
        window.RegisterTextArt(*placed);
    if (target.scene)
        target.scene->AssignUniqueName(sceneEdit.Added()[0], kNameOfPlacedArt);
    else if (!source.BringsNames())
        target.artwork->NameSelectedArt();
    if (source.BringsNames())
        colors.Merge(paint->dictionary->entries);
    return kImported;
}

int ImportCommand::Undo()
{
    // The art leaves before its paint entries do. If that fails, the entries stay where they are,
    // since the art may still refer to them.
    if (const int failure = TreeEditCommand::Undo())
        return failure;
    newAttributes.Withdraw();
    return 0;
}

int ImportCommand::Redo()
{
    // The entries go in first, because only then is it known where they lie. The art's indexes
    // must be right before the tree edit puts it in.
    if (newAttributes.Append())
        return kImportNoMemory;
    if (const int failure = FollowAttributes() ? kImportNoMemory : TreeEditCommand::Redo()) {
        // Takes the entries out again, so that the table does not keep paint for art that was not
        // placed. The indexes may have been shifted by now, but firstAttribute was shifted with
        // them, so another Redo starts from matching values.
        newAttributes.Withdraw();
        return failure;
    }
    colors.Follow();
    return kImported;
}

int ImportCommand::PlaceArtInWindow(ArtList& art, const PaintAttributeTable& paint)
{
    std::optional<Rect2D> guides;
    if (place.guideMode)
        DeleteGuides(art, guides);
    ArtComplex* container = target.artwork;
    int32_t index = ArtEdit::kAtEnd;
    // The artwork itself as target counts as none: the art then goes to the end of its list.
    if (Art* const beside = place.targetArt; beside && beside != target.artwork) {
        const bool isInto = place.placement == kPlaceInto;
        container = isInto ? AsInnerContainer(beside) : beside->parent;
        // Beside an item at index 3, kPlaceBefore gives 3 and the other side gives 4.
        if (!isInto)
            index = ArtEdit::IndexOf(*beside) + (place.placement != kPlaceBefore);
    }
    // Guides may have been all there was, and the target may hold no children or have no parent.
    // This is refused before the tree edit has received anything.
    if (art.IsEmpty() || !container)
        return kImportRefused;
    if (!(container->flags & kArtMask))
        art.ReleaseMasks();

    // Guides take precedence over a drop point. If they span 100 to 200 across, the art moves by
    // -150 in that direction.
    art.TranslateSelected(guides ? Point2D() - guides->GetCenter()
                                 : OffsetOnPage(*window.viewMapping, AreaToPlace(art, paint), place),
                          false);
    art.SelectAll(true);
    // Each item leaves the list before the edit takes it, so that the list, which Do frees, no
    // longer owns it.
    while (Art* const item = art.PopFront())
        artEdit.Add(*container, item, index);
    return kImported;
}

int ImportCommand::PlaceObjectInScene(std::unique_ptr<ArtList> art, PaintAttributeTable& paint)
{
    for (Art* const item : *art) // only pictures come without names
        if (!item->GetName() && GiveName(*item, LoadObjectName(kNameOfPicture).c_str()))
            return kImportNoMemory;
    // LM text is placed without the alerts about outlined strokes and expanded patterns.
    std::unique_ptr<ArtGObject> object = NewObjectOf(std::move(art), paint, !source.IsArtworkText());
    // A first name, cut to kLongestObjectName. Do has the scene make it unique once the object is
    // in.
    if (!object || GiveName(*object, source.FileName().substr(0, kLongestObjectName).c_str()))
        return kImportNoMemory;
    const CameraMapping& view = *window.GetDocument()->cameraMapping;
    const BBox3D box(AreaToPlace(*object->GetEffectiveArt(), paint));
    object->Translate(place.dropPoint ? view.PointOffset(box, ToPoint2D(*place.dropPoint)) : view.CentreOffset(box),
                      false);
    object->Select(1, 0);
    sceneEdit.Add(*target.scene, object.release());
    return kImported;
}

// Also makes room for the custom colours, so that merging them cannot fail.
int ImportCommand::TakeNewAttributes(PaintAttributeTable& paint)
{
    // Clones are taken because the working copy ends with Do, while the entries are needed for
    // each later Redo.
    for (int32_t index = firstAttribute; index < paint.Count(); ++index)
        if (newAttributes.Add(paint[index].Clone()))
            return kImportNoMemory;
    return colors.Reserve(paint.dictionary->entries.Count());
}

// Other windows may have added to the table while the entries were out of it. The art also uses entries that were there
// before, which have not moved.
int ImportCommand::FollowAttributes()
{
    // If the art was read with its first new entry at 12 and that entry now lies at 15, the shift
    // is 3: index 13 becomes 16, and index 5 stays.
    const int32_t shift = newAttributes.First() - firstAttribute;
    if (shift == 0 || newAttributes.Count() == 0)
        return 0;
    PtrList<Art> tiles;
    IntList indexes;
    const auto collect = [&](const Art& art) { return art.CollectAttrIndexes(indexes, false); };
    // Everything is collected before anything is changed, so lack of memory leaves all indexes as
    // they were.
    if (newAttributes.CollectTiles(tiles) || FirstAnswer(tiles, collect) || FirstAnswer(artEdit.Added(), collect) ||
        (target.scene && sceneEdit.Added()[0]->CollectAllAttrIndexes(indexes)))
        return kImportNoMemory;

    for (int32_t& index : indexes)
        if (index >= firstAttribute)
            index += shift;
    // The indexes are handed back by position from the start of the list, so the loops below must
    // keep the order of the collecting: tiles, placed art, object.
    indexes.SetCursor(0);
    for (Art* tile : tiles)
        tile->TakeAttrIndexes(&newAttributes.table, indexes, false);
    for (Art* art : artEdit.Added())
        art->TakeAttrIndexes(&newAttributes.table, indexes, false);
    for (Object3D* object : sceneEdit.Added())
        object->TakeAllAttrIndexes(&newAttributes.table, indexes);
    // The art now believes its entries to be at their new place, and the next Redo measures its
    // shift from there.
    firstAttribute += shift;
    return 0;
}

// --- Makers

Command* NewImportCommand(ViewWindow& window, ImportSource source, const ImportPlace& place)
{
    Command* const command = new ImportCommand(window, std::move(source), place);
    if (!command)
        userInterface->NoMemoryAlert();
    return command;
}

Command* AskForFileToPlace(ViewWindow& window, const ImportPlace& place)
{
    FileSpec file;
    // Type 0 makes the source find out for itself what the file holds.
    FourCharCode type = 0;
    if (!application->AskOpenFile(file, type, kOpenToImport, nullptr, false))
        return nullptr;
    return NewImportCommand(window, ImportSource::OfFile(file, type), place);
}

Command* NewPasteArtCommand(ViewWindow& window, FourCharCode type, const ImportPlace& place)
{
    Clipboard& store = *application->clipboard;
    if (type == kStoreArtwork)
        return NewImportCommand(window, ImportSource::OfArtworkText(store.GetData(type)), place);
    // The source keeps a mere pointer to this picture, so it must last until Do has read it.
    const RasterArt* const picture = store.GetPicture(type);
    return picture ? NewImportCommand(window, ImportSource::OfPicture(*picture), place) : nullptr;
}
