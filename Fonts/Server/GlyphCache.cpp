/*
 * Keeps drawn glyphs in a list ordered by last use, with an index into it by font, glyph and
 * matrix. Find draws what is missing and may push the total over the bound; the surplus goes when
 * the last hold is released. So whoever uses an image has to keep a hold until done with it.
 */
#include "Fonts/Server/GlyphCache.h"

#include "Fonts/FontTrap.h"

GlyphCache& GlyphCache::OfLibrary()
{
    constexpr size_t kMostBytes = 4 << 20;
    static GlyphCache cache(kMostBytes);
    return cache;
}

size_t GlyphCache::KeyHash::operator()(const Key& key) const
{
    constexpr size_t kMixer = 0x9E3779B97F4A7C15;
    size_t hash = key.font * kMixer + key.glyph;
    // Rounding only makes close matrices share a hash; the key's comparison still tells them
    // apart.
    for (const double element : {key.toPixels.a, key.toPixels.b, key.toPixels.c, key.toPixels.d})
        hash = hash * kMixer + static_cast<uint32_t>(FixedFromDouble(element));
    return hash;
}

const GlyphImage* GlyphCache::Find(SBFont& font, uint32_t glyph, const FontMatrix& toPixels)
{
    const Key key = {font.serialNumber, glyph, toPixels};
    auto found = index.find(key);
    if (found == index.end()) {
        std::list<Entry> made = {{key, {}}};
        Entry& entry = made.front();
        // A failure is stored too, as an entry without an image, so the glyph is not drawn again
        // at each use.
        Trapped([&] { entry.hasImage = font.DrawGlyph(glyph, toPixels, entry.image); });
        found = index.emplace(key, made.begin()).first;
        bytes += entry.Bytes();
        // Splicing moves the node without copying it, so the iterator in the index stays valid.
        entries.splice(entries.begin(), made);
    } else {
        entries.splice(entries.begin(), entries, found->second);
    }
    return found->second->hasImage ? &found->second->image : nullptr;
}

void GlyphCache::Release()
{
    --holds;
    DropOldest(mostBytes);
}

void GlyphCache::Clear()
{
    DropOldest(0);
}

void GlyphCache::DropOldest(size_t keptBytes)
{
    for (; holds == 0 && bytes > keptBytes; entries.pop_back()) {
        bytes -= entries.back().Bytes();
        index.erase(entries.back().key);
    }
}
