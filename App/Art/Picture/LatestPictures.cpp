#include "App/Art/Picture/LatestPictures.h"

#include "App/Art/Picture/RasterData.h"

#include <algorithm>
#include <new>

constexpr int64_t kMostBytes = 128 << 20;

bool LatestPictures::CopyTo(RasterData& picture, uint64_t drawing)
{
    const auto found = std::ranges::find(entries, drawing, &Entry::drawing);
    if (found == entries.end() || std::ssize(found->pixels) != picture.ByteCount())
        return false;
    std::ranges::copy(found->pixels, picture.pixels);
    entries.splice(entries.begin(), entries, found);
    return true;
}

void LatestPictures::Keep(const RasterData& picture, uint64_t drawing)
try {
    const int64_t size = picture.ByteCount();
    if (size > kMostBytes)
        return;
    entries.push_front({drawing, {picture.pixels, picture.pixels + size}});
    for (byteCount += size; byteCount > kMostBytes; entries.pop_back())
        byteCount -= std::ssize(entries.back().pixels);
} catch (const std::bad_alloc&) {
}

void LatestPictures::Clear()
{
    entries.clear();
    byteCount = 0;
}
