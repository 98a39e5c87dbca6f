/*
 * Keeps run-length coded copies of pictures within a budget of bytes, so that a drawing with a
 * known hash is unpacked instead of painted again. Keep puts an entry in front, and CopyTo moves
 * the one it used there, which leaves the least recently used at the back for Keep to drop. After
 * each call, byteCount must match the entries.
 */
#include "App/Art/Picture/LatestPictures.h"

#include "App/Art/Picture/RasterData.h"

#include <algorithm>
#include <new>
#include <span>

constexpr int64_t kMostBytes = 128 << 20;

LatestPictures::Entry::Entry(const RasterData& picture, uint64_t drawing)
    : drawing(drawing),
      pictureBytes(picture.ByteCount())
{
    std::span rest(reinterpret_cast<const uint32_t*>(picture.pixels), pictureBytes / sizeof(uint32_t));
    for (; !rest.empty(); rest = rest.subspan(counts.back())) {
        // A run's length has to fit in a byte, so 600 equal pixels become runs of 255, 255 and 90.
        const auto most = rest.first(std::min<size_t>(rest.size(), UINT8_MAX));
        const auto other = std::ranges::find_if(most, [&](uint32_t pixel) { return pixel != rest[0]; });
        pixels.push_back(rest[0]);
        counts.push_back(static_cast<uint8_t>(other - most.begin()));
    }
    pixels.shrink_to_fit();
    counts.shrink_to_fit();
}

int64_t LatestPictures::Entry::ByteCount() const
{
    return std::ssize(pixels) * int64_t{sizeof(uint32_t) + sizeof(uint8_t)};
}

bool LatestPictures::CopyTo(RasterData& picture, uint64_t drawing)
{
    const auto found = std::ranges::find(entries, drawing, &Entry::drawing);
    if (found == entries.end() || found->pictureBytes != picture.ByteCount())
        return false;
    auto* next = reinterpret_cast<uint32_t*>(picture.pixels);
    for (size_t i = 0; i < found->pixels.size(); ++i)
        next = std::fill_n(next, found->counts[i], found->pixels[i]);
    entries.splice(entries.begin(), entries, found);
    return true;
}

void LatestPictures::Keep(const RasterData& picture, uint64_t drawing)
try {
    // If this throws, neither the list nor byteCount has changed.
    entries.emplace_front(picture, drawing);
    // A picture that exceeds the limit by itself pushes out all entries, its own last.
    for (byteCount += entries.front().ByteCount(); byteCount > kMostBytes; entries.pop_back())
        byteCount -= entries.back().ByteCount();
} catch (const std::bad_alloc&) {
}

void LatestPictures::Clear()
{
    entries.clear();
    byteCount = 0;
}
