/*
 * Turns mouse, keys and clipboard into selections and edits of the open text. Mouse positions
 * become character positions through IndexAt, and SelectText sets the selection from them. Typed
 * and pasted bytes both end in Insert, which splits them into character codes and keeps to the
 * length limit. Edits call BeginTyping before Change, and give up if the step cannot be recorded.
 * Keys and clipboard commands other than PasteText need a text to be open already.
 */
#include "App/Views/Typing/TextEditState.h"

#include "App/Document/Clipboard/Clipboard.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Drawing/DrawingPort.h"
#include "App/Framework/Drawing/MouseTracker.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/Input.h"
#include "App/Geometry/View/ViewMapping.h"
#include "App/Views/Artwork/HitArt.h"
#include "App/Views/Artwork/ObjectWindow.h"
#include "App/Views/Editor/Clicks.h"
#include "App/Views/Typing/TextLayout.h"
#include "Platform/Kernel/Locale.h"
#include "Resources/StringIds.h"

#include <cstring>
#include <vector>

namespace {

// In thousandths of the size: at size 50 one step is one unit.
constexpr float kTrackingStep = 20;
constexpr int kClicksForWord = 2, kClicksForAll = 3;

// The codes of the characters in the first line, with blanks for tabs. Half a character at the end is none.
std::vector<uint16_t> KeepFirstLine(std::string_view bytes)
{
    // The length is given because the set contains a zero, at which a plain literal would end.
    // Without a match the whole text is kept.
    bytes = bytes.substr(0, bytes.find_first_of(std::string_view("\r\n\0", 3)));
    std::vector<uint16_t> codes;
    for (std::size_t i = 0; i < bytes.size(); ++i) {
        const auto byte = static_cast<uint8_t>(bytes[i]);
        if (!IsDBCSLeadByte(byte))
            codes.push_back(byte == '\t' ? ' ' : byte);
        else if (++i < bytes.size())
            codes.push_back(static_cast<uint16_t>(byte << 8 | static_cast<uint8_t>(bytes[i])));
    }
    return codes;
}

// That of the character before the place of typing, or at the start that of the one behind it.
float TrackingAtCaret(const TextBuffer& text)
{
    // With the selection starting at 3 this is character 2. An empty text has no character to ask,
    // hence the test of the count.
    return text.Count() == 0 ? 0 : text.Characters()[std::max(text.SelectionStart() - 1, 0)]->tracking;
}

} // namespace

// --- The mouse

void TextEditState::TextMouseDown(const IntPoint& point, uint16_t modifiers)
{
    if (!window.owner->fontList)
        return ErrorAlert(kErrorNoFonts);
    // A click outside the frame only finishes the text; it takes another click to open or create
    // one.
    if (textArt) {
        if (GetMapping().PageRectToDevice(GetEditFrame()).Contains(point))
            TrackSelection(point, modifiers);
        else
            CommitTextEdit();
        return;
    }

    BaseObject* hit = nullptr;
    const Point2D click = window.DeviceToPage(point);
    ArtText* const text = window.HitArt(click, hit) ? TextOfHit(hit) : nullptr;
    if (!text || text->IsLocked()) {
        OpenNewText(click);
    } else if (OpenText(*text)) {
        // Counted here as well, so that the next click, which goes to TrackSelection, can be the
        // second of a double click.
        CountClicks(window, point);
        SelectText(IndexAt(point), IndexAt(point));
    }
}

int32_t TextEditState::IndexAt(const IntPoint& point) const
{
    Matrix4 toText = textArt->textMatrix;
    toText.Invert();
    return TextLayout(*textArt).TextIndexAtPoint(TransformPoint2(window.DeviceToPage(point), toText));
}

void TextEditState::TrackSelection(const IntPoint& point, uint16_t modifiers)
{
    CountClicks(window, point);
    const TextBuffer& text = textArt->buffer;
    int32_t origin = IndexAt(point);
    // The end further from the click stays. With 3 to 5 selected, a click at 7 gives 3 to 7, and
    // one at 2 gives 2 to 5.
    if (modifiers & kShiftKey)
        origin = text.SelectionStart() < origin ? text.SelectionStart() : text.SelectionEnd();

    MouseTracker mouse(*window.viewPort, point.x, point.y);
    // Runs at least once, so a click without any movement still places the caret.
    do {
        IntPoint now;
        mouse.GetPoint(now);
        int32_t start = std::min(origin, IndexAt(now)), end = std::max(origin, IndexAt(now)), unused = 0;
        if (window.clickCount == kClicksForWord) {
            // A copy goes in, because the same variable receives the result. The start grows back
            // to the beginning of its word and the end forward to the end of its own.
            text.FindWordAt(int32_t{start}, start, unused);
            text.FindWordAt(int32_t{end}, unused, end);
        }
        const bool takesAll = window.clickCount >= kClicksForAll;
        SelectText(takesAll ? 0 : start, takesAll ? text.Count() : end);
        // Paints at once, as this loop keeps control until the button is released.
        UpdateWindow(window.viewHandle);
    } while (mouse.Poll());
}

void TextEditState::SelectText(int32_t start, int32_t end)
{
    // What is typed at a newly chosen place is to be undone by itself.
    newTypingCommand = true;
    textArt->buffer.SetAnchor(-1);
    textArt->buffer.SetSelection(start, end);
    ShowTracking();
    RestartCaret();
}

