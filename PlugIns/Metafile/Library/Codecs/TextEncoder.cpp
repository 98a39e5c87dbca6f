/*
 * Turns the fields of metafile objects into 3DMF text. The calls append words to one buffer, and
 * nothing reaches the caller's stream until Flush hands over the whole of it. Object starts and
 * ends move the depth that newlines indent by. Labels are checked for characters that would end or
 * split them, and each label given to WriteLabel must be new to the file. The label by which the
 * header refers to the table of contents is remembered, so WriteTOCReference has to come before
 * MetafileWriteTocPreamble if the table is to carry it.
 */
#include "PlugIns/Metafile/Library/Codecs/LabelIndex.h"
#include "PlugIns/Metafile/Library/Codecs/MetafileCodec.h"
#include "PlugIns/Metafile/Library/Codecs/TextForm.h"
#include "PlugIns/Metafile/Library/Types/MetafileTypeTable.h"

#include <charconv>

namespace {

// Significant digits, not decimals: a third prints as 0.3333333, and 0.1f as 0.1.
constexpr int kFloatDigits = 7;
// Objects nested deeper than this are still written, but their lines move no further to the right.
constexpr std::size_t kDeepestIndent = 127;
constexpr std::size_t kRawBytesInLine = 16;

// A linear search; a value without a row throws kMetafileNotInTable instead of being printed as a
// number.
std::string_view NameOf(MetafileEnumTable table, uint32_t value)
{
    const auto row = std::ranges::find(table, value, &MetafileEnumRow::value);
    MetafileRequire(row != table.end(), kMetafileNotInTable);
    return row->name;
}

// A label is followed directly by its mark, so a blank, a bracket, a colon or another mark within
// it would end it early. The end-of-text character is refused too, as are the empty word and words
// of 1023 characters or more.
bool CanBeLabel(std::string_view word)
{
    return !word.empty() && word.size() < kMetafileLongestWord && std::ranges::all_of(word, IsInMetafileWord) &&
           word.find_first_of(")>#\"\xFF") == std::string_view::npos;
}

// Every value but a string is followed by a blank.
class TextEncoder final : public MetafileEncoder {
public:
    explicit TextEncoder(CallerStream& stream) : stream(stream) {}

    void WriteUns(uint32_t value, MetafileWidth width) override;
    void WriteInt32(int32_t value) override { PrintNumber(value); }
    void WriteFloat32(float value) override { PrintNumber(value, std::chars_format::general, kFloatDigits); }
    void WriteEnum(MetafileEnumTable table, uint32_t value) override { MetafilePrint(NameOf(table, value)); }
    void WriteFlags(MetafileEnumTable table, uint32_t value) override;
    void WriteString(std::string_view text) override;
    void WriteRawData(std::string_view bytes) override;
    void WriteVerbatim(std::string_view bytes) override { pending += bytes; }
    void WriteType(MetafileType type) override;
    void WriteReference(const MetafileLocation& location) override { PrintLabel(location.label, ">"); }

    void WriteObjectStart(MetafileType type) override;
    void WriteObjectEnd() override;
    MetafileLocation WriteLabel(const MetafileLabel& label) override;
    void Flush() override;

    void WriteTOCReference(const std::optional<MetafileLocation>& location) override;
    void MetafileWriteTocPreamble() override;

    void MetafileNewline() override { pending.append("\n").append(std::min(depth, kDeepestIndent), '\t'); }
    void WriteComment(std::string_view words) override;
    void WriteNumberedComment(uint64_t number) override;

private:
    // The blank keeps this word apart from whatever is appended next.
    void MetafilePrint(std::string_view word) { pending.append(word) += ' '; }
    void PrintLabel(std::string_view label, std::string_view mark);
    void PrintNumber(auto value, auto... format)
    {
        // Room enough for the 20 digits of the largest uint64_t and for a float of seven digits
        // with sign and exponent.
        char digits[32];
        MetafilePrint({digits, std::to_chars(digits, std::end(digits), value, format...).ptr});
    }

