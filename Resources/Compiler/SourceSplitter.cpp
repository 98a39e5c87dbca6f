/*
 * Turns source files into the reader's tokens. Split goes through a file line by line, removes
 * comments and offers each line to SplitDeclaration, then to SplitLine, which cuts it up or passes
 * a line with "#" on to SplitDirective. An #include there calls Split again, so the included
 * tokens land where the directive stands. Names with values go into defined, and AddWord puts the
 * value's tokens in their place, so a name has to be defined before it is used.
 */
#include "Resources/Compiler/SourceSplitter.h"

#include "Platform/Kernel/TextCode.h"

#include <cctype>
#include <fstream>
#include <iterator>

// Counts the files open at once, the main source included: twenty can be nested, the next one
// fails. This is what stops a file that includes itself.
constexpr int kDeepestInclude = 20;

static bool IsWordCharacter(char character)
{
    // isalnum must not get a negative value, which a byte of UTF-8 can be where char is signed.
    return std::isalnum(static_cast<unsigned char>(character)) || character == '_';
}

void SourceReader::Splitter::Fail(const std::string& message) const
{
    reader.FailAt({Kind::End, {}, {}, file, line}, message);
}

void SourceReader::Splitter::Add(Kind kind, std::string text, SourceNumber number)
{
    reader.tokens.push_back({kind, std::move(text), number, file, line});
}

void SourceReader::Splitter::Split(const std::string& path)
{
    std::ifstream stream(path, std::ios::binary);
    // The main source has no entry in files yet, so Fail would have no name to give. An included
    // file is reported at the line that includes it.
    if (!stream)
        depth ? Fail("cannot read \"" + path + '"') : throw SourceError(path + ": error: cannot be read");
    if (depth == kDeepestInclude)
        Fail("files include each other");

    // Put back at the end, so that the lines after an #include get their own file and number
    // again.
    const auto before = std::make_pair(file, line);
    file = reader.files.size();
    line = 0;
    reader.files.push_back(path);
    ++depth;
    for (std::string text; std::getline(stream, text);) {
        ++line;
        if (text.ends_with('\r'))
            text.pop_back();
        std::string_view rest = text;
        if (line == 1 && rest.starts_with("\xEF\xBB\xBF"))
            rest.remove_prefix(3);
        // Holds the characters that the view from WithoutComments points to, so it has to live as
        // long as that view is used.
        std::string kept;
        if (!SplitDeclaration(WithoutComments(rest, kept)))
            SplitLine(kept);
    }
    // Checked for each file, so a comment can't run on from an included file into the one that
    // includes it.
    if (isInComment)
        Fail("a comment has no end");
    --depth;
    std::tie(file, line) = before;
}

std::string_view SourceReader::Splitter::WithoutComments(std::string_view text, std::string& kept)
{
    char quote = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        const std::string_view two = text.substr(i, 2);
        if (isInComment) {
            if (two == "*/") {
                isInComment = false;
                kept += ' ';
                ++i;
            }
        } else if (quote) {
            // Quoted characters are copied without a look for comments, so "a//b" keeps its
            // slashes. A backslash takes the next character along, so \" doesn't end the quote.
            kept += text[i];
            if (text[i] == '\\' && i + 1 < text.size())
                kept += text[++i];
            else if (text[i] == quote)
                quote = 0;
        } else if (two == "//")
            break;
        else if (two == "/*") {
            isInComment = true;
            ++i;
        } else {
            kept += text[i];
            if (text[i] == '"' || text[i] == '\'')
                quote = text[i];
        }
    }
    return kept;
}

