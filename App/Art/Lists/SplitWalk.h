#pragma once

#include "App/Art/Groups/ArtComplex.h"

// A split leaves three lists. `taken` has one object for each child that it took something of: the child
// itself, or a new group of the parts that it took out of a container. `places` says where each of these
// children stood, and below it where the parts did. `rests` has a record only for the children of which
// something may have stayed: the container, with the rests of its parts below it, or the pieces into which a
// path was cut, with their number below it.
//
// This walks over what was taken out of one list, together with its records.
class SplitWalk {
public:
    SplitWalk(const ArtList& taken, const RecordList& places, const RecordList* rests)
        : taken(taken),
          places(places),
          rests(rests)
    {
    }

    bool Next();
    bool Previous();
    void GoToEnd(); // so that Previous answers the last one

    int32_t Count() const { return places.Count(); }
    bool IsComplete() const { return taken.Count() == places.Count(); } // each object has its record

    Art& Taken() const { return *taken[step]; }
    int32_t Position() const { return places[step]->index; } // of the child before the split
    // Where its rest is, or its place if it has none, while the split has been done as far as this child.
    int32_t Place() const { return Position() + shift; }

    // The parts taken out of a container, which has stayed; null for other children.
    ArtComplex* Parts() const { return Rest() ? AsInnerContainer(taken[step]) : nullptr; }
    RecordList* PlacesOfParts() const { return places[step]->sub; }
    RecordList* RestsOfParts() const { return Rest()->sub; }
    // How many pieces a path has left.
    int32_t CountPieces() const;
    int32_t CountLeft() const { return Parts() ? 1 : CountPieces(); }

private:
    const IndexRecord* Rest() const;

    const ArtList& taken;
    const RecordList& places;
    const RecordList* const rests;
    int32_t step = -1;
    int32_t restsBefore = 0; // records of children before this one
    int32_t shift = 0;       // by how many children those have become more
};