// --- Keys

void TextEditState::TextKeyDown(uint8_t key, uint16_t modifiers)
{
    // Any key uses up the waiting lead byte, so a control key after it drops the half character.
    // The second byte is tested before IsDBCSLeadByte, since its value may also be that of a lead
    // byte.
    const char character[] = {static_cast<char>(std::exchange(leadByte, 0)), static_cast<char>(key)};
    if (key == kBackspaceKey || key == kDeleteKey)
        Delete(key);
    else if (character[0] && key >= ' ')
        Insert({character, 2});
    else if (IsDBCSLeadByte(key))
        leadByte = key;
    else if (key >= ' ')
        Insert({character + 1, 1});
    else if (key == kReturnKey || key == kEnterKey)
        CommitTextEdit();
    else
        MoveCaret(key, modifiers);
}

// The selection, or the character on that side of the caret, if there is one.
void TextEditState::Delete(uint8_t key)
{
    const TextBuffer& text = textArt->buffer;
    const bool isForward = key == kDeleteKey;
    // Tested before BeginTyping, so that a key with nothing to delete leaves no empty step. With
    // five characters and the caret at 5, forward deletion stops here; a selection passes either
    // way.
    if ((isForward ? text.SelectionStart() < text.Count() : text.SelectionEnd() > 0) && BeginTyping())
        Change(isForward ? &TextBuffer::DeleteSelection : &TextBuffer::Backspace);
}

// Arrows across the direction of the text lead to its ends.
void TextEditState::MoveCaret(uint8_t key, uint16_t modifiers)
{
    TextBuffer& text = textArt->buffer;
    // These tests need the arrow codes to adjoin, with left and right before up and down.
    const bool isArrow = key >= kLeftArrowKey && key <= kDownArrowKey;
    const bool isBack = key == kLeftArrowKey || key == kUpArrowKey || key == kHomeKey;
    if (isArrow && (modifiers & kAltKey))
        ApplyStyle(text.SelectionStart(), text.SelectionEnd(), isBack ? -kTrackingStep : kTrackingStep, true);
    else if (isArrow && (key <= kRightArrowKey) == text.IsHorizontal())
        isBack ? text.MoveCaretLeft(modifiers) : text.MoveCaretRight(modifiers);
    else if (isArrow || key == kHomeKey || key == kEndKey)
        isBack ? text.MoveToStart(modifiers) : text.MoveToEnd(modifiers);
    ShowTracking();
    RestartCaret();
}

// In place of the selection, as much as there is room for.
void TextEditState::Insert(std::string_view bytes)
{
    std::vector<uint16_t> codes = KeepFirstLine(bytes);
    const TextBuffer& buffer = textArt->buffer;
    // The selection makes room, as it will be replaced: 97 characters with 3 selected leave room
    // for 5. An opened text may be longer than the limit, which would make this negative.
    const int32_t room = std::max(kLongestText - buffer.Count() + buffer.SelectionEnd() - buffer.SelectionStart(), 0);
    if (std::ssize(codes) > room) {
        MessageBeep0();
        codes.resize(room);
    }
    // Nothing to insert means no step, and the selection stays.
    if (codes.empty() || !BeginTyping())
        return;
    bool isComplete = true;
    Change([&](TextBuffer& text) {
        // Read before the first insertion moves the caret, so that all new characters get the same
        // tracking.
        const float tracking = TrackingAtCaret(text);
        for (const uint16_t code : codes) {
            TextChar* const character = text.InsertChar(code);
            if (!(isComplete = character))
                return;
            character->tracking = tracking;
        }
    });
    // The alert waits until Change has finished, with the layout renewed and the handlers told.
    // Characters inserted before the failure remain.
    if (!isComplete)
        window.owner->NoMemoryAlert();
}

// --- The clipboard

bool TextEditState::CopyText()
{
    const char* const selected = textArt->buffer.GetText(true);
    OwnedBlock block = selected ? NewSharedBlock(std::strlen(selected) + 1) : nullptr;
    if (!block) {
        window.owner->NoMemoryAlert();
        return false;
    }
    std::memcpy(LockedBlock(block.get()).bytes.data(), selected, std::strlen(selected));
    // Emptied only now that the block exists, so a failure leaves the old contents. The clipboard
    // then takes over the block.
    window.owner->clipboard->FreeAll();
    window.owner->clipboard->SetData(kStoreText, block.release());
    return true;
}

void TextEditState::CutText()
{
    // Text that could not be copied is not deleted.
    if (CopyText())
        ClearText();
}

void TextEditState::ClearText()
{
    newTypingCommand = true;
    if (BeginTyping())
        Change(&TextBuffer::DeleteSelection);
}

void TextEditState::PasteText(std::string_view bytes)
{
    // Pasting into an open text is its own step. OpenNewText lowers the flag again, so a text made
    // for the paste is one step with its contents.
    newTypingCommand = true;
    if (!window.owner->fontList)
        ErrorAlert(kErrorNoFonts);
    else if (textArt || OpenNewText(window.DeviceToPage(window.CenterPoint())))
        Insert(bytes);
}
