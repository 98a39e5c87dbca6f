/*
 * Replaces the objects of a list by what can be seen of them. The clip faces pass from one object
 * to the next, so a mask affects only what follows it in the list. Deleting starts only after the
 * trapped work has succeeded.
 */
#include "App/Art/Clip/VisibleArt.h"
#include "App/Art/Groups/ArtComplex.h"
#include "App/PlanarMap/FaceRecordList.h"
#include "App/System/Failure.h"

// Deletes all objects but those that somebody has taken.
static void DeleteRest(ArtList& list)
{
    while (Art* art = list.PopFront()) {
        if (art->flags & kArtTaken)
            continue;
        if (ArtComplex* const container = AsInnerContainer(art))
            DeleteRest(container->children);
        delete art;
    }
}

int ArtList::FlattenCollect()
{
    PtrList<Art> visible;
    const int failure = FailureTrap::Run([&] {
        VisibleArt found;
        FaceRecordList clipFaces;
        for (Art* art : *this)
            art->BuildFaces(found, clipFaces);
        found.MoveTo(visible);
    });
    if (failure)
        return failure;
    // Read now, because the first object may be deleted on the next line.
    ArtComplex* const parent = IsEmpty() ? nullptr : (*this)[0]->parent;
    DeleteRest(*this);
    Clear();
    TakeOver(visible);
    visible.Detach();
    for (Art* art : *this) {
        art->flags &= ~kArtTaken;
        art->parent = parent;
    }
    CountSelection();
    return 0;
}
