/*
 * Decodes the text encoding from a copy of the whole stream in memory. In the first pass
 * CheckStructure matches the containers, steps over the contents of other objects and notes where
 * each table of contents begins, and the constructor then fills the labels and seeds from those
 * tables. The scanner returns to the first object for the second pass, in which ReadObjectStart
 * looks up the label of an object to find its id. Values are read where the scanner stands, so
 * callers must ask for them in the order of the text.
 */
#include "PlugIns/Metafile/Library/Codecs/LabelIndex.h"
#include "PlugIns/Metafile/Library/Codecs/MetafileCodec.h"
#include "PlugIns/Metafile/Library/Codecs/MetafileScanner.h"
#include "PlugIns/Metafile/Library/Codecs/TextForm.h"
#include "PlugIns/Metafile/Library/MetafileContents.h"
#include "PlugIns/Metafile/Library/Types/LetterCase.h"
#include "PlugIns/Metafile/Library/Types/MetafileTypeTable.h"

#include <charconv>

namespace {

bool IsAlphanumeric(char c)
{
    return (c >= '0' && c <= '9') || (LowerCase(c) >= 'a' && LowerCase(c) <= 'z');
}

bool IsHexDigit(char c)
{
    return IsAlphanumeric(c) && LowerCase(c) <= 'f';
}

template<class Value>
Value Required(const std::optional<Value>& token)
{
    MetafileRequire(token.has_value());
    return *token;
}

void RequireRow(MetafileEnumTable table, uint32_t value)
{
    MetafileRequire(std::ranges::find(table, value, &MetafileEnumRow::value) != table.end(), kMetafileNotInTable);
}

// A custom type goes by its negative code.
MetafileType TypeOfName(std::string_view name)
{
    if (const MetafileTypeEntry* const entry = MetafileFindTypeByName(name))
        return entry->code;
    int32_t code = 0;
    // Where this fails the code stays 0, so a word that is no number ends as kUnknown, as does a
    // number above 0. A name of -5 gives the custom type with that code.
    std::from_chars(name.begin(), name.end(), code);
    return code < 0 ? static_cast<MetafileType>(code) : MetafileType::kUnknown;
}

// Holds the whole text, and goes through it twice: for its structure and its tables of contents, then for its objects.
class TextDecoder final : public MetafileDecoder {
public:
    explicit TextDecoder(CallerStream& stream);

    uint32_t ReadUns(MetafileWidth width = kMetafileUns32) override;
    float ReadFloat32() override { return Required(scanner.ScanFloat()); }
    uint32_t ReadEnum(MetafileEnumTable table) override;
    uint32_t ReadFlags(MetafileEnumTable table) override;
    std::string ReadString() override { return scanner.ScanQuoted(); }
    std::string ReadRawData(uint64_t length) override;
    std::string ReadRest() override { return std::string(scanner.MetafileSkipObject()); }
    MetafileType ReadType() override;
    MetafileLocation ReadReference() override;

    MetafileObject ReadObjectStart() override;
    bool IsAtObjectEnd() const override { return scanner.IsAt(')'); }
    void ReadObjectEnd() override { MetafileRequire(scanner.Scan(')')); }

private:
    struct Opening {
        std::optional<std::string_view> label;
        std::string_view type;
    };

    std::vector<MetafileScanner> CheckStructure(); // answers where the fields of the tables of contents begin
    Opening ScanOpening();
    std::string_view ScanWord(bool (*belongs)(char));
    uint32_t ScanName(MetafileEnumTable table);

