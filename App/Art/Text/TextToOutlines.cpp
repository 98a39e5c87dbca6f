/*
 * Makes the outlines of a laid-out text, after making sure that the font can show it.
 * TextToOutlines may first exchange the caller's font, then lays the text out, asks
 * PlacesOfCharacters for the origins and moves each glyph compound to its own. CanShow is the test
 * behind both the exchange of fonts and IsEmptyText.
 */
#include "App/Art/Text/TextToOutlines.h"

#include "App/Art/Paint/PaintFlags.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/Text/FontList.h"
#include "App/Art/Text/TextBuffer.h"

#include <algorithm>
#include <memory>
#include <string_view>

// The characters of vertical text stand above the place that the text has come to, centred on its line.
std::vector<Point2D> PlacesOfCharacters(const TextBuffer& text, const TextFont& font)
{
    std::vector<Point2D> places;
    float offset = 0;
    for (const TextChar* character : text.Characters()) {
        if (text.IsHorizontal()) {
            places.emplace_back(offset, 0);
            offset += character->trackedAdvanceX;
        } else {
            // Two-byte characters of a Japanese font are centred by the width of the column,
            // others by their own advance.
            const bool fillsColumn = character->code > 0xFF && font.IsJapanese();
            const float width = fillsColumn ? text.ColumnWidth() : character->advanceX;
            // With a width of 10, an offset of 24 and an advance of 12 the origin is (-5, -36).
            // Tracking counts only in the offset, so it moves the characters that follow and not
            // this one.
            places.emplace_back(-0.5f * width, -(offset + character->advanceY));
            offset += character->trackedAdvanceY;
        }
    }
    return places;
}

static bool HasLetters(const TextBuffer& text)
{
    return std::ranges::any_of(text.Characters(), [](const TextChar* character) { return character->code != ' '; });
}

bool CanShow(const TextFont& font, const TextBuffer& text)
{
    // One readable character is enough; the rest of the text may still be lacking in the font.
    if (HasLetters(text))
        return std::ranges::any_of(text.Characters(), [&font](const TextChar* character) {
            return character->code != ' ' && font.CanRead(character->code);
        });
    // Empty text and bare spaces would fail with any font, so common letters and digits are tried
    // instead.
    constexpr std::string_view kTrial = "AEINORSTaeinorst0123456789";
    return std::ranges::any_of(kTrial, [&font](char letter) { return font.CanRead(letter); });
}

void UseReadableFont(TextFont& font, const TextBuffer& text)
{
    if (!programFonts || CanShow(font, text))
        return;
    TextFont other;
    programFonts->ChooseStartFont(other);
    if (!CanShow(other, text)) {
        const auto& records = programFonts->Records();
        const auto found =
            std::ranges::find_if(records, [&text](const FontRecord* record) { return CanShow(record->font, text); });
        if (found == records.end())
            return;
        other = (*found)->font;
    }
    // The replacement takes over the size and the name used in files, so documents go on naming
    // the font that was meant. The mode is left to the caller.
    other.SetSize(font.GetSize());
    if (font.GetNameInFiles())
        other.StandInFor(font.GetNameInFiles());
    font = other;
}

ArtList* TextToOutlines(TextFont& font, const PaintAttribute& paint, TextBuffer& text)
{
    std::unique_ptr<ArtList> outlines(new ArtList);
    if (!outlines)
        return nullptr;
    UseReadableFont(font, text);
    // Only now, since the font may just have been replaced. The layout and the glyphs below both
    // depend on it.
    font.SetMode(!text.IsHorizontal());
    text.InvalidateLayout();
    text.Layout(font);

    const std::vector<Point2D> places = PlacesOfCharacters(text, font);
    // Spaces have places too, which keeps the index the same in both lists. A character without an
    // outline leaves its gap, and the others stay where they are.
    for (int32_t i = 0; i < text.Count(); i++) {
        const TextChar* const character = text.Characters()[i];
        bool failed = false;
        std::unique_ptr<ArtCompound> outline;
        if (character->code != ' ')
            outline.reset(font.GlyphToOutline(paint, character->code, failed));
        if (failed)
            return nullptr;
        if (outline && !outline->children.IsEmpty()) {
            outline->SetFlags(PaintFlagsOf(paint));
            outline->Translate(places[i], false);
            if (outlines->AppendNew(outline.release()))
                return nullptr;
        }
    }
    return outlines.release();
}

bool IsEmptyText(const TextFont& font, const TextBuffer& text)
{
    return !HasLetters(text) || (!font.IsStandIn() && CanShow(font, text));
}
