#include "PlugIns/Mixed/KeptPictures.h"

#include <algorithm>
#include <new>

constexpr size_t kMostPixels = 32 << 20; // 128 MB

bool KeptPictures::CopyTo(const MixedPicture& picture, const std::string& recipe)
{
    const auto found = std::ranges::find(entries, recipe, &Entry::recipe);
    if (found == entries.end())
        return false;
    entries.splice(entries.begin(), entries, found);
    const MixedPixel* next = found->pixels.data();
    for (int32_t y = 0; y < picture.height; ++y, next += picture.width)
        std::copy_n(next, picture.width, picture.Row(y));
    return true;
}

void KeptPictures::Keep(const MixedPicture& picture, std::string recipe)
{
    if (picture.Count() > kMostPixels)
        return;
    std::vector<MixedPixel> pixels; // in the place of one that goes: new memory would take as long as the copying
    for (; pixelCount + picture.Count() > kMostPixels; entries.pop_back()) {
        pixelCount -= entries.back().pixels.size();
        pixels = std::move(entries.back().pixels);
    }
    try {
        pixels.clear();
        pixels.reserve(picture.Count());
        for (int32_t y = 0; y < picture.height; ++y)
            pixels.insert(pixels.end(), picture.Row(y), picture.Row(y) + picture.width);
        entries.push_front({std::move(recipe), std::move(pixels)});
        pixelCount += picture.Count();
    } catch (const std::bad_alloc&) {
    }
}
