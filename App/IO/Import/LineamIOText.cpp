#include "App/Art/Text/FontList.h"
#include "App/Art/Text/TextToOutlines.h"
#include "App/Art/UserInterface.h"
#include "App/IO/Import/LineamIO.h"
#include "App/IO/Import/ReadingWarnings.h"
#include "Resources/StringIds.h"

// --- One text for each line

bool LineamIO::ReadLineTextOperator(int token)
{
    if (token == kLMLineFont) {
        operands.Drop(2); // its kerning and alignment
        lineLeading = operands.Pop();
        // The font comes before the size, because the size is stored in the current font and a new
        // font would replace it.
        UseNamedFont();
        SetFontSize(operands.Pop());
    } else if (token == kLMLineMatrix)
        lineMatrix = operands.TakeBracketedMatrix();
    else if (token != kLMLineText)
        return false;
    else if (OpenText()) {
        InsertTextRun(0);
        RegisterAttribute(kArtFilled);
        FinishText(lineMatrix);
        // The matrix moves on by the leading, so that the next line falls below this one without a
        // matrix of its own.
        lineMatrix.Translate(0, -lineLeading, 0);
    }
    return true;
}

// --- The texts of documents

bool LineamIO::ReadNativeTextOperator(int token)
{
    if (token == kLMNativeFont) {
        // The comparison adds 1 to the pointer when the name begins with a slash, which skips it.
        currentFont = FontOrDefault(lastName.c_str() + lastName.starts_with('/'));
        SetFontSize(operands.Pop());
        // The font operator is what begins a text. A second one in the same text changes the font
        // of the whole, since FinishText sets only one.
        if (!openText)
            OpenText();
    } else if (!openText)
        return false;
    else if (token == kLMNativeTextMatrix) {
        openText->buffer.SetHorizontal(operands.Pop() != 0);
        lineMatrix = operands.PopMatrix();
    } else if (token == kLMNativeString) {
        // A string replaces what the text held, and the tracking of its characters goes too, so
        // tracking has to follow the string.
        openText->buffer.SelectAll();
        openText->buffer.DeleteSelection();
        InsertTextRun(0);
    } else if (token == kLMNativeTracking) {
        const float tracking = operands.Pop();
        // The tracking is for a single character. An index outside the text is ignored, but its
        // number has been taken off.
        if (const int32_t index = operands.PopInt(); index >= 0 && index < openText->buffer.Count())
            SetTracking(index, index + 1, tracking);
    } else if (token == kLMNativeEndText)
        FinishText(lineMatrix);
    else
        return false;
    return true;
}

// --- Building

// Without memory the reading ends.
bool LineamIO::OpenText()
{
    // A text that was left unfinished is dropped.
    openText.reset(new ArtText);
    GiveState(openText.get());
    if (NoteMemory(openText != nullptr))
        return true;
    userInterface->ErrorAlert(kErrorNoMemoryForText);
    isDone = true;
    return false;
}

// Half-width katakana are characters of one byte among those of two.
static bool IsJapaneseLeadByte(uint16_t byte)
{
    constexpr uint16_t kFirstKana = 0xA0;
    constexpr uint16_t kLastKana = 0xDF;
    // Of the bytes above 127, 0x80 to 0x9F and 0xE0 to 0xFF lead a pair: 0x83 does, while 0xB1
    // stands alone.
    return byte > INT8_MAX && (byte < kFirstKana || byte > kLastKana);
}

// The font says which characters have two bytes, not the system that the file is read on.
static int InsertBytes(TextBuffer& text, const std::string& bytes, const TextFont& font)
{
    const bool isJapanese = font.IsJapanese();
    for (std::size_t i = 0; i < bytes.size(); ++i) {
        // A plain char may be signed, and 0x83 would then widen to 0xFF83.
        uint16_t code = static_cast<uint8_t>(bytes[i]);
        if (isJapanese && IsJapaneseLeadByte(code) && i + 1 < bytes.size())
            code = static_cast<uint16_t>(code << 8 | static_cast<uint8_t>(bytes[++i]));
        if (!text.InsertChar(code))
            return 1;
    }
    return 0;
}

