/*
 * Takes the selected groups, and in scenes placed artwork, out of the top level and puts their
 * contents there. All deletions and departures are planned before any entry, and Redo makes the
 * change. Children of groups are moved themselves, while placed artwork is replaced by new objects
 * built from clones of its items. Names for nameless children are set at once, outside the edit,
 * so Undo leaves them.
 */
#include "App/Commands/Structure/UngroupCommand.h"

#include "App/Art/Lists/PreparedArt.h"
#include "App/Art/UserInterface.h"
#include "App/Commands/Structure/NewNames.h"
#include "App/Commands/Structure/WholeObjects.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/System/Failure.h"

namespace {

const ArtGObject* AsPlacedArt(const Object3D* object)
{
    return object->GetType() == kTypeArtGObject ? static_cast<const ArtGObject*>(object) : nullptr;
}

// The items of placed artwork, or what the one group that it is holds. Null when it has lost its art.
const ArtList* PiecesOf(const ArtGObject& placed)
{
    const ArtList* pieces = placed.GetEffectiveArt();
    // Goes down through nested single groups: a group that holds only a group of three gives the
    // three.
    while (pieces && pieces->Count() == 1 && (*pieces)[0]->GetType() == kTypeArtGroup)
        pieces = &AsInnerContainer((*pieces)[0])->children;
    return pieces;
}

// Inside a FailureTrap.
ArtGObject* NewPiece(const ArtGObject& placed, int32_t number, PaintAttributeTable& attributes)
{
    // The caller keeps number below the count of PiecesOf, which must not be null here.
    const Art& item = *(*PiecesOf(placed))[number];
    auto drawn = std::make_unique<ArtList>();
    drawn->AppendNew(item.Clone());
    if (IsMaskOutline(item)) // without its group it is ordinary art
        (*drawn)[0]->ClearFlagsDeep(kArtMask);

    auto piece = std::make_unique<ArtGObject>();
    NameNumberedFrom(*piece, placed.GetName(), number);
    // PrepareArt and Replace still work on drawn, so the list is handed to the piece only
    // afterwards.
    piece->SetReplacementArt(PrepareArt(*drawn, attributes).Replace(drawn).release());
    piece->SetArt(drawn.release());
    // The bounds come from the art, so this has to follow SetArt.
    piece->center = piece->Bounds().GetCenter();
    piece->TakePlaceOf(placed);
    if (item.flags & kArtHidden)
        piece->SetFlags(kObjectHidden);
    if (item.flags & kArtLocked)
        piece->SetFlags(kObjectLocked);
    return piece.release();
}

} // namespace

bool CanBeTakenApart(const Object3D& object)
{
    const ArtGObject* const placed = AsPlacedArt(&object);
    const ArtList* const pieces = placed ? PiecesOf(*placed) : nullptr;
    // A group qualifies even when it is empty; placed art needs at least two pieces.
    return placed ? pieces && pieces->Count() > 1 : object.GetType() == kTypeGGroup;
}

int UngroupCommand::Do()
{
    return target.scene ? UngroupObjects(*target.scene) : UngroupArt(*target.artwork);
}

int UngroupCommand::UngroupObjects(Scene3D& scene)
{
    const BusyCursorGuard busy;
    for (Object3D* object : scene.children)
        if (IsTaken(*object) && CanBeTakenApart(*object))
            sceneEdit.Delete(*object);
    for (Object3D* object : sceneEdit.Deleted())
        if (const GGroup* const group = AsGroup(object))
            for (Object3D* child : group->children)
                sceneEdit.TakeOut(*child);

    for (Object3D* object : sceneEdit.Deleted()) {
        if (const ArtGObject* const placed = AsPlacedArt(object))
            AddPiecesOf(*placed, scene);
        else if (ReleaseChildrenOf(*AsGroup(object), scene))
            return 1;
    }
    return Redo();
}

int UngroupCommand::ReleaseChildrenOf(const GGroup& group, Scene3D& scene)
{
    for (int32_t i = 0; i < group.children.Count(); i++) {
        Object3D& child = *group.children[i];
        // The index counts named children too: a nameless third child of "Box" becomes "Box-2".
        if (!child.GetName() && NameNumberedFrom(child, group.GetName(), i))
            return 1;
        child.Select(1, 0);
        sceneEdit.PutIn(scene, child);
    }
    return 0;
}

void UngroupCommand::AddPiecesOf(const ArtGObject& placed, Scene3D& scene)
{
    SetFlags(kCmdObjectsChanged);
    for (int32_t i = 0; i < PiecesOf(placed)->Count(); i++) {
        ArtGObject* piece = nullptr;
        // When the trap reports a failure, piece stays null; Add then marks the plan incomplete,
        // and Redo fails.
        if (FailureTrap::Run([&] { piece = NewPiece(placed, i, *scene.attributeTable); }) == 0)
            piece->Select(1, 0);
        sceneEdit.Add(scene, piece);
    }
}

int UngroupCommand::UngroupArt(Artwork& artwork)
{
    // DissolveContainers looks only at selection and type, so groups that are not taken whole must
    // be deselected first.
    KeepSelectedIf(artwork, [](const Art& art) { return art.GetType() == kTypeArtGroup && IsTakenWhole(art); });
    DissolveContainers(artEdit, artwork, kTypeArtGroup);
    for (Art* group : artEdit.Deleted()) {
        for (Art* child : AsInnerContainer(group)->children) {
            Unmask(*child);
            artEdit.PutIn(artwork, *child);
        }
    }
    return Redo();
}
