/*
 * Replaces the list's objects, front to back, by their visible pieces. The clip faces last through
 * the whole loop, so a mask acts on what follows it.
 */
#include "App/Art/ArtList.h"

#include "App/PlanarMap/FaceRecordList.h"

#include <memory>

void ArtList::FlattenCollect()
{
    ArtList output;
    FaceRecordList clipFaces;
    while (!IsEmpty()) {
        const int32_t first = output.Count();
        std::unique_ptr<Art> art(PopFront());
        ArtComplex* const parent = art->parent;
        // True means that the output now holds the object itself, so it must not be deleted here.
        if (art->BuildFaces(output, clipFaces))
            art.release();
        // The pieces just added get the parent of the object they came from.
        for (int32_t i = first; i < output.Count(); i++)
            output[i]->parent = parent;
    }
    MoveAllFrom(output);
}
