/*
 * Measures a text in its own space, for drawing, hit testing and invalidation. The constructor
 * lays out the buffer and finds the edges across the line; the other methods add up the advances
 * along it. Band turns two distances into four corners and is the place where horizontal and
 * vertical texts part ways. An object describes the text as it was when laid out, so after a
 * change a new one is needed.
 */
#include "App/Views/Typing/TextLayout.h"

#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Text/TextToOutlines.h"

constexpr float kUsualDescent = 0.25f; // of the size, where the font does not tell
constexpr float kOverhang = 0.5f;      // of the size: how far a character may reach beyond its advance

TextLayout::TextLayout(ArtText& text) : buffer(text.buffer), size(text.textFont.GetSize())
{
    text.buffer.Layout(text.textFont);
    // These values stand for whatever the font does not fill in.
    FontBBox box = {.ascent = size, .descent = size * kUsualDescent, .width = size};
    text.textFont.GetFontBBox(box);
    // Vertical text is centred on its line: size 12 with a column width of 10 gives 6 and -6.
    high = buffer.IsHorizontal() ? box.ascent : std::max(size, buffer.ColumnWidth()) / 2;
    low = buffer.IsHorizontal() ? -box.descent : -high;
}

float TextLayout::AdvanceOf(const TextChar& character) const
{
    return buffer.IsHorizontal() ? character.trackedAdvanceX : character.trackedAdvanceY;
}

float TextLayout::DistanceTo(int32_t position) const
{
    float distance = 0;
    for (int32_t i = 0; i < position; ++i)
        distance += AdvanceOf(*buffer.Characters()[i]);
    return distance;
}

TextLayout::Corners TextLayout::Band(float from, float to) const
{
    const auto at = [this](float along, float across) {
        // Distances along vertical text grow downwards, where y falls.
        return buffer.IsHorizontal() ? Point2D(along, across) : Point2D(across, -along);
    };
    return {at(from, low), at(from, high), at(to, high), at(to, low)};
}

TextLayout::Corners TextLayout::Frame() const
{
    float distance = 0, least = 0, most = 0; // tracking may lead backwards
    for (const TextChar* const character : buffer.Characters()) {
        // Uses the advance without tracking, so tight tracking does not cut the last letter. Two
        // advances of 10 tracked to 8 end at 16, but the frame counts 18.
        most = std::max(most, distance + (buffer.IsHorizontal() ? character->advanceX : character->advanceY));
        distance += AdvanceOf(*character);
        least = std::min(least, distance);
    }
    return Band(least - size * kOverhang, std::max(most, distance) + size * kOverhang);
}

int32_t TextLayout::TextIndexAtPoint(const Point2D& point) const
{
    float rest = buffer.IsHorizontal() ? point.x : -point.y;
    int32_t position = 0;
    for (const TextChar* const character : buffer.Characters()) {
        // The middle of a character divides its two sides. With advances of 10, a point at 14
        // passes the first, leaves 4 of the second and gives position 1.
        if (rest < AdvanceOf(*character) / 2)
            break;
        rest -= AdvanceOf(*character);
        ++position;
    }
    return position;
}

std::unique_ptr<ArtList> PlacedOutlines(ArtText& text, const Matrix4& matrix, const PaintAttributeTable& attributes)
{
    std::unique_ptr<ArtList> outlines(TextToOutlines(text.textFont, attributes[text.attrIndex], text.buffer));
    if (outlines) {
        outlines->TransformSelected(matrix, false);
        outlines->SetAttrIndex(&attributes, text.attrIndex, false);
    }
    return outlines;
}