void SourceReader::Splitter::SplitLine(std::string_view text)
{
    const size_t start = text.find_first_not_of(" \t");
    if (start != std::string_view::npos && text[start] == '#')
        return SplitDirective(text.substr(start + 1));
    while (!text.empty()) {
        const char first = text[0];
        size_t size = 1;
        // Asked before words, because digits are word characters too.
        if (std::isdigit(static_cast<unsigned char>(first)))
            size = AddNumber(text);
        else if (IsWordCharacter(first)) {
            while (size < text.size() && IsWordCharacter(text[size]))
                ++size;
            AddWord(std::string(text.substr(0, size)));
        } else if (first == '"')
            size = AddText(text);
        else if (first == '\'')
            size = AddCode(text);
        else if (std::string_view(",|+-&~(){}").find(first) != std::string_view::npos)
            Add(Kind::Symbol, std::string(1, first));
        else if (first != ' ' && first != '\t')
            Fail("unexpected character");
        text.remove_prefix(size);
    }
}

std::vector<SourceReader::Token> SourceReader::Splitter::WordsOf(std::string_view text)
{
    // The end of the reader's list serves as scratch space: the words are added there, copied and
    // cut off again. Names defined so far come back as their values.
    const size_t start = reader.tokens.size();
    SplitLine(text);
    const std::vector<Token> words(reader.tokens.begin() + start, reader.tokens.end());
    reader.tokens.resize(start);
    return words;
}

// The lines of a header that the code shares: "constexpr int NAME = value;", and enums with one "NAME = value," a line.
// False for any other line.
bool SourceReader::Splitter::SplitDeclaration(std::string_view text)
{
    constexpr std::string_view kConstant = "constexpr int ";
    // The lines that open and close an enum only switch the mode. The closing "};" has to be at
    // the very start of its line.
    if (text.starts_with("enum ") || (isInEnum && text.starts_with("};"))) {
        isInEnum = !isInEnum;
        return true;
    }
    if (text.starts_with(kConstant))
        text.remove_prefix(kConstant.size());
    else if (!isInEnum || text.find_first_not_of(" \t") == std::string_view::npos)
        return false;

    // Without a comma or semicolon, as after a last enumerator, end is npos and the value runs to
    // the end of the line.
    const size_t equals = text.find('='), end = text.find_first_of(",;");
    if (equals == std::string_view::npos || end < equals)
        Fail("a name needs its value");
    // A name that stands for a number already comes back as that number, not as a word, and so a
    // second definition fails.
    const std::vector<Token> name = WordsOf(text.substr(0, equals));
    if (name.size() != 1 || name[0].kind != Kind::Word)
        Fail("this name is taken");
    defined[name[0].text] = WordsOf(text.substr(equals + 1, end - equals - 1));
    return true;
}

void SourceReader::Splitter::SplitDirective(std::string_view text)
{
    // Values are kept as tokens without brackets: after "#define A 5" and "#define B A + 1", B is
    // 5 + 1, and -B gives -5 + 1 = -4.
    const std::vector<Token> words = WordsOf(text);
    if (words.size() == 2 && words[0].text == "pragma" && words[1].text == "once")
        return;
    if (words.size() == 2 && words[0].text == "include" && words[1].kind == Kind::Text) {
        // The new path is complete before Split adds to files, which can move the string that this
        // refers to.
        const std::string& from = reader.files[file];
        Split(from.substr(0, from.rfind('/') + 1) + ToUtf8(words[1].text));
    } else if (words.size() >= 2 && words[0].text == "define" && words[1].kind == Kind::Word)
        defined[words[1].text].assign(words.begin() + 2, words.end());
    else if (words.size() >= 2 && words[0].text == "define")
        Fail("this name is taken");
    else
        Fail("only #include \"file\" and #define NAME value are known here");
}

void SourceReader::Splitter::AddWord(const std::string& word)
{
    const auto found = defined.find(word);
    if (found == defined.end())
        return Add(Kind::Word, word);
    // Added with the present file and line, so an error points to where the name is used. The
    // tokens aren't looked up again, as they were expanded when the name was defined.
    for (const Token& token : found->second)
        Add(token.kind, token.text, token.number);
}

