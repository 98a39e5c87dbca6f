/*
 * Asks the font server of each record in a text for glyph bitmaps and merges them into one mask.
 * Collect gives every record a block in a linked list, whose first node lies in the object itself,
 * and grows a common box around the maps. From that box and from AreSmooth the caller makes a mask
 * of the right size and kind, which MergeInto then fills. The maps stay with their servers until
 * the destructor gives them back, so merging must happen while the object lives.
 */
#include "Graphics/Ports/RasterPort/GlyphMaps.h"

#include "Graphics/Ports/RasterPort/MergeGlyphs.h"
#include "Graphics/Ports/TextOutlines.h"

#include <algorithm>
#include <new>

namespace {

int32_t PixelsPerByte(int32_t kind)
{
    return kind == kPVXGlyphs1 ? 8 : kind == kPVXGlyphs4 ? 2 : 1;
}

} // namespace

GlyphMaps::~GlyphMaps()
{
    // `last` stays null until a block was added, so an unused object has nothing to give back.
    for (Block* block = last ? &first : nullptr; block;) {
        block->record->fontServer->ReleaseShowGlyphMaps(block->lock, block->record);
        if (block->entries != block->builtIn)
            PVXDeletePtr(memory, block->entries);
        // Read before the block is freed, since the link lies in the block.
        Block* const next = block->next;
        if (block != &first)
            PVXDeletePtr(memory, block);
        block = next;
    }
}

// Null when there is no memory. The first block needs none.
GlyphMaps::Block* GlyphMaps::AddBlock(const PVXShowRecord* record)
{
    Block* block = &first;
    if (last) {
        void* const place = PVXNewPtr(memory, sizeof(Block));
        if (!place)
            return nullptr;
        // Linked in before it is filled, so the destructor finds it even when Collect stops early.
        last->next = block = new (place) Block;
    }
    block->record = record;
    return last = block;
}

int32_t GlyphMaps::RasterShow(Block& block, const GlyphRequest& request, PVXPoint& position)
{
    const PVXShowRecord& record = *block.record;
    // The advance is needed when another record follows, because that one starts from where this
    // one ends.
    const uint32_t flags = (record.next || request.needsEnd ? kPVXRasterShowAdvance : 0u) |
                           (request.smooth ? kPVXRasterShowAntiAlias : 0u);
    const auto show = [&](int32_t room) {
        // The count goes in as room and comes back as what the server used or needs. When room is
        // short the position stays, so that a second try starts at the same place.
        block.count = room;
        PVXPoint end = position;
        const int32_t kind = record.fontServer->RasterShow(&block.lock, &record, &request.matrix, &request.clip,
                                                           &block.count, block.entries, &end, flags, request.level,
                                                           request.ditherOrigin.x, request.ditherOrigin.y);
        if (kind != kPVXGlyphsNeedRoom)
            position = end;
        return kind;
    };
    const int32_t kind = show(kBuiltInGlyphs);
    // With 64 built-in entries, a need of 100 gets an array of 100 and a second try; a need of 64
    // or less would gain nothing from one.
    if (kind != kPVXGlyphsNeedRoom || block.count <= kBuiltInGlyphs)
        return kind;
    const int32_t needed = block.count;
    void* const entries = PVXNewPtr(memory, size_t(needed) * sizeof(PVXGlyphEntry));
    if (!entries)
        return kind;
    block.entries = static_cast<PVXGlyphEntry*>(entries);
    return show(needed);
}

GlyphMaps::Outcome GlyphMaps::Collect(const PVXShowRecord* records, const GlyphRequest& request, PVXPoint& position)
{
    for (const PVXShowRecord* record = records; record; record = record->next) {
        Block* const block = AddBlock(record);
        if (!block)
            return Outcome::failed;
        MoveToOrigin(*record, request.matrix, position);
        block->kind = RasterShow(*block, request, position);
        if (block->kind == kPVXGlyphsTooLarge)
            return Outcome::tooLarge;
        if (block->kind < kPVXGlyphs1 || block->kind > kPVXGlyphs8)
            return Outcome::failed;
        // One smooth record makes the whole text smooth; MergeInto then widens the black and white
        // maps of the others to alpha.
        areSmooth = areSmooth || block->kind != kPVXGlyphs1;
        AddToBounds(*block);
    }
    return Outcome::done;
}

void GlyphMaps::AddToBounds(const Block& block)
{
    for (const PVXGlyphEntry *glyph = block.entries, *end = glyph + block.count; glyph < end; ++glyph) {
        // The width comes from the row bytes and so includes padding: a 1-bit map with 2 bytes a
        // row counts as 16 pixels.
        const int32_t width = glyph->map->rowBytes * PixelsPerByte(block.kind), height = glyph->map->height;
        if (width <= 0 || height <= 0)
            continue;
        left = std::min<int32_t>(left, glyph->x);
        top = std::min<int32_t>(top, glyph->y);
        right = std::max(right, glyph->x + width);
        bottom = std::max(bottom, glyph->y + height);
    }
}

PVXRect16 GlyphMaps::Bounds() const
{
    // Clamped before the cast, as a larger value would wrap in 16 bits. With no glyph counted,
    // left is still above right and the result is empty.
    const auto within = [](int32_t pixel) { return int16_t(std::clamp(pixel, -kDeviceLimit, kDeviceLimit)); };
    return left < right ? PVXRect16{within(left), within(top), within(right), within(bottom)} : kNoPixels;
}

void GlyphMaps::MergeInto(PVXRunArray& mask) const
{
    for (const Block* block = last ? &first : nullptr; block; block = block->next) {
        const auto merge = !areSmooth                   ? MergeGlyphBits
                           : block->kind == kPVXGlyphs1 ? MergeGlyphBitsToAlpha
                           : block->kind == kPVXGlyphs4 ? MergeGlyph4ToAlpha
                                                        : MergeGlyph8ToAlpha;
        for (int32_t i = 0; i < block->count; ++i)
            merge(block->entries[i], mask);
    }
}
