#pragma once

#include "App/System/Allocation.h"

class Artwork;

// The points and matrices of an artwork's selected art, for changes that no inverse takes back. They are kept in the
// order of the art, so the same must be selected when they are restored.
class SavedGeometry {
public:
    int Save(Artwork& artwork); // 1 without memory
    void Restore(Artwork& artwork) const;
    void Exchange(Artwork& artwork); // with what they are now

    bool IsSaved() const { return values != nullptr; }

private:
    BlockArray<float> values;
    std::size_t count = 0;
};
