#pragma once

#include "PlugIns/Mixed/MixedPicture.h"

#include <list>
#include <set>
#include <string>
#include <vector>

// The pictures that were drawn last, and the smaller ones that they were drawn from. After most changes of a document
// they are drawn again just as they were, which takes far longer than copying them. A picture goes by its recipe: all
// that its pixels depend on, and stays as long as one of the scenes that showed it.
class KeptPictures {
public:
    // False when there is none of that recipe.
    bool CopyTo(const MixedPicture& picture, const std::string& recipe, const ZVObject* scene);
    void Keep(const MixedPicture& picture, std::string recipe, const ZVObject* scene); // unless there is no memory
    void Forget(const ZVObject* scene);

private:
    struct Entry {
        size_t Size() const; // in bytes; the recipe of a picture on a curved surface may be larger than the picture

        std::string recipe;
        std::vector<MixedPixel> pixels;
        std::set<const ZVObject*> scenes;
    };

    std::list<Entry> entries; // the last used first
    size_t byteCount = 0;     // of all of them
};