size_t SourceReader::Splitter::AddNumber(std::string_view text)
{
    size_t size = 0;
    // Takes letters along, so 12ab fails as a whole instead of becoming 12 and ab.
    while (size < text.size() && IsWordCharacter(text[size]))
        ++size;
    std::string digits(text.substr(0, size));
    const bool isLong = digits.ends_with('L') || digits.ends_with('l');
    if (isLong)
        digits.pop_back();
    size_t used = 0;
    unsigned long long value = 0;
    try {
        // A leading zero doesn't mean octal: 010 is 10. If stoull throws, used is 0 and can't
        // match, because at least one digit is left without the L.
        value = std::stoull(digits, &used, digits.starts_with("0x") || digits.starts_with("0X") ? 16 : 10);
    } catch (const std::logic_error&) {
        used = 0;
    }
    if (used != digits.size() || value > UINT32_MAX)
        Fail("\"" + std::string(text.substr(0, size)) + "\" is no number of 32 bits");
    Add(Kind::Number, {}, {static_cast<uint32_t>(value), isLong});
    return size;
}

// The character after a backslash, which is taken off the front with all its digits.
char SourceReader::Splitter::TakeEscape(std::string_view& text)
{
    const char first = text.empty() ? 0 : text[0];
    const bool isHex = first == 'x' || first == 'X';
    if (isHex || (first >= '0' && first <= '7')) {
        // At most two hex or three octal digits: \x41 and \101 are both 'A', \x414 is 'A' and then
        // '4', and \400 fails as 256. The number is the byte itself and isn't converted from
        // Unicode.
        const std::string digits(text.substr(isHex, isHex ? 2 : 3));
        size_t size = 0;
        while (size < digits.size() && (isHex ? std::isxdigit(static_cast<unsigned char>(digits[size])) != 0
                                              : digits[size] >= '0' && digits[size] <= '7'))
            ++size;
        const unsigned long value = size ? std::stoul(digits.substr(0, size), nullptr, isHex ? 16 : 8) : UINT32_MAX;
        if (value > 0xFF)
            Fail("no character has this number");
        text.remove_prefix(isHex + size);
        return static_cast<char>(value);
    }
    // The two strings go in step: the letter's position in the first finds its meaning in the
    // second.
    constexpr std::string_view kLetters = "ntr\\\"'", kMeanings = "\n\t\r\\\"'";
    const size_t found = first ? kLetters.find(first) : std::string_view::npos;
    if (found == std::string_view::npos)
        Fail("unknown character after a backslash");
    text.remove_prefix(1);
    return kMeanings[found];
}

size_t SourceReader::Splitter::AddText(std::string_view text)
{
    std::string value;
    std::string_view rest = text.substr(1);
    for (;;) {
        if (rest.empty())
            Fail("a text has no end");
        // Asked before the single quote, so "a""b" is one text with a quote inside, while "a" "b"
        // are two.
        if (rest.starts_with("\"\"")) { // stands for one
            value += '"';
            rest.remove_prefix(2);
        } else if (rest[0] == '"')
            break;
        else if (rest[0] == '\\') {
            rest.remove_prefix(1);
            value += TakeEscape(rest);
        } else {
            const std::string_view from = rest;
            const char character = FromCodePoint(TakeCodePoint(rest));
            if (!character)
                Fail("Windows-1252 has no \"" + std::string(from.substr(0, from.size() - rest.size())) + '"');
            value += character;
        }
    }
    Add(Kind::Text, std::move(value));
    // What is left still begins with the closing quote, hence the 1: for "ab" x that is 6 - 3 + 1
    // = 4.
    return text.size() - rest.size() + 1;
}

// 'abcd': a number of 32 bits, the first character in its highest byte.
size_t SourceReader::Splitter::AddCode(std::string_view text)
{
    constexpr size_t kSize = 6; // with the quotes
    if (text.size() < kSize || text[kSize - 1] != '\'')
        Fail("a code has four characters");
    // 'ABCD' gives 0x41424344. The bytes are taken as they stand, without escapes, and the cast
    // keeps one above 0x7F from setting the bits of those before it.
    uint32_t value = 0;
    for (const char character : text.substr(1, kSize - 2))
        value = value << 8 | static_cast<unsigned char>(character);
    Add(Kind::Number, {}, {value, true});
    return kSize;
}
