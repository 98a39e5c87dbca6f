/*
 * Copies a path, whole or in pieces, into lists or back into the artwork that holds it. Clone and
 * Duplicate make whole copies, and the other methods build on them or hand a partly selected path
 * to PathPieces. The methods that answer with a number give 0 for success, which includes having
 * nothing to copy. SplitIntoPaths alone takes the path out of its parent, and puts it back when
 * the pieces cannot be inserted.
 */
#include "App/Art/Paths/ArtPath.h"

#include "App/Art/Artwork.h"
#include "App/Art/Clip/PathPieces.h"
#include "App/Art/FreeObjects.h"
#include "App/Art/ObjectNames.h"
#include "App/Geometry/Contour/AreaWithinCurves.h"

#include <memory>

namespace {

constexpr int kNotInPlace = 4;

Artwork* FindArtwork(Art* art)
{
    while (art && art->GetType() != kTypeArtwork)
        art = art->parent;
    return static_cast<Artwork*>(art);
}

} // namespace

Art* ArtPath::Clone() const
{
    std::unique_ptr<ArtPath> copy(NewInstanceAt(path.start));
    if (!copy || !path.Clone(&copy->path))
        return nullptr;
    copy->attrIndex = attrIndex;
    copy->shadeLevel = shadeLevel;
    copy->flags = flags;
    copy->SetName(GetName());
    // A name that could not be stored fails the whole copy, so that a named path does not come out
    // nameless.
    if (GetName() && !copy->GetName())
        return nullptr;
    return copy.release();
}

Art* ArtPath::CloneAsMask() const
{
    if (!(flags & (kArtFilled | kArtMask)))
        return nullptr;
    Art* const mask = Clone();
    if (mask) {
        mask->ClearFlags(kArtPainted);
        mask->SetFlags(kArtMask);
    }
    return mask;
}

// Fills the copy through Reversed, so that it runs the other way, and leaves out the shade level
// and the name that Clone takes along.
Art* ArtPath::Duplicate() const
{
    std::unique_ptr<ArtPath> copy(NewInstanceAt(path.start));
    if (!copy || !path.Reversed(&copy->path))
        return nullptr;
    copy->attrIndex = attrIndex;
    copy->flags = flags;
    return copy.release();
}

int ArtPath::CopySelectedInto(ArtList& destination, bool onlyFree) const
{
    if (!IsSelected() || (onlyFree && !IsFree(*this)))
        return 0;
    if (IsFullySelected())
        return destination.AppendNew(Clone());
    PathPieces pieces(*this);
    // The pieces move only after all of them were made. `||` also turns whatever failure code
    // comes back into 1.
    return pieces.CopySelected() || pieces.MoveTo(destination);
}

int ArtPath::CopyUnselectedInto(ArtList& destination, bool skipLocked) const
{
    if (IsFullySelected() || (skipLocked && IsLocked()))
        return 0;
    if (!IsSelected())
        return destination.AppendNew(Clone());
    PathPieces pieces(*this);
    return pieces.CopyUnselected() || pieces.MoveTo(destination);
}

int ArtPath::CollectPathCopies(ArtList& list, int flags)
{
    if (this->flags & kArtGuide)
        return 0;
    // The polygon of the handles, which IsClockwise measures, may run the other way around: that of a bent wall does.
    const bool isClockwise = path.EndsAtStart() ? SignedAreaWithinCurves(path) <= 0 : path.IsClockwise();
    // With kRunsCounterClockwise set, a clockwise path compares true with false and is reversed.
    // An area of exactly 0 has counted as clockwise above.
    const bool runsAsWanted = isClockwise == !(flags & kRunsCounterClockwise);
    std::unique_ptr<ArtPath> copy(static_cast<ArtPath*>(runsAsWanted ? Clone() : Duplicate()));
    if (!copy)
        return 1;
    // A path with nothing left is no failure: the copy is deleted and the list stays as it is.
    if (copy->RemoveTinySegments().path.segments.IsEmpty())
        return 0;
    return list.AppendNew(copy.release());
}

// --- Splitting

// Everything that needs memory is made before anything moves, but for the names: those depend on what is
// in the artwork.
int ArtPath::SplitIntoPaths(ArtList& replaced, int32_t position, RecordList& records, bool onlyFree)
{
    if (parent && (!IsSelected() || (onlyFree && !IsFree(*this))))
        return 0;
    Artwork* const artwork = FindArtwork(parent);
    // A path without a parent passes the test above and ends here. So does one that the parent's
    // cursor is not on, because the removal and the insertions below go by that cursor.
    if (!artwork || parent->children.Current() != this)
        return kNotInPlace;

    PathPieces pieces(*this);
    if (!IsFullySelected() && pieces.CopyUnselected())
        return 1;
    std::unique_ptr<IndexRecord> record(pieces.NewRecord(position));
    if (!record || replaced.Reserve(1) || records.Reserve(1) || parent->children.Reserve(pieces.Count()))
        return 1;

    ArtComplex& container = *parent;
    container.PopChildAtCursor();
    const int failure = pieces.InsertInto(container, *artwork, kNameOfPath);
    if (failure) {
        container.InsertChildAfterCursor(this);
        container.SyncFlags(); // a compound does not follow a child that comes
    } else {
        parent = nullptr;
        replaced.Append(this);
        records.Append(record.release());
    }
    return failure;
}
