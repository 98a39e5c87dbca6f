/*
 * Keeps at most one text of a window open for typing and records what happens to it as commands.
 * Opening and finishing run commands through Run, and SetOpenText then switches the state, the
 * palette and the caret over to the text or away from it. Edits first make sure that the history
 * holds a fitting command, by BeginTyping or a like test, and then go through Change, which
 * redraws and notifies. The flag newTypingCommand decides whether an edit joins the last step or
 * starts another.
 */
#include "App/Views/Typing/TextEditState.h"

#include "App/Art/Text/TextToOutlines.h"
#include "App/Commands/CommandProcessor.h"
#include "App/Dialog/Artwork/TextPalette.h"
#include "App/PlugIn/Views/ViewHandlerSet.h"
#include "App/Scene/ViewModes.h"
#include "App/Views/Artwork/ObjectWindow.h"
#include "App/Views/Typing/TextCommand.h"

// False when the command could not be made as well as when DoCommand gives anything but 0, so
// callers need only one test for both.
template<class Kind, class... Arguments>
static bool Run(TextEditState& state, Arguments&&... arguments)
{
    Command* const command = state.window.NewCommand<Kind>(state, std::forward<Arguments>(arguments)...);
    return command && state.window.DoCommand(command) == 0;
}

TextEditState::TextEditState(ObjectWindow& window) : window(window)
{
}

// Copies of its texts may live on in the document.
TextEditState::~TextEditState()
{
    for (ArtText* const text : attachedTexts)
        text->AttachWindow(nullptr);
}

// --- As the window of texts

void TextEditState::Attach(Art& art)
{
    // A text that already has a window leaves that one first, even if it is this one. Attaching
    // the open text again therefore also clears textArt, through RemoveText.
    const auto attach = [this](Art& found) {
        auto& text = static_cast<ArtText&>(found);
        if (text.editWindow)
            text.editWindow->RemoveText(text);
        text.AttachWindow(this);
        return 1; // its outlines hold no further text
    };
    art.ForEachOfType(attach, kTypeArtText);
}

void TextEditState::RemoveText(ArtText& text)
{
    attachedTexts.RemoveAll(&text);
    if (textArt == &text)
        textArt = nullptr;
}

ViewMapping& TextEditState::GetMapping()
{
    return *window.viewMapping;
}

// --- Opening and closing

bool TextEditState::OpenNewText(const Point2D& origin)
{
    window.DoCommand(window.NewDeselectCommand());
    const bool isOpen = Run<CreateTextCommand>(*this, origin);
    // SetOpenText raises this flag. Lowered again here, it lets BeginTyping find the create
    // command and add no typing command for the first letters.
    newTypingCommand = false;
    return isOpen;
}

bool TextEditState::OpenText(ArtText& text)
{
    window.DoCommand(window.NewDeselectCommand());
    Attach(text);
    return text.editWindow == this && Run<OpenTextCommand>(*this, text);
}

bool TextEditState::CommitTextEdit()
{
    const BusyCursorGuard busy;
    // With nothing open there is nothing to finish, which counts as success.
    return !textArt || Run<FinishTextCommand>(*this, *textArt);
}

// The bounds and the selection of a text come from here while it is open, and from its outlines otherwise.
void TextEditState::SetOpenText(ArtText* text)
{
    // Taken before textArt is overwritten, since on closing it is the text open until now whose
    // bounds must be dropped.
    ArtText* const affected = text ? text : textArt;
    textArt = text;
    newTypingCommand = true;
    // Half of a two-byte character typed into the last text must not join the first key of the
    // next.
    leadByte = 0;
    window.artwork->Select(0, 0);
    window.FlushView();
    if (affected)
        affected->DropBounds();
    if (!text)
        return TellTextPlace();
    text->Select(1, 0);
    text->ChildSelectionChanged(kModeSelectObject, nullptr);
    UseReadableFont(text->textFont, text->buffer);
    // Read after UseReadableFont has dealt with the text's font. The next new text starts with
    // this font too.
    font = text->textFont;
    TextPalette::ShowText(font);
    TextPalette::SetDirectionItem(text->buffer.IsHorizontal());
    ShowTracking();
    RestartCaret();
}

// --- Changes

void TextEditState::Change(const std::function<void(TextBuffer&)>& change)
{
    // This command is not run; it only carries the flag and the stamps from before and after the
    // change to the view handlers.
    Command notice;
    notice.SetFlags(kCmdObjectsChanged);
    CommandProcessor& processor = *window.commandProcessor;
    processor.SetCommandState(notice, CommandProcessor::kStampCurrent, CommandProcessor::kLeaveStamp);
    // Marks the old frame for drawing, while RestartCaret below marks the new one. Without this, a
    // text that gets shorter would leave its last letters on the screen.
    Redraw();
    change(textArt->buffer);
    textArt->buffer.InvalidateLayout();
    textArt->DropBounds();
    processor.SetCommandState(notice, CommandProcessor::kLeaveStamp, CommandProcessor::kStampCurrent);
    window.viewHandlers->Notify(notice);
    ShowTracking();
    RestartCaret();
}

void TextEditState::ShowTracking() const
{
    float tracking = 0;
    int32_t count = 0;
    const bool isMixed = textArt->buffer.GetSelectionTracking(tracking, count);
    TextPalette::SetSpacingField(tracking, count, isMixed);
}

// What is typed into a new text goes with the step that has made it.
bool TextEditState::BeginTyping()
{
    const CommandProcessor& history = *window.commandProcessor;
    const bool goesOn = history.FindLastWithId(TextCommand::kType) || history.FindLastWithId(TextCommand::kCreate);
    // The flag is lowered only once a command has run, so after a failure the next attempt still
    // starts its own step.
    if ((newTypingCommand || !goesOn) && !Run<TypingCommand>(*this))
        return false;
    newTypingCommand = false;
    return true;
}

bool TextEditState::ApplyFont(const TextFont& newFont, bool showInPalette, bool record)
{
    const bool changesArtwork = textArt; // otherwise it is for the next text
    // Must come before any change, so that a failure leaves both fonts as they were. A font
    // command that is already last is carried on.
    if (record && changesArtwork && !window.commandProcessor->FindLastWithId(TextCommand::kFont) &&
        !Run<FontCommand>(*this))
        return false;
    font = newFont;
    if (textArt)
        Change([this](TextBuffer&) { textArt->SetFont(font); });
    if (showInPalette)
        TextPalette::ShowText(font);
    return true;
}

bool TextEditState::ApplyStyle(int32_t start, int32_t end, float value, bool relative, bool record)
{
    if (!textArt || !record)
        return true;
    const TrackingCommand::Range range = {start, end, relative};
    auto* const last = static_cast<TrackingCommand*>(window.commandProcessor->FindLastWithId(TextCommand::kTracking));
    // The same range again updates the last command instead of adding one. Two Alt-arrow presses
    // on characters 2 to 5 run one command with 20 and then pass another 20 to it. As `relative`
    // is part of the range, set values and steps are not mixed.
    if (!last || last->range != range)
        return Run<TrackingCommand>(*this, range, value);
    last->UpdateTrackingChange(value);
    return true;
}

bool TextEditState::ApplyDirection(bool horizontal)
{
    if (!textArt || textArt->buffer.IsHorizontal() == horizontal)
        return true;
    newTypingCommand = true;
    if (!BeginTyping())
        return false;
    Change([horizontal](TextBuffer& text) { text.SetHorizontal(horizontal); });
    return true;
}
