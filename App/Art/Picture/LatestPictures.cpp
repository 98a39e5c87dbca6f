#include "App/Art/Picture/LatestPictures.h"

#include "App/Art/Picture/RasterData.h"

#include <algorithm>
#include <new>

constexpr size_t kMostBytes = 128 << 20;

static size_t SizeOf(const RasterData& picture)
{
    return static_cast<size_t>(picture.rowBytes) * picture.Height();
}

bool LatestPictures::CopyTo(RasterData& picture, uint64_t drawing)
{
    const auto found = std::ranges::find(entries, drawing, &Entry::drawing);
    if (found == entries.end() || found->pixels.size() != SizeOf(picture))
        return false;
    std::ranges::copy(found->pixels, picture.pixels);
    entries.splice(entries.begin(), entries, found);
    return true;
}

void LatestPictures::Keep(const RasterData& picture, uint64_t drawing)
try {
    const size_t size = SizeOf(picture);
    if (size > kMostBytes)
        return;
    entries.push_front({drawing, {picture.pixels, picture.pixels + size}});
    for (byteCount += size; byteCount > kMostBytes; entries.pop_back())
        byteCount -= entries.back().pixels.size();
} catch (const std::bad_alloc&) {
}

void LatestPictures::Clear()
{
    entries.clear();
    byteCount = 0;
}
