/*
 * Carries out, undoes and redoes the steps of a text edit on the shared TextEditState. Creating,
 * opening and finishing set which text is open, while typing, font and tracking changes act on the
 * text or font that is current. Those three exchange what they keep with what is there, so one
 * method serves for undo and redo. This relies on the steps being undone in reverse order, so that
 * each finds the text it was made for.
 */
#include "App/Views/Typing/TextCommand.h"

#include "App/Art/ObjectNames.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Text/FontList.h"
#include "App/Art/Text/TextToOutlines.h"
#include "App/Dialog/Artwork/TextPalette.h"
#include "App/Scene/ViewModes.h"
#include "App/System/Failure.h"
#include "App/Views/Artwork/ObjectWindow.h"
#include "App/Views/Typing/TextEditState.h"
#include "App/Views/Typing/TextLayout.h"

constexpr float kLeastTracking = -1000, kMostTracking = 10000;

// --- Opening

// New text is meant as it looks, also after an older one whose font is missing.
static TextFont ShownFont(const TextFont& font)
{
    const FontRecord* const shown = font.IsStandIn() && programFonts ? programFonts->FindRecord(font) : nullptr;
    if (!shown)
        return font;
    TextFont own = shown->font;
    // The record's font brings its own size, so the one in use is put back.
    own.SetSize(font.GetSize());
    return own;
}

int CreateTextCommand::Do()
{
    std::unique_ptr<ArtText> made(new ArtText);
    if (!made || made->AttachWindow(&state))
        return kFailOutOfMemory;
    Artwork& artwork = *state.window.artwork;
    const PaintAttributeTable& attributes = *state.window.GetArtworkAttributes();
    made->SetFont(ShownFont(state.font));
    made->SetAttrIndex(&attributes, attributes.currentIndex, false);
    made->MoveTextOrigin(origin);
    made->buffer.SetHorizontal(TextPalette::IsDirectionFirst());
    artwork.MakeUniqueName(made.get(), kNameOfText);
    // Kept before release, because Undo and Redo need the text to open and close it.
    text = made.get();
    // Only notes the addition; Redo applies it and opens the text, so the first run and a redo
    // take the same path.
    edit.Add(artwork, made.release());
    return Redo();
}

int CreateTextCommand::Undo()
{
    // The text is closed before it leaves the artwork. If it can't be taken out, it is opened
    // again, so a failed undo changes nothing.
    state.SetOpenText(nullptr);
    const int failure = edit.Revert();
    if (failure)
        state.SetOpenText(text);
    return failure;
}

int CreateTextCommand::Redo()
{
    const int failure = edit.Apply();
    if (!failure)
        state.SetOpenText(text);
    return failure;
}

int OpenTextCommand::Do()
{
    state.SetOpenText(&text);
    return 0;
}

int OpenTextCommand::Undo()
{
    state.SetOpenText(nullptr);
    return 0;
}

// --- Changing

int TypingCommand::Do()
{
    return state.textArt->buffer.CopyTo(other);
}

int TypingCommand::Undo()
{
    TextBuffer present;
    int failure = 0;
    // Exchanges text and copy: with "ab" in the text and "a" kept, the text becomes "a" and "ab"
    // is kept, so the next call redoes it.
    state.Change([&](TextBuffer& text) { failure = text.CopyTo(present) || other.CopyTo(text); });
    if (!failure && (failure = present.CopyTo(other)))
        state.Change([&](TextBuffer& text) { present.CopyTo(text); });
    return failure;
}

int FontCommand::Do()
{
    other = state.font;
    return 0;
}

int FontCommand::Undo()
{
    // Saved first, since ApplyFont changes the state's font.
    const TextFont present = state.font;
    state.ApplyFont(other, true, false);
    other = present;
    return 0;
}

static std::vector<float> TrackingOf(const TextBuffer& text)
{
    std::vector<float> values;
    for (const TextChar* const character : text.Characters())
        values.push_back(character->tracking);
    return values;
}

int TrackingCommand::Do()
{
    TextBuffer& text = state.textArt->buffer;
    text.SetSelection(range.start, range.end);
    // An absolute change first levels the range to its first character and only then records it.
    // With 10, 20 and 30 set to 50, undo gives 10 for all three.
    if (!range.relative) {
        float first = 0;
        int32_t count = 0;
        text.GetSelectionTracking(first, count);
        text.SetSelectionTracking(first);
    }
    // Covers the whole text and not just the range, so that an index means the same character in
    // Undo.
    other = TrackingOf(text);
    UpdateTrackingChange(value);
    return 0;
}

void TrackingCommand::UpdateTrackingChange(float amount)
{
    state.Change([&](TextBuffer& text) {
        text.SetSelection(range.start, range.end);
        // Relative amounts add up over several calls, within the limits, while an absolute one
        // replaces the last. The recorded values aren't touched, so one undo takes back all of
        // them.
        if (range.relative)
            text.AdjustSelectionTracking(amount, kLeastTracking, kMostTracking);
        else
            text.SetSelectionTracking(amount);
    });
}

int TrackingCommand::Undo()
{
    state.Change([this](TextBuffer& text) {
        text.SetSelection(range.start, range.end);
        // Swapping keeps the final tracking for redo, further updates included, which value alone
        // would not give. The loop stops at the shorter of the two.
        for (int32_t i = 0; i < std::min<int32_t>(text.Count(), std::ssize(other)); ++i)
            std::swap(text.Characters()[i]->tracking, other[i]);
    });
    return 0;
}

// --- Finishing

int FinishTextCommand::Do()
{
    // Made before anything changes, so a failure here leaves the text open and as it was.
    other = PlacedOutlines(text, text.textMatrix, *state.window.GetArtworkAttributes());
    if (!other)
        return kFailOutOfMemory;
    // Both must hold: text that has characters but no outlines is kept.
    if (other->IsEmpty() && IsEmptyText(text.textFont, text.buffer))
        removal.Delete(text);
    return Redo();
}

int FinishTextCommand::Redo()
{
    // The only part that can fail comes first; what follows can then no longer be left half done.
    if (const int failure = removal.Apply())
        return failure;
    ExchangeOutlines();
    state.SetOpenText(nullptr);
    // A text that was just removed has no parent and is not selected.
    if (text.parent) {
        text.Select(1, 0);
        text.ChildSelectionChanged(kModeSelectObject, nullptr);
    }
    return 0;
}

int FinishTextCommand::Undo()
{
    if (const int failure = removal.Revert())
        return failure;
    ExchangeOutlines();
    state.SetOpenText(&text);
    return 0;
}

// Moving into an empty list takes no memory.
void FinishTextCommand::ExchangeOutlines()
{
    ArtList present;
    // A three-way exchange, so a second call restores the first state. Each list is empty by the
    // time it receives the next one.
    present.MoveAllFrom(text.children);
    text.MoveAllFrom(*other);
    other->MoveAllFrom(present);
}
