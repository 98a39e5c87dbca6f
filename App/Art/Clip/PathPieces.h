#pragma once

#include "App/Art/Lists/ArtList.h"
#include "App/Art/Paths/ArtPath.h"

#include <memory>

class Artwork;

// The pieces into which its selection cuts a path: the runs of segments that take part in it, or those that
// don't. An anchor left between two runs is a piece without segments.
//
// On a closed path the first piece waits for the last, which goes on into it when they meet at the start.
//
// Operations that need memory answer 1 without it; then nothing has been handed over.
class PathPieces {
public:
    explicit PathPieces(const ArtPath& source) : source(source) {}

    // One of these makes the pieces.
    int CopySelected();
    int CopyUnselected();

    int32_t Count() const { return pieces.Count(); }
    // For whoever puts the path back: its position, and the number of pieces below it if there are any.
    IndexRecord* NewRecord(int32_t position) const;

    int MoveTo(ArtList& destination);
    // Puts them behind the container's cursor, selected and named by a text of the artwork's default names.
    // The container has room for them.
    int InsertInto(ArtComplex& container, Artwork& artwork, int nameText);

private:
    int Open(int32_t anchor);
    int Close();
    int Finish();

    const ArtPath& source;
    std::unique_ptr<ArtPath> open;
    std::unique_ptr<ArtPath> first; // waits for the last
    bool firstIsOpen = false;
    ArtList pieces;
};
