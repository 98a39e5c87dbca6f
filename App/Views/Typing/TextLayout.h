#pragma once

#include "App/Art/Text/ArtText.h"

#include <array>

// Where the characters of a text lie, in its own space: horizontal text runs to the right from the origin, vertical
// text downwards. Positions are those of TextBuffer.
class TextLayout {
public:
    using Corners = std::array<Point2D, 4>;

    explicit TextLayout(ArtText& text); // which it lays out

    // Across the line at `from`, and back across it at `to`.
    Corners Between(int32_t from, int32_t to) const { return Band(DistanceTo(from), DistanceTo(to)); }
    Corners Frame() const; // around all that can be shown, and the caret
    int32_t TextIndexAtPoint(const Point2D& point) const;

private:
    float AdvanceOf(const TextChar& character) const;
    float DistanceTo(int32_t position) const;
    Corners Band(float from, float to) const;

    const TextBuffer& buffer;
    float size;
    float low, high; // the edges of the line, across its direction
};

// The outlines of the text as it is now, painted like it and placed by the matrix. Null without memory.
std::unique_ptr<ArtList> PlacedOutlines(ArtText& text, const Matrix4& matrix, const PaintAttributeTable& attributes);