    // Declared before the scanner, which is made from it and looks into it, so it must stay
    // unchanged and in place.
    const std::string text;
    MetafileScanner scanner;
    LabelIndex labels;
};

// --- Opening

TextDecoder::TextDecoder(CallerStream& stream) : text(stream.ReadToEnd()), scanner(text)
{
    scanner.MetafileSkipBlanks();
    MetafileRequire(!scanner.IsAtEnd(), kMetafileNoObjects);
    const MetafileScanner start = scanner;
    for (const MetafileScanner& table : CheckStructure()) {
        scanner = table;
        MetafileToc toc = MetafileReadToc(*this);
        ReadObjectEnd();
        seeds.Include(toc.seeds);
        // Add keeps the first label of a name, so where two entries share one the earlier counts.
        for (auto& [id, location, type] : toc.entries)
            labels.Add({static_cast<int32_t>(id), std::move(location.label)});
    }
    scanner = start;
}

std::vector<MetafileScanner> TextDecoder::CheckStructure()
{
    std::vector<MetafileScanner> tables;
    std::size_t openContainers = 0;
    while (!scanner.IsAtEnd()) {
        if (scanner.Scan(')')) {
            // A parenthesis without an open container fails here, before the wrapped count is
            // used.
            MetafileRequire(openContainers-- > 0);
            continue;
        }
        const MetafileType type = TypeOfName(ScanOpening().type);
        if (type == MetafileType::kTableOfContents)
            tables.push_back(scanner);
        // A container is entered rather than skipped, so that tables within it are found too. Its
        // closing parenthesis is met at the top of the loop.
        if (type == MetafileType::kContainer) {
            ++openContainers;
        } else {
            scanner.MetafileSkipObject();
            ReadObjectEnd();
        }
    }
    MetafileRequire(openContainers == 0);
    return tables;
}

// --- Objects

TextDecoder::Opening TextDecoder::ScanOpening()
{
    // The first word passes for the type until a colon shows it to be the label: box1:Box( gives
    // the label box1 and the type Box.
    Opening opening = {{}, scanner.TakeWhile(IsInMetafileWord)};
    while (scanner.Scan(':')) {
        MetafileRequire(!opening.label, kMetafileTwoLabels);
        opening = {opening.type, scanner.TakeWhile(IsInMetafileWord)};
    }
    MetafileRequire(!scanner.IsAtEnd());
    // Blanks may stand before the parenthesis, but no comment.
    scanner.TakeWhile(IsMetafileBlank);
    MetafileRequire(opening.type.size() <= kMetafileLongestWord && scanner.Scan('('), kMetafileBadTypeName);
    return opening;
}

MetafileObject TextDecoder::ReadObjectStart()
{
    MetafileRequire(!scanner.IsAtEnd(), kMetafileEndOfFile);
    const auto [label, type] = ScanOpening();
    // ScanOpening does not refuse such a name, so it fails here, when its object is read.
    MetafileRequire(!type.empty() && type.find(')') == std::string_view::npos);
    MetafileObject object(TypeOfName(type));
    if (object.type == MetafileType::kUnknown)
        object.name = type;
    if (!label)
        return object;
    // A label that no table lists is marked kUnlisted, and one listed with the id 0 counts as
    // none.
    if (const MetafileLabel* const listed = labels.Find(*label); !listed)
        object.label = {MetafileLabel::kUnlisted, {}};
    else if (listed->id != 0)
        object.label = *listed;
    return object;
}

// --- Values

std::string_view TextDecoder::ScanWord(bool (*belongs)(char))
{
    const std::string_view word = scanner.TakeWhile(belongs);
    MetafileRequire(!word.empty());
    scanner.MetafileSkipBlanks();
    return word;
}

uint32_t TextDecoder::ScanName(MetafileEnumTable table)
{
    const std::string_view name = ScanWord(IsAlphanumeric);
    const auto row = std::ranges::find_if(table, [&](const auto& each) { return IsSameName(each.name, name); });
    MetafileRequire(row != table.end(), kMetafileNotInTable);
    return row->value;
}

uint32_t TextDecoder::ReadUns(MetafileWidth width)
{
    // Keeps the low bytes that fit the width: for kMetafileUns8, 300 gives 44 and -1 gives 255.
    return Required(scanner.ScanInteger(MetafileScanner::kDecimal)) & UINT32_MAX >> 8 * (kMetafileUns32 - width);
}

uint32_t TextDecoder::ReadEnum(MetafileEnumTable table)
{
    const std::optional<uint32_t> number = scanner.ScanInteger(MetafileScanner::kByPrefix);
    // Without a number the scanner has not moved, so the name is read from the same place.
    if (!number)
        return ScanName(table);
    RequireRow(table, *number);
    return *number;
}

uint32_t TextDecoder::ReadFlags(MetafileEnumTable table)
{
    if (const std::optional<uint32_t> number = scanner.ScanInteger(MetafileScanner::kByPrefix)) {
        // Goes through the set bits from the lowest, so 6 needs a row for 2 and one for 4, and 0
        // needs none.
        for (uint32_t bits = *number; bits != 0; bits &= bits - 1)
            RequireRow(table, bits & -bits);
        return *number;
    }
    uint32_t flags = ScanName(table);
    while (scanner.Scan('|'))
        flags |= ScanName(table);
    return flags;
}

std::string TextDecoder::ReadRawData(uint64_t length)
{
    // Each byte takes two digits, so a length greater than the rest of the text is refused before
    // the loop.
    MetafileRequire(length <= scanner.Rest().size());
    std::string bytes;
    while (bytes.size() < length) {
        MetafileRequire(scanner.Take("0x"));
        // The bytes may come in several runs: for a length of 3, 0x0102 0x03 gives two bytes and
        // then one. The limit keeps a run from going past the length.
        const std::string_view digits = scanner.TakeWhile(IsHexDigit, 2 * (length - bytes.size()));
        MetafileRequire(!digits.empty());
        MetafileRequire(digits.size() % 2 == 0, kMetafileOddDigits);
        for (const char* pair = digits.begin(); pair != digits.end(); pair += 2) {
            uint8_t byte = 0;
            std::from_chars(pair, pair + 2, byte, 16);
            bytes += static_cast<char>(byte);
        }
        scanner.MetafileSkipBlanks();
    }
    return bytes;
}

MetafileType TextDecoder::ReadType()
{
    return TypeOfName(ScanWord([](char c) { return !IsMetafileBlank(c) && c != '(' && c != ')'; }));
}

MetafileLocation TextDecoder::ReadReference()
{
    // The mark that closes a reference is kept out of the word, so box1> gives the label box1.
    const std::string_view label = ScanWord([](char c) { return IsInMetafileWord(c) && c != '>'; });
    MetafileRequire(scanner.Scan('>'));
    return {MetafileEncodingText, 0, std::string(label)};
}

} // namespace

// The stream is read to its end here and not kept, so it need not outlive the decoder.
std::unique_ptr<MetafileDecoder> NewTextDecoder(CallerStream& stream)
{
    return std::make_unique<TextDecoder>(stream);
}
