/*
 * Parses what the splitter has cut. The constructor fills the list of tokens in one go; after that
 * only the index next moves, and only forward. Term and Number call each other to work out
 * expressions, and ShortNumber and Flags build on them. Errors carry the place of a token: Fail
 * that of the one just taken, FailAtNext that of the one still to come.
 */
#include "Resources/Compiler/SourceReader.h"

#include "Platform/Kernel/TextCode.h"
#include "Resources/Compiler/SourceConstants.h"
#include "Resources/Compiler/SourceSplitter.h"

#include <fstream>
#include <iterator>

SourceReader::SourceReader(const std::string& path)
{
    Splitter(*this).Split(path);
    const int lastLine = tokens.empty() ? 1 : tokens.back().line;
    // With this token the list is never empty, so Next() has something to look at even for an
    // empty source.
    tokens.push_back({Kind::End, {}, {}, 0, lastLine});
}

void SourceReader::FailAt(const Token& token, const std::string& message) const
{
    throw SourceError(files[token.file] + ':' + std::to_string(token.line) + ": error: " + message);
}

void SourceReader::Fail(const std::string& message) const
{
    FailAt(tokens[next ? next - 1 : 0], message);
}

void SourceReader::FailAtNext(const std::string& message) const
{
    FailAt(Next(), message);
}

std::string SourceReader::Place() const
{
    const Token& token = tokens[next ? next - 1 : 0];
    return files[token.file] + ':' + std::to_string(token.line);
}

const SourceReader::Token& SourceReader::Take()
{
    // The end is never stepped over, which keeps next inside the list.
    return IsAtEnd() ? tokens[next] : tokens[next++];
}

bool SourceReader::TakeWord(std::string_view keyword)
{
    // Only the source's word is raised to upper case, so the keyword has to be passed in capitals.
    const bool isThere = Next().kind == Kind::Word && UpperCase(Next().text) == keyword;
    next += isThere;
    return isThere;
}

bool SourceReader::TakeSymbol(char symbol)
{
    const bool isThere = Next().kind == Kind::Symbol && Next().text[0] == symbol;
    next += isThere;
    return isThere;
}

bool SourceReader::TakeEnd()
{
    // Asked first, so that a loop over an unclosed block stops with this message.
    if (IsAtEnd())
        FailAtNext("END is missing");
    return TakeWord("END") || TakeSymbol('}');
}

void SourceReader::Begin()
{
    if (!TakeWord("BEGIN") && !TakeSymbol('{'))
        FailAtNext("BEGIN is missing");
}

void SourceReader::Comma()
{
    if (!TakeSymbol(','))
        FailAtNext("a comma is missing");
}

std::string SourceReader::Word(const char* what)
{
    if (!IsWord())
        FailAtNext(std::string(what) + " is missing");
    return Take().text;
}

std::string SourceReader::Text()
{
    if (!IsText())
        FailAtNext("a text is missing");
    std::string text;
    while (IsText())
        text += Take().text;
    return text;
}

SourceNumber SourceReader::Term()
{
    if (TakeSymbol('-')) {
        const SourceNumber number = Term();
        // Wraps around as unsigned: 1 becomes 0xFFFFFFFF, which IsShort reads as -1.
        return {0 - number.value, number.isLong};
    }
    if (TakeSymbol('~')) {
        const SourceNumber number = Term();
        return {~number.value, number.isLong};
    }
    if (TakeSymbol('(')) {
        const SourceNumber number = Number();
        if (!TakeSymbol(')'))
            FailAtNext("\")\" is missing");
        return number;
    }
    if (Next().kind == Kind::Number)
        return Take().number;
    if (!IsWord())
        FailAtNext("a number is missing");
    const std::string& name = Take().text;
    const uint32_t* constant = FindConstant(name);
    if (!constant)
        Fail("\"" + name + "\" is not known");
    return {*constant, false};
}

SourceNumber SourceReader::Number()
{
    // No operator binds tighter than another: 4 | 1 + 3 is (4 | 1) + 3 = 8, where C++ gives 4. One
    // long operand makes the result long.
    SourceNumber sum = Term();
    for (;;) {
        SourceNumber other;
        if (TakeSymbol('+'))
            sum.value += (other = Term()).value;
        else if (TakeSymbol('-'))
            sum.value -= (other = Term()).value;
        else if (TakeSymbol('|'))
            sum.value |= (other = Term()).value;
        else if (TakeSymbol('&'))
            sum.value &= (other = Term()).value;
        else
            return sum;
        sum.isLong |= other.isLong;
    }
}

uint16_t SourceReader::ShortNumber()
{
    const SourceNumber number = Number();
    if (!number.IsShort())
        Fail("the number doesn't fit in 16 bits");
    // -1 gets here and becomes 65535; 65536 and -32769 have failed above.
    return static_cast<uint16_t>(number.value);
}

uint32_t SourceReader::Flags(uint32_t flags)
{
    do {
        // Takes single terms, as Number would swallow the "|" in front of a NOT. Starting from 6,
        // "NOT 2 | 8" gives 4, then 12.
        if (TakeWord("NOT"))
            flags &= ~Term().value;
        else
            flags |= Term().value;
    } while (TakeSymbol('|'));
    return flags;
}

std::string SourceReader::ReadFile(const std::string& name)
{
    // A word must have been taken before, since its file tells the folder. If that path has no
    // slash, npos + 1 is 0 and the name is used alone.
    const std::string& from = files[tokens[next - 1].file];
    const std::string path = from.substr(0, from.rfind('/') + 1) + ToUtf8(name);
    std::ifstream stream(path, std::ios::binary);
    const std::string bytes((std::istreambuf_iterator<char>(stream)), std::istreambuf_iterator<char>());
    // Catches a file that could not be opened; an empty one just gives empty bytes.
    if (!stream)
        Fail("cannot read \"" + path + '"');
    // Comes after the last use of "from", which growing the list can invalidate.
    files.push_back(path);
    return bytes;
}
