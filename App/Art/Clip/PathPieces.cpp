/*
 * Cuts a path along its selection in one walk over the segments: a piece is opened at an anchor,
 * gets clones of the segments that follow, and is closed where its run ends. `open` holds the
 * piece being built and `pieces` the finished ones, while `Finish` settles what the walk leaves
 * over. A copy has to come first and runs once per object. `NewRecord` counts what is in the list,
 * so it has to be called before `MoveTo` or `InsertInto`, which empty it.
 */
#include "App/Art/Clip/PathPieces.h"

#include "App/Art/Artwork.h"

int PathPieces::CopySelected()
{
    const Path2D& contour = source.path;
    if (contour.IsStartSelected()) {
        if (Open(0))
            return 1;
        // On an open path this stays false, and `Close` puts the first piece into the list at
        // once.
        firstIsOpen = contour.IsClosed();
    }
    for (int32_t i = 0; i < contour.segments.Count(); i++) {
        const Segment2D& segment = *contour.segments[i];
        if (!open && segment.IsSelected() && Open(i))
            return 1;
        // While a piece is open its segments are not tested again: it stayed open because the
        // anchor where this one begins is selected. With only anchor 1 of 0 to 3 selected, and
        // segment 0 counting as selected for it, the piece gets segments 0 and 1 and closes at
        // anchor 2.
        if (open && open->path.AppendNew(segment.Clone()))
            return 1;
        if (open && !contour.IsAnchorSelected(i + 1) && Close())
            return 1;
    }
    return Finish();
}

int PathPieces::CopyUnselected()
{
    const Path2D& contour = source.path;
    if (!contour.IsStartSelected()) {
        if (Open(0))
            return 1;
        firstIsOpen = contour.IsClosed();
    }
    for (int32_t i = 0; i < contour.segments.Count(); i++) {
        const Segment2D& segment = *contour.segments[i];
        // The piece ends at the anchor before this segment, which goes into no piece. If anchor 0
        // is all it had, it stays as a piece without segments.
        if (open && segment.IsSelected() && Close())
            return 1;
        if (contour.IsAnchorSelected(i + 1))
            continue;
        // Without an open piece the segment is dropped and a new piece starts at its far end. With
        // only anchor 1 of 0 to 3 selected, this opens at anchor 2, and segment 2 is then
        // appended.
        if (open ? open->path.AppendNew(segment.Clone()) : Open(i + 1))
            return 1;
    }
    return Finish();
}

int PathPieces::Open(int32_t anchor)
{
    open.reset(source.NewInstanceAt(source.path.GetAnchor(anchor)));
    if (!open)
        return 1;
    open->attrIndex = source.attrIndex;
    if (source.path.IsAnchorSelected(anchor))
        open->path.flags |= kPathStartSelected;
    return 0;
}

int PathPieces::Close()
{
    if (!firstIsOpen)
        return pieces.AppendNew(open.release());
    // Only the piece begun at anchor 0 of a closed path gets here. Clearing the flag sends later
    // ones to the list.
    first = std::move(open);
    firstIsOpen = false;
    return 0;
}

int PathPieces::Finish()
{
    // The last piece comes before the first along the contour, so the first is appended to it. On
    // a closed path of four segments with only anchor 2 unselected, 2-3-0 and 0-1-2 become
    // 2-3-0-1-2. If the first piece was never closed, `first` is null and `open` goes into the
    // list as it is.
    if (open && first && open->path.GetEndPoint() == first->path.start) {
        if (open->path.AppendPath(&first->path))
            return 1;
        first.reset();
    }
    return (open && pieces.AppendNew(open.release())) || (first && pieces.AppendNew(first.release()));
}

IndexRecord* PathPieces::NewRecord(int32_t position) const
{
    std::unique_ptr<IndexRecord> record(new IndexRecord(position));
    if (!record || pieces.IsEmpty())
        return record.release();
    record->sub = new RecordList;
    // Room is made before the count exists, so that the `Append` below needs no memory.
    if (!record->sub || record->sub->Reserve(1))
        return nullptr;
    IndexRecord* const count = new IndexRecord(pieces.Count());
    if (!count)
        return nullptr;
    record->sub->Append(count);
    return record.release();
}

int PathPieces::MoveTo(ArtList& destination)
{
    // Reserving for all pieces first means that a failure leaves them here, and no `Append` in the
    // loop can run out of memory halfway.
    if (destination.Reserve(pieces.Count()))
        return 1;
    while (!pieces.IsEmpty()) {
        ArtPath* const piece = static_cast<ArtPath*>(pieces.PopFront());
        piece->SetFlags(source.flags & kArtPainted);
        piece->path.SelectPoints(0, nullptr);
        piece->path.NotifyChanged(kBoundsChangedBack);
        destination.Append(piece);
    }
    return 0;
}

int PathPieces::InsertInto(ArtComplex& container, Artwork& artwork, int nameText)
{
    // What the path's contour says of its shape does not hold for its pieces.
    constexpr uint32_t kOwnFlags = kPathClosed | kPathHasNoStroke;
    constexpr uint32_t kLostFlags = kOwnFlags | kPathAnyBoundsValid | kPathRect | kPathConvex;

    int32_t inserted = 0;
    bool isNamed = true;
    while (isNamed && !pieces.IsEmpty()) {
        ArtPath* const piece = static_cast<ArtPath*>(pieces.PopFront());
        // `kLostFlags` includes `kOwnFlags`, so a piece cut open from a closed path does not
        // become closed again by the source's flags.
        piece->path.flags = (piece->path.flags & kOwnFlags) | (source.path.flags & ~kLostFlags);
        piece->TakeFlags(source.flags);
        piece->Select(kSelectAll, 0); // first, so that the containers count it as it comes
        container.InsertChildAfterCursor(piece);
        inserted++;
        const std::string name = artwork.MakeUniqueName(nullptr, nameText);
        piece->SetName(name.c_str());
        // An empty name counts as success; only a name that the piece could not store ends the
        // loop.
        isNamed = name.empty() || piece->GetName();
    }
    // The piece whose name failed was counted before it was named, so it is removed along with
    // those before it.
    if (!isNamed)
        for (; inserted > 0; inserted--)
            delete container.PopChildAtCursor();
    return !isNamed;
}
