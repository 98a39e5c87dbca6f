/*
 * Writes a text object in one of two forms, as the mode of the output decides. The usual form is a
 * block from "To" to "TO" with matrix, font and render mode, and its characters are split into
 * runs wherever the tracking or the byte count changes. The native form gives all characters as
 * one string and lists the tracking afterwards by index. Both forms encode characters and matrices
 * through the same helpers, so a change there reaches both.
 */
#include "App/Art/Text/TextBuffer.h"
#include "App/Art/Text/TextFont.h"
#include "App/Geometry/Matrix4.h"
#include "App/IO/Export/PostScriptString.h"
#include "App/IO/Export/PsOutput.h"
#include "App/IO/Import/TextScanner.h"
#include "App/IO/TextRenderMode.h"

#include <sstream>

namespace {

constexpr uint16_t kFirstOctalCode = 0x80;

bool IsDoubleByte(const TextChar& character)
{
    return character.code > UINT8_MAX;
}

void WriteCharacter(TextOutput& output, const TextChar& character)
{
    // The high byte goes first. The second test looks at the whole code, so both bytes of 0x8341
    // become octal, even 0x41, which as a code of its own goes through WriteStringByte.
    if (IsDoubleByte(character))
        WriteOctalByte(output, character.code >> 8);
    if (character.code >= kFirstOctalCode)
        WriteOctalByte(output, static_cast<uint8_t>(character.code));
    else
        WriteStringByte(output, static_cast<uint8_t>(character.code));
}

// Fonts may be called "1942" or "#44", which alone would be a number and a comment.
bool IsNameToken(const std::string& name)
{
    std::istringstream stream(name);
    TextScanner scanner(stream);
    // The token must equal the whole name: one that the scanner ends early comes back shorter and
    // is refused, and the caller then puts "/" before the name.
    return scanner.NextToken() == kTokenName && scanner.Token() == name;
}

} // namespace

std::string PsOutput::FontNameOf(const TextFont& font)
{
    return font.GetNameInFiles() ? font.GetNameInFiles() : "";
}

void PsOutput::WriteText(const TextBuffer& text, const TextFont& font, const Matrix4& matrix, bool stroked, bool filled,
                         const char* name)
{
    if (mode == kWriteNative)
        return WriteNativeText(text, font, matrix, name);
    WriteLine("0 To");
    WriteTextMatrix(matrix, origin);
    WriteLine("0 Tp");
    WriteLine(text.IsHorizontal() ? "0 Tv\nTP\n1 TV" : "1 Tv\nTP\n0 TV");
    (Text() << "/_" << FontNameOf(font) << ' ' << int32_t{font.GetSize()} << " Tf").EndLine();
    (Text() << int32_t{RenderModeOf(stroked, filled)} << " Tr").EndLine();
    WriteTextRuns(text);
    WriteLine("(\\r) TX");
    WriteLine("TO");
}

void PsOutput::WriteTextMatrix(const Matrix4& matrix, const Point2D& offset)
{
    const float* const m = matrix.m;
    // Only the plane part of the matrix is written, four factors and then the place. The offset
    // moves the place alone and leaves the factors as they are.
    for (const float factor : {m[0], m[1], m[4], m[5]})
        Text().WriteFactor(factor) << ' ';
    for (const float place : {m[12] + offset.x, m[13] + offset.y})
        Text() << place << ' ';
}

// The characters of a run have one tracking and one number of bytes.
void PsOutput::WriteTextRuns(const TextBuffer& text)
{
    TextOutput output = Text();
    const TextChar* previous = nullptr;
    for (const TextChar* character : text.Characters()) {
        // Before the first character the tracking counts as 0, so text without any gets no "Tt".
        // Trackings of 0, 0 and 20 for "abc" give "(ab) Tx", "20 Tt", "(c) Tx": the open string
        // has to be closed before the new tracking is set.
        const bool isTrackedAnew = character->tracking != (previous ? previous->tracking : 0);
        const bool startsRun = !previous || isTrackedAnew || IsDoubleByte(*character) != IsDoubleByte(*previous);
        if (startsRun && previous)
            WriteLine(") Tx");
        if (isTrackedAnew)
            (output << character->tracking << " Tt").EndLine();
        if (startsRun)
            output << '(';
        WriteCharacter(output, *character);
        previous = character;
    }
    // Some character was written, so a string is still open. Empty text opens none and must not
    // close one.
    if (previous)
        WriteLine(") Tx");
}

void PsOutput::WriteNativeText(const TextBuffer& text, const TextFont& font, const Matrix4& matrix, const char* name)
{
    TextOutput output = Text();
    const std::string fontName = FontNameOf(font);
    output << (IsNameToken(fontName) ? "" : "/") << fontName;
    (output << ' ' << int32_t{font.GetSize()} << " fontAttr").EndLine();
    // No origin is added here, unlike in the usual form: the native form keeps the place that the
    // matrix has.
    WriteTextMatrix(matrix, {});
    WriteLine(text.IsHorizontal() ? "1 textMatrix" : "0 textMatrix");
    output << '(';
    for (const TextChar* character : text.Characters())
        WriteCharacter(output, *character);
    WriteLine(") textString");
    // The index counts characters from 0, not bytes, so a two-byte character moves it by one.
    for (int32_t index = 0; index < text.Count(); ++index)
        if (const float tracking = text.Characters()[index]->tracking; tracking != 0)
            (output << index << ' ' << tracking << " kernPair").EndLine();
    WriteArtName(name);
    WriteLine("textOutline");
}
