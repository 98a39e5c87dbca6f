/*
 * Takes selected objects out of a list and can put them back where they were. CutSelected moves
 * whole objects only, while SplitChildren also divides paths and containers that are selected in
 * part. A Split gathers the taken objects and two record lists, one for the places they had and
 * one for what stayed behind, and returns everything unless it is finished. RestoreChildren and
 * UndoRestoreChildren replay these records backwards and forwards. Each first runs a check that
 * makes room and moves no object, because the replay has no way to report a failure.
 */
#include "App/Art/FreeObjects.h"
#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Lists/SplitWalk.h"
#include "App/Art/Paths/ArtPath.h"

#include <memory>
#include <utility>

// --- Cutting whole objects

int ArtList::CutSelected(ViewMapping* mapping, ArtList& destination, IntList& positions, int type, bool skipLocked)
{
    const auto matches = [=](const Art& art) {
        return art.IsSelected() && (type == 0 || art.GetType() == type) && !(skipLocked && art.IsLocked());
    };
    int32_t count = 0;
    for (const Art* art : *this)
        count += matches(*art);
    // Room for all matches is made before the first one moves, so a failure leaves the list as it
    // was.
    if (positions.Reserve(count) || destination.Reserve(count))
        return 1;
    // The place must be measured now, as the selected objects are gone from the list by the time
    // it is redrawn.
    const IntRect place = mapping ? GetBoundsInView(*mapping, true, nullptr) : IntRect();
    int32_t position = 0;
    // `position` counts the objects passed, including those removed, so the positions refer to the
    // list before the cut. If B and C go from A, B, C, D, they are 1 and 2, not 1 and 1.
    for (SetCursor(0); Remaining(); StepCursor(), position++) {
        if (!matches(*Current()))
            continue;
        Art* const art = RemoveAtCursor();
        // This has to come before the parent is cleared, while the object still knows whose bounds
        // are concerned.
        art->DropParentBounds();
        art->parent = nullptr;
        positions.Append(position);
        destination.Append(art);
    }
    SetCounts({});
    Redraw(mapping, place);
    return 0;
}

// --- Splitting