    CallerStream& stream;
    // Text not yet handed to the stream.
    std::string pending;
    // Objects open at the moment, one tab for each.
    std::size_t depth = 0;
    LabelIndex labels;
    // Empty until WriteTOCReference has run.
    std::string tocLabel;
};

// --- Values

void TextEncoder::WriteUns(uint32_t value, MetafileWidth width)
{
    // Keeps the low bytes that the width has room for, so text holds the number that a binary
    // field of that width would: 0x12345 as kMetafileUns16 is shifted to a mask of 0xFFFF and
    // prints 9029.
    PrintNumber(value & UINT32_MAX >> 8 * (kMetafileUns32 - width));
}

void TextEncoder::WriteFlags(MetafileEnumTable table, uint32_t value)
{
    // value & -value isolates the lowest set bit, and value &= value - 1 clears it: 5 gives the
    // name of 1, a bar, then the name of 4. Zero passes through here once as well, so its table
    // needs a row for 0.
    WriteEnum(table, value & -value);
    while (value &= value - 1) {
        MetafilePrint("|");
        WriteEnum(table, value & -value);
    }
}

void TextEncoder::WriteString(std::string_view text)
{
    pending += '"';
    for (const char c : text) {
        // The two escape strings run in parallel: a tab is at place 2 of the controls, so a
        // backslash and the letter at place 2, t, are written. Quotes and backslashes keep their
        // own character behind the backslash.
        const std::size_t control = kMetafileEscapedControls.find(c);
        if (control != std::string_view::npos || c == '"' || c == '\'' || c == '\\')
            pending += '\\';
        pending += control == std::string_view::npos ? c : kMetafileEscapeLetters[control];
    }
    pending += '"';
}

void TextEncoder::WriteRawData(std::string_view bytes)
{
    constexpr std::string_view kDigits = "0123456789ABCDEF";
    MetafileNewline();
    // Twenty bytes make two lines, one of 32 digits and one of 8. Empty data leave just the
    // newline above.
    for (std::size_t line = 0; line < bytes.size(); line += kRawBytesInLine) {
        pending += "0x";
        // Taken as uint8_t because a plain char may be negative, which would index outside the
        // digits.
        for (const uint8_t byte : bytes.substr(line, kRawBytesInLine))
            pending += {kDigits[byte / kDigits.size()], kDigits[byte % kDigits.size()]};
        MetafileNewline();
    }
}

// --- Objects

void TextEncoder::WriteType(MetafileType type)
{
    // A type without an entry in the table goes out as its signed code, so custom types show
    // negative numbers.
    if (const MetafileTypeEntry* const entry = MetafileFindTypeByCode(type))
        MetafilePrint(entry->name);
    else
        WriteInt32(static_cast<int32_t>(type));
}

void TextEncoder::WriteObjectStart(MetafileType type)
{
    WriteType(type);
    MetafilePrint("(");
    ++depth;
}

void TextEncoder::WriteObjectEnd()
{
    // The bracket itself stays on the current line; the lower depth shows from the next newline
    // on.
    --depth;
    MetafilePrint(")");
}

void TextEncoder::Flush()
{
    stream.Write(pending);
    // Reached only when Write has returned, so a throwing stream leaves the text in the buffer.
    pending.clear();
}

// --- Labels

void TextEncoder::PrintLabel(std::string_view label, std::string_view mark)
{
    MetafileRequire(CanBeLabel(label), kMetafileUnprintable);
    // Appended without a blank, so that the mark touches the label, as in box: or box>.
    pending += label;
    MetafilePrint(mark);
}

MetafileLocation TextEncoder::WriteLabel(const MetafileLabel& label)
{
    // An object without a name gets one from its id: 7 becomes MF3DLabel_7. A caller's own name
    // may read the same, which is why the finished word, not the name, goes into the index.
    const std::string word = label.name.empty() ? "MF3DLabel_" + std::to_string(label.id) : label.name;
    MetafileRequire(labels.Add({label.id, word}), kMetafileSameLabelText);
    PrintLabel(word, ":");
    MetafileNewline();
    // References to the object print this word again; the position has no meaning in text.
    return {MetafileEncodingText, 0, word};
}

void TextEncoder::WriteTOCReference(const std::optional<MetafileLocation>& location)
{
    // Without a location the header points to nextTOC, the same word that MetafileWriteToc uses
    // for a following table. A place in a binary file has no label to keep, so it becomes toc.
    tocLabel = !location ? "nextTOC" : location->encoding == MetafileEncodingText ? location->label : "toc";
    PrintLabel(tocLabel, ">");
}

void TextEncoder::MetafileWriteTocPreamble()
{
    if (tocLabel.empty())
        return;
    PrintLabel(tocLabel, ":");
    MetafileNewline();
}

// --- Comments

void TextEncoder::WriteComment(std::string_view words)
{
    MetafilePrint("#");
    pending += words;
    // A # turns the rest of the line into a comment, so without this newline the next field would
    // be lost in it.
    MetafileNewline();
}

void TextEncoder::WriteNumberedComment(uint64_t number)
{
    pending += '#';
    PrintNumber(number);
    MetafileNewline();
}

} // namespace

// The encoder keeps a reference to the stream, which must therefore outlive it.
std::unique_ptr<MetafileEncoder> NewTextEncoder(CallerStream& stream)
{
    return std::make_unique<TextEncoder>(stream);
}
