#include "App/Commands/Transform/SavedMatrices.h"

#include <utility>

int SavedMatrices::Save(Object3D& root, const VisitFilter& filter)
{
    std::size_t wanted = 1;
    root.Visit(
        [&wanted](Object3D&) {
            wanted++;
            return kVisitParts;
        },
        filter);

    count = 0;
    entries = AllocateArray<Entry>(wanted);
    if (!entries)
        return 1;
    root.Visit(
        [this](Object3D& object) {
            entries[count++] = {&object, object.matrix};
            return kVisitParts;
        },
        filter);
    return 0;
}

void SavedMatrices::Exchange()
{
    for (std::size_t i = 0; i < count; i++) {
        std::swap(entries[i].object->matrix, entries[i].matrix);
        entries[i].object->Changed(kBoundsChanged);
    }
}