namespace {

void InsertAt(ArtList& list, int32_t index, Art* art, ArtComplex* parent)
{
    // The object goes in behind the cursor, so the cursor is set one place earlier, to -1 for the
    // front.
    list.SetCursor(index - 1);
    list.InsertAfterCursor(art);
    art->parent = parent;
}

Art* RemoveFrom(ArtList& list, int32_t index)
{
    list.SetCursor(index);
    Art* const art = list.RemoveAtCursor();
    art->parent = nullptr;
    return art;
}

void FollowChange(ArtList& list, ArtComplex* owner)
{
    list.ChildSelectionChanged(0, nullptr); // which counts
    if (!owner)
        return;
    owner->SyncFlags();
    owner->DropBounds();
}

// Children of which nothing has stayed come back, and go, in one pass over the list.
void PutBackWholeChildren(ArtList& list, ArtComplex* owner, SplitWalk walk)
{
    // The whole children are first appended in order, then spread from the back. If A and C return
    // to a list of B and D, it becomes B, D, A, C, and the callback then names place 2 for C and 0
    // for A, which gives A, B, C, D.
    int32_t count = 0;
    while (walk.Next()) {
        if (walk.CountLeft() == 0) {
            walk.Taken().parent = owner;
            list.Append(&walk.Taken());
            count++;
        }
    }
    list.SpreadLast(count, [&walk](int32_t) {
        // The walk has just run to its end, so it now steps back from the last record and skips
        // children that left something in the list.
        while (walk.Previous() && walk.CountLeft() != 0) {
        }
        return std::pair(walk.Position(), &walk.Taken());
    });
}

void TakeWholeChildren(ArtList& list, ArtComplex* holder, SplitWalk walk)
{
    while (walk.Next()) {
        if (walk.CountLeft() == 0) {
            walk.Taken().parent = holder;
            // The slot is only emptied here, so that the recorded positions of later children
            // still hold; the gaps close together after the walk.
            list[walk.Position()] = nullptr;
        }
    }
    list.RemoveAll(nullptr);
}

// Puts back what a split took, the pieces first: so the list is never longer than it has been, and nothing here
// needs memory. The pieces of paths go to the front of a list, if there is one, and are deleted otherwise.
void PutBack(ArtList& list, ArtComplex* owner, SplitWalk walk, ArtList* pathPieces)
{
    // This copy keeps the starting point for the whole children, which are put back in a forward
    // walk after `walk` itself has gone backwards.
    const SplitWalk fromStart = walk;
    walk.GoToEnd();
    // Going backwards keeps the places valid: they refer to the list as the split left it, and a
    // change at one place shifts only what stands behind it.
    while (walk.Previous()) {
        if (walk.CountLeft() == 0)
            continue;
        const int32_t place = walk.Place();
        if (const ArtComplex* const parts = walk.Parts()) {
            ArtComplex* const rest = AsInnerContainer(list[place]);
            // The parts return to the container that stayed behind. The group that held them is
            // left alone, as a later repeat needs it.
            PutBack(rest->children, rest, {parts->children, *walk.PlacesOfParts(), walk.RestsOfParts()}, pathPieces);
            continue;
        }
        // The last piece goes first. Three pieces at place 2 are removed from 4, 3 and 2, and
        // prepending each one leaves them in their old order, ready for TakeAgain to pop from the
        // front.
        for (int32_t i = walk.CountPieces() - 1; i >= 0; i--) {
            Art* const piece = RemoveFrom(list, place + i);
            if (pathPieces)
                pathPieces->Prepend(piece);
            else
                delete piece;
        }
        InsertAt(list, place, &walk.Taken(), owner);
    }
    PutBackWholeChildren(list, owner, fromStart);
    FollowChange(list, owner);
}

// Repeats a split after it was put back. What it takes belongs to `holder` again.
void TakeAgain(ArtList& list, ArtComplex* owner, SplitWalk walk, ArtComplex* holder, ArtList& pathPieces)
{
    // The whole children must go first, because the places read below are those in a list without
    // them. The walk is passed as a copy, so the loop still begins at the first record.
    TakeWholeChildren(list, holder, walk);
    // Here the walk runs forwards: everything before the current place already looks as the split
    // left it, so the recorded place is right again.
    while (walk.Next()) {
        if (walk.CountLeft() == 0)
            continue;
        const int32_t place = walk.Place();
        if (ArtComplex* const parts = walk.Parts()) {
            ArtComplex* const rest = AsInnerContainer(list[place]);
            TakeAgain(rest->children, rest, {parts->children, *walk.PlacesOfParts(), walk.RestsOfParts()}, parts,
                      pathPieces);
            continue;
        }
        RemoveFrom(list, place);
        walk.Taken().parent = holder;
        for (int32_t i = 0; i < walk.CountPieces(); i++)
            InsertAt(list, place + i, pathPieces.PopFront(), owner);
    }
    FollowChange(list, owner);
}

// --- A split in the making. Unless it is finished, everything goes back.

class Split {
public:
    // The list must not be empty, since the owner is read from its first object.
    Split(ArtList& list, int type, bool onlyFree)
        : list(list),
          owner(list[0]->parent),
          type(type),
          onlyFree(onlyFree),
          places(new RecordList),
          rests(new RecordList)
    {
    }
    ~Split();

    int Run();
    int Finish(ArtList& destination, RecordList*& recordsA, RecordList*& recordsB);

private:
    int TakeFrom(Art& child, int32_t position);
    int TakeWhole(int32_t position);
    void TakeCurrent();
    void CloseUp();
    int TakePieces(ArtPath& path, int32_t position);
    int TakeParts(ArtComplex& container, int32_t position);

