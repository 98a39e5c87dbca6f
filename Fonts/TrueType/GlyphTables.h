#pragma once

#include "Fonts/Outline.h"
#include "Fonts/TrueType/SfntDirectory.h"

class FontBytes;

// The shapes and widths of a TrueType font's glyphs, without their hints. Everything raises when the font is damaged.
class GlyphTables {
public:
    GlyphTables(const SfntDirectory& directory, bool hasLongOffsets, uint16_t unitsPerEm);

    uint32_t Count() const { return glyphCount; }
    Outline ReadOutline(uint32_t glyph) const;

private:
    struct Point {
        FontPoint place; // in the font's units
        bool isOnCurve;
        bool endsContour;
    };

    // Where a glyph's origin lies among its points, and how far the next one's is from there.
    struct Metrics {
        double origin, advance;
    };

    // A glyph may name components, and these others, without end.
    struct Assembly {
        std::vector<Point> points;
        int componentsLeft = 1000;
    };

    std::string_view DataOf(uint32_t glyph) const;
    Metrics AddGlyph(uint32_t glyph, Assembly& assembly, int depth) const;
    void AddComponents(FontBytes& data, Assembly& assembly, int depth, Metrics& metrics) const;
    static void AddContours(FontBytes& data, int contourCount, std::vector<Point>& points);
    static void AddSegments(const Point* contour, size_t count, Outline& outline);

    const std::string offsets, glyphs, widths;
    const bool hasLongOffsets;
    const double unitsPerEm;
    const uint32_t glyphCount, widthCount;
};
