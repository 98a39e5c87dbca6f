/*
 * Keeps matrices and motions of objects and swaps them with the current ones. A second swap
 * reverses the first, so one saved set serves both Undo and Redo. The entries hold plain pointers,
 * so the objects must outlive them.
 */
#include "App/Commands/Transform/SavedMatrices.h"

#include "App/System/Failure.h"

#include <utility>

int SavedMatrices::Save(Object3D& root, const VisitFilter& filter)
{
    entries.clear();
    const auto save = [this](Object3D& object) {
        entries.push_back({&object, object.matrix, object.motion});
        return kVisitParts;
    };
    return FailureTrap::Run([&] { root.Visit(save, filter); });
}

void SavedMatrices::Exchange()
{
    for (Entry& entry : entries) {
        std::swap(entry.object->matrix, entry.matrix);
        std::swap(entry.object->motion, entry.motion);
        entry.object->Changed(kBoundsChanged);
    }
}