    ArtList& list;
    ArtComplex* const owner;
    const int type;
    const bool onlyFree;
    ArtList taken;
    IntList gaps; // where children that were taken whole still stand
    std::unique_ptr<RecordList> places;
    std::unique_ptr<RecordList> rests;
};

Split::~Split()
{
    // After a successful Finish the objects have moved on and `taken` is empty, so nothing is
    // undone.
    if (taken.IsEmpty())
        return;
    CloseUp();
    // Without a list for them, the pieces of paths are deleted, and the original paths take their
    // places again.
    PutBack(list, owner, {taken, *places, rests.get()}, nullptr);
    // The objects belong to the list again, so only the groups made for parts are deleted here.
    taken.ForgetRestored(*places, rests.get());
}

int Split::Run()
{
    const int32_t most = list.Count();
    // One entry per child is the most that each list needs, so the later calls of Append find
    // their room ready.
    if (!places || !rests || places->Reserve(most) || rests->Reserve(most) || taken.Reserve(most) || gaps.Reserve(most))
        return 1;
    // `position` counts the original children, while the cursor also passes the pieces that
    // replace a path. If the first child becomes two pieces, the second has position 1 but stands
    // at cursor 2.
    int32_t position = 0;
    for (list.SetCursor(0); list.Remaining(); list.StepCursor(), position++)
        if (const int failure = TakeFrom(*list.Current(), position))
            return failure;
    return 0;
}

int Split::Finish(ArtList& destination, RecordList*& recordsA, RecordList*& recordsB)
{
    CloseUp();
    // The destination may hold objects already, and only those added from here on lose their
    // parent.
    const int32_t first = destination.Count();
    if (destination.MoveAllFrom(taken))
        return 1;
    for (int32_t i = first; i < destination.Count(); i++)
        destination[i]->parent = nullptr;
    recordsA = places.release();
    recordsB = rests.release();
    FollowChange(list, owner);
    return 0;
}

int Split::TakeFrom(Art& child, int32_t position)
{
    // The type is tested on the child itself, before any look inside. With a type of kTypeArtPath,
    // a group that holds selected paths therefore stays as it is.
    if ((onlyFree ? !HasRemovableSelection(child) : !child.IsSelected()) || (type != 0 && child.GetType() != type))
        return 0;
    // With `onlyFree`, full selection is not enough: a child that is not wholly free is divided
    // below, so that the rest of it can stay.
    if (child.IsFullySelected() && !(onlyFree && !IsWhollyFree(child)))
        return TakeWhole(position);
    switch (child.GetType()) {
    case kTypeArtPath:
        return TakePieces(static_cast<ArtPath&>(child), position);
    case kTypeArtGroup:
    case kTypeArtCompound:
        return TakeParts(static_cast<ArtComplex&>(child), position);
    default:
        return 0;
    }
}

int Split::TakeWhole(int32_t position)
{
    std::unique_ptr<IndexRecord> place(new IndexRecord(position));
    if (!place)
        return 1;
    // Only `places` gets a record here. `rests` gets one for a child that leaves something behind,
    // which is how a walk can tell the two cases apart.
    places->Append(place.release());
    TakeCurrent();
    return 0;
}

void Split::TakeCurrent()
{
    // The child stays in its slot until CloseUp, so it stands in both lists for a while. The
    // cursor is noted rather than the position, as pieces of earlier paths may have moved the
    // child back.
    gaps.Append(list.Cursor());
    taken.Append(list.Current());
}

void Split::CloseUp()
{
    for (const int32_t gap : gaps)
        list[gap] = nullptr;
    // Clearing the gaps makes a second call harmless, as when Finish fails after closing up and
    // the destructor closes up again.
    gaps.Clear();
    list.RemoveAll(nullptr);
}

int Split::TakePieces(ArtPath& path, int32_t position)
{
    // The record is made before the path is split, so that nothing can fail between the split and
    // the entry that allows it to be undone.
    std::unique_ptr<IndexRecord> place(new IndexRecord(position));
    if (!place)
        return 1;
    if (const int failure = path.SplitIntoPaths(taken, position, *rests, onlyFree))
        return failure;
    places->Append(place.release());
    return 0;
}

// A container that would be left empty goes as a whole.
int Split::TakeParts(ArtComplex& container, int32_t position)
{
    // The group and both records are made before any child moves, for the same reason as in
    // TakePieces.
    std::unique_ptr<ArtGroup> parts(new ArtGroup);
    std::unique_ptr<IndexRecord> place(new IndexRecord(position));
    std::unique_ptr<IndexRecord> rest(new IndexRecord(position));
    if (!parts || !place || !rest)
        return 1;
    if (const int failure = container.RegroupChildren(parts->children, place->sub, rest->sub, type, onlyFree))
        return failure;

    if (parts->children.IsEmpty())
        return 0;
    if (container.children.IsEmpty()) {
        // The children return to their container, which then leaves as one object with a plain
        // record, so the record of their places inside it is dropped.
        container.MoveAllFrom(parts->children);
        delete std::exchange(place->sub, nullptr);
        places->Append(place.release());
        TakeCurrent();
        return 0;
    }
    // Finish clears the parent only of the objects that stand directly in the destination, so the
    // parts get their new parent here.
    for (Art* part : parts->children)
        part->parent = parts.get();
    parts->SyncFlags();
    places->Append(place.release());
    rests->Append(rest.release());
    taken.Append(parts.release());
    return 0;
}

} // namespace

int ArtList::SplitChildren(ArtList& destination, RecordList*& recordsA, RecordList*& recordsB, int type, bool onlyFree)
{
    // With an empty list the call succeeds and both records stay null, which HandOver accepts.
    recordsA = recordsB = nullptr;
    if (IsEmpty())
        return 0;
    // On failure the destructor of `split` puts everything back before this method returns.
    Split split(*this, type, onlyFree);
    const int failure = split.Run();
    return failure ? failure : split.Finish(destination, recordsA, recordsB);
}

static void HandOver(RecordList* records, RecordList& receiver)
{
    if (!records)
        return;
    receiver.DeleteAll();
    receiver.Clear();
    receiver.TakeOver(*records);
    // The receiver holds the records now, so the old list lets go of them before it is deleted.
    records->Detach();
    delete records;
}

