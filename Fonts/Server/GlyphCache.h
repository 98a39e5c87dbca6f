#pragma once

#include "Fonts/SBFont.h"

#include <list>

// The glyph images that were used last, up to a bound. Finding one that is there allocates nothing.
class GlyphCache {
public:
    static GlyphCache& OfLibrary();

    explicit GlyphCache(size_t mostBytes) : mostBytes(mostBytes) {}

    // Null for a glyph that has to be drawn from its outline.
    const GlyphImage* Find(SBFont& font, uint32_t glyph, const FontMatrix& toPixels);

    // Images stay, even beyond the bound, until every hold has been released.
    void Hold() { ++holds; }
    void Release();

    void Clear();
    size_t Bytes() const { return bytes; }

private:
    struct Key {
        uint64_t font;
        uint32_t glyph;
        FontMatrix toPixels;

        bool operator==(const Key&) const = default;
    };

    struct KeyHash {
        size_t operator()(const Key& key) const;
    };

    struct Entry {
        Key key;
        GlyphImage image;
        bool hasImage = false;

        size_t Bytes() const { return 2 * sizeof(Entry) + image.Bytes(); } // with its place in the index
    };

    void DropOldest(size_t keptBytes);

    const size_t mostBytes;
    size_t bytes = 0;
    int32_t holds = 0;
    std::list<Entry> entries; // the one used last is the first
    std::unordered_map<Key, std::list<Entry>::iterator, KeyHash> index;
};
