#include "App/Art/Text/TextToOutlines.h"

#include "App/Art/Paint/PaintFlags.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/Text/TextBuffer.h"
#include "App/Art/Text/TextFont.h"

#include <memory>

namespace {

// Where the outline of a character lies, seen from where its text has come to. The characters of vertical text
// stand above that place, centred on its line.
Point2D PlaceOf(const TextChar& character, float offset, const TextBuffer& text, const TextFont& font)
{
    if (text.IsHorizontal())
        return {offset, 0};
    const bool fillsColumn = character.code > 0xFF && font.IsJapanese();
    return {-0.5f * (fillsColumn ? text.ColumnWidth() : character.advanceX), -offset};
}

} // namespace

ArtList* TextToOutlines(TextFont& font, const PaintAttribute& paint, TextBuffer& text)
{
    std::unique_ptr<ArtList> outlines(new ArtList);
    if (!outlines)
        return nullptr;
    font.SetMode(!text.IsHorizontal());
    text.InvalidateLayout();
    text.Layout(font);

    float offset = 0;
    bool isUnreadable = false;
    for (const TextChar* character : text.Characters()) {
        if (!text.IsHorizontal())
            offset += character->advanceY;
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
            outline->Translate(PlaceOf(*character, offset, text, font), false);
            if (outlines->AppendNew(outline.release()))
                return nullptr;
        }
        offset += text.IsHorizontal() ? character->trackedAdvanceX : character->trackedAdvanceY - character->advanceY;
    }
    return outlines->IsEmpty() && isUnreadable ? nullptr : outlines.release(); // the font may be gone from the disk
}
