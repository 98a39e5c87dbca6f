#pragma once

#include "Platform/Kernel/PixelRect.h"

#include <vector>

// A set of pixels as a value: rows of bands, each with the sorted spans that all its rows share. No two bands that
// touch have the same spans, so that equal sets are equal values.
class PixelRegion {
public:
    PixelRegion() = default;
    PixelRegion(const PixelRect& rect);

    bool IsEmpty() const { return bands.empty(); }
    bool IsRectangle() const { return bands.size() == 1 && bands[0].spanCount == 1; }
    const PixelRect& Bounds() const { return bounds; }
    bool Contains(PixelPoint point) const;
    bool Meets(const PixelRect& rect) const;
    bool Covers(const PixelRect& rect) const; // all of it, which must not be empty

    void Clear();
    void Add(const PixelRegion& other) { Combine(other, kUnion); }
    void Subtract(const PixelRegion& other) { Combine(other, kDifference); }
    void Intersect(const PixelRegion& other) { Combine(other, kIntersection); }
    void Exclusive(const PixelRegion& other) { Combine(other, kExclusive); } // what is in one of the two
    void Move(PixelPoint by);

    // The rectangles that make up the set, from top to bottom and left to right, none touching the next in its row.
    std::vector<PixelRect> Rectangles() const;
    template<class Visit>
    void ForEach(Visit visit) const
    {
        for (const Band& band : bands)
            for (uint32_t i = band.firstSpan; i < band.firstSpan + band.spanCount; ++i)
                visit(PixelRect{spans[i].left, band.top, spans[i].right, band.bottom});
    }

    bool operator==(const PixelRegion& other) const;

private:
    enum Operation { kUnion, kIntersection, kDifference, kExclusive };
    struct Span {
        int32_t left, right;
        bool operator==(const Span&) const = default;
    };
    struct Band {
        int32_t top, bottom;
        uint32_t firstSpan, spanCount;
    };
    // One row's spans of a region, none outside its bands.
    struct Row {
        const Span* begin = nullptr;
        const Span* end = nullptr;
    };

    void Combine(const PixelRegion& other, Operation operation);
    void AppendBand(int32_t top, int32_t bottom, Row a, Row b, Operation operation);
    void UpdateBounds();

    PixelRect bounds;
    std::vector<Band> bands;
    std::vector<Span> spans;
};
