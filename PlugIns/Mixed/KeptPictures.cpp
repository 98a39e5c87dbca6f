/*
 * Holds finished pictures in a list ordered by last use and bounded by a total of bytes. A hit
 * moves its entry to the front; Keep drops entries from the back to make room. byteCount has to
 * follow the Size of entries as they come and go, so neither recipe nor pixels may change in size
 * while in the list.
 */
#include "PlugIns/Mixed/KeptPictures.h"

#include <algorithm>
#include <new>

constexpr size_t kMostBytes = 128 << 20;

size_t KeptPictures::Entry::Size() const
{
    return pixels.capacity() * sizeof(MixedPixel) + recipe.size();
}

bool KeptPictures::CopyTo(const MixedPicture& picture, const std::string& recipe, const ZVObject* scene)
{
    const auto found = std::ranges::find(entries, recipe, &Entry::recipe);
    if (found == entries.end())
        return false;
    found->scenes.insert(scene);
    entries.splice(entries.begin(), entries, found);
    // Kept rows are packed, while Row allows for the host's rowBytes. The recipe must settle width
    // and height, which are not compared here.
    const MixedPixel* next = found->pixels.data();
    for (int32_t y = 0; y < picture.height; ++y, next += picture.width)
        std::copy_n(next, picture.width, picture.Row(y));
    return true;
}

void KeptPictures::Keep(const MixedPicture& picture, std::string recipe, const ZVObject* scene)
{
    const size_t size = picture.Count() * sizeof(MixedPixel) + recipe.size();
    if (size > kMostBytes)
        return;
    std::vector<MixedPixel> pixels; // in the place of one that goes: new memory would take as long as the copying
    for (; byteCount + size > kMostBytes; entries.pop_back()) {
        // Taken before the pixels are moved out, or the entry would count for its recipe alone.
        byteCount -= entries.back().Size();
        pixels = std::move(entries.back().pixels);
    }
    // A buffer for 1000 pixels is used again for 500, but given up for 499.
    if (pixels.capacity() / 2 > picture.Count())
        pixels = std::vector<MixedPixel>(); // a small one would hold that much longer than its scene
    try {
        pixels.clear();
        pixels.reserve(picture.Count());
        for (int32_t y = 0; y < picture.height; ++y)
            pixels.insert(pixels.end(), picture.Row(y), picture.Row(y) + picture.width);
        entries.push_front({std::move(recipe), std::move(pixels), {scene}});
        byteCount += entries.front().Size();
    } catch (const std::bad_alloc&) {
    }
}

void KeptPictures::Forget(const ZVObject* scene)
{
    std::erase_if(entries, [&](Entry& entry) {
        const bool isLast = entry.scenes.erase(scene) != 0 && entry.scenes.empty();
        byteCount -= isLast ? entry.Size() : 0;
        return isLast;
    });
}
