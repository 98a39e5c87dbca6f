#include "App/Art/Text/TextToOutlines.h"

#include "App/Art/Paint/PaintFlags.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/Text/TextBuffer.h"
#include "App/Art/Text/TextFont.h"

#include <memory>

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
            const bool fillsColumn = character->code > 0xFF && font.IsJapanese();
            const float width = fillsColumn ? text.ColumnWidth() : character->advanceX;
            places.emplace_back(-0.5f * width, -(offset + character->advanceY));
            offset += character->trackedAdvanceY;
        }
    }
    return places;
}

ArtList* TextToOutlines(TextFont& font, const PaintAttribute& paint, TextBuffer& text)
{
    std::unique_ptr<ArtList> outlines(new ArtList);
    if (!outlines)
        return nullptr;
    font.SetMode(!text.IsHorizontal());
    text.InvalidateLayout();
    text.Layout(font);

    const std::vector<Point2D> places = PlacesOfCharacters(text, font);
    bool isUnreadable = false;
    for (int32_t i = 0; i < text.Count(); i++) {
        const TextChar* const character = text.Characters()[i];
        bool failed = false;
        std::unique_ptr<ArtCompound> outline;
        if (character->code != ' ') {
            outline.reset(font.GlyphToOutline(paint, character->code, failed));
            isUnreadable |= !outline;
        }
        if (failed)
            return nullptr;
        if (outline && !outline->children.IsEmpty()) {
            outline->SetFlags(PaintFlagsOf(paint));
            outline->Translate(places[i], false);
            if (outlines->AppendNew(outline.release()))
                return nullptr;
        }
    }
    return outlines->IsEmpty() && isUnreadable ? nullptr : outlines.release(); // the font may be gone from the disk
}