int ArtList::SplitChildrenAndRedraw(ViewMapping* mapping, ArtList& destination, RecordList& recordsA,
                                    RecordList& recordsB, int type, bool onlyFree)
{
    const IntRect place = mapping ? GetBoundsInView(*mapping, true, nullptr) : IntRect();
    RecordList* newA = nullptr;
    RecordList* newB = nullptr;
    const int failure = SplitChildren(destination, newA, newB, type, onlyFree);
    if (failure)
        return failure;
    HandOver(newA, recordsA);
    HandOver(newB, recordsB);
    // This replaces the count that FollowChange made at the end of the split.
    SetCounts({});
    Redraw(mapping, place);
    return 0;
}

// --- Back and forth

namespace {

// Whether the list is as the split has left it. Makes room for what comes back to it, and counts the pieces
// of paths that leave it.
bool CanPutBack(ArtList& list, SplitWalk walk, int32_t& pieces)
{
    if (!walk.IsComplete())
        return false;
    int32_t growth = 0;
    while (walk.Next()) {
        // A child taken whole adds one object, while a path that left three pieces makes the list
        // shorter by two. The sum is the net growth that room is needed for.
        growth += 1 - walk.CountLeft();
        const int32_t place = walk.Place();
        if (place < 0 || place + walk.CountLeft() > list.Count())
            return false;
        pieces += walk.CountPieces();
        const ArtComplex* const parts = walk.Parts();
        if (!parts)
            continue;
        ArtComplex* const rest = AsInnerContainer(list[place]);
        if (!rest || !walk.PlacesOfParts() ||
            !CanPutBack(rest->children, {parts->children, *walk.PlacesOfParts(), walk.RestsOfParts()}, pieces))
            return false;
    }
    return list.Reserve(growth) == 0;
}

// Whether everything is where it was put back. Makes room for the pieces of paths, and counts them.
bool CanTakeAgain(ArtList& list, SplitWalk walk, int32_t& pieces)
{
    if (!walk.IsComplete())
        return false;
    // Room is needed in this list for its own pieces only, while `pieces` adds up those of all
    // nested lists for the caller.
    int32_t ownPieces = 0;
    while (walk.Next()) {
        const int32_t position = walk.Position();
        if (position < 0 || position >= list.Count())
            return false;
        if (const ArtComplex* const parts = walk.Parts()) {
            ArtComplex* const rest = AsInnerContainer(list[position]);
            if (!rest || !walk.PlacesOfParts() ||
                !CanTakeAgain(rest->children, {parts->children, *walk.PlacesOfParts(), walk.RestsOfParts()}, pieces))
                return false;
        } else if (list[position] != &walk.Taken()) {
            // A whole child or a path must be the very object that was taken. For a container only
            // its kind and its children are checked, as the walk holds the group of its parts
            // instead.
            return false;
        }
        ownPieces += walk.CountPieces();
    }
    pieces += ownPieces;
    return list.Reserve(ownPieces) == 0;
}

} // namespace

int ArtList::RestoreChildren(ArtComplex& owner, ArtList& extracted, ArtList& pathPieces, RecordList& recordsA,
                             RecordList* recordsB)
{
    const SplitWalk walk(extracted, recordsA, recordsB);
    int32_t pieces = 0;
    if (extracted.IsEmpty())
        return 0;
    if (!CanPutBack(*this, walk, pieces) || pathPieces.Reserve(pieces))
        return 1;
    PutBack(*this, &owner, walk, &pathPieces);
    return 0;
}

int ArtList::UndoRestoreChildren(ArtComplex& owner, ArtList& extracted, ArtList& pathPieces, RecordList& recordsA,
                                 RecordList* recordsB)
{
    const SplitWalk walk(extracted, recordsA, recordsB);
    int32_t pieces = 0;
    // The pieces must all be at hand, because TakeAgain pops one for each piece without asking
    // whether any is left.
    if (!CanTakeAgain(*this, walk, pieces) || pathPieces.Count() < pieces)
        return 1;
    // The extracted objects get no parent, just as Finish left them.
    TakeAgain(*this, &owner, walk, nullptr, pathPieces);
    return 0;
}

// The groups made for parts of containers hold nothing of their own.
void ArtList::ForgetRestored(const RecordList& recordsA, const RecordList* recordsB)
{
    SplitWalk walk(*this, recordsA, recordsB);
    walk.GoToEnd();
    while (walk.Previous()) {
        if (ArtComplex* const parts = walk.Parts()) {
            // The group is emptied before it is deleted, so that its deletion can't reach children
            // that are back in the list.
            parts->children.ForgetRestored(*walk.PlacesOfParts(), walk.RestsOfParts());
            delete parts;
        }
    }
    Clear();
}
