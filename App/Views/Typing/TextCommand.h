#pragma once

#include "App/Art/Text/ArtText.h"
#include "App/Commands/NamedCommand.h"
#include "App/Commands/Structure/TreeEdit.h"

#include <vector>

class TextEditState;

// The steps of editing a text: it is made or opened, changed, and finished. Undoing them opens and closes it again, so
// each finds the same text open as when it was done.
class TextCommand : public NamedCommand {
public:
    enum Kind : int16_t { kCreate = kUndoFirstTextEdit, kOpen, kFont, kTracking, kFinish, kType };

protected:
    TextCommand(Kind kind, TextEditState& state) : NamedCommand(static_cast<CommandName>(kind), kCmdEdits), state(state)
    {
    }

    TextEditState& state;
};

// An empty text in the current font and paint, on top of the artwork.
class CreateTextCommand final : public TextCommand {
public:
    CreateTextCommand(TextEditState& state, const Point2D& origin) : TextCommand(kCreate, state), origin(origin) {}
    int Do() override;
    int Undo() override;
    int Redo() override;

private:
    const Point2D origin;
    ArtText* text = nullptr;
    ArtEdit edit;
};

class OpenTextCommand final : public TextCommand {
public:
    OpenTextCommand(TextEditState& state, ArtText& text) : TextCommand(kOpen, state), text(text) {}
    int Do() override;
    int Undo() override;

private:
    ArtText& text;
};

// Keeps the text as it is before a run of typing; the typing itself is no command.
class TypingCommand final : public TextCommand {
public:
    explicit TypingCommand(TextEditState& state) : TextCommand(kType, state) {}
    int Do() override;
    int Undo() override;
    int Redo() override { return Undo(); }

private:
    TextBuffer other; // what the text is not at present
};

// Keeps the font as it is before a run of changes, likewise.
class FontCommand final : public TextCommand {
public:
    explicit FontCommand(TextEditState& state) : TextCommand(kFont, state) {}
    int Do() override;
    int Undo() override;
    int Redo() override { return Undo(); }

private:
    TextFont other;
};

// Sets the tracking of a range, or adds to it. An absolute change is undone to what the first character had.
class TrackingCommand final : public TextCommand {
public:
    struct Range {
        bool operator==(const Range&) const = default;

        int32_t start, end;
        bool relative;
    };

    TrackingCommand(TextEditState& state, const Range& range, float value)
        : TextCommand(kTracking, state),
          range(range),
          value(value)
    {
    }
    int Do() override;
    int Undo() override;
    int Redo() override { return Undo(); }
    void UpdateTrackingChange(float amount); // a further one, as part of this step

    const Range range;

private:
    const float value;
    std::vector<float> other; // for each character, what it has not got at present
};

// Gives the open text its outlines and closes it. One that shows nothing is removed.
class FinishTextCommand final : public TextCommand {
public:
    FinishTextCommand(TextEditState& state, ArtText& text) : TextCommand(kFinish, state), text(text) {}
    int Do() override;
    int Undo() override;
    int Redo() override;

private:
    void ExchangeOutlines();

    ArtText& text;
    std::unique_ptr<ArtList> other; // the outlines that it has not got at present
    ArtEdit removal;
};