// Of the last string. A long one serves once, so that a few bytes can't ask for it again and again.
void LineamIO::InsertTextRun(float tracking)
{
    // Copied before the string is cut, so this run still has all of it.
    std::string bytes = lastString;
    lastString.resize(std::min(lastString.size(), Scanner::kLongestToken));
    std::erase_if(bytes, [](char byte) { return IsLineEnd(byte) || byte == '\0'; });

    TextBuffer& text = openText->buffer;
    const int32_t start = text.Count();
    // An empty selection at the end makes the characters join what is there, and start marks where
    // the new ones begin.
    text.SetSelection(start, start);
    NoteMemory(!InsertBytes(text, bytes, CurrentFont()));
    // The range comes from the buffer and not from the bytes, two of which may make one character.
    if (text.Count() > start)
        SetTracking(start, text.Count(), tracking);
}

void LineamIO::SetTracking(int32_t from, int32_t to, float tracking)
{
    openText->buffer.SetSelection(from, to);
    openText->buffer.SetSelectionTracking(tracking);
}

void LineamIO::FinishText(const Matrix4& matrix)
{
    std::unique_ptr<ArtText> text = std::move(openText);
    if (!text || text->buffer.Count() == 0)
        return;
    text->SetFont(CurrentFont());
    const std::unique_ptr<ArtList> outlines(TextToOutlines(text->textFont, (*table)[attributeIndex], text->buffer));
    if (text->textFont.IsStandIn() && !CurrentFont().IsStandIn())
        ReportMissingFont(CurrentFont().GetNameInFiles(), text->textFont); // its file has gone or is damaged
    const uint32_t state = text->flags & kArtLockedOrHidden; // which the outlines, as its parts, know nothing of
    if (!NoteMemory(outlines && !text->MoveAllFrom(*outlines)))
        return;
    // Having no outlines is not enough to drop a text; IsEmptyText has to agree.
    if (text->children.IsEmpty() && IsEmptyText(text->textFont, text->buffer))
        return;
    text->SetFlags(state);
    GiveDefaultName(*text, kNameOfText);
    text->SetAttrIndex(table, attributeIndex, false);
    // The outlines are already inside the text, so they are moved together with it.
    text->Transform(matrix, false);
    if (nesting.compounds > 0)
        nesting.compoundPaint |= text->flags & kArtPainted;
    Place(std::move(text));
}

// --- Fonts

static TextFont DefaultFont()
{
    TextFont font;
    if (programFonts)
        programFonts->ChooseStartFont(font);
    return font;
}

TextFont& LineamIO::CurrentFont()
{
    // The default is chosen at the first use. Callers get a reference, and what they change stays
    // for later texts.
    if (!currentFont)
        currentFont = DefaultFont();
    return *currentFont;
}

void LineamIO::SetFontSize(float size)
{
    // A size of 40000 becomes 32767 and a negative one 0, so the cast can't overflow.
    CurrentFont().SetSize(static_cast<int16_t>(std::clamp<int32_t>(SaturatingInt(size), 0, INT16_MAX)));
}

// That of the last name, which need not have been described. For one that is missing, what was described last.
void LineamIO::UseNamedFont()
{
    if (const auto found = describedFonts.find(LastNameWithoutSlash()); found != describedFonts.end()) {
        currentFont = found->second;
        return;
    }
    const char* const name = BaseFontName(LastNameWithoutSlash());
    // When the font is found, it is written straight into the current one.
    if (FindProgramFont(name, CurrentFont()))
        return;
    if (lastDescribedFont)
        currentFont = *lastDescribedFont;
    // An empty name gives no warning, and the font that is current by now is used as it is.
    if (*name) {
        ReportMissingFont(name, CurrentFont());
        CurrentFont().StandInFor(name);
    }
}

bool LineamIO::FindProgramFont(const char* name, TextFont& font)
{
    // Without a font list the answer is false and the font is left untouched.
    return programFonts && programFonts->FindByName(name, font, kNamesOfFont);
}

TextFont LineamIO::FontOrDefault(const char* name)
{
    if (TextFont font; FindProgramFont(name, font))
        return font;
    // Starts again from the default, so nothing from the failed search gets in. The current font
    // is not changed.
    TextFont font = DefaultFont();
    ReportMissingFont(name, font);
    font.StandInFor(name);
    return font;
}
